#include "client/dialogs/chat/entry.h"

#include <charconv>

#include "client/dialogs/chat/page.h"
#include "client/dialogs/chat/window.h"
#include "client/dialogs/players/actions.h"
#include "client/dialogs/players/memberrow.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "client/ui/sounds.h"
#include "client/view/layers.h"
#include "client/view/shownstar.h"
#include "client/view/touch/camera.h"
#include "client/view/transitions.h"
#include "client/view/units.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/gendata.h"
#include "logic/players/humanplayer.h"
#include "logic/world/staticobject.h"
#include "net/client/clientapplication.h"
#include "net/client/clientutils.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/stars.h"

using Entry = LogicStreamEntry;

// What the kinds of entries show

enum class Rows {
  Line,     // what somebody says
  Event,    // what he did, in one line
  Place,    // the same with something to look at
  Request,  // a card with an answer
  RedStar,
  Banner  // it has happened to all
};

static std::string GetName(const Entry& entry) { return entry.StringParam; }
static std::string GetRedStarLevel(const Entry& entry) { return std::to_string(entry.IntParam & 0xFF); }
static std::string GetAllianceLevel(const Entry& entry) { return std::to_string(entry.IntParam + 1); }

static constexpr struct Kind {
  int Type;
  const char *Text, *Sign, *Ink;  // without a sign, the sender's level
  Rows Row = Rows::Event;
  std::string (*GetArgument)(const Entry&) = nullptr;
} c_kinds[] = {
    {Entry::ChatLine, "", nullptr, "snow", Rows::Line},
    {Entry::AllianceJoin, "TID_CHAT_ENTRY_JOIN", "icons/plus", "chatgreen"},
    {Entry::AllianceLeft, "TID_CHAT_ENTRY_LEFT", "icons/leave", "chatred"},
    {Entry::AllianceRequestJoin, "TID_CHAT_ENTRY_REQUEST_JOIN", nullptr, "chatgreen", Rows::Request},
    {Entry::AllianceMemberPromoted, "TID_CHAT_ENTRY_PROMOTED", "icons/promote", "chatgold", Rows::Event, GetName},
    {Entry::AllianceMemberDemoted, "TID_CHAT_ENTRY_DEMOTED", "icons/demote", "chatred", Rows::Event, GetName},
    {Entry::AllianceMemberKicked, "TID_CHAT_ENTRY_KICK", "icons/kick", "chatred", Rows::Event, GetName},
    {Entry::AllianceSettingsChanged, "TID_CHAT_ENTRY_CORP_SETTINGS_CHANGED", "icons/settings", "chatgreen"},
    {Entry::AlliancePvPMatchEnteredQueue, "TID_CHAT_ENTRY_SEARCH_PVP", "icons/search", "chatgreen"},
    {Entry::AlliancePvPMatchingComplete, "TID_CHAT_ENTRY_SEARCH_PVP_COMPLETE", "Stars/WhiteStar", "chatgreen",
     Rows::Banner},
    {Entry::AlliancePvPMatchCancelled, "TID_CHAT_ENTRY_SEARCH_PVP_CANCELLED", "icons/search", "chatred"},
    {Entry::StarSystemViewShare, "TID_CHAT_ENTRY_SHARE_VIEW", "icons/view", "chatgreen", Rows::Place},
    {Entry::ShareRedStarReplay, "TID_CHAT_ENTRY_REPLAY_SHARED", "icons/replay", "chatgreen", Rows::Place},
    {Entry::Ping, "TID_CHAT_ENTRY_PING", "icons/ping", "chatgreen", Rows::Place},
    {Entry::RedStarSearch, "TID_CHAT_ENTRY_STARTED_RED_STAR_SEARCH", "Stars/RedStar", "chatgreen", Rows::RedStar,
     GetRedStarLevel},
    {Entry::AllianceLevelUp, "TID_CHAT_ENTRY_CORP_LEVEL_UP", "sign/star", "gold", Rows::Banner, GetAllianceLevel},
};
/// A newer server may know more.
static constexpr Kind c_unknown{-1, "<STREAM_DNF>", "icons/events", "snow"};

