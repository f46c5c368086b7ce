#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/missions/whitestar.h"
#include "client/dialogs/trade/jump.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/camera.h"
#include "logic/core/datatables.h"
#include "logic/missions/whitestar.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/stars.h"
#include "tests/client/otherplayer.h"
#include "tests/client/traveller.h"

// A reload reads the tables anew.
static const LogicCapitalShipData* Battleship() { return LogicDataTables::Instance->GetBattleship(); }
static const LogicCapitalShipData* Transport() { return LogicDataTables::Instance->GetTransportShip(); }
static LogicStaticObject& BlueStarScanner() { return FindBuilding(LogicDataTables::Instance->GetBlueStarScanner()); }
static LogicStaticObject& WhiteStarScanner() { return FindBuilding(LogicDataTables::Instance->GetWhiteStarScanner()); }

static void OpenScanner(const Traveller& player, const LogicStaticObject& scanner) {
  player.Select(scanner);
  player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
}

static void FoundAlliance(const std::string& name) {
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = name;
  ClientApplication::Instance->SendMessageToServer(founding);
}

TEST_CASE("a player sends a battleship to a blue star, reads his place, sees it again, and builds the ship again") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const Traveller player{client};
  player.Send(Battleship(), BlueStarScanner());
  player.Select(*FindShip(Battleship()));
  player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
  client.Tap("search");
  client.Run(0.5);
  constexpr int64_t native = 20;
  StartTransitionToPlayersSystem(native);
  const auto isToldOfMatch = [&] {
    const std::string& name = LocalPlayer()->BlueStarManager.StarName;
    return !name.empty() && client.Shows(Loc("TID_MSG_STAR_FOUND", Loc("TID_BLUE_STAR"), name));
  };
  player.PlayUntil(isToldOfMatch);
  client.Tap("return-home");
  client.RunUntil([&] { return client.Shows("visit-blue-star"); });
  client.Run(0.5);
  client.Tap("visit-blue-star");
  client.RunUntil([&] { return CurrentSolarSystem()->IsBlueStar() && client.IsInPlay(); });
  player.PlayUntil([&] { return FindShip(Battleship()); });
  client.Run(0.5);  // it came after him
  const auto isInView = [](vec2 place) {
    return Rect{{}, {1080, 1920}}.Contains(SolarSystemCamera::Instance->GetCamera().ToScreen(place));
  };
  CHECK(isInView(ViewOf<ClientObject>(FindShip(Battleship()))->GetWorldPosition()));
  CHECK(isInView({}));  // where the star is

  const std::string viewOfHome = SolarSystemCamera::HomeEncodedZoomPos;
  client.LoseServer();
  client.RunUntil([&] { return client.IsInPlay(); });
  CHECK(SolarSystemCamera::HomeEncodedZoomPos == viewOfHome);  // he finds it as he left it
  CHECK(CurrentSolarSystem()->IsBlueStar());                   // he is back in the match
  CHECK(FindShip(Battleship()));

  const auto getMatch = [] { return LocalPlayer()->BlueStarManager; };
  player.PlayUntil([&] { return getMatch().CurrentStarId == 0; });
  client.Tap("return-home");
  client.RunUntil([&] { return CurrentSolarSystem()->IsYellowStar() && client.IsInPlay(); });
  client.Run(1);
  client.Tap("visit-blue-star");  // it leads to the result
  client.Run(0.5);
  CHECK(client.Shows(Text("#", getMatch().LastStarScore)));
  REQUIRE(getMatch().LastStarScore > 1);  // he has not moved
  player.Tap("TID_UI_WATCH_REPLAY");
  player.WatchToTheEnd();
  OpenScanner(player, BlueStarScanner());
  client.Tap("dismiss");
  client.Run(0.5);
  client.Tap("rebuild");
  client.Run(0.5);
  client.Tap("yes");
  player.PlayUntil([&] { return client.Shows("search"); });
  CHECK(home.Server.Stop() == 0);
}

TEST_CASE("a leader finds a white star for his alliance, and sends a battleship") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const Traveller player{client};
  FoundAlliance("Long Way Home");
  player.Send(Battleship(), WhiteStarScanner());
  player.PlayUntil([&] {  // others join him
    OpenScanner(player, WhiteStarScanner());
    client.Run(1);
    const bool isReady = client.Shows(Loc("TID_WS_VERSUS_BRACKET", 5));
    if (!isReady) client.Press(Key::Escape);
    return isReady;
  });
  const auto isListed = [] {
    const auto rows = WhiteStarDialog::Instance->GetRows();
    return std::ranges::count(rows, LocalPlayer()->Id, &WhiteStarParticipantItem::GetPlayerId) > 0;
  };
  client.Tap("opt-in");
  client.Run(0.5);
  client.Tap("yes");
  client.RunUntil([&] { return !isListed(); });
  client.Run(0.5);
  client.Tap("opt-in");
  client.RunUntil(isListed);
  client.Run(0.5);
  client.Tap("action");
  client.Run(2);
  CHECK(client.Shows(Loc("TID_UI_CANCEL")));
  const auto* const gate = ViewOf<ClientSpaceBuilding>(&WhiteStarScanner());
  CHECK(gate->IsScanningForStar());
  player.PlayUntil([&] { return client.Shows(Loc("TID_WHITE_STAR_FOUND_HINT")); });
  CHECK(!gate->IsScanningForStar());
  client.Press(Key::Escape);
  client.Run(0.5);

  player.Select(*FindShip(Battleship()));
  player.Tap("TID_OBJECT_ACTION_USE_STARGATE");
  CHECK(client.Shows(Loc("TID_JUMP_DLG_WHITE_STAR", 1, 1)));
  player.Tap("TID_UI_FOLLOW");
  client.Tap("spend");
  client.RunUntil([&] { return CurrentSolarSystem()->IsWhiteStar() && client.IsInPlay(); });
  player.PlayUntil([&] { return FindShip(Battleship()); });
  CHECK(client.Shows("preparation"));
  CHECK(home.Server.Stop() == 0);
}

