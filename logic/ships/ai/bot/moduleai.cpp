/*
 * Holds the rules by which bot brains start their modules. The base class has one rule per module,
 * each of which returns early unless the module exists and can be activated, and then looks at
 * hull, shield, incoming fire, ships nearby or the coming contraction. The derived brains look
 * their modules up once in OnModulesAdded and pass them to those rules on each update, or on each
 * tick where an update would come too late. The rules keep no state of their own and read the ship
 * and its solar system afresh.
 */
#include "logic/ships/ai/bot/moduleai.h"

#include "logic/commands/modules/modules.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/bluestar.h"
#include "logic/ships/ai/aiutils.h"
#include "logic/ships/ai/bot/bluestarbot.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/solarsystem.h"

/// Whether less than a share is left, the share being one in so many.
static bool IsBelow(int value, int maximum, int divisor) { return value * divisor < maximum; }

static bool IsTargeting(const LogicCapitalShip& ship, int objectId) {
  return ship.GetCombatComponent() && ship.GetCombatComponent()->IsAlreadyTargeted(objectId);
}

// Rounds down to whole seconds, and gives 0 outside a match, which UpdateDestiny takes as too
// close to a contraction.
static int GetSecondsToContraction(const LogicSolarSystem& system) {
  return system.BlueStarStats ? system.BlueStarStats->m_cycleTimer / LogicTime::TicksPerSecond : 0;
}

// Squared so that callers can compare it with squared distances and need no root.
static int GetEffectRadiusSq(const LogicModule& module) {
  const int radius = module.m_data->GetEffectRadius(module.FixedUpgradeLevel, module.m_fleet.m_solarSystem);
  return radius * radius;
}

void LogicBlueStarModuleAIBase::UpdateFortify(LogicModule* fortify) {
  if (!fortify || !fortify->CanBeActivated()) return;
  const LogicModule* shield = m_fleet.GetShieldModule();
  // With a shield, fortify waits until less than a quarter is left: of 1000, 249 passes and 250
  // does not. A ship without a shield goes straight on to the test for incoming fire.
  if (shield && !IsBelow(shield->ShieldLifeRemaining, shield->m_data->ShieldStrength[shield->FixedUpgradeLevel], 4))
    return;
  if (LogicAIUtils::IsAnyShipFiringOn(m_fleet)) fortify->StartModuleActivation(nullptr);
}

void LogicBlueStarModuleAIBase::UpdateStealth(LogicModule* stealth) {
  if (stealth && stealth->CanBeActivated() && IsBelow(m_fleet.CurrentHP(), m_fleet.MaxHP(), 4) &&
      LogicAIUtils::IsAnyShipFiringOn(m_fleet))
    stealth->StartModuleActivation(nullptr);
}

void LogicBlueStarModuleAIBase::UpdateDestiny(LogicModule* destiny) {
  if (!destiny || !destiny->CanBeActivated()) return;
  // Certain death comes first, because the wait before a contraction below would otherwise hold
  // the module back just when it is needed.
  if (LogicAIUtils::WillCertainlyDieFromBSContraction(m_fleet)) return destiny->StartModuleActivation(nullptr);
  if (GetSecondsToContraction(*m_fleet.m_solarSystem) < 16) return;

  bool isFiredAt = false, isAnyInRange = false;
  const int radiusSq = GetEffectRadiusSq(*destiny);
  LogicAIUtils::ProcessAllNearbyShips(*m_fleet.m_solarSystem, *m_fleet.m_sector, [&](LogicCapitalShip& other) {
    if (&other == &m_fleet) return false;
    // Any ship that aims here counts as fire, but only player ships count as being in range. Once
    // one is in range, isFiredAt no longer affects the outcome.
    isFiredAt |= IsTargeting(other, m_fleet.ObjectID);
    const bool isInRange =
        other.IsPlayerShip() && LogicVector2::distanceSquared(other.m_position, m_fleet.m_position) <= radiusSq;
    isAnyInRange |= isInRange;
    return isInRange;
  });
  // A player ship in range is enough by itself. Being fired at also needs a hull below half.
  if (isAnyInRange || (isFiredAt && IsBelow(m_fleet.CurrentHP(), m_fleet.MaxHP(), 2)))
    destiny->StartModuleActivation(nullptr);
}

