#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

// Which goals a player may be offered, and at which level.

bool LogicPlayerGoalData::CheckPrerequisites(const LogicHumanPlayer& player) const {
  const int level = player.XPManager.GetLevel() + 1;
  if (IsTutorial() || level < MinPlayerLevel || level > MaxPlayerLevel) return false;
  if (ModuleReq != -1 && player.TechManager.GetModuleUnlockLevel(ModuleReq) < 0) return false;
  return !AppearsOnceOnly || !player.ServerFields ||
         !player.ServerFields->OneTimeGoalsAlreadyOffered.contains(m_dataIndex);
}

int LogicPlayerGoalData::GetValidGoalLevelForPlayer(const LogicHumanPlayer& player,
                                                    const LogicSolarSystem& homeSystem) const {
  const auto& completed = player.GoalManager.CompletedGoalLevels;
  const auto lastLevel = completed.find(m_dataIndex);
  const int rsLevel = player.RedStarManager.GetMaxRedStarMissionLevel(), influence = player.InfluencePoints;
  const int start = RecordProgress() && lastLevel != completed.end() ? lastLevel->second + 1 : 0;
  for (int level = std::min(start, m_levels - 1); level < m_levels; ++level)
    if (MinRSLevel[level] <= rsLevel && rsLevel <= MaxRSLevel[level] && MinInfluence[level] <= influence &&
        influence <= MaxInfluence[level] && IsGoalValid(level, player, homeSystem))
      return level;
  return -1;
}

static LogicSpaceBuilding* FindBuilding(const LogicSolarSystem& system, const LogicSpaceBuildingData* building) {
  return building ? system.GetOwnerPlayerBuilding(*building) : nullptr;
}

std::vector<const LogicPlanet*> LogicPlayerGoalData::GetEligiblePlanets(const LogicSolarSystem& system, int min,
                                                                        int max) {
  std::vector<const LogicPlanet*> planets;
  for (const LogicStaticObject& object : system.SortedStaticObjects)
    if (const auto* planet = dynamic_cast<const LogicPlanet*>(&object);
        planet && planet->OwnerPlayerId == system.OwnerPlayerId && min <= planet->m_upgradeLevel + 1 &&
        planet->m_upgradeLevel + 1 <= max)
      planets.push_back(planet);
  return planets;
}

static bool IsScanning(const LogicSolarSystem& system) {
  return std::ranges::any_of(system.SortedStaticObjects.All(), [](const LogicStaticObject* object) {
    const auto* scout = object->GetLogicComponent<LogicScoutComponent>();
    return scout && scout->m_ticksRemainingForScout >= 0;
  });
}

static int GetTransportCapacity(const LogicHumanPlayer& player) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData& transport = *tables.GetTransportShip();
  const LogicModuleData& shipmentBay = tables.m_lstModuleData[0];
  const int bayLevel = player.TechManager.GetModuleUnlockLevel(0);
  const bool hasBay = 0 <= bayLevel && bayLevel < shipmentBay.m_levels;
  return transport._JobCapacity[player.TechManager.GetShipUnlockedLevel(transport)] +
         (hasBay ? shipmentBay.ExtraTradeSlots[bayLevel] : 0);
}

/// Whether some of a player's planets are below a level, and how many planets he has.
static bool HasPlanetsBelowLevel(const LogicSolarSystem& system, int64_t playerId, int level, int& numPlanets) {
  bool found = false;
  numPlanets = 0;
  for (const LogicStaticObject* object : system.SortedStaticObjects.All())
    if (const auto* planet = dynamic_cast<const LogicPlanet*>(object); planet && planet->OwnerPlayerId == playerId) {
      found |= planet->m_upgradeLevel < level;
      ++numPlanets;
    }
  return found;
}

/// Seven sectors and one short range scanner: time for a second one.
static bool NeedsSecondScanner(const LogicSolarSystem& system) {
  const LogicSpaceBuildingData& scanner = *LogicDataTables::Instance->GetShortRangeScanner();
  int numSectors = 0, numScanners = 0;
  for (const LogicSector& sector : system.HexGrid.Sectors) {
    if (!sector.IsVisibleByPlayer(system.OwnerPlayerId)) continue;
    ++numSectors;
    numScanners += sector.GetNumBuildingsOfType(scanner);
  }
  return numSectors == 7 && numScanners == 1;
}

bool LogicPlayerGoalData::IsGoalValid(int level, const LogicHumanPlayer& player, const LogicSolarSystem& system) const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const int target = GoalTarget[level], param = IntParam[level];
  switch (GoalType) {
    case PlayerGoalType::UpgradeBuilding: {
      const LogicSpaceBuilding* building = FindBuilding(system, tables.GetSpaceBuildingByName(GetStringParam(level)));
      return building && building->m_upgradeLevel < target - 1;
    }
    case PlayerGoalType::JoinCorp: return player.AllianceId == 0 && !player.HasEverJoinedAlliance;
    case PlayerGoalType::UpgradePlanetToLevel: {
      const auto [min, max] = GetStringParamInts(level);
      return !GetEligiblePlanets(system, min, max).empty();
    }
    case PlayerGoalType::UpgradeToRSLevel: return player.RedStarManager.MaxStarLevel + 1 < target;
    case PlayerGoalType::UpgradeShip: {
      const LogicCapitalShipData* ship = tables.GetShipByName(GetStringParam(level));
      return ship && player.TechManager.GetShipUnlockedLevel(*ship) + 1 < target;
    }
    case PlayerGoalType::UnlockSector: return !IsScanning(system) && system.HexGrid.GetNumExploredSectors() <= param;
    case PlayerGoalType::DestroyKorvathInHomeStar: return system.GetTotalNumKorvathShips() >= param;
    case PlayerGoalType::ReachInfluence: return player.MaxInfluenceReached < target && player.InfluencePoints < target;
    case PlayerGoalType::DeliverShipmentsBatch: return GetTransportCapacity(player) >= param;
    case PlayerGoalType::UpgradeAllPlanets: {
      int numPlanets;
      return HasPlanetsBelowLevel(system, player.Id, target - 1, numPlanets) && numPlanets <= param;
    }
    case PlayerGoalType::FillResearchStation: {
      const LogicSpaceBuilding* station = FindBuilding(system, tables.GetResearchStation());
      const auto* research = station ? station->GetLogicComponent<LogicResearchComponent>() : nullptr;
      return research && research->HasFreeSlot();
    }
    case PlayerGoalType::ConstructSecondSRS: return NeedsSecondScanner(system);
    case PlayerGoalType::ConstructTimeModulator: return !FindBuilding(system, tables.GetTimeModulator());
    case PlayerGoalType::WinBSWithModule:
    case PlayerGoalType::WinBSFragments: return player.HasAccessToBlueStars;
    default: return true;
  }
}
