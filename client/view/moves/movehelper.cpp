#include "client/view/moves/movehelper.h"

#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/texts.h"
#include "client/view/find.h"
#include "client/view/layers.h"
#include "client/view/moves/warplanepathfinding.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "client/view/touch/selection.h"
#include "logic/commands/world/ships.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"

ShipMoveHelper2::ShipMoveHelper2(ClientCapitalShip& ship)
    : m_ship(ship), m_logicShip(ship.Ship), m_travelComponent(*ship.Ship.GetWaypointTravelComponent()) {}

// The route as it will be

const std::vector<LogicWaypoint>& ShipMoveHelper2::EvaluatedPredictedWaypoints() const {
  if (m_lstPendingActions.empty()) return m_travelComponent.m_waypoints;
  std::vector<LogicWaypoint>& route = m_lstPredictedWaypoints;
  route = m_travelComponent.m_waypoints;
  for (const PendingAction& action : m_lstPendingActions) {
    if (action.ActionType == PendingAction::AddWaypoint) route.push_back(*action.AssociatedWaypoint);
    if (action.ActionType == PendingAction::ClearLastWaypoint && route.size() > 1) route.pop_back();
    if (action.ActionType == PendingAction::CancelDepart) route.clear();
  }
  return route;
}

bool ShipMoveHelper2::IsTravelling() const {
  return m_travelComponent.IsTravelling() || std::ranges::find(m_lstPendingActions, PendingAction::DepartNow,
                                                               &PendingAction::ActionType) != m_lstPendingActions.end();
}

bool ShipMoveHelper2::IsPreparingToDepart() const {
  bool isPreparing = m_travelComponent.IsPreparingToDepart() && !m_travelComponent.IsTravelling();
  bool isResting = m_travelComponent.m_waypoints.empty();
  for (const PendingAction& action : m_lstPendingActions) switch (action.ActionType) {
      case PendingAction::AddWaypoint: isPreparing |= std::exchange(isResting, false); break;
      case PendingAction::ClearLastWaypoint:  // never the first
        break;
      case PendingAction::DepartNow: isPreparing = false; break;
      case PendingAction::CancelDepart: isPreparing = false; isResting = true;
    }
  return isPreparing;
}

bool ShipMoveHelper2::HasRoomForMoreWaypoints() const {
  return int(EvaluatedPredictedWaypoints().size()) < m_travelComponent.GetMaxWaypoints();
}

int ShipMoveHelper2::GetRemainingTicksToDepart() const {
  return m_travelComponent.IsPreparingToDepart() ? m_travelComponent.GetRemainingTicksToDepart()
                                                 : m_travelComponent.CalculateDepartTimeInTicks();
}

const LogicStaticObject* ShipMoveHelper2::GetEndOfRoute() const {
  const auto& route = EvaluatedPredictedWaypoints();
  return route.empty() ? m_logicShip.GetDockedObject()
                       : m_logicShip.m_solarSystem->GetStaticObjectByObjectId(route.back().FinalWaypointObjectId());
}

LogicStaticObject* ShipMoveHelper2::GetFirstDestination() const {
  const auto& route = EvaluatedPredictedWaypoints();
  return route.empty() ? nullptr
                       : m_logicShip.m_solarSystem->GetStaticObjectByObjectId(route[0].FinalWaypointObjectId());
}

vec2 ShipMoveHelper2::GetDestinationPosition() const {
  const auto& route = EvaluatedPredictedWaypoints();
  return route.empty() ? vec2() : ToWorld(route[0].FinalPosition());
}

// Orders to travel

ShipMoveHelper2::Leg ShipMoveHelper2::FindLeg(const LogicStaticObject& destination) const {
  const auto& route = EvaluatedPredictedWaypoints();
  const LogicStaticObject* const start = GetEndOfRoute();
  auto path = WarpLanePathfinding().FindAcceleratedPath(start, destination);
  if (path.empty()) path = {&destination};
  int firstPrice = 0;
  LogicSetStaticObjectWaypointCommand::GetFuelCostFromCustomOrigin(
      m_logicShip, route.empty() ? m_logicShip.GetBasePosition() : route.back().FinalPosition(), start, *path[0], 0,
      firstPrice, true);
  Leg leg{LogicWarpLanePathfinding::CalculateFuelUseForPath(m_logicShip, path, firstPrice)};
  for (const LogicStaticObject* stop : path) leg.Stops.push_back(stop->ObjectID);
  return leg;
}

LogicWarpLanePathfinding::Path ShipMoveHelper2::GetPath(const Leg& leg) const {
  LogicWarpLanePathfinding::Path path;
  for (const int id : leg.Stops) path.push_back(m_logicShip.m_solarSystem->GetStaticObjectByObjectId(id));
  return std::ranges::find(path, nullptr) == path.end() ? path : decltype(path)();
}