/// To the safest place there is. One that the circle will have passed counts as the worst.
void LogicBlueStarModuleAIBase::UpdateTeleport(LogicModule* teleport) {
  if (!teleport || !teleport->CanBeActivated()) return;
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  const bool isLosing = IsBelow(m_fleet.CurrentHP(), m_fleet.MaxHP(), 2) && LogicAIUtils::IsAnyShipFiringOn(m_fleet);
  if (!system.BlueStarStats || (!isLosing && !LogicAIUtils::WillCertainlyDieFromBSContraction(m_fleet))) return;

  const int prep = teleport->m_data->GetSimpleActivationPrepInSeconds(&system, teleport->FixedUpgradeLevel);
  // Looks at the later of two moments, the end of the preparation and the first second after the
  // next contraction. With 5 seconds to prepare and 12 to the contraction it asks for the radius
  // in 13 seconds, so a place about to be swallowed is not taken for a good one.
  const int radiusAtActivation = system.BlueStarStats->GetEstimatedKillRadiusInTheFuture(
      LogicMath::Max(prep, GetSecondsToContraction(system) + 1));
  LogicStaticObject* best = nullptr;
  int bestScore = INT_MAX;
  const auto consider = [&](LogicStaticObject& candidate) {
    std::string reason;
    // The command's own check decides what is a legal target. It wants a string for the reason,
    // which is not used here.
    if (!LogicCommandActivateModule::ValidateTarget(&candidate, *teleport, m_fleet, reason)) return false;
    const LogicVector2 dock = candidate.GetDockPosition(0);
    // The million outweighs ordinary ship penalties but stays below INT_MAX, so a place outside
    // the circle is still taken when there is nothing better. On equal scores the first one found
    // is kept.
    const int score =
        LogicBlueStarBotAIHandler::PenaltyAtPos(dock, m_fleet) + (dock.getLength() >= radiusAtActivation ? 1000000 : 0);
    if (score >= bestScore) return false;
    best = &candidate;
    bestScore = score;
    return false;
  };
  // With few objects left, the search covers the whole system, since the nearby sectors may hold
  // none.
  if (int(system.SortedStaticObjects.size()) <= Globals().BSAI_EndGameSOCount)
    LogicAIUtils::ProcessAllStaticObjects(system, consider);
  else LogicAIUtils::ProcessAllNearbyAsteroids(system, *m_fleet.m_sector, consider);
  if (best) teleport->StartModuleActivation(best);
}

/// When those that it would catch are in more danger for it than the ship itself.
void LogicBlueStarModuleAIBase::UpdateEMP(LogicModule* emp) {
  if (!emp || !emp->CanBeActivated()) return;
  const int rangeSq = GetEffectRadiusSq(*emp);
  const LogicVector2 myPos = m_fleet.m_position;
  int threatToOthers = 0;
  LogicAIUtils::ProcessAllNearbyShips(*m_fleet.m_solarSystem, *m_fleet.m_sector, [&](LogicCapitalShip& other) {
    // The sector must be set because GetEMPThreatToShip dereferences it.
    if (&other != &m_fleet && other.IsPlayerShip() && other.m_sector &&
        LogicVector2::distanceSquared(other.m_position, myPos) < rangeSq)
      threatToOthers += GetEMPThreatToShip(other, myPos, rangeSq);
    return false;
  });
  // Caught players facing 300 and 200 against 400 for the ship itself give 500 to 400, so the EMP
  // goes off. A tie does not set it off, nor does a catch that nobody threatens.
  if (threatToOthers != 0 && GetEMPThreatToShip(m_fleet, myPos, rangeSq) < threatToOthers)
    emp->StartModuleActivation(nullptr);
}

