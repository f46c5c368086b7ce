/*
 * Leads a hit through the shields to the hull, and heals ships that are docked. ApplyDamage offers
 * the hit to the shields first, and only what they leave reaches ApplyDamageToHull and SetHP.
 * Shields of friendly ships nearby can help, by rules that depend on the AOEShieldPriority
 * setting. Absorbed and hull damage both go through RewardAttacker, which turns them into
 * experience in white stars. Nothing here removes a ship whose hit points run out.
 */
#include <deque>

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/whitestar.h"
#include "logic/players/goals/goaldata.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/shipdata.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

// --- Damage ---

int LogicCapitalShip::ApplyDamage(int amount, LogicGameObject* damageDealer, DamageType dmgType) {
  LogicGameObject::ApplyDamage(amount, damageDealer, dmgType);
  client_LastDamageAppliedToShield = true;
  // DestroyFleet later credits the kill to this player, so it must be set before the hull is hit.
  // A hit without a dealer resets it to 0, and then nobody is credited.
  server_LastDamagerPlayerId = damageDealer ? damageDealer->OwnerPlayerId : 0;
  if (AIHandler) AIHandler->OnOwnerDamaged(server_LastDamagerPlayerId);

  const int left = ApplyDamageToShield(amount, damageDealer, dmgType);
  // The result counts what was really taken: of a hit of 100, shields that leave 30 took 70, and a
  // hull with 20 points takes 20 more, which gives 90.
  int taken = amount - left;
  if (left > 0) {
    client_LastDamageAppliedToShield = false;
    taken += ApplyDamageToHull(left, damageDealer);
  }
  if (damageDealer) m_solarSystem->OnDamageApplied(*damageDealer, *this);
  return taken;
}

int LogicCapitalShip::ApplyDamageToHull(int damage, LogicGameObject* damageDealer) {
  const int hitPointsBefore = m_hitPoints;
  const int taken = LogicMath::Max(LogicMath::Min(hitPointsBefore, damage), 0);  // it may be dead already
  RewardAttacker(damageDealer, taken);
  // The full damage is passed on, so hit points can fall below zero; SetHP limits them only at the
  // top. The attacker was rewarded for the clamped amount, so overkill earns nothing.
  SetHP(hitPointsBefore - damage);
  const int threshold = LogicModuleData::Cached_VengeanceActivateHealth;
  // Only the hit that crosses the threshold counts, and the ship must survive it. With a threshold
  // of 500, going from 600 to 400 starts the modules; going on from 400 to 300 does not.
  if (m_hitPoints > 0 && hitPointsBefore > threshold && m_hitPoints <= threshold)
    for (LogicModule& module : GetModules())
      if (module.IsVengeanceAndCanBeActivated()) module.StartModuleActivation(nullptr);
  if (m_hitPoints < 1 && damageDealer && damageDealer->Listener) damageDealer->Listener->OnDestroyedOtherShip(*this);
  return taken;
}

void LogicCapitalShip::SetHP(int newHP) {
  const int hitPointsBefore = m_hitPoints;
  // With this setting a ship that has dropped below 1 stays dead, since later calls cannot raise
  // it again.
  if (Globals().KillShipOn0H && hitPointsBefore < 1) return;
  m_hitPoints = LogicMath::Min(newHP, MaxHP());
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const bool counts = m_data == tables.GetBattleship() || m_data == tables.GetBlueStarBot();
  // A loss is recorded on the step from above zero to zero or below, so further hits on a dead
  // ship do not count it again.
  if (hitPointsBefore > 0 && m_hitPoints <= 0 && counts && m_solarSystem->BlueStarStats)
    m_solarSystem->BlueStarStats->OnBattleshipLost(*this);
}

void LogicCapitalShip::DisableFor(int seconds) {
  // The longer time wins and times do not add up: with 5 seconds left, a call for 3 changes
  // nothing.
  DisableTimer = LogicMath::Max(DisableTimer, seconds * LogicTime::TicksPerSecond);
}

// --- Shields ---

