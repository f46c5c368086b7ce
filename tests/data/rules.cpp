#include <doctest/doctest.h>

#include <cmath>
#include <set>
#include <utility>

#include "logic/core/datatables.h"
#include "logic/core/languagedata.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/gendata.h"
#include "logic/players/achievementdata.h"
#include "logic/players/alliancedata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/storedata.h"
#include "logic/ships/groupdata.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/stationdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/planetdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/sectordata.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/stardata.h"
#include "logic/world/staticobjectnamesdata.h"

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

/// Names the row in the messages of failed checks.
#define FOR_EACH(row, rows)    \
  for (const auto& row : rows) \
    if (INFO(row.m_name); true)

static bool IsRising(const auto& values) {
  return std::ranges::adjacent_find(values, std::greater_equal()) == values.end();
}

/// What all planets of a home star store together when each has a number of levels.
static int GetCreditStorage(int numLevels) {
  int storage = 0;
  for (const LogicYellowStarSectorData& sector : Tables().m_lstYellowStarSectors)
    for (const std::string& name : sector.PlanetTypes) {
      const LogicPlanetData& planet = *Tables().GetPlanetByName(name);
      storage += Globals().GetBCStorageForPlanet(std::min(numLevels, planet.MaxUpgradeLevel) - 1, planet);
    }
  return storage;
}

TEST_CASE("nothing costs more than a player can store") {
  const int storage = GetCreditStorage(INT_MAX);
  FOR_EACH(building, Tables().m_lstSpaceBuildingData) CHECK(std::ranges::max(building.m_costs) <= storage);
  FOR_EACH(ship, Tables().m_lstShipData) CHECK(std::ranges::max(ship.DesignUpgradeCost) <= storage);
  FOR_EACH(module, Tables().m_lstModuleData) {
    CHECK(std::ranges::max(module.UnlockPrice) <= storage);
    CHECK(std::ranges::max(module.BCCost) <= storage);
  }
}

TEST_CASE("planets can be paid for, and the first is free") {
  const auto& levels = Tables().m_planetLevelsTable;
  CHECK(Tables().m_colonizePricesTable[0] == 0);
  CHECK(std::ranges::is_sorted(Tables().m_colonizePricesTable));
  CHECK(Globals().StartingPlayerBCAmount <= levels[0].CRStorage);
  CHECK(Globals().StartingPlayerFuelAmount <= levels[0].FuelStorage);
  for (size_t level = 1; level <= 7; ++level) CHECK(levels[level].Cost <= levels[level - 1].CRStorage);
  for (size_t level = 8; level < levels.size(); ++level) CHECK(levels[level].Cost <= GetCreditStorage(int(level)));
  for (size_t level = 1; level < levels.size(); ++level) {  // each pays for itself, the last ones after a long time
    const auto &now = levels[level], &before = levels[level - 1];
    const int gainPerDay =
        24 * (now.CRIncome - before.CRIncome) + now.ShipmentsCRValuePerDay - before.ShipmentsCRValuePerDay;
    CHECK(now.Cost <= (level < 26 ? 365 : 500) * gainPerDay);
  }
  FOR_EACH(planet, Tables().m_lstPlanetData) {
    CHECK(!planet.ModelFolders.empty());
    CHECK(planet.ModelFolders.size() < 256);
    for (const auto& level : levels)
      for (int64_t value : {level.CRStorage, level.ShipmentsCRValuePerDay})
        CHECK(value * std::max(planet.CreditStorageModifier, planet.CreditShipmentModifier) <= INT_MAX);
  }
}

/// The least that the shipments of a fresh planet bring.
static int GetFirstShipments() {
  const int credits = Globals().GetShipmentCRValuePerDay(0, *Tables().GetPlanetByName("temperate")) / 24;
  return credits * (100 - Globals().ShipmentRewardFlunctuationPercent) / 100;
}

