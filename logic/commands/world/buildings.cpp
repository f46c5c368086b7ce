#include "logic/commands/world/buildings.h"

#include "logic/commands/world/ships.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/components/timemodulatorcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

// Where a building may stand. Each check gives the text of what is wrong, "" when there is none, or none.

using Fault = const char*;
static constexpr Fault c_none = nullptr;

static bool Report(Fault fault, std::string& errorTid) {
  if (fault) errorTid = fault;
  return !fault;
}

static bool IsBlueStarScanner(const LogicSpaceBuildingData& building) {
  return &building == LogicDataTables::Instance->GetBlueStarScanner();
}

static bool IsStarSector(const LogicSector& sector) { return sector.q == 0 && sector.r == 0; }

/// A scanner needs something beside it that no other scanner reveals.
static bool HasWorkForScanner(const LogicSolarSystem& ss, const LogicSector& sector, int64_t playerId) {
  return std::ranges::any_of(ss.HexGrid.GetNeighbours(sector), [&](const LogicSector* neighbour) {
    return !neighbour->IsVisibleByPlayer(playerId) && !neighbour->HasAdjacentShortRangeScanner(ss);
  });
}

static Fault CheckSector(const LogicSector& sector, const LogicSpaceBuildingData& building,
                         const LogicPlanet& builder) {
  const LogicSolarSystem& ss = *builder.m_solarSystem;
  if (building.RequiresStarSector && !IsStarSector(sector)) return "TID_HUD_PLACE_LOCATION_INVALID_NO_SUN";
  if (!building.RequiresStarSector && IsStarSector(sector)) return "TID_HUD_PLACE_LOCATION_INVALID_SUN";
  if (sector.GetNumBuildingsOfType(building) >= building.MaxPerSector)
    return "TID_HUD_PLACE_LOCATION_INVALID_SECTOR_ALREADY_HAS_BUILDING";
  if (building.RequiresEmptySector && sector.SortedPlanetsAndMoons.size() != 0)
    return "TID_HUD_PLACE_LOCATION_INVALID_MUST_BE_EMPTY_SECTOR";
  const LogicSector* home = ss.HexGrid.GetSectorAtPosition(builder.m_position);
  if (home != &sector && building.RequiredSectorDistance == 0)
    return "TID_HUD_PLACE_LOCATION_INVALID_MUST_BE_BUILDER_SECTOR";
  if (!home || home->DistanceFrom(sector) > building.RequiredSectorDistance)
    return "TID_HUD_PLACE_LOCATION_INVALID_MUST_BE_CLOSER_TO_BUILDER";
  int numShips = 0, numBases = 0;
  ss.GetKorvathNumbers(numShips, numBases, &sector);
  if (numShips > 0 || numBases > 0) return "TID_HUD_PLACE_LOCATION_INVALID_KORVATH";
  if (building.SectorUnlockCost[0] > 0 && !HasWorkForScanner(ss, sector, builder.OwnerPlayerId))
    return "TID_HUD_PLACE_LOCATION_INVALID_NO_NEED_FOR_SRS";
  if (!IsBlueStarScanner(building)) return c_none;
  if (!ss.BSAnomaly) return "";
  return ss.HexGrid.GetSectorAtPosition(ss.BSAnomaly->m_position) == &sector ? c_none : "TID_HUD_MUST_PLACE_ON_ANOMALY";
}

/// Whether other objects leave room. The place of the anomaly is kept free until a scanner stands there.
static bool HasRoom(const LogicSolarSystem& ss, LogicVector2 position, const LogicStaticObject* ignore,
                    bool mayStandOnAnomaly) {
  if (mayStandOnAnomaly) return true;
  for (const LogicStaticObject& object : ss.SortedStaticObjects) {
    const int distance = object.GetMinDistanceForBuildingPlacement();
    if (&object != ignore && distance > 0 && LogicVector2::distance(object.m_position, position) < distance)
      return false;
  }
  const bool hasScanner = std::ranges::any_of(ss.SortedStaticObjects.All(), [](const LogicStaticObject* object) {
    return object->m_data && object->m_data == LogicDataTables::Instance->GetBlueStarScanner();
  });
  return !ss.BSAnomaly || hasScanner ||
         LogicVector2::distance(ss.BSAnomaly->m_position, position) >= Globals().MinDistanceBetweenBuildings;
}

