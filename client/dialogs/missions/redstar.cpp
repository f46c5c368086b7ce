#include "client/dialogs/missions/redstar.h"

#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/player/spendbutton.h"
#include "client/ui/commondialogs.h"
#include "client/ui/controls.h"
#include "client/ui/messages.h"
#include "client/ui/pieces.h"
#include "client/view/highlighter.h"
#include "client/view/staticobject.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/gendata.h"
#include "logic/players/humanplayer.h"
#include "logic/world/spacebuilding.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"
#include "net/messages/requests/stars.h"

static const LogicStarManager& Mission() { return LocalPlayer()->RedStarManager; }
static const LogicSolarSystemGenData& RedStars() { return *LogicDataTables::Instance->GetRedStarGenData(); }

N RedStarDialog::View() {
  N pages = stack(ScanView(), SearchingView(), StarFoundView(), LastResultView());
  return Window("", Build(m_pages, std::move(pages)).h(1060).grow());
}

N RedStarDialog::ScanView() {
  N level = row(StepButton("icons/previous", [this] { ModifyStarLevel(-1); }).as(m_lower),
                txt("", "title").align(0.5f).as(m_level).grow(),
                StepButton("icons/next", [this] { ModifyStarLevel(1); }).as(m_higher));
  N type =
      btn([this] { m_privateMatch = !m_privateMatch; },
          row(col(txt("", "strong").fit(28).as(m_searchType), txt("", "small").fit(28).as(m_searchTypeInfo)).grow(),
              img("icons/next", 40).tint("mist"))
              .gap(16)
              .pad(24, 14));
  N join = btn([] { FollowLink("__joincorp"); },
               txt("TID_ROW_GOAL_JOINALLIANCE_DESCR", "small").ink("cyan").align(0.5f).pad(0, 14));
  return LayOutPage(stack(img("grand/Red", 860).place(InMiddle)),
                    col(level.gap(16).as(m_pickLevel), txt("", "small").wrap().align(0.5f).as(m_influence)),
                    col(type.frame("frame/row").tint("edge").name("type").as(m_allianceSearch), join.as(m_joinAlliance),
                        SpendFuelButton(m_searchButton, "TID_UI_SEARCH")));
}

N RedStarDialog::SearchingView() {
  return LayOutPage(m_search.View("grand/Red", "red"),
                    col(txt().wrap().align(0.5f).as(m_searchLevel), m_search.TimeView()),
                    col(Build<SearchHint>("TID_MISSIONS_DLG_SEARCHING_HINT_", Globals().RedStarHintsCount,
                                          Globals().RedStarHintTimer)));
}

N RedStarDialog::StarFoundView() {
  const auto visit = [] {
    if (Mission().CurrentStarId != 0) StartTransitionToSolarSystem(Mission().CurrentStarId);
  };
  N way = txt("TID_RED_STAR_FOUND_HINT", "small").wrap().align(0.5f);
  return LayOutPage(stack(img("grand/Red", 860).place(InMiddle)), col(m_star.View(), std::move(way)).gap(16),
                    col(Button("TID_UI_LEAVE", "edge", [] { OnArchiveClicked(); }).name("abandon").as(m_archive),
                        Button("TID_OBJECT_ACTION_VISIT_STAR", "own", visit).name("visit")));
}

N RedStarDialog::LastResultView() {
  const auto dismiss = [] {
    ClientSettingsManager::Instance->Values.LastRedStarMissionResultsSeen = Mission().LastStarId;
  };
  N score = row(img("icons/influence", 84), txt("", "number").size(96).as(m_score)).gap(20);
  return LayOutPage(stack(img("grand/RedNova", 760).place(InMiddle), score.place(InMiddle)),
                    col(Heading("TID_UI_LAST_MISSION").align(0.5f), txt().wrap().align(0.5f).as(m_result)),
                    col(Build(m_replay), Button("TID_OK", "own", dismiss).name("dismiss").as(m_dismiss)));
}

void RedStarDialog::Show(const LogicSpaceBuilding& scanner) {
  m_scannerId = scanner.ObjectID;
  m_pickedRedStarLevel = Mission().GetMaxRedStarMissionLevel();
  TitleField.SetText(ClientStaticObject::GetObjectName(&scanner), Trust::Player);
  m_searchButton->IsSpendValidCallback = [this] { return MaySearch(); };
  m_searchButton->SpendSuccessCallback = [] {
    if (Instance) Instance->SendSearch();
  };
  CreateHighlighter(Root, ViewOf<ClientObject>(&scanner));
}

bool RedStarDialog::HasNewResult() {
  return ::HasNewResult(Mission(), &ClientSettingsManager::Settings::LastRedStarMissionResultsSeen);
}

RedStarDialog::Areas RedStarDialog::GetArea() {
  const LogicStarManager& mission = Mission();
  if (mission.Searching) return Searching;
  if (mission.CurrentStarId != 0) return StarFound;
  return HasNewResult() ? LastResult : Scan;
}

void RedStarDialog::OnUpdate() {
  Dialog::OnUpdate();
  const Areas area = GetArea();
  m_pages->SetShown(area);
  switch (area) {
    case Scan: return ShowScan();
    case Searching: return ShowSearch();
    case StarFound: return ShowStar();
    default: return ShowLastResult();
  }
}

// Before the search

