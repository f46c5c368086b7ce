/*
 * Carries out one ship's part of a combat round. ProcessFleet rebuilds the list of valid targets
 * from the ship's own sector and its neighbours, then goes through the weapon's target slots,
 * keeping, replacing or dropping the target of each and firing at it. TargetIds outlives the round
 * and lets a slot stay with its target, whereas the list holds plain pointers that are good for
 * the current update only. Damage passes through the modules of the attacker and then those of the
 * ship that is hit.
 */
#include "logic/ships/combat/combatcomponent.h"

#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/missions/whitestar.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"

// The cast isn't checked, so this component may be created only for an owner that is a
// LogicCapitalShip.
LogicCombatComponent::LogicCombatComponent(LogicGameObject& owner)
    : LogicComponent(owner), m_ship(static_cast<LogicCapitalShip&>(owner)) {}

// --- Targets ---

LogicGameObject* LogicCombatComponent::GetTarget(int targetIndex) const {
  if (targetIndex < 0 || targetIndex >= int(TargetIds.size())) return nullptr;
  // Targets are stored as ids and looked up on each call, so no pointer is held from one round to
  // the next.
  return m_owner.m_solarSystem->GetGameObjectById(TargetIds[targetIndex]);
}

void LogicCombatComponent::SetTargetID(int targetIndex, int objectId, int max) {
  // A list that is too short is rebuilt with every slot at -1, which drops the old targets.
  // ProcessFleet starts at slot 0, so this happens before it has stored anything in the round. The
  // index must be below max.
  const bool isNewList = int(TargetIds.size()) < max;
  if (isNewList) TargetIds.assign(max, -1);
  const bool hasChanged = std::exchange(TargetIds[targetIndex], objectId) != objectId;
  if ((hasChanged || isNewList) && m_owner.Listener) m_owner.Listener->OnTargetsChanged();
}

void LogicCombatComponent::ClearAllTargets() {
  // Without this check the listener would be notified in each round that finds no enemy.
  if (!HasAnyTargetId()) return;
  std::ranges::fill(TargetIds, -1);
  if (m_owner.Listener) m_owner.Listener->OnTargetsChanged();
}

bool LogicCombatComponent::HasAnyTargetId() const {
  return std::ranges::any_of(TargetIds, [](int id) { return id != -1; });
}

bool LogicCombatComponent::IsAlreadyTargeted(int targetId) const {
  return std::ranges::find(TargetIds, targetId) != TargetIds.end();
}

bool LogicCombatComponent::CanFire() const {
  // The suppression has ended only when the counter is below zero; at exactly 0 the ship still
  // holds its fire.
  return !m_ship.IsStealthed() && !m_ship.PendingJump && !m_ship.client_InUnpredictableTimeMachineMode &&
         !m_ship.IsDisabled() && m_ship.SupressTicks < 0;
}

// For callers that don't know the target's kind. The overload below takes the ship directly and
// saves the cast when a loop already has one. On false, distSquared may not have been written, so
// read it only after true.
bool LogicCombatComponent::IsValidTarget(const LogicGameObject& target, int attackDistSq, int& distSquared) const {
  return IsValidTarget(target, dynamic_cast<const LogicCapitalShip*>(&target), attackDistSq, distSquared);
}

/// The cheap tests go first: in a crowd, all ask this of all.
bool LogicCombatComponent::IsValidTarget(const LogicGameObject& target, const LogicCapitalShip* ship, int attackDistSq,
                                         int& distSquared) const {
  if (!LogicCombatManager::CheckCombatHostility(*m_ship.m_solarSystem, m_ship, target)) return false;
  const LogicVector2 myPos = m_ship.GetBasePosition();
  const LogicVector2 theirPos = ship ? ship->GetBasePosition() : target.GetBasePosition();
  // Both distances must fit: first between the base positions, then to the target's actual
  // position. With a range of 100 the limit is 10000, so base positions 90 apart pass with 8100,
  // but an actual distance of 105 gives 11025 and fails, unless both ships share a dock.
  if (LogicVector2::distanceSquared(myPos, theirPos) > attackDistSq) return false;
  distSquared = LogicVector2::distanceSquared(myPos, target.m_position);
  // The test for -1 is needed because two undocked ships both carry that id and would otherwise
  // count as sharing a dock.
  const bool isSameDock = ship && m_ship.DockedObjectID() != -1 && m_ship.DockedObjectID() == ship->DockedObjectID();
  if (distSquared > attackDistSq && !isSameDock) return false;
  return !ship || (!ship->PendingJump && !ship->client_InUnpredictableTimeMachineMode && !ship->IsStealthed());
}

// --- The round ---

