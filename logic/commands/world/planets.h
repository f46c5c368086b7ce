#pragma once

#include "logic/commands/command.h"

/// Colonizes a planet at which one of the player's ships is docked.
class LogicColonizePlanetCommand : public CommandOfType<18, LogicCreditsCostCommand> {
 public:
  LogicColonizePlanetCommand() = default;
  LogicColonizePlanetCommand(const LogicPlanet& planet, const LogicHumanPlayer& player);

  int m_planetId = 0;

  void Io(Wire& a) override { Carry(a, m_planetId); }
  bool IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) override;
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Starts the next level of a planet.
class LogicUpgradePlanetCommand : public CommandOfType<5, LogicCreditsCostCommand> {
 public:
  LogicUpgradePlanetCommand() = default;
  LogicUpgradePlanetCommand(const LogicPlanet& planet, int bcCost);

  int m_planetId = 0;

  void Io(Wire& a) override { Carry(a, m_planetId); }
  bool IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Finishes a planet's upgrade at once.
class LogicSpeedUpPlanetUpgradeCommand : public CommandOfType<57, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicSpeedUpPlanetUpgradeCommand() = default;
  explicit LogicSpeedUpPlanetUpgradeCommand(const LogicPlanet& p);

  int m_planetId = 0;

  void Io(Wire& a) override { Carry(a, m_planetId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static int GetSpeedUpPlanetCost(const LogicPlanet& p);
};

/// Sends a scanner to reveal a sector beside its own.
class LogicUnlockSectorCommand : public CommandOfType<61, LogicCreditsCostCommand> {
 public:
  LogicUnlockSectorCommand() = default;
  LogicUnlockSectorCommand(const LogicSector& sector, const LogicSpaceBuilding& scanner);

  int SectorQ = 0, SectorR = 0;
  int buildingId = 0;

  void Io(Wire& a) override { Carry(a, SectorQ, SectorR, buildingId); }
  bool IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  /// The first sectors of a home have a price and a time of their own.
  static bool IsTutorial(const LogicSector& sector, const LogicSolarSystem& ss);
  /// The cheapest that has nothing to do, or none.
  static LogicSpaceBuilding* GetAvailableScannerToRevealSector(const LogicSolarSystem& ss, int64_t playerId,
                                                               const LogicSector& sector);
  static int GetCost(const LogicSector& sector, const LogicSolarSystem& ss);
  static int GetUnlockTime(const LogicSector& sector, const LogicSolarSystem& ss);  // seconds
};

/// Lets a scanner finish at once.
class LogicCommandSpeedUpSectorUnlock : public CommandOfType<65, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicCommandSpeedUpSectorUnlock() = default;
  explicit LogicCommandSpeedUpSectorUnlock(const LogicSpaceBuilding& scanner);

  int buildingId = 0;

  void Io(Wire& a) override { Carry(a, buildingId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static int GetPremiumCurrencyCost(const LogicSpaceBuilding& scanner);
};
