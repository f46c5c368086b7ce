/*
 * Works out what modules do in a fight and to ships nearby: weapon damage, changes to damage dealt
 * and taken, shields, repairs, area effects, bonds and speed. Hostility is decided in one place,
 * AreHostile, which asks the combat manager about the ship's current system. Some fields change
 * their meaning with the kind of module: m_targetId holds a weapon's target or the ship being
 * pulled, and m_customVariable holds ticks for repairs or a count for trade bursts. The client_
 * fields carry a number for display, though some methods also calculate with it.
 */
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"

static bool AreHostile(const LogicCapitalShip& ship, const LogicGameObject& other) {
  return LogicCombatManager::CheckCombatHostility(*ship.m_solarSystem, ship, other);
}

// Weapons

int LogicModule::MaxRampUpTicks() const {
  // The system pointer converts to a StarType here, so blue stars may bring their own time.
  return m_data->GetMaxDPSTime(m_fleet.m_solarSystem) * LogicTime::TicksPerSecond;
}

void LogicModule::ResetRampUpDamage() {
  m_targetId = -1;
  m_rampUpTickCounter = 0;
}

int LogicModule::GetNumHostileShipsInSector() const {
  int count = 0;
  // A ship outside a sector counts no enemies.
  if (m_fleet.m_sector)
    for (const LogicCapitalShip& ship : m_fleet.m_sector->SortedShips) count += AreHostile(m_fleet, ship);
  return count;
}

/// A second. One target heats a weapon up as long as it stays the same, several as long as there are others.
int LogicModule::GetDamage(int targetId, int numValidTargetsInRange) {
  const int level = FixedUpgradeLevel;
  const int baseDPS = m_data->BaseDPS[level], maxDPS = m_data->MaxDPS[level];
  const bool heatsUp =
      maxDPS > 0 && (m_data->MaxTargets[level] == 1 ? targetId == m_targetId : numValidTargetsInRange > 1);
  // A one-target weapon that meets a new target remembers it and starts cold. The next call with
  // the same id takes the ramp instead.
  if (!heatsUp) {
    m_targetId = targetId;
    m_rampUpTickCounter = 0;
  } else if (const int maxTicks = MaxRampUpTicks(); maxTicks > 0) {
    // The counter is limited but not advanced here, so asking for the damage doesn't itself heat
    // the weapon.
    m_rampUpTickCounter = LogicMath::Min(m_rampUpTickCounter, maxTicks);
    // Grows in a straight line: with base 100, highest 400 and half of the ticks reached, the
    // result is 100 + 300 / 2 = 250.
    return baseDPS + m_rampUpTickCounter * (maxDPS - baseDPS) / maxTicks;
  }

  const int perAdditionalTarget = m_data->AdditionalDPSPerTargetInRange[level];
  if (perAdditionalTarget < 1) return baseDPS;
  client_DisplayModuleLevel = GetNumHostileShipsInSector();
  // The bool serves as index: entry 0 for other systems, entry 1 for white stars.
  const int most = Globals().BarrageMaxAdditionalEnemies.at(m_fleet.m_solarSystem->IsWhiteStar());
  // The first enemy is covered by the base damage. With base 100, 20 for each additional one, a
  // limit of 2 and four enemies, min(2, 3) gives 140.
  return baseDPS + perAdditionalTarget * LogicMath::Max(LogicMath::Min(most, client_DisplayModuleLevel - 1), 0);
}

// What changes the damage of others

bool LogicModule::AffectsCombatUnity(const LogicCapitalShip& other) const {
  // Ships with owner id 0, ships of the same player and hostile ships don't count towards the
  // unity bonus.
  return other.OwnerPlayerId != 0 && other.OwnerPlayerId != m_fleet.OwnerPlayerId && !AreHostile(m_fleet, other);
}

int LogicModule::GetNumOtherPlayersInSector() const {
  // Dereferences the sector, so callers check first that the ship is in one.
  return m_fleet.m_sector->GetNumUniquePlayersWithShipsInThisSector(
      [this](LogicCapitalShip& other) { return AffectsCombatUnity(other); });
}

