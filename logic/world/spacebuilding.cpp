#include "logic/world/spacebuilding.h"

#include "logic/commands/world/buildings.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/players/trade/transportitem.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/components/timemodulatorcomponent.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuildingdata.h"

LogicSpaceBuilding::LogicSpaceBuilding(const LogicSpaceBuildingData& data, bool withComponents)
    : LogicStaticObject(&data) {
  m_dockOffsetDistance = DockOffsetDistance;
  if (!withComponents) return;
  if (data.CanScanSectors) AddComponent<LogicScoutComponent>();
  if (data.ResearchSlots != 0) AddComponent<LogicResearchComponent>().SetMaxQueueSize(0);
  if (data.ShipyardCapacity[0] != 0) AddComponent<LogicShipProductionComponent>();
  if (data.IsWarpLane) AddComponent<LogicWarpLaneComponent>();
  if (data.TimeSpeedupMaxSeconds[0] > 0) AddComponent<LogicTimeModulatorComponent>();
  if (data.TeleportShipmentsDurationHr[0] > 0) AddComponent<LogicShipmentTeleportComponent>();
}

const LogicSpaceBuildingData& LogicSpaceBuilding::GetBuildingData() const {
  return static_cast<const LogicSpaceBuildingData&>(*m_data);
}

bool LogicSpaceBuilding::IsWarpLane() const { return GetBuildingData().IsWarpLane; }
bool LogicSpaceBuilding::SupportsShipments() const { return GetBuildingData().TotalShipmentCRPerDay[0] > 0; }

int LogicSpaceBuilding::GetCreditValueFromShipmentsPerDay() const {
  return m_upgradeLevel < 0 ? 0 : GetBuildingData().TotalShipmentCRPerDay[m_upgradeLevel];
}

uint8_t LogicSpaceBuilding::GetDiplomacyBuildingIndex() const {
  if (m_data != LogicDataTables::Instance->GetDiplomacyCenter()) return 255;
  int index = 0;
  for (const LogicStaticObject& object : m_solarSystem->SortedStaticObjects) {
    if (&object == this) break;
    index += object.m_data == m_data;
  }
  return uint8_t(index);
}

void LogicSpaceBuilding::SetTradeStationName() {
  if (const LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position))
    SetCustomName(sector->CalculateDisplayName());
}

// Construction and upgrades

bool LogicSpaceBuilding::CanBeUpgraded() const {
  return !GetBuildingData().SeparateBuildingPerLevel && m_upgradeLevel < m_data->m_levels - 1 && !IsUnderConstruction();
}

/// Of a row that gives each level a building of its own, the level is there from the first day.
bool LogicSpaceBuilding::IsUnderUpgrade() const {
  return IsUnderConstruction() && m_upgradeLevel >= 0 && !GetBuildingData().SeparateBuildingPerLevel;
}

int LogicSpaceBuilding::GetUpgradeCost() const {
  return CanBeUpgraded() ? GetBuildingData().m_costs[m_upgradeLevel + 1] : 0;
}

int LogicSpaceBuilding::GetUpgradeTime() const {
  return CanBeUpgraded() ? GetTotalTimeToConstructOrUpgradeToNextLevel() : 0;
}

int LogicSpaceBuilding::GetRemainingConstructionOrUpgradeTimeInSeconds() const {
  return m_constructionTimer ? m_constructionTimer->GetRemainingSeconds() : 0;
}

int LogicSpaceBuilding::GetTotalTimeToConstructOrUpgradeToNextLevel() const {
  const LogicSpaceBuildingData& data = GetBuildingData();
  if (m_upgradeLevel >= 0) return data.m_ConstructionTimeSeconds[m_upgradeLevel + 1];
  return LogicBuySpaceBuildingCommand::GetBuildingConstructionTime(data, *m_solarSystem, OwnerPlayerId, true);
}

void LogicSpaceBuilding::StartConstructionOrUpgradeToNextLevel() {
  m_constructionTimer.emplace(GetTotalTimeToConstructOrUpgradeToNextLevel());
  if (m_constructionTimer->m_remainingTicks <= 0) FinishConstructionNow();
}

void LogicSpaceBuilding::FinishConstructionNow() {
  if (!m_constructionTimer) return;
  const bool isFirst = m_upgradeLevel < 0;
  SetUpgradeLevel(m_upgradeLevel + 1);
  m_constructionTimer.reset();
  isFirst ? OnConstructionComplete() : OnUpgradeComplete();
}

void LogicSpaceBuilding::SetUpgradeLevel(int level) {
  if (level >= 0) m_upgradeLevel = LogicMath::Min(level, m_data->m_levels - 1);
}

void LogicSpaceBuilding::OnConstructionComplete() {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  OnLevelReached();
  if (m_data == tables.GetWhiteStarScanner() || m_data == tables.GetBlueStarScanner())
    m_solarSystem->RefreshSolarSystemDependentPlayerParameters();
  if (SupportsShipments()) {
    m_jobRefreshEnabled = true;
    LogicRandom rng = m_solarSystem->CreateNewRandom();
    m_solarSystem->m_tradeJobManager->RefreshJobsForTradeStation(rng, *this, Globals().ManualShipmentRefreshPeriods);
  }
  if (m_data == tables.GetTimeModulator()) UpdateOwnersGoal(PlayerGoalType::ConstructTimeModulator);
  if (m_data == tables.GetShipmentRelay() && m_solarSystem->Listener && m_solarSystem->OwnerPlayerId != 0)
    m_solarSystem->Listener->FillRelayWithPlayerFragments(m_solarSystem->OwnerPlayerId);
}