static int GetPrice(const LogicTutorialStepData& step) {
  const int param = step.IntParam;
  switch (step.MissionType) {
    case MissionType::ColonizePlanet: return Tables().m_colonizePricesTable[size_t(param - 1)];
    case MissionType::UpgradePlanet: return Globals().GetCostForPlanetUpgrade(param);
    case MissionType::RevealSector: return Globals().TutorialSectorCRCost;
    case MissionType::ConstructFleet: return param * Tables().GetShipByName(step.NameParam)->BuildCost[0];
    case MissionType::ConstructBuilding: return Tables().GetSpaceBuildingByName(step.NameParam)->m_costs[0];
    case MissionType::UpgradeBuilding: return Tables().GetSpaceBuildingByName(step.NameParam)->m_costs[param];
    default: return 0;
  }
}

/// Of all that a player lacks who has done the earlier ones.
static int GetPrice(const LogicPlayerGoalData& objective) {
  const LogicSpaceBuildingData &scanner = *Tables().GetRedStarScanner(), &station = *Tables().GetResearchStation();
  const LogicModuleData& module = Tables().m_lstModuleData[size_t(std::max(objective.ModuleReq, 0))];
  switch (objective.GoalType) {
    case PlayerGoalType::Tut_ExpandToNewSector:
      return Tables().GetShortRangeScanner()->SectorUnlockCost[0] + Tables().m_colonizePricesTable[2];
    case PlayerGoalType::Tut_DoRedStar:
      CHECK(scanner.RequiredPlanetLevel == 3);
      return Globals().GetCostForPlanetUpgrade(2) + scanner.m_costs[0];
    case PlayerGoalType::Tut_DoResearch: return station.m_costs[0] + module.UnlockPrice[0];
    case PlayerGoalType::Tut_DoInstallModule: return module.BCCost[0];
    default: return 0;
  }
}

TEST_CASE("each step of the tutorial brings what the next one costs, whatever else was bought") {
  int credits = Globals().StartingPlayerBCAmount;
  FOR_EACH(step, Tables().m_lstTutorialData) {
    if (step.MissionType == MissionType::WaitForResources)
      CHECK(Globals().StartingPlayerBCAmount + GetFirstShipments() >= step.IntParam);
    CHECK(credits >= GetPrice(step));
    credits = step.BCReward;
  }
  FOR_EACH(objective, Tables().m_lstPlayerGoals) {
    if (!objective.IsTutorial()) break;
    CHECK(credits >= GetPrice(objective));
    credits = objective.CRRewardPerDay[0] * objective.TimeLimitDays[0];
  }
}

TEST_CASE("levels of players and alliances rise") {
  std::vector<int> xp;
  for (const auto& level : Tables().m_xpTable) xp.push_back(level.XpRequired);
  CHECK(xp[0] == 0);
  CHECK(IsRising(xp));
  const auto& levels = Tables().m_lstAllianceLevels;
  for (auto column : {&LogicAllianceLevelData::RelicsRequired, &LogicAllianceLevelData::MaxMembers,
                      &LogicAllianceLevelData::PassiveIncomeModifier, &LogicAllianceLevelData::ArtifactYieldBonus})
    CHECK(std::ranges::is_sorted(levels, {}, column));
}

TEST_CASE("default badges and names are there") {
  const auto& icons = Tables().m_lstBadgeIconData;
  const auto& colors = Tables().m_lstBadgeColorData;
  CHECK((icons.size() <= 256 && icons[0].Layer == 0 && icons[1].Layer == 1));
  CHECK((colors.size() <= 256 && colors[0].Layer == 0 && colors[6].Layer == 1));
  FOR_EACH(icon, icons) CHECK(!icon.IconFile.empty());
  FOR_EACH(name, Tables().m_lstPlayerDefaultNamesData) {
    CHECK(GetUtf16Length(name.m_name) >= 3);
    CHECK(GetUtf16Length(name.m_name) <= Globals().MaxPlayerNameLength);
  }
}

