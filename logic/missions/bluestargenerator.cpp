/*
 * Builds a blue star in one pass over a generation row. GenerateSolarSystem resets and seeds the
 * system, makes the star and the grid, and asks for one incoming sector per slot. A slot with a
 * player id keeps the centre of its sector as a starting position, while a slot with id 0 gets a
 * bot battleship there. The non-star sectors are then filled from the sector tables, and the match
 * statistics are created last. One random stream runs through all these steps, so adding, dropping
 * or moving a draw changes whatever is drawn after it.
 */
#include "logic/missions/bluestargenerator.h"

#include <set>

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/gendata.h"
#include "logic/ships/ai/bot/bluestarbot.h"
#include "logic/ships/ai/bot/moduleai.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

// Bots

namespace {
/// The modules of a bot, and the brain that knows how to use them.
struct ModuleLoadout {
  // Handed to SetModuleConfig of the bot's AI handler. The battery and dart loadouts share a
  // value, since they differ in their weapon alone.
  int AIModuleConfig;
  // Looked up by name in the module table, and the result is dereferenced at once, so each name
  // must exist there. The order counts too, because modules draw their levels in turn.
  const char* Modules[6];
};
}  // namespace

static constexpr ModuleLoadout c_batteryLoadout{
    0, {"Battery", "PassiveShield", "Stealth", "Vengeance", "Salvage", "Fortify"}};
static constexpr ModuleLoadout c_dartLoadout{
    0, {"DartLauncher", "PassiveShield", "Stealth", "Vengeance", "Salvage", "Fortify"}};
static constexpr ModuleLoadout c_empLoadout{2, {"Battery", "PassiveShield", "EMP", "Salvage", "Fortify", "Destiny"}};
static constexpr ModuleLoadout c_teleportLoadout{
    1, {"Laser", "PassiveShield", "Teleport", "Salvage", "Stealth", "Destiny"}};

/// One listed more often is drawn more often.
static std::vector<const ModuleLoadout*> GetLoadouts(int rsLevel) {
  // The caller has clamped rsLevel to 3..8. At 3 the EMP loadout is the sole choice. At 8 the list
  // holds six entries, three of them darts, so half of the draws give a dart bot.
  std::vector<const ModuleLoadout*> loadouts{&c_empLoadout};
  if (rsLevel >= 4) loadouts.push_back(&c_teleportLoadout);
  if (rsLevel >= 5) loadouts.push_back(&c_batteryLoadout);
  if (rsLevel >= 8) loadouts.insert(loadouts.end(), 3, &c_dartLoadout);
  return loadouts;
}

static int PickModuleLevel(const LogicModuleData& module, int rsLevel, LogicRandom& rng) {
  // The upper bound of Next is exclusive. At rsLevel 8 the draw is 4, 5 or 6, which the clamp
  // turns into 4, 5 or 5; at 3 it is -1, 0 or 1, which becomes 0, 0 or 1. Levels count from 0, so
  // a module with fewer levels stops at m_levels - 1.
  return LogicMath::Min(std::clamp(rng.Next(rsLevel - 4, rsLevel - 1), 0, 5), module.m_levels - 1);
}

/// As good as the ships of the players.
static int GetHullLevel(const std::vector<int>& playerShipScores) {
  // Stays 0 without any scores, which also avoids a division by zero. Otherwise the division
  // rounds down: 100 and 201 give 150.
  int average = 0;
  for (const int score : playerShipScores) average += score;
  if (!playerShipScores.empty()) average /= int(playerShipScores.size());
  const LogicCapitalShipData& battleship = *LogicDataTables::Instance->GetBattleship();
  // Climbs to the first level whose BSScore is above the average, or to the last level. With
  // scores of 100, 150 and 200 at levels 1 to 3, an average of 150 passes levels 1 and 2 and stops
  // at 3.
  int level = 1;
  while (level < battleship.m_levels - 1 && battleship.BSScore[level] <= average) ++level;
  return level;
}

static void CreateBot(LogicSolarSystem& system, LogicVector2 position, const std::vector<int>& playerShipScores,
                      int rsLevel, LogicRandom& rng) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  auto ship = std::make_unique<LogicCapitalShip>(tables.GetBlueStarBot(), true);
  ship->m_position = position;
  ship->UpgradeToLevel(GetHullLevel(playerShipScores));
  // Bounds both the choice of loadout and the module levels. The hull does not depend on it, as it
  // follows the scores of the players.
  rsLevel = std::clamp(rsLevel, 3, 8);
  const std::vector<const ModuleLoadout*> loadouts = GetLoadouts(rsLevel);
  const ModuleLoadout& loadout = *loadouts[size_t(rng.Next(int(loadouts.size())))];
  for (const char* name : loadout.Modules) {
    const LogicModuleData& module = *tables.GetModuleByName(name);
    if (module.SlotType == ModuleSlotType::Weapon) {
      // The weapon goes in by replacement, and its installation is finished at once, so that the
      // bot does not start the match waiting for it.
      ship->ReplaceModule(module, PickModuleLevel(module, rsLevel, rng), 0)->FinishInstallNow();
    } else if (const int slot = ship->GetModuleInstallSlot(module.m_dataIndex); slot != -1) {
      // A module without a slot is left out silently. It takes no level draw either, so the draws
      // that follow move up.
      ship->AddModule(module, PickModuleLevel(module, rsLevel, rng), slot, true);
    }
  }
  if (auto* bot = dynamic_cast<LogicBlueStarBotAIHandler*>(ship->AIHandler.get()))
    bot->SetModuleConfig(loadout.AIModuleConfig);
  // Ownership passes to the system here, so the ship has to be fully fitted before this line.
  system.AddFleet(std::move(ship));
}

