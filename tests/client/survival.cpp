#include <doctest/doctest.h>
#include <malloc.h>

#include <fstream>

#include "client/hud/hud.h"
#include "client/player/maintenance.h"
#include "client/player/purchases.h"
#include "client/player/queries.h"
#include "client/ui/pieces.h"
#include "client/ui/texts.h"
#include "client/view/touch/camera.h"
#include "client/view/transitions.h"
#include "engine/ui/stage.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/ships/shipdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/replay.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/stars.h"
#include "tests/client/traveller.h"
#include "tests/play/testfolder.h"

// What a player comes through unharmed

TEST_CASE("the server goes, the player is told, and plays on once it is back") {
  const TestFolder folder;
  std::optional<ServerProcess> server(std::in_place, folder.Path);
  PlayedClient client(folder.Path / "client", *server);
  client.Start();
  const int64_t playerId = LocalPlayer()->Id;

  client.SetServer(nullptr);
  server->Stop();
  client.RunUntil([&] { return client.Shows(Loc("TID_RETRY")); });
  CHECK(client.Shows(Loc("TID_CONNECTION_ERROR_REASON_NO_INTERNET")));
  client.Run(0.5);
  client.Tap(Loc("TID_RETRY"));
  client.RunUntil([&] { return client.Shows(Loc("TID_RETRY")); });                 // still nobody there
  for (const char* link : {"__store", "__joincorp", "__rsldb"}) FollowLink(link);  // a message may have them

  server.emplace(folder.Path);
  client.SetServer(&*server);
  client.Run(0.5);
  client.Tap(Loc("TID_RETRY"));
  client.RunUntil([&] { return client.IsInPlay(); });
  CHECK(LocalPlayer()->Id == playerId);
}

TEST_CASE("the server goes while the player is on his way to another star: he is told") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  client.SetServer(nullptr);
  StartTransitionToSolarSystem(999);
  server.Kill();
  client.RunUntil([&] { return client.Shows(Loc("TID_RETRY")); });
}

TEST_CASE("the server has lost its world: a player tries again, or begins a new game, and his old account is kept") {
  const TestFolder folder;
  std::optional<ServerProcess> server(std::in_place, folder.Path);
  PlayedClient client(folder.Path / "client", *server);
  client.Start();
  const int64_t playerId = LocalPlayer()->Id;
  const std::string account = Files(folder.Path / "client").Read("login.info").value();

  client.SetServer(nullptr);
  server->Stop();
  client.RunUntil([&] { return client.Shows(Loc("TID_RETRY")); });
  std::filesystem::remove_all(folder.Path / "state");
  server.emplace(folder.Path);
  client.SetServer(&*server);
  client.Run(0.5);
  client.Tap(Loc("TID_RETRY"));
  for (const char* answer : {"no", "yes"}) {
    client.RunUntil([&] { return client.Shows(Loc("TID_UI_YES")); });
    client.Run(0.5);
    client.Tap(answer);
  }
  client.Start();
  CHECK(LocalPlayer()->Id != playerId);
  CHECK(Files(folder.Path / "client").Read("login.info.before") == account);
}

TEST_CASE("the line breaks while the next star is about to show: the dialog that tells it stays") {
  PlayedHome home;
  StartTransitionToSolarSystem(home.Client.System().SolarSystemID, true);
  home.Client.Run(0.3);
  LogicCallbacks::Instance->onServerConnectionLost(103);
  home.Client.Run(2);
  CHECK(home.Client.Shows(Loc("TID_RECONNECT")));
}

TEST_CASE("the server sends the star again: the player looks on where he did") {
  PlayedHome home;
  home.Client.Scroll({600, 400}, -3);
  home.Client.Run(1);
  const LogicSolarSystem* const before = &home.Client.System();
  const std::string view = SolarSystemCamera::Instance->GetEncodedPositionAndZoom();
  home.Server.Order("fail " + std::to_string(before->SolarSystemID));
  home.Client.RunUntil([&] { return home.Client.IsInPlay() && &home.Client.System() != before; });
  home.Client.Run(1);
  CHECK(SolarSystemCamera::Instance->GetEncodedPositionAndZoom() == view);
}