TEST_CASE("buildings do one thing, and do it") {
  std::set<std::string> selected;
  FOR_EACH(step, Tables().m_lstTutorialData)
  if (step.MissionType == MissionType::UpgradeBuilding) selected.insert(step.NameParam);
  FOR_EACH(building, Tables().m_lstSpaceBuildingData) {
    CHECK(!(building.PrefabModel + building.Model).empty());
    const bool isGate = building.IsStargate || building.IsAllianceStargate || building.StarScannerType >= 0 ||
                        &building == Tables().GetWhiteStarScanner() || &building == Tables().GetDiplomacyCenter();
    CHECK(isGate == !building.StargateModel.empty());
    CHECK((!selected.contains(building.m_name) || !building.TID_CUSTOM_TUT_SELECT.empty()));
    // To cancel an upgrade would remove the whole building.
    CHECK((!building.CanCancelBuild || !building.DoesBuildingSupportMultipleLevels()));
    for (int level = 0; level < building.m_levels; ++level) {
      CHECK(building.TeleportShipmentActivationFragments[level] <= building.FragmentCapacity[level]);
      CHECK(int64_t(building.m_ConstructionTimeSeconds[level]) * Globals().TicksPerSecond <= INT_MAX);
    }
    CHECK(std::ranges::is_sorted(building.m_costs));
    CHECK(std::ranges::is_sorted(building.m_ConstructionTimeSeconds));
  }
  CHECK(Tables().GetRedStarScanner()->m_levels == Globals().MaxRedStarLevel());
  CHECK(Tables().GetShipyard()->ShipyardCapacity[0] >= 3);  // the tutorial builds so many
  CHECK(
      (Tables().GetShipyard()->RequiredPlanetLevel <= 2 && Tables().GetShortRangeScanner()->RequiredPlanetLevel <= 2));
}

/// The slots of a design, in order.
static std::vector<ModuleSlotType> GetSlots(const LogicCapitalShipData& ship) {
  std::vector<ModuleSlotType> slots;
  for (const auto& added : ship.NewModuleSlots) slots.insert(slots.end(), added.begin(), added.end());
  return slots;
}

TEST_CASE("ships can do what their kind is for") {
  const auto& ships = Tables().m_lstShipData;
  CHECK(ships.size() <= 256);
  CHECK((&ships[0] == Tables().GetTransportShip() && &ships[1] == Tables().GetMinerShip() &&
         &ships[2] == Tables().GetBattleship()));
  CHECK((ships[10].IsDrone && ships[10]._JobCapacity[0] > 0 && ships[12].IsDrone && ships[12].MiningPeriod[0] > 0));
  CHECK(ships[0]._JobCapacity[0] >= Globals().RelicSize);
  for (int period : ships[1].MiningPeriod) CHECK(period > 0);
  CHECK(IsRising(ships[2].BSScore));

  FOR_EACH(ship, ships) {
    CHECK(ship.CanBeBuilt == (ship.m_dataIndex < 3));
    CHECK(ship.ModelScale > 0);
    for (int time : ship.DesignUpgradeTime) CHECK((time > 0 || !ship.CanBeBuilt));
    CHECK((ship.InfluencePoints == 0 || !ship.CanBeBuilt));
    CHECK((ship.ShipAIHandler == 0 || (ship.ShipAIHandler >= 4 && ship.ShipAIHandler <= 12)));
    CHECK((ship.ShipAIHandler != 12 || ship.AIUpdateIntervalSeconds >= 2));
    CHECK((!ship.IsCombatShip || (ship.BSPenaltyPerSec[0] > 0 && ship.BSPenaltyPerSecOnSector[0] > 0)));
    if (ship.OnDestroySpawnCount > 0) {
      REQUIRE(ship.OnDestroySpawn);
      CHECK(ship.OnDestroySpawn->m_dataIndex < ship.m_dataIndex);  // or it would go on for ever
      CHECK(ship.OnDestroySpawnMinRadius < ship.OnDestroySpawnMaxRadius);
    }

    // Of weapons and shields, only the first works. A module in a slot of another type is dropped.
    const std::vector<ModuleSlotType> slots = GetSlots(ship);
    CHECK(std::ranges::count(slots, ModuleSlotType::Weapon) <= 1);
    CHECK(std::ranges::count(slots, ModuleSlotType::Shield) <= 1);
    CHECK(std::ranges::count(slots, ModuleSlotType::MAX) == 0);
    REQUIRE(ship.InitialModules.size() <= slots.size());
    for (size_t i = 0; i < ship.InitialModules.size(); ++i) CHECK(ship.InitialModules[i]->SlotType == slots[i]);
  }
}

