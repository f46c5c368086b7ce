#pragma once

#include <deque>
#include <set>
#include <vector>

#include "logic/fwd.h"

/// Finds the way from sector to sector by active warp lanes, breadth first. One search each.
class LogicWarpLanePathfinding {
 public:
  using Path = std::vector<const LogicStaticObject*>;  // the first stop in front, and the destination last

  /// The hydrogen for a whole path. Lanes are free.
  static int CalculateFuelUseForPath(const LogicCapitalShip& ship, const Path& path, int initialCostOverride = -1);
  /// Whether a leg leads through a sector that is not open to all.
  static bool PassesThroughEmptySector(const LogicSolarSystem& system, const Path& path);

  /// The hubs of the shortest chain of lanes, from the arrival back to the start. None when there is no chain.
  std::vector<LogicStaticObject*> FindDirectWarpLanePath(const LogicSolarSystem& system, const LogicSector& start,
                                                         const LogicSector& end);
  /// The start and all sectors that lanes lead to, in the order found.
  std::vector<const LogicSector*> FindAllAccessibleSectorsFrom(const LogicSolarSystem& system,
                                                               const LogicSector& start);

 private:
  struct BFSNode {
    const BFSNode* parent;
    LogicStaticObject* hub;
  };
  void AddSector(const LogicSector& sector, const BFSNode* parent, LogicStaticObject* hubWeEnteredTheSectorThrough);
  static const LogicSector* GetSectorBeyond(const LogicSolarSystem& system, const BFSNode& node,
                                            LogicStaticObject*& arrivalHub);

  std::deque<BFSNode> m_nodes;  // keeps all, as their children point to them
  std::set<int> visitedSectors;
};
