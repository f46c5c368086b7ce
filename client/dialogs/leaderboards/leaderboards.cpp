#include "client/dialogs/leaderboards/leaderboards.h"

#include "client/dialogs/leaderboards/rows.h"
#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/social.h"

static constexpr struct {
  int Asked;  // how the request counts it
  const char *Icon, *Title;
} c_boards[2][3] = {{{0, "icons/influence", "TID_UI_INFLUENCE"},
                     {3, "Stars/BlueStar", "TID_BLUE_STAR"},
                     {2, "icons/ships", "TID_UI_SHIPS"}},
                    {{0, "icons/influence", "TID_UI_INFLUENCE"},
                     {1, "icons/relic", "TID_RELIC_DLG_TITLE"},
                     {2, "Stars/RedStar", "TID_RED_STAR"}}};

/// The data decide whether an event shows.
static bool IsShown(int page, int mode) {
  if (page == 0) return mode != LeaderboardsDialog::ByShips || Globals().WSShipXPEventClientDisplayMode != 0;
  return mode != LeaderboardsDialog::ByRedStars || Globals().PrivateRSEventClientDisplayMode != 0;
}

N LeaderboardsDialog::PageView(int page) {
  Page& p = m_pages[size_t(page)];
  N modes = row();
  for (int mode = 0; mode < 3; ++mode) {
    const auto& [asked, icon, title] = c_boards[page][mode];
    N face = row(gap(), img(icon, 52), txt(title, "small").fit(28), gap()).gap(14).h(84);
    N button =
        btn([this, page, mode] { ShowMode(page, mode); }, std::move(face)).frame("frame/tile").name(title).grow();
    if (!IsShown(page, mode)) button.off();
    modes.add(std::move(button));
  }
  const auto explain = [this, page] {
    const Board& board = m_pages[size_t(page)].Boards[size_t(m_pages[size_t(page)].Mode)];
    if (!board.Info.empty()) m_hints->ShowHintText(board.Info, board.InfoTitle);
  };
  N status = btn(explain, row(txt("", "small").as(p.Status).grow(), img("RadialIcon_Info", 44).tint("cyan"))).pad(8, 4);
  N waiting = col(gap(), row(gap(), img("LoadingGalaxy", 260), gap()), gap());
  return col(modes.gap(12).as(p.Modes), status.off().as(p.StatusArea),
             stack(List(p.List).name("board"), waiting.as(p.Waiting)).h(0).grow())
      .gap(16)
      .h(1250)
      .grow();
}

N LeaderboardsDialog::View() {
  N pages = WithTabs(m_tabs, {"TID_UI_PLAYERS", "TID_UI_ALLIANCES"}, PageView(0), PageView(1));
  m_tabs->PageClickedCallback = [this](int page, bool) { ShowMode(page, m_pages[size_t(page)].Mode); };
  return WithHints(m_hints, Window("TID_UI_LEADERBOARDS", std::move(pages)));
}

void LeaderboardsDialog::Choose(int page, int mode) {
  m_pages[size_t(page)].Mode = mode;
  m_tabs->CurrentTab = page;
}

void LeaderboardsDialog::ShowMode(int page, int mode) {
  static const Input s_on("on");
  Page& p = m_pages[size_t(page)];
  p.Mode = std::clamp(mode, 0, 2);
  for (int i = 0; i < 3; ++i) {
    const Widget button = p.Modes.Item(size_t(i)), title = button.Item(2);
    button.Set(s_on, i == p.Mode);
    button.SetTint(FindColour(i == p.Mode ? "own" : "edge"));
    title.Show(i == p.Mode);
  }
  Board& board = p.Boards[size_t(p.Mode)];
  if (!std::exchange(board.IsRequested, true)) {
    LogicMessageAskForLeaderboards request;
    request.IsAllianceLeaderboards = page == 1;
    request.Mode = c_boards[page][p.Mode].Asked;
    ClientApplication::Instance->SendMessageToServer(request);
  }
  ShowBoard(page);
}

/// Until a board arrives, its page waits.
void LeaderboardsDialog::ShowBoard(int page) {
  Page& p = m_pages[size_t(page)];
  const Board& board = p.Boards[size_t(p.Mode)];
  p.Waiting.Show(!board.HasArrived);
  p.StatusArea.Show(bool(board.GetStatus));
  p.List->DeleteAllItems();
  p.Rows.reset();
  if (!board.HasArrived) return;
  p.Rows.emplace(Globals().LeaderboardDlgChuckItems, board.NumRows, [&p, &board](int first, int end) {
    for (int i = first; i < end; ++i) board.AddRow(p.List->Container, i);
  });
}

void LeaderboardsDialog::OnUpdate() {
  Dialog::OnUpdate();
  for (Page& page : m_pages) {
    if (page.Rows) page.Rows->Update(*page.List.Get());
    const Board& board = page.Boards[size_t(page.Mode)];
    if (board.GetStatus) page.Status.SetText(board.GetStatus());
    page.List->Root.SetAlpha(board.IsEventRunning && !board.IsEventRunning() ? 0.5f : 1);
  }
}

// What the server tells

void LeaderboardsDialog::Receive(int page, int mode, Board board) {
  board.IsRequested = board.HasArrived = true;
  m_pages[size_t(page)].Boards[size_t(mode)] = std::move(board);
  if (m_pages[size_t(page)].Mode == mode) ShowBoard(page);
}

