#include "client/dialogs/players/actions.h"
#include "client/dialogs/players/diplomacy.h"
#include "client/dialogs/players/playerinfo.h"
#include "client/player/otherplayers.h"
#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "net/messages/answers/social.h"
#include "tests/screens/shown/home.h"

/// Open, reached, and over.
static void GiveGoals(LogicHumanPlayer& player) {
  const auto add = [&](const char* name, int progress, int target) -> LogicPlayerGoal& {
    const auto& rows = LogicDataTables::Instance->m_lstPlayerGoals;
    LogicPlayerGoalSlot& slot = player.GoalManager.Slots.emplace_back();
    LogicPlayerGoal& goal = slot.Goal.emplace();
    goal.DataIdx = std::ranges::find(rows, name, &LogicPlayerGoalData::m_name)->m_dataIndex;
    if (!goal.GetData().IsTutorial()) slot.TimeForNextGoal = LogicTime::GetFutureTimestamp(93605);
    goal.Progress = progress, goal.GoalTarget = target;
    goal.CreditsReward = 15000, goal.FuelReward = 450, goal.CrystalsReward = 8;
    goal.Completed = progress >= target;
    return goal;
  };
  add("TUT_DoShipments", 4, 10);
  add("EarnCredits", 15000, 15000);
  add("UpgradeShipyard", 2, 3);
  add("UpgradeShipyard", 3, 3).Claimed = true;
}

static const Screen s_objectives{"objectives", [](Widget at) {
                                   Make<ShownHome>(at);
                                   GiveGoals(*LocalPlayer());
                                   Make<PlayerInfoDialog>(at);
                                 }};
static const Screen s_achievements{"achievements", [](Widget at) {
                                     Make<ShownHome>(at);
                                     LogicAchievementManager& manager = LocalPlayer()->AchievementManager;
                                     manager.m_lstUnlockedAchievementLevels = {{0, 1}, {1, 3}, {2, 2}};
                                     manager.m_lstClaimedAchievementLevels = {{0, 0}, {1, 3}, {2, 2}};
                                     manager.TotalNumberOfShipments = 350;
                                     manager.MaxPlanetUpgradeLevel = 17;
                                     Make<PlayerInfoDialog>(at)->m_Tabs->SetCurrentPage(1);
                                   }};
static const Screen s_ownProfile{"profile", [](Widget at) {
                                   Make<ShownHome>(at);
                                   LogicHumanPlayer& player = *LocalPlayer();
                                   player.Name = "Wwwwwwwwwwwwww";
                                   player.AllianceId = 7;
                                   player.AllianceName = "Wwwwwwwwwwwwwwwwwwww";
                                   player.DistinctionManager.UnlockedDistinctions = {0, 1, 2, 3};
                                   player.AllianceBadge = LogicBadge::GetDefaultBadge();
                                   LogicDailyNumbersReport& income = player.EconomyManager.CreditIncomePerDayReport;
                                   income.Initialize();
                                   income.StoredNumbersPerPeriod = {1200000, 5100000, 4700000, 3300000, 3800000, 0, 1};
                                   Make<PlayerInfoDialog>(at)->m_Tabs->SetCurrentPage(2);
                                 }};
static const Screen s_otherProfile{"profile-other", [](Widget at) {
                                     Make<ShownHome>(at);
                                     Make<OtherPlayerInfoDialog>(at)->Show(7);
                                     LogicMessagePlayerInfoResponse answer;
                                     answer.PlayerInfoResponse = LocalPlayer()->CreateNewPlayerInfo();
                                     answer.PlayerInfoResponse.PlayerID = 7;
                                     answer.PlayerInfoResponse.PlayerName = "Maro Vey";
                                     answer.PlayerInfoResponse.AllianceID = 5;
                                     answer.PlayerInfoResponse.AllianceName = "Wwwwwwwwwwwwwwwwwwww";
                                     answer.PlayerInfoResponse.UnlockedDistinctions = {0, 1, 2, 3, 4, 5, 6};
                                     answer.AchievementStatus = {{0, 3}, {1, 2}, {4, 0}};
                                     OnPlayerInfoRetrieved(answer);
                                   }};

/// With an ally, and with somebody who is in no alliance.
static void ShowActions(Widget at, int64_t hisAlliance) {
  Make<ShownHome>(at);
  LogicHumanPlayer& player = *LocalPlayer();
  player.AllianceId = 7;
  player.AllianceRole = AllianceMemberRole::Leader;
  auto* const popup = Make<PlayerActionsPopup>(at);
  popup->PlayerInfo = player.CreateNewPlayerInfo();
  popup->PlayerInfo.PlayerID = 7;
  popup->PlayerInfo.PlayerName = "Maro Vey";
  popup->PlayerInfo.AllianceID = hisAlliance;
  popup->PlayerInfo.AllianceRole = AllianceMemberRole::Elder;
  popup->OpenedFrom = PlayerActionsPopup::GlobalChat;
}
static const Screen s_actions{"player-actions", [](Widget at) { ShowActions(at, 7); }};
static const Screen s_actionsAlone{"player-actions-alone", [](Widget at) { ShowActions(at, 0); }};

// Diplomacy

static LogicDiplomacyManager& OpenDiplomacy(Widget at, bool isLinked) {
  const auto* const home = Make<ShownHome>(at);
  LogicSpaceBuilding& building = home->FindBuilding("DiplomacyCenter");
  building.LinkedDiplomacyPlayerId = isLinked ? 2 : 0;
  LogicDiplomacyManager& diplomacy = LocalPlayer()->DiplomacyManager;
  diplomacy.m_numDiplomacySlots = 1;
  for (int id = 2; id < 14; ++id) {
    LogicPlayerInfo& info = diplomacy.PlayerInfos[id];
    info.PlayerID = id;
    info.PlayerName = "Isolde Wwwwwwww";
    info.PlayerXP = 1000 << id;
  }
  Make<DiplomacyLinkDialog>(at)->Show(building);
  return diplomacy;
}

static const Screen s_link{"diplomacy", [](Widget at) {
                             DiplomacyContact& contact = OpenDiplomacy(at, true).m_diplomacyContacts.emplace_back();
                             contact.playerId = 2;
                             contact.tsContactEstablished = LogicTime::GetCurrentTimestamp() - 2000000;
                             contact.totalTaxCollected = 1864000;
                             contact.IncomeHistory.Initialize();
                             contact.IncomeHistory.StoredNumbersPerPeriod = {4100, 8000, 9400, 7100, 6600, 5200, 7400};
                           }};
static const Screen s_linkRequests{"diplomacy-requests", [](Widget at) {
                                     LogicDiplomacyManager& diplomacy = OpenDiplomacy(at, false);
                                     diplomacy.m_incomingRequests = {2, 3, 4};
                                     diplomacy.m_outgoingRequests = {5};
                                     diplomacy.m_outgoingRequestBuildings = {0};
                                   }};
static const Screen s_recommended{"diplomacy-recommended", [](Widget at) {
                                    std::vector<LogicPlayerInfo> players;
                                    for (const auto& [id, info] : OpenDiplomacy(at, false).PlayerInfos)
                                      players.push_back(info);
                                    DiplomacyLinkDialog::Instance->ReceiveRecommendedPlayersList(players);
                                  }};
