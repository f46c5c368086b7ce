/*
 * Holds one stop of a route, or several stops in one as two parallel lists of ids and positions.
 * The getters fall back to the single target when an index lies outside the lists, so callers can
 * treat both kinds alike.
 */
#include "logic/ships/travel/waypoint.h"

#include "logic/savedata/savefields.h"
#include "logic/world/staticobject.h"

LogicWaypoint::LogicWaypoint(const LogicStaticObject& target, int fuelCost, uint8_t dockAngle,
                             std::vector<int> compositeWaypoints, std::vector<LogicVector2> compositePositions)
    : m_waypointObjectId(target.ObjectID),
      m_position(target.GetDockPosition(dockAngle)),
      m_fuelCost(fuelCost),
      DockAngle(dockAngle),
      CompositeWaypoints(std::move(compositeWaypoints)),
      CompositePositions(std::move(compositePositions)) {}

int LogicWaypoint::GetNumPositions() const { return CompositePositions.empty() ? 1 : int(CompositePositions.size()); }

LogicVector2 LogicWaypoint::GetPosition(int i) const {
  return i >= 0 && i < int(CompositePositions.size()) ? CompositePositions[i] : m_position;
}

int LogicWaypoint::GetWaypointId(int i) const {
  return i >= 0 && i < int(CompositeWaypoints.size()) ? CompositeWaypoints[i] : m_waypointObjectId;
}

// With 3 stops, index 1 still has one to come and index 2 has none; an empty list gives false.
bool LogicWaypoint::HasMoreCompositeDestinations() const {
  return CompositeWaypointIdx + 1 < int(CompositeWaypoints.size());
}

void LogicWaypoint::ClearWaypointObjectId(int objId) {
  if (m_waypointObjectId == objId) m_waypointObjectId = -1;
  // Overwritten and not erased, so that positions and the current index still match.
  std::ranges::replace(CompositeWaypoints, objId, -1);
}

void LogicWaypoint::Fields(SaveFields& f, LogicWaypointSaveDataT& data) {
  f(m_position, data.Position);
  f(m_waypointObjectId, data.WaypointObjectId);
  f(m_fuelCost, data.FuelCost);
  f(DockAngle, data.DockAngle);
  f(CompositeWaypointIdx, data.CompositeWaypointIdx);
  f(CompositeWaypoints, data.CompositeWaypoints);
  f.Pairs(CompositePositions, data.CompositePositions);
  // Loaded lists of unequal length cannot be paired, so both go and the single target remains.
  if (!f.IsLoading() || CompositePositions.size() == CompositeWaypoints.size()) return;
  CompositePositions.clear();
  CompositeWaypoints.clear();
}