void LogicModule::ApplyModifierToDamageCausedByOwner(int& damage) {
  const bool isUnity = m_data->UnityBoostPercent[0] > 0 && m_data->SlotType == LogicModuleData::ModuleSlotType::Support;
  if (!IsActive() || !isUnity || !m_fleet.m_sector) return;
  client_DisplayModuleLevel = GetNumOtherPlayersInSector();
  if (client_DisplayModuleLevel < 1) return;
  // Two other players at 30 percent would give 60; with a limit of 50, damage of 200 becomes 300.
  const int percent = LogicMath::Min(client_DisplayModuleLevel * m_data->UnityBoostPercent[FixedUpgradeLevel],
                                     Globals().UnityMaxDamageIncreasePct);
  damage = damage * (percent + 100) / 100;
}

void LogicModule::ApplyModifierToDamageToOwner(int& incomingDamage) const {
  // Rounds down: a reduction of 30 percent turns 55 into 70 * 55 / 100 = 38.
  if (IsActive() && m_data->DamageReductionPct[0] > 0)
    incomingDamage = (100 - m_data->DamageReductionPct[FixedUpgradeLevel]) * incomingDamage / 100;
}

// Shields

bool LogicModule::IsPassiveShield() const { return m_data->ShieldRegenDelay > 0; }

void LogicModule::UpdatePassiveShield(int numTicks) {
  const int strength = m_data->ShieldStrength[FixedUpgradeLevel];
  if (ShieldLifeRemaining >= strength) return;
  // Counts the ticks since the last hit, as ApplyDamageToShield sets it back to 0.
  ShieldRegenDelayTimerTicks += numTicks;
  const int ticksToRegen = ShieldRegenDelayTimerTicks - m_data->ShieldRegenDelay * LogicTime::TicksPerSecond;
  if (ticksToRegen < 0) return;
  // Takes the timer back to the end of the delay, so that the next call regenerates for just its
  // own ticks. With a delay of 50, a timer of 48 and 5 new ticks, 3 ticks regenerate and the timer
  // rests at 50.
  ShieldRegenDelayTimerTicks -= ticksToRegen;
  const int perTick = strength / LogicMath::Max(m_data->TimeToFullyRegen, 1) / LogicTime::TicksPerSecond;
  ShieldLifeRemaining = LogicMath::Min(ShieldLifeRemaining + ticksToRegen * perTick, strength);
}

// Returns the damage that gets through. A shield with 30 left that is hit for 50 absorbs 30 and
// returns 20.
int LogicModule::ApplyDamageToShield(int damage, LogicGameObject* attacker) {
  // Comes before the early return, so hits on an empty shield also hold up its regeneration.
  if (IsPassiveShield()) ShieldRegenDelayTimerTicks = 0;
  client_DisplayModuleLevel = 0;
  if (ShieldLifeRemaining <= 0 || (!IsPassiveShield() && !IsActive())) return damage;

  const int absorbed = LogicMath::Min(ShieldLifeRemaining, damage);
  ShieldLifeRemaining -= absorbed;
  // A spent activated shield ends at once, while a passive one stays and can regenerate.
  if (!IsPassiveShield() && ShieldLifeRemaining < 1) ForceDeactivate();

  // Taken from what the shield absorbed and not from the whole hit: 30 absorbed at 50 percent
  // sends back 15.
  const int mirrored = absorbed * m_data->MirrorDamagePct[FixedUpgradeLevel] / 100;
  if (mirrored > 0 && attacker && attacker->IsValidMirrorShieldReciprocalDamageTarget()) {
    attacker->ApplyDamage(mirrored, &m_fleet, LogicGameObject::DirectWeapon);
    client_DisplayModuleLevel = 1;
    client_resetDisplayModuleLevelTicks = 2 * LogicTime::TicksPerSecond;
  }
  return damage - absorbed;
}

// Repairs

std::vector<LogicCapitalShip*> LogicModule::GetRepairTargets(int range) const {
  // Keeps the order of SortedShips, which decides in UpdateRepair who is served first. The
  // distance test is strict, so a range of 0 finds nobody.
  std::vector<LogicCapitalShip*> targets;
  for (LogicCapitalShip& ship : m_fleet.m_solarSystem->SortedShips)
    if (ship.OwnerPlayerId != 0 && ship.CurrentHP() < ship.MaxHP() && !AreHostile(m_fleet, ship) &&
        LogicVector2::distanceSquared(ship.m_position, m_fleet.m_position) < range * range)
      targets.push_back(&ship);
  return targets;
}

