#include <doctest/doctest.h>

#include <climits>

#include "logic/core/config.h"
#include "logic/core/datarow.h"

namespace {
/// What a column may hold, on every line. A blank cell stands for its default.
struct Limit {
  std::string File, Column;
  int Min, Max = INT_MAX, Blank = 0;
};
}  // namespace

static const Limit limits[] = {
    {"steam_prices.csv", "USD", 1},

    {"stars.csv", "SecurityRating", 0, 2},
    {"badge_icons.csv", "Layer", 0, 1},
    {"badge_colors.csv", "Layer", 0, 1},
    {"badge_colors.csv", "ValueR", 0, 255},
    {"badge_colors.csv", "ValueG", 0, 255},
    {"badge_colors.csv", "ValueB", 0, 255},
    {"alliance_levels.csv", "MaxMembers", 2, 255},
    {"alliance_levels.csv", "PassiveIncomeModifier", 100},

    {"planets.csv", "MaxUpgradeLevel", 1},
    {"planets.csv", "PlanetSize", 1, 266, 100},
    {"planets.csv", "MaxShipments", 0, 100},

    {"spacebuildings.csv", "CancelBuildRefundPct", 0, 100},
    {"spacebuildings.csv", "StarScannerType", -1, 1, -1},
    {"spacebuildings.csv", "MaxPerSector", 1, 100, 1},
    {"spacebuildings.csv", "TimeSpeedupMaxSeconds", 0, 21474},
    {"spacebuildings.csv", "TimeSpeedupRegenPerDay", 0, 21474},

    {"capital_ships.csv", "HP", 1},
    {"capital_ships.csv", "JobCapacity", 0, 255},

    {"modules.csv", "UnlockTime", 1},
    {"modules.csv", "UnlockBlueprints", 1},
    {"modules.csv", "SpawnCapacity", 0, 255},
    {"modules.csv", "DroneShipmentBonus", 0, 255},

    {"korvath_stations.csv", "SpawnFleetIntervalSeconds", 1},
    {"korvath_stations.csv", "MaxHP", 1},
    {"korvath_stations.csv", "MaxShield", 1},

    {"solar_system_gen_data.csv", "NumPlayersWithAccess", 0, 255},

    {"artifacts.csv", "TimeToLoad", 1},
    {"artifacts.csv", "TimeToResearch", 1},
    {"artifacts.csv", "RushCostModifier", 1},
    {"artifacts.csv", "SlotsUsed", 1},
    {"artifacts.csv", "ColorR", 0, 255},
    {"artifacts.csv", "ColorG", 0, 255},
    {"artifacts.csv", "ColorB", 0, 255},

    {"player_goals.csv", "GoalTarget", 1},
    {"achievements.csv", "UnlockAmount", 1},
    {"credits.csv", "CreditType", 0, 2},
};

TEST_CASE("numbers keep their limits on every line") {
  for (const Limit& limit : limits) {
    const CsvTable table = CsvTable::Load(LogicConfig::GetFilePath(limit.File));
    for (const CsvRow& row : table.Rows)
      for (int level = 0; level < row.NumLevels; ++level) {
        INFO(limit.File, ", ", row.Name, ", level ", level, ", ", limit.Column);
        REQUIRE(row.Columns.contains(limit.Column));
        int value = limit.Blank;
        row.Get(limit.Column, value, level);
        CHECK(value >= limit.Min);
        CHECK(value <= limit.Max);
      }
  }
}

TEST_CASE("constants keep their limits") {
  const struct {
    std::string Name;
    int Min, Max;
  } constants[] = {
      {"DebugChecksumMode", 0, 2},
      {"SubticksPerCheckpoint", 1, 100},
      {"InactivityDisconnectTimeSec", 300, INT_MAX},
      {"ReplayVersion", 16, 255},
      {"MaxScheduledOrders", 1, 100},
      {"MaxPlayerNameLength", 3, 16},
      {"MaxRecentPlayerNotifications", 1, 200},
      {"FleetDepartTimeInSeconds_WS", 60, 86400},  // a tick of white stars
      {"MaxWaypoints", 1, 100},
      {"MaxWaypointsWS", 1, 100},
      {"WarpLaneActivationTimeHrs", 1, 1000},
      {"DockAngleIncrement", 2, 360},
      {"ShipmentRewardFlunctuationPercent", 0, 49},
      {"ShipmentAllowOverloadFactor", 100, 1000},
      {"OutpostMaxShipmentDestinations", 1, INT_MAX},
      {"CreditsComissionRatePct", 0, 100},
      {"HydrogenComissionRatePct", 0, 100},
      {"MaxHydroStoredInAsteroid", 1, 32767},
      {"MaxAsteroidsInSector", 1, 100},
      {"ShipHealRateOnPlanetPerTick", 1, INT_MAX},
      {"BondMaxPullListSize", 1, 100},
      {"RedStarHintsCount", 1, 100},
      {"BlueStarHintsCount", 1, 100},
      {"WhiteStarHintCount", 1, 100},
      {"WSShipXPEventVersion", 0, 255},
      {"BlueStar_SPFactor", 0, 100},
      {"MaxBSShipDesigns", 1, 100},
      {"CorpMinInfluenceDiv", 1, INT_MAX},
      {"CorpSearchInfluenceIncrement", 1, INT_MAX},
      {"MaxChatMessages", 2, INT_MAX},
      {"LeaderboardDlgChuckItems", 1, INT_MAX},
      {"MaxHUDNotifications", 1, 10},
      {"HUDNotificationMessageLifetime", 2, 60},
      {"TimeModulationFxSpeedup", 1, INT_MAX},
      {"SeparationMaxZoom", 21, INT_MAX},
      {"MaxStarSystemLogEntries", 1, INT_MAX},
      {"StarterPackShipUpgradeDiscountPct", 0, 100},
  };
  const CsvTable table = CsvTable::Load(LogicConfig::GetFilePath("globals.csv"), true);
  for (const auto& [name, min, max] : constants) {
    CAPTURE(name);
    const int value = table.GetRowByName(name).GetNumber("Value");
    CHECK(value >= min);
    CHECK(value <= max);
  }
}