TEST_CASE("modules can be found, researched and used") {
  FOR_EACH(module, Tables().m_lstModuleData) {
    CHECK(IsRising(module.UnlockBlueprints));
    const bool isShield = module.SlotType == ModuleSlotType::Shield;
    CHECK(isShield == (module.ShieldStrength[0] > 0));
    for (int level = 0; level < module.m_levels; ++level) {
      CHECK(isShield == (module.ShieldStrength[level] > 0));
      if (module.ShieldRegenDelay)  // it mends by whole points a tick
        CHECK(module.ShieldStrength[level] % (module.TimeToFullyRegen * Globals().TicksPerSecond) == 0);
      CHECK((module.MaxImpulse[level] == 0 || module.MaxImpulse[level] > 100));
      for (int star = 0; star < 4; ++star)  // a cooldown that ends before the effect does would make it last for ever
        if (module.ActivationDelay[level] && module.m_name != "PhoenixShield")
          CHECK(module.GetEffectDurationx10(level, star) <= module.ActivationDelay[level] * 10);
      const int extension = module.RedStarLifeExtention[level];  // no ship alone keeps a red star for ever
      CHECK((extension == 0 || extension < module.ActivationDelay[level]));
      const int hydrogen =
          module.InstantHydrogenCollected[level] + module.MaxNewAsteroids[level] * module.HydroPerNewAsteroid[level];
      CHECK((hydrogen == 0 || hydrogen > 2 * module.ActivationFuelCost[level]));
      // Ships are disabled for whole seconds.
      CHECK((module.EffectDurationx10[level] % 10 == 0 || !(module.IsEMP || module.TeleportToClosestCombat)));
    }
    CHECK((module.AutoActivateHealth == 0 || module.ActivationPrep > 0));
    CHECK((!module.MineAllInSector || module.MiningSpeedModifierPct[0] > 0));
    CHECK(module.SpawnedShip < int(Tables().m_lstShipData.size()));
    CHECK((module.SpawnedShip < 0 ||
           (module.SpawnLifetime[0] > 0 && Tables().m_lstShipData[module.SpawnedShip].IsDrone)));
    for (int star : module.AllowedStarTypes) CHECK((star >= 0 && star <= 3));

    const auto awards = [&](const LogicArtifactData& artifact) {
      return artifact.MaxModuleLevelToAward >= module.AwardLevel &&
             (std::ranges::count(artifact.BlueprintTypes, module.SlotType) ||
              std::ranges::count(artifact.DirectModuleRefs, &module));
    };
    CHECK((module.DoNotAward || std::ranges::any_of(Tables().m_lstArtifactData, awards)));
  }
  const LogicModuleData& homeward = Tables().m_lstModuleData.at(22);
  for (int fuel : homeward.ActivationFuelCost) CHECK((fuel >= 1 && fuel < 6000));
}

