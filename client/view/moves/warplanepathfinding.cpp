#include "client/view/moves/warplanepathfinding.h"

#include <chrono>

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"

static double GetSeconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Lanes

static bool IsNearKorvath(const LogicSolarSystem& system, const LogicSector& sector) {
  return sector.HasKorvath() ||
         (Globals().AutoWarpLaneCheckKorvAdjSectors &&
          std::ranges::any_of(system.HexGrid.GetNeighbours(sector), [](auto* next) { return next->HasKorvath(); }));
}

static bool RoutePassesNearKorvath(const LogicSolarSystem& ss, LogicVector2 origin, LogicVector2 destination) {
  return ss.HexGrid.HasSectorOnWay(origin, destination,
                                   [&](const LogicSector& sector) { return IsNearKorvath(ss, sector); });
}

/// Each lane once, from the hub that comes first.
void WarpLanePathfinding::FindSegments(const LogicSolarSystem& ss, LogicVector2 startPos) {
  const LogicGlobals& globals = Globals();
  const int leastTicks = globals.AutoWarpLaneMinActivationTimeMin * 60 * LogicTime::TicksPerSecond;
  for (const LogicSector& sector : ss.HexGrid.Sectors)
    for (LogicSpaceBuilding& hub : sector.SortedBuildings) {
      const auto* const lane = hub.IsWarpLane() ? hub.GetLogicComponent<LogicWarpLaneComponent>() : nullptr;
      if (!lane || lane->m_activationTicksRemaining < leastTicks) continue;
      LogicStaticObject* const linked = ss.GetStaticObjectByObjectId(lane->m_linkedObjectId);
      const bool isKnown = std::ranges::any_of(
          m_segments, [&](const auto& segment) { return segment.closestEnd == &hub || segment.furthestEnd == &hub; });
      const LogicVector2 hubPos = hub.GetDockPosition(0);
      if (!linked || isKnown ||
          (globals.AutoWarpLaneCheckKorvath && RoutePassesNearKorvath(ss, hubPos, linked->GetDockPosition(0))))
        continue;
      const int here = LogicVector2::distance(hubPos, startPos);
      const int there = LogicVector2::distance(linked->GetDockPosition(0), startPos);
      if (here < there) m_segments.push_back({&hub, linked, here});
      else m_segments.push_back({linked, &hub, there});
    }
}

// The search through the lanes

bool WarpLanePathfinding::IsOutOfTime() const {
  return GetSeconds() - m_timeStart >= Globals().WarpLaneAutoAbortMs / 1000.;
}

void WarpLanePathfinding::Try(WarpLanePathNode node, int64_t distanceToEntry) {
  if (distanceToEntry >= m_minDistance) return;
  m_candidate.push_back(node);
  const LogicVector2 exitPoint = node.Exit().GetPosition();
  const int64_t distance = distanceToEntry + LogicVector2::distance(exitPoint, m_endPos);
  if (distance < m_minDistance) m_minDistance = distance, m_best = m_candidate;
  const int depth = std::max(Globals().WarpLaneMaxSearchDepth, 2);
  for (const WarpLaneSegment& next : m_segments) {
    if (int(m_candidate.size()) >= depth || IsOutOfTime()) break;
    if (std::ranges::find(m_candidate, &next, &WarpLanePathNode::Segment) != m_candidate.end()) continue;
    const LogicVector2 dock = node.Exit().GetDockPosition(0);
    const bool isReverse = LogicVector2::distance(dock, next.furthestEnd->GetPosition()) <
                           LogicVector2::distance(dock, next.closestEnd->GetPosition());
    const WarpLanePathNode following{&next, isReverse};
    Try(following, distanceToEntry + LogicVector2::distance(exitPoint, following.Entry().GetPosition()));
  }
  m_candidate.pop_back();
}

WarpLanePathfinding::Path WarpLanePathfinding::FindAcceleratedPath(const LogicStaticObject* start,
                                                                   const LogicStaticObject& end) {
  constexpr size_t MaxStops = 99;  // that an order can carry
  const LogicSolarSystem& ss = *end.m_solarSystem;
  if (!start || !Globals().WarpLaneAutoPath || !ss.IsYellowStar()) return {};
  m_timeStart = GetSeconds();
  m_endPos = end.GetDockPosition(0);
  m_minDistance = LogicVector2::distance(start->GetDockPosition(0), m_endPos);
  FindSegments(ss, start->GetDockPosition(0));
  for (const WarpLaneSegment& first : m_segments) Try({&first, false}, first.closestDistanceFromStart);
  if (m_best.empty() || IsOutOfTime()) return {};

  Path path;
  const auto add = [&](const LogicStaticObject& stop) {
    if (path.empty() || path.back() != &stop) path.push_back(&stop);
  };
  for (const WarpLanePathNode& node : m_best) add(node.Entry()), add(node.Exit());
  add(end);
  const bool isFit = path.size() <= MaxStops && !LogicWarpLanePathfinding::PassesThroughEmptySector(ss, path);
  return isFit ? path : Path();
}

// Times

int WarpLanePathfinding::CalculateTravelTime(const LogicCapitalShip& f, const LogicStaticObject* from,
                                             LogicVector2 startPos, const LogicStaticObject& to,
                                             int finalDestinationId) {
  const bool isLane = from && LogicWaypointTravelComponent::IsActiveWarpLaneSegment(from->ObjectID, &to);
  const int distance = LogicVector2::distance(startPos, to.GetDockPosition(0));
  return std::max(1, isLane ? Globals().TimeToTravelActiveWarpLaneSegmentSeconds
                            : f.client_GetTimeToTravelDistance(distance, finalDestinationId));
}

int WarpLanePathfinding::CalculateTotalTravelTime(const LogicCapitalShip& f, const Path& path) {
  const LogicStaticObject* from = f.GetDockedObject();
  LogicVector2 startPos = f.GetBasePosition();
  int seconds = 0;
  for (const LogicStaticObject* stop : path) {
    seconds += CalculateTravelTime(f, from, startPos, *stop, path.back()->ObjectID);
    from = stop;
    startPos = stop->GetDockPosition(0);
  }
  return seconds;
}
