/*
 * Moves an object along a queue of waypoints by counting ticks down, not by stepping coordinates:
 * its position is interpolated from the segment's origin, total ticks and remaining ticks. The
 * first waypoint added starts a departure countdown; Tick or FastForwardTime runs it down,
 * StartTravel begins the flight, and WaypointReached goes on to the next stop or resets.
 * PrepareForTravelToNextWaypoint must succeed before each segment, as it sets the origin and the
 * total that later divisions rely on. A pull is a separate mode: the trip is dropped and the
 * position follows the puller at a fixed offset until StopPulling.
 */
#include "logic/ships/travel/waypointtravelcomponent.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/star.h"

// The cast to a reference throws std::bad_cast if the owner does not implement ITravelObject, so
// this component fits only owners that do.
LogicWaypointTravelComponent::LogicWaypointTravelComponent(LogicGameObject& owner)
    : LogicComponent(owner), m_travelObject(dynamic_cast<ITravelObject&>(owner)) {}

bool LogicWaypointTravelComponent::AddWaypoint(const LogicStaticObject* target, uint8_t dockAngle, int fuelCost,
                                               std::vector<int> compositeWaypoints,
                                               std::vector<LogicVector2> compositePositions) {
  if (!target || IsBeingPulled()) return false;
  // Only the last entry is compared, so a route A, B, A is accepted while A, A is refused.
  if (!m_waypoints.empty() && m_waypoints.back().FinalWaypointObjectId() == target->ObjectID) return false;
  AddWaypoint({*target, fuelCost, dockAngle, std::move(compositeWaypoints), std::move(compositePositions)});
  return true;
}

bool LogicWaypointTravelComponent::AddWaypointToEmptySpace(LogicVector2 pos) {
  AddWaypoint(LogicWaypoint(pos));
  return true;
}

void LogicWaypointTravelComponent::AddWaypoint(LogicWaypoint waypoint) {
  m_waypoints.push_back(std::move(waypoint));
  // Only the first waypoint starts a countdown. Later ones just join the queue and are prepared
  // when their turn comes, from wherever the owner is by then.
  if (m_waypoints.size() == 1 && PrepareForTravelToNextWaypoint(-1))
    m_ticksRemainingForStartingTravel = CalculateDepartTimeInTicks();
}

int LogicWaypointTravelComponent::CalculateDepartTimeInTicks() const {
  const int ticks = m_travelObject.GetDepartTimeInTicks();
  const LogicSolarSystem& system = *m_owner.m_solarSystem;
  if (!system.IsInPreparationMode()) return ticks;
  // During preparation nobody leaves before it ends: with a departure time of 10 ticks, an end at
  // tick 500 and tick 300 simulated last, the wait is 200 ticks.
  return LogicMath::Max(ticks, system.m_tickConfig->PreparationEndTick - system.m_tickConfig->LastSimulatedTick);
}

void LogicWaypointTravelComponent::StartTravel() {
  m_ticksRemainingForStartingTravel = 0;
  // If the owner is already travelling, the segment under way keeps its origin and ticks, because
  // preparing it again would restart it from here.
  if (m_waypoints.empty()) return;
  // Prepared anew: the ship may have changed its speed since the order.
  if (!m_travelling && !PrepareForTravelToNextWaypoint(-1)) return Reset();
  m_travelling = true;
  m_owner.OnTravelStarted();
}

// Leaves the pull fields, the origin and the segment total as they are. The old total does no harm
// to the position, as GetPositionAt reads it only while travelling.
void LogicWaypointTravelComponent::Reset() {
  m_waypoints.clear();
  m_ticksRemainingForNextWaypoint = 0;
  m_ticksRemainingForStartingTravel = 0;
  m_travelling = false;
}

void LogicWaypointTravelComponent::CancelDeparture() {
  // Acts only while the countdown runs, and then drops the whole queue. The travelling flag needs
  // no change, since countdown and flight exclude each other.
  if (!IsPreparingToDepart()) return;
  m_waypoints.clear();
  m_ticksRemainingForNextWaypoint = 0;
  m_totalTicksForCurrentSegmentTravel = 0;
  m_ticksRemainingForStartingTravel = 0;
}

