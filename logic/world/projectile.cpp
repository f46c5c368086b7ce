/*
 * Flies a projectile along its waypoints and ends it, with full impact at the final destination,
 * or neutralised when its health runs out or its single target is gone. These ends meet in
 * DestroyProjectile, which sets m_exploded, deals the damage and removes the projectile from the
 * system. Since that can happen in the middle of a tick, the moving methods check the flag before
 * they go on. A new projectile needs Initialize before its data or health is used; a loaded one
 * gets the same values from Fields.
 */
#include "logic/world/projectile.h"

#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/projectiledata.h"
#include "logic/world/solarsystem.h"

LogicProjectile::LogicProjectile(const LogicData* data, bool withComponents) : LogicGameObject(data) {
  // Without components the pointer is set in Fields, which must then run before UpdatePosition
  // uses it.
  if (withComponents) m_travelComponent = &AddComponent<LogicWaypointTravelComponent>();
}

void LogicProjectile::Initialize(const LogicProjectileData& data, int level, int64_t ownerPlayerId) {
  m_projectileData = data.m_dataIndex;
  m_projectileLevel = level;
  OwnerPlayerId = ownerPlayerId;
  // Must follow kind and level, since GetMaxHealth reads both. The level is an index into the
  // row's lists and has to lie within them.
  m_health = GetMaxHealth();
}

const LogicProjectileData& LogicProjectile::GetProjectileData() const {
  return LogicDataTables::Instance->m_lstProjectiles[m_projectileData];
}

int LogicProjectile::GetMaxHealth() const { return GetProjectileData().HP[m_projectileLevel]; }

// Times do not add up; the longer one wins. With 5 seconds left, 3 more change nothing, while 8
// set the timer to 8 seconds.
void LogicProjectile::DisableFor(int seconds) {
  DisableTimer = LogicMath::Max(DisableTimer, seconds * LogicTime::TicksPerSecond);
}

// The end

bool LogicProjectile::IsValidProjectileTarget(const LogicCapitalShip& ship, int rangeSquared) const {
  return LogicCombatManager::CheckCombatHostility(*m_solarSystem, *this, ship) &&
         LogicVector2::distanceSquared(m_position, ship.m_position) <= rangeSquared;
}

// Hits every hostile ship in range, the edge included, and returns the sum of what the ships
// report as taken, which HitTargets uses for goals.
int LogicProjectile::ApplyDamageToShips(int damage, int range) {
  int taken = 0;
  for (LogicCapitalShip& ship : m_solarSystem->SortedShips)
    if (IsValidProjectileTarget(ship, range * range)) taken += ship.ApplyDamage(damage, this, AOE);
  return taken;
}

void LogicProjectile::DestroyProjectile(bool fullImpact) {
  // Set before anything else, as Tick and UpdatePosition read it to leave an ended projectile
  // alone.
  m_exploded = true;
  const LogicProjectileData& data = GetProjectileData();
  if (fullImpact) {
    HitTargets(data.Damage[m_projectileLevel], data.DamageRange[m_projectileLevel]);
  } else {
    // A neutralised projectile may still do harm, by its own damage and range; if either is 0
    // there is none.
    const int damage = data.DamageWhenNeutralized[m_projectileLevel];
    const int range = data.DamageRangeWhenNeutralized[m_projectileLevel];
    if (damage > 0 && range > 0) ApplyDamageToShips(damage, range);
  }
  if (Listener) Listener->PlayEffect(fullImpact ? data.ImpactFX : data.DestroyedFX);
  // Tick still reads members after this method returns, so the removal must not free the object at
  // once.
  m_solarSystem->RemoveProjectile(*this);
}

void LogicProjectile::HitTargets(int damage, int range) {
  constexpr int AlphaRocket = 0, DeltaRocket = 1;  // their rows
  // A projectile with a single target harms nothing else, even if the target is gone or out of
  // range, and it adds nothing to the goals below.
  if (SingleTargetObjectID != -1) {
    LogicGameObject* target = m_solarSystem->GetGameObjectById(SingleTargetObjectID);
    if (target && LogicVector2::distanceSquared(m_position, target->m_position) <= range * range)
      target->ApplyDamage(damage, this, DirectWeapon);
    return;
  }
  const int taken = ApplyDamageToShips(damage, range);
  // Only the first two rows count towards goals, by the damage dealt, and only if some was.
  if (taken < 1 || m_projectileData > DeltaRocket || !m_solarSystem->Listener) return;
  const auto goal = m_projectileData == AlphaRocket ? PlayerGoalType::UseAlphaRocket : PlayerGoalType::UseDeltaRocket;
  m_solarSystem->Listener->UpdatePlayerGoal(OwnerPlayerId, goal, nullptr, taken, 0);
}

// Stops on the way are passed without effect.
void LogicProjectile::OnReachedStaticObject(LogicStaticObject*, bool isFinalDestination, uint8_t, bool) {
  if (isFinalDestination) DestroyProjectile(true);
}

