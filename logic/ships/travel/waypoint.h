#pragma once

#include <cstdint>
#include <vector>

#include "logic/core/logicmath.h"
#include "logic/fwd.h"

/// One destination: an object to dock at or a point in space, maybe by way of other stops.
struct LogicWaypoint {
  static constexpr uint8_t NoDockOffset = 255;

  int m_waypointObjectId = -1;  // -1 = empty space, or an object that has moved away since
  LogicVector2 m_position;
  int m_fuelCost = 0;
  uint8_t DockAngle = NoDockOffset;
  std::vector<int> CompositeWaypoints;  // all stops, the final one included; none on a direct way
  std::vector<LogicVector2> CompositePositions;
  uint8_t CompositeWaypointIdx = 0;  // the stop it travels to now

  LogicWaypoint() = default;
  explicit LogicWaypoint(LogicVector2 emptySpace) : m_position(emptySpace) {}
  LogicWaypoint(const LogicStaticObject& target, int fuelCost, uint8_t dockAngle, std::vector<int> compositeWaypoints,
                std::vector<LogicVector2> compositePositions);

  int NextWaypointObjectId() const { return GetWaypointId(CompositeWaypointIdx); }
  LogicVector2 NextPosition() const { return GetPosition(CompositeWaypointIdx); }
  int FinalWaypointObjectId() const { return m_waypointObjectId; }
  LogicVector2 FinalPosition() const { return m_position; }
  int FuelCost() const { return m_fuelCost; }

  int GetNumPositions() const;
  LogicVector2 GetPosition(int i) const;
  int GetWaypointId(int i) const;
  bool HasMoreCompositeDestinations() const;
  void AdvanceToNextCompositeDestination() { ++CompositeWaypointIdx; }

  /// The object has left: the way still leads to where it was.
  void ClearWaypointObjectId(int objId);

  void Fields(SaveFields& f, struct LogicWaypointSaveDataT& data);
};
