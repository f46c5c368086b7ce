#include <doctest/doctest.h>

#include "client/dialogs/research/shop.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/topbar.h"
#include "client/player/pending.h"
#include "client/tutorial/guides/helper.h"
#include "client/view/touch/camera.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/missions/redstar.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"
#include "tests/client/traveller.h"

namespace {

/// One who fetches artifacts.
struct Hauler : Traveller {
  const LogicStaticObject& Scanner() const { return FindBuilding(LogicDataTables::Instance->GetRedStarScanner()); }
  void FindStar() const {
    Select(Scanner());
    Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
    Client.Tap("spend");
    PlayUntil([&] { return Client.Shows("visit"); });
    CHECK(Client.Shows(LocalPlayer()->RedStarManager.StarName));
    Client.Press(Key::Escape);
  }
  /// With the transport, from where it is docked.
  void LoadFirst() const {
    const LogicCapitalShip& ship = *FindShip(LogicDataTables::Instance->GetTransportShip());
    Select(ship);
    Tap("TID_OBJECT_ACTION_TRADE_JOBS");
    Client.Tap(TradeDialog::Instance->GetFirstLoadButton());
    const auto& cargo = ship.m_lstCarriedJobs;
    PlayUntil([&] { return !cargo.empty() && cargo[0]->LoadingTimerTicks <= 0; });
    Client.Press(Key::Escape);
    Client.Run(0.5);
  }
  /// All ships at the gate, and the player after them. Where cargo would be lost he is asked, and a latecomer who docks
  /// meanwhile stays.
  void Jump(const LogicCapitalShip& ship, const LogicCapitalShip* latecomer = nullptr) const {
    const LogicSolarSystem* const from = CurrentSolarSystem();
    Select(ship);
    Tap("TID_OBJECT_ACTION_USE_STARGATE");
    const auto numDocked =
        std::ranges::count(from->SortedShips.All(), ship.DockedObjectID(), &LogicCapitalShip::DockedObjectID);
    CHECK(Client.Shows(Loc("TID_JUMP_DLG_INFO_ALL", numDocked)));
    Tap("TID_UI_FOLLOW");
    Client.Tap("spend");
    Client.Run(0.5);
    CHECK(Client.Shows(Loc("TID_JUMP_TRADE_ITEMS_LOST_CONFIRM")) == bool(latecomer));
    if (latecomer) {
      PlayUntil([&] { return latecomer->DockedObjectID() == ship.DockedObjectID(); });
      Client.Tap("yes");
    }
    Client.RunUntil([&] { return CurrentSolarSystem() != from && Client.IsInPlay(); });
    PlayUntil([&] { return FindShip(LogicDataTables::Instance->GetTransportShip()); });
  }
  /// In the first star, where the Korvath guard it.
  void FetchArtifact() const {
    const LogicDataTables& tables = *LogicDataTables::Instance;
    const LogicPlanet& planet = *CurrentSolarSystem()->GetClosestStaticObject<LogicPlanet>({0, 0});
    Send(tables.GetBattleship(), planet);
    PlayUntil([&] { return !CurrentSolarSystem()->HasKorvathPresence(); });
    Send(tables.GetTransportShip(), planet);
    LoadFirst();
  }
};

}  // namespace

