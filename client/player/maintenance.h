#pragma once

#include <algorithm>

#include "base/clock.h"

/// The servers have announced that they will rest.
struct Maintenance {
  static inline bool IsAnnounced = false;
  static void Refresh(bool inMaintenance, int secondsRemainingFromNow) {
    IsAnnounced = inMaintenance;
    s_start = Clock::The().Now + secondsRemainingFromNow;
  }
  static int GetSecondsUntil() { return std::max(0, int(s_start - Clock::The().Now)); }

 private:
  static inline double s_start = 0;
};