int LogicWaypointTravelComponent::CancelLastWaypoint() {
  // The first waypoint may be the segment in progress, which the tick counters describe, so it
  // can't be taken away here.
  if (m_waypoints.size() < 2) return 0;
  const int fuelCost = m_waypoints.back().FuelCost();
  m_waypoints.pop_back();
  return fuelCost;
}

int LogicWaypointTravelComponent::GetMaxWaypoints() const {
  const bool isWhiteStar = m_owner.m_solarSystem && m_owner.m_solarSystem->IsWhiteStar();
  return isWhiteStar ? Globals().MaxWaypointsWS : Globals().MaxWaypoints;
}

int LogicWaypointTravelComponent::GetWaypointIndex(int objectId) const {
  // Compares final destinations only: an intermediate stop of a composite waypoint is not found.
  // An objectId of -1 finds the first waypoint that has no object.
  const auto found = std::ranges::find(m_waypoints, objectId, &LogicWaypoint::m_waypointObjectId);
  return found == m_waypoints.end() ? -1 : int(found - m_waypoints.begin());
}

// --- Times ---

int LogicWaypointTravelComponent::GetTravelTime(const LogicStaticObject& target, uint8_t targetDockAngle,
                                                int overrideDockedObjectID, bool& isWarpLane,
                                                int finalDestinationId) const {
  // An override of -1 means the object the owner is docked at. WaypointReached passes the stop
  // just reached instead, so that a warp lane beginning there is recognised.
  const int docked = overrideDockedObjectID == -1 ? m_travelObject.GetDockedObjectId() : overrideDockedObjectID;
  isWarpLane = docked != -1 && IsActiveWarpLaneSegment(docked, &target);
  // A crossing takes a fixed time, whatever the distance or the owner's speed.
  if (isWarpLane) return LogicMath::Max(Globals().TimeToTravelActiveWarpLaneSegmentSeconds, 1);
  return GetTravelTime(target.GetDockPosition(targetDockAngle), finalDestinationId);
}

int LogicWaypointTravelComponent::GetTravelTime(LogicVector2 destination, int finalDestinationObjectId) const {
  // Measured from where the owner is now, so in mid-flight this gives the time for the rest of the
  // way. The minimum of 1 second keeps the segment total, a divisor elsewhere, from becoming 0.
  const int distance = LogicVector2::distance(m_owner.GetBasePosition(), destination);
  return LogicMath::Max(m_travelObject.GetTimeToTravelDistance(distance, finalDestinationObjectId), 1);
}

bool LogicWaypointTravelComponent::IsActiveWarpLaneSegment(int object1, const LogicStaticObject* target) {
  const auto* building = dynamic_cast<const LogicSpaceBuilding*>(target);
  if (!building || !building->IsWarpLane()) return false;
  const auto* lane = building->GetLogicComponent<LogicWarpLaneComponent>();
  // The link is read at the target's end and must name the object the trip starts from. A count of
  // 0 still passes as active, a negative one does not.
  return lane && lane->m_activationTicksRemaining >= 0 && lane->m_linkedObjectId == object1;
}

bool LogicWaypointTravelComponent::PrepareForTravelToNextWaypoint(int overrideCurrentObjectId) {
  if (m_waypoints.empty()) return false;
  // The owner must already stand at the start of the segment, because both the origin and the
  // distance are taken from its base position.
  m_currentWaypointOrigin = m_owner.GetBasePosition();
  const LogicWaypoint& next = m_waypoints.front();
  int seconds;
  if (const auto* stop = m_owner.m_solarSystem->GetStaticObjectByObjectId(next.NextWaypointObjectId())) {
    bool isWarpLane;
    seconds = GetTravelTime(*stop, next.DockAngle, overrideCurrentObjectId, isWarpLane, next.FinalWaypointObjectId());
    if (isWarpLane) m_travelObject.OnStartedTravellingOnWarpLane();
  } else {
    // A zero vector counts as no position, so a waypoint there can't be flown to unless its object
    // is found. The false result makes StartTravel and WaypointReached reset the trip.
    if (next.NextPosition() == LogicVector2::Zero) return false;
    seconds = GetTravelTime(next.NextPosition(), next.FinalWaypointObjectId());
  }
  // Both counters start out equal, which puts the interpolated position exactly at the origin.
  m_ticksRemainingForNextWaypoint = m_totalTicksForCurrentSegmentTravel = seconds * LogicTime::TicksPerSecond;
  return true;
}

