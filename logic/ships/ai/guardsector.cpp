/*
 * Picks the object at which an AI ship bound to one sector should dock, and sends it there. A ship
 * outside its bound sector is sent back before anything else. Inside it, a taunting player ship
 * decides the target, and without one the nearest place to fight does; then a dock point is chosen
 * and a waypoint starts the trip. The steps are static and get the ship as an argument, since the
 * phoenix and interceptor handlers use them too.
 */
#include "logic/ships/ai/guardsector.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"

/// Where a ship is heading, or none.
static LogicStaticObject* GetDestination(const LogicCapitalShip& ship) {
  const auto& waypoints = ship.GetWaypointTravelComponent()->m_waypoints;
  return waypoints.empty() ? nullptr
                           : ship.m_solarSystem->GetStaticObjectByObjectId(waypoints[0].FinalWaypointObjectId());
}

// Stealthed ships don't count, so a guard stays where it is while they are the only visitors. Blue
// star bots count although they have no owner.
bool LogicAIHandlerGuardSector::IsEnemyShipInSector(const LogicSector& sector) {
  return std::ranges::any_of(sector.SortedShips.All(),
                             [](auto* ship) { return ship->IsPlayerShip() && !ship->IsStealthed(); });
}

// Takes the first taunting ship in list order that yields a place, not the nearest one. A docked
// ship gives its object at once, a travelling one its destination if that passes the test below.
LogicStaticObject* LogicAIHandlerGuardSector::GetTauntDestination(const LogicSector& sector) {
  for (const LogicCapitalShip& ship : sector.SortedShips) {
    if (!ship.IsPlayerShip() || !ship.IsTauntTarget() || ship.PendingJump) continue;
    if (ship.DockedObjectID() != -1) return ship.GetDockedObject();
    LogicStaticObject* destination = GetDestination(ship);
    if (!destination) continue;
    bool isInside = true;
    // An object near the border can have dock points in the next sector. One such point is enough
    // to refuse the destination and go on to the next ship.
    for (int i = 0; i < Globals().MaxDockAngleIndex; ++i)
      isInside &= ship.m_solarSystem->HexGrid.GetSectorAtPosition(destination->GetDockPosition(uint8_t(i))) == &sector;
    if (isInside) return destination;
  }
  return nullptr;
}

// Counts friendly ships by the object they hold or head for. Two docked at object 7 and a third on
// its way there give {7: 3}; a ship that is neither docked nor has a waypoint is left out.
std::map<int, int> LogicAIHandlerGuardSector::GetOtherGuardianStations(const LogicCapitalShip& fleet,
                                                                       const LogicSector& myCell) {
  std::map<int, int> stations;
  for (const LogicCapitalShip& ship : myCell.SortedShips) {
    if (&ship == &fleet || LogicCombatManager::CheckCombatHostility(*fleet.m_solarSystem, ship, fleet)) continue;
    const auto& waypoints = ship.GetWaypointTravelComponent()->m_waypoints;
    int station = ship.DockedObjectID();
    // Being docked comes before the waypoint, so a ship is counted once.
    if (station == -1 && !waypoints.empty()) station = waypoints[0].FinalWaypointObjectId();
    if (station != -1) ++stations[station];
  }
  return stations;
}

/// A used dock point counts as a bit mask, and so index 0 is never used. Peers count on it.
uint8_t LogicAIHandlerGuardSector::GetDockPoint(const LogicStaticObject& destination, bool aggressive) {
  const LogicSector* sector = destination.m_solarSystem->HexGrid.GetSectorAtPosition(destination.m_position);
  if (!sector) return 0;
  uint32_t usedDockPoints = 0;
  const LogicCapitalShip* closestPlayerShip = nullptr;
  int closestDistance = INT_MAX;
  for (const LogicCapitalShip& ship : sector->SortedShips) {
    // Player ships are measured from the destination, not from the guard, and their dock points
    // are not counted as used.
    if (ship.IsPlayerShip()) {
      const int distance = LogicVector2::distanceSquared(ship.m_position, destination.m_position);
      if (distance >= closestDistance) continue;
      closestPlayerShip = &ship;
      closestDistance = distance;
      continue;
    }
    const LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
    if (travel.IsTravelling() && !travel.m_waypoints.empty()) {
      if (travel.m_waypoints[0].FinalWaypointObjectId() == destination.ObjectID)
        usedDockPoints |= travel.m_waypoints[0].DockAngle;
    } else if (ship.DockedObjectID() == destination.ObjectID) {
      usedDockPoints |= ship.DockAngleIdx();
    }
  }
  // Without a player ship there is no direction to take cover from, and the answer is point 0.
  if (!closestPlayerShip) return 0;
  return destination.GetCoverDockPoint(closestPlayerShip->m_position, aggressive, usedDockPoints);
}

