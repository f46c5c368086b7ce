#include "logic/commands/jumps/serverjumps.h"

void LogicAddIncomingJumpFleetCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_fleetData);
}

void LogicSetJumpgateTargetSolarSystemId::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_jumpgateOwnerPlayerId, m_targetSolarSystemId);
}

void LogicSetPlayerAccessToSolarSystemCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_playerToAddAccessTo, m_originSolarSystemId);
}

void LogicClearPlayerPresenceCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(playerToRemoveId);
}

void LogicCommandStartJumpingShip::Io(Wire& a) {
  LogicCommand::Io(a);
  a(ShipIDs, m_allianceId);
}

void LogicAddNewRedStarPlayerCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_incomingPlayer, m_playerHomeSystemId, m_allianceId, m_redStarLevel);
}

void LogicCommandStartBlueStarSearch::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_committedShipId);
}

void LogicCommandJumpBlueStarCommittedShip::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_committedShipId, m_targetSolarSystemId);
}