/// Whether the segment began as a crossing. The lane may have run out since, but its link stays.
bool LogicWaypointTravelComponent::IsCrossingWarpLane() const {
  const LogicSolarSystem& system = *m_owner.m_solarSystem;
  const auto* stop = system.GetStaticObjectByObjectId(m_waypoints.front().NextWaypointObjectId());
  const auto* lane = stop ? stop->GetLogicComponent<LogicWarpLaneComponent>() : nullptr;
  const auto* entrance = lane ? system.GetStaticObjectByObjectId(lane->m_linkedObjectId) : nullptr;
  // No flag records a crossing, so it is inferred: the segment must start at the dock position of
  // the linked object and have the fixed crossing time as its total. The caller must make sure
  // that a waypoint exists.
  return entrance && entrance->GetDockPosition(0) == m_currentWaypointOrigin &&
         m_totalTicksForCurrentSegmentTravel ==
             Globals().TimeToTravelActiveWarpLaneSegmentSeconds * LogicTime::TicksPerSecond;
}

// Gives the rest of the segment a new time without a jump in position. The total is rescaled so
// that the share left stays the same: with 300 of 600 ticks left, the share is 5000 of 10000; if
// the rest now takes 150 ticks, the total becomes 300, and the owner is still halfway. A warp lane
// crossing keeps its time, as it does not depend on speed.
void LogicWaypointTravelComponent::OnOwnerSpeedChanged() {
  if (!m_travelling || IsCrossingWarpLane()) return;
  const int64_t left = int64_t(m_ticksRemainingForNextWaypoint) * 10000 / m_totalTicksForCurrentSegmentTravel;
  // The share is also the divisor below, and it rounds down to 0 when, for example, 1 tick of
  // 20000 is left.
  if (left == 0) return;  // as good as there
  const LogicWaypoint& next = m_waypoints.front();
  const int seconds = GetTravelTime(next.NextPosition(), next.FinalWaypointObjectId());
  m_ticksRemainingForNextWaypoint = seconds * LogicTime::TicksPerSecond;
  m_totalTicksForCurrentSegmentTravel = int(int64_t(m_ticksRemainingForNextWaypoint) * 10000 / left);
}

// --- On the way ---

void LogicWaypointTravelComponent::Tick() {
  // A disabled owner neither counts down nor flies, but it can still be pulled along below.
  if (!IsOwnerDisabled()) {
    if (CountDown(m_ticksRemainingForStartingTravel)) StartTravel();
    if (m_travelling && m_ticksRemainingForNextWaypoint > 0 && !IsBlockedByBarrier()) {
      // An impulse replaces the normal step of 1 tick: a factor of 250 takes off 2 ticks. It is
      // used up by the step, so it has to be set again for the next one; while a barrier blocks
      // the way it stays unused.
      m_ticksRemainingForNextWaypoint -= ImpulseFactor ? ImpulseFactor / 100 : 1;
      ImpulseFactor = 0;
      if (m_ticksRemainingForNextWaypoint < 1) WaypointReached();
    }
  }
  if (IsBeingPulled()) UpdatePullPosition();
}

int LogicWaypointTravelComponent::GetMaxFastforwardTime() const {
  // Seconds until the next departure or arrival, rounded down but at least 1, so that a jump in
  // time stops near that event. INT_MAX means that nothing here limits the jump.
  const int ticks = IsPreparingToDepart() ? m_ticksRemainingForStartingTravel : m_ticksRemainingForNextWaypoint;
  return ticks > 0 ? LogicMath::Max(ticks / LogicTime::TicksPerSecond, 1) : INT_MAX;
}

void LogicWaypointTravelComponent::FastForwardTime(int numSeconds) {
  const int ticks = numSeconds * LogicTime::TicksPerSecond;
  if (!IsOwnerDisabled()) {
    if (CountDown(m_ticksRemainingForStartingTravel, ticks)) StartTravel();
    if (m_travelling && !IsBlockedByBarrier()) {
      m_ticksRemainingForNextWaypoint -= ticks;
      // One call reaches at most one waypoint. With 5 ticks left and 20 passing, the extra 15 are
      // lost, because the next segment starts with its full time.
      if (m_ticksRemainingForNextWaypoint < 1) WaypointReached();
    }
  }
  if (IsBeingPulled()) UpdatePullPosition();
}