/// What a player pays a module's next level for. Worth more where a value is higher, or where a wait or a price is
/// lower.
static std::vector<int> GetBenefits(const LogicModuleData& module, int level) {
  std::vector<int> benefits;
  for (const PerLevel<int> LogicModuleData::*value : {&LogicModuleData::EffectRadius,
                                                      &LogicModuleData::EffectDurationx10,
                                                      &LogicModuleData::ExtraTradeSlots,
                                                      &LogicModuleData::JobPayoutIncreasePercent,
                                                      &LogicModuleData::WaypointShipmentRewardBonus,
                                                      &LogicModuleData::SpeedIncreasePerShipment,
                                                      &LogicModuleData::TradeBurstShipmentBonus,
                                                      &LogicModuleData::TeleportShipments,
                                                      &LogicModuleData::TradeStationDeliverReward,
                                                      &LogicModuleData::MiningSpeedModifierPct,
                                                      &LogicModuleData::ExtraMineralStorage,
                                                      &LogicModuleData::HydroUploadPct,
                                                      &LogicModuleData::InstantHydrogenCollected,
                                                      &LogicModuleData::IncreaseSectorHydroPct,
                                                      &LogicModuleData::HydroPerNewAsteroid,
                                                      &LogicModuleData::BaseDPS,
                                                      &LogicModuleData::MaxDPS,
                                                      &LogicModuleData::AOEDamage,
                                                      &LogicModuleData::ShieldStrength,
                                                      &LogicModuleData::MirrorDamagePct,
                                                      &LogicModuleData::DamageReductionPct,
                                                      &LogicModuleData::RepairHullPointsPerSecond,
                                                      &LogicModuleData::UnityBoostPercent,
                                                      &LogicModuleData::TimeWarpFactor,
                                                      &LogicModuleData::SpeedIncrDuringActivation,
                                                      &LogicModuleData::MaxImpulse,
                                                      &LogicModuleData::RedStarLifeExtention,
                                                      &LogicModuleData::SpawnCapacity})
    benefits.push_back((module.*value)[level]);
  for (const PerLevel<int> LogicModuleData::*value :
       {&LogicModuleData::ActivationDelay, &LogicModuleData::FuelUseIncrease, &LogicModuleData::ActivationPrepWS,
        &LogicModuleData::ActivationPrepTicksPerItemOnTeleportTargetPlanet})
    benefits.push_back(-(module.*value)[level]);
  if (!module.SalvageHullPercent[level].empty()) benefits.push_back(module.SalvageHullPercent[level][0]);
  if (module.Projectile) benefits.push_back(module.Projectile->Damage[level]);
  if (module.SpawnedShip >= 0)
    benefits.push_back(Tables().m_lstShipData[size_t(module.SpawnedShip)].HydrogenCapacity[level]);
  return benefits;
}

TEST_CASE("every level of a module gives something that the one before does not") {
  FOR_EACH(module, Tables().m_lstModuleData)
  for (int level = 1; level < module.m_levels; ++level) {
    CAPTURE(level);
    const std::vector<int> before = GetBenefits(module, level - 1), now = GetBenefits(module, level);
    CHECK(!std::ranges::equal(now, before, std::less_equal()));
  }
}

TEST_CASE("a mining drone lives until it has filled up and delivered, in every star") {
  constexpr int FarthestWay = 2 * 8000;  // to its asteroids, and to a planet
  FOR_EACH(module, Tables().m_lstModuleData) {
    if (module.SpawnedShip < 0) continue;
    const LogicCapitalShipData& drone = Tables().m_lstShipData[size_t(module.SpawnedShip)];
    if (drone.MiningPeriod[0] == 0) continue;
    CHECK(drone.m_levels == module.m_levels);
    for (int level = 0; level < module.m_levels; ++level) {
      const int secondsToFill = drone.HydrogenCapacity[level] * drone.MiningPeriod[level] / 100;
      for (bool isWhiteStar : {false, true})
        CHECK(secondsToFill + FarthestWay / drone.m_speed < module.GetSpawnLifetime(isWhiteStar, level));
    }
  }
}

TEST_CASE("artifacts give something") {
  FOR_EACH(artifact, Tables().m_lstArtifactData) {
    CHECK(artifact.CreditsMin <= artifact.CreditsMax);
    CHECK(artifact.HydrogenMin <= artifact.HydrogenMax);
    for (int level = 0; level <= artifact.MaxModuleLevelToAward; ++level)
      CHECK(artifact.BlueprintsMin[level] <= artifact.BlueprintsMax[level]);
    CHECK(artifact.RSLevelRequired < Globals().MaxRedStarLevel());
  }
}

/// A moon that left its planet's sector would belong to another one after a load.
static void CheckMoons(const LogicYellowStarSectorData& sector, const LogicSolarSystemGenData& star) {
  const double toBorder = std::ranges::min(star.HexCellEdgeSize) * std::sqrt(3) / 2;
  for (int moons : sector.NumMoons)
    if (moons > 0)
      CHECK(sector.MaxPlanetDistanceFromCenter + sector.MoonDistance + (moons - 1) * (sector.MoonDistance / 2) <
            toBorder);
}

