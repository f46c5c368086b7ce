#pragma once

#include <cstdlib>

/// With which seed a long test begins: that of the run, which `./test soak` draws, or else the usual one.
inline int GetFirstSeed(int usual) {
  const char* const given = std::getenv("SEED");
  return given ? std::atoi(given) : usual;
}
