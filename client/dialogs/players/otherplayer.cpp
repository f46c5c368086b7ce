#include "client/dialogs/players/otherplayer.h"

#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/players/memberrow.h"
#include "client/player/otherplayers.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/players/achievementdata.h"
#include "logic/players/distinctiondata.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "net/client/clientapplication.h"
#include "net/messages/answers/social.h"
#include "net/messages/requests/social.h"

namespace {

/// One of the other player's achievements: its name and the levels that he has reached.
class AchievementShortItem : public Panel {
 public:
  void SetUnlockedLevel(const LogicAchievementData& achievement, int level) {
    static const Input s_on("on");
    m_name.SetTextId(achievement.TID);
    while (m_levels.ItemCount() < size_t(achievement.m_levels)) Add(m_levels, img("LevelStar", 32));
    for (int i = 0; i < achievement.m_levels; ++i) m_levels.Item(size_t(i)).Set(s_on, level >= i);
  }
  N View() override {
    return col(txt().fit(28).as(m_name), row().gap(6).as(m_levels)).gap(6).pad(20, 12).frame("frame/row").tint("edge");
  }

 private:
  Widget m_name, m_levels;
};

}  // namespace

// The dialog

N OtherPlayerInfoDialog::View() {
  const auto invite = [this] {
    InviteToAlliance(m_player.PlayerID);
    OnCancelled();
  };
  N buttons = row(
      Button("TID_UI_DIPLOMACY", "edge", [this] { OnRequestDiplomacyClicked(); }).as(m_diplomacy).grow(),
      Button("TID_PLAYER_DETAILS_INVITE", "edge", invite).as(m_invite).grow(),
      Button("TID_PLAYER_DETAILS_VISIT", "own", [this] { StartTransitionToPlayersSystem(m_player.PlayerID); }).grow());
  N content = col(Build(m_nameAndLevel), Build(m_alliance), Build(m_distinctions), Heading("TID_UI_ACHIEVEMENTS"),
                  List(m_achievements).h(700).grow(), buttons.gap(16));
  N waiting = col(gap(), row(gap(), img("LoadingGalaxy", 300), gap()), gap());
  return WithHints(
      m_hints, Window("TID_UI_PROFILE", stack(waiting.as(m_waiting), content.gap(20).alpha(0).as(m_content)).grow()));
}

void OtherPlayerInfoDialog::Show(int64_t playerId) {
  m_player.PlayerID = playerId;
  AskServerForPlayerInfo(playerId, [dialog = Ref(this)](const LogicMessagePlayerInfoResponse& answer) {
    if (dialog) dialog->OnPlayerInfoRetrieved(answer);
  });
}

/// Where a new link could begin.
static const LogicSpaceBuilding* GetFirstAvailableDiplomacyStation() {
  const LogicSolarSystem* const star = CurrentSolarSystem();
  if (!star) return nullptr;
  for (const LogicStaticObject& object : star->SortedStaticObjects) {
    const auto* const building = dynamic_cast<const LogicSpaceBuilding*>(&object);
    if (building && building->OwnerPlayerId == LocalPlayer()->Id && building->LinkedDiplomacyPlayerId == 0 &&
        building->m_data == LogicDataTables::Instance->GetDiplomacyCenter() && !building->IsUnderConstruction())
      return building;
  }
  return nullptr;
}

