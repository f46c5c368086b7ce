/*
 * Pairs the members of the report on a player's absence with the fields of its save tables. The
 * same calls write and read, so a member left out here would be lost in both directions.
 */
#include "logic/players/offlinereport.h"

#include "logic/savedata/savefields.h"

void LogicOfflinePlayerReport::OfflineReportPlanetUpgradedInfo::Fields(SaveFields& f,
                                                                       OfflineReportPlanetUpgradedInfoSaveDataT& data) {
  f(PlanetCustomName, data.PlanetCustomName);
  f(PlanetNameIdx, data.PlanetNameIdx);
  f(PlanetNewLevel, data.NewLevel);
}

void LogicOfflinePlayerReport::OfflineReportShipLostInfo::Fields(SaveFields& f,
                                                                 OfflineReportShipLostInfoSaveDataT& data) {
  // The entry holds the ship's and the star's names and numbers themselves, so reading it takes no
  // lookup of a ship that is gone.
  f(ShipCustomName, data.ShipCustomName);
  f(ShipDataIndex, data.ShipDataIdx);
  f(ShipUpgradeLevel, data.ShipLevel);
  f(StarName, data.StarName);
  f(StarType, data.StarType);
}

void LogicOfflinePlayerReport::Fields(SaveFields& f, LogicOfflinePlayerReportSaveDataT& data) {
  f(TotalCREarnedFromDeliveries, data.TotalCREarnedFromDeliveries);
  f(TotalFuelEarnedFromDeliveries, data.TotalFuelEarnedFromDeliveries);
  f(TotalCREarnedFromTax, data.TotalCREarnedFromTax);
  f(MineralsCollected, data.TotalMineralsCollected);
  f(LastLogInTimestamp, data.LastLoginTimestamp);
  f(SecondsSinceLastLogin, data.SecondsSinceLastLogin);
  // These four are passed on even if no star exploded; they then hold their defaults, an empty
  // name and zeros.
  f(SupernovaStarName, data.SupernovaStarName);
  f(SupernovaStarId, data.SupernovaStarId);
  f(SupernovaStarScore, data.SupernovaStarScore);
  f(SupernovaIsBlueStar, data.SupernovaIsBS);
  f.List(PlanetUpgradeInfos, data.PlanetUpgrades);
  f.List(ShipLostInfos, data.ShipsLost);
}
