#pragma once

#include "logic/missions/sectorcontents.h"

/// Makes a blue star: a sector for each player, bots for those who are missing, and more Korvath towards the centre.
struct LogicBlueStarSystemGenerator : SectorContents {
  static void GenerateSolarSystem(LogicSolarSystem& system, const LogicSolarSystemGenData& genData, int level,
                                  const std::vector<int64_t>& playerIDs, int korvRSLevel,
                                  const std::vector<int>& playerShipScores);

  static void PlaceAsteroids(LogicSolarSystem& system, const LogicSector& sector,
                             const LogicBlueStarSectorData& sectorData, LogicRandom& rng);
};
