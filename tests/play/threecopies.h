#pragma once

#include <map>
#include <set>

#include "logic/players/goals/goaltypes.h"

/// What has happened in a home.
struct LivedThrough {
  std::map<int, int> Orders;       // how many of each type were given
  std::set<PlayerGoalType> Goals;  // of which there was something to report
};

/// Three copies of a home live under the same orders: one lives on, one is saved and loaded again and again, and one
/// plays the recording. Fails on the first value that differs.
LivedThrough PlayInThreeCopies(uint32_t seed, int hours, int numOrders);