// Returns the whole amount even beyond the health left: a hit of 30 on 10 health gives 30. Being
// shot down counts as neutralised, not as an impact.
int LogicProjectile::ApplyDamage(int amount, LogicGameObject* damageDealer, DamageType dmgType) {
  LogicGameObject::ApplyDamage(amount, damageDealer, dmgType);
  m_health -= amount;
  if (m_health < 1) DestroyProjectile(false);
  return amount;
}

// Flight

void LogicProjectile::UpdatePosition() {
  if (m_exploded) return;
  if (m_travelComponent->IsTravelling()) m_position = m_travelComponent->GetPosition();
  UpdateSector();
}

// Keeps the projectile in the list of exactly the sector it is over. Outside the grid the sector
// is null and it is in no list.
void LogicProjectile::UpdateSector() {
  LogicSector* sector = m_solarSystem->HexGrid.GetSectorAtPosition(m_position);
  if (sector == m_sector) return;
  if (m_sector) m_sector->RemoveProjectile(*this);
  m_sector = sector;
  if (m_sector) m_sector->AddProjectile(*this);
}

// Rounds down: a distance of 250 at speed 100 takes 2. The speed must not be 0.
int LogicProjectile::GetTimeToTravelDistance(int distance, int) { return distance / GetProjectileData().Speed; }

void LogicProjectile::OnSolarSystemLoaded() {
  LogicGameObject::OnSolarSystemLoaded();
  // The sector is not saved, so it is found again from the position.
  UpdateSector();
}

void LogicProjectile::Tick() {
  if (m_exploded) return;  // earlier in this tick
  LogicGameObject::Tick();
  // Travel in the base tick can reach the final destination and end the projectile.
  if (m_exploded) return;
  UpdatePosition();
  if (SingleTargetObjectID != -1 && !m_solarSystem->GetGameObjectById(SingleTargetObjectID)) DestroyProjectile(false);
  CountDown(DisableTimer, 1, -1);
}

// While disabled, a jump may not pass the end of the timer, so one jump never mixes disabled and
// normal time.
int LogicProjectile::GetMaxFastForwardTime() const {
  const int limit = LogicGameObject::GetMaxFastForwardTime();
  return IsDisabled() ? LogicMath::Min(limit, GetSecondsToEnd(DisableTimer)) : limit;
}

// Does not look for a lost single target; the next Tick does that.
void LogicProjectile::FastForwardTime(int numSeconds) {
  if (m_exploded) return;
  LogicGameObject::FastForwardTime(numSeconds);
  UpdatePosition();
  CountDown(DisableTimer, numSeconds * LogicTime::TicksPerSecond, -1);
}

void LogicProjectile::AddState(StateSink& s) const {
  LogicGameObject::AddState(s);
  const int id = ObjectID;
  s.Add(m_projectileData, "PRJ_", id, "_PD");
  s.Add(m_projectileLevel, "PRJ_", id, "_PL");
  s.Add({m_exploded, id}, "PRJ_", id, "_EXPL");
  s.Add(int(m_allianceId), "PRJ_", id, "_ALID");
  s.Add(DisableTimer, "PRJ_", id);
  if (m_sector) {
    s.Add({m_sector->q, 19}, "FLT_SCT_Q", id);
    s.Add({m_sector->r, 97}, "FLT_SCT_R", id);
  }
  s.Add({OwnerShipId, 277}, "PRJ_PSID", id);
  s.Add({AdditionalWaypointSet, 99}, "PRJ_AWS", id);
  s.Add({SingleTargetObjectID, 17}, "PRJ_STID", id);
}

void LogicProjectile::Fields(SaveFields& f, LogicProjectileSaveDataT& data) {
  f.Table<LogicGameObject>(*this, data.Baseclass);
  f(m_projectileData, data.Projectiledata);
  f(m_projectileLevel, data.Level);
  f(m_health, data.Health);
  f(OwnerPlayerId, data.OwnerPlayerId);
  f(m_exploded, data.Exploded);
  f(DisableTimer, data.DisableTimer);
  f(AdditionalWaypointSet, data.AdditionalWaypointSet);
  f(m_allianceId, data.AllianceId);
  f(OwnerShipId, data.OwnerShipId);
  f(SingleTargetObjectID, data.SingleTargetObjectID);
  f.Component<LogicWaypointTravelComponent>(*this, data.WaypointTravelComponent);
  // Loading may have made the component just now, so the pointer is fetched again.
  m_travelComponent = GetLogicComponent<LogicWaypointTravelComponent>();
  const int numKinds = int(LogicDataTables::Instance->m_lstProjectiles.size());
  f.Demand(m_travelComponent, "a saved projectile cannot fly");
  // GetProjectileData uses this index unchecked, so a wrong one has to be refused here.
  f.Demand(m_projectileData >= 0 && m_projectileData < numKinds, "a saved projectile has no kind");
}
