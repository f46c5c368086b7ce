/*
 * Checks how player goals advance, complete and are offered, and how achievements are claimed.
 * GoalRows swaps the global goal table for one plain row per kind, so it has to live as long as
 * goals are updated or looked up by their row. GiveGoal then puts goals straight into a player's
 * slots. Reports reach them either directly through UpdateGoal or, in the long test, from a
 * running star whose listener, GoalHost, hands them to its player. The end result is read through
 * CanClaimGoal, whose argument is the slot index.
 */
#include "logic/players/goals/goals.h"

#include <doctest/doctest.h>

#include "logic/commands/cargo/artifacts.h"
#include "logic/commands/commandmanager.h"
#include "logic/commands/jumps/serverjumps.h"
#include "logic/commands/world/planets.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/redstar.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/sectordata.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/role.h"
#include "tests/logic/ships/homestar.h"

using Type = PlayerGoalType;

// Counts from 0 through WinBSFragments, so a kind placed after that one would get no row and no
// test until this line is changed.
static constexpr int c_numKinds = int(Type::WinBSFragments) + 1;

namespace {
/// While it lives, there is one goal of each kind and no other.
struct GoalRows {
  // m_rows is still empty when the swap runs, so the global table starts empty and the real rows
  // wait in m_rows. Index, m_dataIndex and kind are the same number in the new table, which lets
  // operator[] and GiveGoal use the kind as an index.
  GoalRows() {
    std::swap(m_rows, LogicDataTables::Instance->m_lstPlayerGoals);
    for (int kind = 0; kind < c_numKinds; ++kind) {
      LogicPlayerGoalData& row = LogicDataTables::Instance->m_lstPlayerGoals.emplace_back();
      row.GoalType = Type(kind);
      row.m_dataIndex = kind;
      row.m_levels = 1;
    }
  }
  // The second swap puts the real rows back, and the rows made here are destroyed with m_rows.
  ~GoalRows() { std::swap(m_rows, LogicDataTables::Instance->m_lstPlayerGoals); }
  // Const, yet it gives a row that can be changed, because the row lies in the global table and
  // not in this object.
  LogicPlayerGoalData& operator[](Type kind) const { return LogicDataTables::Instance->m_lstPlayerGoals[size_t(kind)]; }

 private:
  std::vector<LogicPlayerGoalData> m_rows;
};
}  // namespace

// Skips the usual offering of goals and fills a new slot directly. The reference points into
// Slots, so use it only until another goal is added.
static LogicPlayerGoal& GiveGoal(LogicHumanPlayer& player, Type kind, int target, int param = 0) {
  LogicPlayerGoal& goal = player.GoalManager.Slots.emplace_back().Goal.emplace();
  goal.DataIdx = int(kind);
  goal.GoalTarget = target;
  goal.IntParam = param;
  return goal;
}