/// The fire of all that the EMP would not reach and that aim at a ship or would aim at it first.
int LogicBlueStarModuleAIBase::GetEMPThreatToShip(const LogicCapitalShip& enemy, LogicVector2 myPos, int empRangeSq) {
  const LogicSolarSystem& system = *enemy.m_solarSystem;
  int threat = 0;
  LogicAIUtils::ProcessAllNearbyShips(system, *enemy.m_sector, [&](LogicCapitalShip& other) {
    // Uses the same strict comparison as UpdateEMP, so a ship exactly at the range is outside for
    // both and still counts as a threat.
    if (&other == &enemy || LogicVector2::distanceSquared(other.m_position, myPos) < empRangeSq) return false;
    // Asks whether this enemy is the nearest hostile ship in its sector to the other one. It runs
    // only if the other is not aiming at the enemy already, which saves a search.
    const auto isClosestTo = [&] {
      return other.m_sector == enemy.m_sector &&
             system.GetClosestShip(other.m_position, [&](LogicCapitalShip& candidate) {
               return &candidate != &other && candidate.m_sector == enemy.m_sector &&
                      LogicCombatManager::CheckCombatHostility(system, other, candidate);
             }) == &enemy;
    };
    if (IsTargeting(other, enemy.ObjectID) || isClosestTo()) threat += GetEMPThreat(other);
    return false;
  });
  return threat;
}

// Takes the mean of base and maximum damage where the weapon has a maximum: 100 and 300 give 200.
// Otherwise the base counts alone, and an unarmed ship counts 0.
int LogicBlueStarModuleAIBase::GetEMPThreat(const LogicCapitalShip& ship) {
  const LogicModule* weapon = ship.GetWeaponModule();
  if (!weapon) return 0;
  const int base = weapon->m_data->BaseDPS[weapon->FixedUpgradeLevel];
  const int most = weapon->m_data->MaxDPS[weapon->FixedUpgradeLevel];
  return most != 0 ? (base + most) / 2 : base;
}

void LogicBlueStarModuleAI_VengeanceStealth::OnModulesAdded() {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  m_vengeance = m_fleet.GetModule(tables.GetVengeance());
  m_stealth = m_fleet.GetModule(tables.GetStealth());
  m_fortify = m_fleet.GetModule(tables.GetFortify());
}

void LogicBlueStarModuleAI_VengeanceStealth::OnUpdate() {
  if (m_fleet.m_sector) UpdateFortify(m_fortify);
}

/// Hides while it prepares to blow up.
void LogicBlueStarModuleAI_VengeanceStealth::OnTick() {
  if (!m_fleet.m_sector || !m_stealth) return;
  // Without vengeance there is no preparation to hide, so stealth follows the ordinary rule of a
  // low hull under fire.
  if (!m_vengeance) return UpdateStealth(m_stealth);
  if (m_vengeance->ActivationPrepTicksRemaining > 0 && m_stealth->CanBeActivated())
    m_stealth->StartModuleActivation(nullptr);
}

void LogicBlueStarModuleAI_TeleportBarrier::OnModulesAdded() {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  m_teleport = m_fleet.GetModule(tables.GetTeleport());
  m_stealth = m_fleet.GetModule(tables.GetStealth());
  m_destiny = m_fleet.GetModule(tables.GetDestiny());
}

void LogicBlueStarModuleAI_TeleportBarrier::OnUpdate() {
  // The teleport and destiny rules dereference the sector, so a ship that is in none has to stop
  // here.
  if (!m_fleet.m_sector) return;
  UpdateTeleport(m_teleport);
  UpdateStealth(m_stealth);
  UpdateDestiny(m_destiny);
}

void LogicBlueStarModuleAI_EMP::OnModulesAdded() {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  m_fortify = m_fleet.GetModule(tables.GetFortify());
  m_destiny = m_fleet.GetModule(tables.GetDestiny());
  m_emp = m_fleet.GetModule(tables.GetEMP());
}

void LogicBlueStarModuleAI_EMP::OnUpdate() {
  if (!m_fleet.m_sector) return;
  UpdateFortify(m_fortify);
  UpdateDestiny(m_destiny);
  UpdateEMP(m_emp);
}
