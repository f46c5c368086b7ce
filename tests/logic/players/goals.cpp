#include "logic/players/goals/goals.h"

#include <doctest/doctest.h>

#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/world/solarsystem.h"
#include "tests/logic/role.h"

/// Gives the player a goal of a kind, whose row is the only one of the tables for the time.
struct GoalRow {
  explicit GoalRow(PlayerGoalType type) {
    std::swap(m_rows, LogicDataTables::Instance->m_lstPlayerGoals);
    LogicPlayerGoalData& row = LogicDataTables::Instance->m_lstPlayerGoals.emplace_back();
    row.GoalType = type;
    row.m_dataIndex = 0;
    row.m_levels = 1;
  }
  ~GoalRow() { std::swap(m_rows, LogicDataTables::Instance->m_lstPlayerGoals); }
  LogicPlayerGoalData& operator*() const { return LogicDataTables::Instance->m_lstPlayerGoals[0]; }

 private:
  std::vector<LogicPlayerGoalData> m_rows;
};

static LogicPlayerGoal& GiveGoal(LogicHumanPlayer& player, int target, int param = 0) {
  LogicPlayerGoal& goal = player.GoalManager.Slots.emplace_back().Goal.emplace();
  goal.GoalTarget = target;
  goal.IntParam = param;
  return goal;
}

TEST_CASE("each kind of goal advances by its reports and ends by its rule") {
  using Type = PlayerGoalType;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  WinBSWithModuleParams match;
  match.modulesBSWasWonWith = {4, -1};  // -1 is what the row asks for
  struct Case {
    Type Kind;
    int Target, Param;
    const LogicData* Data;
    int P1, P2;
    int Progress;
    bool Completed;
  };
  const Case cases[] = {{Type::MineHydrogen, 10, 0, nullptr, 10, 2, 10, true},
                        {Type::UseTradeBoost, 10, 0, nullptr, 9, 0, 9, false},
                        {Type::Tut_DoInstallModule, 0, 3, nullptr, 3, 0, 1, true},
                        {Type::Tut_DoInstallModule, 0, 3, nullptr, 4, 0, 0, false},
                        {Type::UpgradeBuilding, 4, 5, nullptr, 5, 3, 4, true},
                        {Type::UpgradeBuilding, 4, 5, nullptr, 6, 3, 0, false},
                        {Type::UpgradePlanetToLevel, 4, 5, nullptr, 5, 3, 3, false},
                        {Type::UpgradeShip, 4, 5, nullptr, 3, 5, 4, true},
                        {Type::DestroyKorvathShips, 1, 2, &tables.m_lstShipData[2], 0, 0, 1, true},
                        {Type::SalvageArtifacts, 1, 2, &tables.m_lstArtifactData[3], 0, 0, 0, false},
                        {Type::UseDestinyNoSanct, 1, 3, nullptr, 1, 2, 0, false},
                        {Type::UseDestinyNoSanct, 1, 3, nullptr, 1, 3, 1, true},
                        {Type::DestroyKorvathInHomeStar, 9, 5, nullptr, 0, 0, 0, true},
                        {Type::FillResearchStation, 9, 0, nullptr, 1, 0, 1, true},
                        {Type::FillResearchStation, 9, 0, nullptr, 2, 0, 2, false},
                        {Type::ConstructSecondSRS, 9, 0, nullptr, 0, 0, 1, false},
                        {Type::ConstructTimeModulator, 9, 0, nullptr, 0, 0, 1, true},
                        {Type::WinBSWithModule, 1, 0, &match, 1, 0, 1, true},
                        {Type::WinBSWithModule, 1, 0, nullptr, 1, 0, 0, false},
                        {Type::UnlockSector, 9, 4, nullptr, 4, 0, 4, true},
                        {Type::JoinCorp, 0, 0, nullptr, 1, 0, 0, false}};
  for (const Case& c : cases) {
    const GoalRow row(c.Kind);
    LogicHumanPlayer player;
    const LogicPlayerGoal& goal = GiveGoal(player, c.Target, c.Param);
    player.GoalManager.UpdateGoal(c.Kind, c.Data, c.P1, c.P2);
    CAPTURE(int(c.Kind));
    CHECK((goal.Progress == c.Progress && goal.Completed == c.Completed));
    CHECK(player.GoalManager.CanClaimGoal(0) == c.Completed);
  }
}

TEST_CASE("a report reaches every goal of its kind, and achievements pass shipments on") {
  const GoalRow row(PlayerGoalType::Tut_DoShipments);
  LogicHumanPlayer player;
  GiveGoal(player, 10);
  GiveGoal(player, 3);
  player.AchievementManager.RefreshAchievementProgress(UnlockType::Shipments, 4);
  CHECK((player.AchievementManager.TotalNumberOfShipments == 4 && player.GoalManager.Slots[0].Goal->Progress == 4));
  CHECK((!player.GoalManager.CanClaimGoal(0) && player.GoalManager.CanClaimGoal(1) &&
         !player.GoalManager.CanClaimGoal(2)));
  player.GoalManager.UpdateGoal(PlayerGoalType::Tut_DoRedStar, nullptr, 1, 0);
  CHECK(player.HasCompletedRSTutorial);
}

TEST_CASE("a goal is offered one level above the last, within its ranges") {
  const GoalRow row(PlayerGoalType::MineHydrogen);
  (*row).m_levels = 3;
  LogicHumanPlayer player;
  const LogicSolarSystem home;
  const auto offered = [&] { return (*row).GetValidGoalLevelForPlayer(player, home); };
  CHECK(offered() == 0);
  for (auto [completed, next] : {std::pair(0, 1), {1, 2}, {2, 2}}) {
    player.GoalManager.CompletedGoalLevels[0] = completed;
    CHECK(offered() == next);
  }
  player.InfluencePoints = 9999999;
  CHECK(offered() == 2);
  ++player.InfluencePoints;
  CHECK(offered() == -1);

  ServerRole server;
  LogicHumanPlayer known;
  CHECK((*row).CheckPrerequisites(known));
  (*row).AppearsOnceOnly = true;
  known.ServerFields->OneTimeGoalsAlreadyOffered = {0};
  CHECK(!(*row).CheckPrerequisites(known));
}

TEST_CASE("an achievement can be claimed up to the level that is unlocked") {
  LogicHumanPlayer player;
  LogicAchievementManager& achievements = player.AchievementManager;
  CHECK(!achievements.CanAchievementBeClaimed(3));
  achievements.m_lstUnlockedAchievementLevels[3] = 2;
  CHECK((achievements.CanAchievementBeClaimed(3) && achievements.GetNumberOfUnclaimedAchievements() == 1));
  achievements.m_lstClaimedAchievementLevels[3] = 1;
  CHECK(achievements.CanAchievementBeClaimed(3));
  achievements.m_lstClaimedAchievementLevels[3] = 2;
  CHECK(!achievements.CanAchievementBeClaimed(3));

  achievements.RefreshAchievementProgress(UnlockType::UpgradeBattleship, 5);
  achievements.RefreshAchievementProgress(UnlockType::UpgradeBattleship, 3);
  LogicAchievementData data;
  data.AchievementType = UnlockType::UpgradeBattleship;
  CHECK(achievements.GetCurrentProgress(data) == 5);
}