static bool IsInWorld(LogicVector2 position) {
  int lengthSquared;
  return LogicMath::IsVectorWithinWorldBounds(position.x, position.y, lengthSquared);
}

static LogicVector2 GetDock(LogicVector2 position, int dockAngle) {
  return LogicStaticObject::GetStaticObjectDockPosition(uint8_t(dockAngle), position,
                                                        LogicSpaceBuilding::DockOffsetDistance);
}

static Fault CheckLocation(const LogicSpaceBuildingData& building, const LogicPlanet& builder, LogicVector2 position,
                           const LogicSolarSystem& ss, int64_t playerId) {
  if (!IsInWorld(position)) return "TID_HUD_PLACE_LOCATION_INVALID_TOO_FAR";
  const LogicSector* sector = ss.HexGrid.GetSectorAtPosition(position);
  if (!sector) return "TID_HUD_PLACE_LOCATION_INVALID_TOO_FAR";
  if (!sector->IsVisibleByPlayer(playerId)) return "TID_HUD_PLACE_LOCATION_INVALID_NOT_VISIBLE";
  if (const Fault fault = CheckSector(*sector, building, builder)) return fault;
  if (position.getLength() < Globals().MinDistanceBetweenStarAndBuildings)
    return "TID_HUD_PLACE_LOCATION_INVALID_TOO_CLOSE_STAR";
  if (!HasRoom(ss, position, nullptr, IsBlueStarScanner(building))) return "TID_HUD_PLACE_LOCATION_INVALID_TOO_CLOSE";
  for (int angle = 0; angle < Globals().MaxDockAngleIndex; ++angle)
    if (ss.HexGrid.GetSectorAtPosition(GetDock(position, angle)) != sector)
      return "TID_HUD_PLACE_LOCATION_INVALID_SECTOR_EDGE";
  return c_none;
}

bool LogicBuySpaceBuildingCommand::IsSectorValidForBuilding(const LogicSector& sector,
                                                            const LogicSpaceBuildingData& building,
                                                            const LogicPlanet& builder, std::string& errorTid) {
  return Report(CheckSector(sector, building, builder), errorTid);
}

bool LogicBuySpaceBuildingCommand::IsValidBuildingLocation(const LogicSpaceBuildingData& building,
                                                           const LogicPlanet& builder, int x, int y,
                                                           const LogicSolarSystem& ss, int64_t playerId,
                                                           std::string& errorTid) {
  return Report(CheckLocation(building, builder, {x, y}, ss, playerId), errorTid);
}

// Buying

LogicBuySpaceBuildingCommand::LogicBuySpaceBuildingCommand(const LogicPlanet& builder, int posX, int posY,
                                                           const LogicSpaceBuildingData& data)
    : m_x(posX), m_y(posY), m_buildingDataIndex(data.m_dataIndex), m_builderPlanetId(builder.ObjectID) {
  m_creditCost = GetBuildingCost(data, *builder.m_solarSystem, builder.OwnerPlayerId);
}

int LogicBuySpaceBuildingCommand::GetNumExistingBuildingsInSolarSystem(const LogicSpaceBuildingData& data,
                                                                       const LogicSolarSystem& ss, int64_t playerId) {
  return int(std::ranges::count_if(ss.SortedStaticObjects.All(), [&](const LogicStaticObject* object) {
    return object->m_data == &data && object->OwnerPlayerId == playerId;
  }));
}

int LogicBuySpaceBuildingCommand::GetBuildingCost(const LogicSpaceBuildingData& data, const LogicSolarSystem& ss,
                                                  int64_t playerId) {
  return data.m_costs[data.SeparateBuildingPerLevel ? GetNumExistingBuildingsInSolarSystem(data, ss, playerId) : 0];
}

int LogicBuySpaceBuildingCommand::GetBuildingConstructionTime(const LogicSpaceBuildingData& data,
                                                              const LogicSolarSystem& ss, int64_t playerId,
                                                              bool alreadyAdded) {
  if (!data.SeparateBuildingPerLevel) return data.m_ConstructionTimeSeconds[0];
  return data.m_ConstructionTimeSeconds[GetNumExistingBuildingsInSolarSystem(data, ss, playerId) - alreadyAdded];
}

