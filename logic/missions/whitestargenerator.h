#pragma once

#include "logic/missions/sectorcontents.h"

/// Makes a white star, the same on both sides of its centre: two gates, planets that make relics, and asteroids.
struct LogicWhiteStarSystemGenerator : SectorContents {
  static void GenerateSolarSystem(LogicSolarSystem& system, const LogicSolarSystemGenData& genData, int level,
                                  const LogicAllianceHeader& alliance1, const LogicAllianceHeader& alliance2,
                                  int maxMembersPerAlliance, int seed, uint8_t sizeBucket);

  static void CreateAsteroids(LogicSolarSystem& system, const LogicSector& sector,
                              const LogicWhiteStarSectorData& sectorData, LogicRandom& rng);
};
