#include "logic/players/economy.h"

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savefields.h"

void LogicDailyNumbersReport::Initialize(int reportingPeriodInSeconds, int numPeriods) {
  ReportingPeriodInSeconds = reportingPeriodInSeconds;
  CurrentPeriodEndTimestamp = LogicTime::GetFutureTimestamp(reportingPeriodInSeconds);
  StoredNumbersPerPeriod.assign(numPeriods, 0);
}

void LogicDailyNumbersReport::UpdatePeriods() {
  const int64_t late = int64_t(LogicTime::GetCurrentTimestamp()) - CurrentPeriodEndTimestamp;
  if (late <= 0 || ReportingPeriodInSeconds < 1) return;
  const int64_t elapsed = late / ReportingPeriodInSeconds + 1;
  for (int64_t slot = int64_t(StoredNumbersPerPeriod.size()) - 1; slot >= 0; --slot)
    StoredNumbersPerPeriod[slot] = slot >= elapsed ? StoredNumbersPerPeriod[slot - elapsed] : 0;
  CurrentPeriodEndTimestamp = int(CurrentPeriodEndTimestamp + elapsed * ReportingPeriodInSeconds);
}

void LogicDailyNumbersReport::AddNumber(int amount, int timestamp) {
  UpdatePeriods();
  const int slot = timestamp == -1 ? 0 : LogicTime::GetSecondsSinceTimestamp(timestamp) / ReportingPeriodInSeconds;
  if (slot >= 0 && slot < int(StoredNumbersPerPeriod.size())) StoredNumbersPerPeriod[slot] += amount;
}

int LogicDailyNumbersReport::GetNumberAtSlot(int index) {
  if (index < 0 || index >= int(StoredNumbersPerPeriod.size())) return 0;
  UpdatePeriods();
  return StoredNumbersPerPeriod[index];
}

int LogicDailyNumbersReport::GetMaxValue() const {
  int value = 0;
  for (const int number : StoredNumbersPerPeriod) value = std::max(value, number);
  return value;
}

int LogicDailyNumbersReport::GetMinValue() const {
  int value = INT_MAX;
  for (const int number : StoredNumbersPerPeriod) value = std::min(value, number);
  return value;
}

void LogicDailyNumbersReport::Fields(SaveFields& f, LogicDailyNumbersReportSaveDataT& data) {
  f(StoredNumbersPerPeriod, data.StoredNumbers);
  f(CurrentPeriodEndTimestamp, data.NextPeriodTimestamp);
  f(ReportingPeriodInSeconds, data.ReportingPeriod);
  if (ReportingPeriodInSeconds < 1) Initialize();
}

/// The balance after an amount comes in or, below zero, goes out. What lies above the storage already stays.
static int GetNewBalance(int stored, int amount, bool respectMax, int max) {
  return std::clamp(LogicMath::AddUpToMax(stored, amount), 0, respectMax ? std::max(stored, max) : INT_MAX);
}

void LogicEconomyManager::AddBC(int amount, bool respectMax, bool recordAsIncome, bool removeFromSpent, int timestamp) {
  if (respectMax && MaxBCStorage == 0) return;
  m_StoredBC = GetNewBalance(m_StoredBC, amount, respectMax, MaxBCStorage);
  if (recordAsIncome) CreditIncomePerDayReport.AddNumber(amount, timestamp);
  else if (removeFromSpent) CreditSpendPerDayReport.AddNumber(-amount, timestamp);
  m_player.SetDirty();
}

void LogicEconomyManager::AddFuel(int amount, bool respectMax, bool recordAsIncome, bool removeFromSpend,
                                  int timestamp) {
  if (respectMax && MaxFuelStorage == 0) return;
  m_storedFuel = GetNewBalance(m_storedFuel, amount, respectMax, MaxFuelStorage);
  if (recordAsIncome) HydrogenIncomePerDayReport.AddNumber(amount, timestamp);
  else if (removeFromSpend) HydrogenSpendPerDayReport.AddNumber(-amount, timestamp);
  m_player.SetDirty();
}

bool LogicEconomyManager::SpendBC(int amount, bool recordAsExpenditure, int timestamp) {
  if (!LogicConfig::IsServer) return true;
  if (amount < 0 || m_StoredBC < amount) return false;
  m_StoredBC -= amount;
  if (recordAsExpenditure) CreditSpendPerDayReport.AddNumber(amount, timestamp);
  LogicCallbacks::Instance->LogDebugFormat("Player {0} Credit Spend: {1}", m_player.Id, amount);
  m_player.SetDirty();
  return true;
}

bool LogicEconomyManager::SpendFuel(int amount, bool recordAsExpenditure, int timestamp) {
  if (!LogicConfig::IsServer) return true;
  if (amount < 0 || m_storedFuel < amount) return false;
  m_storedFuel -= amount;
  if (recordAsExpenditure) HydrogenSpendPerDayReport.AddNumber(amount, timestamp);
  m_player.SetDirty();
  return true;
}