bool LogicBuySpaceBuildingCommand::CanBuildAdditionalBuildings(const LogicSpaceBuildingData& data,
                                                               const LogicSolarSystem& ss, int64_t playerId) {
  return !data.SeparateBuildingPerLevel || data.AllowAdditionalBuildingsAtMaxLevel ||
         GetNumExistingBuildingsInSolarSystem(data, ss, playerId) < data.m_levels;
}

bool LogicBuySpaceBuildingCommand::IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem&) {
  const LogicSpaceBuildingData* row = LogicDataTables::Instance->GetSpaceBuildingByIndex(m_buildingDataIndex);
  return row && step.MissionType == MissionType::ConstructBuilding && step.NameParam == row->m_name;
}

bool LogicBuySpaceBuildingCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicSpaceBuildingData* row = LogicDataTables::Instance->GetSpaceBuildingByIndex(m_buildingDataIndex);
  if (!row || !row->CanBeBuilt || !CanBuildAdditionalBuildings(*row, ss, playerId)) return Refuse();
  std::string reason;
  if (!ss.CanBuildBuildingForPlayer(*row, playerId, reason)) return Refuse(reason);
  const auto* builder = dynamic_cast<LogicPlanet*>(GetOwnObject(ss, m_builderPlanetId, playerId));
  if (!builder) return Refuse();
  const LogicVector2 first{m_x, m_y}, second{m_secondX, m_secondY};
  if (const Fault fault = CheckLocation(*row, *builder, first, ss, playerId)) return Refuse(fault);
  if (builder->m_upgradeLevel + 1 < row->RequiredPlanetLevel)
    return Refuse("TID_PRODUCTION_BUILDING_LOCKED", Text(row->RequiredPlanetLevel));
  if (GetBuildingCost(*row, ss, playerId) != m_creditCost) return Refuse();
  if (!row->BuyInPairs) return true;
  if (const Fault fault = CheckLocation(*row, *builder, second, ss, playerId)) return Refuse(fault);
  const int distance = Globals().MinDistanceBetweenBuildings;
  if (LogicVector2::distanceSquared(first, second) < distance * distance)
    return Refuse("TID_HUD_PLACE_LOCATION_INVALID_SECOND_OBJECT_MUST_BE_FURTHER_FROM_FIRST");
  const LogicSector* sector = ss.HexGrid.GetSectorAtPosition(first);
  return sector != ss.HexGrid.GetSectorAtPosition(second) ||
         sector->GetNumBuildingsOfType(*row) + 2 <= row->MaxPerSector ||
         Refuse("TID_HUD_PLACE_LOCATION_INVALID_SECTOR_ALREADY_HAS_BUILDING");
}

void LogicBuySpaceBuildingCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const LogicSpaceBuildingData& row = *LogicDataTables::Instance->GetSpaceBuildingByIndex(m_buildingDataIndex);
  const auto add = [&](LogicVector2 position) -> LogicSpaceBuilding& {
    auto building = std::make_unique<LogicSpaceBuilding>(row, true);
    building->m_position = position;
    building->OwnerPlayerId = m_playerId;
    return ss.AddStaticObject(std::move(building));
  };
  const bool isOnAnomaly = IsBlueStarScanner(row) && ss.BSAnomaly;
  LogicSpaceBuilding* building = &add(isOnAnomaly ? ss.BSAnomaly->m_position : LogicVector2{m_x, m_y});
  // The level comes first: a building that takes no time is finished by the next line.
  if (row.SeparateBuildingPerLevel)
    building->SetUpgradeLevel(GetNumExistingBuildingsInSolarSystem(row, ss, m_playerId) - 2);
  building->StartConstructionOrUpgradeToNextLevel();
  if (building->SupportsShipments()) building->SetTradeStationName();
  if (row.BuyInPairs) {
    building = &add({m_secondX, m_secondY});
    building->StartConstructionOrUpgradeToNextLevel();
  }
  if (auto* production = building->GetLogicComponent<LogicShipProductionComponent>())
    production->CalculateInitialShipsBuiltBasedOnCurrentScene();
}

// Moving

