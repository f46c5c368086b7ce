/*
 * Checks that players and alliances survive saving and loading, and what happens when a save is
 * incomplete or names something that does not exist. FillPlayer gives the managers contents, so
 * that a field lost on the way shows up as a difference between two saves. SaveToFB with true
 * keeps what belongs to the server, with false it leaves that out. Other tests cover experience,
 * the byte layout of records, and the ranks and badges of an alliance.
 */
#include <doctest/doctest.h>

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/wire.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savebuffer.h"
#include "logic/ships/moduledata.h"
#include "savedata.h"
#include "tests/logic/role.h"

/// Something in every manager.
static void FillPlayer(LogicHumanPlayer& player) {
  player.Name = "Nova";
  player.HomeSolarSystemId = 77;
  player.AllianceName = "Orion";
  player.AllianceBadge = {2, 1, 3, 6};
  player.InfluencePoints = player.MaxInfluenceReached = 120;
  player.AddPremiumCurrency(33);
  // Comes before the income is set, so that the defaults cannot replace it.
  player.EconomyManager.LoadDefault();
  player.EconomyManager.SetBCIncomeForSolarSystem(77, 10, 5000, 20, 6000, 3, 4);
  player.XPManager.AddXP(5000);
  player.TutorialManager.TutorialStep = 12;
  player.TechManager.m_moduleInfos[3] = {40, 2};
  player.TechManager.m_unlockededShipLevels[1] = 2;
  // Points into the shared table of modules, so a loaded player must find the same row again by
  // its index.
  player.TechManager.ModuleUnderResearch = &LogicDataTables::Instance->m_lstModuleData[3];
  player.ModuleAwardManager.ArtifactToAwardedModulesMap[5] = {1, 2};
  player.DistinctionManager.UnlockedDistinctions = {4, 9};
  player.DiplomacyManager.m_numDiplomacySlots = 2;
  // The two lists run side by side: entry i of the second belongs to request i of the first, so
  // they need the same length.
  player.DiplomacyManager.m_outgoingRequests = {99};
  player.DiplomacyManager.m_outgoingRequestBuildings = {1};
  DiplomacyContact& contact = player.DiplomacyManager.m_diplomacyContacts.emplace_back();
  contact.playerId = 43;
  contact.IncomeHistory.Initialize();
  player.InboxManager.m_messagesList.emplace_back().CustomPlayerInfo = player.CreateNewPlayerInfo();
  player.AchievementManager.m_lstUnlockedAchievementLevels = {{3, 1}, {0, 2}};
  player.ShipInventory.AllShips.push_back({77, 5, 1, "Comet", 3});
  player.OfflineReport.ShipLostInfos.emplace_back().StarName = "Vega";
  player.RedStarManager.LastRedStarMissionResults.emplace().PlayersWhoContributed = {42, 7};
  player.WhiteStarInfo.emplace().StarID = 8;
  player.GoalManager.Slots.emplace_back().Goal.emplace().Progress = 6;
  player.GoalManager.CompletedGoalLevels[2] = 1;
}

TEST_CASE("a loaded player is the player that was saved") {
  ServerRole server;
  LogicHumanPlayer player, copy;
  FillPlayer(player);
  player.ServerFields->KnownAlts = {5};
  copy.LoadFromFB(player.SaveToFB(true));
  // Comparing whole saves covers each saved field without naming it. The storage, the level and
  // the module pointer are checked apart, in the loaded player itself.
  CHECK(copy.SaveToFB(true) == player.SaveToFB(true));
  CHECK((copy.EconomyManager.MaxBCStorage == 5000 && copy.XPManager.GetLevel() == player.XPManager.GetLevel()));
  CHECK((copy.TechManager.ModuleUnderResearch->m_dataIndex == 3 && copy.ServerFields->KnownAlts.contains(5)));

  // The copy still holds the server's data from the first load, so this also shows that loading
  // clears what the save lacks.
  copy.LoadFromFB(player.SaveToFB(false));  // what clients get
  CHECK((copy.ServerFields->KnownAlts.empty() && copy.ModuleAwardManager.ArtifactToAwardedModulesMap.empty()));
}