// A place among allies

static void SearchForRedStar(bool isJoining = false, int64_t match = 0) {
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = 1;
  search.IsPrivateAllianceSearch = true;
  search.JoinExistingAllianceSearch = isJoining;
  search.ExistingMatchToJoin = match;
  ClientApplication::Instance->SendMessageToServer(search);
}

static const OtherPlayer::Trick s_finder[]{
    {"search for a red star", [](PlayedClient&, const std::string&) { return SearchForRedStar(), ""; }},
    {"tell red star",
     [](PlayedClient&, const std::string&) { return std::to_string(LocalPlayer()->RedStarManager.CurrentStarId); }},
};

TEST_CASE("who comes too late for the red star of his allies is told, pays nothing, and searches for no other") {
  const TestFolder folder;
  const std::string data =
      CopyData(folder.Path / "data", {{"solar_system_gen_data.csv", "2,2,2,4000,2,", "2,2,2,4000,1,"}});
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "7", "--data", data});
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  OtherPlayer finder(folder.Path / "finder", client);
  FoundAlliance("Foxes");
  client.RunUntil([] { return LocalPlayer()->AllianceId != 0; });
  finder.Do("ask to join", std::to_string(LocalPlayer()->AllianceId));
  client.Run(1);
  finder.Do("search for a red star");
  client.RunUntil([&] { return finder.Do("tell red star") != "0"; });
  const int hydrogen = LocalPlayer()->EconomyManager.GetStoredFuel();

  client.Tap("chat handle");
  client.Run(1);
  client.Tap(Loc("TID_UI_ALLIANCE"));
  client.RunUntil([&] { return client.Shows("1/1"); });
  client.Tap(Loc("TID_UI_JOIN"));
  CHECK(client.Shows(Loc("TID_CHAT_CANNOT_JOIN_RED_STAR_FULL")));
  for (const int64_t match : {std::stoll(finder.Do("tell red star")), 0LL}) {  // as if he had pressed just before
    SearchForRedStar(true, match);
    client.RunUntil([&] { return client.Shows(Loc("TID_CHAT_CANNOT_JOIN_RED_STAR_TOO_LATE")); });
    client.Run(10);
    CHECK(!client.Shows(Loc("TID_CHAT_CANNOT_JOIN_RED_STAR_TOO_LATE")));
    CHECK(!LocalPlayer()->RedStarManager.Searching);
    CHECK(LocalPlayer()->EconomyManager.GetStoredFuel() == hydrogen);
  }
}

// A war

static void SearchForWhiteStar() {
  LogicMessageSearchForWhiteStar search;
  search.MatchSize = 1;
  ClientApplication::Instance->SendMessageToServer(search);
}

static const OtherPlayer::Trick s_rival[]{
    {"found alliance", [](PlayedClient&, const std::string& name) { return FoundAlliance(name), ""; }},
    {"search for a white star", [](PlayedClient&, const std::string&) { return SearchForWhiteStar(), ""; }},
    {"tell dock",
     [](PlayedClient&, const std::string&) {
       const LogicCapitalShip* const ship = FindShip(Battleship());
       return ship ? std::to_string(ship->DockedObjectID()) : "";
     }},
    {"send battleship",
     [](PlayedClient&, const std::string& object) {
       const auto& target = *FindObject<LogicStaticObject>(std::stoi(object));
       ViewOf<ClientCapitalShip>(FindShip(Battleship()))->m_moveHelper->AddWaypoint(target);
       return "";
     }},
    {"jump after battleship",
     [](PlayedClient&, const std::string&) {
       const auto jump = MakeJump({FindShip(Battleship())});
       jump->m_follow = true;
       ClientApplication::Instance->SendClientCommand(jump);
       return "";
     }},
};

