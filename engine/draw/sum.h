#pragma once

#include <cstdint>

/// A sum that differs when any of its values does, or their order.
inline uint64_t AddToSum(uint64_t sum, uint64_t value) {
  sum = (sum ^ value) * 0x9E3779B97F4A7C15;
  return sum ^ sum >> 32;
}
