#pragma once

#include "logic/core/wire.h"

/// What ties a player to the devices that he plays on. Only he who sends it can say whether a service's id is his.
struct DeviceLinks {
  std::string GameCenterId, GooglePlayId;
  std::string PushToken;   // a secret, as the code is
  std::string CodeDigest;  // of the code that takes the game to another device
  int CodeEndsAt = 0;

  void Io(Wire& a) { a(GameCenterId, GooglePlayId, PushToken, CodeDigest, CodeEndsAt); }
};
