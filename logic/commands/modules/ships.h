#pragma once

#include "logic/commands/command.h"
#include "logic/world/components/shipproductioncomponent.h"

/// Builds a ship: an empty one at a shipyard, or one with the modules of a design that went to a blue star.
class LogicCommandProduceShip : public CommandOfType<3, LogicCreditsCostCommand> {
 public:
  using Design = LogicShipProductionComponent::LogicPredeterminedShipType;

  LogicCommandProduceShip() = default;
  LogicCommandProduceShip(const LogicStaticObject& builder, const LogicCapitalShipData& ship, int cost, int shipLevel);
  LogicCommandProduceShip(const LogicSpaceBuilding& shipyard, const Design& design, int cost,
                          const LogicHumanPlayer& player);

  int m_builderId = 0;
  int m_shipId = 0;  // index of its row
  int m_shipLevel = 0;
  std::optional<Design> m_design;
  std::vector<int> m_moduleLevels;  // of the design's modules

  void Io(Wire& a) override;
  bool IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) override;
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static int GetShipCost(const LogicCapitalShipData& ship, const LogicHumanPlayer& player);
};

/// Heals a docked ship at once.
class LogicCommandRepairShipNow : public CommandOfType<73, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicCommandRepairShipNow() = default;
  explicit LogicCommandRepairShipNow(const LogicCapitalShip& ship);

  int m_shipId = 0;

  void Io(Wire& a) override { Carry(a, m_shipId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static int GetCost(const LogicCapitalShip& ship);
};

/// Of a time when each ship was upgraded by itself: always refused.
class LogicSpeedUpCapitalShipUpgradeCommand : public CommandOfType<36, LogicPremiumCurrencyCostCommand> {
 public:
  int m_fleetId = 0;

  void Io(Wire& a) override { Carry(a, m_fleetId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem&, int64_t /*playerId*/) override { return Refuse(); }
};
