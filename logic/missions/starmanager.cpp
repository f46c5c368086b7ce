/*
 * Clears and saves what a player or an alliance holds about a star, and works out from it the wait
 * for the next reward and the highest level open to a player. Fields serves both directions; on
 * loading it also derives the star's name and fills in a level that old saves lack.
 */
#include "logic/missions/starmanager.h"

#include "logic/core/callbacks.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savebuffer.h"
#include "logic/savedata/savefields.h"

// MaxStarLevel, the last results and the daily reward limits are not touched, so a reset does not
// open those rewards again.
void LogicStarManager::Reset() {
  Searching = false;
  SearchStartedTimestamp = 0;
  CurrentStarId = LastStarId = 0;
  StarData.clear();
  NumBattleshipsSent = NumTransportsSent = 0;
  BlueStarCRReward = 0;
  GiveCRRewardOnWin = false;
}

int LogicStarManager::GetSecondsUntilNextWinCreditsReward() const {
  return LogicTime::GetSecondsUntilFutureTimestamp(NextBSCRRewardTs);
}

int LogicStarManager::GetMaxRedStarMissionLevel() const {
  // One level above the highest reached is open: 4 gives 5. Before the tutorial is done it is 0.
  if (m_player) return m_player->HasCompletedRSTutorial ? MaxStarLevel + 1 : 0;
  LogicCallbacks::Instance->debug_error("GetMaxRedStarMissionLevel called on null m_player");
  return 0;
}

void LogicStarManager::Fields(SaveFields& f, LogicStarManagerSaveDataT& data) {
  f(CurrentStarId, data.MatchedStar);
  f(CurrentStarSupernovaTimestamp, data.StarSupernovaTimestamp);
  f(MaxStarLevel, data.StarLevel);
  f(CurrentStarLevel, data.CurrentStarLevel);
  f(Searching, data.Searching);
  f(MaxSearchTimestamp, data.MaxSearchTimestamp);
  f(StarData, data.StarData);
  // Must follow the line that loads StarData, from which the name is unpacked.
  if (f.IsLoading()) StarName = StarData.empty() ? "" : UnpackSave<LogicStarSaveDataT>(StarData)->Baseclass->CustomName;
  f(NumBattleshipsSent, data.NumBattleshipsSent);
  f(NumTransportsSent, data.NumTransportsSent);
  f(LastStarId, data.LastStarId);
  f(LastStarScore, data.LastStarScore);
  f.Table(LastRedStarMissionResults, data.LastRedStarMissionResults);
  f(SearchStartedTimestamp, data.SearchStartedTimestamp);
  f(ReplayVersion, data.ReplayVersion);
  f(CommittedShipIDOnHomeStar, data.CommittedShipIDOnHomeStar);
  f(BlueStarCRReward, data.BlueStarCRReward);
  f(GiveCRRewardOnWin, data.GiveCRRewardOnWin);
  f(HydroRewardsDayEndTs, data.NextHydroLimitTimestamp);
  f(CurrentBSHydroAwardedSoFarToday, data.CurrentBSHydroAwardedToday);
  f(LastMatchCRAwarded, data.LastMatchCRReward);
  f(LastMatchHYAwarded, data.LastMatchHYReward);
  f(LastMatchFRAwarded, data.LastMatchFRReward);
  f(NextBSCRRewardTs, data.NextBlueStarCRRewardsTimestamp);
  const bool isTraining = m_player && !m_player->HasCompletedRSTutorial;  // in a star of level 0
  // Needs the star's id, its level and MaxStarLevel loaded above. A level of 0 is genuine in
  // training; otherwise, with a star present and MaxStarLevel at 6, it becomes 6.
  if (f.IsLoading() && CurrentStarId != 0 && CurrentStarLevel == 0 && !isTraining)
    CurrentStarLevel = uint8_t(MaxStarLevel);  // old saves lack it
}