LogicCommandMoveBuilding::LogicCommandMoveBuilding(const LogicSpaceBuilding& bld, LogicVector2 newPosition)
    : m_buildingId(bld.ObjectID), m_newPosX(newPosition.x), m_newPosY(newPosition.y) {
  const LogicHexGridMap& grid = bld.m_solarSystem->HexGrid;
  const LogicSector *current = grid.GetSectorAtPosition(bld.m_position), *next = grid.GetSectorAtPosition(newPosition);
  if (current && next) m_fuelCost = GetMovementCost(bld.GetBuildingData(), *current, *next);
}

int LogicCommandMoveBuilding::GetMovementCost(const LogicSpaceBuildingData& data, const LogicSector& currentSector,
                                              const LogicSector& newSector) {
  return data.MoveHydrogenCostPerSector * (currentSector.DistanceFrom(newSector) + 1);
}

static Fault CheckSectorToMoveTo(const LogicSector& sector, const LogicSpaceBuilding& building) {
  const LogicSpaceBuildingData& row = building.GetBuildingData();
  const bool isThere = sector.SortedBuildings.Find(building.ObjectID);
  if (sector.HasKorvath()) return "TID_HUD_MOVE_LOCATION_INVALID_KORVATH";
  if (IsStarSector(sector) && !row.RequiresStarSector) return "TID_HUD_PLACE_LOCATION_INVALID_SUN";
  if (row.AllowMoveInSameSectorOnly && !isThere) return "TID_HUD_MUST_MOVE_TO_SAME_SECTOR";
  if (row.RequiresEmptySector && sector.SortedPlanetsAndMoons.size() != 0)
    return "TID_HUD_PLACE_LOCATION_INVALID_MUST_BE_EMPTY_SECTOR";
  return isThere || sector.GetNumBuildingsOfType(row) < row.MaxPerSector
             ? c_none
             : "TID_HUD_PLACE_LOCATION_INVALID_SECTOR_ALREADY_HAS_BUILDING";
}

static Fault CheckLocationToMoveTo(const LogicSpaceBuilding& building, LogicVector2 position, int64_t playerId) {
  const LogicSolarSystem& ss = *building.m_solarSystem;
  if (!IsInWorld(position)) return "TID_HUD_PLACE_LOCATION_INVALID_TOO_FAR";
  if (position.getLength() < Globals().MinDistanceBetweenStarAndBuildings)
    return "TID_HUD_PLACE_LOCATION_INVALID_TOO_CLOSE_STAR";
  const LogicSector* sector = ss.HexGrid.GetSectorAtPosition(position);
  if (!sector) return "";
  if (const Fault fault = CheckSectorToMoveTo(*sector, building)) return fault;
  if (!sector->IsVisibleByPlayer(playerId)) return "TID_HUD_PLACE_LOCATION_INVALID_NOT_VISIBLE";
  if (!HasRoom(ss, position, &building, false)) return "TID_HUD_PLACE_LOCATION_INVALID_TOO_CLOSE";
  return ss.HexGrid.GetSectorAtPosition(GetDock(position, 0)) == sector ? c_none
                                                                        : "TID_HUD_PLACE_LOCATION_INVALID_SECTOR_EDGE";
}

bool LogicCommandMoveBuilding::IsSectorValidToMoveBuilding(const LogicSector& sector,
                                                           const LogicSpaceBuilding& building, std::string& errorTid) {
  return Report(CheckSectorToMoveTo(sector, building), errorTid);
}

bool LogicCommandMoveBuilding::IsValidBuildingMoveLocation(const LogicSpaceBuilding& building, int x, int y,
                                                           int64_t playerId, std::string& errorTid) {
  return Report(CheckLocationToMoveTo(building, {x, y}, playerId), errorTid);
}

static LogicSpaceBuilding* AsBuilding(LogicStaticObject* object) { return dynamic_cast<LogicSpaceBuilding*>(object); }

