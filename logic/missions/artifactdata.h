#pragma once

#include "logic/core/datarow.h"
#include "logic/fwd.h"
#include "logic/ships/moduledata.h"

/// A kind of artifact: red stars hand them out, transports bring them home, research opens them.
struct LogicArtifactData : LogicData {
  std::vector<std::string> GroupNames;  // by which sectors pick it
  int SlotsUsed = 0, TimeToLoad = 0, TimeToResearch = 0;
  int RushCostModifier = 0;  // times the crystals that its time costs
  int RSLevelRequired = 0, PriceInCrystals = 0;

  // What research gives
  int XP = 0, InfluencePoints = 0;
  int CreditsMin = 0, CreditsMax = 0, HydrogenMin = 0, HydrogenMax = 0;
  int MaxModuleLevelToAward = 0;
  std::vector<int> BlueprintsMin, BlueprintsMax;         // by the level of the module
  std::vector<const LogicModuleData*> DirectModuleRefs;  // these modules, or modules for these slots
  std::vector<ModuleSlotType> BlueprintTypes;

  // What salvage gives
  int SalvageCRReward = 0, SalvageHydroReward = 0;

  std::string Model;
  uint8_t ColorR = 0, ColorG = 0, ColorB = 0;

  void Load(const CsvRow& row) override;
  bool HasGroupName(std::string_view name) const { return std::ranges::find(GroupNames, name) != GroupNames.end(); }
};