static std::string MakeInfo(const std::string& text) {
  return ReplaceSingleQuotesWithDoubleQuotes(ReplaceColorBlock(text, FindColour("GreenPreset_Light")));
}

/// Places that data leave out stay empty.
static TextArgument At(const std::vector<int>& numbers, size_t i) {
  return i < numbers.size() ? TextArgument(numbers[i]) : TextArgument("");
}

static std::string DescribeEvent(std::string_view text, const std::vector<int>& rewards,
                                 const std::vector<int>& ranks) {
  return MakeInfo(
      LocText(text, {At(rewards, 0), At(rewards, 1), At(rewards, 2), At(ranks, 0), At(ranks, 1), At(ranks, 2)}));
}

static std::string DescribeEnd(int timestamp) {
  const int seconds = LogicTime::GetSecondsUntilFutureTimestamp(timestamp);
  return seconds < 1 ? Loc("TID_SHIP_XP_EVENT_ENDED") : Loc("TID_SHIP_XP_EVENT_ENDS_IN", Duration(seconds, true));
}

/// Who is not among the best has a line of his own below them.
void LeaderboardsDialog::ReceiveLeaderboards(std::vector<LogicPlayerLeaderboardEntry> entries, int type, int season,
                                             int seasonEnd, const std::vector<int>& rewards) {
  const bool isBlue = type != 0;
  const int numRanked = int(entries.size());
  const auto isOwn = [](const LogicPlayerLeaderboardEntry& entry) {
    return entry.PlayerInfo.PlayerID == LocalPlayer()->Id;
  };
  if (numRanked > 0 && std::ranges::none_of(entries, isOwn)) entries.push_back({LocalPlayer()->CreateNewPlayerInfo()});
  Board board;
  board.NumRows = int(entries.size());
  board.AddRow = [=, entries = std::move(entries)](const Widget& list, int i) {
    Make<PlayerLeaderboardItem>(list)->SetElement(i < numRanked ? i + 1 : 0, entries[size_t(i)].PlayerInfo, isBlue);
  };
  if (isBlue) {
    board.GetStatus = [=] {
      const int seconds = std::max(0, LogicTime::GetSecondsUntilFutureTimestamp(seasonEnd));
      return Loc("TID_BS_EVENT_SEASON", season) + "   " + Loc("TID_BS_EVENT_SEASON_ENDS", Duration(seconds));
    };
    std::vector<TextArgument> numbers;
    for (size_t i = 0; i < 12; ++i) numbers.push_back(At(rewards, i));
    board.InfoTitle = Loc("TID_BS_EVENT_SEASON", season);
    board.Info = MakeInfo(LocText("TID_BS_EVENT_INFO", numbers));
  }
  Receive(0, isBlue ? ByBlueStars : ByInfluence, std::move(board));
}

void LeaderboardsDialog::ReceiveShipLeaderboards(std::vector<LogicShipInfo> ships, int timeUntilEventOver) {
  Board board;
  board.NumRows = int(ships.size());
  board.AddRow = [ships = std::move(ships)](const Widget& list, int i) {
    Make<ShipLeaderboardItem>(list)->SetElement(i + 1, ships[size_t(i)]);
  };
  board.GetStatus = [end = LogicTime::GetFutureTimestamp(timeUntilEventOver)] { return DescribeEnd(end); };
  board.InfoTitle = Loc("TID_SHIP_XP_EVENT_TITLE");
  board.Info =
      DescribeEvent("TID_SHIP_XP_EVENT_INFO", Globals().WSShipEventCRRewards, Globals().WSShipEventTopBrackets);
  Receive(0, ByShips, std::move(board));
}

void LeaderboardsDialog::ReceiveAllianceLeaderboards(std::vector<LogicAllianceLeaderboardEntry> entries, int mode,
                                                     const PrivateRSEventData* event) {
  if (mode != ByRelics && mode != ByRedStars) mode = ByScore;
  Board board;
  board.NumRows = int(entries.size());
  board.AddRow = [=, entries = std::move(entries)](const Widget& list, int i) {
    Make<AllianceLeaderboardItem>(list)->SetElement(i + 1, entries[size_t(i)].AllianceInfo, mode);
  };
  if (event && mode == ByRedStars) {
    const int start = LogicTime::GetFutureTimestamp(event->timeUntilEventStarts);
    const int end = LogicTime::GetFutureTimestamp(event->timeUntilEventEnds);
    board.IsEventRunning = [=] {
      return LogicTime::GetSecondsUntilFutureTimestamp(start) < 1 && LogicTime::GetSecondsUntilFutureTimestamp(end) > 0;
    };
    board.GetStatus = [=, season = event->eventVersion] {
      const int seconds = LogicTime::GetSecondsUntilFutureTimestamp(start);
      return seconds < 1 ? DescribeEnd(end) : Loc("TID_PRIVATE_RS_EVENT_SEASON_START", season, Duration(seconds, true));
    };
    board.InfoTitle = Loc("TID_PRIVATE_RS_EVENT_TITLE");
    board.Info = DescribeEvent("TID_PRIVATE_RS_EVENT_INFO", event->crRewards, event->topBrackets);
  }
  Receive(1, mode, std::move(board));
}
