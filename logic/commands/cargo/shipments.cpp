#include "logic/commands/cargo/shipments.h"

void LogicLoadJobOnFleetCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_fleetId, m_outpostId, m_jobUid, m_outpostOwnerId, m_passedPlayerValidation);
}

void LogicUnloadJobFromFleetCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_fleetId, m_jobUID, m_outpostId, m_outpostOwnerId, m_passedPlayerValidation);
}

void LogicRefreshTradeJobsNowCommand::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_staticObjectId, m_calculatedCreditsGiven);
}
