#include <doctest/doctest.h>

#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/dialogs/players/otherplayer.h"
#include "client/player/queries.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/stars.h"
#include "tests/client/traveller.h"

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

TEST_CASE("whoever goes from one player to the next sees each, whatever lies below, and leaves with none open") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const auto isSeen = [](const ModalDialogBase* dialog) { return dialog && !FindDialogOver(*dialog); };
  const auto tapRow = [&](const char* list, size_t row) {
    client.RunUntil([&] {
      const Widget shown = client.FindShown(list);
      return shown && shown.As<ScrollArea2>()->Container.ItemCount() > row;
    });
    client.Run(0.5);
    client.Tap(client.FindShown(list).As<ScrollArea2>()->Container.Item(row));
    client.Run(0.5);
  };
  Toggle<LeaderboardsDialog>(LeaderboardsDialog::ByScore);
  tapRow("board", 0);
  for (size_t member = 0; member < 2; ++member) {
    REQUIRE(isSeen(GetOpen<AlliancesDialog>()));
    tapRow("members", member);
    client.Tap(Loc("TID_PLAYER_DETAILS_VIEW"));
    client.RunUntil([&] { return client.Shows("alliance"); });
    client.Run(0.5);
    REQUIRE(isSeen(GetOpen<OtherPlayerInfoDialog>()));
    client.Tap("alliance");
    client.Run(0.5);
  }
  Toggle<LeaderboardsDialog>(LeaderboardsDialog::ByScore);
  client.Run(0.5);
  CHECK(isSeen(GetOpen<LeaderboardsDialog>()));
  tapRow("board", 0);
  tapRow("members", 1);
  client.Tap(Loc("TID_PLAYER_DETAILS_VIEW"));
  client.RunUntil([&] { return client.Shows(Loc("TID_PLAYER_DETAILS_VISIT")); });
  client.Run(0.5);
  client.Tap(Loc("TID_PLAYER_DETAILS_VISIT"));
  CHECK(IsTransitioning);
  CHECK((!GetOpen<LeaderboardsDialog>() && !GetOpen<AlliancesDialog>() && !GetOpen<OtherPlayerInfoDialog>()));
}

TEST_CASE("the best of a season wears a medal that everybody sees, though he was away when it ended") {
  const TestFolder folder;
  const std::string data =  // whoever takes part in one match leads the list
      CopyData(folder.Path / "data", {{"globals.csv", "10!8!6!4!2", "900!900!900!900!900"}});
  ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes", "--data", data});
  int64_t id = 0;
  {
    PlayedClient client(folder.Path / "client", server);
    client.Start();
    id = LocalPlayer()->Id;
    const Traveller player{client};
    const LogicDataTables& tables = *LogicDataTables::Instance;
    player.Send(tables.GetBattleship(), FindBuilding(tables.GetBlueStarScanner()));
    LogicMessageSearchForBlueStar search;
    search.CommittedShipId = FindShip(tables.GetBattleship())->ObjectID;
    ClientApplication::Instance->SendMessageToServer(search);
    player.PlayUntil([] { return LocalPlayer()->BlueStarFragments > 0; });
  }
  constexpr int halfAMonth = 15 * 86400 * 1000;
  for (int i = 0; i < 2; ++i) {
    server.Stop();
    server.Restart(halfAMonth);
  }
  PlayedClient client(folder.Path / "stranger", server);
  client.Start();
  Open<OtherPlayerInfoDialog>(id);
  client.RunUntil([&] { return client.Shows("BlueTop1"); });
  client.Run(1);
  client.Tap("BlueTop1");
  client.Run(1);
  // All of the season but its first minutes
  CHECK(client.Shows(Loc("TID_ROW_DIST_BLUETOP1_DESCR") + "\n\n" +
                     Loc("TID_DISTINCTION_TOP1_DURATION", Duration(27 * 86400, true))));
}