/// Once a second. Each target gets its share and one point more, so the last ones may get nothing.
void LogicModule::UpdateRepair(int numTicks) {
  if (m_data->RepairHullPointsPerSecond[0] < 1) return;
  m_customVariable += numTicks;
  const int seconds = m_customVariable / LogicTime::TicksPerSecond;
  if (seconds < 1) return;
  // The rest of a second is carried over to the next call. This happens before the search for
  // targets, so seconds without one are used up and not saved for later.
  m_customVariable -= seconds * LogicTime::TicksPerSecond;
  const std::vector<LogicCapitalShip*> targets = GetRepairTargets(GetEffectRadius());
  if (targets.empty()) return;

  int points = seconds * m_data->RepairHullPointsPerSecond[FixedUpgradeLevel], repairedForOthers = 0;
  // With 3 points for three ships the share is 2; the first leaves 1 point, the second leaves -1,
  // and the loop stops before the third. With 10 points the share is 4 and all three are served.
  const int share = points / int(targets.size()) + 1;
  for (LogicCapitalShip* target : targets) {
    target->SetHP(target->CurrentHP() + share);
    if (target->Listener) target->Listener->OnRepairedThisTick();
    if (target->OwnerPlayerId != m_fleet.OwnerPlayerId) repairedForOthers += share;
    if ((points -= share) < 1) break;
  }
  if (repairedForOthers >= 1)
    m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::RepairOtherPlayerShips, repairedForOthers);
}

void LogicModule::ApplySalvageBonus() {
  const int percent = m_data->GetSalvageHullPercent(FixedUpgradeLevel, m_fleet.m_solarSystem);
  const int before = m_fleet.CurrentHP();
  if (percent < 1 || before >= m_fleet.MaxHP()) return;
  // A percentage of the full hull, not of the missing part: 20 percent of 5000 adds 1000.
  m_fleet.SetHP(before + percent * m_fleet.MaxHP() / 100);
  // Compares the hull before and after, so the goal counts what SetHP really added.
  if (const int gain = m_fleet.CurrentHP() - before; gain > 0)
    m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::UseSalvage, gain);
  if (m_fleet.Listener) m_fleet.Listener->OnModuleActivated(*this);
}

// Effects on all around

bool LogicModule::IsWithinEffectDistance(LogicVector2 position) const {
  if (IsUnderInstallation()) return false;
  const int radius = GetEffectRadius();
  const LogicVector2 way = position - m_fleet.m_position;
  // The two axis tests rule out far positions before a length has to be calculated. The edge
  // itself is still inside.
  return LogicMath::Abs(way.x) <= radius && LogicMath::Abs(way.y) <= radius && way.getLength() <= radius;
}

/// Disables the ship itself too.
void LogicModule::OnEMPActivated() {
  // Whole seconds, rounded down: 25 tenths disable for 2.
  const int seconds = GetEffectDurationx10() / 10;
  LogicSolarSystem& system = *m_fleet.m_solarSystem;
  int numHostile = 0;
  for (LogicCapitalShip& ship : system.SortedShips) {
    if (&ship != &m_fleet && !IsWithinEffectDistance(ship.m_position)) continue;
    ship.DisableFor(seconds);
    // Friendly ships in reach are disabled as well, but the goal counts hostile ones.
    numHostile += AreHostile(m_fleet, ship);
  }
  for (LogicStaticObject& object : system.SortedStaticObjects)
    if (auto* station = dynamic_cast<LogicKorvathStation*>(&object);
        station && IsWithinEffectDistance(station->m_position))
      station->DisableFor(seconds);
  for (LogicProjectile& projectile : system.SortedProjectiles)
    if (IsWithinEffectDistance(projectile.m_position)) projectile.DisableFor(seconds);
  if (numHostile >= 1) m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::EMPPEnemyShips, numHostile);
}