TEST_CASE("a player finds a red star, brings an artifact home and reads what its research gives") {
  PlayedHome home(PlayedHome::WithObjectives);  // he has yet to train
  PlayedClient& client = home.Client;
  const Hauler player{{client}};
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData *transport = tables.GetTransportShip(), *battleship = tables.GetBattleship();

  player.FindStar();
  player.LoadFirst();
  player.Send(transport, player.Scanner());
  player.Send(battleship, player.Scanner());
  player.OrderTo(tables.GetMinerShip(), player.Scanner());
  player.Tap("TID_OBJECT_ACTION_FORCE_DEPARTURE");
  player.Jump(*FindShip(transport), FindShip(tables.GetMinerShip()));
  CHECK((FindShip(transport)->m_lstCarriedJobs.empty() && !FindShip(tables.GetMinerShip())));

  REQUIRE(CurrentSolarSystem()->IsRedStar());
  LocalPlayer()->GoalManager.Slots.at(0).Goal->Completed = false;  // what can be claimed comes first
  LogicTutorialStepData shipments;
  shipments.ClientTutorialHelper = "TUT_DoShipments";
  ClientTutorialHelper guide(shipments);
  guide.GetCurrentAction();
  CHECK(guide.HighlightObject.Control != TopBar::Instance->ReturnToHomeStarButton);  // his ships would be lost
  player.FetchArtifact();
  const LogicStaticObject& gate = FindBuilding(tables.GetStargate());
  player.Send(transport, gate);
  player.Send(battleship, gate);
  SolarSystemCamera::HomeEncodedZoomPos = "0!0!7";  // he looked at the star last
  player.Jump(*FindShip(transport));
  client.Run(0.5);
  const vec2 arrived = ViewOf<ClientObject>(FindShip(transport))->GetWorldPosition();
  CHECK(Rect{{}, {1080, 1920}}.Contains(SolarSystemCamera::Instance->GetCamera().ToScreen(arrived)));

  const LogicStaticObject& station = FindBuilding(tables.GetResearchStation());
  player.Send(transport, station);
  player.Select(station);
  player.Tap("TID_OBJ_ACTION_VIEW_RESEARCH");
  player.PlayUntil([&] { return client.Shows(Loc("TID_RESEARCH_ITEM_VIEW_RESULTS")); });
  const int credits = LocalPlayer()->EconomyManager.GetStoredBC();
  player.Tap("TID_RESEARCH_ITEM_VIEW_RESULTS");
  player.PlayUntil([&] { return client.Shows("+ 20"); });
  for (const char* const reward : {"+ 200", "+ 100", "6"}) {
    player.Tap("TID_UI_CONTINUE");
    client.Run(1);
    CAPTURE(reward);
    CHECK(client.Shows(reward));
  }
  player.Tap("TID_UI_CONTINUE");
  CHECK(client.Shows(Loc("TID_UI_FREE_SLOT")));
  CHECK(LocalPlayer()->EconomyManager.GetStoredBC() == credits + 200);

  const int crystals = LocalPlayer()->GetPremiumCurrency();
  player.Tap("TID_UI_FREE_SLOT");
  client.Tap(Find(BuyArtifactDialog::Instance->Root, "buy"));
  player.PlayUntil([&] { return client.Shows(Loc("TID_ROW_ART_FREIGHTER_LV1")) && !BuyArtifactDialog::Instance; });
  CHECK(LocalPlayer()->GetPremiumCurrency() == crystals - 10);
  CHECK(home.Server.Stop() == 0);
}

TEST_CASE("a double click loads one shipment, and who goes on presses for each") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const LogicCapitalShip& ship = *FindShip(LogicDataTables::Instance->GetTransportShip());
  Open<TradeDialog>(*ship.GetDockedObject(), &ship);
  client.Run(1);
  const vec2 place = ToPixels(TradeDialog::Instance->GetFirstLoadButton().GetRect().Centre());
  const auto press = [&](int times) {
    for (int i = 0; i < times; ++i) client.Press(place), client.Release(), client.Run(0.15);
    client.Run(0.5);
    return TradeCommandManager::Instance.GetAllJobsForShip(ship).size();
  };
  CHECK(press(2) == 1);
  CHECK(press(3) == 4);

  const Widget order = client.FindShown(Loc("TID_TRADE_DLG_DISTANCE_COLUMN") + " \u25b2");
  for (int i = 0; i < 2; ++i) client.Tap(order);  // down, then by name
  CHECK(client.Shows(Loc("TID_TRADE_DLG_DESTINATION_COLUMN") + " \u25b2"));
}

