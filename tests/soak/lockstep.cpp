#include <doctest/doctest.h>

#include "tests/play/threecopies.h"
#include "tests/soak/seed.h"

/// Ten homes, so that several processors can share the work.
static void LiveFrom(int firstHome) {
  for (int home = firstHome; home < firstHome + 10; ++home) {
    const int seed = GetFirstSeed(1) - 1 + home;
    OrderGiver giver{uint32_t(seed)};
    PlayInThreeCopies(giver, seed, 48, 2400);
  }
}

TEST_CASE("homes 1 to 10 live on the same for days") { LiveFrom(1); }
TEST_CASE("homes 11 to 20 live on the same for days") { LiveFrom(11); }
TEST_CASE("homes 21 to 30 live on the same for days") { LiveFrom(21); }
TEST_CASE("homes 31 to 40 live on the same for days") { LiveFrom(31); }
TEST_CASE("homes 41 to 50 live on the same for days") { LiveFrom(41); }