void LogicCombatComponent::ProcessFleet() {
  LogicModule* weapon = m_ship.GetWeaponModule();
  if (!weapon) return;
  // The ship keeps its targets while it can't fire, but loses the damage it has ramped up.
  if (!CanFire()) return weapon->ResetRampUpDamage();
  UpdateValidTargetsList(*weapon);
  if (ValidTargetsSortedByPriority.empty()) {
    ClearAllTargets();
    return weapon->ResetRampUpDamage();
  }
  const auto getMaxTargets = [weapon] { return weapon->m_data->MaxTargets[weapon->FixedUpgradeLevel]; };
  for (int i = 0; i < getMaxTargets(); ++i) {
    LogicGameObject* target = GetTarget(i);
    // The order matters: the null test guards the two calls after it. The old id still stands in
    // TargetIds during PickTarget, so a slot that has to change can't be given the same target
    // again.
    if (!target || !IsValidNow(*target) || ForceTargetRepick(*target)) target = PickTarget();
    if (target) FireAt(*target, *weapon);
    // Storing the id before the next slot's turn is what spreads the fire. With A and B in range,
    // slot 0 takes A and slot 1 then skips it for B; if A is alone, slot 1 is set to -1.
    SetTargetID(i, target ? target->ObjectID : -1, getMaxTargets());
  }
}

bool LogicCombatComponent::IsValidNow(const LogicGameObject& target) const {
  return std::ranges::any_of(ValidTargetsSortedByPriority, [&](auto& entry) { return entry.second == &target; });
}

/// The best that no other slot fires at.
LogicGameObject* LogicCombatComponent::PickTarget() const {
  for (const auto& [priority, target] : ValidTargetsSortedByPriority)
    if (!IsAlreadyTargeted(target->ObjectID)) return target;
  return nullptr;
}

/// A ship of its own sector that taunts draws the fire. Those stand first in the list.
bool LogicCombatComponent::ForceTargetRepick(const LogicGameObject& target) const {
  bool isAnotherTaunting = false;
  for (const auto& [priority, other] : ValidTargetsSortedByPriority) {
    // Only ships that taunt have a negative priority, as squared distances can't be below 0. This
    // also makes the cast below valid, since stations and projectiles never get past this line.
    if (priority >= 0) break;
    // A target that taunts is kept, whoever else does. With T taunting and A not, a slot on A must
    // change if T shares the sector and no slot holds T yet; a slot on T stays.
    if (other == &target) return false;
    const auto& ship = static_cast<const LogicCapitalShip&>(*other);
    isAnotherTaunting |= ship.m_sector == m_ship.m_sector && !IsAlreadyTargeted(ship.ObjectID);
  }
  return isAnotherTaunting;
}

void LogicCombatComponent::FireAt(LogicGameObject& target, LogicModule& weapon) {
  const LogicModuleData& data = *weapon.m_data;
  // Only passive projectile weapons launch something. All others deal their damage at once, in
  // every round and for every slot with a target.
  if (!data.IsProjectileWeapon || data.ActivationType != ModuleActivationType::Passive) {
    const int damage = GetDamageToDealToTarget(target, weapon, int(ValidTargetsSortedByPriority.size()));
    return ApplyDamageToTarget(target, damage, LogicGameObject::DirectWeapon);
  }
  // The cooldown belongs to the weapon, not to the slot: after one slot has launched with a delay
  // above 0, the remaining slots of the round stop here.
  if (weapon.ActivateCooldownTimer > 0) return;
  weapon.ActivateCooldownTimer = data.ActivationDelay[weapon.FixedUpgradeLevel] * LogicTime::TicksPerSecond;
  auto projectile = std::make_unique<LogicProjectile>(nullptr, true);
  projectile->SingleTargetObjectID = target.ObjectID;
  projectile->OwnerPlayerId = m_owner.OwnerPlayerId;
  projectile->OwnerShipId = m_owner.ObjectID;
  projectile->m_allianceId = m_owner.GetAllianceId();
  projectile->Initialize(*data.Projectile, weapon.FixedUpgradeLevel, m_owner.OwnerPlayerId);
  projectile->m_position = m_owner.m_position;
  // The system takes ownership, which leaves the local pointer empty, so the waypoint is set
  // through the returned reference. It marks where the target was at launch; the target itself is
  // known by SingleTargetObjectID.
  LogicProjectile& launched = m_owner.m_solarSystem->AddProjectile(std::move(projectile));
  launched.GetWaypointTravelComponent()->AddWaypointToEmptySpace(target.m_position);
}

int LogicCombatComponent::GetDamageToDealToTarget(const LogicGameObject& target, LogicModule& weaponModule,
                                                  int numValidTargetsInRange) {
  int damage = weaponModule.GetDamage(target.ObjectID, numValidTargetsInRange);
  // Each module changes the damage in place and so works on the result of the one before.
  for (LogicModule& module : m_ship.GetModules()) module.ApplyModifierToDamageCausedByOwner(damage);
  return damage;
}