void RedStarDialog::ShowScan() {
  const LogicHumanPlayer& player = *LocalPlayer();
  if (player.AllianceId == 0) m_privateMatch = false;  // he may have left it just now
  if (m_pickedRedStarLevel == 0) m_pickedRedStarLevel = Mission().GetMaxRedStarMissionLevel();  // no longer a training
  const bool hasChoice = Mission().GetMaxRedStarMissionLevel() > 1;
  const bool canPick = hasChoice || player.InfluencePoints > 0;
  m_pickLevel.Show(canPick);
  m_lower.Show(hasChoice);
  m_higher.Show(hasChoice);
  m_level.SetText(Loc("TID_MODULE_LEVEL_INDICATOR", m_pickedRedStarLevel));
  m_influence.SetText(canPick ? DescribeInfluence() : Loc("TID_OBJECTIVE_RS_DETAILS"));
  m_searchButton->SetPrice(RedStars().HydrogenSearchCost[m_pickedRedStarLevel], "rs_search");
  m_allianceSearch.Show(player.AllianceId != 0);
  m_joinAlliance.Show(player.AllianceId == 0 && player.XPManager.GetLevel() >= Globals().AlliancesUnlockLevel - 1);
  const std::string type =
      std::string("TID_MISSIONS_DLG_RED_STAR_SEARCH_TYPE_") + (m_privateMatch ? "PRIVATE" : "PUBLIC");
  m_searchType.SetTextId(type);
  m_searchTypeInfo.SetTextId(type + "_DESCR");
}

/// What a mission of the chosen level can bring. Who has much influence gains nothing on a low one.
std::string RedStarDialog::DescribeInfluence() const {
  const int level = m_pickedRedStarLevel;
  const LogicSolarSystemGenData& stars = RedStars();
  if (LocalPlayer()->InfluencePoints <= stars.Influence_Max[level])
    return Loc("TID_MISSIONS_DIALOG_SEARCH_INFLUENCE_INFO", stars.InfluenceDiff_Min[level],
               stars.InfluenceDiff_Max[level]);
  const auto* const scanner = FindObject<LogicSpaceBuilding>(m_scannerId);
  return Loc(scanner && level < scanner->m_upgradeLevel + 1 ? "TID_MISSIONS_DIALOG_SEARCH_NO_INLUENCE"
                                                            : "TID_MISSIONS_DIALOG_SEARCH_NO_INLUENCE_UPGRADE");
}

/// From the highest level it goes on with the first one.
void RedStarDialog::ModifyStarLevel(int diff) {
  const int most = Mission().GetMaxRedStarMissionLevel(), level = m_pickedRedStarLevel + diff;
  m_pickedRedStarLevel = level > most ? 1 : level < 1 ? most : level;
}

bool RedStarDialog::MaySearch() const {
  const bool isLocked = Globals().DisableRSSearchDuringTutorial && m_pickedRedStarLevel >= 1 &&
                        LocalPlayer()->TutorialManager.IsHardTutorialActive();
  if (isLocked) Refuse("TID_CMD_FAILED_TUTORIAL");
  return !isLocked;
}

void RedStarDialog::SendSearch() const {
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = uint8_t(m_pickedRedStarLevel);
  search.IsPrivateAllianceSearch = m_privateMatch;
  Buy(search, {LogicCommand::Price::Hydrogen, RedStars().HydrogenSearchCost[m_pickedRedStarLevel]});
}

// The search

void RedStarDialog::ShowSearch() const {
  const LogicStarManager& mission = Mission();
  m_searchLevel.SetText(mission.CurrentStarLevel < 1
                            ? Loc("TID_UI_SEARCHING")
                            : Loc("TID_MISSIONS_ITEM_STATUS_SEARCHING_FOR_RED_STAR", mission.CurrentStarLevel));
  m_search.Show(mission);
}

// The star

void RedStarDialog::ShowStar() const {
  m_star.Show(Mission().StarName, Mission().CurrentStarSupernovaTimestamp);
  m_archive.Show(LocalPlayer()->TutorialManager.CanCancelRedStar());
}

void RedStarDialog::OnArchiveClicked() {
  ShowConfirmDialog(Loc("TID_MISSIONS_DLG_ABANDON_STAR_CONFIRM"), [](std::string_view) {
    LogicMessageAbandonStar abandon;
    abandon.StarType = 0;
    ClientApplication::Instance->SendMessageToServer(abandon);
  });
}

// How it ended

static std::string DescribeResult(const LogicStarManager& mission) {
  if (!mission.LastRedStarMissionResults) return "";
  const LogicRedStarMissionStats& stats = *mission.LastRedStarMissionResults;
  if (std::ranges::find(stats.PlayersWhoContributed, LocalPlayer()->Id) == stats.PlayersWhoContributed.end())
    return Loc("TID_MISSIONS_DLG_LAST_MISSION_DESCR_NOT_PARTICIPATED");
  const bool isLost = stats.CalculateTotalScore() < stats.ScoreThreshold;
  return Loc(std::string("TID_MISSIONS_DLG_LAST_MISSION_DESCR_") + (isLost ? "LOST" : "WON") +
             (mission.LastStarScore == 0 ? "_NO_CHANGE" : ""));
}

void RedStarDialog::ShowLastResult() const {
  const LogicStarManager& mission = Mission();
  const bool isOver = LogicTime::GetSecondsUntilFutureTimestamp(mission.CurrentStarSupernovaTimestamp) < 0;
  m_replay->Offer(mission.LastStarId, isOver && mission.ReplayVersion == Globals().ReplayVersion);
  m_score.SetText((mission.LastStarScore >= 0 ? "+" : "") + std::to_string(mission.LastStarScore));
  m_result.SetText(DescribeResult(mission));
}
