#include "client/dialogs/alliances/infopage.h"

#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/alliances/editpage.h"
#include "client/dialogs/alliances/findpages.h"
#include "client/dialogs/players/memberrow.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/hints.h"
#include "client/ui/messages.h"
#include "client/view/transitions.h"
#include "engine/ui/field.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"
#include "logic/core/text.h"
#include "logic/core/time.h"
#include "logic/players/alliancedata.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/alliance.h"

template <class Message> static void Send(int64_t allianceId) {
  Message request;
  if constexpr (requires { request.AllianceId; }) request.AllianceId = allianceId;
  ClientApplication::Instance->SendMessageToServer(request);
}

bool AllianceInfoPage::IsOwn() const { return AllianceId == LocalPlayer()->AllianceId; }

N AllianceInfoPage::View() {
  N members = row(txt("", "head").fit(28).as(m_numMembers).grow(), txt("TID_UI_INFLUENCE", "small"));
  N main = col(m_canGoBack ? BackRow() : N().off(), HeadView(), RulesView(), std::move(members),
               List(m_members).name("members").grow(), ButtonsView())
               .gap(16);
  N back = btn([this] { m_pages.IsOpen = false; },
               row(img("icons/previous", 40), txt("", "head").as(m_besideTitle)).gap(20));
  N beside = col(back.tint("cyan").pad(8, 8), List(m_beside).grow()).gap(16);
  N waiting = col(gap(), row(gap(), img("LoadingGalaxy", 300), gap()), gap());
  N ended = col(m_canGoBack ? BackRow() : N().off(), gap(), txt("TID_CORP_ENDED").wrap().align(0.5f), gap());
  return stack(waiting.as(m_waiting), ended.off().as(m_ended),
               m_pages.View(std::move(main), std::move(beside)).alpha(0).as(m_content));
}

N AllianceInfoPage::HeadView() {
  N level = txt("", "strong").as(m_level);
  if (IsOwn())
    level = btn([this] { ShowLevels(); }, row(std::move(level), img("icons/next", 32).tint("cyan")).gap(12).pad(20, 12))
                .frame("frame/button")
                .tint("edge")
                .name("levels");
  N relics = IconText("icons/relic", m_relics).as(m_relicsArea);
  N score = IconText("Stars/RedStar", m_eventScore).as(m_eventScoreArea);
  return row(Build(m_badge, 230.f),
             col(txt("", "strong").size(40).fit(30).as(m_name), row(std::move(level), std::move(relics), gap()).gap(24),
                 row(IconText("icons/influence", m_influence), std::move(score), gap()).gap(28))
                 .gap(16)
                 .grow())
      .gap(28);
}

N AllianceInfoPage::RulesView() {
  const auto rule = [](std::string_view icon, Widget& text) {
    return row(img(icon, 36).tint("mist"), txt("", "small").fit(28).as(text)).gap(12).w(0).grow();
  };
  N history = row(rule("icons/victory", m_wins), img("icons/next", 32).tint("cyan").as(m_historyArrow));
  if (IsOwn()) history = btn([this] { ShowHistory(); }, std::move(history)).name("history");
  N description = List(m_descriptionArea);
  Add(m_descriptionArea->Container, txt("", "small").ink("snow").wrap().as(m_description));
  return col(std::move(description),
             row(rule("icons/join", m_joinType), rule("icons/influence", m_minInfluence)).gap(20),
             row(rule("icons/region", m_region), history.w(0).grow().as(m_history)).gap(20))
      .gap(12)
      .pad(24, 18)
      .frame("frame/tile")
      .tint("edge");
}

N AllianceInfoPage::ButtonsView() {
  const auto leave = [] {
    ShowConfirmDialog(Loc("TID_CORP_LEAVE_CONFIRM"), [](std::string_view) { Send<LogicMessageLeaveAlliance>(0); });
  };
  const auto edit = [this] { AlliancesDialog::Instance->ShowEditAlliance(m_alliance); };
  const auto join = [id = AllianceId] {
    if (MayHaveAlliance()) Send<LogicMessageJoinAlliance>(id);
  };
  return row(Button("TID_UI_LEAVE", "edge", leave).name("leave").as(m_leave).w(0).grow(),
             Button("icons/inbox", "TID_UI_MESSAGE", "edge", [] { Toggle<SendAllianceMessageDialog>(); })
                 .as(m_message)
                 .w(0)
                 .grow(),
             Button("icons/edit", "TID_UI_EDIT", "own", edit).as(m_edit).w(0).grow(),
             Button("TID_UI_JOIN", "green", join).as(m_join).w(0).grow())
      .gap(16);
}

void AllianceInfoPage::OnStart() { Send<LogicMessageAskForAllianceInfo>(AllianceId); }

