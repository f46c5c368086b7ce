/*
 * Runs a Korvath base through time and damage. Tick does one step and FastForwardTime many at
 * once, and both work on the same counters: ticks since the last hit, ticks gathered towards the
 * next shield step, the countdown to the next ship and the disable timer. ApplyDamage sets the
 * first two back to zero, so a base under fire does not mend. OnSolarSystemLoaded enters the base
 * in its sector and DestroyObject takes it out again.
 */
#include "logic/ships/korvathstation.h"

#include "logic/core/callbacks.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/world/solarsystem.h"

LogicKorvathStation::LogicKorvathStation(const LogicKorvathStationData& data)
    : LogicStaticObject(&data),
      m_fleetCreationCounterTicks(data.SpawnFleetIntervalSeconds * LogicTime::TicksPerSecond),
      m_hp(data.MaxHP),
      m_shield(data.MaxShield),
      m_ticksSinceLastDamage(data.ShieldRegenTimeAfterDamage * LogicTime::TicksPerSecond) {
  m_dockOffsetDistance = DockOffsetDistance;
}

const LogicKorvathStationData& LogicKorvathStation::GetStationData() const {
  return *static_cast<const LogicKorvathStationData*>(m_data);
}

void LogicKorvathStation::OnSolarSystemLoaded() {
  LogicStaticObject::OnSolarSystemLoaded();
  LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position);
  if (sector) sector->AddKorvathStation(*this);
  else LogicCallbacks::Instance->debug_error("Korvath Base can't find its sector");
}

void LogicKorvathStation::DestroyObject() {
  // The sector must let go of the base before the base class ends it. XP go out only if the system
  // has an owner, 0 being none.
  if (LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position)) sector->RemoveKorvathStation(*this);
  if (m_solarSystem->OwnerPlayerId != 0 && m_solarSystem->Listener)
    m_solarSystem->Listener->AddXPForPlayer(m_solarSystem->OwnerPlayerId, GetStationData().AwardXP);
  LogicStaticObject::DestroyObject();
}

// --- Time ---

bool LogicKorvathStation::CanRegenerateShield() const {
  return m_shield < GetStationData().MaxShield &&
         GetStationData().ShieldRegenTimeAfterDamage * LogicTime::TicksPerSecond < m_ticksSinceLastDamage;
}

void LogicKorvathStation::Tick() {
  LogicStaticObject::Tick();
  ++m_ticksSinceLastDamage;
  // The && keeps the gathering counter still while the shield is full or the wait after a hit
  // runs. A step comes once more than a minute of ticks is gathered.
  if (CanRegenerateShield() && ++m_shieldRegenTimeTicks > LogicTime::TicksPerSecond * 60) {
    m_shieldRegenTimeTicks = 0;
    m_shield = LogicMath::Min(m_shield + GetStationData().ShieldRegenPerMinute, GetStationData().MaxShield);
  }
  if (--m_fleetCreationCounterTicks < 1) {
    SpawnFleet();
    m_fleetCreationCounterTicks = GetStationData().SpawnFleetIntervalSeconds * LogicTime::TicksPerSecond;
  }
  CountDown(DisableTimer, 1, -1);
}

int LogicKorvathStation::GetMaxFastForwardTime() const {
  // The coming ship holds a jump back to no less than 60 seconds, so a jump can run past the end
  // of the countdown; FastForwardTime carries the excess over.
  const int limit = LogicMath::Min(LogicStaticObject::GetMaxFastForwardTime(),
                                   LogicMath::Max(GetSecondsToEnd(m_fleetCreationCounterTicks), 60));
  return IsDisabled() ? LogicMath::Min(limit, GetSecondsToEnd(DisableTimer)) : limit;
}

void LogicKorvathStation::FastForwardTime(int numSeconds) {
  LogicStaticObject::FastForwardTime(numSeconds);
  const LogicKorvathStationData& data = GetStationData();
  const int ticks = numSeconds * LogicTime::TicksPerSecond, minute = LogicTime::TicksPerSecond * 60;
  m_ticksSinceLastDamage += ticks;
  if (CanRegenerateShield()) m_shieldRegenTimeTicks += ticks;
  // A full minute gives one step: 150 seconds gathered give two and leave 30. At the maximum the
  // rest is dropped, so that it does not speed up a later repair.
  for (; m_shieldRegenTimeTicks > minute; m_shieldRegenTimeTicks -= minute) {
    m_shield += data.ShieldRegenPerMinute;
    if (m_shield <= data.MaxShield) continue;
    m_shield = data.MaxShield;
    m_shieldRegenTimeTicks = 0;
    break;
  }
  m_fleetCreationCounterTicks -= ticks;
  if (m_fleetCreationCounterTicks < 1) {
    SpawnFleet();
    // Added, not set as in Tick, so that the overshoot counts: 20 seconds left and a jump of 60
    // give -40, and an interval of 600 then leaves 560.
    m_fleetCreationCounterTicks += data.SpawnFleetIntervalSeconds * LogicTime::TicksPerSecond;
  }
  CountDown(DisableTimer, ticks, -1);
}

