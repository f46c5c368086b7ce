/*
 * Builds a ship from its data row, moves it through time, and writes it to the state and to saves.
 * A ship is either built with its components or created empty and filled by Fields, which then
 * makes the components and the AI handler itself. Tick advances one tick and FastForwardTime many
 * at once, within the limit of GetMaxFastForwardTime. A new timer therefore needs a place in these
 * three, and in AddState and Fields as well.
 */
#include "logic/ships/capitalship.h"

#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/missions/whitestar.h"
#include "logic/players/trade/transportitem.h"
#include "logic/savedata/savebuffer.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/ai/destroyercomponent.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"

LogicCapitalShip::LogicCapitalShip(const LogicCapitalShipData* shipData, bool addComponents)
    : LogicGameObject(shipData) {
  // Fields adds the travel component while loading, so a ship that is to be loaded must come
  // without one.
  if (!addComponents) return;
  m_travelComponent = &AddComponent<LogicWaypointTravelComponent>();
  if (IsMiningFleet() || IsMiningDrone()) AddComponent<LogicMiningComponent>();
  if (IsCombatShip()) m_combatComponent = &AddComponent<LogicCombatComponent>();
  m_hitPoints = MaxHP();
  CreateAIHandler();
  // The slots of level 0 have to exist before the initial modules can be put into them.
  AddModuleSlots(0);
  // Module i goes into slot i with level i of the second list, which must be at least as long as
  // the first. They are finished at once, without installation time.
  for (size_t i = 0; i < shipData->InitialModules.size(); ++i)
    AddModule(*shipData->InitialModules[i], shipData->InitialModuleLevels[i], int(i), true);
  if (shipData->DockedObjectDestroyTime > 0) AddComponent<LogicDestroyerComponent>();
}

// Defined here because the unique_ptr members need the full types to delete what they hold, and
// the header doesn't include them.
LogicCapitalShip::~LogicCapitalShip() = default;

// Row value 0 means no handler. Both the constructor and Fields call this, and m_data must be set
// by then.
void LogicCapitalShip::CreateAIHandler() {
  const int handler = GetCapitalShipData()->ShipAIHandler;
  if (handler != 0) AIHandler = LogicAIHandler::CreateShipAIHandler(handler, *this);
}

// --- What it is ---

const LogicCapitalShipData* LogicCapitalShip::GetCapitalShipData() const {
  return static_cast<const LogicCapitalShipData*>(m_data);
}

bool LogicCapitalShip::IsTransportFleet() const { return m_data == LogicDataTables::Instance->GetTransportShip(); }
bool LogicCapitalShip::IsMiningFleet() const { return m_data == LogicDataTables::Instance->GetMinerShip(); }
bool LogicCapitalShip::IsMiningDrone() const {
  return GetCapitalShipData()->IsDrone && GetCapitalShipData()->MiningPeriod[0] > 0;
}
bool LogicCapitalShip::IsCombatShip() const { return GetCapitalShipData()->IsCombatShip; }
bool LogicCapitalShip::IsBlueStarBot() const { return AIHandler && AIHandler->IsBlueStarBot; }
// Levels count from 0 and the setting from 1: a minimum of 3 allows the change from
// ShipUpgradeLevel 2.
bool LogicCapitalShip::CanChangeName() const {
  return ShipUpgradeLevel >= Globals().MinShipLevelThatSupportsRename - 1;
}

int LogicCapitalShip::GetBlueStarMatchmakingScore() const {
  int score = GetCapitalShipData()->BSScore[ShipUpgradeLevel];
  for (const LogicModule& module : GetModules()) score += module.m_data->BSScore[module.FixedUpgradeLevel];
  return score;
}

// The discount applies to the hull and not to the modules. For a cost of 1000, a discount of 40
// percent is 400; a factor of 25 takes 100 off that, so 300 is deducted and 700 remains.
int LogicCapitalShip::GetShipCRValueForBlueStar(bool applyStarterPack) const {
  int value = GetCapitalShipData()->BuildCost[ShipUpgradeLevel];
  if (applyStarterPack) {
    int discount = value * Globals().StarterPackShipUpgradeDiscountPct / 100;
    if (Globals().BlueStar_SPFactor > 0) discount -= discount * Globals().BlueStar_SPFactor / 100;
    value -= discount;
  }
  for (const LogicModule& module : GetModules())
    value += module.m_data->BCCost[module.IsUnderInstallation() ? 0 : module.FixedUpgradeLevel];
  return value;
}

