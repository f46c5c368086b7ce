#include "client/dialogs/missions/whitestar.h"
#include "logic/core/datatables.h"
#include "logic/ships/shipdata.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/alliance.h"
#include "tests/client/traveller.h"

TEST_CASE("a player sends a battleship to a blue star, reads his place, and builds the ship again") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const Traveller player{client};
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicStaticObject& scanner = FindBuilding(tables.GetBlueStarScanner());
  player.Send(tables.GetBattleship(), scanner);
  player.Select(scanner);
  player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
  client.Tap("search");
  player.PlayUntil([&] { return client.Shows("visit"); });
  client.Tap("visit");
  client.RunUntil([&] { return CurrentSolarSystem()->IsBlueStar() && client.IsInPlay(); });
  player.PlayUntil([&] { return FindShip(tables.GetBattleship()); });

  const LogicStarManager& match = LocalPlayer()->BlueStarManager;
  player.PlayUntil([&] { return match.CurrentStarId == 0; });
  client.Tap("return-home");
  client.RunUntil([&] { return CurrentSolarSystem()->IsYellowStar() && client.IsInPlay(); });
  player.Select(FindBuilding(tables.GetBlueStarScanner()));
  player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
  CHECK(client.Shows(Text("#", match.LastStarScore)));
  REQUIRE(match.LastStarScore > 1);  // he has not moved
  client.Tap("dismiss");
  client.Run(0.5);
  client.Tap("rebuild");
  player.PlayUntil([&] { return client.Shows("search"); });
  CHECK(home.Server.Stop() == 0);
}

TEST_CASE("a leader finds a white star for his alliance, and sends a battleship") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const Traveller player{client};
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = "Long Way Home";
  ClientApplication::Instance->SendMessageToServer(founding);
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicStaticObject& scanner = FindBuilding(tables.GetWhiteStarScanner());
  player.Send(tables.GetBattleship(), scanner);
  player.PlayUntil([&] {  // others join him
    player.Select(scanner);
    player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
    client.Run(1);
    const bool isReady = client.Shows(Loc("TID_WS_VERSUS_BRACKET", 5));
    if (!isReady) client.Press(Key::Escape);
    return isReady;
  });
  client.Tap("action");
  client.Run(2);
  CHECK(client.Shows(Loc("TID_UI_CANCEL")));
  player.PlayUntil([&] { return client.Shows(Loc("TID_WHITE_STAR_FOUND_HINT")); });
  client.Press(Key::Escape);
  client.Run(0.5);

  player.Select(*FindShip(tables.GetBattleship()));
  player.Tap("TID_OBJECT_ACTION_USE_STARGATE");
  CHECK(client.Shows(Loc("TID_JUMP_DLG_WHITE_STAR", 1, 1)));
  player.Tap("TID_UI_FOLLOW");
  client.Tap("spend");
  client.RunUntil([&] { return CurrentSolarSystem()->IsWhiteStar() && client.IsInPlay(); });
  player.PlayUntil([&] { return FindShip(tables.GetBattleship()); });
  CHECK(client.Shows("preparation"));
  CHECK(home.Server.Stop() == 0);
}