void LogicWaypointTravelComponent::WaypointReached() {
  m_ticksRemainingForNextWaypoint = 0;
  // A copy, taken before the index advances or the entry is erased: the code below still needs the
  // stop that was just reached, and the arrival may change the list.
  const LogicWaypoint reached = m_waypoints.front();
  // A composite waypoint stays at the front until its last stop. With stops 7 and 9, reaching 7
  // only advances the index, and reaching 9 removes the waypoint.
  if (reached.HasMoreCompositeDestinations()) m_waypoints.front().AdvanceToNextCompositeDestination();
  else m_waypoints.erase(m_waypoints.begin());
  const bool isFinalDestination = m_waypoints.empty();
  if (isFinalDestination) Reset();  // the arrival may bring new orders

  // Must come before the next segment is prepared, which starts from the owner's position. The
  // object looked up next can be null, as for a stop in empty space.
  m_owner.SetPosition(reached.NextPosition());
  auto* object = m_owner.m_solarSystem->GetStaticObjectByObjectId(reached.NextWaypointObjectId());
  m_owner.OnReachedStaticObject(object, isFinalDestination, reached.DockAngle, false);
  if (!isFinalDestination && !PrepareForTravelToNextWaypoint(reached.NextWaypointObjectId())) Reset();
}

LogicVector2 LogicWaypointTravelComponent::GetPosition() const {
  // A pull takes precedence over travel. With neither, the result is a zero vector, so it means
  // something only while IsControllingPosition holds.
  if (IsBeingPulled()) return PullPosition;
  return GetPositionAt(m_ticksRemainingForNextWaypoint);
}

LogicVector2 LogicWaypointTravelComponent::GetPositionNextTick() const {
  const LogicSolarSystem& system = *m_owner.m_solarSystem;
  // The modulator counts in ten-thousandths: a factor of 15000 with 6000 on the counter gives 2
  // ticks. The warp remainder is copied, so that looking ahead does not change the owner's own.
  const int ticksOfNextStep = (system.TimeModulatorFactor + system.m_timeModulatorCounter) / 10000;
  int16_t remainder = m_owner.m_timeWarpRemainder;
  const int ownTicks = ticksOfNextStep * system.GetWarpedTicks(m_owner, remainder);
  // Stops at 0, so the forecast ends at the next stop and does not run on into the following
  // segment.
  return GetPositionAt(LogicMath::Max(m_ticksRemainingForNextWaypoint - ownTicks, 0));
}

// Weights both ends by the share of ticks left. From x 1000 to x 2000 with 150 of 600 ticks left,
// the share is 2500, which gives 250 + 1500 = 1750. The products are 64-bit because a coordinate
// times 10000 soon exceeds an int.
LogicVector2 LogicWaypointTravelComponent::GetPositionAt(int ticksRemaining) const {
  if (!m_travelling) return {};
  const int64_t left = int64_t(ticksRemaining) * 10000 / m_totalTicksForCurrentSegmentTravel;
  const auto between = [left](int64_t origin, int64_t next) {
    return int(origin * left / 10000 + next * (10000 - left) / 10000);
  };
  const LogicVector2 next = m_waypoints.front().NextPosition();
  return {between(m_currentWaypointOrigin.x, next.x), between(m_currentWaypointOrigin.y, next.y)};
}

bool LogicWaypointTravelComponent::IsBlockedByBarrier() const {
  const LogicSolarSystem& system = *m_owner.m_solarSystem;
  // With BondOverridesBarrier set, a ship that tows the carrier of a barrier is not held by that
  // barrier. Other hostile barriers in reach still stop it.
  const auto isTowedByOwner = [this](const LogicCapitalShip& ship) {
    return Globals().BondOverridesBarrier && ship.GetWaypointTravelComponent()->PulledByObjectId == m_owner.ObjectID;
  };
  return std::ranges::any_of(system.m_lstActiveBarriers, [&](const LogicModule* barrier) {
    return LogicCombatManager::CheckCombatHostility(system, m_owner, barrier->m_fleet) &&
           barrier->IsWithinEffectDistance(m_owner.GetPosition()) && !isTowedByOwner(barrier->m_fleet);
  });
}

