#pragma once

#include <optional>

#include "client/view/fwd.h"
#include "engine/base/ref.h"
#include "engine/draw/geometry.h"
#include "logic/commands/command.h"
#include "logic/ships/lanes/warplanepathfinding.h"
#include "logic/ships/travel/waypoint.h"

/// Plans the route of one of the player's own ships: finds each leg and its price, asks, and sends the order. What has
/// been sent counts at once, though the simulation follows only when the server has given it a time.
class ShipMoveHelper2 : public Tracked {
 public:
  explicit ShipMoveHelper2(ClientCapitalShip& ship);

  // Orders. What makes no sense now does nothing.
  void AddWaypoint(const LogicStaticObject& destination);
  void RemoveLastWaypoint();
  void DepartNow();
  void CancelPendingDepart();
  /// Goes where the player points, or departs at once when that is its destination already. False: nothing is there.
  bool OnRightClick(vec2 pixel);

  // The route as it will be
  const std::vector<LogicWaypoint>& EvaluatedPredictedWaypoints() const;
  bool IsTravelling() const;
  bool IsPreparingToDepart() const;
  bool HasAdditionalWaypoints() const { return EvaluatedPredictedWaypoints().size() > 1; }
  bool HasRoomForMoreWaypoints() const;
  int GetRemainingTicksToDepart() const;
  LogicStaticObject* GetFirstDestination() const;
  const LogicStaticObject* GetEndOfRoute() const;  // or where it is docked
  vec2 GetDestinationPosition() const;

  /// One more leg: its price, and the ids of its stops. There are several when it leads through warp lanes.
  struct Leg {
    int FuelCost = 0;
    std::vector<int> Stops;
  };
  Leg FindLeg(const LogicStaticObject& destination) const;
  /// Its stops as they are now. Empty when one has gone.
  LogicWarpLanePathfinding::Path GetPath(const Leg& leg) const;

  struct PendingAction {
    enum PendingActionType { AddWaypoint, ClearLastWaypoint, DepartNow, CancelDepart };
    PendingActionType ActionType;
    std::optional<LogicWaypoint> AssociatedWaypoint;
  };
  /// Sent, but not run yet; the oldest first.
  std::vector<PendingAction>& PendingActions() { return m_lstPendingActions; }
  /// An order of the player for this ship has run. One that was not expected next ends all expectations.
  void OnCommandProcessed(PendingAction::PendingActionType type);

 private:
  void OrderMove(int destinationId);
  void SendMoveCommand(const Leg& leg);
  bool Send(const CommandRef& order, PendingAction action);

  ClientCapitalShip& m_ship;
  const LogicCapitalShip& m_logicShip;
  const LogicWaypointTravelComponent& m_travelComponent;
  std::vector<PendingAction> m_lstPendingActions;
  mutable std::vector<LogicWaypoint> m_lstPredictedWaypoints;
};

/// The selected ships that take orders.
std::vector<ClientCapitalShip*> FindSelectedShips();
