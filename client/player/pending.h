#pragma once

#include <map>
#include <vector>

#include "logic/players/trade/transportitem.h"

/// What the player loads and unloads shows at once, though it moves only when the server has given the order a time.
class TradeCommandManager {
 public:
  static TradeCommandManager Instance;

  enum PendingActionType { AddShipment, RemoveShipment };  // to and from the cargo of an object

  // An order was sent.
  void OnShipmentLoaded(int shipId, int outpostId, const LogicTransportItem& shipment);
  void OnShipmentUnloaded(int shipId, int outpostId, const LogicTransportItem& shipment);
  /// It has run. One that was not expected next ends all expectations of that object.
  void OnCommandProcessed(int objectId, PendingActionType type, int shipmentUid);
  void OnAreaTransition() { m_pendingActionsPerObject.clear(); }

  // The cargo as it will be
  std::vector<LogicTransportItem> GetAllJobsForStaticObject(const LogicStaticObject& owner) const;
  std::vector<LogicTransportItem> GetAllJobsForShip(const LogicCapitalShip& ship) const;

 private:
  struct PendingAction {
    PendingActionType Type;
    LogicTransportItem Shipment;
  };
  void Apply(int objectId, std::vector<LogicTransportItem>& jobs) const;

  std::map<int, std::vector<PendingAction>> m_pendingActionsPerObject;  // in the order of the orders
};