void LogicWaypointTravelComponent::OnStaticObjectMoving(const LogicStaticObject& obj) {
  // Goes through the whole queue, since several waypoints may name the same object. The ticks and
  // origin of the current segment stay as they are.
  for (LogicWaypoint& waypoint : m_waypoints) waypoint.ClearWaypointObjectId(obj.ObjectID);
}

// --- Teleports ---

void LogicWaypointTravelComponent::TeleportTo(LogicStaticObject* target) {
  if (dynamic_cast<LogicStar*>(target)) return LogicCallbacks::Instance->debug_error("Trying to teleport to star");
  if (target && m_owner.Listener) m_owner.Listener->OnTeleportedTo(target->GetDockPosition(0));
  // Departure is reported before arrival, as on a normal trip, and Reset then drops whatever was
  // still queued.
  m_owner.OnTravelStarted();
  m_owner.OnReachedStaticObject(target, true, 0, true);
  Reset();
}

void LogicWaypointTravelComponent::TeleportToEmptySpace(LogicVector2 pos) {
  // No arrival is reported here, as there is no object to arrive at.
  m_owner.SetPosition(pos);
  if (m_owner.Listener) m_owner.Listener->OnTeleportedTo(pos);
  m_owner.OnTravelStarted();
  Reset();
}

// --- Bonds ---

bool LogicWaypointTravelComponent::CanBePulled() const {
  return dynamic_cast<LogicCapitalShip*>(&m_owner) && !IsBeingPulled();
}

// Does not check for an earlier pull itself; CanBePulled answers that beforehand. An offset
// shorter than the minimum is replaced by it entirely, direction included, so two ships at the
// same spot end up apart.
void LogicWaypointTravelComponent::StartPulling(LogicCapitalShip& puller) {
  const auto* ship = dynamic_cast<LogicCapitalShip*>(&m_owner);
  if (!ship) return LogicCallbacks::Instance->debug_error("StartPulling called on non ship");
  LogicVector2 offset = m_owner.GetBasePosition() - puller.GetBasePosition();
  const LogicVector2 shortest = {Globals().BondMinPullVector[0], Globals().BondMinPullVector[1]};
  if (offset.getLength() < shortest.getLength()) offset = shortest;
  // Has to be saved before Reset empties the queue. StopPulling sends the drone there again.
  if (ship->GetCapitalShipData()->IsDrone && !m_waypoints.empty())
    DronePrePullWaypointId = m_waypoints.front().FinalWaypointObjectId();
  m_owner.OnTravelStarted();
  Reset();
  PullVector = offset;
  PulledByObjectId = puller.ObjectID;
  // Sets the position at once, because GetPosition returns PullPosition as soon as a puller is
  // set.
  UpdatePullPosition();
}

void LogicWaypointTravelComponent::UpdatePullPosition() {
  const auto* puller = m_owner.m_solarSystem->GetCapitalShipByObjectId(PulledByObjectId);
  // Without its puller the ship is released at the last position it was pulled to.
  if (!puller) return StopPulling();
  PullPosition = puller->GetBasePosition() + PullVector;
  if (auto* ship = dynamic_cast<LogicCapitalShip*>(&m_owner)) ship->SetDockedObjectID(-1);
}

void LogicWaypointTravelComponent::StopPulling() {
  if (!IsBeingPulled()) return;
  // Cleared first, because AddWaypoint refuses orders to a ship that is being pulled.
  // PullPosition, in turn, is cleared only after the owner has been placed there.
  PulledByObjectId = -1;
  Reset();
  m_owner.SetPosition(PullPosition);
  PullVector = PullPosition = {};
  const auto* ship = dynamic_cast<LogicCapitalShip*>(&m_owner);
  if (ship && ship->AIHandler) ship->AIHandler->PickNextDestination();
  // Taken out and set to -1 in one step, so that it serves for one resumption only. StartTravel
  // then skips the departure countdown.
  const int droneDestination = std::exchange(DronePrePullWaypointId, -1);
  if (const auto* object = m_owner.m_solarSystem->GetStaticObjectByObjectId(droneDestination)) {
    AddWaypoint(object);
    StartTravel();
  }
}

