/*
 * Decides what a ship that hauls shipments does next: load, deliver, fly to another outpost or
 * report that it is blocked. Each decision builds a Routes object for the ship's sector, which
 * caches the lane paths to other sectors and is dropped afterwards. UpdateTransport loads what is
 * nearest and delivers before it looks elsewhere, while UpdateDrone scores groups of shipments
 * with one destination and loads one group at a time. When there is somewhere to go, both hand
 * waypoints to the ship's travel component.
 */
#include "logic/players/trade/transportautomation.h"

#include <map>
#include <ranges>
#include <set>

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/raisedmap.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/lanes/warplanepathfinding.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

using State = LogicTransportAutomation::AutomationState;

namespace {

/// The ways of one decision. Each sector is looked up once.
class Routes {
 public:
  Routes(const LogicSolarSystem& system, const LogicSector& start)
      : m_system(system),
        m_start(start),
        m_accessible(LogicWarpLanePathfinding().FindAllAccessibleSectorsFrom(system, start)) {}

  /// By lanes, and not where the Korvath are.
  bool IsSectorAllowed(const LogicSector& tested) {
    if (m_refused.contains(&tested)) return false;
    if (m_paths.contains(&tested)) return true;
    std::vector<LogicStaticObject*> path;
    // The start needs no path and is allowed even with Korvath in it; its stored path is empty.
    // For another sector an empty path means there is no way, and it is remembered as refused.
    if (&tested != &m_start) {
      if (tested.HasKorvath()) return false;
      path = LogicWarpLanePathfinding().FindDirectWarpLanePath(m_system, m_start, tested);
      if (path.empty()) return m_refused.insert(&tested), false;
    }
    m_paths.emplace(&tested, std::move(path));
    return true;
  }

  State PathfindToDestination(LogicCapitalShip& drone, const LogicStaticObject& destination) {
    LogicWaypointTravelComponent& travel = *drone.GetWaypointTravelComponent();
    // A path is known only for a sector that IsSectorAllowed has accepted before; otherwise the
    // destination is the only waypoint added. The stored path is walked backwards, so its last hub
    // becomes the first waypoint.
    const auto path = m_paths.find(m_system.HexGrid.GetSectorAtPosition(destination.m_position));
    if (path != m_paths.end())
      for (const LogicStaticObject* hub : path->second | std::views::reverse) travel.AddWaypoint(hub);
    if (travel.AddWaypoint(&destination)) {
      travel.StartTravel();
      return State::AutomationActive;
    }
    // Hubs may have been added already, so a refused destination must not leave a partial route
    // behind.
    travel.Reset();
    return State::AutomationBlocked;
  }

  /// Where a shipment goes, with its sector; none for other cargo and for what has gone.
  LogicStaticObject* GetDestination(const LogicTransportItem& item, const LogicSector*& sector) const {
    // Leaves sector unset, so callers have to test the returned destination before they use
    // sector.
    if (item.IsArtifactOrRelic()) return nullptr;
    LogicStaticObject* destination = m_system.GetStaticObjectByObjectId(item.ShipmentDestinationObjectId);
    sector = destination ? m_system.HexGrid.GetSectorAtPosition(destination->m_position) : nullptr;
    return sector ? destination : nullptr;
  }

  /// Where a shipment goes that can be brought there; none for all others.
  LogicStaticObject* GetAccessibleDestination(const LogicTransportItem& item) const {
    // Starts as null because GetDestination does not write it for artifacts, and the search below
    // reads it in any case.
    const LogicSector* sector = nullptr;
    LogicStaticObject* destination = GetDestination(item, sector);
    return std::ranges::find(m_accessible, sector) != m_accessible.end() ? destination : nullptr;
  }

  // Takes no account of a ship's free slots or of IsSectorAllowed for the destination.
  bool HasWork(const LogicStaticObject& outpost) const {
    return std::ranges::any_of(outpost.m_lstTradeJobs,
                               [this](const auto& item) { return GetAccessibleDestination(*item); });
  }

  /// All that hold cargo in the sectors that the drone may reach. Ends with the first for which the visit gives true.
  bool VisitOutposts(const auto& visit) {
    const auto visitAll = [&](const auto& objects) {
      for (LogicStaticObject& object : objects)
        if (!object.m_lstTradeJobs.empty() && visit(object)) return true;
      return false;
    };
    for (const LogicSector* sector : m_accessible)
      if (IsSectorAllowed(*sector) && (visitAll(sector->SortedPlanetsAndMoons) || visitAll(sector->SortedBuildings)))
        return true;
    return false;
  }

