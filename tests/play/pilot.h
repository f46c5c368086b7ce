#pragma once

#include <doctest/doctest.h>

#include "logic/commands/jumps/stargate.h"
#include "logic/core/datatables.h"
#include "logic/ships/shipdata.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/play/headlessclient.h"
#include "tests/play/orders.h"
#include "tests/play/ways.h"

/// What a client sees and does in a test.
struct Pilot {
  HeadlessClient& Client;

  LogicSolarSystem& System() const { return *Client.App->CurrentSolarSystem; }
  LogicHumanPlayer& Player() const { return *Client.App->m_localPlayer; }

  /// Of several the one with the most cargo.
  LogicCapitalShip* FindShip(const LogicCapitalShipData* row) const {
    LogicCapitalShip* found = nullptr;
    for (LogicCapitalShip& ship : System().SortedShips)
      if (ship.m_data == row && ship.OwnerPlayerId == Player().Id &&
          (!found || ship.m_lstCarriedJobs.size() > found->m_lstCarriedJobs.size()))
        found = &ship;
    return found;
  }
  LogicSpaceBuilding& FindBuilding(const LogicSpaceBuildingData* row) const {
    for (LogicStaticObject& object : System().SortedStaticObjects)
      if (object.m_data == row && object.OwnerPlayerId == Player().Id) return static_cast<LogicSpaceBuilding&>(object);
    throw std::runtime_error("the player has no such building");
  }

  void PlayUntil(const std::function<bool()>& isDone, int seconds = 900) const {
    for (; !isDone(); --seconds) {
      if (Client.IsLost()) REQUIRE(Client.IsInStep(0));
      REQUIRE(seconds > 0);
      Client.Play(1000);
    }
  }
  void Order(const CommandRef& order) const {
    const bool isSent = Client.App->SendClientCommand(order);
    CAPTURE(order->ErrorTID);
    REQUIRE(isSent);
  }
  void GiveAnyOrder(OrderGiver& giver) const {
    if (const CommandRef order = giver.Next(System(), Player())) Client.App->SendClientCommand(order);
  }
  void Visit(int64_t systemId) const {
    Client.App->m_modeManager.visitSystem(systemId);
    Client.RunUntil([&] { return !Client.App->m_inTransition; });
  }

  CommandRef GetOrderToMove(const LogicCapitalShip& ship, const LogicStaticObject& target) const {
    int price = 0;
    LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(ship, target, 0, price);
    auto order = std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, target, price);
    order->m_playerId = Player().Id;
    return order;
  }
  void Send(const LogicCapitalShipData* row, const LogicStaticObject& target) const {
    const int id = FindShip(row)->ObjectID;
    const auto getShip = [&]() -> const LogicCapitalShip& {
      const auto* const ship = dynamic_cast<const LogicCapitalShip*>(System().GetGameObjectById(id));
      REQUIRE(ship);
      return *ship;
    };
    while (getShip().DockedObjectID() != target.ObjectID) {
      const LogicStaticObject& stop = FindNextStop(getShip(), target);
      Order(GetOrderToMove(getShip(), stop));
      PlayUntil([&, stopId = stop.ObjectID] { return getShip().DockedObjectID() == stopId; });
    }
  }
  void Say(LogicMessage&& message) const { Client.App->SendMessageToServer(message); }
  void Jump(const std::vector<LogicCapitalShip*>& ships, LogicSpaceBuilding& gate, int64_t target) const {
    const bool isGoing = LogicCommandActivateStargate::IsHeadingToRedStar(gate), isReturning = System().IsRedStar();
    Order(std::make_shared<LogicCommandActivateStargate>(ships, false, target, isGoing, isReturning, gate));
  }
};