void AllianceInfoPage::OnUpdate() {
  constexpr float highest = 200;  // of a description. Longer ones scroll: the buttons below stay in view
  m_descriptionArea->Root.SetSize({-1, std::min(m_description.GetRect().Size().y, highest)});
  m_pages.Update();
  const AllianceMemberRole role = LocalPlayer()->AllianceRole;
  m_join.Show(LocalPlayer()->AllianceId == 0);
  m_leave.Show(IsOwn());
  m_message.Show(IsOwn() && LogicAllianceMember::CanSendAllianceMessages(role));
  m_edit.Show(IsOwn() && LogicAllianceMember::CanEditAllianceSettings(role));
}

void AllianceInfoPage::OnAllianceDataReceived(const LogicAlliance& alliance) {
  m_alliance = alliance;
  const LogicAllianceHeader& header = alliance.m_header;
  const bool hasEnded = alliance.m_lstMembers.empty();
  m_waiting.Show(false);
  m_ended.Show(hasEnded);
  m_content.Show(!hasEnded);
  m_content.SetAlpha(1);
  m_badge->SetBadge(header.m_badge, header.AllianceLevel);
  m_name.SetText(header.m_allianceName, Trust::None);
  m_level.SetText(Loc("TID_CORP_LEVEL", header.AllianceLevel + 1));
  m_influence.SetText(Amount(header.m_alliancePoints));
  m_relics.SetText(Amount(header.m_numRelics));
  m_relicsArea.Show(header.m_numRelics > 0);
  m_eventScore.SetText(Amount(header.m_eventScore));
  m_eventScoreArea.Show(Globals().PrivateRSEventClientDisplayMode == 2);
  m_description.SetText(alliance.m_description, Trust::None);
  m_descriptionArea->Root.Show(!alliance.m_description.empty());
  m_joinType.SetTextId(GetAllianceJoinTypeDescription(alliance.JoinType));
  m_region.SetText(GetRegionName(std::max(alliance.AllianceRegion, 0)));
  m_minInfluence.SetText(Loc("TID_CORP_INFO_MININFLUENCE_VAL", Amount(alliance.MinInfluenceToJoin)));
  m_wins.SetText(Loc("TID_CORP_INFO_WS_WINS", alliance.WSWins));
  const bool hasHistory = !alliance.WhiteStarHistoricResults.empty();
  m_history.SetAlpha(alliance.WSWins > 0 || hasHistory ? 1.f : 0.f);
  m_historyArrow.Show(IsOwn() && hasHistory);
  m_numMembers.SetText(Loc("TID_ALLIANCE_ITEM_MEMBERS_COUNT",
                           AmountOf(int(alliance.m_lstMembers.size()), header.GetMaxAllowedMembers())));
  ShowMembers();
}

/// The strongest come first. Those who can still take part in a white star are counted in this order.
void AllianceInfoPage::ShowMembers() {
  std::vector<LogicAllianceMember> members(m_alliance.m_lstMembers.rbegin(), m_alliance.m_lstMembers.rend());
  std::ranges::stable_sort(members, std::greater(),
                           [](const LogicAllianceMember& m) { return m.PlayerInfo.InfluencePoints; });
  const auto isEligible = [](const LogicAllianceMember& m) {
    return m.ParticipatesInCurrentWhiteStar || m.PlayerInfo.HasAccessToWhiteStars;
  };
  const int cap = LogicAlliance::GetNumWhiteStarParticipants(int(std::ranges::count_if(members, isEligible)));
  int position = 0, participants = 0;
  Sync<AllianceMemberItem>(m_members->Container, members,
                           [&](AllianceMemberItem& item, const LogicAllianceMember& member) {
                             item.SetElement(++position, member, participants, cap);
                           });
}

void AllianceInfoPage::ShowLevels() {
  m_pages.Open();
  m_besideTitle.SetTextId("TID_UI_LEVEL");
  m_beside->DeleteAllItems();
  for (int level = 0; level < int(LogicDataTables::Instance->m_lstAllianceLevels.size()); ++level)
    Make<AllianceLevelInfoItem>(m_beside->Container)->InitForLevel(level, m_alliance.m_header);
  m_beside->ScrollToItem(m_alliance.m_header.AllianceLevel, 0.25f);
}

void AllianceInfoPage::ShowHistory() {
  if (m_alliance.WhiteStarHistoricResults.empty()) return;
  m_besideTitle.SetTextId("TID_ROW_STAR_WHITESTAR");
  m_beside->DeleteAllItems();
  for (const LogicWhiteStarHistoricResult& result : m_alliance.WhiteStarHistoricResults | std::views::reverse)
    Make<WhiteStarHistoricResultItem>(m_beside->Container)->SetHistoryItem(result);
  m_pages.Open();
}

// What each level brings

N AllianceLevelInfoItem::View() {
  N relics =
      row(img("icons/relic", 36), Bar(m_relicsBar).tint("RelicColor").grow(), txt("", "small").as(m_relics)).gap(14);
  return row(Build(m_badge, 150.f), col(col().gap(4).as(m_stats), relics.off().as(m_relicsArea)).gap(8).grow())
      .gap(32)
      .pad(28, 16)
      .frame("frame/tile");
}