static const Kind& FindKind(const Entry& entry) {
  const auto kind = std::ranges::find(c_kinds, entry.EntryType, &Kind::Type);
  return kind == std::end(c_kinds) ? c_unknown : *kind;
}

static std::string Tint(std::string_view text, std::string_view ink) {
  return ReplaceColorBlock(Text("<color>", text, "</color>"), FindColour(ink));
}

static std::string Describe(const Entry& entry) {
  const Kind& kind = FindKind(entry);
  if (&kind == &c_unknown) return Escape(kind.Text);
  return Tint(kind.GetArgument ? Loc(kind.Text, kind.GetArgument(entry)) : Loc(kind.Text), kind.Ink);
}

static bool IsOwn(const Entry& entry) { return entry.sender && entry.sender->PlayerID == LocalPlayer()->Id; }

// Searches for red stars

enum RedStarStates { Searching, InProgress, Done, Unknown };

/// What an entry tells of a red star: "0|" or "1|" and when it ends, or "2" and the score.
struct RedStar {
  explicit RedStar(const Entry& entry)
      : Level(entry.IntParam & 0xFF), Players(entry.IntParam >> 8 & 0xFF), Text(entry.StringParam) {
    const char state = Text.empty() ? '?' : Text[0];
    State = state >= '0' && state <= '2' ? RedStarStates(state - '0') : Unknown;
    const LogicSolarSystemGenData& stars = *LogicDataTables::Instance->GetRedStarGenData();
    const bool isKnown = Level < std::distance(stars.NumPlayersWithAccess.begin(), stars.NumPlayersWithAccess.end());
    MostPlayers = isKnown ? stars.NumPlayersWithAccess[Level] : 5;
    Cost = isKnown ? stars.HydrogenSearchCost[Level] : 0;
  }
  int GetSecondsLeft() const {
    int end = 0;
    const char* const last = Text.data() + Text.size();
    if (!Text.substr(0, 2).ends_with('|') || std::from_chars(Text.data() + 2, last, end).ptr != last) return 0;
    return std::max(0, LogicTime::GetSecondsUntilFutureTimestamp(end));
  }

  const int Level, Players;
  const std::string_view Text;
  RedStarStates State;
  int MostPlayers, Cost;
};

/// Takes part in it, even if the row is gone by then.
static std::function<void()> MakeJoin(const Entry& entry) {
  const RedStar star(entry);
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = uint8_t(star.Level);
  search.IsPrivateAllianceSearch = search.JoinExistingAllianceSearch = true;
  if (star.State == InProgress) search.ExistingMatchToJoin = entry.LongParam;
  return [search]() mutable { ClientApplication::Instance->SendMessageToServer(search); };
}

// The row

StreamEntryItem::StreamEntryItem(const ChatContainer& page, LogicStreamEntry entry)
    : m_page(page), m_entry(std::move(entry)) {}

N StreamEntryItem::View() {
  const Kind& kind = FindKind(m_entry);
  const auto press = [this] { OnPressed(); };
  if (kind.Row == Rows::Banner) {
    const auto line = [] { return N().h(2).frame("frame/swatch").tint("edge").alpha(0.6f).grow(); };
    const auto star = [&] { return img(kind.Sign, 40).tint(kind.Ink); };
    return btn(press, row(line(), star(), txt("", "strong").size(30).as(m_title), star(), line()).gap(18).pad(16, 14));
  }
  N sign = kind.Sign ? img(kind.Sign, kind.Row == Rows::RedStar ? 76 : 48).tint(kind.Ink) : Build(m_level, 72.f);
  N texts = col(row(txt("", "strong").size(30).wrap().as(m_title).grow(), txt("", "small").size(26).as(m_time)).gap(16))
                .gap(4);
  if (kind.Row == Rows::Line || kind.Row == Rows::Place) texts.add(txt("", "body").size(32).wrap().as(m_message));
  if (kind.Row == Rows::Request) texts.add(RequestView());
  if (kind.Row == Rows::RedStar) texts.add(RedStarView());
  N face = row(stack(std::move(sign)).align(0.5f).w(76), texts.grow()).gap(20).pad(20, 12);
  if (kind.Row == Rows::Place)
    face.add(IconButton("icons/next", "edge", [this] { GoToSharedPlace(); }).name("go there"));
  if (kind.Row == Rows::Request || kind.Row == Rows::RedStar) face.frame("frame/tile").tint("edge");
  else if (kind.Row == Rows::Line && IsOwn(m_entry)) face.frame("frame/row").tint("own");
  return btn(press, std::move(face));
}

