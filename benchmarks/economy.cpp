#include <cstdio>
#include <functional>
#include <map>

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/gendata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/ships/shipdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/planetdata.h"
#include "logic/world/sectordata.h"
#include "logic/world/spacebuildingdata.h"

// Plays the economy of a home star minute by minute: what does a player earn, pay and wait for? The player stays for
// the first hour and then comes four times a day for a quarter of an hour, delivers shipments, flies one red star each
// time, and always buys the cheapest thing there is. Flights and fights are averages; prices, times and income are the
// game's.

constexpr int Hour = 60, Day = 24 * Hour;  // in minutes
constexpr double Load = 0.6;               // how full transports fly

namespace {
/// A thing that has levels and is busy while it gets the next one.
template <class Row> struct Leveled {
  const Row* Data;
  int Level = -1, BusyUntil = 0;
};
struct Planet : Leveled<LogicPlanetData> {
  int Moons = 0;
  double Shipments = 0;  // that wait, also on the moons
};
struct Building : Leveled<LogicSpaceBuildingData> {
  double Shipments = 0;
};
struct Module : Leveled<LogicModuleData> {
  int InstalledLevel = -1;
  double Blueprints = 0;
};
}  // namespace

/// Something to buy now.
struct Offer {
  std::string Kind;
  int Price;
  std::function<void()> Buy;
};

namespace {
class Economy {
 public:
  int Now = 0;
  std::map<std::string, double> Earned, Spent;      // credits, by kind
  std::map<std::string, double> Gained, Used;       // hydrogen, by kind; also what found no room
  int Purchases = 0, Waiting = 0, LongestWait = 0;  // minutes in the game without buying
  int MinutesWithoutHydrogen = 0;
  std::vector<Planet> Planets;

  explicit Economy(bool hasMiners = true);
  void PlayMinute();
  int GetNumPlanets() const {
    return int(std::ranges::count_if(Planets, [](const Planet& p) { return p.Level >= 0; }));
  }
  int GetTopLevel() const { return std::ranges::max_element(Planets, {}, &Planet::Level)->Level + 1; }

 private:
  const bool m_hasMiners;
  double m_credits = Globals().StartingPlayerBCAmount, m_hydrogen = Globals().StartingPlayerFuelAmount;
  std::vector<Building> m_buildings;
  std::vector<Module> m_modules;
  int m_numSectors = 0, m_scannerBusyUntil = 0, m_designBusyUntil = 0, m_researchBusyUntil = 0, m_step = 0,
      m_numGoals = 0;
  Leveled<LogicCapitalShipData> m_designs[3];
  std::vector<int> m_ships[3];                                        // levels
  std::vector<std::pair<int, const LogicArtifactData*>> m_artifacts;  // when they are open

  bool IsOnline() const { return Now < Hour || (Now % Day >= 5 * Hour && Now % (5 * Hour) < 15); }
  int GetLevel(const LogicSpaceBuildingData* data) const;
  void Earn(const std::string& source, double credits, bool isLimited = true);
  void Gain(const std::string& source, double hydrogen);
  bool Use(const std::string& purpose, double hydrogen);
  void ExploreSector();
  void AddIncome();
  void DeliverShipments();
  void FinishGoals();
  void FlyRedStar();
  void UseModules();
  void OpenArtifacts();
  std::vector<Offer> GetOffers();
};
}  // namespace

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

Economy::Economy(bool hasMiners) : m_hasMiners(hasMiners) {
  ExploreSector();
  for (const LogicSpaceBuildingData& data : Tables().m_lstSpaceBuildingData)
    for (int i = 0; i < std::max(data.MaxOnOwnSolarSystem, 1) && data.CanBeBuilt; i += 1 + data.BuyInPairs)
      m_buildings.push_back({{&data}});
  for (const LogicModuleData& data : Tables().m_lstModuleData)
    if (!data.Hide) m_modules.push_back({{&data}});
  for (int i = 0; i < 3; ++i) m_designs[i] = {&Tables().m_lstShipData[i], 0};
  m_ships[0] = {0};
}

void Economy::PlayMinute() {
  AddIncome();
  OpenArtifacts();
  if (IsOnline()) {
    FinishGoals();
    if (Now % 15 == 5) {
      FlyRedStar();
      UseModules();
    }
    DeliverShipments();
    ++Waiting;
    for (bool isBuying = true; isBuying;) {
      const std::vector<Offer> offers = GetOffers();
      const auto cheapest = std::ranges::min_element(offers, {}, &Offer::Price);
      isBuying = cheapest != offers.end() && cheapest->Price <= m_credits;
      if (!isBuying) break;
      m_credits -= cheapest->Price;
      Spent[cheapest->Kind] += cheapest->Price;
      cheapest->Buy();
      ++Purchases;
      Waiting = 0;
    }
    LongestWait = std::max(LongestWait, Waiting);
  }
  ++Now;
}

