#pragma once

#include "logic/commands/command.h"

/// Loads a shipment or an artifact onto a ship from where it is docked.
class LogicLoadJobOnFleetCommand : public CommandOfType<31, AllowedInTutorial<>> {
 public:
  LogicLoadJobOnFleetCommand() = default;
  LogicLoadJobOnFleetCommand(const LogicCapitalShip& ship, const LogicStaticObject& outpost,
                             const LogicTransportItem& item);

  int m_fleetId = 0;
  int m_outpostId = 0;
  int m_jobUid = 0;
  int64_t m_outpostOwnerId = 0;
  bool m_passedPlayerValidation = false;  // whether the player is linked with the owner: travels with it

  void Io(Wire& a) override { Carry(a, m_fleetId, m_outpostId, m_jobUid, m_outpostOwnerId, m_passedPlayerValidation); }
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Unloads a shipment or an artifact from a ship to where it is docked.
class LogicUnloadJobFromFleetCommand : public CommandOfType<55, AllowedInTutorial<>> {
 public:
  LogicUnloadJobFromFleetCommand() = default;
  LogicUnloadJobFromFleetCommand(const LogicCapitalShip& ship, const LogicStaticObject& outpost,
                                 const LogicTransportItem& item);

  int m_fleetId = 0;
  int m_jobUID = 0;
  int m_outpostId = 0;
  int64_t m_outpostOwnerId = 0;
  bool m_passedPlayerValidation = false;  // whether the player is linked with the owner: travels with it

  void Io(Wire& a) override { Carry(a, m_fleetId, m_jobUID, m_outpostId, m_outpostOwnerId, m_passedPlayerValidation); }
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Fetches new shipments for a planet or a trade station at once.
class LogicRefreshTradeJobsNowCommand : public CommandOfType<32, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicRefreshTradeJobsNowCommand() = default;
  LogicRefreshTradeJobsNowCommand(const LogicStaticObject& so, const LogicHumanPlayer& player);

  int m_staticObjectId = 0;
  int m_calculatedCreditsGiven = 0;

  void Io(Wire& a) override { Carry(a, m_staticObjectId, m_calculatedCreditsGiven); }
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static LogicPlanet* GetPlanet(const LogicStaticObject& so);  // also for its moon
  static int CalculateCreditYield(const LogicStaticObject& so);
  static int GetRefreshCost(int credits, const LogicHumanPlayer& player);
};