void StreamEntryItem::OnAwake() {
  m_isFolded = m_body && RedStar(m_entry).State == Done;
  m_body.Show(!m_isFolded);
  Root.SetAlpha(m_isFolded ? 0.5f : 1);
  if (m_join) m_join->IsSpendValidCallback = [this] { return MayJoin(); };
  Refresh();
}

void StreamEntryItem::SetEntry(const LogicStreamEntry& entry) {
  m_entry = entry;
  Refresh();
}

/// With his rank, where it means something.
std::string StreamEntryItem::DescribeSender() const {
  if (!m_entry.sender) return "";
  const std::string name = IsOwn(m_entry) ? Tint(GetYourEmpireName(), "own") : Escape(m_entry.sender->PlayerName);
  if (m_page.Page != ChatContainer::Alliance || m_entry.EntryType != Entry::ChatLine) return name;
  const std::string role = Loc(GetAllianceRoleDescription(m_entry.sender->AllianceRole));
  return name + "  <size=26>" + Tint(role, "mist") + "</size>";
}

void StreamEntryItem::Refresh() {
  const Kind& kind = FindKind(m_entry);
  const std::string sender = kind.Row == Rows::Banner ? "" : DescribeSender();
  m_title.SetText(kind.Row == Rows::Line ? sender
                  : sender.empty()       ? Describe(m_entry)
                                         : sender + " " + Describe(m_entry));
  m_message.SetText(m_entry.entryLine, Trust::Player);
  m_message.Show(!m_entry.entryLine.empty());
  if (m_level) {
    m_level->Root.Show(m_entry.sender.has_value());
    if (m_entry.sender) m_level->RefreshForCustomPlayer(*m_entry.sender);
  }
  ShowAge();
  if (kind.Row == Rows::Request) ShowRequest();
  if (!m_join) return;
  m_join->SpendSuccessCallback = MakeJoin(m_entry);
  ShowRedStar();
}

void StreamEntryItem::ShowAge() const {
  const int age = LogicTime::GetCurrentTimestamp() - m_entry.dateSent.GetTimestamp();
  m_time.SetText(age < 60 ? "" : ClientUtils::getFormattedTime(age, false, true));
}

void StreamEntryItem::OnUpdate() {
  constexpr float refreshTime = 10;
  m_timeToRefresh -= Clock::The().Dt;
  if (m_timeToRefresh < 0) m_timeToRefresh = refreshTime, ShowAge();
  if (!m_body) return;
  if (!m_isFolded) ShowRedStar();
  UpdateFold();
}

// What can be done with whoever sent it

void StreamEntryItem::OnPressed() {
  if (!m_body) return OnInfoPressed();
  if (m_fold.Value > 0) return;  // on its way
  m_isFolded = !m_isFolded;
  m_fold = {m_isFolded ? m_content.GetRect().Size().y : 1};
  m_body.Show(true);
}

/// An event may be about an object of the star. Some kinds use the number for something else.
static bool HasLocationEvent(const Entry& entry) {
  return entry.IntParam != -1 && entry.EntryType != Entry::AllianceRequestJoin &&
         entry.EntryType != Entry::RedStarSearch && entry.EntryType != Entry::AllianceLevelUp;
}