/// What one shield takes of a hit; gives the rest.
int LogicCapitalShip::AbsorbDamage(LogicModule& shield, int damage, LogicGameObject* attacker) {
  // A hit of 50 that leaves 20 means 30 absorbed, and the attacker is rewarded for those 30. The
  // blast shield goal goes to the owner of the shield, who need not own the ship that was hit.
  const int left = shield.ApplyDamageToShield(damage, attacker);
  const int absorbed = damage - left;
  RewardAttacker(attacker, absorbed);
  if (absorbed > 0 && shield.m_data->IsAOEOnlyShield)
    UpdatePlayerGoal(shield.m_fleet.OwnerPlayerId, PlayerGoalType::UseBlastShield, absorbed);
  return left;
}

int LogicCapitalShip::ApplyDamageToShield(int baseAmount, LogicGameObject* attacker, DamageType type) {
  LogicModule* shield = GetShieldModule();
  // A shield made for area damage alone is no help against other hits, so it is treated as
  // missing.
  if (shield && type != AOE && shield->m_data->IsAOEOnlyShield) shield = nullptr;

  if (Globals().AOEShieldPriority) {
    // Area damage meets the area shields built for it first, then the ship's own shield, then
    // ordinary area shields. Other damage skips the first step.
    int left = type == AOE ? ApplyDamageToAreaShieldsInRange(baseAmount, attacker, true) : baseAmount;
    // If the ship's own shield is an area shield it is left out here, because the searches through
    // the system's area shields find it as well.
    if (left > 0 && shield && !shield->m_data->IsAreaShield) left = AbsorbDamage(*shield, left, attacker);
    return ApplyDamageToAreaShieldsInRange(left, attacker, false);
  }
  if (shield) baseAmount = AbsorbDamage(*shield, baseAmount, attacker);
  return ApplyDamageToOneAreaShield(baseAmount, attacker, type);
}

// The shield must belong to a ship that is not hostile here, and this ship must be within its
// effect distance.
bool LogicCapitalShip::IsCoveredBy(const LogicModule& areaShield) const {
  return !LogicCombatManager::CheckCombatHostility(*m_solarSystem, *this, areaShield.m_fleet) &&
         areaShield.IsWithinEffectDistance(m_position);
}

int LogicCapitalShip::ApplyDamageToAreaShieldsInRange(int damage, LogicGameObject* attacker, bool aoe) {
  if (damage <= 0) return damage;
  std::deque<LogicModule*> shields;  // the ship's own goes first
  for (const auto& [shipId, shield] : m_solarSystem->m_lstSortedAreaShields) {
    // The flag picks one kind per call: true takes just the shields for area damage, false just
    // the others.
    if (!IsCoveredBy(*shield) || shield->m_data->IsAOEOnlyShield != aoe) continue;
    if (&shield->m_fleet == this) shields.push_front(shield);
    else shields.push_back(shield);
    // Collecting stops at the first shield that could take the whole hit alone. For a hit of 100
    // and shields of 40, 120 and 80, the first two are collected; 40 and then 60 points are
    // absorbed, and the third stays untouched.
    if (shield->ShieldLifeRemaining >= damage) break;
  }
  for (LogicModule* shield : shields) {
    damage = AbsorbDamage(*shield, damage, attacker);
    if (damage < 1) break;
  }
  return damage;
}

/// The first that takes it all, else the strongest.
int LogicCapitalShip::ApplyDamageToOneAreaShield(int damage, LogicGameObject* attacker, DamageType type) {
  if (damage < 1) return damage;
  LogicModule* best = nullptr;
  for (const auto& [shipId, shield] : m_solarSystem->m_lstSortedAreaShields) {
    // The ship's own shield has had its turn in ApplyDamageToShield and must not be hit twice.
    if (&shield->m_fleet == this || !IsCoveredBy(*shield)) continue;
    if (type != AOE && shield->m_data->IsAOEOnlyShield) continue;
    if (!best || shield->ShieldLifeRemaining > best->ShieldLifeRemaining) best = shield;
    // A shield that reaches this point with enough life is already the best, as all before it had
    // less than the damage. For a hit of 50 and shields of 30, 60 and 90 the second is chosen; for
    // a hit of 100 it is the third.
    if (shield->ShieldLifeRemaining >= damage) break;
  }
  if (!best) return damage;
  return ShouldRecordWsEventXP() ? AbsorbDamage(*best, damage, attacker) : best->ApplyDamageToShield(damage, attacker);
}

// --- Targets ---

bool LogicCapitalShip::IsTargetingShip(int shipId) const {
  return m_combatComponent && m_combatComponent->IsAlreadyTargeted(shipId);
}

