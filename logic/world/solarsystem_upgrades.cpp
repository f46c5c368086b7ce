#include "logic/core/callbacks.h"
#include "logic/core/time.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/projectile.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"

// What each version of the saves asks of a system that an older one has saved.

static void RespawnAsteroids(LogicSolarSystem& system) {
  for (LogicStaticObject& object : system.SortedStaticObjects)
    if (dynamic_cast<LogicAsteroidField*>(&object)) object.DestroyObject();
  for (LogicSector& sector : system.HexGrid.Sectors) sector.RefreshAsteroidSpawns(LogicTime::TicksPerDay, system);
}

static void CalculateDockOffsets(LogicSolarSystem& system) {
  for (LogicStaticObject& object : system.SortedStaticObjects) object.RefreshDockedShipsOffset(0, nullptr);
}

static void FixEmptySectors(LogicSolarSystem& system) {
  for (LogicSector& sector : system.HexGrid.Sectors) {
    if (!sector.IsVisibleByPlayer(0) || sector.SectorDataIndex != -1) continue;
    LogicCallbacks::Instance->LogDebugFormat("Fixing empty sector on system {0}", system.SolarSystemID);
    sector.ExpandYellowStarSectorWithLowestAvailableSectorData(system);
  }
}

static void CalculateDockRowColIndices(LogicSolarSystem& system) {
  for (LogicStaticObject& object : system.SortedStaticObjects) object.UpgradeScript_SetDockRowColIndices();
}

static void SetShipDesignUpgradeLevels(LogicSolarSystem& system) {
  if (system.Listener) system.Listener->SetPlayerShipDesignLevelsFromShipsInCurrentSystem(system);
}

static void DestroyLingeringProjectiles(LogicSolarSystem& system) {
  for (LogicProjectile& projectile : system.SortedProjectiles)
    if (projectile.GetWaypointTravelComponent()->m_waypoints.empty()) projectile.DestroyProjectile(false);
}

/// What the steps before have made anew has no old amount.
static void ConvertAsteroidCapacitiesToFixedPoint(LogicSolarSystem& system) {
  for (LogicStaticObject& object : system.SortedStaticObjects)
    if (auto* field = dynamic_cast<LogicAsteroidField*>(&object); field && field->deprecated_MineralQuantityRemaining)
      field->ConvertDeprecatedCapacityToFixedPoint();
  for (LogicCapitalShip& ship : system.SortedShips)
    if (auto* miner = ship.GetLogicComponent<LogicMiningComponent>())
      miner->ConvertDeprecatedCarriedHydrogenToFixedPoint();
}

static void AddExtraTradeSlotToTransports(LogicSolarSystem& system) {
  for (LogicCapitalShip& ship : system.SortedShips) ship.AddExtraTradeSlotAtLv3PlusTransport();
}

/// Gives back what the module has cost, as it works differently now.
static void RefundShipmentAutopilot(LogicSolarSystem& system, const LogicCapitalShip& ship, LogicModule& autopilot) {
  autopilot.ActiveEffectTimer = 0;
  const int refund = autopilot.m_data->ActivationFuelCost[autopilot.FixedUpgradeLevel];
  const int64_t player = ship.OwnerPlayerId;
  if (refund < 1 || refund >= 6000)
    return LogicCallbacks::Instance->LogErrorFormat("Invalid hydro refund value calculated: {0} for player {1}", refund,
                                                    player);
  system.Listener->AddHydrogenFromMiningToPlayer(player, refund, 0);
  LogicCallbacks::Instance->LogDebugFormat("Refunding {0} hydrogen for active shipment autopilot, player {1}", refund,
                                           player);
}

static void HandleActivatedShipmentAutopilots(LogicSolarSystem& system) try {
  constexpr int ShipmentAutopilot = 22;  // its row
  if (!system.IsYellowStar() || !system.Listener) return;
  for (LogicCapitalShip& ship : system.SortedShips)
    for (LogicModule& module : ship.GetModules())
      if (module.m_data->m_dataIndex == ShipmentAutopilot && module.IsActive())
        RefundShipmentAutopilot(system, ship, module);
} catch (const std::exception& error) {
  LogicCallbacks::Instance->debug_error(Text("Error upgrading system: ", error.what()));
}

static void SpawnBlueStarAnomaly(LogicSolarSystem& system) {
  const auto* row = LogicYellowStarSectorData::SectorWithBSAnomaly;
  if (!system.IsYellowStar() || !row) return;
  const auto sector = std::ranges::find(system.HexGrid.Sectors, row->m_dataIndex, &LogicSector::SectorDataIndex);
  if (sector != system.HexGrid.Sectors.end()) sector->SpawnBSAnomaly(system);
}

void LogicSolarSystem::PerformSystemUpgradeIfNeeded() {
  static constexpr struct {
    int Version;
    void (*Upgrade)(LogicSolarSystem&);
  } steps[] = {{2, RespawnAsteroids},
               {3, CalculateDockOffsets},
               {3, FixEmptySectors},
               {4, CalculateDockRowColIndices},
               {5, SetShipDesignUpgradeLevels},
               {6, DestroyLingeringProjectiles},
               {7, ConvertAsteroidCapacitiesToFixedPoint},
               {8, AddExtraTradeSlotToTransports},
               {9, HandleActivatedShipmentAutopilots},
               {MaxSolarSystemVersion, SpawnBlueStarAnomaly}};
  for (const auto& step : steps)
    if (Version < step.Version) step.Upgrade(*this);
  Version = MaxSolarSystemVersion;
}
