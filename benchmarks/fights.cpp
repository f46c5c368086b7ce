#include <cstdio>

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/redstargenerator.h"
#include "logic/missions/whitestar.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/sector.h"
#include "logic/world/solarsystem.h"

// Fights for red stars, sector by sector, with battleships that a player has when a level opens, and without a hand on
// them: how many sectors fall to one ship, and to the ships of a full team?

constexpr int64_t Player = 7;

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

static LogicSector* GetSector(const LogicSolarSystem& system, const LogicGameObject& object) {
  return system.HexGrid.GetSectorAtPosition(object.m_position);
}

static int CountShips(const LogicSolarSystem& system, const LogicSector& sector, int64_t owner) {
  int count = 0;
  for (const LogicCapitalShip& ship : system.SortedShips)
    count += ship.OwnerPlayerId == owner && GetSector(system, ship) == &sector;
  return count;
}

static void AddBattleship(LogicSolarSystem& system, const LogicSector& sector, int angle, int design, int modules) {
  LogicStaticObject* dock = nullptr;
  for (LogicStaticObject& object : system.SortedStaticObjects)
    if (!dock && GetSector(system, object) == &sector) dock = &object;
  auto newShip = std::make_unique<LogicCapitalShip>(Tables().GetBattleship(), true);
  newShip->OwnerPlayerId = Player;
  newShip->m_allianceId = 1;
  newShip->UpgradeToLevel(design);
  LogicCapitalShip& ship = system.AddFleet(std::move(newShip), false, dock, uint8_t(angle));
  if (modules < 0) return;  // just built
  ship.ReplaceModule(*Tables().GetModuleByName("Battery"), modules, 0);
  ship.AddModule(*Tables().GetModuleByName("PassiveShield"), modules, 1, true);
}

struct Fleet {
  int NumShips, Design, Modules;
};

struct Score {
  int Fights = 0, Won = 0;
  int GetPercent() const { return 100 * Won / std::max(Fights, 1); }
};

/// Sends a fleet to each of a star's sectors with hostile ships, as if there were no others. Those count that leave
/// some of its ships alive.
static void Fight(LogicSolarSystem& star, Fleet fleet, int seconds, Score& score) {
  const std::vector<uint8_t> save = star.SaveToFB();
  for (size_t i = 0; i < star.HexGrid.Sectors.size(); ++i) {
    if (!CountShips(star, star.HexGrid.Sectors[i], 0)) continue;
    LogicSolarSystem system;
    system.LoadFromFB(save);
    const LogicSector& sector = system.HexGrid.Sectors[i];
    for (int ship = 0; ship < fleet.NumShips; ++ship) AddBattleship(system, sector, ship, fleet.Design, fleet.Modules);
    for (int subtick = 0; subtick < seconds * LogicTime::SubTicksPerSecond; ++subtick) system.Subtick();
    ++score.Fights;
    score.Won += CountShips(system, sector, Player) > 0;
  }
}
/// One star is luck, so it takes some of the same kind.
static Score FightFourStars(Fleet fleet, int seconds, const auto& generate) {
  Score score;
  static int64_t s_now;  // seeds the star
  LogicTime::LocalClock = [] { return s_now; };
  for (s_now = 0; s_now < 4000; s_now += 1000) {
    LogicSolarSystem star;
    generate(star, int(s_now));
    Fight(star, fleet, seconds, score);
  }
  return score;
}

static int FightRedStar(int level, Fleet fleet) {
  const auto generate = [level](LogicSolarSystem& star, int) {
    LogicRedStarSystemGenerator::GenerateSolarSystem(star, *Tables().GetRedStarGenData(), level, {1}, {Player}, 0, 0);
  };
  return FightFourStars(fleet, 300, generate).GetPercent();
}

/// The guards of relics, within a day of the five that such a star lasts.
static int FightWhiteStar(Fleet fleet) {
  const auto generate = [](LogicSolarSystem& star, int seed) {
    LogicAllianceHeader alliances[2];
    alliances[0].m_allianceId = 1, alliances[1].m_allianceId = 2;
    LogicWhiteStarSystemGenerator::GenerateSolarSystem(star, *Tables().GetSolarSystemGenDataByName("WhiteStar"), 0,
                                                       alliances[0], alliances[1], 5, seed, 0);
    star.m_tickConfig->PreparationEndTick = 0;
  };
  return FightFourStars(fleet, 24 * 3600, generate).GetPercent();
}

int main() {
  LogicConfig::DataFolder = "LogicData";
  LogicDataTables::LoadAll();
  std::printf("white_star_alone %d %%_won %d\n", FightWhiteStar({1, 0, -1}), 75);
  std::printf("white_star_three %d %%_won %d\n", FightWhiteStar({3, 0, -1}), 100);
  const struct {
    int Design, Modules, AloneAim, TeamAim;
  } levels[] = {{1, 0, 100, 100}, {1, 0, 100, 100}, {1, 1, 80, 100}, {2, 1, 50, 100}, {3, 2, 30, 90},
                {3, 3, 10, 80},   {4, 4, 0, 70},    {5, 4, 0, 70},   {6, 4, 0, 70},   {6, 6, 0, 70}};
  int level = 0;
  for (const auto& [design, modules, aloneAim, teamAim] : levels) {
    ++level;
    std::printf("red_star_%d_alone %d %%_won %d\n", level, FightRedStar(level, {1, design, modules}), aloneAim);
    std::printf("red_star_%d_team %d %%_won %d\n", level, FightRedStar(level, {4, design, modules}), teamAim);
  }
}
