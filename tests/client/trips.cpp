#include <doctest/doctest.h>

#include "client/dialogs/research/shop.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/topbar.h"
#include "client/tutorial/guides/helper.h"
#include "client/view/touch/camera.h"
#include "logic/core/datatables.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/client/traveller.h"

namespace {

/// One who fetches artifacts.
struct Hauler : Traveller {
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
    CHECK(Client.Shows(Loc("TID_JUMP_DLG_INFO_ALL", 2)));
    Tap("TID_UI_FOLLOW");
    Client.Tap("spend");
    Client.Run(0.5);
    CHECK(Client.Shows(Loc("TID_JUMP_TRADE_ITEMS_LOST_CONFIRM")) == bool(latecomer));
    if (latecomer) {
      PlayUntil([&] { return latecomer->DockedObjectID() == ship.DockedObjectID(); });
      Client.Tap("yes");
    }
    Client.RunUntil([&] { return CurrentSolarSystem() != from && Client.IsInPlay(); });
    const auto& tables = *LogicDataTables::Instance;
    PlayUntil([&] { return FindShip(tables.GetTransportShip()) && FindShip(tables.GetBattleship()); });
  }
};

}  // namespace

TEST_CASE("a player finds a red star, brings an artifact home and reads what its research gives") {
  PlayedHome home(PlayedHome::WithObjectives);  // he has yet to train
  PlayedClient& client = home.Client;
  const Hauler player{{client}};
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData *transport = tables.GetTransportShip(), *battleship = tables.GetBattleship();

  const LogicStaticObject& scanner = FindBuilding(tables.GetRedStarScanner());
  player.Select(scanner);
  player.Tap("TID_OBJECT_ACTION_VIEW_RED_STAR_STATUS");
  client.Tap("spend");
  player.PlayUntil([&] { return client.Shows("visit"); });
  CHECK(client.Shows(LocalPlayer()->RedStarManager.StarName));
  client.Press(Key::Escape);
  player.LoadFirst();
  player.Send(transport, scanner);
  player.Send(battleship, scanner);
  player.OrderTo(tables.GetMinerShip(), scanner);
  player.Tap("TID_OBJECT_ACTION_FORCE_DEPARTURE");
  player.Jump(*FindShip(transport), FindShip(tables.GetMinerShip()));
  CHECK((FindShip(transport)->m_lstCarriedJobs.empty() && !FindShip(tables.GetMinerShip())));

  const LogicSolarSystem& star = *CurrentSolarSystem();
  REQUIRE(star.IsRedStar());
  LocalPlayer()->GoalManager.Slots.at(0).Goal->Completed = false;  // what can be claimed comes first
  LogicTutorialStepData shipments;
  shipments.ClientTutorialHelper = "TUT_DoShipments";
  ClientTutorialHelper guide(shipments);
  guide.GetCurrentAction();
  CHECK(guide.HighlightObject.Control != TopBar::Instance->ReturnToHomeStarButton);  // his ships would be lost
  const LogicPlanet& planet = *star.GetClosestStaticObject<LogicPlanet>({0, 0});
  player.Send(battleship, planet);
  player.PlayUntil([&] { return !star.HasKorvathPresence(); });
  player.Send(transport, planet);
  player.LoadFirst();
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
