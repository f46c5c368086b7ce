/*
 * Checks the final standings of a match and the shrinking of its circle against small cases worked
 * out by hand.
 */
#include "logic/missions/bluestar.h"

#include <doctest/doctest.h>

#include "logic/core/time.h"

TEST_CASE("who lost last stands first, and ships lost together share a place") {
  LogicBlueStarMissionStats match;
  match.NumParticipants = 5;
  match.WinningPlayerId = 9;
  match.PlayersWhoLostShips = {1, 2, 0, 4};
  match.TicksShipsLost = {10, 20, 20, 30};
  std::vector<std::pair<int64_t, int>> standings;
  for (const auto& [player, standing] : match.GetFinalStandings()) standings.emplace_back(player, standing);
  // Players 0 and 2 both fell at tick 20 and share place 2; player 1 then gets 3, not 4.
  CHECK(standings == std::vector<std::pair<int64_t, int>>{{9, 0}, {4, 1}, {0, 2}, {2, 2}, {1, 3}});
  CHECK((match.GetStandingForPlayer(2) == 2 && match.GetStandingForPlayer(77) == 4));
  match.NumParticipants = 4;  // the last two fell together
  CHECK(match.GetFinalStandings()[0].PlayerId == 4);
}

TEST_CASE("the circle shrinks by cycles and stages, and modules can look ahead") {
  const int tps = LogicTime::TicksPerSecond;
  LogicBlueStarMissionStats match;
  match.Initialize(1000, {100, 300}, {60 * tps, 20 * tps}, {120});
  CHECK((match.CurrentKillRadius == 1000 && match.m_nextStageSubTick == 120 * LogicTime::SubTicksPerSecond));
  // Each 60 s take off 100, so 121 s give 800; a far time stops at 0 instead of going negative.
  for (auto [seconds, radius] : {std::pair(0, 1000), {59, 1000}, {61, 900}, {121, 800}, {100000, 0}})
    CHECK(match.GetEstimatedKillRadiusInTheFuture(seconds) == radius);
  match.EnterStage(1);
  // No stage follows the second, which -1 stands for.
  CHECK((match.KillRadiusReductionPerCycle == 300 && match.m_nextStageSubTick == -1));
}