TEST_CASE("a star without a level is of the highest, unless the player is still in training") {
  for (const bool hasTrained : {false, true}) {
    LogicHumanPlayer player, copy;
    player.HasCompletedRSTutorial = hasTrained;
    // A star is set but no level, so loading has to supply one: MaxStarLevel, here 4, after the
    // training and 0 before it.
    player.RedStarManager.CurrentStarId = 7;
    player.RedStarManager.MaxStarLevel = 4;
    copy.LoadFromFB(player.SaveToFB(true));
    CHECK(copy.RedStarManager.CurrentStarLevel == (hasTrained ? 4 : 0));
  }
}

TEST_CASE("a save without its tables leaves the managers alone, tells of it, and gives a new economy") {
  // Gathers the errors in one string, so the check below covers their order and number as well as
  // their text.
  struct Host : LogicCallbacks {
    void debug_error(const std::string& error) override { Errors += error + "\n"; }
    std::string Errors;
  };
  const auto usual = std::exchange(LogicCallbacks::Instance, std::make_unique<Host>());
  LogicHumanPlayer player;
  // FillPlayer sets no id, and the expected messages name 42.
  player.Id = 42;
  FillPlayer(player);
  // Only plain fields are set, so every table of a manager is absent from the save.
  LogicHumanPlayerSaveDataT data;
  data.Name = "Nova";
  data.InfluencePoints = 500;
  player.LoadFromFB(PackSave(data, "QPSV"));
  CHECK(static_cast<Host&>(*LogicCallbacks::Instance).Errors ==
        "sd.RedStarManager null, player=42\nsd.TutorialManager null, player=42\nsd.TechManager null, player=42\n"
        "sd.XPManager null, player=42\nsd.BcManager null, player=42\nsd.EventManager null, player=42\n"
        "sd.DiplomacyManager null, player=42\nsd.AchievementManager null, player=42\n");
  // The two sorts of absence differ: the tutorial keeps its 12 from FillPlayer, while ships and
  // white star are emptied.
  CHECK((player.TutorialManager.TutorialStep == 12 && player.ShipInventory.AllShips.empty() && !player.WhiteStarInfo));
  CHECK(player.EconomyManager.m_StoredBC == Globals().StartingPlayerBCAmount);
  // The save has no maximum of influence, so it is raised to the current 500 in place of the
  // former 120.
  CHECK((player.AllianceBadge == LogicBadge::GetDefaultBadge() && player.MaxInfluenceReached == 500));
  // The instance is global, so later tests need the usual one back. CHECK, unlike REQUIRE, lets
  // the test run on to this line after a failure.
  LogicCallbacks::Instance = std::move(const_cast<std::unique_ptr<LogicCallbacks>&>(usual));
}

TEST_CASE("a save with a goal that does not exist is refused and changes nothing") {
  LogicHumanPlayer player, other;
  FillPlayer(player);
  FillPlayer(other);
  other.Name = "Hacker";
  // An index far beyond the table of goals. Loading must notice it before it assigns anything,
  // which is why the old name is checked after the throw.
  other.GoalManager.Slots[0].Goal->DataIdx = 100000;
  CHECK_THROWS_AS(player.LoadFromFB(other.SaveToFB(false)), DataError);
  CHECK(player.Name == "Nova");
}

TEST_CASE("experience raises the level, which stays") {
  struct Host : LogicHumanPlayerListener {
    void RecordPremiumCurrencyPurchase(int, const std::string&) override {}
    void OnGainedLevel() override { ++LevelsGained; }
    void StartBlueStarSearch(int, int, int) override {}
    int LevelsGained = 0;
  } host;
  LogicHumanPlayer player;
  player.Listener = &host;
  player.TutorialManager.TutorialStep = 1000;
  // GetXPForLevel counts levels from 0, so 2 asks for the third.
  const int third = LogicXPManager::GetXPForLevel(2), numLevels = int(LogicDataTables::Instance->m_xpTable.size());
  player.XPManager.AddXP(third - 1);
  // One point short of the third level GetLevel says 1, while CalculateLevelFromXP says 2 because
  // it counts from 1.
  CHECK((player.XPManager.GetLevel() == 1 && LogicXPManager::CalculateLevelFromXP(third - 1) == 2));
  player.XPManager.AddXP(1);
  // Takes all the experience away again, but the level reached stays at 2.
  player.XPManager.AddXP(-third);
  CHECK((player.XPManager.GetLevel() == 2 && host.LevelsGained == 2 && player.GoalManager.Slots.size() == 1));
  // Added twice, so that the sum would overflow if it were not held at INT_MAX. The level stops at
  // the last row of the table.
  player.XPManager.AddXP(INT_MAX);
  player.XPManager.AddXP(INT_MAX);
  CHECK((player.XPManager.GetLevel() == numLevels - 1 && player.XPManager.XP == INT_MAX));
  CHECK(LogicXPManager::CalculateLevelFromXP(INT_MAX) == numLevels);
}

