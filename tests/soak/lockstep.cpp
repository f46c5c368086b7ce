#include <doctest/doctest.h>

#include "tests/play/threecopies.h"

TEST_CASE("many homes live on the same for days") {
  for (uint32_t seed = 1; seed <= 50; ++seed) PlayInThreeCopies(seed, 48, 2400);
}