void LogicSpaceBuilding::OnUpgradeComplete() {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  OnLevelReached();
  UpdateOwnersGoal(PlayerGoalType::UpgradeBuilding, m_data->m_dataIndex, m_upgradeLevel);
  if (m_data == tables.GetShortRangeScanner()) UpdateOwnersGoal(PlayerGoalType::ConstructSecondSRS);
  if (m_data == tables.GetRedStarScanner()) UpdateOwnersGoal(PlayerGoalType::UpgradeToRSLevel, m_upgradeLevel + 1);
}

/// What the first level and all others have in common.
void LogicSpaceBuilding::OnLevelReached() {
  const LogicSpaceBuildingData& data = GetBuildingData();
  if (m_data == LogicDataTables::Instance->GetDiplomacyCenter() || data.ShipyardCapacity[0] > 0)
    m_solarSystem->RefreshSolarSystemDependentPlayerParameters();
  if (data.StarScannerType == 0) m_solarSystem->RefreshHomePlayerRedStarLevel();
  if (auto* research = GetLogicComponent<LogicResearchComponent>()) research->SetMaxQueueSize(data.ResearchSlots);
  if (auto* modulator = GetLogicComponent<LogicTimeModulatorComponent>())
    modulator->ResetAndRefillEnergy(data, m_upgradeLevel);
}

void LogicSpaceBuilding::UpdateOwnersGoal(PlayerGoalType type, int i1, int i2) {
  if (m_solarSystem->Listener && m_solarSystem->OwnerPlayerId != 0)
    m_solarSystem->Listener->UpdatePlayerGoal(m_solarSystem->OwnerPlayerId, type, nullptr, i1, i2);
}

// A static object

bool LogicSpaceBuilding::CanChangeName() const { return GetBuildingData().CanBeRenamed; }
int LogicSpaceBuilding::GetMinDistanceForBuildingPlacement() const { return Globals().MinDistanceBetweenBuildings; }
int LogicSpaceBuilding::GetMaxShipments() const { return Globals().MaxNumTradeJobsForSpaceStation; }

bool LogicSpaceBuilding::SupportsTimewarp() const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  return m_data != tables.GetWarpLaneHub() && m_data != tables.GetTimeModulator();
}

void LogicSpaceBuilding::OnSolarSystemLoaded() {
  LogicStaticObject::OnSolarSystemLoaded();
  if (LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position)) sector->AddBuilding(*this);
  else LogicCallbacks::Instance->debug_error("Building can't find its sector");
}

void LogicSpaceBuilding::DestroyObject() {
  if (LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position)) sector->RemoveBuilding(*this);
  LogicStaticObject::DestroyObject();
}

void LogicSpaceBuilding::Tick() {
  LogicStaticObject::Tick();
  if (!m_constructionTimer) return;
  m_constructionTimer->Tick();
  if (m_constructionTimer->GetRemainingSeconds() < 1) FinishConstructionNow();
}

int LogicSpaceBuilding::GetMaxFastForwardTime() const {
  const int limit = LogicStaticObject::GetMaxFastForwardTime();
  const int secondsLeft = GetRemainingConstructionOrUpgradeTimeInSeconds();
  return secondsLeft > 0 ? LogicMath::Min(limit, secondsLeft + 1) : limit;
}

/// What is finished works at once, and not from the owner's return on.
void LogicSpaceBuilding::FastForwardTime(int numSeconds) {
  LogicStaticObject::FastForwardTime(numSeconds);
  if (!m_constructionTimer) return;
  m_constructionTimer->FastForwardTime(numSeconds);
  if (m_constructionTimer->GetRemainingSeconds() < 1) FinishConstructionNow();
}

void LogicSpaceBuilding::AddState(StateSink& s) const {
  LogicStaticObject::AddState(s);
  s.Add(m_upgradeLevel, ObjectID, "_lvl");
  s.Add(FoldId(StargateSystemTarget), ObjectID, "_sgtid");
  if (m_constructionTimer) s.Add(m_constructionTimer->m_remainingTicks, ObjectID, "_ctr");
  s.Add(FoldId(StargateSystemTarget), ObjectID, "_sgst");
}

void LogicSpaceBuilding::Fields(SaveFields& f, LogicSpaceBuildingSaveDataT& data) {
  f.Table<LogicStaticObject>(*this, data.Baseclass);
  f(m_upgradeLevel, data.UpgradeLevel);
  f.Table(m_constructionTimer, data.Timer);
  f(StargateSystemTarget, data.JumpgateTarget);
  f(IsStargateReturnPoint, data.IsStargateReturnPoint);
  f(OwningAllianceId, data.OwningAllianceId);
  f(LinkedDiplomacyPlayerId, data.LinkedDiplomacyPlayerId);
  // A loaded building has the components of its save, in this order.
  f.Component<LogicResearchComponent>(*this, data.ResearchComponent);
  f.Component<LogicScoutComponent>(*this, data.ScoutComponent);
  f.Component<LogicShipProductionComponent>(*this, data.ShipProdComponent);
  f.Component<LogicWarpLaneComponent>(*this, data.WarpLaneComponent);
  f.Component<LogicTimeModulatorComponent>(*this, data.TimeModulatorComponent);
  f.Component<LogicShipmentTeleportComponent>(*this, data.ShipmentTeleportComponent);
  if (!f.IsLoading()) {
    data.DataIdx = m_data->m_dataIndex;  // whoever loads a building has read it to make the building
    return;
  }
  m_upgradeLevel = LogicMath::Max(-1, LogicMath::Min(m_upgradeLevel, m_data->m_levels - 1));
  if (m_data == LogicDataTables::Instance->GetWhiteStarScanner()) StargateSystemTarget = 0;
}
