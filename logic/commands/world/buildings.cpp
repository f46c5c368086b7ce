#include "logic/commands/world/buildings.h"

void LogicBuySpaceBuildingCommand::Io(Wire& a) {
  LogicCreditsCostCommand::Io(a);
  a(m_x, m_y, m_secondX, m_secondY, m_buildingDataIndex, m_builderPlanetId);
}

void LogicCommandMoveBuilding::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  a(m_buildingId, m_newPosX, m_newPosY);
}

void LogicCancelBuildingConstructionCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  a(buildingId);
}

void LogicUpgradeBuildingCommand::Io(Wire& a) {
  LogicCreditsCostCommand::Io(a);
  a(m_upgradeObjectId);
}

void LogicSpeedUpConstructionCommand::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_buildingObjectId);
}

void LogicSpeedUpProductionCommand::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_planetObjectId);
}

void LogicCommandSetTimeModulatorActive::Io(Wire& a) {
  LogicCommand::Io(a);
  a(m_buildingId, m_active);
}

void LogicCommandActivateShipmentTeleport::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  a(m_sectorQ, m_sectorR, m_relayObjectID);
}

void LogicCommandLinkWarpGateHubs::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  a(m_sourceObjectId, m_targetObjectId);
}
