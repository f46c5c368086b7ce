#pragma once

#include "logic/commands/command.h"

/// Activates a module of a ship, on a target when it needs one.
class LogicCommandActivateModule : public CommandOfType<66, LogicFuelCostCommand> {
 public:
  LogicCommandActivateModule() = default;
  LogicCommandActivateModule(const LogicCapitalShip& ship, const LogicModule& module, const LogicGameObject* target);

  int m_fleetId = 0;
  int m_moduleId = 0;  // index of its row
  int m_targetObjectId = -1;

  void Io(Wire& a) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool CanBeScheduledAsFutureCommand() const override { return true; }
  bool CanScheduleNow(std::string& errorTid, LogicSolarSystem& ss) const override;
  void TakeCurrentPrice(LogicSolarSystem& ss) override;
  ScheduledCommandDisplayInfo client_GetScheduledCommandDisplayInfo(LogicSolarSystem& ss) const override;
  std::string debug_GetDescr() const override;

  static int GetActivationFuelCost(const LogicModule& module);
  /// Gives the reason when the target will not do, if there is one to tell.
  static bool ValidateTarget(LogicGameObject* target, LogicModule& module, LogicCapitalShip& ship,
                             std::string& errorTid);
  static bool IsValidSectorForShipmentDrone(const LogicSector& sector);
  static bool TestForEnemyObjectInRange(const LogicSector& sector, const LogicCapitalShip& ship, int distanceSq);
};

/// Fits a module into a ship's slot, or empties the slot.
class LogicInstallModuleCommand : public CommandOfType<41, AllowedInTutorial<LogicCreditsCostCommand>> {
 public:
  LogicInstallModuleCommand() = default;
  LogicInstallModuleCommand(const LogicCapitalShip& ship, const LogicModuleData* module, int slotIndex,
                            int upgradeLevel);

  int m_fleetId = 0;
  int m_moduleId = 0;  // index of its row, -1 = empty the slot
  int m_upgradeLevel = 0;
  int m_slotIndex = 0;

  void Io(Wire& a) override { Carry(a, m_fleetId, m_moduleId, m_upgradeLevel, m_slotIndex); }
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static bool CanUninstallModuleSlot(ModuleSlotType slotType);
};

/// Of a time when modules took time to install: always refused.
class LogicCommandFinishModuleNow : public CommandOfType<59, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicCommandFinishModuleNow() = default;
  LogicCommandFinishModuleNow(const LogicCapitalShip& ship, int slot);

  int m_fleetId = 0;
  int m_slotId = 0;

  void Io(Wire& a) override { Carry(a, m_fleetId, m_slotId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem&, int64_t /*playerId*/) override { return Refuse(); }
};