 private:
  const LogicSolarSystem& m_system;
  const LogicSector& m_start;
  const std::vector<const LogicSector*> m_accessible;
  std::set<const LogicSector*> m_refused;
  std::map<const LogicSector*, std::vector<LogicStaticObject*>> m_paths;
};

/// The shipments of one outpost for one destination.
struct OutpostShipmentInfoForDestination {
  LogicStaticObject* Outpost = nullptr;
  LogicStaticObject* Destination = nullptr;
  int NumShipments = 1;  // and one more
};

}  // namespace

static bool IsUnderWay(const LogicCapitalShip& drone) {
  const LogicWaypointTravelComponent& travel = *drone.GetWaypointTravelComponent();
  return travel.IsPreparingToDepart() || travel.IsTravelling();
}

static int GetFreeSlots(const LogicCapitalShip& drone, int& used) {
  int total;
  drone.GetTradeJobCapacity(used, total);
  return total - used;
}

static void DropCargo(LogicCapitalShip& drone, LogicStaticObject& outpost) {
  // Moving leaves empty pointers in the ship's list, so it is cleared after the loop.
  for (auto& item : drone.m_lstCarriedJobs) outpost.m_lstTradeJobs.push_back(std::move(item));
  drone.m_lstCarriedJobs.clear();
}

/// Loads the shipments with the nearest destinations.
static void LoadNearest(LogicCapitalShip& drone, LogicStaticObject& docked, Routes& routes, int& used, int& free) {
  // Collected first, since loading erases from the list being searched. The squared distance gives
  // the same order as the distance.
  RaisedMap<const LogicTransportItem*> candidates;
  const LogicSector* sector;
  for (const auto& item : docked.m_lstTradeJobs)
    if (const LogicStaticObject* destination = routes.GetDestination(*item, sector);
        destination && item->GetSlotsUsed() <= free && routes.IsSectorAllowed(*sector))
      candidates.Add(LogicVector2::distanceSquared(drone.m_position, destination->m_position), item.get());
  for (const auto& [distance, candidate] : candidates) {
    if (free < 1) break;
    const auto place = std::ranges::find(docked.m_lstTradeJobs, candidate, [](const auto& item) { return item.get(); });
    used += candidate->GetSlotsUsed();
    free -= candidate->GetSlotsUsed();
    // Ownership is taken out before the erase, which would otherwise destroy the shipment.
    auto item = std::move(*place);
    docked.m_lstTradeJobs.erase(place);
    drone.AddTradeJob(std::move(item));
  }
  if (!candidates.empty()) LogicCallbacks::Instance->OnTradeJobsChanged(docked.ObjectID);
}

/// Where most of the cargo goes, and of equals the one that was loaded last.
static LogicStaticObject* GetMainDestination(const LogicCapitalShip& drone, Routes& routes) {
  std::vector<std::pair<LogicStaticObject*, int>> counts;
  const LogicSector* sector;
  for (const auto& item : drone.m_lstCarriedJobs) {
    LogicStaticObject* destination = routes.GetDestination(*item, sector);
    // Shipments whose target is gone or cannot be reached do not count, so the result can be null
    // although the ship carries cargo.
    if (!destination || !routes.IsSectorAllowed(*sector)) continue;
    const auto count = std::ranges::find(counts, destination, &std::pair<LogicStaticObject*, int>::first);
    if (count != counts.end()) ++count->second;
    else counts.emplace_back(destination, 1);
  }
  std::pair<LogicStaticObject*, int> best{};
  for (const auto& count : counts)
    if (count.second >= best.second) best = count;
  return best.first;
}

bool LogicTransportAutomation::HasWorkFrom(const LogicSolarSystem& system, const LogicSector& start) {
  Routes routes(system, start);
  return routes.VisitOutposts([&](const LogicStaticObject& outpost) { return routes.HasWork(outpost); });
}

State LogicTransportAutomation::UpdateTransport(LogicCapitalShip& drone) {
  // Not docked anywhere counts as active, while a dock id without its object is blocked below.
  if (drone.DockedObjectID() == -1) return State::AutomationActive;
  LogicStaticObject* docked = drone.GetDockedObject();
  if (!docked || drone.GetModuleInPrep(true)) return State::AutomationBlocked;
  if (IsUnderWay(drone)) return State::AutomationActive;
  const LogicSector* start = drone.m_solarSystem->HexGrid.GetSectorAtPosition(drone.m_position);
  if (!start) return State::AutomationBlocked;

  Routes routes(*drone.m_solarSystem, *start);
  // Only ships marked as drones expire. An expired one loads nothing more but still delivers what
  // it carries.
  const bool isExpired = drone.GetCapitalShipData()->IsDrone && drone.m_droneLifetimeTicks < 1;
  int used, free = GetFreeSlots(drone, used);
  if (!isExpired && free > 0) LoadNearest(drone, *docked, routes, used, free);
  // Cargo on board goes first, even with slots left. What follows is for an empty ship or one
  // whose cargo has no reachable destination.
  if (used > 0)
    if (const LogicStaticObject* destination = GetMainDestination(drone, routes))
      return routes.PathfindToDestination(drone, *destination);
  if (free <= 0) return State::AutomationBlocked;
  if (isExpired) {
    DropCargo(drone, *docked);
    return State::AutomationBlocked;
  }

  const LogicStaticObject* found = nullptr;
  // Takes the first outpost in visiting order, not the nearest. The docked one is left out, since
  // LoadNearest has already tried it.
  routes.VisitOutposts([&](LogicStaticObject& outpost) {
    if (&outpost != docked && routes.HasWork(outpost)) found = &outpost;
    return found != nullptr;
  });
  return found ? routes.PathfindToDestination(drone, *found) : State::AutomationBlocked;
}

