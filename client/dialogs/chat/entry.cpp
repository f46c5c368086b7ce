#include "client/dialogs/chat/entry.h"

#include "client/dialogs/chat/page.h"
#include "client/dialogs/chat/window.h"
#include "client/dialogs/players/actions.h"
#include "client/dialogs/players/memberrow.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "client/ui/sounds.h"
#include "client/view/layers.h"
#include "client/view/shownstar.h"
#include "client/view/touch/camera.h"
#include "client/view/transitions.h"
#include "client/view/units.h"
#include "logic/players/humanplayer.h"
#include "logic/world/staticobject.h"

using Entry = LogicStreamEntry;

// What the kinds of entries show

namespace {
enum class Rows {
  Line,     // what somebody says
  Event,    // what he did, in one line
  Place,    // the same with something to look at
  Request,  // a card with an answer
  RedStar,
  Banner  // it has happened to all
};
}  // namespace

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

// One line of a chat

StreamEntryItem::StreamEntryItem(const ChatContainer& page, LogicStreamEntry entry)
    : m_page(page), m_entry(std::move(entry)) {}

N StreamEntryItem::View() {
  const Kind& kind = FindKind(m_entry);
  const auto press = [this] { m_redStar ? m_redStar->Toggle() : OnInfoPressed(); };
  if (kind.Row == Rows::Banner) {
    const auto line = [] { return N().h(2).frame("frame/swatch").tint("edge").alpha(0.6f).grow(); };
    const auto star = [&] { return img(kind.Sign, 40).tint(kind.Ink); };
    return row(line(), star(), txt("", "strong").size(30).as(m_title), star(), line()).gap(18).pad(16, 14);
  }
  N sign = kind.Sign ? img(kind.Sign, kind.Row == Rows::RedStar ? 76 : 48).tint(kind.Ink) : Build(m_level, 72.f);
  N texts = col(row(txt("", "strong").size(30).wrap().as(m_title).grow(), txt("", "small").size(28).as(m_time)).gap(16))
                .gap(4);
  if (kind.Row == Rows::Line || kind.Row == Rows::Place) texts.add(txt("", "body").size(32).wrap().as(m_message));
  if (kind.Row == Rows::Request) texts.add(Build(m_request));
  if (kind.Row == Rows::RedStar) texts.add(Build(m_redStar, m_entry));
  N face = row(stack(std::move(sign)).align(0.5f).w(76), texts.grow()).gap(20).pad(20, 12);
  if (kind.Row == Rows::Place)
    face.add(WithTooltip(IconButton("icons/next", "edge", [this] { GoToSharedPlace(); }),
                         Loc("TID_CHAT_POPUP_VIEW_LOCATION"))
                 .name("go there"));
  if (kind.Row == Rows::Request || kind.Row == Rows::RedStar) face.frame("frame/tile").tint("edge");
  else if (kind.Row == Rows::Line && IsOwn(m_entry)) face.frame("frame/row").tint("own");
  return btn(press, std::move(face));
}

void StreamEntryItem::OnAwake() {
  if (m_redStar) m_redStar->OnOpened = [this] { m_page.OnRowOpened(*this); };
  Refresh();
}

void StreamEntryItem::SetEntry(const LogicStreamEntry& entry) {
  m_entry = entry;
  Refresh();
}

/// With his rank, where it means something. Who has left has none.
std::string StreamEntryItem::DescribeSender() const {
  if (!m_entry.sender) return "";
  const std::string name = IsOwn(m_entry) ? Tint(GetYourEmpireName(), "own") : Escape(m_entry.sender->PlayerName);
  const bool isMate = m_entry.sender->AllianceID == LocalPlayer()->AllianceId;
  if (m_page.Page != ChatContainer::Alliance || m_entry.EntryType != Entry::ChatLine || !isMate) return name;
  const std::string role = Loc(GetAllianceRoleDescription(m_entry.sender->AllianceRole));
  return name + "  <size=28>" + Tint(role, "mist") + "</size>";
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
  if (m_request) m_request->SetEntry(m_entry);
  if (m_redStar) m_redStar->SetEntry(m_entry);
}

void StreamEntryItem::ShowAge() const { m_time.SetText(Age(m_entry.dateSent.GetTimestamp())); }

void StreamEntryItem::OnUpdate() {
  constexpr float refreshTime = 10;
  m_timeToRefresh -= Clock::The().Dt;
  if (m_timeToRefresh < 0) m_timeToRefresh = refreshTime, ShowAge();
  if (m_redStar) Root.SetAlpha(m_redStar->IsFolded() ? 0.5f : 1);
  CloseOutdatedActions();
}

// What can be done with whoever sent it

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

/// He may join an alliance, or leave it, meanwhile.
void StreamEntryItem::CloseOutdatedActions() const {
  auto* const open = static_cast<PlayerActionsPopup*>(m_actions.Open.Get());
  const LogicPlayerInfo* const now = open ? m_page.FindLatestInfo(open->PlayerInfo.PlayerID) : nullptr;
  if (now && now->AllianceID != open->PlayerInfo.AllianceID) open->ClosePopup();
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