TEST_CASE("each kind of goal advances by its reports and ends by its rule") {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const GoalRows rows;
  // A batch counts as one step only when it is large enough: below, 3 shipments give no progress
  // and 4 give 1.
  rows[Type::DeliverShipmentsBatch].IntParam = 4;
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
  // Each case names the goal, its target and parameter, then the report and the expected outcome.
  // Upgrades of buildings and ships report the level they start from, so 3 gives a progress of 4,
  // while a planet's 3 stays 3. A ship's type comes in P2, a building's in P1. Some kinds end by
  // something other than the target: UnlockSector compares with Param, so 4 completes it despite a
  // target of 9, and FillResearchStation completes at 1 but not at 2.
  std::vector<Case> cases = {{Type::Tut_DoRedStar, 1, 0, nullptr, 1, 0, 1, true},
                             {Type::Tut_ExpandToNewSector, 1, 0, nullptr, 1, 0, 1, true},
                             {Type::Tut_DoResearch, 1, 0, nullptr, 1, 0, 0, false},
                             {Type::Tut_DoInstallModule, 0, 3, nullptr, 3, 0, 1, true},
                             {Type::Tut_DoInstallModule, 0, 3, nullptr, 4, 0, 0, false},
                             {Type::UpgradeBuilding, 4, 5, nullptr, 5, 3, 4, true},
                             {Type::UpgradeBuilding, 4, 5, nullptr, 6, 3, 0, false},
                             {Type::JoinCorp, 1, 0, nullptr, 1, 0, 0, false},
                             {Type::ResearchArtifacts, 1, 2, &tables.m_lstArtifactData[2], 0, 0, 1, true},
                             {Type::SalvageArtifacts, 1, 2, &tables.m_lstArtifactData[2], 0, 0, 1, true},
                             {Type::SalvageArtifacts, 1, 2, &tables.m_lstArtifactData[3], 0, 0, 0, false},
                             {Type::DestroyKorvathShips, 1, 2, &tables.m_lstShipData[2], 0, 0, 1, true},
                             {Type::UpgradePlanetToLevel, 3, 5, nullptr, 5, 3, 3, true},
                             {Type::UpgradePlanetToLevel, 3, 5, nullptr, 6, 3, 0, false},
                             {Type::UpgradeToRSLevel, 1, 0, nullptr, 4, 0, 4, true},
                             {Type::GainInfluence, 9, 0, nullptr, 9, 0, 9, true},
                             {Type::GainInfluence, 9, 0, nullptr, -5, 0, 0, false},
                             {Type::UpgradeShip, 4, 5, nullptr, 3, 5, 4, true},
                             {Type::UnlockSector, 9, 4, nullptr, 4, 0, 4, true},
                             {Type::UnlockSector, 9, 4, nullptr, 3, 0, 3, false},
                             {Type::DestroyKorvathInHomeStar, 9, 5, nullptr, 0, 0, 0, true},
                             {Type::ReachInfluence, 0, 0, nullptr, 7, 0, 7, true},
                             {Type::ReachInfluence, 1, 0, nullptr, 7, 0, 7, false},  // he has none
                             {Type::UseDestinyNoSanct, 1, 3, nullptr, 1, 2, 0, false},
                             {Type::UseDestinyNoSanct, 1, 3, nullptr, 1, 3, 1, true},
                             {Type::DeliverShipmentsBatch, 1, 0, nullptr, 3, 0, 0, false},
                             {Type::DeliverShipmentsBatch, 1, 0, nullptr, 4, 0, 1, true},
                             {Type::EntrustInRS, 1, 0, &tables.m_lstArtifactData[2], 0, 0, 1, true},
                             {Type::EntrustInRS, 1, 0, &tables.m_lstArtifactData[2], 5, 0, 0, false},
                             {Type::UpgradeAllPlanets, 9, 0, nullptr, 1, 0, 1, true},
                             {Type::FillResearchStation, 9, 0, nullptr, 1, 0, 1, true},
                             {Type::FillResearchStation, 9, 0, nullptr, 2, 0, 2, false},
                             {Type::ConstructSecondSRS, 2, 0, nullptr, 0, 0, 2, true},  // the first stands already
                             {Type::ConstructTimeModulator, 9, 0, nullptr, 0, 0, 1, true},
                             {Type::WinBSWithModule, 1, 0, &match, 1, 0, 1, true},
                             {Type::WinBSWithModule, 1, 0, nullptr, 1, 0, 0, false}};
  // A kind without a case above gets two, one just short of the target of 10 and one that meets
  // it. The search runs once per kind, before either is added, so the first does not keep out the
  // second.
  for (int kind = 0; kind < c_numKinds; ++kind)  // all others count
    if (std::ranges::find(cases, Type(kind), &Case::Kind) == cases.end())
      for (int amount : {9, 10}) cases.push_back({Type(kind), 10, 0, nullptr, amount, 2, amount, amount == 10});
  for (const Case& c : cases) {
    // A new player for each case keeps progress from one report out of the next.
    LogicHumanPlayer player;
    const LogicPlayerGoal& goal = GiveGoal(player, c.Kind, c.Target, c.Param);
    player.GoalManager.UpdateGoal(c.Kind, c.Data, c.P1, c.P2);
    // Several cases share a kind, so the first report value is captured too, to tell them apart
    // when a check fails.
    CAPTURE(int(c.Kind));
    CAPTURE(c.P1);
    CHECK((goal.Progress == c.Progress && goal.Completed == c.Completed));
    CHECK(player.GoalManager.CanClaimGoal(0) == c.Completed);
  }
  LogicHumanPlayer player;  // two kinds hear of nothing: they look at the player
  // Taken as copies, since adding the second goal may move the first. IsGoalComplete gets the
  // player as an argument, so the copies still see his later changes.
  const LogicPlayerGoal research = GiveGoal(player, Type::Tut_DoResearch, 1),
                        join = GiveGoal(player, Type::JoinCorp, 1);
  CHECK((!research.IsGoalComplete(player) && !join.IsGoalComplete(player)));
  // The mere entry for a module counts as research, even with empty contents.
  player.TechManager.m_moduleInfos[0] = {};
  player.AllianceId = 5;
  CHECK((research.IsGoalComplete(player) && join.IsGoalComplete(player)));
}

