#pragma once

#include <algorithm>

#include "base/clock.h"

/// The servers have announced that they will rest.
struct Maintenance {
  static inline bool IsAnnounced = false;
  static void Refresh(bool inMaintenance, int secondsRemainingFromNow) {
    IsAnnounced = inMaintenance;
    s_start = Clock::The().Utc() + secondsRemainingFromNow * int64_t{1000};
  }
  static int GetSecondsUntil() { return int(std::max<int64_t>(0, s_start - Clock::The().Utc()) / 1000); }

 private:
  static inline int64_t s_start = 0;  // milliseconds of the device's clock, which goes on while the game is minimised
};
