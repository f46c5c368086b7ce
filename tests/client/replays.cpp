#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/alliance.h"
#include "tests/client/traveller.h"

TEST_CASE("a mission is seen again to its end, from the scanner and from the chat") {
  const TestFolder folder;
  const std::string data =
      CopyData(folder.Path / "data", {{"solar_system_gen_data.csv", " 3600,", "300,"},
                                      {"globals.csv", "CorporationCreationCost,2000", "CorporationCreationCost,0"}});
  ServerProcess server(folder.Path, {"--rich-homes", "--objectives", "--seed", "7", "--data", data});
  PlayedClient client{folder.Path / "client", server};
  client.Start();
  const Traveller player{client};
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = "Long Memories";
  ClientApplication::Instance->SendMessageToServer(founding);

  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicStaticObject& scanner = FindBuilding(tables.GetRedStarScanner());
  player.Select(scanner);
  player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
  client.Tap("spend");
  player.PlayUntil([&] { return client.Shows("visit"); });
  client.Press(Key::Escape);
  player.Send(tables.GetBattleship(), scanner);
  player.Select(*FindShip(tables.GetBattleship()));
  player.Tap("TID_OBJECT_ACTION_USE_STARGATE");
  player.Tap("TID_UI_FOLLOW");
  client.Tap("spend");
  client.RunUntil([&] { return CurrentSolarSystem()->IsRedStar() && client.IsInPlay(); });
  player.PlayUntil([&] { return FindShip(tables.GetBattleship()); });
  player.Send(tables.GetBattleship(), *client.System().GetClosestStaticObject<LogicPlanet>({0, 0}));
  player.PlayUntil([&] { return LocalPlayer()->RedStarManager.CurrentStarId == 0; });
  client.Tap("return-home");
  client.RunUntil([&] { return IsInLocalPlayersHome() && client.IsInPlay(); });

  const auto openResult = [&] {
    player.Select(FindBuilding(tables.GetRedStarScanner()));
    player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
  };
  LogicTime::Client_SetCurrentTimestamp(LogicTime::GetFutureTimestamp(3));  // a test's clock stands still
  openResult();
  player.Tap("TID_UI_WATCH_REPLAY");
  player.WatchToTheEnd();
  openResult();
  player.Tap("TID_UI_SHARE");
  client.Tap("yes");
  client.Run(1);
  client.Press(Key::Escape);
  client.Run(1);
  client.Tap("chat handle");
  client.Run(1);
  client.Tap("go there");
  player.WatchToTheEnd();
  CHECK(server.Stop() == 0);
}