void LogicWaypointTravelComponent::BreakActivePullEffect() {
  auto* puller = m_owner.m_solarSystem->GetCapitalShipByObjectId(PulledByObjectId);
  if (!puller) return;
  puller->DeactivateActivePullModule();
  // Does nothing if switching off the module has already released this ship.
  StopPulling();
}

// --- State ---

void LogicWaypointTravelComponent::AddState(StateSink& s) const {
  const int id = m_owner.ObjectID;
  s.Add(m_travelling ? 757 : 0, "wtc_tr_", id);
  s.Add(m_ticksRemainingForStartingTravel, "wtc_trs_", id);
  s.Add(m_totalTicksForCurrentSegmentTravel, "wtc_ttcs_", id);
  s.Add(m_currentWaypointOrigin.x, "wtc_cwo_x_", id);
  s.Add(m_currentWaypointOrigin.y, "wtc_cwo_y_", id);
  s.Add(ImpulseFactor, "wtc_impf_", id);
  // Waypoints are added only during travel; an order still waiting to depart shows up through its
  // countdown alone.
  if (m_travelling) {
    s.Add(m_ticksRemainingForNextWaypoint, "wp", id);
    s.Add(int(m_waypoints.size()), "nwp", id);
    for (size_t k = 0; k < m_waypoints.size(); ++k) {
      const LogicWaypoint& waypoint = m_waypoints[k];
      s.Add(waypoint.m_waypointObjectId, "wp_", id, "_", k, "_objid");
      s.Add(waypoint.m_fuelCost, "wp_", id, "_", k, "_fuel");
      s.Add(waypoint.DockAngle, "wp_", id, "_", k, "_angle");
      for (int j = 0; j < waypoint.GetNumPositions(); ++j) {
        const LogicVector2 position = waypoint.GetPosition(j);
        // The second number grows with the index, 5003 and then 10006, and has another base for y,
        // so equal coordinates in different places are told apart.
        s.Add({position.x, 5003 * (j + 1)}, "wp_", id, "_", k, "_pos_", j, "_x");
        s.Add({position.y, 4999 * (j + 1)}, "wp_", id, "_", k, "_pos_", j, "_y");
      }
    }
  }
  s.Add(PulledByObjectId, "wtc_pb_", id);
  s.Add({PullVector.x, 333}, "wtc_pv_x_", id);
  s.Add({PullVector.y, 829}, "wtc_pv_y_", id);
  s.Add({DronePrePullWaypointId, 17}, "wtc_dpptw", id);
}

void LogicWaypointTravelComponent::Fields(SaveFields& f, LogicWaypointTravelComponentSaveDataT& data) {
  f(m_currentWaypointOrigin, data.CurrentWaypointOrigin);
  f(m_ticksRemainingForStartingTravel, data.PrepTicks);
  f(m_ticksRemainingForNextWaypoint, data.TicksRemainingForNextWaypoint);
  f(m_totalTicksForCurrentSegmentTravel, data.TotalTicksForCurrentSegment);
  f(m_travelling, data.Travelling);
  f(ImpulseFactor, data.ImpulseFactor);
  if (f.Has(IsBeingPulled(), data.PullData)) {
    f(PulledByObjectId, data.PullData->PulledByObjectId);
    f(PullVector.x, data.PullData->PullVectorX);
    f(PullVector.y, data.PullData->PullVectorY);
    f(PullPosition.x, data.PullData->PullPosX);
    f(PullPosition.y, data.PullData->PullPosY);
    f(DronePrePullWaypointId, data.PullData->DronePrePullWaypoint);
  }
  f.ReversedList(m_waypoints, data.Waypoints);
  const int length = m_totalTicksForCurrentSegmentTravel, left = m_ticksRemainingForNextWaypoint;
  // While travelling, GetPositionAt reads the first waypoint and divides by the total, so both
  // must exist. The ticks left must lie between 0 and that total, or the position would fall
  // outside the segment.
  f.Demand(left >= 0 && left <= length && (!m_travelling || (!m_waypoints.empty() && length > 0)),
           "something travels nowhere");
  f.Demand(!m_travelling || !IsPreparingToDepart(), "something travels before it departs");
}
