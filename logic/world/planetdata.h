#pragma once

#include "logic/core/datarow.h"

/// A kind of planet.
struct LogicPlanetData : LogicData {
  std::vector<std::string> ModelFolders;  // a planet draws one
  int MaxUpgradeLevel = 0;                // levels run from 0 to one less
  int PlanetSize = 100;                   // ships dock at three times of it
  int RedStarDisplayLevel = 0;            // shown in place of the level; 0 = the level itself

  // Percent of what its level gives
  int CreditIncomeModifier = 0, FuelIncomeModifier = 0;
  int CreditStorageModifier = 0, FuelStorageModifier = 0;
  int CreditShipmentModifier = 0, FuelShipmentModifier = 0;

  int MaxShipments = 0;      // each of its moons holds as many
  int ShipmentsPerHour = 0;  // hundredths of a load a period

  // Relics of white stars
  int TicksPerRelic = 0, HydrogenForRelic = 0;

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    COLUMNS(row, ModelFolders, MaxUpgradeLevel, PlanetSize, RedStarDisplayLevel, CreditIncomeModifier,
            FuelIncomeModifier, CreditStorageModifier, FuelStorageModifier, CreditShipmentModifier,
            FuelShipmentModifier, MaxShipments, ShipmentsPerHour, TicksPerRelic, HydrogenForRelic);
  }
};
