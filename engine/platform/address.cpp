#include "engine/platform/address.h"

#include <SDL2/SDL.h>

#include <algorithm>

#include "base/log.h"

bool OpenAddress(const std::string& address) {
  std::string scheme = address.substr(0, address.find(':'));
  std::ranges::transform(scheme, scheme.begin(), [](char c) { return char(std::tolower(uint8_t(c))); });
  const bool isAllowed = address != scheme && (scheme == "http" || scheme == "https" || scheme == "mailto");
  // The address is one argument of the program that opens it: no shell reads it.
  if (isAllowed && SDL_OpenURL(address.c_str()) == 0) return true;
  Warn("address not opened: ", address);
  return false;
}
