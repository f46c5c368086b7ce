/*
 * Draws a whole number between two bounds, both included, at the cost of one raw draw per call.
 */
#include "logic/core/random.h"

#include <algorithm>
#include <cmath>

int LogicRandom::Next(int minValue, int maxValue) {
  const auto [low, high] = std::minmax({minValue, maxValue - 1});
  const double count = double(high) - low + 1;
  return int(std::floor(low + count * (double(rng()) / 4294967296.0)));
}