static void ViewLocation(int objectId) {
  const auto* const object = FindObject<LogicStaticObject>(objectId);
  if (!object) return;
  SolarSystemCamera::Instance->InterpolateTo(ToWorld(object->GetPosition()), 0.25f);
  SolarSystemCamera::Instance->ZoomInterpolateTo(SolarSystemCamera::MinZoomFactor, 0.25f, false);
}

void StreamEntryItem::OnInfoPressed() {
  const LogicPlayerInfo* const sender = m_entry.sender ? m_page.FindLatestInfo(m_entry.sender->PlayerID) : nullptr;
  if (!sender || sender->PlayerID == 0) return;
  using Popup = PlayerActionsPopup;
  const Popup::Places places[] = {Popup::Elsewhere, Popup::AllianceChat, Popup::GlobalChat};
  ShowPlayerActions(m_actions, Root, *sender, places[m_page.Page]);
  if (m_actions.Open && HasLocationEvent(m_entry))
    static_cast<Popup*>(m_actions.Open.Get())->AddButton("TID_CHAT_POPUP_VIEW_LOCATION", [id = m_entry.IntParam] {
      ViewLocation(id);
    });
}

// Shared views, replays and pings

void StreamEntryItem::GoToSharedPlace() const {
  if (m_entry.EntryType == Entry::ShareRedStarReplay) return RequestReplay(m_entry.LongParam, false);
  ChatWindow::Instance->Close();
  if (m_entry.EntryType == Entry::Ping) return ShowPing(true);
  const LogicSolarSystem* const star = CurrentSolarSystem();
  if (star && star->SolarSystemID == m_entry.LongParam)
    return SolarSystemCamera::Instance->GotoEncodedPositionAndZoom(m_entry.StringParam);
  SolarSystemCamera::NextEncodedZoomPos = m_entry.StringParam;
  StartTransitionToSolarSystem(m_entry.LongParam);
}

void StreamEntryItem::ShowPing(bool centerCamera) const {
  StarScene* const scene = ShownStar::Instance ? ShownStar::Instance->Scene.get() : nullptr;
  if (!scene || !scene->System->m_star) return;
  SFXManager::OnPing();
  const vec2 at = ToWorld(LogicVector2::FromLong(m_entry.LongParam));
  if (centerCamera) SolarSystemCamera::Instance->InterpolateTo(at, 0.25f);
  const auto colour =
      m_entry.sender ? GetPlayerColor(m_entry.sender->PlayerID, m_entry.sender->AllianceID, false) : std::nullopt;
  scene->WorldEffects.Play("PingIndicatorTemplate", {nullptr, Xf::At(at), Layers().Fleets},
                           colour.value_or(FindColour("white")));
}

// Requests to join the alliance

N StreamEntryItem::RequestView() {
  N reject = Button("TID_UI_REJECT", "edge", [this] { Respond(false); }).w(0).grow();
  N accept = Button("TID_UI_ACCEPT", "green", [this] { Respond(true); }).w(0).grow();
  return col(row(std::move(reject), std::move(accept)).gap(12).pad(0, 6).as(m_answers),
             txt("", "small").wrap().off().as(m_status));
}

void StreamEntryItem::ShowRequest() const {
  static constexpr const char* c_outcomes[] = {"", "TID_CHAT_REQUEST_ACCEPT", "TID_CHAT_REQUEST_REJECT",
                                               "TID_CHAT_REQUEST_CORP_FULL",
                                               "TID_CHAT_REQUEST_FAIL_PLAYER_JOINED_ANOTHER"};
  const int state = m_entry.IntParam;
  if (state < 0 || state >= int(std::size(c_outcomes))) return;
  m_answers.Show(state == 0 && LogicAllianceMember::CanRespondToJoinRequests(LocalPlayer()->AllianceRole));
  m_status.Show(state != 0);
  if (state != 0) m_status.SetText(Loc(c_outcomes[state], m_entry.StringParam));
}

void StreamEntryItem::Respond(bool isYes) const {
  LogicMessageRespondToAllianceJoinRequest response;
  response.RequestID = m_entry.ID;
  response.Response = isYes;
  ClientApplication::Instance->SendMessageToServer(response);
}

// The card of a red star

