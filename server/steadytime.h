#pragma once

#include <chrono>
#include <cstdint>

/// Milliseconds that pass evenly, whatever happens to the clock on the wall. A test puts its own here.
inline int64_t (*GetSteadyTime)() = []() -> int64_t {
  using namespace std::chrono;
  return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
};
