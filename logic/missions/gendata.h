#pragma once

#include "logic/core/datarow.h"
#include "logic/fwd.h"
#include "logic/tutorial/missiontype.h"

/// How the star systems of a kind are made, level by level.
struct LogicSolarSystemGenData : LogicData {
  ::MissionType MissionType{};
  PerLevel<const LogicStarData*> Stars = nullptr;
  bool IsHome = false;
  PerLevel<int> Lifetime;  // seconds
  PerLevel<int> NumPlayersWithAccess, MinPlayers, MaxBattleshipsPerPlayer;
  PerLevel<int> HydrogenSearchCost;

  // The grid, unless a few sectors of red stars lie fixed around the centre
  PerLevel<int> HexGridSizeX, HexGridSizeY, HexGridMaxRadius, HexCellEdgeSize;
  PerLevel<std::vector<std::string>> FixedSectors;

  // Sectors of red stars; the most are counted in
  PerLevel<int> NumMaxPlanets, NumLowerPlanetsMin, NumLowerPlanetsMax, LowerPlanetsMinLevel = 1;
  PerLevel<int> MedRiskMining_Min, MedRiskMining_Max, HighRiskMining_Min, HighRiskMining_Max;
  PerLevel<int> MinBombers, MaxPlanetBomberCoverage, MaxGateBomberCoverage, DestroyersToSpawn;

  // Influence in red stars
  static constexpr int NoInfluenceLimit = 9999999;  // of Influence_Max
  PerLevel<int> Influence_Min, Influence_Max, InfluenceThreshold_Min, InfluenceThreshold_Max;
  PerLevel<int> InfluenceDiff_Min, InfluenceDiff_Max;

  // Planets of white stars, by the size of the alliances
  std::vector<int> PlayerNumberBrackets, HQPlanetsPerBracket, LQPlanetsPerBracket;

  // The end of blue stars, stage by stage
  int CollapseAreaSize = 0;
  std::vector<int> CollapseReductionPerCycle, CycleTicks, StageStartSec;
  int StarSectorDPS = 0;

  void Load(const CsvRow& row) override;
  /// Refuses what no star can be made of. For loaded tables.
  void Check() const;
};
