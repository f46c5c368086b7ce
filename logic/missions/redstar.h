#pragma once

#include <cstdint>
#include <vector>

#include "logic/fwd.h"

/// The score of a red star: artifacts carried out, Korvath destroyed, and who took part.
struct LogicRedStarMissionStats {
  int TotalHydrogenMined = 0;
  int ScoreFromArtifactsRetrieved = 0;  // less those brought in, so it may be negative
  int ScoreFromKorvathKilled = 0;
  int MaxScore = 0;
  int ScoreThreshold = 0;                      // from here on the mission is won
  std::vector<int64_t> PlayersWhoContributed;  // each once, the first in front
  int64_t PrivateAllianceId = 0;               // 0 = open to all

  void Initialize(const LogicSolarSystemGenData& genData, int level);
  int CalculateTotalScore() const;
  void AddPlayerWhoContributed(int64_t playerId);
  void AddState(StateSink& s) const;
  void Fields(SaveFields& f, struct LogicRedStarMissionStatsSaveDataT& data);
};
