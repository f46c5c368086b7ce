#include "client/dialogs/chat/cards.h"

#include <charconv>

#include "client/dialogs/chat/window.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "client/ui/messages.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/gendata.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/stars.h"

// Requests to join the alliance

N JoinRequestCard::View() {
  N reject = Button("TID_UI_REJECT", "edge", [this] { Respond(false); }).w(0).grow();
  N accept = Button("TID_UI_ACCEPT", "green", [this] { Respond(true); }).w(0).grow();
  return col(row(std::move(reject), std::move(accept)).gap(12).pad(0, 6).as(m_answers),
             txt("", "small").wrap().off().as(m_outcome));
}

void JoinRequestCard::SetEntry(const LogicStreamEntry& entry) {
  static constexpr const char* c_outcomes[] = {"", "TID_CHAT_REQUEST_ACCEPT", "TID_CHAT_REQUEST_REJECT",
                                               "TID_CHAT_REQUEST_CORP_FULL",
                                               "TID_CHAT_REQUEST_FAIL_PLAYER_JOINED_ANOTHER"};
  m_requestId = entry.ID;
  const int state = entry.IntParam;
  if (state < 0 || state >= int(std::size(c_outcomes))) return;
  m_isWaiting = state == 0;
  m_outcome.Show(state != 0);
  if (state != 0) m_outcome.SetText(Loc(c_outcomes[state], entry.StringParam));
  OnUpdate();
}

/// His rank may change while it waits.
void JoinRequestCard::OnUpdate() {
  m_answers.Show(m_isWaiting && LogicAllianceMember::CanRespondToJoinRequests(LocalPlayer()->AllianceRole));
}

void JoinRequestCard::Respond(bool isYes) const {
  LogicMessageRespondToAllianceJoinRequest response;
  response.RequestID = m_requestId;
  response.Response = isYes;
  ClientApplication::Instance->SendMessageToServer(response);
}

// Red stars