void LogicEconomyManager::GiveBackSpentFuel(int amount) {
  m_storedFuel = LogicMath::AddUpToMax(m_storedFuel, amount);
  m_player.SetDirty();
}

void LogicEconomyManager::SetBCIncomeForSolarSystem(int64_t solarSystemId, int newBCIncomePerHr, int maxBCStorage,
                                                    int newFuelPerHr, int maxFuelStorage, int planetsColonized,
                                                    int numShipsSupported) {
  if (solarSystemId != m_player.HomeSolarSystemId)
    return LogicCallbacks::Instance->LogErrorFormat(
        "SetBCIncomeForSolarSystem called for non home system id, ssid={0}, player={1}", solarSystemId, m_player.Id);
  const EconomyStatus status{newBCIncomePerHr, maxBCStorage,     newFuelPerHr,
                             maxFuelStorage,   planetsColonized, numShipsSupported};
  const auto known = m_economyStatusPerSolarSystem.find(solarSystemId);
  if (known != m_economyStatusPerSolarSystem.end() && known->second == status) return;
  m_economyStatusPerSolarSystem[solarSystemId] = status;
  RefreshTotals();
  m_player.SetDirty();
}

void LogicEconomyManager::RefreshTotals() {
  TotalBCChangePerHr = MaxBCStorage = TotalFuelChangePerHr = MaxFuelStorage = TotalPlanetsColonized = MaxFleetSlots = 0;
  for (const auto& [system, status] : m_economyStatusPerSolarSystem) {
    TotalBCChangePerHr += status.bcChangePerHr;
    MaxBCStorage += status.bcMaxStorage;
    TotalFuelChangePerHr += status.fuelChangePerHr;
    MaxFuelStorage += status.fuelMaxStorage;
    TotalPlanetsColonized += status.planetsColonized;
    MaxFleetSlots += status.numShipsSupported;
  }
}

int LogicEconomyManager::Client_GetSecondsRemainingForHourlyDrop() const {
  return m_player.Client_GetSecondsLeft(m_secondsRemainingForNextIncomeAdjustment);
}

int LogicEconomyManager::GetNextPlanetColonizeCost() const {
  const std::vector<int>& prices = LogicDataTables::Instance->m_colonizePricesTable;
  return prices.at(std::clamp(TotalPlanetsColonized, 0, int(prices.size()) - 1));
}

int LogicEconomyManager::GetMaxBSFuelRewardPerMatch() const {
  return MaxFuelStorage * Globals().BlueStar_HydroPctPerMatch / 100;
}

int LogicEconomyManager::GetMaxBSFuelRewardPerDay() const {
  return MaxFuelStorage * Globals().BlueStar_MaxHydroPerDayPct / 100;
}

void LogicEconomyManager::LoadDefault() {
  m_StoredBC = Globals().StartingPlayerBCAmount;
  m_storedFuel = Globals().StartingPlayerFuelAmount;
  CreateDailyNumbersReports();
}

void LogicEconomyManager::CreateDailyNumbersReports() {
  for (LogicDailyNumbersReport* report :
       {&CreditIncomePerDayReport, &HydrogenIncomePerDayReport, &CreditSpendPerDayReport, &HydrogenSpendPerDayReport})
    report->Initialize();
}

void LogicEconomyManager::Fields(SaveFields& f, LogicBCIncomeManagerSaveDataT& data) {
  f(m_StoredBC, data.StoredBC);
  f(m_storedFuel, data.StoredFuel);
  f(m_secondsRemainingForNextIncomeAdjustment, data.SecondsRemainingToNextBCAdjustment);
  f(ShipSlotsUsed, data.UsedFleetSlots);
  f.Map(m_economyStatusPerSolarSystem, data.EconomyStatuses, [&](int64_t& key, EconomyStatus& status, auto& row) {
    f(key, row.Key);
    f(status.bcChangePerHr, row.BcChangePerHr);
    f(status.bcMaxStorage, row.Bcmax);
    f(status.planetsColonized, row.PlanetsColonized);
    f(status.fuelChangePerHr, row.FuelChangePerHr);
    f(status.fuelMaxStorage, row.FuelMax);
    f(status.numShipsSupported, row.MaxShipsSupported);
  });

  const bool hasReports = data.CreditIncomePerDayReport && data.HydrogenIncomePerDayReport &&
                          data.CreditSpendPerDayReport && data.HydrogenSpendPerDayReport;
  if (f.IsLoading() && !hasReports) {
    CreateDailyNumbersReports();
  } else {
    f.Table(CreditIncomePerDayReport, data.CreditIncomePerDayReport);
    f.Table(HydrogenIncomePerDayReport, data.HydrogenIncomePerDayReport);
    f.Table(CreditSpendPerDayReport, data.CreditSpendPerDayReport);
    f.Table(HydrogenSpendPerDayReport, data.HydrogenSpendPerDayReport);
  }

  if (!f.IsLoading()) return;
  if (LogicConfig::IsServer)
    std::erase_if(m_economyStatusPerSolarSystem,
                  [&](const auto& status) { return status.first != m_player.HomeSolarSystemId; });
  RefreshTotals();
}