/// A ship that leaves early leaves behind what is not loaded yet: the player has to agree. Until he does, much may go.
void ShipMoveHelper2::AddWaypoint(const LogicStaticObject& destination) {
  if (!m_logicShip.IsLoadingShipment()) return OrderMove(destination.ObjectID);
  ShowConfirmDialog(Loc("TID_HUD_MOVE_WILL_DUMP_SHIPMENTS_CONFIRM"),
                    [self = Ref(this), id = destination.ObjectID](std::string_view) {
                      if (self) self->OrderMove(id);
                    });
}

void ShipMoveHelper2::OrderMove(int destinationId) {
  const LogicSolarSystem& system = *m_logicShip.m_solarSystem;
  LogicStaticObject* const destination = system.GetStaticObjectByObjectId(destinationId);
  if (!destination || destination == GetEndOfRoute() || !HasRoomForMoreWaypoints()) return;
  if (destination == m_logicShip.GetDockedObject())  // the way back waits until it has left
    return LogicCallbacks::Instance->OnCommandFailed("TID_CMD_FAILED_GENERIC", "");
  const Leg leg = FindLeg(*destination);
  const auto& route = EvaluatedPredictedWaypoints();
  const LogicVector2 origin = route.empty() ? m_logicShip.GetBasePosition() : route.back().FinalPosition();
  if (Globals().CValidateRouteES && leg.Stops.size() == 1 &&
      LogicSetStaticObjectWaypointCommand::PassesThroughEmptySector(system, origin, destination->GetDockPosition(0)))
    return LogicCallbacks::Instance->OnCommandFailed("TID_CMD_ROUTE_EMPTY_SECTOR", "");
  const auto send = [self = Ref(this), leg] {
    if (self) self->SendMoveCommand(leg);
  };
  ConfirmFuelSpend(leg.FuelCost, send, "fuel_travel");
}

/// The server finds the price anew when the order runs, and takes no other.
void ShipMoveHelper2::SendMoveCommand(const Leg& leg) {
  const auto path = GetPath(leg);
  if (path.empty()) return;
  const LogicStaticObject& destination = *path.back();
  const auto order = std::make_shared<LogicSetStaticObjectWaypointCommand>(m_logicShip, destination, leg.FuelCost);
  LogicWaypoint waypoint(destination, leg.FuelCost, 0, {}, {});
  if (path.size() > 1) {
    order->compositeWaypoints = waypoint.CompositeWaypoints = leg.Stops;
    for (const LogicStaticObject* stop : path) waypoint.CompositePositions.push_back(stop->GetDockPosition(0));
  }
  if (Globals().CValidateRouteES && !order->CheckValidity_WaypointIndependent(m_logicShip, m_logicShip.OwnerPlayerId)) {
    if (!order->ErrorTID.empty()) LogicCallbacks::Instance->OnCommandFailed(order->ErrorTID, order->ErrorStringParam1);
    return;
  }
  if (!Send(order, {PendingAction::AddWaypoint, std::move(waypoint)})) return;
  if (auto* const view = ViewOf<ClientObject>(&destination)) view->ShowAsTarget();
}

// Orders about the journey

void ShipMoveHelper2::RemoveLastWaypoint() {
  if (HasAdditionalWaypoints())
    Send(std::make_shared<LogicCancelWaypointsCommand>(m_logicShip), {PendingAction::ClearLastWaypoint});
}

void ShipMoveHelper2::DepartNow() {
  if (IsPreparingToDepart())
    Send(std::make_shared<LogicCommandFleetDepartNow>(m_logicShip), {PendingAction::DepartNow});
}

void ShipMoveHelper2::CancelPendingDepart() {
  if (IsPreparingToDepart())
    Send(std::make_shared<LogicCommandFleetCancelDepart>(m_logicShip), {PendingAction::CancelDepart});
}

bool ShipMoveHelper2::OnRightClick(vec2 pixel) {
  const ClientObject* const view = GetObjectAtTouchPosition(pixel, true);
  const auto* const object = view ? dynamic_cast<const LogicStaticObject*>(view->Object) : nullptr;
  if (!object) return false;
  if (IsPreparingToDepart() && !IsPlanning()) {
    const LogicStaticObject* const destination = GetFirstDestination();
    if (destination == object) DepartNow();
    if (!destination || destination == object) return true;
    CancelPendingDepart();
  }
  AddWaypoint(*object);
  return true;
}

// The road to the server and back

/// The simulation checks the order when it runs: by then, the ones before it will have run too.
bool ShipMoveHelper2::Send(const CommandRef& order, PendingAction action) {
  order->SkipSolarSystemValidationOnClient = true;
  if (!SendOrder(order)) return false;
  m_lstPendingActions.push_back(std::move(action));
  return true;
}

void ShipMoveHelper2::OnCommandProcessed(PendingAction::PendingActionType type) {
  auto& actions = m_lstPendingActions;
  if (!actions.empty() && actions[0].ActionType == type) actions.erase(actions.begin());
  else actions.clear();
}

std::vector<ClientCapitalShip*> FindSelectedShips() {
  std::vector<ClientCapitalShip*> ships;
  for (ClientObject* const object : Selected().GetObjects())
    if (auto* const ship = dynamic_cast<ClientCapitalShip*>(object); ship && ship->m_moveHelper) ships.push_back(ship);
  return ships;
}
