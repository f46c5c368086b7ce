/*
 * Checks through a HomeStar that a star draws its name from a LogicRandom and that a delay moves a
 * running supernova timer.
 */
#include "logic/world/star.h"

#include "logic/core/random.h"
#include "tests/logic/ships/homestar.h"

TEST_CASE("a star's name follows from the system's seed") {
  HomeStar home;
  home.InitializeRandom(12344);
  LogicRandom random = home.CreateNewRandom();
  home.m_star->GenerateStarName(random);
  CHECK(home.m_star->m_customName == "XWH-1307");
  for (auto [seed, name] : {std::pair(1, "KYS-9325"), {2, "KEA-9315"}, {3, "NBR-8399"}}) {
    LogicRandom seeded(seed);
    home.m_star->GenerateStarName(seeded);
    CHECK(home.m_star->m_customName == name);
  }
}

TEST_CASE("a supernova is put off by whole seconds") {
  HomeStar home;
  LogicStar& star = *home.m_star;
  // Without a running timer the delay starts none, and -1 means no explosion is due.
  star.DelaySupernova(5);
  CHECK(star.GetTicksUntilStarExplosion() == -1);
  star.m_supernovaTimer.emplace().m_remainingTicks = 95;
  star.DelaySupernova(0);
  CHECK(star.GetTicksUntilStarExplosion() == 95);
  // The gain is 45, not 50: 95 counts as 9 whole seconds of ten ticks, and 9 + 5 gives 140.
  star.DelaySupernova(5);
  CHECK(star.GetTicksUntilStarExplosion() == 140);
}
