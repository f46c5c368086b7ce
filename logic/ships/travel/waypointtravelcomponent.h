#pragma once

#include "logic/ships/travel/waypoint.h"
#include "logic/world/gameobject.h"

/// Moves its owner from waypoint to waypoint: first it waits to depart, then it flies each segment in a time that is
/// fixed when the segment begins. A ship can also be pulled along by another.
class LogicWaypointTravelComponent : public LogicComponent {
 public:
  explicit LogicWaypointTravelComponent(LogicGameObject& owner);

  std::vector<LogicWaypoint> m_waypoints;  // the first is where it travels now
  int ImpulseFactor = 0;                   // of this tick, in hundredths of a tick
  int PulledByObjectId = -1;
  LogicVector2 PullVector, PullPosition;  // offset from the puller, and the place that gives
  int DronePrePullWaypointId = -1;        // where a drone was heading when the pull began

  // Orders
  bool AddWaypoint(const LogicStaticObject* target, uint8_t dockAngle = 0, int fuelCost = 0,
                   std::vector<int> compositeWaypoints = {}, std::vector<LogicVector2> compositePositions = {});
  bool AddWaypointToEmptySpace(LogicVector2 pos);
  void StartTravel();
  void Reset();
  void CancelDeparture();
  int CancelLastWaypoint();  // gives its fuel cost, or 0 when it is the only one and stays
  void TeleportTo(LogicStaticObject* target);
  void TeleportToEmptySpace(LogicVector2 pos);

  // State
  bool IsTravelling() const { return m_travelling; }
  bool IsPreparingToDepart() const { return m_ticksRemainingForStartingTravel > 0; }
  bool IsBeingPulled() const { return PulledByObjectId != -1; }
  bool IsControllingPosition() const { return m_travelling || IsBeingPulled(); }
  bool IsOwnerDisabled() const { return m_owner.IsDisabled(); }
  bool IsBlockedByBarrier() const;
  int GetMaxWaypoints() const;
  bool HasRoomForMoreWaypoints() const { return int(m_waypoints.size()) < GetMaxWaypoints(); }
  int GetWaypointIndex(int objectId) const;  // -1 = it does not go there
  int GetRemainingTicksToReachNextWaypoint() const { return LogicMath::Max(m_ticksRemainingForNextWaypoint, 0); }
  int CalculateDepartTimeInTicks() const;  // if it set out now
  int GetRemainingTicksToDepart() const { return LogicMath::Max(m_ticksRemainingForStartingTravel, 0); }
  int GetTotalTicksForCurrentSegmentTravel() const { return m_totalTicksForCurrentSegmentTravel; }
  LogicVector2 GetPosition() const;
  LogicVector2 GetPositionNextTick() const;

  // Travel times in seconds, at least 1
  int GetTravelTime(const LogicStaticObject& target, uint8_t targetDockAngle, int overrideDockedObjectID,
                    bool& isWarpLane, int finalDestinationId) const;
  int GetTravelTime(LogicVector2 destination, int finalDestinationObjectId) const;
  static bool IsActiveWarpLaneSegment(int object1, const LogicStaticObject* target);

  // A bond with another ship
  bool CanBePulled() const;
  void StartPulling(LogicCapitalShip& puller);
  void StopPulling();
  void BreakActivePullEffect();

  // Events
  void OnOwnerSpeedChanged();
  void OnStaticObjectMoving(const LogicStaticObject& obj);

  void Tick() override;
  int GetMaxFastforwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicWaypointTravelComponentSaveDataT& data);

 private:
  void AddWaypoint(LogicWaypoint waypoint);
  bool PrepareForTravelToNextWaypoint(int overrideCurrentObjectId);
  void WaypointReached();
  bool IsCrossingWarpLane() const;
  void UpdatePullPosition();
  LogicVector2 GetPositionAt(int ticksRemaining) const;

  ITravelObject& m_travelObject;
  bool m_travelling = false;
  int m_ticksRemainingForNextWaypoint = 0;
  int m_totalTicksForCurrentSegmentTravel = 0;
  int m_ticksRemainingForStartingTravel = 0;
  LogicVector2 m_currentWaypointOrigin;
};