/// The least flight for each shipment, those where it stands before others.
static OutpostShipmentInfoForDestination ChoosePickup(const LogicCapitalShip& drone, Routes& routes) {
  OutpostShipmentInfoForDestination best;
  int bestScore = INT_MAX;
  routes.VisitOutposts([&](LogicStaticObject& outpost) {
    std::vector<OutpostShipmentInfoForDestination> groups;
    for (const auto& item : outpost.m_lstTradeJobs) {
      LogicStaticObject* destination = routes.GetAccessibleDestination(*item);
      if (!destination) continue;
      auto group = std::ranges::find(groups, destination, &OutpostShipmentInfoForDestination::Destination);
      // A new group starts at 1 and is counted up at once, so a single shipment gives 2.
      if (group == groups.end()) group = groups.insert(group, {&outpost, destination});
      ++group->NumShipments;
    }
    const LogicVector2 dock = outpost.GetDockPosition(0);
    const int wayToOutpost = LogicVector2::distance(drone.GetBasePosition(), dock);
    for (const OutpostShipmentInfoForDestination& group : groups) {
      // A way of 600 and a flight of 400 with 3 shipments score 1000 / 4 = 250; the lowest score
      // wins. At the docked outpost a factor of 5 makes this 50, and the Max keeps a factor of 0
      // from dividing by zero.
      int score =
          (wayToOutpost + LogicVector2::distance(group.Destination->GetDockPosition(0), dock)) / group.NumShipments;
      if (outpost.ObjectID == drone.DockedObjectID())
        score /= LogicMath::Max(Globals().NewAutoShipmentSameOutpostWeightFactor, 1);
      // On a tie the group found first stays.
      if (score >= bestScore) continue;
      best = group;
      bestScore = score;
    }
    return false;
  });
  return best;
}

static void LoadGroup(LogicCapitalShip& drone, const OutpostShipmentInfoForDestination& group) {
  int used, free = GetFreeSlots(drone, used);
  auto& waiting = group.Outpost->m_lstTradeJobs;
  for (auto& item : waiting) {
    // A shipment too big for the remaining slots is passed over, and a smaller one after it can
    // still be loaded.
    if (item->ShipmentDestinationObjectId != group.Destination->ObjectID || item->ShipmentSlots > free) continue;
    free -= item->ShipmentSlots;
    drone.AddTradeJob(std::move(item));
  }
  // Loaded shipments left null pointers behind; erasing them inside the loop would break the
  // iteration.
  std::erase(waiting, nullptr);
}

State LogicTransportAutomation::UpdateDrone(LogicCapitalShip& drone) {
  if (IsUnderWay(drone)) return State::AutomationActive;
  const LogicSolarSystem& system = *drone.m_solarSystem;
  const LogicSector* start = system.HexGrid.GetSectorAtPosition(drone.GetBasePosition());
  if (!start) return State::AutomationBlocked;
  Routes routes(*drone.m_solarSystem, *start);
  LogicStaticObject* docked = drone.GetDockedObject();

  if (drone.m_lstCarriedJobs.empty()) {
    const OutpostShipmentInfoForDestination group = ChoosePickup(drone, routes);
    if (!group.Outpost) return State::AutomationBlocked;
    // docked may be null, and then the drone flies to the outpost first.
    if (group.Outpost != docked) return routes.PathfindToDestination(drone, *group.Outpost);
    LoadGroup(drone, group);
    return routes.PathfindToDestination(drone, *group.Destination);
  }
  // LoadGroup loads for one destination only, so the first shipment speaks for the whole cargo.
  const int destinationId = drone.m_lstCarriedJobs[0]->ShipmentDestinationObjectId;
  if (const LogicStaticObject* destination = system.GetStaticObjectByObjectId(destinationId))
    return routes.PathfindToDestination(drone, *destination);
  // Reached when the destination no longer exists. The cargo is put down only once the lifetime is
  // over; until then the drone stays blocked with it.
  if (drone.m_droneLifetimeTicks < 1 && docked) DropCargo(drone, *docked);
  return State::AutomationBlocked;
}
