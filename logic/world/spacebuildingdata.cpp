#include "logic/world/spacebuildingdata.h"

void LogicSpaceBuildingData::Load(const CsvRow& row) {
  LogicData::Load(row);
  COLUMNS(row, CanBeBuilt, CanCancelBuild, CancelBuildRefundPct, RequiredPlanetLevel, MaxOnOwnSolarSystem, MaxPerSector,
          SeparateBuildingPerLevel, AllowAdditionalBuildingsAtMaxLevel, BuyInPairs, RequiredSectorDistance,
          RequiresEmptySector, RequiresStarSector, OverrideMinAsteroidDistSquared, AllowMoveInSameSectorOnly,
          MoveHydrogenCostPerSector, CanScanSectors, SectorUnlockTime, SectorUnlockCost, ShipyardCapacity,
          ResearchSlots, TotalShipmentCRPerDay, IsWarpLane, IsStargate, IsAllianceStargate, StarScannerType,
          TimeSpeedupFactor, TimeSpeedupMaxSeconds, TimeSpeedupRegenPerDay, TeleportShipmentsPerHr,
          TeleportShipmentsDurationHr, TeleportShipmentMaxSectors, TSHydroCost, FragmentCapacity,
          TeleportShipmentActivationFragments, TID_INFO_SCREEN, TID_UPGRADE, TID_CUSTOM_TUT_SELECT, Model, PrefabModel,
          PrefabModel_BuildMenu, StargateModel, CanBeRenamed);
  POSITIVE(row, TimeSpeedupFactor);
  row.Get("Cost", m_costs);
  row.Fill(m_ConstructionTimeSeconds, [&](int level) {
    return row.GetNumber("ConstructionTimeHours", level) * 3600 + row.GetNumber("ConstructionTimeMinutes", level) * 60 +
           row.GetNumber("ConstructionTimeSeconds", level);
  });
}