namespace {
enum RedStarStates { Searching, InProgress, Done, Unknown };

/// What an entry tells of a red star: "0|" or "1|" and when it ends, or "2" and the score.
struct RedStar {
  explicit RedStar(const LogicStreamEntry& entry)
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
}  // namespace

/// Takes part in it, even if the row is gone by then.
static std::function<void()> MakeJoin(const LogicStreamEntry& entry) {
  const RedStar star(entry);
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = uint8_t(star.Level);
  search.IsPrivateAllianceSearch = search.JoinExistingAllianceSearch = true;
  if (star.State == InProgress) search.ExistingMatchToJoin = entry.LongParam;
  return [search, cost = star.Cost]() mutable { Buy(search, {LogicCommand::Price::Hydrogen, cost}); };
}

RedStarCard::RedStarCard(const LogicStreamEntry& entry) : m_isFolded(RedStar(entry).State == Done) {}

N RedStarCard::View() {
  N state = row(txt("", "small").fit(28).as(m_state).grow(), img("icons/time", 30).tint("mist"),
                txt("", "number").size(28).as(m_timer))
                .gap(10);
  N players = row(img("icons/alliance", 32).tint("mist"), Bar(m_fill).tint("red").grow(),
                  txt("", "number").size(28).as(m_players))
                  .gap(10);
  N search = row(col(std::move(state), std::move(players)).gap(10).grow(),
                 WithTooltip(IconButton("icons/view", "edge", [this] { Visit(); }), Loc("TID_UI_VISIT"))
                     .name("visit")
                     .as(m_visit),
                 SpendFuelButton(m_join, "TID_UI_JOIN"))
                 .gap(14);
  m_join->IsSpendValidCallback = [this] { return MayJoin(); };
  const auto replay = [this] { RequestReplay(m_entry.LongParam, false); };
  N done = row(IconText("icons/influence", m_score), gap(),
               WithTooltip(IconButton("icons/replay", "edge", replay), Loc("TID_UI_WATCH_REPLAY"))
                   .name("watch-replay")
                   .as(m_replay));
  N content = col(search.off().as(m_search), done.off().as(m_done)).as(m_content);
  N view = stack(std::move(content)).clip();
  Widget(view.Get()).Show(!m_isFolded);
  return view;
}

void RedStarCard::SetEntry(const LogicStreamEntry& entry) {
  m_entry = entry;
  m_join->SpendSuccessCallback = MakeJoin(entry);
  ShowState();
}

void RedStarCard::ShowState() const {
  const RedStar star(m_entry);
  if (star.State == Unknown) return;
  m_search.Show(star.State != Done);
  m_done.Show(star.State == Done);
  Widget(m_score.Get()->Parent).Show(star.Text.size() > 1);
  m_replay.Show(m_entry.LongParam != 0);
  if (star.State == Done) return m_score.SetText(star.Text.substr(1), Trust::None);
  m_timer.SetText(Duration(star.GetSecondsLeft()));
  m_state.SetTextId(star.State == Searching ? "TID_CHAT_CORP_RED_STAR_SEARCH_IN_PROGRESS"
                                            : "TID_CHAT_CORP_RED_STAR_IN_PROGRESS");
  m_players.SetText(Text(star.Players, "/", star.MostPlayers));
  m_fill.SetFill(star.MostPlayers > 0 ? Fraction(float(star.Players), float(star.MostPlayers)) : 0);
  m_visit.Show(m_entry.LongParam != 0);
  m_join->SetPrice(star.Cost, "join_rs");
  m_join->Root.SetAlpha(FindObstacleToJoin() ? 0.5f : 1);
}

void RedStarCard::Visit() const {
  ChatWindow::Instance->Close();
  StartTransitionToSolarSystem(m_entry.LongParam);
}

/// The text that tells why he cannot join, or null.
const char* RedStarCard::FindObstacleToJoin() const {
  const LogicHumanPlayer& player = *LocalPlayer();
  const LogicStarManager& own = player.RedStarManager;
  const RedStar star(m_entry);
  if (own.GetMaxRedStarMissionLevel() < star.Level) return "TID_CHAT_CANNOT_JOIN_RED_STAR_LEVEL";
  const bool isHisSearch = m_entry.sender && m_entry.sender->PlayerID == player.Id;
  if (own.CurrentStarId != 0 || own.Searching || isHisSearch) return "TID_CHAT_CANNOT_JOIN_RED_STAR_ALREADY_IN";
  return star.Players < star.MostPlayers ? nullptr : "TID_CHAT_CANNOT_JOIN_RED_STAR_FULL";
}

/// A mission that is under way may soon end: he is asked first.
bool RedStarCard::MayJoin() const {
  if (const char* const obstacle = FindObstacleToJoin()) return Fail(obstacle);
  const RedStar star(m_entry);
  if (star.State != InProgress) return true;
  const auto join = [cost = star.Cost, send = m_join->SpendSuccessCallback](std::string_view) {
    ConfirmFuelSpend(cost, send, "join_rs");
  };
  ShowConfirmCurrencySpendDialog(Hydrogen, star.Cost, 0, Loc("TID_CHAT_JOIN_IN_PROGRESS_CONFIRM"), join);
  return false;
}

void RedStarCard::Toggle() {
  if (m_height.Value > 0) return;  // on its way
  m_isFolded = !m_isFolded;
  m_height = {m_isFolded ? m_content.GetRect().Size().y : 1};
  Root.Show(true);
}

void RedStarCard::OnUpdate() {
  ShowState();
  if (m_height.Value > 0) Slide();
}

void RedStarCard::Slide() {
  constexpr float collapseTime = 0.12f;
  const float target = m_isFolded ? 0 : m_content.GetRect().Size().y;
  m_height.Step(target, collapseTime, Clock::The().Dt, 1);
  Root.SetSize({-1, m_height.Value});
  if (m_height.Value != target) return;
  m_height = {};
  Root.SetSize({-1, -1});
  Root.Show(!m_isFolded);
  if (!m_isFolded && OnOpened) OnOpened();
}
