#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/redstar.h"
#include "logic/missions/whitestar.h"
#include "logic/players/records.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/savedata/savebuffer.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/stationdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/planetdata.h"
#include "logic/world/projectile.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"

void LogicStarSystemLogEntry::Fields(SaveFields& f, LogicStarSystemLogEntrySaveDataT& data) {
  f(EntryType, data.EntryType);
  f(Position.x, data.PosX);
  f(Position.y, data.PosY);
  f(PlayerID, data.PlayerId);
  f(Timestamp, data.Timestamp);
  f(ObjectID, data.ObjectID);
  f(DataIdx, data.DataIdx);
}

void CustomTickConfig::Fields(SaveFields& f, CustomTickConfigSaveDataT& data) {
  f(SimulationStartTS, data.SimulationStartTS);
  f(LastSimulatedTick, data.LastSimulatedTick);
  f(TickPeriodInSec, data.TickPeriodInSeconds);
  f(PreparationEndTick, data.PreparationEndTick);
  f.Demand(TickPeriodInSec > 0, "slowed time needs a period");
}

/// What ticks and orders count on without asking.
static void CheckLoaded(const LogicSolarSystem& system) {
  constexpr int unit = LogicSolarSystem::TimeModulatorTickUnit, fastest = 100 * unit;
  if (system.TimeModulatorFactor < 0 || system.TimeModulatorFactor > fastest || system.m_timeModulatorCounter < 0 ||
      system.m_timeModulatorCounter >= unit)
    throw DataError("time runs at no speed that there is");
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const size_t rows = system.IsYellowStar() ? tables.m_lstYellowStarSectors.size()
                      : system.IsRedStar()  ? tables.m_lstRedStarSectors.size()
                                            : INT_MAX;
  for (const LogicSector& sector : system.HexGrid.Sectors)
    if (sector.SectorDataIndex < -1 || sector.SectorDataIndex >= int(rows))
      throw DataError("a sector needs row ", sector.SectorDataIndex, " of ", rows);
}

/// What the system itself remembers. Its objects follow.
void LogicSolarSystem::Fields(SaveFields& f, LogicSolarSystemSaveDataT& data) {
  f(CustomStarType, data.CustomStarType);
  f(OwnerPlayerId, data.OwnerPlayer);
  f(m_lastUpdatedTimestamp, data.LastUpdated);
  f(m_NextObjectID, data.NextObjectId);
  f(m_planetGenerationSeed, data.PlanetGenerationSeed);
  f(Version, data.Version);
  f(SolarSystemGenDataIdx, data.SolarSystemGenDataIdx);
  f(SolarSystemGenLevel, data.SolarSystemGenLevel);
  f(StartingCellQ, data.StartingCellQ);
  f(StartingCellR, data.StartingCellR);
  f.Table(HexGrid, data.HexMap);

  f(IsSimulating, data.IsSimulating);
  f(TimeModulatorFactor, data.TimeModulationFactor);
  f(m_timeModulatorCounter, data.TimeModulationCounter);
  f.Table(m_tickConfig, data.TickConfig);

  f.Table(*m_tradeJobManager, data.TradeJobManager);
  f(EnableJobRefresh, data.EnableJobRefresh);
  f(m_ticksRemainingForNextJobsRefresh, data.TicksRemainingForJobsRefresh);
  f(m_crystalPackShipmentsRemaining, data.AmountCrystalPackShipmentsRemaining);
  f(m_nextCrystalPackShipmentTickCounter, data.NextCrystalPackShipmentTickCounter);

  f.Table(*m_combatManager, data.CombatManager);
  const auto mission = [&](auto& stats, auto& saved) {
    if (f.Has(stats != nullptr, saved)) f.Table(stats, saved);
  };
  mission(RedStarStats, data.RedStarStats);
  mission(WhiteStarStats, data.WhiteStarStats);
  mission(BlueStarStats, data.BlueStarStats);

  f(PlayersWithAccess, data.PlayersWithAccess);
  f.Pairs(PlayerDefaultStartingPositions, data.PlayerDefaultStartingPositions);
  f(CurrentOwnerPlayerHydrogenAmount, data.CurrentOwnerPlayerHydroAmount);
  f.List(SystemLog, data.LogEntries);

  f(LastCompletedTutorialStepIndex, data.LastCompletedTutorialStepIdx);
  f(HasJumpedTransportShip, data.HasJumpedScoutShip);
  f(MiningTutorialStepComplete, data.MiningTutorialStepComplete);
  f(ViewAchievementsTutorialStepComplete, data.ViewAchievementsTutorialStepComplete);
  f(ViewObjectivesTutorialStepComplete, data.ViewObjectivesTutorialStepComplete);
}

/// Saves all objects of one class.
template <class Object> static void SaveObjects(SaveFields& f, const auto& objects, auto& saved) {
  for (LogicGameObject& object : objects)
    if (auto* match = dynamic_cast<Object*>(&object)) f.Table(*match, saved.emplace_back());
}

