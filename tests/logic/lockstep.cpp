#include <doctest/doctest.h>

#include "tests/play/threecopies.h"

TEST_CASE("a home lives on the same after every save, and in its recording, and its owner comes nearer to his goals") {
  const LivedThrough life = PlayInThreeCopies(5, 10, 500);
  // Whether a ship comes home damaged is a matter of luck, and no rocket of a home can be redirected.
  for (const auto& [type, count] : life.Orders) {
    CAPTURE(type);
    CHECK((count > 0 || type == 73 || type == 88));
  }
  using Goal = PlayerGoalType;
  for (const Goal goal : {Goal::Tut_DoInstallModule, Goal::DestroyKorvathShips, Goal::MineHydrogen, Goal::UnlockSector,
                          Goal::DestroyKorvathInHomeStar}) {
    CAPTURE(int(goal));
    CHECK(life.Goals.contains(goal));
  }
}