bool LogicCommandMoveBuilding::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicSpaceBuilding* building = AsBuilding(GetOwnObject(ss, m_buildingId, playerId));
  if (!building || building->GetBuildingData().MoveHydrogenCostPerSector <= 0) return Refuse();
  const auto* lane = building->GetLogicComponent<LogicWarpLaneComponent>();
  if (lane && lane->m_activationTicksRemaining > 0) return Refuse("TID_CANNOT_MOVE_ACTIVE_WARP_HUB");
  const LogicVector2 target{m_newPosX, m_newPosY};
  if (const Fault fault = CheckLocationToMoveTo(*building, target, playerId)) return Refuse(fault);
  const LogicSector* current = ss.HexGrid.GetSectorAtPosition(building->m_position);
  const LogicSector* next = ss.HexGrid.GetSectorAtPosition(target);
  return (current && next && GetMovementCost(building->GetBuildingData(), *current, *next) == m_fuelCost) || Refuse();
}

void LogicCommandMoveBuilding::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicSpaceBuilding& building = *AsBuilding(ss.GetStaticObjectByObjectId(m_buildingId));
  for (LogicCapitalShip& ship : ss.SortedShips) ship.OnStaticObjectMoving(building);
  const LogicVector2 target{m_newPosX, m_newPosY};
  LogicSector* current = ss.HexGrid.GetSectorAtPosition(building.m_position);
  LogicSector* next = ss.HexGrid.GetSectorAtPosition(target);
  if (current != next) {
    current->RemoveBuilding(building);
    next->AddBuilding(building);
  }
  building.m_position = target;
  if (IsBlueStarScanner(building.GetBuildingData()) && ss.BSAnomaly) {
    ss.BSAnomaly->m_position = target;
    if (ss.Listener) ss.Listener->OnBSAnomalyUpdated(ss);
  }
  if (building.Listener) building.Listener->OnStaticObjectPositionChanged();
}

// Construction and upgrades

LogicCancelBuildingConstructionCommand::LogicCancelBuildingConstructionCommand(const LogicSpaceBuilding& bld)
    : buildingId(bld.ObjectID) {}

bool LogicCancelBuildingConstructionCommand::IsValidCommandForBuilding(const LogicSpaceBuilding* building,
                                                                       int64_t playerId) {
  return building && building->OwnerPlayerId == playerId && building->IsUnderConstruction() &&
         building->GetBuildingData().CanCancelBuild;
}

bool LogicCancelBuildingConstructionCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  return IsValidCommandForBuilding(AsBuilding(ss.GetStaticObjectByObjectId(buildingId)), playerId) || Refuse();
}

void LogicCancelBuildingConstructionCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicSpaceBuilding& building = *AsBuilding(ss.GetStaticObjectByObjectId(buildingId));
  const LogicSpaceBuildingData& row = building.GetBuildingData();
  const int64_t owner = building.OwnerPlayerId;
  m_diplomacyIndex = building.GetDiplomacyBuildingIndex();
  building.DestroyObject();
  // Without it, the next one costs what this one did.
  if (LogicConfig::IsServer)
    m_costToRefund = LogicBuySpaceBuildingCommand::GetBuildingCost(row, ss, owner) * row.CancelBuildRefundPct / 100;
}

void LogicCancelBuildingConstructionCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (!commandSucceeded) return;
  if (m_costToRefund > 0) player.EconomyManager.AddBC(m_costToRefund, true, false, true);
  player.DiplomacyManager.OnDiplomacyBuildingGone(m_diplomacyIndex);
}

LogicUpgradeBuildingCommand::LogicUpgradeBuildingCommand(const LogicSpaceBuilding& objectToUpgrade, int bcCost)
    : m_upgradeObjectId(objectToUpgrade.ObjectID) {
  m_creditCost = bcCost;
}

bool LogicUpgradeBuildingCommand::IsValidCommandForTutorialStep(const LogicTutorialStepData& step,
                                                                LogicSolarSystem& ss) {
  const LogicSpaceBuilding* building = AsBuilding(ss.GetStaticObjectByObjectId(m_upgradeObjectId));
  return building && step.MissionType == MissionType::UpgradeBuilding && step.NameParam == building->m_data->m_name;
}

bool LogicUpgradeBuildingCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicSpaceBuilding* building = AsBuilding(GetOwnObject(ss, m_upgradeObjectId, playerId));
  return (building && building->CanBeUpgraded() &&
          building->GetBuildingData().m_costs[building->m_upgradeLevel + 1] == m_creditCost) ||
         Refuse();
}

void LogicUpgradeBuildingCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicSpaceBuilding& building = *AsBuilding(ss.GetStaticObjectByObjectId(m_upgradeObjectId));
  const int nextLevel = building.m_upgradeLevel + 1;
  if (building.GetBuildingData().m_ConstructionTimeSeconds[nextLevel] > 0)
    return building.StartConstructionOrUpgradeToNextLevel();
  building.SetUpgradeLevel(nextLevel);
  building.OnUpgradeComplete();
}

LogicSpeedUpConstructionCommand::LogicSpeedUpConstructionCommand(const LogicSpaceBuilding& buildingToSpeedUp,
                                                                 int premiumCurrencyCost)
    : m_buildingObjectId(buildingToSpeedUp.ObjectID) {
  m_premiumCurrencyCost = premiumCurrencyCost;
}

bool LogicSpeedUpConstructionCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicSpaceBuilding* building = AsBuilding(GetOwnObject(ss, m_buildingObjectId, playerId));
  const int seconds = building ? building->GetRemainingConstructionOrUpgradeTimeInSeconds() : 0;
  return (seconds > 0 && m_premiumCurrencyCost >= Globals().GetNumPremiumCurrencyForTime(seconds)) || Refuse();
}

/// The two hubs of a pair are finished together.
void LogicSpeedUpConstructionCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicSpaceBuilding& building = *AsBuilding(ss.GetStaticObjectByObjectId(m_buildingObjectId));
  const auto findPartner = [&]() -> LogicSpaceBuilding* {
    for (const LogicSector& sector : ss.HexGrid.Sectors)
      for (LogicSpaceBuilding& other : sector.SortedBuildings)
        if (&other != &building && other.m_data == building.m_data && other.IsUnderConstruction() &&
            other.m_constructionTimer->m_remainingTicks == building.m_constructionTimer->m_remainingTicks)
          return &other;
    return nullptr;
  };
  if (building.m_data == LogicDataTables::Instance->GetWarpLaneHub())
    if (LogicSpaceBuilding* partner = findPartner()) partner->FinishConstructionNow();
  building.FinishConstructionNow();
}

LogicSpeedUpProductionCommand::LogicSpeedUpProductionCommand(const LogicGameObject& o, int premiumCurrencyCost)
    : m_planetObjectId(o.ObjectID) {
  m_premiumCurrencyCost = premiumCurrencyCost;
}

// What buildings do

LogicCommandSetTimeModulatorActive::LogicCommandSetTimeModulatorActive(const LogicSpaceBuilding& timeModulator,
                                                                       bool active)
    : m_buildingId(timeModulator.ObjectID), m_active(active) {}

bool LogicCommandSetTimeModulatorActive::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicSpaceBuilding* building = AsBuilding(GetOwnObject(ss, m_buildingId, playerId));
  return (building && building->GetLogicComponent<LogicTimeModulatorComponent>() &&
          m_active != ss.IsTimeModulationActive()) ||
         Refuse();
}

void LogicCommandSetTimeModulatorActive::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  auto& modulator = *ss.GetStaticObjectByObjectId(m_buildingId)->GetLogicComponent<LogicTimeModulatorComponent>();
  m_active ? modulator.Activate() : modulator.Deactivate();
}

LogicCommandActivateShipmentTeleport::LogicCommandActivateShipmentTeleport(const LogicSpaceBuilding& relay,
                                                                           const LogicSector& sector)
    : m_sectorQ(sector.q), m_sectorR(sector.r), m_relayObjectID(relay.ObjectID) {
  m_fuelCost = GetActivationFuelCost(relay);
}

int LogicCommandActivateShipmentTeleport::GetActivationFuelCost(const LogicSpaceBuilding& relay) {
  return relay.GetBuildingData().TSHydroCost[relay.m_upgradeLevel];
}

int LogicCommandActivateShipmentTeleport::GetNumSectorsWithShipmentTeleport(const LogicSolarSystem& ss) {
  return int(std::ranges::count_if(ss.HexGrid.Sectors,
                                   [](const LogicSector& s) { return s.ShipmentTeleportTicksRemaining > 0; }));
}

