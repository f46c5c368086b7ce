#pragma once

#include <set>

#include "logic/players/goals/goaltypes.h"
#include "tests/play/orders.h"

/// Three copies of a home live under the same orders: one lives on, one is saved and loaded again and again, and one
/// plays the recording. Fails on the first value that differs, and gives the goals of which there was something to
/// report.
std::set<PlayerGoalType> PlayInThreeCopies(OrderGiver& giver, int seed, int hours, int numOrders);
