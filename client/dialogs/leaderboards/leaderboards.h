#pragma once

#include "client/ui/dialog.h"
#include "client/ui/hints.h"
#include "client/ui/lists.h"
#include "client/ui/tabs.h"
#include "logic/players/records.h"
#include "net/messages/answers/boards.h"

/// Who is best: players on one page, alliances on the other, each on three boards. The server keeps and sorts them;
/// each is asked for once, when it is first looked at.
class LeaderboardsDialog : public Dialog<LeaderboardsDialog> {
 public:
  enum PlayerModes { ByInfluence, ByBlueStars, ByShips };
  enum AllianceModes { ByScore, ByRelics, ByRedStars };

  void Show(PlayerModes mode) { Choose(0, mode); }
  void Show(AllianceModes mode) { Choose(1, mode); }

  void ReceiveLeaderboards(std::vector<LogicPlayerLeaderboardEntry> entries, int type, int season, int seasonEnd,
                           const std::vector<int>& rewards);
  void ReceiveShipLeaderboards(std::vector<LogicShipInfo> ships, int timeUntilEventOver);
  void ReceiveAllianceLeaderboards(std::vector<LogicAllianceLeaderboardEntry> entries, int mode,
                                   const PrivateRSEventData* event);

  N View() override;
  void OnUpdate() override;

 private:
  struct Board {
    bool IsRequested = false, HasArrived = false;
    int NumRows = 0;
    std::function<void(const Widget& list, int index)> AddRow;
    std::function<std::string()> GetStatus;  // of the event that it belongs to
    std::function<bool()> IsEventRunning;    // else the board is pale
    std::string InfoTitle, Info;
  };
  struct Page {
    std::array<Board, 3> Boards;
    int Mode = 0;
    std::optional<GraduallyLoadingScrollList> Rows;
    Ref<ScrollArea2> List;
    Widget Modes, Waiting, StatusArea, Status;
  };

  void Choose(int page, int mode);
  N PageView(int page);
  void ShowMode(int page, int mode);
  void ShowBoard(int page);
  void Receive(int page, int mode, Board board);

  std::array<Page, 2> m_pages;  // players, alliances
  Ref<TabContainer> m_tabs;
  Ref<InfoPopupWithDim> m_hints;
};