void LogicKorvathStation::SpawnFleet() {
  const LogicCapitalShipData* ship = GetStationData().ShipToSpawn;
  const LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position);
  int numShips, numBases;
  m_solarSystem->GetKorvathNumbers(numShips, numBases, sector);
  // MaxShips of 0 or less sets no limit. When no ship comes, the callers still start a new
  // interval, so the next try waits that long.
  if (!ship || (GetStationData().MaxShips > 0 && numShips >= GetStationData().MaxShips)) return;
  if (m_solarSystem->HexGrid.GetSectorAtPosition(GetDockPosition(0)) != sector)
    return LogicCallbacks::Instance->debug_error(
        Text("Korvath base trying to spawn in another sector, ssid=", m_solarSystem->SolarSystemID));
  auto& spawned = m_solarSystem->AddFleet(std::make_unique<LogicCapitalShip>(ship, true), false, this);
  if (spawned.AIHandler) spawned.AIHandler->UpdateBindSector();
}

// --- Fights ---

void LogicKorvathStation::DisableFor(int secondsToDisable) {
  // The longer time wins and the two do not add up: 5 seconds on top of a remaining 10 change
  // nothing.
  DisableTimer = LogicMath::Max(DisableTimer, secondsToDisable * LogicTime::TicksPerSecond);
}

int LogicKorvathStation::GetSecondsDisabledFor() const { return DisableTimer < 1 ? 0 : GetSecondsToEnd(DisableTimer); }

bool LogicKorvathStation::IsValidTargetForStation(const LogicCapitalShip& test, int attackDistSquared,
                                                  int& distSquared) const {
  // These refusals leave distSquared unwritten, so a caller must not rely on it after a false
  // result.
  if (test.PendingJump || test.client_InUnpredictableTimeMachineMode || test.IsStealthed()) return false;
  if (!LogicCombatManager::CheckCombatHostility(*m_solarSystem, *this, test)) return false;
  const bool isDockedHere = test.DockedObjectID() == ObjectID;
  // A ship docked here is in reach at distance 0, whatever the range.
  distSquared = isDockedHere ? 0 : LogicVector2::distanceSquared(m_position, test.GetBasePosition());
  return isDockedHere || distSquared <= attackDistSquared;
}

int LogicKorvathStation::ApplyDamage(int amount, LogicGameObject* damageDealer, DamageType dmgType) {
  if (amount < 1) return amount;
  LogicStaticObject::ApplyDamage(amount, damageDealer, dmgType);
  if (damageDealer) m_solarSystem->OnDamageApplied(*damageDealer, *this);
  m_ticksSinceLastDamage = m_shieldRegenTimeTicks = 0;
  // The shield takes what it can and the hull the rest: 100 against a shield of 30 costs 70 hit
  // points. The base falls only below 0, and even then the full amount is returned.
  const int absorbed = LogicMath::Min(amount, m_shield);
  m_shield -= absorbed;
  m_hp -= amount - absorbed;
  client_LastDamageAppliedToShield = absorbed == amount;
  if (m_hp >= 0) return amount;

  if (const auto* ship = dynamic_cast<LogicCapitalShip*>(damageDealer))
    m_solarSystem->AddLogEntry(
        {LogicStarSystemLogEntry::KorvathBaseDestroyed, ship->OwnerPlayerId, ship->GetClosestStaticObject(ObjectID)});
  DestroyObject();
  return amount;
}

// --- State ---

void LogicKorvathStation::AddState(StateSink& s) const {
  LogicStaticObject::AddState(s);
  s.Add(m_fleetCreationCounterTicks, ObjectID, "_fcc");
  s.Add(m_hp, ObjectID, "_cshp");
  s.Add(m_shield, ObjectID, "_csshld");
  s.Add(m_ticksSinceLastDamage, ObjectID, "_tsld");
  s.Add(m_shieldRegenTimeTicks, ObjectID, "_shieldregen");
  s.Add(DisableTimer, "KV_DSTMR_", ObjectID);
  s.Add({m_targetId, 307}, ObjectID, "_cstid");
}

void LogicKorvathStation::Fields(SaveFields& f, LogicKorvathStationSaveDataT& data) {
  f.Table<LogicStaticObject>(*this, data.Baseclass);
  // Written on saving only: on loading the data row must be known beforehand, since the
  // constructor takes it.
  if (!f.IsLoading()) data.DataIdx = m_data->m_dataIndex;
  f(m_hp, data.Hp);
  f(m_shield, data.Shield);
  f(m_fleetCreationCounterTicks, data.FleetCreationTicks);
  f(m_ticksSinceLastDamage, data.TicksSinceLastDamage);
  f(m_shieldRegenTimeTicks, data.ShieldRegenTimeTicks);
  f(m_targetId, data.TargetId);
  f(DisableTimer, data.DisableTimer);
}
