#pragma once

#include "logic/core/datarow.h"
#include "logic/fwd.h"

/// Hostile ships that wait together in a new sector. A count is a number, or the least and the most.
struct LogicKorvathGroupData : LogicData {
  std::vector<int> NumSentinels, NumGuardians, NumInterceptors, NumColossus, NumPhoenix, NumBomber;
  std::vector<int> WeightPerPlayers;  // for 1, 2, 3... players; none = 100

  void Load(const CsvRow& row) override;
  int GetWeight(int numPlayers) const;
  bool CanSpawnMoreThanXBombers(int x) const { return !NumBomber.empty() && NumBomber[1] > x; }
  void PlaceGroupInSector(LogicSector& sector, LogicRandom& rng, LogicSolarSystem& system,
                          const std::string& sectorName) const;

 private:
  void PlaceShips(int numShips, const LogicCapitalShipData& shipData, LogicSector& sector, LogicRandom& rng,
                  LogicSolarSystem& system, const std::string& sectorName) const;
};