void LogicCapitalShip::UpdatePlayerGoal(int64_t playerId, PlayerGoalType type, int i1, int i2,
                                        const LogicData* progressData) const {
  // Without a listener the progress is dropped. The ship must already belong to a solar system.
  if (m_solarSystem->Listener) m_solarSystem->Listener->UpdatePlayerGoal(playerId, type, progressData, i1, i2);
}

// --- Levels ---

int LogicCapitalShip::MaxHP() const { return GetCapitalShipData()->HP[ShipUpgradeLevel]; }
// The last level is m_levels - 1, as levels count from 0.
bool LogicCapitalShip::IsAtMaxLevel() const { return ShipUpgradeLevel >= m_data->m_levels - 1; }

void LogicCapitalShip::UpgradeToNextLevel() {
  if (IsAtMaxLevel()) return;
  ++ShipUpgradeLevel;
  // An upgrade also repairs the ship completely, whatever damage it had.
  m_hitPoints = MaxHP();
  AddModuleSlots(ShipUpgradeLevel);
  if (IsMiningFleet()) UpdateAdditionalMiningSectorsToClear();
  if (Listener) Listener->OnShipModuleSlotLevelUpgraded();
}

// Goes through the levels one by one, since each step adds the slots of its own level. A level at
// or below the current one changes nothing, and one beyond the maximum stops there.
void LogicCapitalShip::UpgradeToLevel(int level) {
  while (ShipUpgradeLevel < level && !IsAtMaxLevel()) UpgradeToNextLevel();
}

// Each order gives the miner its full allowance of further sectors again.
void LogicCapitalShip::OnGivenMoveCommandByPlayer() {
  if (IsMiningFleet()) UpdateAdditionalMiningSectorsToClear();
}

void LogicCapitalShip::UpdateAdditionalMiningSectorsToClear() {
  // Overwrites what is left of the allowance and doesn't add to it.
  if (auto* mining = GetLogicComponent<LogicMiningComponent>())
    mining->AdditionalSectorsToClear = GetCapitalShipData()->GetFurtherSectorsToMine(ShipUpgradeLevel);
}

// --- Life ---

void LogicCapitalShip::OnObjectIDAssigned() {
  LogicGameObject::OnObjectIDAssigned();
  // The modules are told only now because they need the solar system, which an unplaced ship
  // doesn't have.
  for (LogicModule& module : GetModules()) module.OnAddedToSolarSystem(*m_solarSystem);
  if (AIHandler) AIHandler->OnObjectIDAssigned(ObjectID);
}

void LogicCapitalShip::OnSolarSystemLoaded() {
  LogicGameObject::OnSolarSystemLoaded();
  // A q of 100 stands for no saved sector. The saved one is entered first, then UpdateSector runs,
  // and the handler is bound last, once the sector is settled.
  if (m_lastSectorQ != 100) EnterSector(m_solarSystem->HexGrid.GetSector(m_lastSectorQ, m_lastSectorR));
  UpdateSector();
  if (AIHandler) AIHandler->UpdateBindSector();
}

void LogicCapitalShip::DestroyObject() {
  // Cargo and modules are dealt with while the ship still exists as an object, so the base class
  // comes last.
  DumpShipmentsThatHaveNotFinishedLoading();
  DestroyModules();
  LogicGameObject::DestroyObject();
}

void LogicCapitalShip::SetClientUnpredictableMode() {
  client_InUnpredictableTimeMachineMode = true;
  if (Listener) Listener->OnEnteredTimeMachineUnpredictableMode();
}

void LogicCapitalShip::Tick() {
  // Stops everything, timers and base class included.
  if (client_InUnpredictableTimeMachineMode) return;
  LogicGameObject::Tick();
  // UpdatePosition has to stay on the left: it must run on each tick, even when the sector is
  // missing.
  if (UpdatePosition() || !m_sector) UpdateSector();
  if (AIHandler) AIHandler->Tick();
  for (LogicModule& module : GetModules()) module.Tick();
  if (LogicTransportItem* item = GetItemBeingLoaded()) --item->LoadingTimerTicks;
  if (OwnerPlayerId != 0) UpdateDockedObjectHeal(1);
  if (!m_lstCarriedJobs.empty()) DeliverArtifacts(GetDockedObject());
  // The end value is -1 and not 0, since 0 still counts as suppressed. DisableTimer below works
  // the same way.
  CountDown(SupressTicks, 1, -1);
  // Runs before DisableTimer is counted, so on the tick that ends the disabling the ship still
  // doesn't load; it does so from the next one.
  if (!IsDisabled()) RefreshWhiteStarRelicLoad();
  CountDown(DisableTimer, 1, -1);
  // Comes last, as it may destroy the ship.
  UpdateDroneLifetime(1);
}

