/*
 * Keeps lifetime counters for a player and answers what he has reached and what he can still
 * claim. RefreshAchievementProgress feeds the counters, and GetCurrentProgress reads them back, or
 * asks the economy and diplomacy managers for values that are not kept here. Claims do not look at
 * the counters: they compare two maps, the level unlocked and the level claimed, both keyed by the
 * achievement's row index.
 */
#include "logic/players/achievements.h"

#include "logic/core/datatables.h"
#include "logic/players/achievementdata.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savefields.h"

// The meaning of the amount depends on the type. For upgrades it is the level reached, and only
// the highest counts, so a 3 after a 5 leaves 5. For the rest it is an increase, so passing a new
// total would count the old part twice.
void LogicAchievementManager::RefreshAchievementProgress(UnlockType achievementType, int refreshAmount) {
  const auto raise = [&](int& highest) { highest = std::max(highest, refreshAmount); };
  const auto add = [&](int& total) { total = LogicMath::AddUpToMax(total, refreshAmount); };
  switch (achievementType) {
    case UnlockType::UpgradeTransportShip: return raise(MaxTransportShipUpgradeLevel);
    case UnlockType::UpgradeMinerShip: return raise(MaxMinerShipUpgradeLevel);
    case UnlockType::UpgradeBattleship: return raise(MaxBattleshipUpgradeLevel);
    case UnlockType::UpgradePlanet: return raise(MaxPlanetUpgradeLevel);
    case UnlockType::KorvathFleetsDestroyed: return add(TotalKorvathShipsDestroyed);
    case UnlockType::WSMatches: return add(TotalWhiteStarMissions);
    case UnlockType::WSHydro: return add(TotalHydroDepositedOnWS);
    case UnlockType::WSRelics: return add(TotalRelicsCollectedOnWS);
    case UnlockType::WSRewards: return add(TotalCRRewardsOnWS);
    case UnlockType::BSWins: return add(TotalBSWins);
    case UnlockType::Shipments:
      add(TotalNumberOfShipments);
      // The tutorial goal gets the same increase as the counter, not the new total.
      return m_player.GoalManager.UpdateGoal(PlayerGoalType::Tut_DoShipments, nullptr, refreshAmount, 0);
    default: return;  // the server counts the others
  }
}

int LogicAchievementManager::GetCurrentProgress(const LogicAchievementData& achievement) const {
  const LogicEconomyManager& economy = m_player.EconomyManager;
  switch (achievement.AchievementType) {
    case UnlockType::UpgradeTransportShip: return MaxTransportShipUpgradeLevel;
    case UnlockType::UpgradeMinerShip: return MaxMinerShipUpgradeLevel;
    case UnlockType::UpgradeBattleship: return MaxBattleshipUpgradeLevel;
    case UnlockType::UpgradePlanet: return MaxPlanetUpgradeLevel;
    case UnlockType::Shipments: return TotalNumberOfShipments;
    case UnlockType::Tax: return TotalTaxGivenToOtherPlayers;
    // Read from the economy at the time of the call and not kept here, so unlike the highest
    // levels above, this is not held at its peak.
    case UnlockType::FleetSize: return economy.ShipSlotsUsed;
    case UnlockType::CommonMinerals: return TotalMineralsCollected;
    case UnlockType::NumberArtifacts: return NumArtifactsResearched;
    case UnlockType::PlanetsColonized: return economy.TotalPlanetsColonized;
    case UnlockType::KorvathFleetsDestroyed: return TotalKorvathShipsDestroyed;
    case UnlockType::Relationship: return m_player.DiplomacyManager.GetMaxNumberOfDaysInDiplomacyWithAnyone();
    case UnlockType::SectorsUnlocked: return TotalSectorsUnlocked;
    // The report's minimum counts for both incomes, so one high value in it is not enough to make
    // progress.
    case UnlockType::CRIncome: return economy.CreditIncomePerDayReport.GetMinValue();
    case UnlockType::HydroIncome: return economy.HydrogenIncomePerDayReport.GetMinValue();
    case UnlockType::WSMatches: return TotalWhiteStarMissions;
    case UnlockType::WSHydro: return TotalHydroDepositedOnWS;
    case UnlockType::WSRelics: return TotalRelicsCollectedOnWS;
    case UnlockType::WSRewards: return TotalCRRewardsOnWS;
    case UnlockType::BSWins: return TotalBSWins;
  }
  // Reached by types without a case above, which thus show no progress.
  return 0;
}

int LogicAchievementManager::GetUnlockedLevelForAchievement(int achievementId) const {
  const auto level = m_lstUnlockedAchievementLevels.find(achievementId);
  // Levels count from 0, so 0 cannot stand for an achievement without an entry; -1 does.
  return level == m_lstUnlockedAchievementLevels.end() ? -1 : level->second;
}

// Both sides fall back to -1, so an achievement with no entries gives -1 > -1 and cannot be
// claimed, while a first level gives 0 > -1 and can. With level 2 unlocked and level 0 claimed
// there is still something to claim.
bool LogicAchievementManager::CanAchievementBeClaimed(int achievementId) const {
  const auto claimed = m_lstClaimedAchievementLevels.find(achievementId);
  return GetUnlockedLevelForAchievement(achievementId) >
         (claimed == m_lstClaimedAchievementLevels.end() ? -1 : claimed->second);
}

// Counts achievements and not levels: one with three levels waiting adds 1.
int LogicAchievementManager::GetNumberOfUnclaimedAchievements() const {
  return int(std::ranges::count_if(LogicDataTables::Instance->m_lstAchievementData, [&](const auto& achievement) {
    return CanAchievementBeClaimed(achievement.m_dataIndex);
  }));
}

void LogicAchievementManager::Fields(SaveFields& f, LogicAchievementManagerSaveDataT& data) {
  // The keys are row indexes, so reordering the achievement table would hand saved levels to other
  // achievements.
  f(m_lstUnlockedAchievementLevels, data.UnlockedAchievementLevels);
  f(m_lstClaimedAchievementLevels, data.ClaimedAchievementLevels);
  f(TotalNumberOfShipments, data.TotalShipments);
  f(TotalTaxGivenToOtherPlayers, data.TotalTax);
  f(TotalMineralsCollected, data.TotalMinerals);
  f(TotalKorvathShipsDestroyed, data.TotalKorvathShipsDestroyed);
  f(MaxBattleshipUpgradeLevel, data.MaxBattleshipUpgradeLevel);
  f(MaxTransportShipUpgradeLevel, data.MaxTransportshipUpgradeLevel);
  f(MaxMinerShipUpgradeLevel, data.MaxMinershipUpgradeLevel);
  f(MaxPlanetUpgradeLevel, data.MaxPlanetUpgradeLevel);
  f(NumArtifactsResearched, data.NumArtifactsResearhced);
  f(TotalSectorsUnlocked, data.TotalSectorsUnlocked);
  f(TotalWhiteStarMissions, data.TotalWhiteStarMissions);
  f(TotalHydroDepositedOnWS, data.TotalHydroDepositedOnWS);
  f(TotalRelicsCollectedOnWS, data.TotalRelicsCollectedOnWS);
  f(TotalCRRewardsOnWS, data.TotalCRRewardsOnWS);
  f(TotalBSWins, data.TotalBSWins);
}