bool LogicCapitalShip::HasAnyTargetId() const { return m_combatComponent && m_combatComponent->HasAnyTargetId(); }

bool LogicCapitalShip::IsValidLeapTarget() const {
  if (!m_combatComponent || !m_combatComponent->CanFire()) return false;
  // One target in range is enough. Ids whose object is no longer in the system give null and are
  // passed over.
  return std::ranges::any_of(m_combatComponent->TargetIds, [this](int id) {
    const LogicGameObject* target = m_solarSystem->GetGameObjectById(id);
    return target && m_combatComponent->IsInWeaponRange(*target);
  });
}

// --- Healing ---

bool LogicCapitalShip::IsDockedOnHealingObject() const {
  // Healing needs a yellow star, a ship with an owner and a docked object with an owner, though
  // not necessarily the same one. Planets always qualify; moons and space buildings depend on the
  // setting.
  if (OwnerPlayerId == 0 || !m_solarSystem->IsYellowStar()) return false;
  const LogicStaticObject* docked = GetDockedObject();
  if (!docked || docked->OwnerPlayerId == 0) return false;
  if (dynamic_cast<const LogicPlanet*>(docked)) return true;
  return Globals().ShipsHealOnAnyObject &&
         (dynamic_cast<const LogicMoon*>(docked) || dynamic_cast<const LogicSpaceBuilding*>(docked));
}

void LogicCapitalShip::UpdateDockedObjectHeal(int numTicks) {
  if (m_hitPoints >= MaxHP() || !IsDockedOnHealingObject()) return;
  // Healing is kept in thousandths of a hit point so that small rates are not lost to rounding. At
  // a rate of 30, 50 ticks give 1500: one hit point is added and 500 are carried over. Exactly
  // 1000 waits for the next update. The ticks are capped at one day per call, which bounds the
  // product.
  m_partialHealAmount += LogicMath::Min(LogicTime::TicksPerDay, numTicks) * Globals().ShipHealRateOnPlanetPerTick;
  if (m_partialHealAmount > 1000) {
    m_hitPoints = LogicMath::Min(m_hitPoints + m_partialHealAmount / 1000, MaxHP());
    m_partialHealAmount %= 1000;
  }
  m_partialHealAmount = LogicMath::Max(m_partialHealAmount, 0);
}

int LogicCapitalShip::GetSecondsRemainingForFullHeal() const {
  // The lower bound of 1 avoids a division by zero when healing is switched off. With 30 points
  // missing, nothing carried over and a rate of 10, the result is 3000 ticks, which at 5 ticks a
  // second would be 600 seconds. Divisions round down, and docking is not checked.
  const int rate = LogicMath::Max(Globals().ShipHealRateOnPlanetPerTick, 1);
  return ((MaxHP() - m_hitPoints) * 1000 - m_partialHealAmount) / rate / LogicTime::TicksPerSecond;
}

// --- Experience in white stars ---

bool LogicCapitalShip::ShouldRecordWsEventXP() const {
  return Globals().WSShipXPCollectEnabled && m_solarSystem->IsWhiteStar() && OwnerPlayerId != 0 &&
         !m_solarSystem->InFakeSimulationMode();
}

void LogicCapitalShip::RewardAttacker(LogicGameObject* attacker, int damage) {
  // The ship that was hit must qualify as well as the attacker, so hits on ships without an owner
  // earn nothing. An attacker that is null or not a ship fails the cast and gets nothing either.
  if (!ShouldRecordWsEventXP()) return;
  auto* ship = dynamic_cast<LogicCapitalShip*>(attacker);
  if (ship && ship->ShouldRecordWsEventXP()) ship->AddWsEventXP(damage);
}

void LogicCapitalShip::AddWsEventXP(int xp) {
  if (xp < 1) return;
  // Stats are created with the first real gain, so a null pointer means no XP yet. The id made
  // here is the one RemoveFromWSLeaderboards later uses to take the ship off the boards.
  if (!m_wsEventStats) {
    m_wsEventStats = std::make_unique<LogicShipWSEventStats>();
    m_wsEventStats->m_uid = Guid::New();
  }
  m_wsEventStats->AddXP(xp);
}

void LogicCapitalShip::RemoveFromWSLeaderboards() {
  if (m_wsEventStats && m_solarSystem && m_solarSystem->Listener)
    m_solarSystem->Listener->RemoveShipFromWSLeaderboards(m_wsEventStats->m_uid);
}