namespace {
/// A host that keeps one player.
struct GoalHost : LogicSolarSystemListener {
  // Declared as a member so that reports from more than one star can add up in the same player.
  LogicHumanPlayer Player;

  void PostProcessCommand(LogicCommand& cmd, bool succeeded) override { cmd.PostProcessForPlayer(Player, succeeded); }
  // The id is ignored here, unlike in UpdatePlayerGoal, so this host suits only tests in which one
  // player acts.
  void RefreshAchievementProgressForPlayer(int64_t, UnlockType type, int amount) override {
    Player.AchievementManager.RefreshAchievementProgress(type, amount);
  }
  void RefreshPlayerRedStarLevel(int64_t, int level) override { Player.RedStarManager.MaxStarLevel = level; }
  void UpdatePlayerGoal(int64_t playerId, Type type, const LogicData* data, int i1, int i2) override {
    if (playerId == Player.Id) Player.GoalManager.UpdateGoal(type, data, i1, i2);
  }
};
}  // namespace

/// The kinds that modules, miners, scouts and fights report are seen where modules are tried and homes live.
TEST_CASE("trade, buildings, artifacts and missions bring their goals to an end") {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const GoalRows rows;
  // Matches the two shipments that are brought to port in one trip below.
  rows[Type::DeliverShipmentsBatch].IntParam = 2;
  rows[Type::UpgradeToRSLevel].GoalTarget = 2;
  // The battleship in the blue star carries this module, which is what makes its win count.
  rows[Type::WinBSWithModule].ModuleReq = tables.GetModuleByName("Battery")->m_dataIndex;
  const int scanner = tables.GetRedStarScanner()->m_dataIndex;
  struct Goal {
    Type Kind;
    int Target = 1, Param = 0;
  };
  // The order fixes the slots: the loop at the end takes goal i to be in slot i.
  const Goal goals[] = {{Type::Tut_DoRedStar},          {Type::Tut_ExpandToNewSector},
                        {Type::Tut_DoShipments, 2},     {Type::EarnShipmentCredits, 200},
                        {Type::DeliverShipmentsBatch},  {Type::FillResearchStation},
                        {Type::SalvageArtifacts, 1, 1}, {Type::UpgradeBuilding, 2, scanner},
                        {Type::UpgradeToRSLevel},       {Type::ConstructSecondSRS},
                        {Type::ConstructTimeModulator}, {Type::MineHydrogenInRS, 5},
                        {Type::WinBSWithModule}};
  // Declared before the stars, so it is destroyed after them and their Listener pointers stay
  // valid while they live.
  GoalHost host;
  // UpdatePlayerGoal drops reports for other ids, so without this no goal would move.
  host.Player.Id = HomeStar::Owner;
  for (const Goal& goal : goals) GiveGoal(host.Player, goal.Kind, goal.Target, goal.Param);

  HomeStar star;
  star.Listener = &host;
  LogicPlanet &base = star.AddPlanet({0, 3000}), &port = star.AddPlanet({3000, 3000}),
              &wild = star.AddPlanet({0, 9000}, 0);
  // The order is taken by value, so decltype names its concrete type and the shared pointer owns a
  // copy of its own. A refused order fails the test here and not only at its goal.
  const auto run = [&](auto order) {
    order.m_playerId = HomeStar::Owner;
    CHECK(star.m_commandManager->ExecuteCommand(std::make_shared<decltype(order)>(order), 0));
  };

  // Trade and planets
  LogicCapitalShip& transport = star.AddShip("Transport", base);
  // Two shipments of 100 credits serve three goals at once: 2 shipments, 200 credits and one batch
  // of 2.
  for (int i = 0; i < 2; ++i) {
    auto shipment = std::make_unique<LogicTransportItem>();
    shipment->ShipmentReward = 100;
    shipment->ShipmentOriginPlayerId = HomeStar::Owner;
    shipment->ShipmentDestinationObjectId = port.ObjectID;
    transport.AddTradeJob(std::move(shipment));
  }
  // Both shipments are for port, so the loop runs the star until the ship has docked there.
  transport.TravelTo(port);
  while (transport.DockedObjectID() != port.ObjectID) RunTicks(star, 10);

  // Looks up the first sector row marked for tutorial use and gives its index to the sector around
  // the wild planet, so that colonizing it serves the goal of expanding to a new sector.
  star.HexGrid.GetSectorAtPosition(wild.m_position)->SectorDataIndex =
      int(std::ranges::find(tables.m_lstYellowStarSectors, true, &LogicYellowStarSectorData::TutorialUse) -
          tables.m_lstYellowStarSectors.begin());
  star.AddShip("Transport", wild);
  run(LogicColonizePlanetCommand(wild, host.Player));

  // Buildings and artifacts
  const auto raise = [](LogicSpaceBuilding& building) {
    building.StartConstructionOrUpgradeToNextLevel();
    building.FinishConstructionNow();
  };
  // Returns the building already raised once. A further raise by the caller therefore makes its
  // second level, which the goal for the scanner asks for.
  const auto build = [&](const LogicSpaceBuildingData* row) -> LogicSpaceBuilding& {
    auto made = std::make_unique<LogicSpaceBuilding>(*row, true);
    made->m_position = {0, 6000};
    made->OwnerPlayerId = HomeStar::Owner;
    LogicSpaceBuilding& building = star.AddStaticObject(std::move(made));
    raise(building);
    return building;
  };
  build(tables.GetTimeModulator());
  raise(build(tables.GetRedStarScanner()));
  raise(build(tables.GetShortRangeScanner()));  // as the second one is built, which starts a level higher
  LogicSpaceBuilding& station = build(tables.GetResearchStation());

  // The same artifact is offered until the station takes no more, which fills it. Salvaging the
  // first one then matches the goal whose parameter is 1, the index of this artifact's row.
  LogicTransportItem artifact;
  artifact.Artifact = &tables.m_lstArtifactData[1];
  while (station.GetLogicComponent<LogicResearchComponent>()->AddResearchItem(artifact)) continue;
  run(LogicCommandSalvageArtifact(station, 0));

  artifact.Artifact = &tables.m_lstArtifactData[0];
  transport.AddTradeJob(std::make_unique<LogicTransportItem>(artifact));
  // The ship is saved with its artifact before RemoveFleet takes it out of the star, because
  // transport must not be used after that. The order then brings it back from the saved data as an
  // arriving fleet.
  LogicAddIncomingJumpFleetCommand arrival;
  arrival.m_fleetData = {transport.SaveToFB()};
  star.RemoveFleet(transport, false);
  run(arrival);

  // Missions
  LogicCapitalShip& miner = star.AddShip("Miner", base);
  star.OwnerPlayerId = 0;  // of a red star
  star.RedStarStats = std::make_unique<LogicRedStarMissionStats>();
  // The load is set by hand in place of mining and has to be there before the jump, which is when
  // it is reported.
  miner.GetLogicComponent<LogicMiningComponent>()->CarriedHydrogenFP = 50000;
  miner.OnShipJumping(false);

  // A second star with the same listener, so the win is credited to the same player.
  HomeStar blueStar;
  blueStar.Listener = &host;
  blueStar.AddShip("Battleship", blueStar.AddPlanet({0, 3000})).ReplaceModule(*tables.GetModuleByName("Battery"), 0, 0);
  LogicBlueStarMissionStats match;
  match.Initialize(20000, {0}, {1000}, {});
  // The only participant is the owner, who has access to the star, so a single Tick is enough to
  // end the match as his win.
  match.NumParticipants = 1;
  blueStar.PlayersWithAccess = {HomeStar::Owner};
  match.Tick(blueStar);

  // Checked only at the end, since several goals gather their progress from more than one step.
  for (size_t i = 0; i < std::size(goals); ++i) {
    CAPTURE(int(goals[i].Kind));
    CHECK(host.Player.GoalManager.CanClaimGoal(int(i)));
  }
}