static void CheckSector(const LogicYellowStarSectorData& sector) {
  INFO(sector.m_name);
  CHECK(sector.PlanetTypes.size() <= 4);
  CHECK(sector.MinPlanetDistanceFromCenter <= sector.MaxPlanetDistanceFromCenter);
  CHECK((sector.NumMoons.empty() || sector.NumMoons.size() == sector.PlanetTypes.size()));
  for (int moons : sector.NumMoons) CHECK((moons >= 0 && moons <= 6));
  CHECK(sector.AsteroidsMin <= sector.AsteroidsMax);
  if (sector.AsteroidsMax) {
    for (int axis : {sector.AsteroidBeltAxis1Size, sector.AsteroidBeltAxis2Size}) CHECK((axis >= 33 && axis <= 15311));
    CHECK(sector.HydrogenPerDay / sector.AsteroidsMax <= 30000);
  }
  CHECK((sector.NumBases == 0 || sector.BaseType));
}

TEST_CASE("sectors hold what fits") {
  int previousLevel = 0, numAnomalies = 0, numForTutorial = 0;
  std::map<int, int> weights;
  for (const LogicYellowStarSectorData& sector : Tables().m_lstYellowStarSectors) {
    CheckSector(sector);
    CheckMoons(sector, *std::ranges::find_if(Tables().m_lstSolarSystemGenData, &LogicSolarSystemGenData::IsHome));
    CHECK(sector.MinScannerLevel >= std::exchange(previousLevel, sector.MinScannerLevel));
    CHECK((weights[sector.MinScannerLevel] += sector.Weight) <= 100);
    numAnomalies += sector.BSAnomaly;
    numForTutorial += sector.TutorialUse;
  }
  CHECK((numAnomalies == 1 && numForTutorial == 1));
  for (const LogicWhiteStarSectorData& sector : Tables().m_lstWhiteStarSectors) CheckSector(sector);
  for (int planet : {3, 4}) CHECK(!Tables().m_lstWhiteStarSectors[planet].PlanetTypes.empty());
  for (const LogicRedStarSectorData& sector : Tables().m_lstRedStarSectors) {
    CheckSector(sector);
    CheckMoons(sector, *Tables().GetRedStarGenData());
    CHECK(!sector.BSAnomaly);
    const auto isPicked = [&](const LogicArtifactData& artifact) {
      return artifact.HasGroupName(sector.ArtifactGroupName);
    };
    CHECK(sector.MinArtifacts <= sector.MaxArtifacts);
    CHECK((sector.MaxArtifacts == 0 || std::ranges::any_of(Tables().m_lstArtifactData, isPicked)));
  }
}

TEST_CASE("a limit on bombers always leaves a hostile group to choose") {
  std::set<std::string> prefixes;
  for (const auto& sector : Tables().m_lstRedStarSectors) prefixes.insert(sector.KorvGroup);
  for (const auto& sector : Tables().m_lstWhiteStarSectors) prefixes.insert(sector.KorvGroup);
  for (const auto& sector : Tables().m_lstBlueStarSectors)
    prefixes.insert(sector.KorvGroupsPerRSLevel.begin(), sector.KorvGroupsPerRSLevel.end());
  for (const std::string& prefix : prefixes) {
    CAPTURE(prefix);
    const auto fits = [&](const LogicKorvathGroupData& group) {
      return group.m_name.starts_with(prefix) && !group.CanSpawnMoreThanXBombers(0);
    };
    CHECK(std::ranges::any_of(Tables().m_lstKorvathGroups, fits));
  }
  for (const auto& sector : Tables().m_lstYellowStarSectors) {  // home stars want the whole name
    const auto isNamed = [&](const LogicKorvathGroupData& group) { return group.m_name == sector.KorvGroup; };
    CHECK((sector.KorvGroup.empty() || std::ranges::any_of(Tables().m_lstKorvathGroups, isNamed)));
  }
}

