#pragma once

#include "logic/core/datarow.h"

/// A kind of space building. What its first level can do decides what it is.
struct LogicSpaceBuildingData : LogicData {
  // Building and upgrading
  PerLevel<int> m_costs;  // credits
  PerLevel<int> m_ConstructionTimeSeconds;
  bool CanBeBuilt = false, CanCancelBuild = false;
  int CancelBuildRefundPct = 0;
  int RequiredPlanetLevel = 0;  // as players count, from 1
  int MaxOnOwnSolarSystem = 0, MaxPerSector = 1;
  bool SeparateBuildingPerLevel = false;  // no upgrades: the next building stands one level higher
  bool AllowAdditionalBuildingsAtMaxLevel = false, BuyInPairs = false;

  // Where it may stand
  int RequiredSectorDistance = 0;  // from the planet that builds it
  bool RequiresEmptySector = false, RequiresStarSector = false;
  int OverrideMinAsteroidDistSquared = 0;
  bool AllowMoveInSameSectorOnly = false;
  int MoveHydrogenCostPerSector = 0;

  // What it does
  bool CanScanSectors = false;
  PerLevel<int> SectorUnlockTime, SectorUnlockCost;
  PerLevel<int> ShipyardCapacity;  // ships
  int ResearchSlots = 0;
  PerLevel<int> TotalShipmentCRPerDay;
  bool IsWarpLane = false, IsStargate = false, IsAllianceStargate = false;
  int StarScannerType = -1;                 // 0 red stars, 1 blue stars
  PerLevel<int> TimeSpeedupFactor = 10000;  // 10000 = normal
  PerLevel<int> TimeSpeedupMaxSeconds, TimeSpeedupRegenPerDay;
  PerLevel<int> TeleportShipmentsPerHr, TeleportShipmentsDurationHr, TeleportShipmentMaxSectors, TSHydroCost;
  PerLevel<int> FragmentCapacity, TeleportShipmentActivationFragments;

  // How it shows
  std::string TID_INFO_SCREEN, TID_UPGRADE, TID_CUSTOM_TUT_SELECT;
  std::string Model, PrefabModel, PrefabModel_BuildMenu, StargateModel;
  bool CanBeRenamed = false;

  void Load(const CsvRow& row) override;
  bool DoesBuildingSupportMultipleLevels() const { return m_levels > 1 && !SeparateBuildingPerLevel; }
};
