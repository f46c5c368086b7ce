#include "client/player/pending.h"

#include "client/player/queries.h"
#include "client/ui/screen.h"
#include "logic/ships/capitalship.h"

TradeCommandManager TradeCommandManager::Instance;

void TradeCommandManager::OnShipmentLoaded(int shipId, int outpostId, const LogicTransportItem& shipment) {
  m_pendingActionsPerObject[shipId].push_back({AddShipment, shipment});
  m_pendingActionsPerObject[outpostId].push_back({RemoveShipment, shipment});
}

void TradeCommandManager::OnShipmentUnloaded(int shipId, int outpostId, const LogicTransportItem& shipment) {
  m_pendingActionsPerObject[shipId].push_back({RemoveShipment, shipment});
  m_pendingActionsPerObject[outpostId].push_back({AddShipment, shipment});
}

void TradeCommandManager::OnCommandProcessed(int objectId, PendingActionType type, int shipmentUid) {
  const auto found = m_pendingActionsPerObject.find(objectId);
  if (found == m_pendingActionsPerObject.end() || found->second.empty()) return;
  std::vector<PendingAction>& actions = found->second;
  if (actions[0].Type == type && actions[0].Shipment.ShipmentUID == shipmentUid) actions.erase(actions.begin());
  else actions.clear();
}

void TradeCommandManager::Apply(int objectId, std::vector<LogicTransportItem>& jobs) const {
  const auto found = m_pendingActionsPerObject.find(objectId);
  if (found == m_pendingActionsPerObject.end()) return;
  for (const PendingAction& action : found->second) {
    if (action.Type == AddShipment) jobs.push_back(action.Shipment);
    else std::erase(jobs, action.Shipment);
  }
}

std::vector<LogicTransportItem> TradeCommandManager::GetAllJobsForStaticObject(const LogicStaticObject& owner) const {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  std::vector<LogicTransportItem> jobs;
  for (const auto& job : owner.m_lstTradeJobs)
    if (!system.IsRedStar() || DisplayJobForCurrentPlayer(system, *job)) jobs.push_back(*job);
  Apply(owner.ObjectID, jobs);
  return jobs;
}

std::vector<LogicTransportItem> TradeCommandManager::GetAllJobsForShip(const LogicCapitalShip& ship) const {
  std::vector<LogicTransportItem> jobs;
  for (const auto& job : ship.m_lstCarriedJobs) jobs.push_back(*job);
  Apply(ship.ObjectID, jobs);
  return jobs;
}
