/*
 * Searches the warp lanes of a system and prices the paths of ships. The search keeps its hubs in
 * m_nodes, which is both the queue and the tree of parents: AddSector appends the active hubs of a
 * sector, and GetSectorBeyond follows one of them to the other end. Neither m_nodes nor
 * visitedSectors is cleared, so a second search needs a new object.
 */
#include "logic/ships/lanes/warplanepathfinding.h"

#include "logic/commands/world/ships.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

int LogicWarpLanePathfinding::CalculateFuelUseForPath(const LogicCapitalShip& ship, const Path& path,
                                                      int initialCostOverride) {
  using Command = LogicSetStaticObjectWaypointCommand;
  int total = 0;
  // The first leg starts where the ship's present route ends. An empty path is possible only with
  // an override, since path[0] is read without one.
  if (initialCostOverride != -1) total = initialCostOverride;
  else Command::GetFuelCost_FromEndOfRouteToNewWaypoint(ship, *path[0], 0, total);
  for (size_t i = 1; i < path.size(); ++i) {
    int leg = 0;
    Command::GetFuelCostFromCustomOrigin(ship, path[i - 1]->GetDockPosition(0), path[i - 1], *path[i], 0, leg, false);
    total += leg;
  }
  return total;
}

bool LogicWarpLanePathfinding::PassesThroughEmptySector(const LogicSolarSystem& system, const Path& path) {
  for (size_t i = 1; i < path.size(); ++i)
    if (LogicSetStaticObjectWaypointCommand::PassesThroughEmptySector(system, path[i - 1]->GetDockPosition(0),
                                                                      path[i]->GetDockPosition(0)))
      return true;
  return false;
}

void LogicWarpLanePathfinding::AddSector(const LogicSector& sector, const BFSNode* parent,
                                         LogicStaticObject* hubWeEnteredTheSectorThrough) {
  // The first arrival wins, which in a breadth-first search is the shortest. The key stays unique
  // while q spans fewer than 256 values: q 3 and r 2 give 515.
  if (!visitedSectors.insert(sector.q + sector.r * 256).second) return;
  const BFSNode* entry = nullptr;
  // The arrival hub becomes a node of its own so that it shows up in the path; the hubs found
  // below hang from it.
  if (hubWeEnteredTheSectorThrough) entry = &m_nodes.emplace_back(parent, hubWeEnteredTheSectorThrough);
  for (LogicSpaceBuilding& building : sector.SortedBuildings) {
    const auto* lane = building.IsWarpLane() ? building.GetLogicComponent<LogicWarpLaneComponent>() : nullptr;
    if (lane && lane->m_activationTicksRemaining > 0 && &building != hubWeEnteredTheSectorThrough)
      m_nodes.emplace_back(entry, &building);
  }
}

const LogicSector* LogicWarpLanePathfinding::GetSectorBeyond(const LogicSolarSystem& system, const BFSNode& node,
                                                             LogicStaticObject*& arrivalHub) {
  const auto* lane = node.hub->GetLogicComponent<LogicWarpLaneComponent>();
  arrivalHub = lane ? system.GetStaticObjectByObjectId(lane->m_linkedObjectId) : nullptr;
  return arrivalHub ? system.HexGrid.GetSectorAtPosition(arrivalHub->m_position) : nullptr;
}

std::vector<LogicStaticObject*> LogicWarpLanePathfinding::FindDirectWarpLanePath(const LogicSolarSystem& system,
                                                                                 const LogicSector& start,
                                                                                 const LogicSector& end) {
  if (&start == &end) return {};
  AddSector(start, nullptr, nullptr);
  // An index, because AddSector appends while the loop runs. References into a deque survive
  // emplace_back, so the parent pointers stay good; in a vector they would not.
  for (size_t next = 0; next < m_nodes.size(); ++next) {
    LogicStaticObject* arrivalHub;
    const LogicSector* sector = GetSectorBeyond(system, m_nodes[next], arrivalHub);
    if (!sector) continue;
    if (sector != &end) {
      AddSector(*sector, &m_nodes[next], arrivalHub);
      continue;
    }
    // Walks the parents back: from a1 to b1, then from b2 to c1, gives c1, b2, b1, a1.
    std::vector<LogicStaticObject*> path = {arrivalHub};
    for (const BFSNode* node = &m_nodes[next]; node; node = node->parent) path.push_back(node->hub);
    return path;
  }
  return {};
}

std::vector<const LogicSector*> LogicWarpLanePathfinding::FindAllAccessibleSectorsFrom(const LogicSolarSystem& system,
                                                                                       const LogicSector& start) {
  std::vector<const LogicSector*> sectors = {&start};
  AddSector(start, nullptr, nullptr);
  for (size_t next = 0; next < m_nodes.size(); ++next) {
    LogicStaticObject* arrivalHub;
    const LogicSector* sector = GetSectorBeyond(system, m_nodes[next], arrivalHub);
    if (!sector || std::ranges::find(sectors, sector) != sectors.end()) continue;
    // No parent and no entry hub, since nobody asks for the path here. A lane back is stopped by
    // the check against the list.
    AddSector(*sector, nullptr, nullptr);
    sectors.push_back(sector);
  }
  return sectors;
}