/// The object of the sector from which an enemy can be fought. Guards share out what unarmed ships head for.
static LogicStaticObject* GetPlaceToFight(const LogicCapitalShip& enemy, const LogicSector& myCell,
                                          const std::map<int, int>& stations) {
  const LogicSolarSystem& system = *enemy.m_solarSystem;
  // Finds the object nearest to another object, not to the enemy. The search spans the system, so
  // the filter has to hold it to the sector; the result is null if nothing fits.
  const auto findInCell = [&](const LogicStaticObject& near, const auto& isFree) {
    return system.GetClosestStaticObject<LogicStaticObject>(
        near.m_position, LogicSolarSystem::AnyOwner, -1, false, nullptr,
        [&](LogicStaticObject& o) { return isFree(o) && system.HexGrid.GetSectorAtPosition(o.m_position) == &myCell; });
  };
  LogicStaticObject* place = nullptr;
  // A docked enemy is met where it is, unless it is about to leave: then its destination counts.
  // An enemy with neither is met at the object nearest to it.
  if (!enemy.GetWaypointTravelComponent()->IsPreparingToDepart()) place = enemy.GetDockedObject();
  if (!place) place = GetDestination(enemy);
  if (!place) place = system.GetClosestStaticObject(enemy.m_position);
  // Keeps the guard at home: an enemy bound for the next sector is awaited at the object of this
  // sector nearest to its destination.
  if (place && system.HexGrid.GetSectorAtPosition(place->m_position) != &myCell)
    place = findInCell(*place, [place](LogicStaticObject& o) { return &o != place; });
  // An armed enemy may draw several guards to one object. For an unarmed one heading for object 7,
  // which another guard holds, the nearest object without a guard is taken; if there is none, the
  // place is null and the caller passes over this enemy.
  if (place && !enemy.GetWeaponModule() && stations.contains(place->ObjectID))
    place = findInCell(*place, [&](LogicStaticObject& o) { return !stations.contains(o.ObjectID); });
  return place;
}

static LogicStaticObject* GetClosestPlaceToFight(const LogicCapitalShip& fleet, const LogicSector& myCell) {
  const std::map<int, int> stations = LogicAIHandlerGuardSector::GetOtherGuardianStations(fleet, myCell);
  LogicStaticObject* best = nullptr;
  int bestDistance = INT_MAX;
  for (const LogicCapitalShip& enemy : myCell.SortedShips) {
    if (&enemy == &fleet || enemy.IsStealthed() || enemy.PendingJump ||
        !LogicCombatManager::CheckCombatHostility(*fleet.m_solarSystem, enemy, fleet))
      continue;
    LogicStaticObject* place = GetPlaceToFight(enemy, myCell, stations);
    if (!place) continue;
    // Measured to the place and not to the enemy, since the place is where the guard has to fly.
    // On a tie the earlier enemy in the list wins.
    const int distance = LogicVector2::distanceSquared(fleet.m_position, place->m_position);
    if (best && distance >= bestDistance) continue;
    best = place;
    bestDistance = distance;
  }
  return best;
}

void LogicAIHandlerGuardSector::GuardSectorAI_Update(LogicCapitalShip& fleet, LogicAIHandler& h) {
  LogicWaypointTravelComponent& travel = *fleet.GetWaypointTravelComponent();
  // Comes before the sector test, so a departure that has begun is not replaced, not even by the
  // way home.
  if (travel.IsPreparingToDepart() || travel.IsControllingPosition()) return;
  const LogicSector* myCell = fleet.m_sector;
  if (!myCell || LogicVector2{myCell->q, myCell->r} != h.GetBoundSectorCoords()) return h.ReturnToBoundSector();
  if (!IsEnemyShipInSector(*myCell)) return;
  LogicStaticObject* target = GetTauntDestination(*myCell);
  if (!target) target = GetClosestPlaceToFight(fleet, *myCell);
  if (!target || target->ObjectID == fleet.DockedObjectID()) return;
  const uint8_t dock = GetDockPoint(*target, fleet.GetCapitalShipData()->AggressiveAI);
  // The object lies in the sector but the chosen dock point may not. Docking there would take the
  // guard out of its sector, and the next update would send it back.
  if (fleet.m_solarSystem->HexGrid.GetSectorAtPosition(target->GetDockPosition(dock)) != myCell) return;
  travel.AddWaypoint(target, dock);
  travel.StartTravel();
}

void LogicAIHandlerGuardSector::Update() { GuardSectorAI_Update(m_fleet, *this); }

// Runs at most one update, however many intervals the seconds cover. A counter of 1 or more still
// waits.
void LogicAIHandlerGuardSector::FastForwardTime(int seconds) {
  m_ticksRemainingForNextUpdate -= seconds * LogicTime::TicksPerSecond;
  if (m_ticksRemainingForNextUpdate >= 1) return;
  StartNextInterval();
  Update();
}

// The meaning of LongParam depends on the handler: here it is the bound sector, in the interceptor
// the player it hunts.
void LogicAIHandlerGuardSector::Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) {
  LogicTimedAIHandler::Fields(f, data);
  f(OwnerSector, data.LongParam);
}