// Counts each timer down in one step and can't act in the middle of it. The caller should keep to
// GetMaxFastForwardTime, which ends the step where something is due.
void LogicCapitalShip::FastForwardTime(int numSeconds) {
  const int ticks = numSeconds * LogicTime::TicksPerSecond;
  LogicGameObject::FastForwardTime(numSeconds);
  if (AIHandler) AIHandler->FastForwardTime(numSeconds);
  for (LogicModule& module : GetModules()) module.FastForwardTime(numSeconds);
  if (LogicTransportItem* item = GetItemBeingLoaded()) CountDown(item->LoadingTimerTicks, ticks);
  if (OwnerPlayerId != 0) UpdateDockedObjectHeal(ticks);
  CountDown(SupressTicks, ticks, -1);
  if (UpdatePosition() || !m_sector) UpdateSector();
  UpdateDroneLifetime(ticks);
  CountDown(DisableTimer, ticks, -1);
}

// The smallest of the limits wins. Timers at -1 are not running and set none, while the lifetime
// of a drone is always included.
int LogicCapitalShip::GetMaxFastForwardTime() const {
  int limit = LogicGameObject::GetMaxFastForwardTime();
  const auto stopAtEndOf = [&limit](int ticksLeft) { limit = LogicMath::Min(limit, GetSecondsToEnd(ticksLeft)); };
  if (DisableTimer >= 0) stopAtEndOf(DisableTimer);
  if (SupressTicks >= 0) stopAtEndOf(SupressTicks);
  if (AIHandler) limit = LogicMath::Min(limit, AIHandler->GetMaxFastForwardTime());
  if (const LogicTransportItem* item = GetItemBeingLoaded()) stopAtEndOf(item->LoadingTimerTicks);
  for (const LogicModule& module : GetModules()) limit = LogicMath::Min(limit, module.GetMaxFastForwardTime());
  if (GetCapitalShipData()->IsDrone) stopAtEndOf(m_droneLifetimeTicks);
  return limit;
}

/// A drone that still carries something stays until it has delivered it.
void LogicCapitalShip::UpdateDroneLifetime(int numTicks) {
  if (!GetCapitalShipData()->IsDrone) return;
  // Held at 0, so the test below repeats until the cargo is gone. With 5 ticks left and 20 passed
  // it becomes 0, and an empty drone is destroyed at once.
  m_droneLifetimeTicks = LogicMath::Max(m_droneLifetimeTicks - numTicks, 0);
  if (m_droneLifetimeTicks == 0 && m_lstCarriedJobs.empty()) DestroyFleet();
}

// --- State ---

void LogicCapitalShip::AddState(StateSink& s) const {
  const int id = ObjectID;
  LogicGameObject::AddState(s);
  s.Add(DisableTimer, "FLT_DSTMR_", id);
  s.Add(SupressTicks, "FLT_SUPTK_", id);
  s.Add(int(m_lstCarriedJobs.size()), "FLT_CJ_", id);
  s.Add(m_dockedObjectId, "FLT_DOBJ_", id);
  s.Add(m_dockAngleIdx, "FLT_DANG_", id);
  s.Add(ShipUpgradeLevel, "FLT_SUL_", id);
  s.Add({m_customShipmentCapacity, 339}, "FLT_CFC_", id);
  s.Add({PendingJump, id * 323}, "FLT_PJ_", id);
  s.Add(m_partialHealAmount, "FLT_PHAM_", id);
  // Without a sector these two entries are missing, while the last sector is written in either
  // case.
  if (m_sector) {
    s.Add({m_sector->q, 19}, "FLT_SCT_Q", id);
    s.Add({m_sector->r, 97}, "FLT_SCT_R", id);
  }
  s.Add({m_lastSectorQ, 389}, "FLT_LSCT_Q", id);
  s.Add({m_lastSectorR, 441}, "FLT_LSCT_R", id);
  if (AIHandler) AIHandler->AddState(s);
  // Goes through the slots and not GetModules, because the slot index is needed and empty slots
  // leave gaps in it.
  for (const LogicModuleSlot& slot : ModuleSlots)
    if (slot.Module) slot.Module->AddState(s, slot.SlotIndex);
  s.Show(DisableTimer, "FLT_DISALBE_", id);
  s.Add(m_hitPoints, "FLT_HP_", id);
  s.Add(m_dockOffset.x, "FLT_DOX_", id);
  s.Add(m_dockOffset.y, "FLT_DOY_", id);
  s.Add({DockRowIndex, id * 839}, "FLT_DRI_", id);
  s.Add({DockColumnIndex, id * 907}, "FLT_DCI_", id);
  s.Add(int(m_allianceId), "FLT_ALID_", id);
  s.Add({m_droneLifetimeTicks, 99}, "FLT_DLTT_", id);
}

