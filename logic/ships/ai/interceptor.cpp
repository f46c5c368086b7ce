/*
 * Turns a provocation into a pursuit. Damage taken, damage dealt, a teleport into the sector or an
 * enemy found there sets Triggered and InterceptingPlayer, once and together. Update then acts
 * when the ship is idle: it follows a taunt in its own sector first, and otherwise goes where the
 * closest valid enemy is heading or docked. Before the trigger it looks for enemies in its sector,
 * afterwards in the whole system.
 */
#include "logic/ships/ai/interceptor.h"

#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/guardsector.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"

// An arrival counts like a hit by the ship's owner, so a ship without an owner provokes nothing.
void LogicInterceptorAIHandler::OnOtherShipTeleportedOnSector(LogicCapitalShip& other) {
  OnOwnerDamaged(other.OwnerPlayerId);
}

void LogicInterceptorAIHandler::OnOwnerDamaged(int64_t damagerPlayer) {
  // The first player stays the culprit: if player 5 hits and then player 8, InterceptingPlayer
  // remains 5.
  if (Triggered || damagerPlayer == 0) return;
  Triggered = 1;
  InterceptingPlayer = damagerPlayer;
}

// Also triggers on a target without an owner. InterceptingPlayer is then 0, which GetClosestEnemy
// reads as nobody to prefer.
void LogicInterceptorAIHandler::OnDamageAppliedToTarget(LogicGameObject& target) {
  if (Triggered) return;
  Triggered = 1;
  InterceptingPlayer = target.OwnerPlayerId;
}

/// In a public red star, only the one who provoked it has to fear for his unarmed ships.
bool LogicInterceptorAIHandler::IsValidTarget(const LogicCapitalShip& target) const {
  // With player 5 as the culprit, a miner of player 8 is refused here, but a battleship of player
  // 8 is still a target.
  if (!Triggered || !Globals().SafeInterceptorInPublicRS || !m_fleet.m_solarSystem->IsPublicRedStar() ||
      target.IsCombatShip())
    return true;
  return target.OwnerPlayerId == InterceptingPlayer;
}

std::string LogicInterceptorAIHandler::GetDebugInfo() const {
  return Text("Triggered: ", Triggered, " InterceptingPlayer: ", InterceptingPlayer);
}

void LogicInterceptorAIHandler::Update() {
  LogicWaypointTravelComponent& travel = *m_fleet.GetWaypointTravelComponent();
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  // A fight or a trip is finished before a new choice is made.
  if (m_fleet.HasAnyTargetId() || m_fleet.IsMoving() || travel.IsPreparingToDepart() || travel.IsControllingPosition())
    return;
  // The base position leaves out the offset within the dock, so a docked ship belongs to the
  // sector of its dock point.
  const LogicSector* sector = system.HexGrid.GetSectorAtPosition(m_fleet.GetBasePosition());
  if (!sector) return MoveTo(system.GetClosestStaticObject(m_fleet.m_position));

  // Following a taunt does not set Triggered, so a waiting ship goes on waiting afterwards.
  LogicStaticObject* destination = LogicAIHandlerGuardSector::GetTauntDestination(*sector);
  if (!destination) {
    const auto& candidates = Triggered ? system.SortedShips : sector->SortedShips;
    const LogicCapitalShip* enemy = GetClosestEnemy(candidates.All(), system, m_fleet.m_position);
    if (!enemy) return;
    // Finding an enemy in the sector is provocation enough, and from the next search on the whole
    // system is open.
    if (!Triggered) {
      Triggered = 1;
      InterceptingPlayer = enemy->OwnerPlayerId;
    }
    destination = GetInterceptLocationForFleet(*enemy);
  }
  MoveTo(destination);
}

LogicCapitalShip* LogicInterceptorAIHandler::GetClosestEnemy(std::span<LogicCapitalShip* const> candidates,
                                                             const LogicSolarSystem& ss, LogicVector2 myPos) const {
  LogicCapitalShip *closest = nullptr, *closestOfTriggerer = nullptr;
  int closestDistance = INT_MAX, closestDistanceOfTriggerer = INT_MAX;
  for (LogicCapitalShip* ship : candidates) {
    if (ship->IsStealthed() || ship->PendingJump || !IsValidTarget(*ship) ||
        !LogicCombatManager::CheckCombatHostility(ss, m_fleet, *ship))
      continue;
    const int distance = LogicVector2::distanceSquared(myPos, ship->m_position);
    // Two minima are kept in one pass, as the choice between them comes last. The test for 0 keeps
    // ships without an owner from passing as the culprit's.
    if (InterceptingPlayer != 0 && ship->OwnerPlayerId == InterceptingPlayer && distance < closestDistanceOfTriggerer) {
      closestOfTriggerer = ship;
      closestDistanceOfTriggerer = distance;
    }
    if (distance < closestDistance) {
      closest = ship;
      closestDistance = distance;
    }
  }
  // With the culprit's ship at a squared distance of 900 and another enemy at 100, a red star with
  // the setting on yields the first, and any other case the second.
  return closestOfTriggerer && Globals().InterceptorPrioritizeTriggerer && ss.IsRedStar() ? closestOfTriggerer
                                                                                          : closest;
}

LogicStaticObject* LogicInterceptorAIHandler::GetInterceptLocationForFleet(const LogicCapitalShip& closestEnemy) const {
  const LogicWaypointTravelComponent& travel = *closestEnemy.GetWaypointTravelComponent();
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  // Aims at where the enemy will be, not at where it is now.
  if (travel.IsTravelling() && !travel.m_waypoints.empty())
    return system.GetStaticObjectByObjectId(travel.m_waypoints[0].FinalWaypointObjectId());
  if (LogicStaticObject* docked = closestEnemy.GetDockedObject()) return docked;
  return system.GetClosestStaticObject(closestEnemy.m_position);
}

void LogicInterceptorAIHandler::AddState(StateSink& s) const {
  LogicTimedAIHandler::AddState(s);
  s.Add(Triggered, "LIA_TRG_", m_fleet.ObjectID);
  s.Add(FoldId(InterceptingPlayer), "LIA_IPL_", m_fleet.ObjectID);
}

void LogicInterceptorAIHandler::Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) {
  LogicTimedAIHandler::Fields(f, data);
  f(Triggered, data.IntParam2);
  f(InterceptingPlayer, data.LongParam);
}