void AllianceLevelInfoItem::InitForLevel(int level, const LogicAllianceHeader& alliance) {
  const auto& levels = LogicDataTables::Instance->m_lstAllianceLevels;
  const LogicAllianceLevelData &data = levels[size_t(level)], &before = levels[size_t(std::max(level - 1, 0))];
  const auto add = [&](bool isShown, std::string_view name, const std::string& value) {
    if (isShown) Add(m_stats, row(txt(name, "small").grow(), txt(value, "number").size(28)));
  };
  add(level == 0 || data.MaxMembers > before.MaxMembers, "TID_CORP_MAX_MEMBERS", std::to_string(data.MaxMembers));
  add(data.PassiveIncomeModifier > before.PassiveIncomeModifier, "TID_CORP_PASSIVE_INCOME_BONUS",
      Text("+", data.PassiveIncomeModifier - 100, "%"));
  add(data.ArtifactYieldBonus > before.ArtifactYieldBonus, "TID_CORP_ARTIFACT_YIELD_BONUS",
      Text("+", data.ArtifactYieldBonus, "%"));

  m_badge->SetBadge(alliance.m_badge, level);
  Root.SetTint(FindColour(level <= alliance.AllianceLevel ? "own" : "edge"));
  Root.SetAlpha(level > alliance.AllianceLevel + 1 ? 0.5f : 1);
  m_relicsArea.Show(level == alliance.AllianceLevel + 1 && data.RelicsRequired > 0);
  m_relics.SetText(AmountOf(alliance.m_numRelics, data.RelicsRequired));
  m_relicsBar.SetFill(std::min(1.f, Fraction(float(alliance.m_numRelics), float(data.RelicsRequired))));
}

// Its white stars

N WhiteStarHistoricResultItem::View() {
  const auto side = [](Ref<CorporationBadge>& badge, Widget& name, Widget& score) {
    return col(row(gap(), Build(badge, 96.f), gap()), txt("", "small").fit(28).align(0.5f).as(name),
               txt("", "number").align(0.5f).as(score))
        .gap(4)
        .w(0)
        .grow(2);
  };
  const auto replay = [this] { RequestReplay(m_replay, false); };
  return row(side(m_badge1, m_name1, m_score1),
             col(gap(), txt("", "small").align(0.5f).as(m_age),
                 row(gap(),
                     WithTooltip(IconButton("icons/replay", "edge", replay), Loc("TID_UI_WATCH_REPLAY"))
                         .name("watch-replay")
                         .as(m_viewReplay),
                     gap()),
                 gap())
                 .gap(12)
                 .w(0)
                 .grow(1),
             side(m_badge2, m_name2, m_score2))
      .pad(20, 14)
      .frame("frame/row");
}

/// Green when the own alliance, which stands left, has won.
void WhiteStarHistoricResultItem::SetHistoryItem(const LogicWhiteStarHistoricResult& result) {
  const auto show = [](CorporationBadge& badge, const Widget& name, const LogicAllianceHeader& alliance) {
    badge.SetBadge(alliance.m_badge, alliance.AllianceLevel);
    name.SetText(alliance.m_allianceName, Trust::None);
  };
  show(*m_badge1.Get(), m_name1, result.Alliance1);
  show(*m_badge2.Get(), m_name2, result.Alliance2);
  m_score1.SetText(std::to_string(result.Score1));
  m_score2.SetText(std::to_string(result.Score2));
  m_age.SetText(Age(result.Timestamp));
  m_age.Show(LogicTime::GetSecondsSinceTimestamp(result.Timestamp) > 3600);
  m_replay = result.ReplayID;
  m_viewReplay.Show(result.ReplayVersion == Globals().ReplayVersion);
  Root.SetTint(FindColour(result.Score1 > result.Score2 ? "green" : result.Score1 < result.Score2 ? "red" : "edge"));
}

// A message to all

N SendAllianceMessageDialog::View() {
  return Window("TID_UI_MESSAGE", area(Globals().MaxAllianceMessageLength).h(300).as(m_message),
                Button("icons/send", "TID_UI_SEND", "own", [this] { OnSendMessage(); }));
}

void SendAllianceMessageDialog::InitializeDialog() {
  Dialog::InitializeDialog();
  m_message.As<Field>()->Hint = Loc("TID_CHAT_LINE_HINT");
  Stage::The().Select(m_message);
}

/// A message that is refused stays to be mended.
void SendAllianceMessageDialog::OnSendMessage() {
  LogicMessageSendAllianceInboxMessage message;
  message.Message = m_message.As<Field>()->GetText();
  if (message.Message.empty()) return Refuse("TID_CORP_MESSAGE_ERROR_TOO_SHORT");
  if (GetUtf16Length(message.Message) > Globals().MaxAllianceMessageLength)
    return Refuse("TID_CORP_MESSAGE_ERROR_TOO_LONG");
  ClientApplication::Instance->SendMessageToServer(message);
  AddHUDMessage(Loc("TID_CORP_MESSAGE_SENT"));
  OnConfirm();
}
