#include "logic/commands/world/ships.h"

void LogicCancelWaypointsCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_fleetId);
}

void LogicCommandFleetCancelDepart::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_fleetId);
}

void LogicCommandFleetDepartNow::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_fleetId);
}

void LogicDisbandFleetCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_fleetId);
}

void LogicSetStaticObjectWaypointCommand::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  int version = 1;
  a(version, m_fleetId, m_staticObjectId, m_passedPlayerValidation);
  if (version > 0) IoCompositeWaypoints(a);
}

/// The ids of a route that is too long do not travel.
void LogicSetStaticObjectWaypointCommand::IoCompositeWaypoints(Wire& a) {
  bool isThere = compositeWaypoints.has_value();
  int count = isThere ? int(compositeWaypoints->size()) : 0;
  a(isThere);
  if (isThere) a(count);
  if (count < 0) throw DataError("a route has ", count, " stops");
  if (!isThere || count > MaxCompositeWaypoints) return compositeWaypoints.reset();
  compositeWaypoints.emplace(std::move(compositeWaypoints).value_or(std::vector<int>())).resize(count);
  for (int& id : *compositeWaypoints) a(id);
}

void LogicSetProjectileWaypointCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  int version = 1;
  a(version, m_projectileParentShipId, m_staticObjectId);
}
