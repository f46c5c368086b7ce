#pragma once

#include <string>
#include <vector>

#include "logic/fwd.h"

/// Tells a player what has happened while he was away. The server fills it.
struct LogicOfflinePlayerReport {
  struct OfflineReportPlanetUpgradedInfo {
    std::string PlanetCustomName;
    int PlanetNameIdx = 0;
    int PlanetNewLevel = 0;

    void Fields(SaveFields& f, struct OfflineReportPlanetUpgradedInfoSaveDataT& data);
  };

  struct OfflineReportShipLostInfo {
    int ShipDataIndex = 0;
    int ShipUpgradeLevel = 0;
    std::string ShipCustomName;
    std::string StarName;
    int StarType = 0;

    void Fields(SaveFields& f, struct OfflineReportShipLostInfoSaveDataT& data);
  };

  int LastLogInTimestamp = 0;
  int SecondsSinceLastLogin = 0;
  int TotalCREarnedFromDeliveries = 0;
  int TotalFuelEarnedFromDeliveries = 0;
  int TotalCREarnedFromTax = 0;
  int MineralsCollected = 0;
  std::vector<OfflineReportPlanetUpgradedInfo> PlanetUpgradeInfos;
  std::vector<OfflineReportShipLostInfo> ShipLostInfos;

  // The red or blue star that has exploded, if any
  std::string SupernovaStarName;
  int64_t SupernovaStarId = 0;
  int SupernovaStarScore = 0;
  bool SupernovaIsBlueStar = false;

  void Fields(SaveFields& f, struct LogicOfflinePlayerReportSaveDataT& data);
};
