/*
 * Takes a module through installation, preparation, effect and cooldown by running down its
 * timers. StartModuleActivation either sets the effect off at once or starts a preparation, which
 * AdvanceActivationPrep later ends by calling ActivateModuleNow; DeactivateEffect takes the effect
 * back. Tick moves all this on by one tick, FastForwardTime by many at once, and
 * GetMaxFastForwardTime tells how far such a jump may go before something has to happen. AddState
 * and Fields pass the same progress on to the state sink and the save.
 */
#include "logic/ships/modules/module.h"

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"

int LogicModule::GetEffectRadius() const { return m_data->GetEffectRadius(FixedUpgradeLevel, m_fleet.m_solarSystem); }

int LogicModule::GetEffectDurationx10() const {
  return m_data->GetEffectDurationx10(FixedUpgradeLevel, m_fleet.m_solarSystem);
}

// A row whose preparation grows with the waiting shipments counts as a teleport too, so it also
// stops the ship's travel and can break a bond.
bool LogicModule::IsTeleport() const {
  return m_data->IsTeleport || m_data->ActivationPrepTicksPerItemOnTeleportTargetPlanet[0] > 0;
}

// One tick at any level: the next Tick counts it down and finishes the installation.
void LogicModule::StartInstallation(int /*upgradeLevel*/) { TimeToInstallTicks = 1; }

void LogicModule::FinishInstallNow() {
  if (!IsUnderInstallation()) return;
  // Set first, so that the listener called by FinishInstall already finds the module installed.
  TimeToInstallTicks = -1;
  FinishInstall();
}

/// A fresh passive shield is full.
void LogicModule::FinishInstall() {
  if (IsPassiveShield()) {
    ShieldRegenDelayTimerTicks = m_data->ShieldRegenDelay * LogicTime::TicksPerSecond;
    ShieldLifeRemaining = m_data->ShieldStrength[FixedUpgradeLevel];
  }
  if (!m_fleet.Listener) return;
  m_fleet.Listener->OnModuleComplete();
  m_fleet.Listener->OnModuleAdded(*this);
}

// A ship can arrive with an effect still running, which the new system has to learn of.
void LogicModule::OnAddedToSolarSystem(LogicSolarSystem& system) {
  if (IsActive()) JoinSystem(system);
}

/// Some effects reach all around: the system has to know them.
void LogicModule::JoinSystem(LogicSolarSystem& system) {
  // Whatever is added here has to be removed in DeactivateEffect, so a new kind needs a line in
  // both.
  if (IsTimeWarp()) system.AddActiveTimeWarp(*this);
  if (m_data->IsBarrier) system.AddActiveBarrier(*this);
  if (m_data->IsAreaShield) system.AddAreaShield(*this);
}

void LogicModule::NotifySpeedOfMining() {
  auto* mining = m_fleet.GetLogicComponent<LogicMiningComponent>();
  if (mining && AffectsMiningSpeed()) mining->RefreshCollectionSpeed();
}

/// Frees the ship from another's bond, where the rules say that this effect does.
void LogicModule::BreakBondOfOwner(bool rule) {
  LogicWaypointTravelComponent* travel = m_fleet.GetWaypointTravelComponent();
  if (rule && travel->IsBeingPulled()) travel->BreakActivePullEffect();
}

bool LogicModule::CanBeActivated(std::string* errorTID) const {
  const auto refuse = [&](const char* reason) {
    if (errorTID) *errorTID = reason;
    return false;
  };
  // This refusal and the next leave the text untouched; only the later two give a reason.
  if (TimeToInstallTicks >= 1 || ActivateCooldownTimer >= 1) return false;
  if (m_data->ActivationType == LogicModuleData::ModuleActivationType::Passive) return false;
  if (m_data->MaxImpulse[0] >= 1 && !m_fleet.GetWaypointTravelComponent()->IsTravelling())
    return refuse("TID_HUD_MSG_MODULE_ONLY_WHEN_TRAVELLING");
  const int radius = GetEffectRadius();
  // Distance is measured from the origin and compared squared, which needs no root: at radius 100
  // the position (60, 80) gives 10000 and is still allowed.
  if (IsRedStarExtention() && m_fleet.m_position.getLengthSquared() > radius * radius)
    return refuse("TID_HUD_MSG_MODULE_NEEDS_CLOSER_TO_STAR");
  return true;
}

// Does not look at the ship's health; comparing that with the threshold is left to the caller.
bool LogicModule::IsVengeanceAndCanBeActivated() const {
  return m_data->AutoActivateHealth != 0 && TimeToInstallTicks < 1 && ActivateCooldownTimer < 1;
}