int Economy::GetLevel(const LogicSpaceBuildingData* data) const {
  int level = -1;
  for (const Building& building : m_buildings)
    if (building.Data == data) level = std::max(level, building.Level);
  return level;
}

void Economy::Earn(const std::string& source, double credits, bool isLimited) {
  double storage = 0;
  for (const Planet& planet : Planets) storage += Globals().GetBCStorageForPlanet(planet.Level, *planet.Data);
  if (isLimited) credits = std::clamp(storage - m_credits, 0.0, credits);
  m_credits += credits;
  Earned[source] += credits;
}

void Economy::Gain(const std::string& source, double hydrogen) {
  m_hydrogen += hydrogen;
  Gained[source] += hydrogen;
}

bool Economy::Use(const std::string& purpose, double hydrogen) {
  if (m_hydrogen < hydrogen) return false;
  m_hydrogen -= hydrogen;
  Used[purpose] += hydrogen;
  return true;
}

void Economy::ExploreSector() {
  const LogicYellowStarSectorData& sector = Tables().m_lstYellowStarSectors.at(m_numSectors++);
  for (size_t i = 0; i < sector.PlanetTypes.size(); ++i)
    Planets.push_back(
        {{Tables().GetPlanetByName(sector.PlanetTypes[i])}, sector.NumMoons.empty() ? 0 : sector.NumMoons[i]});
}

void Economy::AddIncome() {
  double income = 0, storage = 0, belts = 0;
  for (Planet& planet : Planets) {
    income += Globals().GetBCIncomePerHrForPlanet(planet.Level, *planet.Data) / 60.0;
    Gain("planets", Globals().GetFuelIncomePerHrForPlanet(planet.Level, *planet.Data) / 60.0);
    storage += Globals().GetFuelStorageForPlanet(planet.Level, *planet.Data);
    if (planet.Level < 0) continue;
    const double shipments = (1 + planet.Moons) * planet.Data->ShipmentsPerHour / 6000.0;
    planet.Shipments = std::min(planet.Shipments + shipments, (1.0 + planet.Moons) * planet.Data->MaxShipments);
  }
  Earn("income", income);
  for (Building& building : m_buildings)
    if (building.Level >= 0 && building.Data->TotalShipmentCRPerDay[0])
      building.Shipments = std::min(building.Shipments + 1 / 60.0, double(Globals().MaxNumTradeJobsForSpaceStation));

  // Miners work on while the player is away, as long as the belts last.
  for (int i = 0; i < m_numSectors; ++i) belts += Tables().m_lstYellowStarSectors[i].HydrogenPerDay / double(Day);
  double mined = 0;
  for (int level : m_ships[1]) mined += 0.5 * 100 * 60 / m_designs[1].Data->MiningPeriod[level];
  Gain("mining", std::min(mined, belts));
  if (storage > 0) m_hydrogen = std::min(m_hydrogen, storage);
}

void Economy::DeliverShipments() {
  const double tripsPerMinute = GetNumPlanets() < 2 ? 3 : 0.7;  // at first there are only moons to fly to
  double capacity = 0, fuel = 0;
  for (int level : m_ships[0]) {
    capacity += m_designs[0].Data->_JobCapacity[level] * Load * tripsPerMinute;
    if (m_step > LogicTutorialStepData::GetTutorialStepForConsumingFuel())
      fuel += m_designs[0].Data->FuelUsePer5000Distance[level];
  }
  if (m_hydrogen < fuel) {
    ++MinutesWithoutHydrogen;
    return;
  }
  double left = capacity;
  const auto deliver = [&](double& shipments, double creditsPerDay, double shipmentsPerHour) {
    const double delivered = std::min(shipments, left);
    shipments -= delivered;
    left -= delivered;
    Earn("shipments", delivered * creditsPerDay / 24 / shipmentsPerHour);
  };
  for (Planet& planet : Planets)
    deliver(planet.Shipments, Globals().GetShipmentCRValuePerDay(planet.Level, *planet.Data), 1 + planet.Moons);
  for (Building& building : m_buildings)
    if (building.Level >= 0) deliver(building.Shipments, building.Data->TotalShipmentCRPerDay[building.Level], 1);
  Use("flights", fuel * (1 - left / capacity));
}