TEST_CASE("records have their exact form on the wire") {
  LogicAccount account;
  account.m_Id = 42;
  account.m_password = Guid::FromText("00112233-4455-6677-8899-aabbccddeeff");
  Writer writer;
  writer(account);
  // The 36 bytes are the password as text: 32 hex digits and 4 hyphens.
  CHECK(writer.m_bytes.size() == 8 + 1 + 36 + 1 + 1 + 1 + 1 + 8);
  LogicAccount copy;
  // The account has no device id, and reading it must leave the one that the copy already has.
  copy.m_deviceId = "phone";
  Reader reader(writer.m_bytes);
  reader(copy);
  CHECK((copy.m_password == account.m_password && copy.m_deviceId == "phone"));

  LogicShipInfo ship;
  ship.uid = account.m_password;
  Writer shipWriter;
  shipWriter(ship);
  // Here the same id takes 16 raw bytes behind a length of 4 bytes, which starts at 4 + 4 + 4 + 1
  // + 1 = 14.
  CHECK(shipWriter.m_bytes.size() == 4 + 4 + 4 + 1 + 1 + 4 + 16 + 4 + 4);
  // The length 16 has its lowest byte first, and so has the first group of the id: 00112233 begins
  // with 0x33 at 14 + 4 = 18.
  CHECK((shipWriter.m_bytes[14] == 16 && shipWriter.m_bytes[18] == 0x33));
}

TEST_CASE("ranks, badges and levels of an alliance") {
  using Role = AllianceMemberRole;
  // The first role is the one who acts, the second the one acted upon.
  CHECK(LogicAllianceMember::CanPromote(Role::Leader, Role::CoLeader));
  CHECK(!LogicAllianceMember::CanPromote(Role::CoLeader, Role::CoLeader));
  CHECK(!LogicAllianceMember::CanDemote(Role::Leader, Role::Member));
  CHECK(LogicAllianceMember::CanKick(Role::Elder, Role::Member));
  CHECK(!LogicAllianceMember::CanEditAllianceSettings(Role::Elder));
  CHECK(LogicAllianceMember::CanInvite(Role::Elder));

  LogicBadge badge{1, 0, 0, 0};  // its symbol is a border
  // The order matters: the first Validate refuses the badge and replaces it with the default,
  // which the second then accepts.
  CHECK((!badge.Validate() && badge == LogicBadge::GetDefaultBadge() && badge.Validate()));
  const std::vector<int>& sizes = Globals().WSBucketSizes;
  // A number between two sizes is raised to the next one, so one less than the smallest gives the
  // smallest.
  CHECK(LogicAlliance::GetNumWhiteStarParticipants(sizes[0] - 1) == sizes[0]);
  CHECK(LogicAlliance::GetNumWhiteStarParticipants(sizes.back()) == sizes.back());
  // A level of -1 stands for no bonus and leaves the amount unchanged.
  CHECK(LogicAlliance::ModifyPassiveIncomeAmount(1000, -1) == 1000);

  LogicAlliance alliance, copy;
  alliance.m_header.m_allianceName = "Orion";
  alliance.m_lstMembers.emplace_back().PlayerInfo.PlayerName = "Nova";
  alliance.WhiteStarHistoricResults.emplace_back().Score1 = 3;
  copy.LoadFromFB(alliance.SaveToFB());
  CHECK(copy.SaveToFB() == alliance.SaveToFB());
  CHECK(copy.m_lstMembers[0].PlayerInfo.PlayerName == "Nova");
}
