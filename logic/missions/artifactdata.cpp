/*
 * Reads a row of artifact data, refuses one that its users couldn't rely on, and turns the names
 * of modules into pointers to their rows.
 */
#include "logic/missions/artifactdata.h"

#include "logic/core/datatables.h"

void LogicArtifactData::Load(const CsvRow& row) {
  LogicData::Load(row);
  COLUMNS(row, GroupNames, SlotsUsed, TimeToLoad, TimeToResearch, RushCostModifier, RSLevelRequired, PriceInCrystals,
          XP, InfluencePoints, CreditsMin, CreditsMax, HydrogenMin, HydrogenMax, MaxModuleLevelToAward, BlueprintsMin,
          BlueprintsMax, BlueprintTypes, SalvageCRReward, SalvageHydroReward, Model, ColorR, ColorG, ColorB);
  if (GroupNames.empty()) row.Refuse("GroupNames", "Unexpected value for GroupNames");
  // The lists are read by level, counted from 0, so a MaxModuleLevelToAward of 5 needs six entries
  // in both.
  if (int(std::min(BlueprintsMin.size(), BlueprintsMax.size())) <= MaxModuleLevelToAward)
    row.Refuse("BlueprintsMin", "Invalid BlueprintsMin/Max array length in LogicArtifactData entry");

  std::vector<std::string> names;
  row.Get("DirectModuleRefs", names);
  // Looked up at once, so LogicDataTables::Instance has to be set by now.
  for (const std::string& name : names) DirectModuleRefs.push_back(LogicDataTables::Instance->GetModuleByName(name));
}
