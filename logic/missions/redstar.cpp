/*
 * Holds the score of one red star. Its two limits are copied from the generation data once, at the
 * mission's level, while the points are summed on demand; the same members then go into the state
 * and into the save.
 */
#include "logic/missions/redstar.h"

#include "logic/core/state.h"
#include "logic/missions/gendata.h"
#include "logic/savedata/savefields.h"

void LogicRedStarMissionStats::Initialize(const LogicSolarSystemGenData& genData, int level) {
  MaxScore = genData.InfluenceThreshold_Max[level];
  ScoreThreshold = genData.InfluenceThreshold_Min[level];
}

int LogicRedStarMissionStats::CalculateTotalScore() const {
  // The artifact part is cut off at 0 before the Korvath are added: -50 and 120 give 120, not 70.
  return std::max(0, ScoreFromArtifactsRetrieved) + ScoreFromKorvathKilled;
}

void LogicRedStarMissionStats::AddPlayerWhoContributed(int64_t playerId) {
  if (std::ranges::find(PlayersWhoContributed, playerId) == PlayersWhoContributed.end())
    PlayersWhoContributed.push_back(playerId);
}

void LogicRedStarMissionStats::AddState(StateSink& s) const {
  s.Add(TotalHydrogenMined, "RSMS_HDR");
  s.Add(ScoreFromArtifactsRetrieved, "RSMS_SFA");
  s.Add(ScoreFromKorvathKilled, "RSMS_SFC");
  s.Add(MaxScore, "RSMS_MS");
  s.Add(ScoreThreshold, "RSMS_ST");
  // Just the number goes into the state, so two lists of the same length with different players
  // look alike here.
  s.Add(int(PlayersWhoContributed.size()), "RSMS_NPP");
  s.Add(FoldId(PrivateAllianceId), "RSMS_PAI");
}

void LogicRedStarMissionStats::Fields(SaveFields& f, LogicRedStarMissionStatsSaveDataT& data) {
  f(TotalHydrogenMined, data.TotalHydrogenMined);
  f(ScoreFromArtifactsRetrieved, data.ScoreFromArtifacts);
  f(ScoreFromKorvathKilled, data.ScoreFromKorvathKills);
  f(MaxScore, data.MaxScore);
  f(ScoreThreshold, data.ScoreThreshold);
  f(PlayersWhoContributed, data.PlayersWhoContributed);
  f(PrivateAllianceId, data.ServerPrivateRedStarAllianceId);
}