/// A step of the tutorial takes a minute, and an objective a day.
void Economy::FinishGoals() {
  if (const auto* step = LogicTutorialStepData::GetTutorialStepData(m_step)) {
    ++m_step;
    Earn("goals", step->BCReward);
    Gain("goals", step->FuelReward);
  }
  if (Now % Day != 5 * Hour) return;
  const auto& goals = Tables().m_lstPlayerGoals;
  const LogicPlayerGoalData& goal = goals[m_numGoals % goals.size()];
  const int level = m_numGoals++ / int(goals.size());
  Earn("goals", goal.CRRewardPerDay[level]);
  Gain("goals", goal.FuelRewardPerDay[level]);
}

/// Brings home as many artifacts as a transport carries.
void Economy::FlyRedStar() {
  const int level = GetLevel(Tables().GetRedStarScanner()) + 1;
  if (level < 1 || m_ships[2].empty() || GetLevel(Tables().GetResearchStation()) < 0) return;
  int cost = Tables().GetRedStarGenData()->HydrogenSearchCost[level];
  for (int i : {0, 2}) cost += m_designs[i].Data->JumpFuelCosts[m_designs[i].Level];
  if (!Use("red stars", cost)) return;
  const LogicArtifactData& artifact = Tables().m_lstArtifactData[level * 3 - 2];
  for (int i = m_designs[0].Data->_JobCapacity[m_designs[0].Level] / artifact.SlotsUsed; i > 0; --i) {
    const size_t slots = Tables().GetResearchStation()->ResearchSlots;
    const int start = m_artifacts.size() < slots ? Now : m_artifacts.end()[-int(slots)].first;
    m_artifacts.emplace_back(start + artifact.TimeToResearch / 60, &artifact);
  }
}

/// Each of those that are pressed, once a visit.
void Economy::UseModules() {
  for (const Module& module : m_modules)
    if (module.InstalledLevel >= 0) Use("modules", module.Data->ActivationFuelCost[module.InstalledLevel]);
}

void Economy::OpenArtifacts() {
  while (!m_artifacts.empty() && m_artifacts.front().first <= Now) {
    const LogicArtifactData& artifact = *m_artifacts.front().second;
    m_artifacts.erase(m_artifacts.begin());
    Earn("artifacts", (artifact.CreditsMin + artifact.CreditsMax) / 2.0);
    Gain("artifacts", (artifact.HydrogenMin + artifact.HydrogenMax) / 2.0);
    for (int i = 0; i < 2; ++i) {  // blueprints go to the modules that have the fewest
      Module* fewest = nullptr;
      for (Module& module : m_modules)
        if (module.Data->AwardLevel <= artifact.MaxModuleLevelToAward &&
            (!fewest || module.Blueprints < fewest->Blueprints))
          fewest = &module;
      const int award = fewest->Data->AwardLevel;
      fewest->Blueprints += (artifact.BlueprintsMin[award] + artifact.BlueprintsMax[award]) / 2.0;
    }
  }
}

std::vector<Offer> Economy::GetOffers() {
  std::vector<Offer> offers;
  const auto offer = [&](std::string kind, int price, int seconds, int* busyUntil, std::function<void()> buy) {
    if (busyUntil && Now < *busyUntil) return;
    offers.push_back({kind, price, [=, this] {
                        if (busyUntil) *busyUntil = Now + seconds / 60;
                        buy();
                      }});
  };
  for (Planet& planet : Planets) {
    const int level = planet.Level + 1;
    const auto& prices = Tables().m_colonizePricesTable;
    const int price =
        level ? Globals().GetCostForPlanetUpgrade(level) : prices[std::min<size_t>(GetNumPlanets(), prices.size() - 1)];
    if (level < planet.Data->MaxUpgradeLevel)
      offer("planets", price, Globals().GetPlanetUpgradeTime(level), &planet.BusyUntil, [&planet] {
        ++planet.Level;
        planet.Shipments += Globals().PlanetUpgradeShipmentRefreshPeriods * (1 + planet.Moons);
      });
  }
  for (Building& building : m_buildings) {
    const int level = building.Level + 1;
    if (level < building.Data->m_levels && GetTopLevel() >= building.Data->RequiredPlanetLevel)
      offer("buildings", building.Data->m_costs[level], building.Data->m_ConstructionTimeSeconds[level],
            &building.BusyUntil, [&building] { ++building.Level; });
  }

  const LogicSpaceBuildingData& scanner = *Tables().GetShortRangeScanner();
  const int scannerLevel = m_numSectors / 4;  // each one finds so many
  if (m_numSectors < int(Tables().m_lstYellowStarSectors.size()) && scannerLevel <= GetLevel(&scanner))
    offer("sectors", scanner.SectorUnlockCost[scannerLevel], scanner.SectorUnlockTime[scannerLevel],
          &m_scannerBusyUntil, [this] { ExploreSector(); });

  const size_t numShips = m_ships[0].size() + m_ships[1].size() + m_ships[2].size();
  const int yard = GetLevel(Tables().GetShipyard());
  for (int i = 0; i < 3; ++i) {
    if (i == 1 && !m_hasMiners) continue;
    auto& [data, level, busyUntil] = m_designs[i];
    if (level + 1 < data->m_levels && yard >= 0)
      offer("ships", data->DesignUpgradeCost[level + 1], data->DesignUpgradeTime[level + 1], &m_designBusyUntil,
            [&level] { ++level; });
    const size_t share[] = {5, 3, 2};  // of ten ships
    if (yard >= 0 && numShips < size_t(Tables().GetShipyard()->ShipyardCapacity[yard]) &&
        m_ships[i].size() * 10 <= share[i] * numShips)
      offer("ships", data->BuildCost[level], 0, nullptr, [this, i, &level] { m_ships[i].push_back(level); });
    for (int& ship : m_ships[i])
      if (ship < level) offer("ships", data->BuildCost[level], 0, nullptr, [&ship, &level] { ship = level; });
  }

  for (Module& module : m_modules) {
    const LogicModuleData& data = *module.Data;
    if (module.Level < 0 && module.Blueprints >= 1) module.Level = 0;
    if (const int next = module.Level + 1;
        next > 0 && next < data.m_levels && module.Blueprints >= data.UnlockBlueprints[next])
      offer("modules", data.UnlockPrice[next], data.UnlockTime[next], &m_researchBusyUntil,
            [&module] { ++module.Level; });
    if (module.InstalledLevel < module.Level)  // a fleet has room for about two of each
      offer("modules", 2 * data.BCCost[module.Level], 0, nullptr, [&module] { module.InstalledLevel = module.Level; });
  }
  return offers;
}

