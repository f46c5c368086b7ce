/*
 * Plays whole missions and compares a star with a copy that is saved and loaded again along the
 * way. Both get the same orders and the same ticks, and their checksums are compared after each
 * one, so a value lost in a save shows up at the tick where it first matters. Beside that, it lets
 * players join a red star late, and counts what a blue star's winner receives through a listener.
 */
#include <doctest/doctest.h>

#include "logic/commands/jumps/serverjumps.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/bluestargenerator.h"
#include "logic/missions/gendata.h"
#include "logic/missions/redstargenerator.h"
#include "logic/missions/whitestar.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/players/achievementdata.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/role.h"
#include "tests/logic/world/systems.h"

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

static void CheckEqual(const LogicSolarSystem& system, const LogicSolarSystem& copy, int tick) {
  // The checksum is the quick test for each tick; the search for the first difference runs only
  // when it fails, and FAIL then ends the case.
  if (system.CalculateChecksum() != copy.CalculateChecksum()) FAIL("tick ", tick, ": ", system.FirstDifference(copy));
}

/// A ship of an alliance at its gate, with a weapon.
static void AddFighter(LogicSolarSystem& star, const char* kind, int64_t player, int64_t alliance) {
  const LogicWhiteStarMissionStats& war = *star.WhiteStarStats;
  auto made = std::make_unique<LogicCapitalShip>(Tables().GetShipByName(kind), true);
  made->SetOwnerPlayer(player);
  made->m_allianceId = alliance;
  made->UpgradeToLevel(3);
  // Any alliance that is not the first is taken for the second, so callers must pass one of the
  // two ids.
  const int gate = alliance == war.Alliance1.m_allianceId ? war.Alliance1JumpGate : war.Alliance2JumpGate;
  LogicCapitalShip& ship =
      star.AddFleet(std::move(made), false, star.GetStaticObjectByObjectId(gate), uint8_t(player % 8));
  // Finishing the installation at once lets the weapon take part from the first tick.
  if (ship.IsCombatShip()) ship.ReplaceModule(*Tables().GetModuleByName("Battery"), 3, 0)->FinishInstallNow();
}

TEST_CASE("who joins a red star later finds a gate and as many artifacts as the first, while there is room") {
  const LogicSolarSystemGenData& rules = *Tables().GetRedStarGenData();
  LogicSolarSystem star(5);
  LogicRedStarSystemGenerator::GenerateSolarSystem(star, rules, 5, {1001}, {1}, 0, 0);
  star.PlayersWithAccess[0] = 1;
  // Gives the number of the player's gates and of the artifacts kept for him, as one pair that can
  // be compared whole.
  const auto count = [&](int64_t player) {
    std::pair<int, int> gatesAndArtifacts;
    for (const LogicStaticObject& object : star.SortedStaticObjects) {
      gatesAndArtifacts.first += object.m_data == Tables().GetStargate() && object.OwnerPlayerId == player;
      for (const auto& item : object.m_lstTradeJobs)
        gatesAndArtifacts.second += item->RestrictPickupToPlayerId == player;
    }
    return gatesAndArtifacts;
  };
  const auto first = count(1);
  CHECK((first.first == 1 && first.second > 0));
  // Goes one player beyond the limit: with 4 places, players 2 to 4 get what the first has and
  // player 5 gets nothing.
  for (int64_t player = 2; player <= rules.NumPlayersWithAccess[5] + 1; ++player) {
    LogicAddNewRedStarPlayerCommand order;
    order.m_incomingPlayer.PlayerID = player;
    order.m_playerHomeSystemId = 1000 + player;
    order.m_redStarLevel = 5;
    // The second run must change nothing, or the count below would differ from the first player's.
    for (int times = 0; times < 2; ++times) order.ExecuteForSolarSystem(star);  // nobody joins twice
    CHECK(count(player) == (player <= rules.NumPlayersWithAccess[5] ? first : std::pair(0, 0)));
  }
}

