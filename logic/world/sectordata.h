#pragma once

#include <climits>
#include <set>

#include "logic/core/datarow.h"
#include "logic/fwd.h"

/// A kind of sector and what is found in it, for home stars; those of red, white and blue stars have the same columns.
struct LogicYellowStarSectorData : LogicData {
  int MinScannerLevel = 0;  // home stars reveal the lowest first
  int Weight = 0;           // in the draw among them; from 100 on, always the next
  std::vector<std::string> PlanetTypes;
  int MinPlanetDistanceFromCenter = 0, MaxPlanetDistanceFromCenter = 0;
  std::vector<int> NumMoons;  // for each planet
  int MoonDistance = 0, MoonSize = 0;
  int AsteroidsMin = 0, AsteroidsMax = 0;
  int AsteroidBeltAxis1Size = 0, AsteroidBeltAxis2Size = 0;
  int HydrogenPerDay = 0;  // of the whole belt
  std::string KorvGroup;   // the group of hostile ships, or what the names of several begin with
  int NumBases = 0;
  const LogicKorvathStationData* BaseType = nullptr;
  bool TutorialUse = false, BSAnomaly = false;
  static inline const LogicYellowStarSectorData* SectorWithBSAnomaly = nullptr;

  void Load(const CsvRow& row) override;

  /// The next sector to reveal in a home star that has those of some rows. None when it has all.
  static const LogicYellowStarSectorData* GetRandomYellowStarSectorAtLowestUnusedLevel(
      LogicRandom& rng, const std::set<int>& ExistingSectors);
  static const LogicYellowStarSectorData* GetRandomSector(
      LogicRandom& rng, const std::vector<const LogicYellowStarSectorData*>& candidates);

  /// Hostile ships for a new sector of this kind, or none.
  const LogicKorvathGroupData* GetKorvathGroup(int numRSplayers, LogicRandom& rng, bool allowPrefixMatch,
                                               int maxBombers = INT_MAX) const {
    return GetKorvathGroup(KorvGroup, numRSplayers, rng, allowPrefixMatch, maxBombers);
  }

 protected:
  static const LogicKorvathGroupData* GetKorvathGroup(std::string_view korvGroup, int numRSplayers, LogicRandom& rng,
                                                      bool allowPrefixMatch, int maxBombers);
};

/// The gate, rich and poor asteroids, good and poor planets, in this order.
struct LogicWhiteStarSectorData : LogicYellowStarSectorData {};

/// Artifact planets and mining sectors, a row for each level of red stars.
struct LogicRedStarSectorData : LogicYellowStarSectorData {
  int MineRisk = -1;
  bool IsArtifactPlanetSector = false;
  int MinArtifacts = 0, MaxArtifacts = 0;
  std::string ArtifactGroupName;
  std::vector<int> SpawnPctPerGateDistance;
  bool DisableMoveOutsideSector = false;  // ships that stand here stay here

  void Load(const CsvRow& row) override;
  /// Whether a planet may lie so many sectors away from the nearest gate. Draws.
  bool TestSpawn(int distance, LogicRandom& rng) const;
};

/// The row's index is the distance from the star, and row 0 is for arrivals.
struct LogicBlueStarSectorData : LogicYellowStarSectorData {
  std::vector<std::string> KorvGroupsPerRSLevel;  // for red-star levels 3 to 8 of the players

  void Load(const CsvRow& row) override;
  const LogicKorvathGroupData* GetKorvathGroup_BS(int numPlayers, LogicRandom& rng, bool allowPrefixMatch,
                                                  int maxBombers, int rsLevel) const;
};
