#include "logic/missions/gendata.h"

#include "logic/core/datatables.h"

void LogicSolarSystemGenData::Load(const CsvRow& row) {
  LogicData::Load(row);
  COLUMNS(row, MissionType, IsHome, Lifetime, NumPlayersWithAccess, MinPlayers, MaxBattleshipsPerPlayer,
          HydrogenSearchCost, HexGridSizeX, HexGridSizeY, HexGridMaxRadius, HexCellEdgeSize, NumMaxPlanets,
          NumLowerPlanetsMin, NumLowerPlanetsMax, LowerPlanetsMinLevel, MedRiskMining_Min, MedRiskMining_Max,
          HighRiskMining_Min, HighRiskMining_Max, MinBombers, MaxPlanetBomberCoverage, MaxGateBomberCoverage,
          DestroyersToSpawn, Influence_Min, Influence_Max, InfluenceThreshold_Min, InfluenceThreshold_Max,
          InfluenceDiff_Min, InfluenceDiff_Max, PlayerNumberBrackets, HQPlanetsPerBracket, LQPlanetsPerBracket,
          CollapseAreaSize, CollapseReductionPerCycle, CycleTicks, StageStartSec, StarSectorDPS);
  POSITIVE(row, HexCellEdgeSize);
  row.Get("FixedSector", FixedSectors);
  row.Fill(Stars, [&](int level) { return LogicDataTables::Instance->GetStarByName(row.GetText("Star", level)); });
}
