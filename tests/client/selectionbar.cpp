#include "client/hud/selectionbar.h"

#include "client/dialogs/objectinfo.h"
#include "client/dialogs/production.h"
#include "client/dialogs/trade/trade.h"
#include "client/player/purchaseguard.h"
#include "client/view/touch/pickmode.h"
#include "logic/core/datatables.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/client/traveller.h"

static void Press(PlayedClient& client, vec2 place) {
  client.Press(ToPixels(place));
  client.RunFrame();
  client.Release();
  client.RunFrame();
}

TEST_CASE("in a small wide window the bar stands beside the dialogs that its buttons open") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  for (const vec2 window : {vec2{1024, 768}, vec2{1024, 600}, vec2{960, 540}, vec2{1366, 768}}) {
    CAPTURE(window.x);
    client.Resize(window);
    Selected().Clear();
    client.Run(1);
    Traveller{client}.Select(*client.System().GetHomePlanet());
    client.Run(0.5);
    const Widget& bar = RadialSelectionBar::Instance->Root;
    const Rect before = bar.GetRect();
    Press(client, client.FindShown("info").GetRect().Centre());
    client.Run(0.5);
    REQUIRE(GetOpen<ClientObjectInfoDialog>());
    CHECK(bar.GetRect().lo == before.lo);
    CHECK(!FindDialogOver(before, UILayers::Instance->GetDialogLayer().Root));
  }
}

TEST_CASE("a second press does not reach what takes the place of a button") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const Traveller player{client};
  const auto& tables = *LogicDataTables::Instance;
  player.OrderTo(tables.GetTransportShip(), FindBuilding(tables.GetTimeModulator()));
  const vec2 depart = client.FindShown("left").GetRect().Centre();
  client.Tap("left");
  client.RunUntil([&] { return client.Shows(Loc("TID_OBJECT_ACTION_ADD_WAYPOINT")); });
  Press(client, depart);
  CHECK(!PickMode::Instance->IsInPlacementOrMovementMode());
  client.Run(0.5);
  Press(client, depart);
  CHECK(PickMode::Instance->IsInPlacementOrMovementMode());
  client.Press(Key::Escape);

  player.Select(FindBuilding(tables.GetTimeModulator()));
  const vec2 upgrade = client.FindShown("right").GetRect().Centre();
  client.Tap("left");
  client.Run(1);
  CHECK(client.FindShown("right").GetRect().Centre() == upgrade);
  CHECK(!client.Shows("left"));
}

TEST_CASE("a second press on what closes a dialog neither buys in the one beneath nor selects what lies there") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const LogicStaticObject& planet = *client.System().GetHomePlanet();
  Traveller{client}.Select(planet);
  Open<TradeDialog>(planet, nullptr);
  client.Run(1);
  const Widget refresh = Find(TradeDialog::Instance->Root, "refresh");
  REQUIRE(PurchaseGuard::LetsThrough(refresh));
  Open<ClientObjectInfoDialog>(*ViewOf<ClientObject>(&planet), false);
  client.Run(1);
  CHECK(!PurchaseGuard::LetsThrough(refresh));

  const vec2 close = ClientObjectInfoDialog::Instance->CloseButton.GetRect().Centre();
  Press(client, close);
  client.Run(0.15);
  Press(client, close);
  CHECK(!PurchaseGuard::LetsThrough(refresh));
  CHECK(Selected().GetSingle() == ViewOf<ClientObject>(&planet));
}

TEST_CASE("an action opens the dialog of the selected object, in place of the last one") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const LogicStaticObject& planet = *client.System().GetHomePlanet();
  const LogicStaticObject& shipyard = FindBuilding(LogicDataTables::Instance->GetShipyard());
  client.Resize({1366, 768});  // there the bar stands beside the dialog
  Open<ProductionDialog>(planet);
  Traveller{client}.Select(shipyard);
  client.Tap("left");
  client.Run(0.5);
  REQUIRE(GetOpen<ProductionDialog>());
  CHECK(GetOpen<ProductionDialog>()->IsAbout(shipyard));
  client.Tap("left");
  client.Run(0.5);
  CHECK(!GetOpen<ProductionDialog>());
  const vec2 button = client.FindShown("left").GetRect().Centre();
  Press(client, button);
  client.Run(0.2);
  Press(client, button);  // a double click
  client.Run(0.5);
  CHECK(GetOpen<ProductionDialog>());

  Traveller{client}.Select(planet);
  for (const std::string_view next : {"bottom", "right", "left", "info"}) {
    CAPTURE(next);
    client.Tap(next);
    client.Run(1);
    CHECK(UILayers::Instance->GetDialogLayer().GetNumModalChildren() == 1);
  }
  Traveller{client}.Select(shipyard);  // the information goes on with it
  client.Tap("left");
  client.Run(1);
  CHECK(UILayers::Instance->GetDialogLayer().GetNumModalChildren() == 1);
}