void LogicModule::ApplyAreaDamage(int damage, int radius) {
  for (LogicCapitalShip& ship : m_fleet.m_solarSystem->SortedShips) {
    if (!AreHostile(m_fleet, ship)) continue;
    // Ships docked at the same object are hit whatever the radius. The test for -1 is needed
    // because two undocked ships share that id and would otherwise match at any distance.
    const bool isDockedBesides = m_fleet.DockedObjectID() != -1 && ship.DockedObjectID() == m_fleet.DockedObjectID();
    if (isDockedBesides || LogicVector2::distanceSquared(ship.m_position, m_fleet.m_position) <= radius * radius)
      ship.ApplyDamage(damage, &m_fleet, LogicGameObject::AOE);
  }
}

// Effects on one ship

void LogicModule::Supress(LogicCapitalShip& target) {
  const int ticks = GetEffectDurationx10() * LogicTime::TicksPerSecond / 10;
  // Suppressions don't add up: the longer of the old and the new one stays.
  target.SupressTicks = LogicMath::Max(target.SupressTicks, ticks);
  if (target.AIHandler) target.AIHandler->SupressWeapon(ticks);
  m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::UseSupress, 1);
}

/// Pulls the target along, or frees the ship from the target's own bond.
void LogicModule::Bond(LogicCapitalShip& target) {
  // The id of the puller is kept on the pulled ship. If the target is the one pulling, the
  // activation goes into breaking that bond and no new one is made.
  if (m_fleet.GetWaypointTravelComponent()->PulledByObjectId == target.ObjectID)
    return BreakBondOfOwner(Globals().BondBreaksBond);
  target.GetWaypointTravelComponent()->StartPulling(m_fleet);
  m_targetId = target.ObjectID;
}

/// None when the catch is free again, or hangs on another ship by now.
LogicCapitalShip* LogicModule::GetPulledShip() const {
  // Looked up by id on each call, because the ship may have left the system since the bond was
  // made.
  LogicCapitalShip* target = m_data->PullShips ? m_fleet.m_solarSystem->GetCapitalShipByObjectId(m_targetId) : nullptr;
  return target && target->GetWaypointTravelComponent()->PulledByObjectId == m_fleet.ObjectID ? target : nullptr;
}

LogicCapitalShip* LogicModule::GetActivePullTarget() const { return IsActive() ? GetPulledShip() : nullptr; }

// Time and speed

bool LogicModule::IsTimeWarp() const { return m_data->TimeWarpFactor[0] > 0; }
int LogicModule::GetTimeWarpFactor() const {
  return IsUnderInstallation() ? 0 : m_data->TimeWarpFactor[FixedUpgradeLevel];
}

bool LogicModule::IsRedStarExtention() const { return m_data->RedStarLifeExtention[0] > 0; }

int LogicModule::GetSpeedIncreasePercentFactor() const {
  // A shield module that also gives speed loses that bonus once its shield is used up.
  const bool isSpentShield = m_data->SlotType == LogicModuleData::ModuleSlotType::Shield && ShieldLifeRemaining <= 0;
  return IsUnderInstallation() || !IsActive() || isSpentShield ? 0
                                                               : m_data->SpeedIncrDuringActivation[FixedUpgradeLevel];
}

/// Falls evenly from its highest value to 0 while the effect lasts.
void LogicModule::UpdateImpulse() {
  // With a highest impulse of 300 and half of the ticks left, the factor is 150. An effect without
  // duration leaves the factor alone, which also avoids dividing by 0.
  const int totalTicks = GetEffectDurationx10() * LogicTime::TicksPerSecond / 10;
  if (totalTicks >= 1)
    m_fleet.GetWaypointTravelComponent()->ImpulseFactor =
        m_data->MaxImpulse[FixedUpgradeLevel] * ActiveEffectTimer / totalTicks;
}

void LogicModule::client_UpdateActivatedModuleLevel() {
  if (m_data->SlotType == LogicModuleData::ModuleSlotType::Support && m_data->UnityBoostPercent[0] > 0 &&
      m_fleet.m_sector)
    client_DisplayModuleLevel = GetNumOtherPlayersInSector();
  // Shows 1 while the count is still below the level's starting number, and 0 from then on.
  // ActivateModuleNow sets the count back to 0.
  if (m_data->TradeBurstShipmentBonus[0] > 0)
    client_DisplayModuleLevel = m_customVariable < m_data->TradeBurstShipmentsStart[FixedUpgradeLevel];
}