TEST_CASE("two alliances fight for a white star, and one of them brings home its relics") {
  const TestFolder folder;
  const std::string data =
      CopyData(folder.Path / "data", {{"solar_system_gen_data.csv", "432000", "12000"},
                                      {"stars.csv", "600,                  12", "50,1"},  // a tick takes 5 seconds
                                      {"planets.csv", "720,              60", "10,60"},
                                      {"white_star_sectors.csv", "whitestar_low,0,Wl", "whitestar_low,0,"},
                                      {"white_star_sectors.csv", "whitestar_high,0,Ws", "whitestar_high,0,"},
                                      {"capital_ships.csv", "Trade,100", "Trade,500"},
                                      {"capital_ships.csv", "Weapon,120", "Weapon,600"},
                                      {"globals.csv", "5!10!15", "1!10!15"},
                                      {"globals.csv", "Seconds_WS,600", "Seconds_WS,5"},
                                      {"globals.csv", "CorporationCreationCost,2000", "CorporationCreationCost,0"}});
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "7", "--data", data});
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  const Traveller player{client};
  {
    OtherPlayer rival(folder.Path / "rival", client);
    const std::string scanner = std::to_string(WhiteStarScanner().ObjectID);
    FoundAlliance("Foxes");
    rival.Do("found alliance", "Wolves");
    rival.Do("send battleship", scanner);
    for (const LogicCapitalShipData* const ship : {Battleship(), Transport()}) player.Send(ship, WhiteStarScanner());
    player.PlayUntil([&] { return rival.Do("tell dock") == scanner; });
    rival.Do("search for a white star");
    OpenScanner(player, WhiteStarScanner());
    client.RunUntil([&] { return client.Shows(Loc("TID_WS_VERSUS_BRACKET", 1)); });
    client.Tap("action");
    player.PlayUntil([&] { return client.Shows(Loc("TID_WHITE_STAR_FOUND_HINT")); });
    client.Press(Key::Escape);
    client.Run(0.5);

    rival.Do("jump after battleship");
    for (const LogicCapitalShipData* const ship : {Battleship(), Transport()}) {
      const int id = FindShip(ship)->ObjectID;
      player.Select(*FindShip(ship));
      player.Tap("TID_OBJECT_ACTION_USE_STARGATE");
      client.Tap("spend");
      player.PlayUntil([&] { return !FindObject<LogicCapitalShip>(id); });
    }
    client.Tap("visit-white-star");
    client.RunUntil([&] { return CurrentSolarSystem()->IsWhiteStar() && client.IsInPlay(); });
    player.PlayUntil([&] { return FindShip(Battleship()) && FindShip(Transport()); });
    const auto findPlanet = [](LogicVector2 place) -> const LogicStaticObject& {
      return *CurrentSolarSystem()->GetClosestStaticObject<LogicPlanet>(place);
    };
    player.OrderTo(Battleship(), findPlanet({0, 0}));
    player.OrderTo(Transport(), findPlanet(FindShip(Transport())->GetBasePosition()));
    player.PlayUntil([&] { return rival.Shows("preparation") && !rival.Do("tell dock").empty(); });
    rival.Do("send battleship", std::to_string(findPlanet({0, 0}).ObjectID));
    client.Run(2);
  }

  // He looks in now and then, reads what has happened, and is where he was.
  const auto returnUntil = [&](const std::function<bool()>& isSo) {
    for (int visits = 0; !isSo(); ++visits) {
      REQUIRE(visits < 16);
      client.Minimise(1000);
      client.Run(1);
      client.RunUntil([&] { return client.IsInPlay(); });
      client.Run(1);
      if (client.Shows(Loc("TID_UI_CONTINUE"))) player.Tap("TID_UI_CONTINUE");
    }
  };
  returnUntil(
      [] { return !FindShip(Transport())->HasTransportCapacity(1) && !FindShip(Transport())->IsLoadingShipment(); });
  const size_t numRelics = FindShip(Transport())->m_lstCarriedJobs.size();
  const LogicWhiteStarMissionStats& sides = *CurrentSolarSystem()->WhiteStarStats;
  const bool isFirst = sides.Alliance1.m_allianceId == LocalPlayer()->AllianceId;
  const int gate = isFirst ? sides.Alliance1JumpGate : sides.Alliance2JumpGate;
  player.OrderTo(Transport(), *FindObject<LogicStaticObject>(gate));
  returnUntil([&] { return FindShip(Transport())->DockedObjectID() == gate; });
  player.Select(*FindShip(Transport()));
  player.Tap("TID_OBJECT_ACTION_USE_STARGATE");
  client.Tap("spend");
  player.PlayUntil([] { return !FindShip(Transport()); });
  const auto hasFought = [] {
    const LogicCapitalShip* const ship = FindShip(Battleship());
    return !ship || ship->CurrentHP() < ship->MaxHP() / 2;
  };
  returnUntil(hasFought);
  CHECK(CurrentSolarSystem()->IsWhiteStar());

  returnUntil([] { return LocalPlayer()->WhiteStarInfo->StarID == 0; });
  CHECK(IsInLocalPlayersHome());
  Toggle<AlliancesDialog>();
  client.Run(1);
  client.Tap(Loc("TID_CORP_INFO_WS_WINS", 1));
  client.Run(1);
  const Widget score = client.FindShown("Foxes").Get()->Parent->Children.back().get();
  CHECK(score.GetText() == std::to_string(numRelics));
  CHECK(client.Shows("Wolves"));
  CHECK(server.Stop() == 0);  // no checksum differed
}
