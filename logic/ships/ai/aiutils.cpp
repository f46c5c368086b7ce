/*
 * Gives ship handlers ways to visit ships, asteroid fields and static objects, and two tests of
 * danger. The walks share one loop that ends at the first callback to answer true, and the nearby
 * versions extend it to the neighbouring sectors. One test uses such a walk to look for ships that
 * target the given one; the other compares the ship's distance from the centre with a kill radius
 * that changes over time.
 */
#include "logic/ships/ai/aiutils.h"

#include "logic/core/time.h"
#include "logic/missions/bluestar.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/solarsystem.h"

static bool Process(const auto& objects, const auto& cb) {
  for (auto& object : objects)
    if (cb(object)) return true;
  return false;
}

bool LogicAIUtils::ProcessInSector(const LogicSector& sector, const ShipCallback& cb) {
  return Process(sector.SortedShips, cb);
}

bool LogicAIUtils::ProcessInSector(const LogicSector& sector, const AsteroidCallback& cb) {
  return Process(sector.SortedAsteroidFields, cb);
}

static void ProcessAllNearby(const LogicSolarSystem& ss, const LogicSector& sector, const auto& cb) {
  LogicAIUtils::ProcessInSector(sector, cb);
  for (const LogicSector* neighbour : ss.HexGrid.GetNeighbours(sector))
    if (LogicAIUtils::ProcessInSector(*neighbour, cb)) return;
}

void LogicAIUtils::ProcessAllNearbyShips(const LogicSolarSystem& ss, const LogicSector& sector,
                                         const ShipCallback& cb) {
  ProcessAllNearby(ss, sector, cb);
}

void LogicAIUtils::ProcessAllNearbyAsteroids(const LogicSolarSystem& ss, const LogicSector& sector,
                                             const AsteroidCallback& cb) {
  ProcessAllNearby(ss, sector, cb);
}

bool LogicAIUtils::ProcessAllStaticObjects(const LogicSolarSystem& ss, const StaticObjectCallback& cb) {
  return Process(ss.SortedStaticObjects, cb);
}

bool LogicAIUtils::IsAnyShipFiringOn(const LogicCapitalShip& myShip) {
  bool isTargeted = false;
  if (myShip.m_sector)
    ProcessAllNearbyShips(*myShip.m_solarSystem, *myShip.m_sector, [&](LogicCapitalShip& other) {
      // The |= keeps a hit from the ship's own sector, because the walk still goes on to the
      // neighbours after it. With a plain assignment, a harmless ship next door would reset the
      // result.
      return isTargeted |= &other != &myShip && other.IsTargetingShip(myShip.ObjectID);
    });
  return isTargeted;
}

/// Whether the circle will have passed the ship, or where it is heading, before it could fly to safety.
bool LogicAIUtils::WillCertainlyDieFromBSContraction(LogicCapitalShip& ship) {
  const LogicBlueStarMissionStats* match = ship.m_solarSystem->BlueStarStats.get();
  if (!match) return false;
  LogicVector2 position = ship.GetBasePosition();
  int radius = match->CurrentKillRadius, seconds = 0;
  const LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
  if (!travel.m_waypoints.empty()) {
    // A ship with a waypoint is judged from where that leg ends and by the radius expected at that
    // time.
    position = travel.m_waypoints[0].FinalPosition();
    // The added second covers the part that the division drops: at 10 ticks a second, 25 ticks
    // count as 3 seconds.
    seconds = travel.GetRemainingTicksToReachNextWaypoint() / LogicTime::TicksPerSecond + 1;
    radius = match->GetEstimatedKillRadiusInTheFuture(seconds);
    if (position.getLength() >= radius) return true;
  }
  const int distance = position.getLength() - radius;
  const int radiusOnArrival =
      match->GetEstimatedKillRadiusInTheFuture(seconds + ship.GetTimeToTravelDistance(distance, -1));
  // Take a ship without waypoints at 1200 from the centre and a radius of 1000. It has 200 to fly
  // and would end at 1000, so it is lost if the radius has shrunk to 950 by then.
  LogicVector2 wayIn = -position;
  wayIn.Normalize(distance);
  return radiusOnArrival < (position + wayIn).getLength();
}