TEST_CASE("the server is maintained: the player is warned, told, and comes back when it is over") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  home.Server.Order("maintenance 600");
  client.RunUntil([&] { return Maintenance::IsAnnounced; });
  const int hydrogen = GetSpendable(Hydrogen);
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = 1;
  Buy(search, {LogicCommand::Price::Hydrogen, 100});
  client.Run(1);
  CHECK(GetSpendable(Hydrogen) == hydrogen);  // it was refused
  home.Server.Order("maintenance 0");
  client.RunUntil([&] { return !Maintenance::IsAnnounced; });
  home.Server.Order("maintenance 20");
  client.RunUntil([&] { return client.Shows(Loc("TID_MSG_SERVER_SHUTTING_DOWN_MAINTENANCE")); });
  client.RunUntil([&] { return client.Shows(Loc("TID_MAINTENANCE_TITLE")); });
  client.Run(0.5);
  client.Tap(Loc("TID_RETRY"));
  client.RunUntil([&] { return client.Shows(Loc("TID_MAINTENANCE_TITLE")); });
  client.Run(0.5);
  home.Server.Order("maintenance 0");
  client.Tap(Loc("TID_RETRY"));
  client.RunUntil([&] { return client.IsInPlay(); });
}

TEST_CASE("a server with newer game data: the client fetches what differs, once, and plays") {
  const TestFolder folder;
  const std::string data =
      CopyData(folder.Path / "data", {{"globals.csv", "StartingPlayerBCAmount,500", "StartingPlayerBCAmount,501"},
                                      {"globals.csv", "CompressCSVUpdates,1", "CompressCSVUpdates,0"},
                                      {"loc_strings_en.csv", "Try again", "Once more"}});  // a long file
  ServerProcess server(folder.Path, {"--data", data});
  {
    PlayedClient client(folder.Path / "client", server);
    client.Start();
    CHECK(LocalPlayer()->EconomyManager.GetStoredBC() == 501);
  }
  PlayedClient again(folder.Path / "client", server);
  again.RunUntil([&] { return again.IsInPlay(); });
  CHECK(server.Count("says LogicMessageRequestCsv") == 1);
  CHECK(server.Count("hears LogicMessageCsvFile") == 2);
}

TEST_CASE("newer game data that the disk does not take are told of, and fetched once there is room") {
  const TestFolder folder;
  const std::string data =
      CopyData(folder.Path / "data", {{"globals.csv", "StartingPlayerBCAmount,500", "StartingPlayerBCAmount,501"}});
  ServerProcess server(folder.Path, {"--data", data});
  const std::filesystem::path inTheWay = folder.Path / "client/LogicDataOverlay";
  std::filesystem::create_directories(inTheWay.parent_path());
  std::ofstream(inTheWay) << "no folder";
  PlayedClient client(folder.Path / "client", server);
  client.RunUntil([&] { return client.Shows(Loc("TID_CONNECTION_ERROR_NEWER_DATA")); });
  client.Run(0.5);
  std::filesystem::remove(inTheWay);
  client.Tap(Loc("TID_RETRY"));
  client.Start();
}

TEST_CASE("a replay that cannot be played leaves the player where he is") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  LogicCallbacks::Instance->OnReplayDataReceived(std::make_shared<LogicReplay>(std::vector<uint8_t>{1, 2, 3}), false);
  client.Run(0.5);
  CHECK(client.Shows(Loc("TID_REPLAY_ERROR")));
  const int subtick = client.System().CurrentSubtick;
  client.Run(10);
  CHECK(client.System().CurrentSubtick > subtick + 80);
}