// The system

void LogicBlueStarSystemGenerator::PlaceAsteroids(LogicSolarSystem& system, const LogicSector& sector,
                                                  const LogicBlueStarSectorData& sectorData, LogicRandom& rng) {
  const LogicVector2 center = sector.GetCenterPosition(system.HexGrid);
  // The count is drawn once, when the loop starts. The + 1 makes the maximum reachable: 2 and 4
  // give Next(2, 5), so 2, 3 or 4 fields.
  for (int count = rng.Next(sectorData.AsteroidsMin, sectorData.AsteroidsMax + 1); count > 0; --count) {
    auto field = std::make_unique<LogicAsteroidField>();
    field->m_position = sector.GetRandomPositionInSector(center, system.HexGrid, rng, 100);
    system.AddStaticObject(std::move(field));
  }
}

static void CreateBlueStarSectors(LogicSolarSystem& system, LogicRandom& rng, const LogicSolarSystemGenData& genData,
                                  int level, const std::set<const LogicSector*>& incomingSectors,
                                  const std::vector<int64_t>& playerIDs, int rsLevel) {
  std::vector<LogicSector*> pending;
  system.HexGrid.CopyAllNonStarSectorsToList(pending);
  // Two draws of the rules for red stars, which nobody needs here, keep the others in their places.
  rng.Next(genData.MedRiskMining_Min[level], genData.MedRiskMining_Max[level] + 1);
  rng.Next(genData.HighRiskMining_Min[level], genData.HighRiskMining_Max[level] + 1);
  while (!pending.empty()) {
    const auto pick = pending.begin() + rng.Next(0, int(pending.size()));
    // Taken before the erase, which invalidates the iterator. The sector itself belongs to the
    // grid, so the reference stays good.
    LogicSector& sector = **pick;
    pending.erase(pick);
    // Row 0 is kept for the incoming sectors, wherever they lie. The others use their distance
    // from the star, which is at least 1 because the star's own sector is not in the list. Two
    // steps out means row 2.
    const int row = incomingSectors.contains(&sector) ? 0 : sector.DistanceFrom(0, 0);
    sector.ExpandBlueStarSector(system, LogicDataTables::Instance->GetBlueStarSector(row), rng,
                                playerIDs.empty() ? nullptr : &playerIDs, rsLevel);
  }
}

void LogicBlueStarSystemGenerator::GenerateSolarSystem(LogicSolarSystem& system, const LogicSolarSystemGenData& genData,
                                                       int level, const std::vector<int64_t>& playerIDs,
                                                       int korvRSLevel, const std::vector<int>& playerShipScores) {
  const size_t numSlots = size_t(genData.NumPlayersWithAccess[level]);
  // Refused before the system is touched. Fewer players than places is fine, since bots take the
  // rest.
  if (playerIDs.size() > numSlots)
    return LogicCallbacks::Instance->LogErrorFormat("A blue star for {0} players has {1} places", playerIDs.size(),
                                                    numSlots);
  system.Reset(&genData, level);
  system.CustomStarType = 3;
  system.InitializeRandom(GetSeedFromClock());
  LogicRandom rng = system.CreateNewRandom();
  system.Version = LogicSolarSystem::MaxSolarSystemVersion;
  system.PlayersWithAccess = playerIDs;
  // The padding is 0, the id that marks a bot. Three players in five places leave two zeros, and
  // so two bots below.
  system.PlayersWithAccess.resize(numSlots);
  system.PlayerDefaultStartingPositions.assign(numSlots, {});
  system.CreateStar(*genData.Stars[level]).GenerateStarName(rng);
  system.GenerateHexGrid(genData.HexGridSizeX[level], genData.HexGridSizeY[level], genData.HexGridMaxRadius[level],
                         genData.HexCellEdgeSize[level]);

  std::set<const LogicSector*> incomingSectors;
  // Drawn once and shared by all slots, which differ only in their index.
  const int baseAngle = rng.Next(360);
  for (size_t slot = 0; slot < numSlots; ++slot) {
    LogicSector& sector = GetIncomingSector(system, baseAngle, int(slot), int(numSlots));
    sector.CanSpawnIncomingStargate = true;
    incomingSectors.insert(&sector);
    const LogicVector2 center = sector.GetCenterPosition(system.HexGrid);
    if (system.PlayersWithAccess[slot] != 0) system.PlayerDefaultStartingPositions[slot] = center;
    else CreateBot(system, center, playerShipScores, korvRSLevel, rng);
  }
  CreateBlueStarSectors(system, rng, genData, level, incomingSectors, playerIDs, korvRSLevel);

  system.BlueStarStats = std::make_unique<LogicBlueStarMissionStats>();
  system.BlueStarStats->Initialize(genData.CollapseAreaSize, genData.CollapseReductionPerCycle, genData.CycleTicks,
                                   genData.StageStartSec);
  // Counted in the padded list, so this matches the number of CreateBot calls above.
  system.BlueStarStats->NumBots = uint8_t(std::ranges::count(system.PlayersWithAccess, 0));
  // Bots are participants as well, so the number of ships alive starts at the number of slots.
  system.BlueStarStats->NumParticipants = int(numSlots);
}
