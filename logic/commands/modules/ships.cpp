#include "logic/commands/modules/ships.h"

void LogicCommandRepairShipNow::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_shipId);
}

void LogicSpeedUpCapitalShipUpgradeCommand::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_fleetId);
}

void LogicCommandProduceShip::Io(Wire& a) {
  LogicCreditsCostCommand::Io(a);
  a(m_builderId, m_shipId, m_shipLevel, m_design);
  if (m_design) a(m_moduleLevels);
}