TEST_CASE("red stars bring influence for years, and their stations send ships") {
  const LogicSolarSystemGenData& stars = *Tables().GetRedStarGenData();
  std::vector<int> limits;
  for (int level = 0; level < stars.m_levels; ++level) limits.push_back(stars.Influence_Max[level]);
  CHECK(IsRising(limits));
  CHECK(limits.back() == stars.NoInfluenceLimit);
  FOR_EACH(station, Tables().m_lstKorvathStationData) CHECK(station.SpawnFleetIntervalSeconds < stars.Lifetime[1]);
}

TEST_CASE("star systems have room for their sectors, and lie within reach") {
  FOR_EACH(star, Tables().m_lstSolarSystemGenData) {
    for (int level = 0; level < star.m_levels; ++level) {
      CAPTURE(level);
      REQUIRE(star.Stars[level]);
      const int radius = star.HexGridMaxRadius[level];
      CHECK(star.HexCellEdgeSize[level] * (std::sqrt(3) * radius + 1) <= 25000);  // gates and the camera end there
      CHECK(star.FixedSectors[level].size() <= 6);
      const int numCells = 3 * radius * (radius + 1);  // without the star's own
      if (star.IsHome) CHECK(numCells == int(Tables().m_lstYellowStarSectors.size()));

      const std::pair<const PerLevel<int>&, const PerLevel<int>&> ranges[] = {
          {star.NumLowerPlanetsMin, star.NumLowerPlanetsMax},
          {star.MedRiskMining_Min, star.MedRiskMining_Max},
          {star.HighRiskMining_Min, star.HighRiskMining_Max},
          {star.Influence_Min, star.Influence_Max},
          {star.InfluenceDiff_Min, star.InfluenceDiff_Max},
          {star.InfluenceThreshold_Min, star.InfluenceThreshold_Max}};
      for (const auto& [min, max] : ranges) CHECK(min[level] <= max[level]);
      if (&star != Tables().GetRedStarGenData()) continue;
      CHECK(star.InfluenceThreshold_Max[level] > 0);
      CHECK((star.NumLowerPlanetsMax[level] == 0 || star.LowerPlanetsMinLevel[level] < level));
      CHECK(star.NumMaxPlanets[level] + star.NumLowerPlanetsMax[level] + star.MedRiskMining_Max[level] +
                star.HighRiskMining_Max[level] <
            numCells);
    }
    if (!star.PlayerNumberBrackets.empty()) {
      CHECK(IsRising(star.PlayerNumberBrackets));
      CHECK(star.HQPlanetsPerBracket.size() == star.PlayerNumberBrackets.size() + 1);
      CHECK(star.LQPlanetsPerBracket.size() == star.PlayerNumberBrackets.size() + 1);
    }
  }
  FOR_EACH(star, Tables().m_lstStarData)
  CHECK((star.TimeSlowdownFactor % Globals().TicksPerSecond == 0 && !star.Models.empty()));
  CHECK(Globals().BlueStar_Fragments.size() == size_t(Tables().GetBlueStarGenData()->NumPlayersWithAccess[0]));
  CHECK(Globals().BlueStar_HydroPctPerPos.size() == Globals().BlueStar_Fragments.size());
}

TEST_CASE("goals and achievements grow with the player") {
  FOR_EACH(goal, Tables().m_lstPlayerGoals) {
    CHECK((goal.StringParam.size() <= 1 || int(goal.StringParam.size()) == goal.m_levels));
    CHECK((!goal.IsTutorial() || goal.Weight > 0));
    CHECK((goal.m_levels <= 256 && goal.ModuleReq < int(Tables().m_lstModuleData.size())));
    CHECK((goal.ModuleReq < 0 || !Tables().m_lstModuleData[goal.ModuleReq].Hide));
    for (int level = 0; level < goal.m_levels; ++level) {
      CHECK(goal.MinRSLevel[level] <= goal.MaxRSLevel[level]);
      CHECK(goal.MinInfluence[level] <= goal.MaxInfluence[level]);
      // Else it would be reached when it is offered.
      CHECK((goal.GoalType != PlayerGoalType::UnlockSector || goal.IntParam[level] < goal.GoalTarget[level]));
    }
  }
  FOR_EACH(achievement, Tables().m_lstAchievementData) CHECK(IsRising(achievement.UnlockAmounts));
}