void OtherPlayerInfoDialog::OnPlayerInfoRetrieved(const LogicMessagePlayerInfoResponse& answer) {
  m_player = answer.PlayerInfoResponse;
  m_waiting.Show(false);
  m_content.SetAlpha(1);
  m_nameAndLevel->InfoPopup = m_hints;
  m_nameAndLevel->SetPlayerInfo(m_player);
  m_alliance->Refresh(m_player);
  m_distinctions->Refresh(m_player, m_hints);
  m_invite.Show(CanInviteToAlliance(m_player));
  m_diplomacy.Show(GetFirstAvailableDiplomacyStation() &&
                   !LocalPlayer()->DiplomacyManager.HasEstablishedDiplomaticRelationsWith(m_player.PlayerID));
  if (!m_tiles) m_tiles = Add(m_achievements->Container, wrap().cell(476).gap(12));
  Sync<AchievementShortItem>(m_tiles, LogicDataTables::Instance->m_lstAchievementData,
                             [&](AchievementShortItem& item, const LogicAchievementData& achievement) {
                               const auto level = answer.AchievementStatus.find(achievement.m_dataIndex);
                               const bool hasLevel = level != answer.AchievementStatus.end();
                               item.SetUnlockedLevel(achievement, hasLevel ? level->second : -1);
                             });
}

void OtherPlayerInfoDialog::OnRequestDiplomacyClicked() const {
  const LogicSpaceBuilding* const building = GetFirstAvailableDiplomacyStation();
  if (!building) return Refuse("TID_OTHER_PLAYER_DIPLOMACY_CANNOT_LINK_NO_BUILDING");
  LogicMessageRequestDiplomacyContact request;
  request.targetPlayerId = m_player.PlayerID;
  request.buildingIndex = building->GetDiplomacyBuildingIndex();
  ClientApplication::Instance->SendMessageToServer(request);
}

// Medals

N DistinctionList::View() { return wrap().gap(16).as(m_medals); }

/// Of each group the best one, after those without a group.
static std::vector<const LogicDistinctionData*> ChooseMedals(const std::vector<int>& unlocked) {
  const auto& rows = LogicDataTables::Instance->m_lstDistinctions;
  std::vector<const LogicDistinctionData*> alone, best;
  for (const int index : unlocked) {
    if (index < 0 || size_t(index) >= rows.size()) continue;
    const LogicDistinctionData& row = rows[size_t(index)];
    const auto rival = std::ranges::find(best, row.GroupName, &LogicDistinctionData::GroupName);
    if (row.GroupName.empty()) alone.push_back(&row);
    else if (rival == best.end()) best.push_back(&row);
    else if (row.GroupPriority < (*rival)->GroupPriority) *rival = &row;
  }
  alone.insert(alone.end(), best.begin(), best.end());
  return alone;
}

void DistinctionList::Refresh(const LogicPlayerInfo& player, Ref<InfoPopupWithDim> hints) {
  while (m_medals.ItemCount() > 0) Destroy(m_medals.Item(0));
  const auto medals = ChooseMedals(player.UnlockedDistinctions);
  Root.Show(!medals.empty());
  for (const LogicDistinctionData* const medal : medals) {
    const auto explain = [=, seconds = player.timeInTop1Spot] {
      std::string text = Loc(medal->TID_Description);
      if (medal->ShowDurationInTopSpot) text += "\n\n" + Loc("TID_DISTINCTION_TOP1_DURATION", Duration(seconds, true));
      if (hints) hints->ShowHintText(text, Loc(medal->TID));
    };
    N picture = row(gap(), img("badges/playerBadges/" + medal->Icon, 84), gap());
    Add(m_medals, btn(explain, picture.w(140).pad(12, 12)).frame("frame/tile").tint("edge").name(medal->m_name));
  }
}

// The alliance

N AllianceCard::View() {
  N names = col(txt("", "strong").fit(28).as(m_name), txt("", "small").as(m_role)).gap(6);
  return btn([this] { ShowAlliance(m_allianceId); },
             row(Build(m_badge, 112.f), names.grow(), img("icons/next", 40).tint("cyan")).gap(28).pad(24, 12))
      .frame("frame/tile")
      .tint("edge")
      .name("alliance");
}

void AllianceCard::Refresh(const LogicPlayerInfo& player, int level) {
  m_allianceId = player.AllianceID;
  Root.Show(player.AllianceID != 0);
  m_badge->SetBadge(player.AllianceBadge, level);
  m_name.SetText(player.AllianceName, Trust::None);
  m_role.SetTextId(GetAllianceRoleDescription(player.AllianceRole));
}