void LogicModule::StartModuleActivation(LogicGameObject* target) {
  const LogicModuleData& data = *m_data;
  int prepTicks =
      data.GetSimpleActivationPrepInSeconds(m_fleet.m_solarSystem, FixedUpgradeLevel) * LogicTime::TicksPerSecond;
  // Replaces the simple preparation time: 4 waiting shipments at 20 ticks each take 80 ticks. With
  // no planet or nothing waiting it is 0, and the module goes off at once.
  if (data.ActivationPrepTicksPerItemOnTeleportTargetPlanet[0] > 0) {
    const auto* planet = dynamic_cast<LogicPlanet*>(target);
    const int waiting = planet ? int(planet->m_lstTradeJobs.size()) : 0;
    prepTicks = waiting * data.ActivationPrepTicksPerItemOnTeleportTargetPlanet[FixedUpgradeLevel];
  }
  // The cooldown starts here and not at the end of the effect, so the preparation already counts
  // towards it.
  ActivateCooldownTimer = data.ActivationDelay[FixedUpgradeLevel] * LogicTime::TicksPerSecond;
  // Stands before the early return, so that teleports without preparation break the bond too.
  BreakBondOfOwner(IsTeleport() && Globals().TeleportBreaksBond);
  ActivationPosition = {};
  if (prepTicks < 1) return ActivateModuleNow(target);

  ActivationPrepTicksRemaining = prepTicks;
  if (data.TeleportToClosestCombat) {
    m_fleet.GetWaypointTravelComponent()->Reset();
    // A leap picks its own target and ignores the one passed in.
    target = GetLeapShipTarget(m_fleet);
  }
  // Kept as an id, since the object may be gone by the time the preparation ends; it is looked up
  // again on each advance.
  ActivationTargetId = target ? target->ObjectID : -1;
  if (target) ActivationPosition = target->m_position;
  if (IsTeleport()) m_fleet.GetWaypointTravelComponent()->Reset();
  if (m_fleet.Listener) m_fleet.Listener->NotifyModuleInPrep(*this);
}

void LogicModule::AdvanceActivationPrep(int numTicks) {
  ActivationPrepTicksRemaining -= numTicks;
  LogicGameObject* target = m_fleet.m_solarSystem->GetGameObjectById(ActivationTargetId);
  // A leap does not wait out its time once the target is gone, but activates at once with null.
  // Other modules go on to the end and may then get null as well.
  const bool leapHasLostItsTarget = m_data->TeleportToClosestCombat && !target;
  if (ActivationPrepTicksRemaining > 0 && !leapHasLostItsTarget) return;
  // A long jump can overshoot: 5 ticks left minus 20 gives -15.
  ActivationPrepTicksRemaining = 0;
  ActivateModuleNow(target);
  ActivationTargetId = -1;
  if (m_fleet.Listener) m_fleet.Listener->NotifyModuleFinishedPrep(*this);
}

// Leaves ActiveEffectTimer alone. Tick, FastForwardTime and ForceDeactivate run it out first, so
// that IsActive is already false when mining and travel speed are worked out anew. OnDestroy calls
// this for inactive modules too, possibly with no system, hence the checks.
void LogicModule::DeactivateEffect() {
  LogicSolarSystem* system = m_fleet.m_solarSystem;
  if (system && m_data->IsBarrier) system->RemoveActiveBarrier(*this);
  if (system && m_data->IsAreaShield) system->RemoveAreaShield(*this);
  if (system && IsTimeWarp()) system->RemoveActiveTimeWarp(*this);
  NotifySpeedOfMining();
  if (m_fleet.Listener) m_fleet.Listener->OnModuleDeactivated(*this);
  if (m_data->SpeedIncrDuringActivation[0] > 0) m_fleet.GetWaypointTravelComponent()->OnOwnerSpeedChanged();
  if (LogicCapitalShip* pulled = system ? GetPulledShip() : nullptr)
    pulled->GetWaypointTravelComponent()->StopPulling();
}

void LogicModule::ForceDeactivate() {
  ActiveEffectTimer = 0;
  DeactivateEffect();
}

void LogicModule::OnDestroy() { DeactivateEffect(); }

void LogicModule::RunDownCooldown(int numTicks) {
  if (!m_data->StopCountdownOnDisable || !m_fleet.IsDisabled()) CountDown(ActivateCooldownTimer, numTicks);
}

void LogicModule::Tick() {
  if (m_rampUpTickCounter < MaxRampUpTicks()) ++m_rampUpTickCounter;
  if (CountDown(TimeToInstallTicks, 1, -1)) FinishInstall();
  RunDownCooldown(1);
  if (ActivationPrepTicksRemaining > 0) AdvanceActivationPrep(1);
  // Installation holds back shield and effect, but not cooldown and preparation above.
  if (!IsUnderInstallation()) {
    if (IsPassiveShield()) UpdatePassiveShield(1);
    if (IsActive()) {
      // Comes before the countdown, so the last tick of the effect still repairs.
      UpdateRepair(1);
      if (m_data->MaxImpulse[0] > 0) UpdateImpulse();
      if (CountDown(ActiveEffectTimer)) DeactivateEffect();
      if (!LogicConfig::IsServer) client_UpdateActivatedModuleLevel();
    }
  }
  if (CountDown(client_resetDisplayModuleLevelTicks)) client_DisplayModuleLevel = 0;
}