N StreamEntryItem::RedStarView() {
  N state = row(txt("", "small").fit(20).as(m_status).grow(), img("icons/time", 30).tint("mist"),
                txt("", "number").size(28).as(m_timer))
                .gap(10);
  N players = row(img("icons/alliance", 32).tint("mist"), Bar(m_fill).tint("red").grow(),
                  txt("", "number").size(28).as(m_players))
                  .gap(10);
  const auto visit = [this] {
    const int64_t star = m_entry.LongParam;
    ChatWindow::Instance->Close();
    StartTransitionToSolarSystem(star);
  };
  N search =
      row(col(std::move(state), std::move(players)).gap(10).grow(),
          IconButton("icons/view", "edge", visit).name("visit").as(m_visit), SpendFuelButton(m_join, "TID_UI_JOIN"))
          .gap(14);
  N score = IconText("icons/influence", m_score);
  return stack(col(search.off().as(m_search), score.off()).as(m_content)).clip().as(m_body);
}

void StreamEntryItem::ShowRedStar() const {
  const RedStar star(m_entry);
  if (star.State == Unknown) return;
  m_search.Show(star.State != Done);
  Widget(m_score.Get()->Parent).Show(star.State == Done && star.Text.size() > 1);
  if (star.State == Done) return m_score.SetText(star.Text.substr(1), Trust::None);
  m_timer.SetText(Duration(star.GetSecondsLeft()));
  m_status.SetTextId(star.State == Searching ? "TID_CHAT_CORP_RED_STAR_SEARCH_IN_PROGRESS"
                                             : "TID_CHAT_CORP_RED_STAR_IN_PROGRESS");
  m_players.SetText(Text(star.Players, "/", star.MostPlayers));
  m_fill.SetFill(star.MostPlayers > 0 ? Fraction(float(star.Players), float(star.MostPlayers)) : 0);
  m_visit.Show(m_entry.LongParam != 0);
  m_join->SetPrice(star.Cost, "join_rs");
  m_join->Root.SetAlpha(FindObstacleToJoin() ? 0.25f : 1);
}

/// The text that tells why he cannot join, or null.
const char* StreamEntryItem::FindObstacleToJoin() const {
  const LogicStarManager& own = LocalPlayer()->RedStarManager;
  if (own.GetMaxRedStarMissionLevel() < RedStar(m_entry).Level) return "TID_CHAT_CANNOT_JOIN_RED_STAR_LEVEL";
  const bool isFree = own.CurrentStarId == 0 && !own.Searching && !IsOwn(m_entry);
  return isFree ? nullptr : "TID_CHAT_CANNOT_JOIN_RED_STAR_ALREADY_IN";
}

/// A mission that is under way may soon end: he is asked first.
bool StreamEntryItem::MayJoin() const {
  if (const char* const obstacle = FindObstacleToJoin()) return AddHUDMessage(Loc(obstacle), true), false;
  const RedStar star(m_entry);
  if (star.State != InProgress) return true;
  const auto join = [cost = star.Cost, send = m_join->SpendSuccessCallback](std::string_view) {
    ConfirmFuelSpend(cost, send, "join_rs");
  };
  ShowConfirmCurrencySpendDialog(Hydrogen, star.Cost, 0, Loc("TID_CHAT_JOIN_IN_PROGRESS_CONFIRM"), join);
  return false;
}

/// Slides its lower part out or in.
void StreamEntryItem::UpdateFold() {
  constexpr float collapseTime = 0.12f;
  if (m_fold.Value <= 0) return;
  const float whole = m_content.GetRect().Size().y, target = m_isFolded ? 0 : whole;
  m_fold.Step(target, collapseTime, Clock::The().Dt, 1);
  m_body.SetSize({-1, m_fold.Value});
  if (m_fold.Value != target) return;
  m_fold = {};
  m_body.SetSize({-1, -1});
  m_body.Show(!m_isFolded);
  Root.SetAlpha(m_isFolded ? 0.5f : 1);
  if (!m_isFolded) m_page.OnRowOpened(*this);
}
