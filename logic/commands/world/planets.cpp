#include "logic/commands/world/planets.h"

void LogicColonizePlanetCommand::Io(Wire& a) {
  LogicCreditsCostCommand::Io(a);
  a(m_planetId);
}

void LogicUpgradePlanetCommand::Io(Wire& a) {
  LogicCreditsCostCommand::Io(a);
  a(m_planetId);
}

void LogicSpeedUpPlanetUpgradeCommand::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(m_planetId);
}

void LogicUnlockSectorCommand::Io(Wire& a) {
  LogicCreditsCostCommand::Io(a);
  a(SectorQ, SectorR, buildingId);
}

void LogicCommandSpeedUpSectorUnlock::Io(Wire& a) {
  LogicPremiumCurrencyCostCommand::Io(a);
  a(buildingId);
}