void LogicModule::FastForwardTime(int numSeconds) {
  const int ticks = numSeconds * LogicTime::TicksPerSecond;
  if (IsUnderInstallation()) {
    if (CountDown(TimeToInstallTicks, ticks, -1)) FinishInstall();
  } else if (IsPassiveShield()) {
    UpdatePassiveShield(ticks);
  }
  RunDownCooldown(ticks);
  if (IsActive()) {
    const bool ended = CountDown(ActiveEffectTimer, ticks);
    // Gets the whole jump, even if the effect had less time left: with 20 ticks to go, a jump of
    // 50 passes 50. Callers therefore have to stay within GetMaxFastForwardTime.
    UpdateRepair(ticks);
    if (ended) DeactivateEffect();
  }
  // Comes last, so that an effect started here does not lose the ticks that passed before it
  // began.
  if (ActivationPrepTicksRemaining > 0) AdvanceActivationPrep(ticks);
}

// The nearest end decides: 45 seconds of effect and 8 of preparation give 8, and an active time
// warp alone never allows more than 10. The cooldown sets no limit, as nothing is triggered when
// it ends. INT_MAX means that nothing is pending.
int LogicModule::GetMaxFastForwardTime() const {
  if (IsUnderInstallation()) return GetSecondsToEnd(TimeToInstallTicks);
  int limit = INT_MAX;
  if (IsActive()) limit = GetSecondsToEnd(ActiveEffectTimer);
  if (IsActive() && IsTimeWarp()) limit = LogicMath::Min(limit, 10);
  if (ActivationPrepTicksRemaining > 0) limit = LogicMath::Min(limit, GetSecondsToEnd(ActivationPrepTicksRemaining));
  return limit;
}

void LogicModule::AddState(StateSink& s, int moduleIndex) const {
  const auto add = [&](StateSink::Term term, const char* name) {
    s.Add(term, name, "_", m_fleet.ObjectID, "_", moduleIndex);
  };
  add(m_data->m_dataIndex, "MDL_DIDX");
  add(FixedUpgradeLevel, "MDL_FUL");
  add(TimeToInstallTicks, "MDL_TIT");
  add(ActivateCooldownTimer, "MDL_ACT");
  add(ActiveEffectTimer, "MDL_AET");
  add(ShieldLifeRemaining, "MDL_SLR");
  add(ShieldRegenDelayTimerTicks, "MDL_SRD");
  add(m_customVariable, "MDL_TCH");
  add(m_targetId, "MDL_TID");
  add(m_rampUpTickCounter, "MDL_RTC");
  add({ActivationPrepTicksRemaining, 97}, "MDL_APTR");
  add({ActivationTargetId, 233}, "MDL_APTGT");
  add({ActivationPosition.x, 177}, "MDL_APOSX");
  add({ActivationPosition.y, 555}, "MDL_APOSY");
}

void LogicModule::Fields(SaveFields& f, LogicModuleSaveDataT& data) {
  f.DataRow(m_data, data.DataIdx, LogicDataTables::Instance->m_lstModuleData);
  f(FixedUpgradeLevel, data.UpgradeLevel);
  f(TimeToInstallTicks, data.TimeToInstall);
  f(ActivateCooldownTimer, data.ActivationTimer);
  f(ActiveEffectTimer, data.ActiveEffectTimer);
  f(ShieldLifeRemaining, data.ShieldRemaining);
  f(m_customVariable, data.CustomVariable);
  f(m_targetId, data.TargetId);
  f(m_rampUpTickCounter, data.RampupTickCounter);
  f(ShieldRegenDelayTimerTicks, data.ShieldRegenDelayTimerTicks);
  f(ActivationPrepTicksRemaining, data.ActivationPrepTicksRemaining);
  f(ActivationTargetId, data.ActivationTargetId);
  f(ActivationPosition.x, data.ActivationPositionx);
  f(ActivationPosition.y, data.ActivationPositiony);
  // Keeps lookups by level inside the row: a saved level of 12 in a row with 10 levels becomes 9.
  // It needs the row set above, with at least one level.
  FixedUpgradeLevel = std::clamp(FixedUpgradeLevel, 0, m_data->m_levels - 1);
}

void LogicModuleSlot::Fields(SaveFields& f, LogicModuleSlotSaveDataT& data) {
  f(SlotType, data.SlotType);
  if (!f.Has(Module != nullptr, data.Module)) return Module.reset();
  // Starts without a row; the call below fills it in, so nothing may use m_data in between.
  if (f.IsLoading()) Module = std::make_unique<LogicModule>(nullptr, m_fleet);
  f.Table(*Module, data.Module);
}