TEST_CASE("the game begins again in another window, another language and another account") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  client.Resize({700, 900});
  client.Run(0.5);
  CHECK(Stage::The().Size().x / Stage::The().Size().y == doctest::Approx(700 / 900.));
  client.Scroll({300, 400}, -3);
  client.Run(1);
  const std::string view = SolarSystemCamera::Instance->GetEncodedPositionAndZoom();
  ClientSettingsManager::Instance->Values.LanguageCode = "de";
  LogicCallbacks::Instance->ReloadGame();
  client.RunFrame();
  client.RunUntil([&] { return client.IsInPlay(); });
  client.Run(1);
  CHECK(Loc("TID_RETRY") == "Nochmal");
  CHECK(SolarSystemCamera::Instance->GetEncodedPositionAndZoom() == view);  // he looks on where he did
  CHECK(Stage::The().Size().x / Stage::The().Size().y == doctest::Approx(700 / 900.));

  // While the question goes, the game begins again.
  client.TheGame().App.PendingAccount = client.TheGame().App.m_loggedInAccount;
  client.Run(0.5);
  client.Tap("yes");
  CHECK(!client.IsInPlay());
  client.RunUntil([&] { return client.IsInPlay(); });
}

TEST_CASE("who comes back to the window finds his game, and after a long time it begins again") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const int reloadTime = Globals().BackgroundReloadSec;
  for (const int away : {reloadTime / 2, reloadTime}) {
    const std::weak_ptr<LogicSolarSystem> before = client.TheGame().App.CurrentSolarSystem;
    const int subtick = client.System().CurrentSubtick;
    client.Minimise(away);
    client.Run(0.5);
    CHECK(before.expired() == (away == reloadTime));
    client.RunUntil([&] { return client.IsInPlay() && client.System().CurrentSubtick > subtick + away * 10; });
  }
}

TEST_CASE("a window that is away for long is a player who is away: he reads what has happened meanwhile") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const Traveller player{client};
  const LogicCapitalShipData* const miner = LogicDataTables::Instance->GetMinerShip();
  player.OrderTo(miner, *client.System().GetClosestStaticObject<LogicAsteroidField>(FindShip(miner)->GetPosition()));
  player.Tap("TID_OBJECT_ACTION_FORCE_DEPARTURE");
  client.Minimise(1800);
  client.RunUntil([&] { return client.Shows(Loc("TID_UI_OFFLINE_REPORT")); });
}

TEST_CASE("who wakes his machine plays on, and hears nothing of a line that died meanwhile") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  client.Sleep(1000);
  client.SetServer(nullptr);
  home.Server.Kill();  // as if the network were still asleep
  client.Run(4);
  home.Server.Restart();
  client.SetServer(&home.Server);
  client.RunUntil([&] {
    REQUIRE(!client.Shows(Loc("TID_RETRY")));
    return client.IsInPlay();
  });
}

TEST_CASE("a star system that is not there: a notice, and the way home") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  const int64_t home = client.System().SolarSystemID;
  StartTransitionToSolarSystem(999);
  client.RunUntil([&] { return client.Shows(Loc("TID_MSG_SOLAR_SYSTEM_LOAD_FAIL")); });
  client.RunUntil([&] { return client.IsInPlay(); });
  CHECK(client.System().SolarSystemID == home);
}

TEST_CASE("fifty changes between two stars leave no view and no memory behind") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  int64_t neighbour;
  {
    PlayedClient other(folder.Path / "other", server);
    other.Start();
    neighbour = LocalPlayer()->Id;
  }
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  const int64_t home = client.System().SolarSystemID;
  size_t used = 0;
  for (int change = 0; change < 50; ++change) {
    const std::weak_ptr<LogicSolarSystem> old = client.TheGame().App.CurrentSolarSystem;
    if (change % 2 == 0) StartTransitionToPlayersSystem(neighbour);
    else ReturnHome();
    client.RunUntil([&] { return old.expired() && client.IsInPlay(); });
    REQUIRE((client.System().SolarSystemID == home) == (change % 2 == 1));
    if (change == 9) used = mallinfo2().uordblks;
  }
  CHECK(mallinfo2().uordblks <= used * 1.02);
}
