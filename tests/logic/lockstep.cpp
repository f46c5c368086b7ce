/*
 * Plays homes in three copies each and demands that together they reach the goals listed here and
 * leave the giver nothing missing.
 */
#include <doctest/doctest.h>

#include "tests/play/threecopies.h"

TEST_CASE("a home lives on the same after every save, and in its recording, and its owner comes nearer to his goals") {
  using Goal = PlayerGoalType;
  std::set<Goal> missing = {Goal::Tut_DoInstallModule, Goal::DestroyKorvathShips, Goal::MineHydrogen,
                            Goal::UnlockSector, Goal::DestroyKorvathInHomeStar};
  OrderGiver giver(1);
  // Stops early once both lists are empty, since further homes would add nothing.
  for (int home = 1; home <= OrderGiver::MostHomes && !(missing.empty() && giver.GetMissing().empty()); ++home)
    for (const Goal reached : PlayInThreeCopies(giver, home, 4, 400)) missing.erase(reached);
  CHECK(giver.GetMissing() == "");
  for (const Goal goal : missing) FAIL_CHECK("nobody has come nearer to goal ", int(goal));
}
