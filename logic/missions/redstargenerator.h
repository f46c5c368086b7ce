#pragma once

#include <set>

#include "logic/missions/sectorcontents.h"

/// Makes a red star: a sector with a gate for each player, planets with artifacts, mines, and the Korvath who guard
/// them. Of up to ten layouts it keeps the first whose bombers leave planets and gates alone.
struct LogicRedStarSystemGenerator : SectorContents {
  static void GenerateSolarSystem(LogicSolarSystem& system, const LogicSolarSystemGenData& genData, int level,
                                  const std::vector<int64_t>& playerSolarSystemIds,
                                  const std::vector<int64_t>& playerIDs, int64_t privateAllianceId,
                                  int privateAllianceLevel);

  static LogicSpaceBuilding& CreateStargate(LogicSector& sector, LogicSolarSystem& system, LogicRandom& rng,
                                            int64_t targetSystemId, int64_t playerId);
  static void AddArtifactsForPlayer(LogicSolarSystem& system, int64_t playerId);

  /// Without players, the artifacts are there once, for anyone.
  static void CreatePlanetsAndAsteroids(LogicSolarSystem& system, const LogicSector& sector,
                                        const LogicRedStarSectorData& sectorData, LogicRandom& rng,
                                        const std::vector<int64_t>* playerIDs, int artifactYieldBonus);
};
