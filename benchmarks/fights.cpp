#include <cstdio>

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/redstargenerator.h"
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
  newShip->UpgradeToLevel(design);
  LogicCapitalShip& ship = system.AddFleet(std::move(newShip), false, dock, uint8_t(angle));
  ship.ReplaceModule(*Tables().GetModuleByName("Battery"), modules, 0);
  ship.AddModule(*Tables().GetModuleByName("PassiveShield"), modules, 1, true);
}

/// How many of the sectors with hostile ships leave some of the player's alive after five minutes, in percent. One red
/// star is luck, so it takes some of the same level.
static int Fight(int level, int numShips, int design, int modules) {
  int fights = 0, won = 0;
  static int64_t s_now;  // seeds the star
  LogicTime::LocalClock = [] { return s_now; };
  for (s_now = 0; s_now < 4000; s_now += 1000) {
    LogicSolarSystem star;
    LogicRedStarSystemGenerator::GenerateSolarSystem(star, *Tables().GetRedStarGenData(), level, {1}, {Player}, 0, 0);
    const std::vector<uint8_t> save = star.SaveToFB();
    for (size_t i = 0; i < star.HexGrid.Sectors.size(); ++i) {
      if (!CountShips(star, star.HexGrid.Sectors[i], 0)) continue;
      LogicSolarSystem system;
      system.LoadFromFB(save);
      const LogicSector& sector = system.HexGrid.Sectors[i];
      for (int ship = 0; ship < numShips; ++ship) AddBattleship(system, sector, ship, design, modules);
      for (int subtick = 0; subtick < 300 * LogicTime::SubTicksPerSecond; ++subtick) system.Subtick();
      ++fights;
      won += CountShips(system, sector, Player) > 0;
    }
  }
  return 100 * won / fights;
}

int main() {
  LogicConfig::DataFolder = "LogicData";
  LogicDataTables::LoadAll();
  const struct {
    int Design, Modules, AloneAim, TeamAim;
  } levels[] = {{1, 0, 100, 100}, {1, 0, 100, 100}, {1, 1, 80, 100}, {2, 1, 50, 100}, {3, 2, 30, 90},
                {3, 3, 10, 80},   {4, 4, 0, 70},    {5, 4, 0, 70},   {6, 4, 0, 70},   {6, 6, 0, 70}};
  int level = 0;
  for (const auto& [design, modules, aloneAim, teamAim] : levels) {
    ++level;
    std::printf("red_star_%d_alone %d %%_won %d\n", level, Fight(level, 1, design, modules), aloneAim);
    std::printf("red_star_%d_team %d %%_won %d\n", level, Fight(level, 4, design, modules), teamAim);
  }
}
