#include <doctest/doctest.h>

#include <stdexcept>

#include "logic/core/logicmath.h"
#include "logic/core/random.h"

TEST_CASE("roots are exact as long as squares fit") {
  const std::pair<int, int> roots[] = {{0, 0},
                                       {255, 15},
                                       {256, 16},
                                       {65535, 255},
                                       {16777215, 4095},
                                       {46340 * 46340 - 1, 46339},
                                       {2147441939, 46340},
                                       {2147441940, 46341},
                                       {INT_MAX, 46341}};
  for (auto [x, root] : roots) CHECK(LogicMath::Sqrt(x) == root);
  CHECK_THROWS_WITH(LogicMath::Sqrt(-1), "Illegal argument to sqrt");
}

TEST_CASE("angles turn as every other machine turns them") {
  const std::pair<int, int> sines[] = {{90, 1000}, {30, 499}, {210, -500}, {-90, -1000}, {181, -17}, {719, -17}};
  for (auto [angle, sine] : sines) CHECK(LogicMath::Sin(angle, 1000) == sine);
  CHECK(LogicMath::Cos(0, 1000) == 1000);
  CHECK_THROWS_AS(LogicMath::Sin(720, 1), std::out_of_range);
  CHECK(LogicMath::RotateVector({1000, 0}, 90) == LogicVector2{0, 1000});
}

TEST_CASE("rounding goes away from zero at halves") {
  for (auto [value, rounded] : {std::pair(14, 10), {15, 20}, {-15, -20}, {-14, -10}})
    CHECK(LogicMath::Round(value, 10) == rounded);
  CHECK(LogicMath::Round(2, 5) == 5);
  CHECK((LogicMath::Ceil(7, 2) == 4 && LogicMath::Ceil(-7, 2) == -2 && LogicMath::Ceil(8, 2) == 4));
}

TEST_CASE("vectors too long to square have the greatest length") {
  CHECK(LogicVector2{3, 4}.getLength() == 5);
  for (LogicVector2 v : {LogicVector2{46340, 46340}, {46341, 0}, {0, INT_MIN}}) {
    CHECK(v.getLengthSquared() == INT_MAX);
    CHECK(LogicVector2::FromLong(v.ToLong()) == v);
  }
  LogicVector2 direction{3, -4}, none;
  CHECK((direction.Normalize(10) && direction == LogicVector2{6, -8}));
  CHECK(!none.Normalize(10));
  CHECK(LogicVector2::FromLong(LogicVector2{-1, -2}.ToLong()) == LogicVector2{-1, -2});
}

TEST_CASE("a seed gives the draws of the reference generator, one output each") {
  LogicRandom random(5489), other(5489);
  // The generator's first outputs are 3499211612, 581869302, 3890346734 and 3586334585.
  CHECK((random.Next(100) == 81 && random.Next(1) == 0 && random.Next(-50, 50) == 40 && random.Next(0) == 0));
  for (int i = 0; i < 4; ++i) other.Next(7, 3);
  CHECK(random.Next(INT_MAX) == other.Next(INT_MAX));
  for (int i = 0; i < 100; ++i) {
    const int reversed = other.Next(7, 3);
    CHECK((reversed >= 2 && reversed <= 7));
  }
}
