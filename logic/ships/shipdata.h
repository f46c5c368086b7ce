#pragma once

#include "logic/ships/moduledata.h"

/// A kind of ship; its levels are those of its design.
struct LogicCapitalShipData : LogicData {
  // Building
  bool CanBeBuilt = false;
  int RequiredPlanetLevel = 0;
  PerLevel<int> BuildCost, DesignUpgradeCost, DesignUpgradeTime;
  PerLevel<std::vector<ModuleSlotType>> NewModuleSlots;  // added at the level
  std::vector<const LogicModuleData*> InitialModules;    // by slot
  std::vector<int> InitialModuleLevels;

  // Flying and working
  int m_speed = 0;  // logic units a second
  PerLevel<int> JumpFuelCosts, FuelUsePer5000Distance;
  PerLevel<int> _JobCapacity;
  PerLevel<int> MiningPeriod, HydrogenCapacity;
  PerLevel<int> NumSectorsToMine;  // that a miner goes on to by itself, from the next level on
  int GetFurtherSectorsToMine(int level) const { return level > 0 ? NumSectorsToMine[level - 1] : 0; }
  bool IsDrone = false;  // lives for a while and takes no orders
  int MaxPerStarSystem = 0;

  // Fighting
  PerLevel<int> HP;
  bool IsCombatShip = false;
  PerLevel<int> WhiteStarScore, BSScore;
  PerLevel<int> BSPenaltyPerSec, BSPenaltyPerSecOnSector;  // how much bots keep away from it

  // Ships of nobody
  int ShipAIHandler = 0, AIUpdateIntervalSeconds = 0;
  bool AggressiveAI = false;
  int InfluencePoints = 0;
  int DockedObjectDestroyTime = 0;  // from 1 second on, it destroys what it docks at
  bool ApplyModuleOnDockedObjectDestroy = false;
  int OnDestroySpawnCount = 0;
  const LogicCapitalShipData* OnDestroySpawn = nullptr;
  int OnDestroySpawnMinRadius = 0, OnDestroySpawnMaxRadius = 0;
  std::string SpawnFx;

  // How it shows
  std::string TID_INFO_SCREEN, TID_UPGRADE, Model;
  int MaxDisplayLevels = 0, ModelScale = 0;
  bool HideModulesOnHUD = false;

  void Load(const CsvRow& row) override;
};
