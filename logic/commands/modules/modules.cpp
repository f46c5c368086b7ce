#include "logic/commands/modules/modules.h"

void LogicInstallModuleCommand::Io(Wire& a) {
  LogicCreditsCostCommand::Io(a);
  a(m_fleetId, m_moduleId, m_upgradeLevel, m_slotIndex);
}

void LogicCommandFinishModuleNow::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_fleetId, m_slotId);
}

void LogicCommandActivateModule::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  int version = 0;
  a(version, m_fleetId, m_moduleId, m_targetObjectId);
}
