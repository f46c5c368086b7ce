#pragma once

#include <random>

/// The only source of chance: equal seeds give equal draws on every machine, so each draw counts.
class LogicRandom {
 public:
  explicit LogicRandom(int seed) : rng(uint32_t(seed)) {}

  /// From 0 to maxValue - 1. Next(0) gives -1 or 0.
  int Next(int maxValue) { return Next(0, maxValue); }
  /// From minValue to maxValue - 1. When that is nothing, from maxValue - 1 to minValue.
  int Next(int minValue, int maxValue);

 private:
  std::mt19937 rng;
};
