#pragma once

#include <map>

#include "logic/fwd.h"

/// Counts what a player has done in his life, and keeps the levels of the achievements he has reached and been paid
/// for.
class LogicAchievementManager {
 public:
  explicit LogicAchievementManager(LogicHumanPlayer& player) : m_player(player) {}

  std::map<int, int> m_lstUnlockedAchievementLevels, m_lstClaimedAchievementLevels;  // levels by achievement

  int TotalNumberOfShipments = 0;
  int TotalTaxGivenToOtherPlayers = 0;
  int TotalMineralsCollected = 0;
  int MaxBattleshipUpgradeLevel = 0, MaxTransportShipUpgradeLevel = 0, MaxMinerShipUpgradeLevel = 0;
  int MaxPlanetUpgradeLevel = 0;
  int TotalKorvathShipsDestroyed = 0;
  int NumArtifactsResearched = 0;
  int TotalSectorsUnlocked = 0;
  int TotalWhiteStarMissions = 0, TotalHydroDepositedOnWS = 0, TotalRelicsCollectedOnWS = 0, TotalCRRewardsOnWS = 0;
  int TotalBSWins = 0;

  void RefreshAchievementProgress(UnlockType achievementType, int refreshAmount);
  int GetCurrentProgress(const LogicAchievementData& achievement) const;
  int GetUnlockedLevelForAchievement(int achievementId) const;  // -1 = none
  bool CanAchievementBeClaimed(int achievementId) const;
  int GetNumberOfUnclaimedAchievements() const;
  void Fields(SaveFields& f, struct LogicAchievementManagerSaveDataT& data);

 private:
  LogicHumanPlayer& m_player;
};
