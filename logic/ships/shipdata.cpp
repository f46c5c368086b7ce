/*
 * Reads one kind of ship from its table row and refuses values that do not fit together. Modules
 * and the ship spawned on destruction are looked up by name, so the module table has to be filled
 * before this runs.
 */
#include "logic/ships/shipdata.h"

#include "logic/core/datatables.h"

void LogicCapitalShipData::Load(const CsvRow& row) {
  LogicData::Load(row);
  COLUMNS(row, CanBeBuilt, RequiredPlanetLevel, BuildCost, DesignUpgradeCost, DesignUpgradeTime, NewModuleSlots,
          InitialModuleLevels, JumpFuelCosts, FuelUsePer5000Distance, MiningPeriod, HydrogenCapacity, NumSectorsToMine,
          IsDrone, MaxPerStarSystem, HP, IsCombatShip, WhiteStarScore, BSScore, BSPenaltyPerSec,
          BSPenaltyPerSecOnSector, ShipAIHandler, AIUpdateIntervalSeconds, AggressiveAI, InfluencePoints,
          DockedObjectDestroyTime, ApplyModuleOnDockedObjectDestroy, OnDestroySpawnCount, TID_INFO_SCREEN, TID_UPGRADE,
          Model, MaxDisplayLevels, ModelScale, HideModulesOnHUD);
  row.Get("Speed", m_speed);
  row.Get("JobCapacity", _JobCapacity);
  row.CheckPositive("Speed", m_speed);
  // Checked only for ships that mine, told by their first level; others may leave it at 0.
  if (MiningPeriod[0] > 0) POSITIVE(row, MiningPeriod);
  if (ShipAIHandler) POSITIVE(row, AIUpdateIntervalSeconds);
  if (NewModuleSlots[0].empty()) row.Refuse("NewModuleSlots", Text("Ship ", m_name, " must define base module slots."));

  std::vector<std::string> modules;
  row.Get("InitialModule", modules);
  for (const std::string& name : modules) {
    InitialModules.push_back(LogicDataTables::Instance->GetModuleByName(name));
    if (!InitialModules.back()) row.Refuse("InitialModule", Text("there is no module ", name));
  }
  // The two lists are matched by index, one level for each module.
  if (InitialModules.size() != InitialModuleLevels.size())
    row.Refuse("InitialModuleLevels", "has to give each initial module its level");
  // Everything below is read only for ships that leave others behind, so columns meant for all
  // ships belong above.
  if (OnDestroySpawnCount < 1) return;
  OnDestroySpawn = LogicDataTables::Instance->GetShipByName(row.GetText("OnDestroySpawn"));
  COLUMNS(row, OnDestroySpawnMinRadius, OnDestroySpawnMaxRadius, SpawnFx);
}
