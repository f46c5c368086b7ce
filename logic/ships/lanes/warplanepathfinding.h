#pragma once

#include <cstddef>
#include <deque>
#include <set>
#include <vector>

#include "logic/fwd.h"

/// Finds the way from sector to sector by active warp lanes, breadth first. One search each.
class LogicWarpLanePathfinding {
 public:
  /// The hubs of the shortest chain of lanes, from the arrival back to the start. None when there is no chain.
  std::vector<LogicStaticObject*> FindDirectWarpLanePath(LogicSolarSystem& system, LogicSector& start,
                                                         LogicSector& end);
  /// The start and all sectors that lanes lead to, in the order found.
  std::vector<LogicSector*> FindAllAccessibleSectorsFrom(LogicSolarSystem& system, LogicSector& start);

 private:
  struct BFSNode {
    const BFSNode* parent;
    LogicWarpLaneComponent* hub;
  };
  void AddSector(LogicSector& sector, const BFSNode* parent, LogicStaticObject* hubWeEnteredTheSectorThrough);

  std::deque<BFSNode> m_nodes;  // keeps all, as their children point to them
  size_t m_next = 0;            // the first that is still to be searched
  std::set<int> visitedSectors;
};