std::vector<uint8_t> LogicSolarSystem::SaveToFB(bool includeServerOnlyFields) {
  PerformSystemUpgradeIfNeeded();
  m_lastUpdatedTimestamp = LogicTime::GetCurrentTimestamp();
  SaveFields f(false);
  LogicSolarSystemSaveDataT data;
  Fields(f, data);
  for (auto& [id, player] : m_lstAllPlayersInThisSystem) f.Table(*player, data.PlayerInfos.emplace_back());
  if (m_star) f.Table(*m_star, data.Star);
  if (BSAnomaly) f.Table(*BSAnomaly, data.BsAnomaly);
  SaveObjects<LogicPlanet>(f, AllObjects, data.Planets);
  SaveObjects<LogicMoon>(f, AllObjects, data.Moons);
  SaveObjects<LogicAsteroidField>(f, AllObjects, data.AsteroidFields);
  SaveObjects<LogicSpaceBuilding>(f, AllObjects, data.Buildings);
  SaveObjects<LogicKorvathStation>(f, AllObjects, data.KorvathStations);
  SaveObjects<LogicCapitalShip>(f, SortedShips, data.Fleets);
  SaveObjects<LogicProjectile>(f, SortedProjectiles, data.Projectiles);
  if (includeServerOnlyFields && Listener) {
    data.ServerFields = std::make_unique<LogicSolarSystemServerFieldsSaveDataT>();
    Listener->SaveServerFields(*data.ServerFields);
  }
  return PackSave(data, "QSSV");
}

/// The row that an object was made from.
template <class Row> static const Row& GetRow(const std::vector<Row>& rows, int index) {
  if (index < 0 || index >= int(rows.size())) throw DataError("a saved object needs row ", index, " of ", rows.size());
  return rows[index];
}

void LogicSolarSystem::LoadFromFB(std::span<const uint8_t> bytes) {
  Reset(nullptr, -1);
  m_loading = true;
  SaveFields f(true);
  const auto data = UnpackSave<LogicSolarSystemSaveDataT>(bytes);
  Fields(f, *data);
  CheckLoaded(*this);
  for (auto& saved : data->PlayerInfos) {
    auto player = std::make_unique<LogicPlayerInfo>();
    f.Table(*player, saved);
    m_lstAllPlayersInThisSystem[player->PlayerID] = std::move(player);
  }
  LoadObjects(f, *data);
  DeleteExtraShips();
  for (LogicStaticObject& object : SortedStaticObjects) object.OnSolarSystemLoaded();
  for (LogicCapitalShip& ship : SortedShips) ship.OnSolarSystemLoaded();
  for (LogicProjectile& projectile : SortedProjectiles) projectile.OnSolarSystemLoaded();
  if (data->ServerFields && Listener) Listener->LoadServerFields(*data->ServerFields);
  PerformSystemUpgradeIfNeeded();
  m_loading = false;
}

void LogicSolarSystem::LoadObjects(SaveFields& f, LogicSolarSystemSaveDataT& data) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto loadInto = [&](auto object, auto& saved) {
    f.Table(*object, saved);
    return object;
  };
  const auto loadStatic = [&](auto object, auto& saved) -> auto& {
    return AddStaticObject(loadInto(std::move(object), saved), true);
  };
  for (auto& saved : data.Fleets) AddFleet(loadInto(std::make_unique<LogicCapitalShip>(), saved), true);
  for (auto& saved : data.Projectiles) AddProjectile(loadInto(std::make_unique<LogicProjectile>(), saved), true);
  if (data.Star)
    m_star = &loadStatic(std::make_unique<LogicStar>(GetRow(tables.m_lstStarData, data.Star->DataIdx)), data.Star);
  for (auto& saved : data.Buildings)
    loadStatic(std::make_unique<LogicSpaceBuilding>(GetRow(tables.m_lstSpaceBuildingData, saved->DataIdx)), saved);
  for (auto& saved : data.KorvathStations)
    loadStatic(std::make_unique<LogicKorvathStation>(GetRow(tables.m_lstKorvathStationData, saved->DataIdx)), saved);
  for (auto& saved : data.AsteroidFields) loadStatic(std::make_unique<LogicAsteroidField>(), saved);
  for (auto& saved : data.Planets)
    loadStatic(std::make_unique<LogicPlanet>(GetRow(tables.m_lstPlanetData, saved->DataIdx)), saved);
  for (auto& saved : data.Moons) loadStatic(std::make_unique<LogicMoon>(), saved);
  if (data.BsAnomaly) {
    auto anomaly = loadInto(std::make_unique<LogicGameObject>(), data.BsAnomaly);
    BSAnomaly = anomaly.get();
    AddGameObject(std::move(anomaly));
  }
}

/// A server sends home what its owner's shipyard does not know of.
void LogicSolarSystem::DeleteExtraShips() {
  if (!LogicConfig::IsServer || !Listener) return;
  LogicShipProductionComponent* shipyard = GetOwnerPlayerShipyard();
  if (shipyard && server_GetNumberOfShipsForPlayer(OwnerPlayerId) > shipyard->GetTotalNumShipsBuilt())
    Listener->DeleteExtraShips(*shipyard, *this);
}
