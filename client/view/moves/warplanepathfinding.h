#pragma once

#include "logic/core/logicmath.h"
#include "logic/ships/lanes/warplanepathfinding.h"

/// Finds out whether a ship gets somewhere on a shorter way by active warp lanes, which take it any distance in a fixed
/// time and for free. One search each.
class WarpLanePathfinding {
 public:
  using Path = LogicWarpLanePathfinding::Path;

  /// The hubs and the end. Empty when a ship had better fly straight on, or may not use lanes.
  Path FindAcceleratedPath(const LogicStaticObject* start, const LogicStaticObject& end);

  /// Seconds to the next stop. `from` is the object that the ship leaves, if any.
  static int CalculateTravelTime(const LogicCapitalShip& f, const LogicStaticObject* from, LogicVector2 startPos,
                                 const LogicStaticObject& to, int finalDestinationId);
  /// From where the ship is now.
  static int CalculateTotalTravelTime(const LogicCapitalShip& f, const Path& path);

 private:
  struct WarpLaneSegment {
    LogicStaticObject *closestEnd, *furthestEnd;  // seen from the start
    int closestDistanceFromStart;
  };
  struct WarpLanePathNode {
    const WarpLaneSegment* Segment;
    bool Reverse;
    LogicStaticObject& Entry() const { return Reverse ? *Segment->furthestEnd : *Segment->closestEnd; }
    LogicStaticObject& Exit() const { return Reverse ? *Segment->closestEnd : *Segment->furthestEnd; }
  };

  void FindSegments(const LogicSolarSystem& ss, LogicVector2 startPos);
  void Try(WarpLanePathNode node, int64_t distanceToEntry);  // all ways that go on by this lane
  bool IsOutOfTime() const;

  std::vector<WarpLaneSegment> m_segments;
  LogicVector2 m_endPos;
  std::vector<WarpLanePathNode> m_candidate, m_best;
  int64_t m_minDistance = 0;  // of all ways so far
  double m_timeStart = 0;
};
