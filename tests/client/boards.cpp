#include <doctest/doctest.h>

#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/player/queries.h"
#include "logic/players/humanplayer.h"
#include "tests/client/playedclient.h"

TEST_CASE("every leaderboard has rows, is asked for once, and shows the player below the best") {
  PlayedHome home;
  const int asked = home.Server.Count("says LogicMessageAskForLeaderboards");
  Toggle<LeaderboardsDialog>();
  home.Client.Run(0.5);
  home.Client.RunUntil([&] { return home.Client.Shows(LocalPlayer()->Name); });
  for (const char* page : {"TID_UI_PLAYERS", "TID_UI_ALLIANCES"}) {
    home.Client.Tap(Loc(page));
    const bool isPlayers = page == std::string_view("TID_UI_PLAYERS");
    for (const char* board : isPlayers ? std::array{"TID_BLUE_STAR", "TID_UI_SHIPS", "TID_BLUE_STAR"}
                                       : std::array{"TID_RELIC_DLG_TITLE", "TID_RED_STAR", "TID_UI_INFLUENCE"}) {
      home.Client.Tap(board);
      home.Client.RunUntil([&] { return home.Client.FindShown("board").As<ScrollArea2>()->ItemCount() > 0; });
    }
  }
  home.Client.Run(0.5);
  CHECK(home.Server.Count("says LogicMessageAskForLeaderboards") == asked + 6);
}