TEST_CASE("who gives a red star up brings nothing home from it, and at home he hears what he loses in the next one") {
  const TestFolder folder;
  const std::string data = CopyData(folder.Path / "data", {{"solar_system_gen_data.csv", "0,  3600,0", "0,  600,1"}});
  ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes", "--objectives", "--data", data});
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  const Hauler player{{client}};
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto returnHome = [&] {
    client.Tap("return-home");
    client.RunUntil([&] { return IsInLocalPlayersHome() && client.IsInPlay(); });
    client.Run(1);
  };
  const auto countBack = [&] {
    return std::ranges::count(CurrentSolarSystem()->SortedShips.All(), player.Scanner().ObjectID,
                              &LogicCapitalShip::DockedObjectID);
  };
  player.FindStar();
  for (const LogicCapitalShipData* const ship : {tables.GetTransportShip(), tables.GetBattleship()})
    player.Send(ship, player.Scanner());
  player.Jump(*FindShip(tables.GetBattleship()));
  player.FetchArtifact();
  const int64_t first = CurrentSolarSystem()->SolarSystemID;
  returnHome();
  player.Select(player.Scanner());
  player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
  client.Tap("abandon");
  client.Run(0.5);
  client.Tap("yes");
  player.PlayUntil([&] { return countBack() == 2; });
  CHECK(FindShip(tables.GetTransportShip())->m_lstCarriedJobs.empty());
  client.Run(2);
  const std::string view = SolarSystemCamera::Instance->GetEncodedPositionAndZoom();
  StartTransitionToSolarSystem(first);  // where nobody is left
  client.RunUntil([&] { return client.Shows(Loc("TID_MSG_SOLAR_SYSTEM_LOAD_FAIL")); });
  client.RunUntil([&] { return client.IsInPlay(); });
  client.Run(1);
  CHECK(SolarSystemCamera::Instance->GetEncodedPositionAndZoom() == view);

  player.FindStar();
  player.Send(tables.GetMinerShip(), player.Scanner());
  player.Jump(*FindShip(tables.GetBattleship()));
  player.FetchArtifact();
  const LogicSolarSystem& star = *CurrentSolarSystem();
  player.Send(tables.GetMinerShip(), *star.GetClosestStaticObject<LogicPlanet>({0, 0}));
  client.Tap("score");
  client.Run(1);
  const LogicRedStarMissionStats& stats = *star.RedStarStats;
  CHECK(client.Shows(Text(Loc("TID_UI_INFLUENCE"), " ", AmountOf(stats.CalculateTotalScore(), stats.ScoreThreshold))));
  const std::string order = Text("hp ", star.SolarSystemID, " ", FindShip(tables.GetBattleship())->ObjectID, " 0");
  const std::string name = star.m_star->m_customName;
  returnHome();
  server.Order(order);
  client.RunUntil([&] { return client.Shows(Loc("TID_MSG_SHIP_LOST", name, Loc(tables.GetBattleship()->TID))); });
  player.PlayUntil([&] { return client.Shows(Loc("TID_MSG_SHIPS_LOST", name, 2)); });

  // One that he scraps himself is no news.
  const LogicCapitalShipData* const kind = tables.GetTransportShip();
  REQUIRE(client.TheGame().App.SendClientCommand(std::make_shared<LogicDisbandFleetCommand>(*FindShip(kind))));
  player.PlayUntil([&] { return !FindShip(kind); });
  client.Run(1);
  CHECK(!client.Shows(Loc("TID_MSG_SHIP_LOST", client.System().m_star->m_customName, Loc(kind->TID))));
  CHECK(server.Stop() == 0);
}

TEST_CASE("an artifact from the shop is researched at once for crystals, and the back key closes only what it gave") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const Traveller player{client};
  player.Select(FindBuilding(LogicDataTables::Instance->GetResearchStation()));
  player.Tap("TID_OBJ_ACTION_VIEW_RESEARCH");
  player.Tap("TID_UI_FREE_SLOT");
  client.Tap(Find(BuyArtifactDialog::Instance->Root, "buy"));
  client.Run(0.5);
  client.Tap("yes");
  const std::string artifact = Loc("TID_ROW_ART_FREIGHTER_LV1");
  client.RunUntil([&] { return !BuyArtifactDialog::Instance && client.Shows(artifact); });
  player.Tap("TID_ROW_ART_FREIGHTER_LV1");
  player.Tap("TID_RESEARCH_ITEM_RUSH");
  client.Tap("yes");
  client.RunUntil([&] { return client.Shows(Loc("TID_RESEARCH_ITEM_VIEW_RESULTS")); });
  client.Tap(Loc("TID_RESEARCH_ITEM_VIEW_RESULTS"));
  client.RunUntil([&] { return client.Shows(Loc("TID_UI_CONTINUE")); });
  client.Run(0.5);
  client.Press(Key::Escape);
  client.Run(0.5);
  CHECK(!client.Shows(Loc("TID_UI_CONTINUE")));
  CHECK(client.Shows(Loc("TID_UI_FREE_SLOT")));
}