/// Prints a figure and what it should be at least, or at most for a time.
static void Print(const std::string& name, double value, const char* unit, double aim) {
  std::printf("%s %.0f %s %.0f\n", name.c_str(), value, unit, aim);
}

static double Sum(const std::map<std::string, double>& amounts) {
  double sum = 0;
  for (const auto& [kind, amount] : amounts) sum += amount;
  return sum;
}

int main() {
  LogicConfig::DataFolder = "LogicData";
  LogicDataTables::LoadAll();
  Economy economy, withoutMiners(false);
  economy.PlayMinute();
  Print("first_minute_purchases", economy.Purchases, "purchases", 2);
  while (economy.Now < Hour) economy.PlayMinute();
  Print("first_hour_purchases", economy.Purchases, "purchases", 20);
  Print("first_hour_longest_wait", economy.LongestWait, "min", 15);

  // The week that ends with the day
  const struct {
    int Day, Planets, Income, Purchases, LongestWait, HydrogenUsed;
  } aims[] = {{7, 8, 250000, 20, 15, 30},     {14, 10, 500000, 15, 15, 30},   {30, 14, 900000, 8, 15, 30},
              {60, 20, 1800000, 6, 30, 40},   {90, 25, 2500000, 4, 30, 40},   {180, 27, 4000000, 2, 75, 40},
              {300, 27, 7000000, 1, 120, 40}, {540, 27, 12000000, 0, 240, 40}};
  for (const auto& aim : aims) {
    while (economy.Now < (aim.Day - 7) * Day) economy.PlayMinute();
    const Economy before = economy;
    economy.LongestWait = 0;
    while (economy.Now < aim.Day * Day) economy.PlayMinute();
    const double spent = Sum(economy.Spent) - Sum(before.Spent);
    const double modules =
        economy.Spent["modules"] - (before.Spent.contains("modules") ? before.Spent.at("modules") : 0);
    const std::string day = Text("day_", aim.Day, "_");
    Print(day + "planets", economy.GetNumPlanets(), "planets", aim.Planets);
    Print(day + "income", (Sum(economy.Earned) - Sum(before.Earned)) / 7, "credits/day", aim.Income);
    Print(day + "purchases", (economy.Purchases - before.Purchases) / 7.0, "purchases/day", aim.Purchases);
    Print(day + "modules", 100 * modules / spent, "%_of_spending", 50);
    Print(day + "longest_wait", economy.LongestWait, "min", aim.LongestWait);
    Print(day + "hydrogen_used",
          100 * (Sum(economy.Used) - Sum(before.Used)) / (Sum(economy.Gained) - Sum(before.Gained)), "%_of_income",
          aim.HydrogenUsed);
  }
  Print("without_hydrogen", economy.MinutesWithoutHydrogen, "min", 0);
  while (withoutMiners.Now < 7 * Day) withoutMiners.PlayMinute();
  Print("first_week_without_miners_or_hydrogen", withoutMiners.MinutesWithoutHydrogen, "min", 120);
}