TEST_CASE("a war of two alliances goes on the same after every save") {
  const TestClock clock(1000000);
  LogicSolarSystem star(3);
  LogicAllianceHeader alliances[2];
  alliances[0].m_allianceId = 11, alliances[1].m_allianceId = 12;
  LogicWhiteStarSystemGenerator::GenerateSolarSystem(star, *Tables().GetSolarSystemGenDataByName("WhiteStar"), 0,
                                                     alliances[0], alliances[1], 10, 5, 1);
  for (int player = 1; player <= 10; ++player) {
    // Even players join alliance 11 and odd ones 12, which makes five on each side.
    AddFighter(star, "Battleship", player, 11 + player % 2);
    AddFighter(star, "Transport", player, 11 + player % 2);
  }
  auto copy = Reload(star);
  LogicRandom rng(1);
  for (int tick = 1; tick <= 5000; ++tick) {
    // Loads the copy from itself and not from the star, so that a loss in one save is carried on
    // instead of being repaired by the next.
    if (tick % 100 == 0) copy = Reload(*copy);
    if (tick % 10 == 0 && star.SortedShips.size() > 0) {
      // Ship and target are chosen once and kept as ids, because each system has its own objects.
      // Ships without an owner get no order.
      const int ship = star.SortedShips.All()[size_t(rng.Next(int(star.SortedShips.size())))]->ObjectID;
      const int target =
          star.SortedStaticObjects.All()[size_t(rng.Next(int(star.SortedStaticObjects.size())))]->ObjectID;
      for (LogicSolarSystem* each : {&star, copy.get()})
        if (each->GetCapitalShipByObjectId(ship)->OwnerPlayerId != 0)
          each->GetCapitalShipByObjectId(ship)->TravelTo(*each->GetStaticObjectByObjectId(target));
    }
    star.CatchUpToTick(tick);
    copy->CatchUpToTick(tick);
    CheckEqual(star, *copy, tick);
  }
  // Makes sure that the war was not an idle one, in which equal checksums would prove little.
  int numRelics = 0;
  for (const LogicStaticObject& object : star.SortedStaticObjects) numRelics += int(object.m_lstTradeJobs.size());
  CHECK(numRelics > 0);
  CHECK(star.WhiteStarStats->Alliance1TotalDamage + star.WhiteStarStats->Alliance2TotalDamage > 0);
}

namespace {
/// What a match gives its winner.
struct Prize : LogicSolarSystemListener {
  int Wins = 0;
  std::vector<int64_t> Homes;  // of the ships that leave

  void RefreshAchievementProgressForPlayer(int64_t, UnlockType type, int amount) override {
    if (type == UnlockType::BSWins) Wins += amount;
  }
  // Notes the home once for each ship, so two ships that leave together count as two.
  void JumpShipsToOtherSystem(const std::vector<LogicCapitalShip*>& ships, int64_t home, int64_t) override {
    Homes.insert(Homes.end(), ships.size(), home);
  }
};
}  // namespace

TEST_CASE("bots fight a blue star's match to its end, the same after every save, and a player can win it") {
  constexpr int64_t Player = 501, Home = 77;
  TestClock clock(0);
  int numWins = 0;
  // The counter is also the clock from which the star gets its seed, so each round plays another
  // match.
  for (clock.Seconds = 1; clock.Seconds <= 10; ++clock.Seconds) {
    CAPTURE(clock.Seconds);
    LogicSolarSystem star(4);
    // Made anew for each match, so wins and homes start from nothing.
    Prize prize, prizeOfCopy;
    LogicBlueStarSystemGenerator::GenerateSolarSystem(star, *Tables().GetBlueStarGenData(), 0, {Player}, 5, {});
    auto made = std::make_unique<LogicCapitalShip>(Tables().GetBattleship(), true);
    made->SetOwnerPlayer(Player);
    made->HomeSystemID = Home;
    made->UpgradeToLevel(6);
    star.AddFleet(std::move(made), false, star.GetClosestStaticObject<LogicAsteroidField>({}));
    star.Listener = &prize;
    std::unique_ptr<LogicSolarSystem> copy;
    const LogicBlueStarMissionStats& match = *star.BlueStarStats;
    // The limit of 900 s keeps a match that never ends from hanging the test; the check after the
    // loop then fails.
    for (int tick = 0; !match.MatchEnded && tick < 900 * LogicTime::TicksPerSecond; ++tick) {
      // Tick 0 makes the copy from the star, before it is first used; later ticks load it from
      // itself. The listener is set again, as the loaded system is a new object.
      if (tick % 500 == 0) {
        copy = Reload(copy ? *copy : star);
        copy->Listener = &prizeOfCopy;
      }
      RunTicks(star, 1);
      RunTicks(*copy, 1);
      CheckEqual(star, *copy, tick);
    }
    CHECK(match.MatchEnded);

    const auto standings = match.GetFinalStandings();
    CHECK(int(standings.size()) == match.NumParticipants);
    CHECK(std::ranges::count(standings, Player, &LogicBlueStarMissionStats::BlueStarPlayerStanding::PlayerId) == 1);
    const bool hasWon = match.GetStandingForPlayer(Player) == 0;
    CHECK(hasWon == (match.WinningPlayerId == Player));
    // The winner's one ship goes home exactly once, and a loser's ship is not sent at all.
    CHECK(prize.Homes == (hasWon ? std::vector{Home} : std::vector<int64_t>()));
    CHECK((prize.Wins == hasWon && prizeOfCopy.Wins == hasWon));
    numWins += hasWon;
  }
  CAPTURE(numWins);
  // Both outcomes must occur in the ten matches, or one side of the checks above would never have
  // been tried.
  CHECK((numWins > 0 && numWins < 10));
}
