#include "logic/core/globals.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/gendata.h"
#include "logic/world/planetdata.h"

/// Each member from the row of its name.
template <class... Members>
static void Read(const CsvTable& table, const std::vector<std::string_view>& names, Members&... members) {
  auto name = names.begin();
  (table.GetRowByName(*name++).Get("Value", members), ...);
}
/// For constants that rules divide by.
template <class... Members>
static void CheckPositive(const CsvTable& table, const std::vector<std::string_view>& names, Members... members) {
  auto name = names.begin();
  (table.GetRowByName(*name++).CheckPositive("Value", members), ...);
}
#define READ_ROWS(...) Read(table, Split(#__VA_ARGS__, ", "), __VA_ARGS__)
#define CHECK_POSITIVE(...) CheckPositive(table, Split(#__VA_ARGS__, ", "), __VA_ARGS__)
#define READ(names) READ_ROWS(names)  // lists unfold on the way

void LogicGlobals::Load(const CsvTable& table) {
  READ(GLOBAL_NUMBERS);
  READ(GLOBAL_FLAGS);
  READ(GLOBAL_TEXTS);
  READ(GLOBAL_LISTS_OF_TEXTS);
  READ(GLOBAL_LISTS_OF_NUMBERS);
  READ(MaxHydroStoredInAsteroid);

  const auto readEach = [&](std::string_view prefix, auto& numbers, const auto& suffixes) {
    for (size_t i = 0; i < numbers.size(); ++i) table.GetRowByName(Text(prefix, suffixes[i])).Get("Value", numbers[i]);
  };
  constexpr int places[] = {0, 1, 2, 3};
  readEach("PremiumCurrencyTimeValue", m_timeToPremiumCurrencyTimeValues, places);
  readEach("PremiumCurrencyToTimePrice", m_timeToPremiumCurrencyCosts, places);
  readEach("CrystalCostForCredits_", CrystalCostForCredits, baseBCAmounts);
  readEach("CrystalCostForHydrogen_", CrystalCostForHydrogen, baseHydroAmounts);
  readEach("FleetAutomateInterval", FleetAutomateInterval, places);

  const auto check = [&](std::string_view name, bool isSound, std::string_view reason) {
    if (!isSound) table.GetRowByName(name).Refuse("Value", reason);
  };
  std::vector<int> offset;
  table.GetRowByName("BomberLaunchOffsetV").Get("Value", offset);
  check("BomberLaunchOffsetV", offset.size() >= 2, "has to be x!y");
  BomberLaunchOffsetV = {offset[0], offset[1]};
  check("CorporationScoreDividers",
        !CorporationScoreIntervals.empty() && CorporationScoreIntervals.size() == CorporationScoreDividers.size(),
        "Bad data");
  for (size_t i = 1; i < 4; ++i)
    check(Text("PremiumCurrencyTimeValue", i),
          m_timeToPremiumCurrencyTimeValues[i] > m_timeToPremiumCurrencyTimeValues[i - 1], "has to rise");
  CHECK_POSITIVE(TicksPerSecond, SubticksPerTick, SubTicksPerTurn, SubticksPerCheckpoint, DockAngleIncrement,
                 STPeriodTicks, ShipmentsPeriod, NewAutoShipmentSameOutpostWeightFactor,
                 DistanceToClickConversionFactor, WhiteStarParticleSlowdown);
  table.GetRowByName("CrystalCostForCredits_1000000").CheckPositive("Value", CrystalCostForCredits[4]);
  check("SubticksPerTick", 1000 % (TicksPerSecond * SubticksPerTick) == 0, "a second has to have whole subticks");
  MaxDockAngleIndex = 360 / DockAngleIncrement;
}

int LogicGlobals::MaxRedStarLevel() const { return LogicDataTables::Instance->GetRedStarGenData()->m_levels - 1; }

/// Rises evenly between the amounts, and stays the same below the first and above the last.
template <size_t Count>
static int GetPrice(int amount, const std::array<int, Count>& amounts, const std::array<int, Count>& prices) {
  if (amount < 1) return 0;
  if (amount <= amounts[0]) return prices[0];
  for (size_t i = 1; i < Count; ++i)
    if (amount < amounts[i])
      return prices[i - 1] +
             int(int64_t(amount - amounts[i - 1]) * (prices[i] - prices[i - 1]) / (amounts[i] - amounts[i - 1]));
  return prices.back();
}

int LogicGlobals::GetNumPremiumCurrencyForTime(int timeInSeconds) const {
  return GetPrice(timeInSeconds, m_timeToPremiumCurrencyTimeValues, m_timeToPremiumCurrencyCosts);
}
/// Storages outgrow the list. Above it, ten times as much costs as many times more as in its last step.
int LogicGlobals::GetNumPremiumCurrencyForBC(int bcAmount) const {
  if (bcAmount <= baseBCAmounts.back()) return GetPrice(bcAmount, baseBCAmounts, CrystalCostForCredits);
  return int(int64_t(GetNumPremiumCurrencyForBC(bcAmount / 10)) * CrystalCostForCredits[5] / CrystalCostForCredits[4]);
}
int LogicGlobals::GetNumPremiumCurrencyForFuel(int hydrogenAmount) const {
  return GetPrice(hydrogenAmount, baseHydroAmounts, CrystalCostForHydrogen);
}

static const LogicDataTables::PlanetLevelEntry& GetPlanetLevel(int level) {
  const auto& table = LogicDataTables::Instance->m_planetLevelsTable;
  return table[std::clamp(level, 0, int(table.size()) - 1)];
}

int LogicGlobals::GetPlanetUpgradeTime(int level) const { return GetPlanetLevel(level).TimeToUpgrade; }
int LogicGlobals::GetCrystalsWeight(int level) const { return GetPlanetLevel(level).CrystalsWeight; }
int LogicGlobals::GetCostForPlanetUpgrade(int level) const { return level < 0 ? 0 : GetPlanetLevel(level).Cost; }
int LogicGlobals::GetXPAwardForPlanetLevel(int level) const { return level < 0 ? 0 : GetPlanetLevel(level).XPAward; }

#define OF_PLANET(Getter, Column, Modifier)                                     \
  int LogicGlobals::Getter(int level, const LogicPlanetData& pData) const {     \
    return level < 0 ? 0 : GetPlanetLevel(level).Column * pData.Modifier / 100; \
  }
OF_PLANET(GetBCStorageForPlanet, CRStorage, CreditStorageModifier)
OF_PLANET(GetBCIncomePerHrForPlanet, CRIncome, CreditIncomeModifier)
OF_PLANET(GetFuelStorageForPlanet, FuelStorage, FuelStorageModifier)
OF_PLANET(GetFuelIncomePerHrForPlanet, FuelIncome, FuelIncomeModifier)
OF_PLANET(GetShipmentCRValuePerDay, ShipmentsCRValuePerDay, CreditShipmentModifier)
OF_PLANET(GetShipmentHydroValuePerDay, ShipmentsHydroValuePerDay, FuelShipmentModifier)
