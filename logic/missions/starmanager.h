#pragma once

#include <optional>
#include <string>
#include <vector>

#include "logic/missions/redstar.h"

/// What a player or an alliance has to do with one kind of star: the search, the star, the ships sent, and how the last
/// one ended. The server decides; the client shows it.
class LogicStarManager {
 public:
  explicit LogicStarManager(LogicHumanPlayer* player = nullptr) : m_player(player) {}

  // The search
  bool Searching = false;
  int SearchStartedTimestamp = 0, MaxSearchTimestamp = 0;

  // The star
  int64_t CurrentStarId = 0;  // 0 = none
  uint8_t CurrentStarLevel = 0;
  int CurrentStarSupernovaTimestamp = 0;
  std::vector<uint8_t> StarData;  // a saved star
  std::string StarName;           // read from it when the player is loaded
  uint8_t NumBattleshipsSent = 0, NumTransportsSent = 0;
  int CommittedShipIDOnHomeStar = 0;
  int MaxStarLevel = 0;  // reached so far

  // The last star
  int64_t LastStarId = 0;
  int LastStarScore = 0;  // in a blue star: the place
  std::optional<LogicRedStarMissionStats> LastRedStarMissionResults;
  int ReplayVersion = 0;

  // Rewards of blue stars
  int BlueStarCRReward = 0;
  bool GiveCRRewardOnWin = false;
  int NextBSCRRewardTs = -1;
  int HydroRewardsDayEndTs = -1;
  int CurrentBSHydroAwardedSoFarToday = 0;
  int LastMatchCRAwarded = 0, LastMatchHYAwarded = 0, LastMatchFRAwarded = 0;

  void Reset();
  int GetSecondsUntilNextWinCreditsReward() const;
  bool OwnShipAliveInBlueStar() const { return NumBattleshipsSent == 0; }
  int GetMaxRedStarMissionLevel() const;
  void Fields(SaveFields& f, struct LogicStarManagerSaveDataT& data);

 private:
  LogicHumanPlayer* m_player;  // none for an alliance
};
