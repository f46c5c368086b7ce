#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "logic/fwd.h"

/// Totals of the last days or other periods. Slot 0 is the current one.
class LogicDailyNumbersReport {
 public:
  int ReportingPeriodInSeconds = 86400;
  int CurrentPeriodEndTimestamp = -1;
  std::vector<int> StoredNumbersPerPeriod;

  void Initialize(int reportingPeriodInSeconds = 86400, int numPeriods = 7);
  void UpdatePeriods();
  /// Into the period that held the timestamp; -1 is now.
  void AddNumber(int amount, int timestamp = -1);
  int GetNumberAtSlot(int index);
  int GetMaxValue() const;
  int GetMinValue() const;
  void Fields(SaveFields& f, struct LogicDailyNumbersReportSaveDataT& data);
};

/// A player's credits (BC) and hydrogen (fuel), what his home system earns and stores, and what he earned and spent
/// each day. Only the server spends: on the client every spend succeeds without a change, until the server sends the
/// player again.
class LogicEconomyManager {
 public:
  explicit LogicEconomyManager(LogicHumanPlayer& player) : m_player(player) {}

  /// What a star system gives its owner.
  struct EconomyStatus {
    int bcChangePerHr = 0, bcMaxStorage = 0;
    int fuelChangePerHr = 0, fuelMaxStorage = 0;
    int planetsColonized = 0, numShipsSupported = 0;
    friend bool operator==(const EconomyStatus&, const EconomyStatus&) = default;
  };

  static constexpr int InitialFleetSize = 1;

  int m_StoredBC = 0, m_storedFuel = 0;
  std::map<int64_t, EconomyStatus> m_economyStatusPerSolarSystem;
  int ShipSlotsUsed = InitialFleetSize;
  int m_secondsRemainingForNextIncomeAdjustment = 0;  // when the server last sent the player

  // The sums of the systems
  int TotalBCChangePerHr = 0, MaxBCStorage = 0;
  int TotalFuelChangePerHr = 0, MaxFuelStorage = 0;
  int TotalPlanetsColonized = 0, MaxFleetSlots = 0;

  LogicDailyNumbersReport CreditIncomePerDayReport, HydrogenIncomePerDayReport;
  LogicDailyNumbersReport CreditSpendPerDayReport, HydrogenSpendPerDayReport;

  int GetStoredBC() const { return m_StoredBC; }
  int GetStoredFuel() const { return m_storedFuel; }
  void AddBC(int amount, bool respectMax, bool recordAsIncome, bool removeFromSpent, int timestamp = -1);
  void AddFuel(int amount, bool respectMax, bool recordAsIncome, bool removeFromSpend, int timestamp = -1);
  bool SpendBC(int amount, bool recordAsExpenditure = true, int timestamp = -1);
  bool SpendFuel(int amount, bool recordAsExpenditure = true, int timestamp = -1);
  void GiveBackSpentFuel(int amount);

  void SetBCIncomeForSolarSystem(int64_t solarSystemId, int newBCIncomePerHr, int maxBCStorage, int newFuelPerHr,
                                 int maxFuelStorage, int planetsColonized, int numShipsSupported);
  void RefreshTotals();
  int Client_GetSecondsRemainingForHourlyDrop() const;
  int GetNextPlanetColonizeCost() const;
  int GetMaxBSFuelRewardPerMatch() const;
  int GetMaxBSFuelRewardPerDay() const;

  void LoadDefault();
  void CreateDailyNumbersReports();
  void Fields(SaveFields& f, struct LogicBCIncomeManagerSaveDataT& data);

 private:
  LogicHumanPlayer& m_player;
};
