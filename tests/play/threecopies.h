#pragma once

#include <cstdint>
#include <map>

/// Three copies of a home live under the same orders: one lives on, one is saved and loaded again and again, and one
/// plays the recording. Fails on the first value that differs. Gives the number of orders by type.
std::map<int, int> PlayInThreeCopies(uint32_t seed, int hours, int numOrders);