/// The seconds that upgrades take until a goal is reached, from the lowest level at which it may be offered; 0 for
/// goals that wait for nothing of the kind.
static int GetUpgradeTime(const LogicPlayerGoalData& goal, int level) {
  const int target = goal.GoalTarget[level] - 1;  // players count from 1
  const std::string object = goal.GetStringParam(level);
  switch (goal.GoalType) {
    case PlayerGoalType::UpgradeBuilding:
      return Tables().GetSpaceBuildingByName(object)->m_ConstructionTimeSeconds[target];
    case PlayerGoalType::UpgradeToRSLevel: return Tables().GetRedStarScanner()->m_ConstructionTimeSeconds[target];
    case PlayerGoalType::ConstructTimeModulator: return Tables().GetTimeModulator()->m_ConstructionTimeSeconds[0];
    case PlayerGoalType::UpgradeShip: return Tables().GetShipByName(object)->DesignUpgradeTime[target];
    case PlayerGoalType::UpgradeAllPlanets: return Globals().GetPlanetUpgradeTime(target);
    case PlayerGoalType::UpgradePlanetToLevel: {
      int seconds = 0;
      for (int next = goal.GetStringParamInts(level).first; next <= target; ++next)
        seconds += Globals().GetPlanetUpgradeTime(next);
      return seconds;
    }
    default: return 0;
  }
}

TEST_CASE("goals can be reached in time by who comes once a day") {
  constexpr int Day = 24 * 3600;
  FOR_EACH(goal, Tables().m_lstPlayerGoals)
  for (int level = 0; level < goal.m_levels; ++level) {
    CAPTURE(level);
    const int visits = GetUpgradeTime(goal, level) / Day + 1;
    CHECK(visits <= goal.TimeLimitDays[level]);
  }
}

TEST_CASE("the store sells each thing once") {
  std::set<int> places;
  FOR_EACH(item, Tables().m_lstInAppPurchases) {
    CHECK(places.insert(item.DisplayOrder).second);
    CHECK((item.CreditsFillPct > 0) + (item.FuelFillPct > 0) == !item.IsRealMoneyTransaction);
    CHECK((item.CrystalShipmentNumDays == 0 || item.CrystalShipmentAmount > 10));  // or they do not count as paid
  }
  CHECK(Tables().GetCrystalShipmentPack()->IsRealMoneyTransaction);
}

TEST_CASE("lists of constants have the length that rules expect") {
  const LogicGlobals& globals = Globals();
  CHECK(!globals.ConnectionPortOrders.empty());
  CHECK(globals.ConnectionTimeouts.size() == globals.ConnectionPortOrders.size());
  CHECK(IsRising(globals.AsteroidDisplaySizes));
  CHECK(globals.AsteroidDisplaySizes.size() == 3);  // between four pictures
  CHECK(IsRising(globals.WSBucketSizes));
  CHECK(globals.WSRewardFactorPerBucket.size() == globals.WSBucketSizes.size());
  for (const auto* pair :
       {&globals.BarrageMaxAdditionalEnemies, &globals.DestinyDisableTimes, &globals.BondMinPullVector,
        &globals.CUnitShipmentMinMax, &globals.CorpMinInfuenceIncrements})
    CHECK(pair->size() == 2);
  CHECK((globals.WSShipEventTopBrackets.size() == 3 && globals.WSShipEventCRRewards.size() == 3));
  CHECK((!globals.CreditShipmentNames.empty() && globals.CreditShipmentNames.size() <= 256));
  CHECK((!globals.HydroShipmentNames.empty() && globals.HydroShipmentNames.size() <= 256));
  CHECK(globals.CorpSearchInfluenceMax % globals.CorpSearchInfluenceIncrement == 0);
  CHECK(globals.CorpSearchInfluenceDefault < globals.CorpSearchInfluenceMax);
  CHECK(IsRising(globals.CrystalCostForCredits));
  CHECK(IsRising(globals.CrystalCostForHydrogen));
  CHECK(IsRising(globals.m_timeToPremiumCurrencyCosts));
}