TEST_CASE("a report reaches every goal of its kind, and achievements pass shipments on") {
  const GoalRows rows;
  LogicHumanPlayer player;
  GiveGoal(player, Type::Tut_DoShipments, 10);
  GiveGoal(player, Type::Tut_DoShipments, 3);
  // The 4 shipments go to both goals in full and are not divided: the first stands at 4 of 10, the
  // second is complete. Slot 2 does not exist and must simply not be claimable.
  player.AchievementManager.RefreshAchievementProgress(UnlockType::Shipments, 4);
  CHECK((player.AchievementManager.TotalNumberOfShipments == 4 && player.GoalManager.Slots[0].Goal->Progress == 4));
  CHECK((!player.GoalManager.CanClaimGoal(0) && player.GoalManager.CanClaimGoal(1) &&
         !player.GoalManager.CanClaimGoal(2)));
  // The player holds no goal of this kind, yet the report alone marks his training as completed.
  player.GoalManager.UpdateGoal(PlayerGoalType::Tut_DoRedStar, nullptr, 1, 0);
  CHECK(player.HasCompletedRSTutorial);
}

TEST_CASE("a goal is offered one level above the last, within its ranges") {
  const GoalRows rows;
  LogicPlayerGoalData& row = rows[Type::MineHydrogen];
  // Levels run from 0 to 2. No entry offers 0, a completed 0 offers 1, and a completed 2 offers 2
  // again because there is none above.
  row.m_levels = 3;
  LogicHumanPlayer player;
  const LogicSolarSystem home;
  const auto offered = [&] { return row.GetValidGoalLevelForPlayer(player, home); };
  CHECK(offered() == 0);
  for (auto [completed, next] : {std::pair(0, 1), {1, 2}, {2, 2}}) {
    player.GoalManager.CompletedGoalLevels[row.m_dataIndex] = completed;
    CHECK(offered() == next);
  }
  // The last value within the row's range of influence; one more point and -1 says that no level
  // fits.
  player.InfluencePoints = 9999999;
  CHECK(offered() == 2);
  ++player.InfluencePoints;
  CHECK(offered() == -1);

  // The check for goals offered once reads ServerFields, so a new player is made under the server
  // role.
  ServerRole server;
  LogicHumanPlayer known;
  CHECK(row.CheckPrerequisites(known));
  row.AppearsOnceOnly = true;
  // Both conditions are needed: the goal appears only once and has been offered already.
  known.ServerFields->OneTimeGoalsAlreadyOffered = {row.m_dataIndex};
  CHECK(!row.CheckPrerequisites(known));
}

TEST_CASE("an achievement can be claimed up to the level that is unlocked") {
  LogicHumanPlayer player;
  LogicAchievementManager& achievements = player.AchievementManager;
  CHECK(!achievements.CanAchievementBeClaimed(3));
  // Two levels are open, but the count is of achievements and not of levels, so it is 1.
  achievements.m_lstUnlockedAchievementLevels[3] = 2;
  CHECK((achievements.CanAchievementBeClaimed(3) && achievements.GetNumberOfUnclaimedAchievements() == 1));
  achievements.m_lstClaimedAchievementLevels[3] = 1;
  CHECK(achievements.CanAchievementBeClaimed(3));
  achievements.m_lstClaimedAchievementLevels[3] = 2;
  CHECK(!achievements.CanAchievementBeClaimed(3));

  // For an upgrade the highest report counts: after 5 and 3 the progress is 5, neither 8 nor 3.
  achievements.RefreshAchievementProgress(UnlockType::UpgradeBattleship, 5);
  achievements.RefreshAchievementProgress(UnlockType::UpgradeBattleship, 3);
  LogicAchievementData data;
  data.AchievementType = UnlockType::UpgradeBattleship;
  CHECK(achievements.GetCurrentProgress(data) == 5);
}