bool LogicCommandActivateShipmentTeleport::HasEnoughSectorCapacity(const LogicSolarSystem& ss,
                                                                   const LogicShipmentTeleportComponent& component) {
  const auto* relay = dynamic_cast<const LogicSpaceBuilding*>(&component.GetOwner());
  return relay && relay->m_upgradeLevel >= 0 &&
         GetNumSectorsWithShipmentTeleport(ss) <
             relay->GetBuildingData().TeleportShipmentMaxSectors[relay->m_upgradeLevel];
}

bool LogicCommandActivateShipmentTeleport::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicSpaceBuilding* relay = AsBuilding(GetOwnObject(ss, m_relayObjectID, playerId));
  const auto* component = relay ? relay->GetLogicComponent<LogicShipmentTeleportComponent>() : nullptr;
  const LogicSector* sector = ss.HexGrid.GetSector(m_sectorQ, m_sectorR);
  return (ss.OwnerPlayerId == playerId && component && sector && HasEnoughSectorCapacity(ss, *component) &&
          component->CanActivate(*sector) && GetActivationFuelCost(*relay) == m_fuelCost) ||
         Refuse();
}

void LogicCommandActivateShipmentTeleport::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const LogicStaticObject& relay = *ss.GetStaticObjectByObjectId(m_relayObjectID);
  relay.GetLogicComponent<LogicShipmentTeleportComponent>()->Activate(*ss.HexGrid.GetSector(m_sectorQ, m_sectorR));
}

LogicCommandLinkWarpGateHubs::LogicCommandLinkWarpGateHubs(const LogicSpaceBuilding& source,
                                                           const LogicSpaceBuilding& destination)
    : m_sourceObjectId(source.ObjectID), m_targetObjectId(destination.ObjectID) {
  m_fuelCost = GetFuelCost(source, destination);
}

int LogicCommandLinkWarpGateHubs::GetFuelCost(const LogicGameObject& a, const LogicGameObject& b) {
  return LogicVector2::distance(a.m_position, b.m_position) * Globals().DistanceToWarpGatePriceFactor / 100;
}

LogicWarpLaneComponent* LogicCommandLinkWarpGateHubs::GetWarpLane(int objectId, const LogicSolarSystem& ss,
                                                                  LogicSpaceBuilding*& building) {
  building = AsBuilding(ss.GetStaticObjectByObjectId(objectId));
  return building ? building->GetLogicComponent<LogicWarpLaneComponent>() : nullptr;
}

bool LogicCommandLinkWarpGateHubs::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  LogicSpaceBuilding *source, *target;
  const LogicWarpLaneComponent* sourceLane = GetWarpLane(m_sourceObjectId, ss, source);
  const LogicWarpLaneComponent* targetLane = GetWarpLane(m_targetObjectId, ss, target);
  if (!sourceLane || !targetLane || source->OwnerPlayerId != playerId) return Refuse();
  if (source == target) return Refuse("TID_HUD_CANNOT_LINK_WARP_LANE_TO_THIS_OBJECT");
  if (source->IsUnderConstruction() || target->IsUnderConstruction())
    return Refuse("TID_CANNOT_LINK_WARP_LANE_UNTIL_CONSTRUCTION_IS_DONE");
  if (target->OwnerPlayerId != playerId) return Refuse();
  if (sourceLane->m_activationTicksRemaining >= 0 || targetLane->m_activationTicksRemaining >= 0)
    return Refuse("TID_CANNOT_LINK_WARP_LANE_ALREADY_ACTIVE");
  if (LogicSetStaticObjectWaypointCommand::PassesThroughEmptySector(ss, source->GetDockPosition(0),
                                                                    target->GetDockPosition(0)))
    return Refuse("TID_CMD_ROUTE_EMPTY_SECTOR");
  return m_fuelCost == GetFuelCost(*source, *target) || Refuse();
}

void LogicCommandLinkWarpGateHubs::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicSpaceBuilding* building;
  LogicWarpLaneComponent& source = *GetWarpLane(m_sourceObjectId, ss, building);
  LogicWarpLaneComponent& target = *GetWarpLane(m_targetObjectId, ss, building);
  source.m_linkedObjectId = m_targetObjectId;
  target.m_linkedObjectId = m_sourceObjectId;
  source.m_activationTicksRemaining = target.m_activationTicksRemaining =
      Globals().WarpLaneActivationTimeHrs * LogicTime::TicksPerSecond * 3600;
}
