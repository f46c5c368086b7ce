/*
 * Reads the rows that describe how star systems are made, and rejects those that cannot work. Load
 * fills the columns and turns star names into pointers. Check comes later, because it looks up
 * sectors in another table and builds a trial grid for each level without fixed sectors. It throws
 * at the first failure, naming the row, the column and the reason.
 */
#include "logic/missions/gendata.h"

#include "logic/core/datatables.h"
#include "logic/world/hexgridmap.h"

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
  // The star table must be loaded before this one, since the names are resolved here.
  row.Fill(Stars, [&](int level) {
    const LogicStarData* star = LogicDataTables::Instance->GetStarByName(row.GetText("Star", level));
    if (!star) row.Refuse("Star", "there is no such star");
    return star;
  });
}

void LogicSolarSystemGenData::Check() const {
  const auto check = [this](bool isSound, std::string_view column, std::string_view reason) {
    if (!isSound) throw DataError("solar_system_gen_data.csv, row ", m_name, ", column ", column, ": ", reason);
  };
  const bool isWhite = m_name == "WhiteStar";
  for (int level = 0; level < m_levels; ++level) {
    check(NumLowerPlanetsMin[level] <= NumLowerPlanetsMax[level], "NumLowerPlanetsMin", "is above the most");
    check(MedRiskMining_Min[level] <= MedRiskMining_Max[level], "MedRiskMining_Min", "is above the most");
    check(HighRiskMining_Min[level] <= HighRiskMining_Max[level], "HighRiskMining_Min", "is above the most");
    check(FixedSectors[level].size() <= 6, "FixedSector", "a star has six neighbours at most");
    for (const std::string& name : FixedSectors[level])
      check(LogicDataTables::Instance->GetRedStarSectorByName(name), "FixedSector", "there is no such sector");
    // Levels with fixed sectors skip the grid checks below.
    if (!FixedSectors[level].empty()) continue;
    LogicHexGridMap grid;
    // The arguments run in another order here than in GenerateHexGrid, which takes the sizes first
    // and the edge last.
    grid.GenerateSectors(HexCellEdgeSize[level], HexGridMaxRadius[level], HexGridSizeX[level], HexGridSizeY[level]);
    std::vector<LogicSector*> starts;  // a home begins two steps from its star, and the gates of a war are three away
    grid.CopyAllNonStarSectorsToList(starts, isWhite ? 3 : IsHome ? 2 : -1);
    check(!starts.empty(), "HexGridMaxRadius", "leaves no sector to start in");
    // The worst case, with each maximum drawn at once. 4 players, 6 planets, 3 lower planets, 5
    // medium and 2 high risk sectors need 20 sectors besides the star.
    const int numWanted = NumPlayersWithAccess[level] + NumMaxPlanets[level] + NumLowerPlanetsMax[level] +
                          MedRiskMining_Max[level] + HighRiskMining_Max[level];
    check(m_name != "RedStar" || numWanted <= int(starts.size()), "HexGridMaxRadius", "leaves too few sectors");
  }
  if (isWhite) {
    // The thresholds lie between the brackets, so two of them make three brackets, and both planet
    // lists need three entries.
    const size_t numBrackets = PlayerNumberBrackets.size() + 1;
    check(HQPlanetsPerBracket.size() >= numBrackets, "HQPlanetsPerBracket", "is too short");
    check(LQPlanetsPerBracket.size() >= numBrackets, "LQPlanetsPerBracket", "is too short");
  }
  if (m_name == "BlueStar") {
    // The first stage has no start time. Two start times mean three stages, each with a reduction
    // and a cycle length of its own.
    check(CollapseReductionPerCycle.size() > StageStartSec.size(), "CollapseReductionPerCycle", "is too short");
    check(CycleTicks.size() >= CollapseReductionPerCycle.size(), "CycleTicks", "is too short");
    for (const int ticks : CycleTicks) check(ticks >= Globals().TicksPerSecond, "CycleTicks", "is under a second");
  }
}