void LogicCombatComponent::ApplyDamageToTarget(LogicGameObject& target, int damage,
                                               LogicGameObject::DamageType dmgType) {
  const auto* ship = dynamic_cast<LogicCapitalShip*>(&target);
  if (ship)
    for (const LogicModule& module : ship->GetModules()) module.ApplyModifierToDamageToOwner(damage);
  target.ApplyDamage(damage, &m_owner, dmgType);
  if (m_ship.AIHandler) m_ship.AIHandler->OnDamageAppliedToTarget(target);
  const LogicSolarSystem& system = *m_owner.m_solarSystem;
  // Only hits on ships owned by a player count, and only if the attacker belongs to an alliance.
  if (ship && ship->OwnerPlayerId != 0 && m_ship.m_allianceId != 0 && system.WhiteStarStats)
    system.WhiteStarStats->OnDamageDealtByAlliance(m_ship.m_allianceId, damage, system.SolarSystemID);
}

// --- Whom it sees ---

void LogicCombatComponent::UpdateValidTargetsList(const LogicModule& weapon) {
  ValidTargetsSortedByPriority.clear();
  const LogicSector* sector = m_ship.m_sector;
  if (!sector) return;
  const bool isBeam = !weapon.m_data->IsProjectileWeapon;  // a rocket hits neither stations nor other rockets
  const int range = weapon.m_data->GetEffectRadius(weapon.FixedUpgradeLevel, m_owner.m_solarSystem);
  // Stations are looked for in the ship's own sector alone, while ships and projectiles are also
  // sought next door. Sectors further away are never searched, however large the weapon's radius
  // is.
  AddValidTargets(*sector, range * range, isBeam, isBeam);
  for (const LogicVector2 step : LogicHexGridMap::AdjacentCellIndices)
    if (const auto* neighbour = m_owner.m_solarSystem->HexGrid.GetSector(sector->q + step.x, sector->r + step.y))
      AddValidTargets(*neighbour, range * range, false, isBeam);
}

void LogicCombatComponent::AddValidTargets(const LogicSector& sector, int attackDistSq, bool includeKorvathStations,
                                           bool includeProjectiles) {
  int distSquared;
  for (LogicCapitalShip& ship : sector.SortedShips) {
    if (!IsValidTarget(ship, &ship, attackDistSq, distSquared)) continue;
    if (m_ship.AIHandler && !m_ship.AIHandler->IsValidTarget(ship)) continue;
    // A taunting ship goes ahead of all distances: one that taunts from afar gets -100, while a
    // plain ship 30 away gets 900.
    ValidTargetsSortedByPriority.Add(ship.IsTauntTarget() ? TauntPriority : distSquared, &ship);
  }
  if (includeProjectiles)
    for (LogicProjectile& projectile : sector.SortedProjectiles)
      if (IsValidTarget(projectile, nullptr, attackDistSq, distSquared))
        ValidTargetsSortedByPriority.Add(distSquared, &projectile);
  if (!includeKorvathStations || m_owner.OwnerPlayerId == 0) return;
  for (LogicKorvathStation& station : sector.SortedKorvathStations) {
    distSquared = LogicVector2::distanceSquared(m_ship.GetBasePosition(), station.m_position);
    // A ship docked at the station counts as very near to it, whatever the real distance, so the
    // station passes the range test and sorts close to the front.
    if (station.ObjectID == m_ship.DockedObjectID()) distSquared = 10;
    if (distSquared <= attackDistSq) ValidTargetsSortedByPriority.Add(distSquared, &station);
  }
}

void LogicCombatComponent::client_AddAllValidTargets(std::vector<LogicGameObject*>& targets) const {
  const LogicModule* weapon = m_ship.GetWeaponModule();
  if (!weapon || m_ship.client_InUnpredictableTimeMachineMode) return;
  const int maxTargets = weapon->m_data->MaxTargets[weapon->FixedUpgradeLevel];
  // The list can be shorter or longer than the weapon's current maximum, because it grows only in
  // SetTargetID and isn't shortened there. Range and validity are tested anew, since things may
  // have moved since the last round.
  for (int i = 0; i < LogicMath::Min(maxTargets, int(TargetIds.size())); ++i)
    if (LogicGameObject* target = GetTarget(i); target && IsInWeaponRange(*target)) targets.push_back(target);
}

bool LogicCombatComponent::IsInWeaponRange(const LogicGameObject& target) const {
  const LogicModule* weapon = m_ship.GetWeaponModule();
  if (!weapon) return false;
  const int range = weapon->m_data->GetEffectRadius(weapon->FixedUpgradeLevel, m_owner.m_solarSystem);
  int distSquared;
  return IsValidTarget(target, range * range, distSquared);
}

// --- State ---

void LogicCombatComponent::AddState(StateSink& s) const {
  const int id = m_owner.ObjectID;
  // The count goes in first, so a list of empty slots differs from no list at all.
  s.Add({int(TargetIds.size()), id}, "TARGET_ID_NUM_", id);
  for (size_t i = 0; i < TargetIds.size(); ++i) s.Add({TargetIds[i], id}, "TARGET_ID_", id, "_", i);
}

// The list of valid targets isn't saved, as each round builds it again.
void LogicCombatComponent::Fields(SaveFields& f, LogicCombatComponentSaveDataT& data) { f(TargetIds, data.TargetIds); }