// One function for both directions, so a field can't be saved and then forgotten in loading. The
// row comes first, since the handler made further down is chosen by it.
void LogicCapitalShip::Fields(SaveFields& f, LogicCapitalShipSaveDataT& data) {
  f.DataRow(m_data, data.ShipDataIndex, LogicDataTables::Instance->m_lstShipData);
  f.Table<LogicGameObject>(*this, data.Baseclass);
  f(OwnerPlayerId, data.OwnerPlayer);
  f(FleetName, data.Name);
  f(ShipUpgradeLevel, data.ShipUpgradeLevel);
  f(m_hitPoints, data.HpInt);
  f(m_partialHealAmount, data.PartialHealAmount);
  f(DisableTimer, data.DisableTimer);
  f(SupressTicks, data.SupressTicks);
  f(m_allianceId, data.AllianceId);
  f(server_KeyboardShortcut, data.KeyboardShortcut);

  f(m_dockedObjectId, data.DockedObjectId);
  f(m_dockAngleIdx, data.DockAngleIndex);
  f(m_dockOffset.x, data.DockOffsetX);
  f(m_dockOffset.y, data.DockOffsetY);
  f(DockRowIndex, data.DockRowIndex);
  f(DockColumnIndex, data.DockColIndex);
  // m_sector itself isn't saved. OnSolarSystemLoaded finds it again from these two coordinates.
  f(m_lastSectorQ, data.LastSectorQ);
  f(m_lastSectorR, data.LastSectorR);
  f(m_clientRushEffectLevel, data.ClientRushEffectLevel);

  f(PendingJump, data.PendingJump);
  // The save calls this flag by another name.
  f(JumpFailed, data.RefundJumpCost);
  f(HomeSystemReturnObjectID, data.HomeSystemReturnObjectID);
  f(HomeSystemID, data.HomeSystemID);

  f(m_droneLifetimeTicks, data.DroneLifetimeTicks);
  f(m_droneMaxLifeInTicks, data.DroneMaxLifeTicks);
  f(m_customShipmentCapacity, data.CustomCapacity);
  f(m_droneShipmentBonus, data.DroneShipmentBonus);

  // An empty ship has no travel component yet, and the next line dereferences the pointer.
  if (f.IsLoading()) m_travelComponent = &AddComponent<LogicWaypointTravelComponent>();
  f.Table(*m_travelComponent, data.WaypointTravelComponent);
  f.Component<LogicMiningComponent>(*this, data.MiningComponent);
  f.Component<LogicCombatComponent>(*this, data.CombatComponent);
  f.Component<LogicScoutComponent>(*this, data.ScoutComponent);
  f.Component<LogicDestroyerComponent>(*this, data.DestroyerComponent);
  // Loading may have created the component, so the cached pointer is fetched again.
  m_combatComponent = GetLogicComponent<LogicCombatComponent>();

  f.ReversedList(m_lstCarriedJobs, data.TradeJobs);
  while (ModuleSlots.size() < data.ModuleSlots.size()) ModuleSlots.emplace_back(*this, int(ModuleSlots.size()));
  // Brings both lists to the same length in either direction. Loading four saved slots into an
  // empty ship has just made slots 0 to 3; saving a ship with four grows the empty record to four.
  // The slot index can then be used for both.
  data.ModuleSlots.resize(ModuleSlots.size());
  for (LogicModuleSlot& slot : ModuleSlots) f.Table(slot, data.ModuleSlots[slot.SlotIndex]);
  if (f.Has(m_wsEventStats != nullptr, data.WsEventStats)) f.Table(m_wsEventStats, data.WsEventStats);
  // Has to wait for the row, and must come before the handler's own data is read into it. A row
  // without a handler skips that data.
  if (f.IsLoading()) CreateAIHandler();
  if (AIHandler && f.Has(true, data.AiHandler)) f.Table(*AIHandler, data.AiHandler);
}

std::vector<uint8_t> LogicCapitalShip::SaveToFB() {
  SaveFields f(false);
  LogicCapitalShipSaveDataT data;
  Fields(f, data);
  return PackSave(data);
}

// Expects a ship created without components. Its sector is not set by this, only the last
// coordinates.
void LogicCapitalShip::LoadFromFB(std::span<const uint8_t> bytes) {
  SaveFields f(true);
  Fields(f, *UnpackSave<LogicCapitalShipSaveDataT>(bytes));
}
