#include "client/hud/hud.h"

#include <doctest/doctest.h>

#include "client/dialogs/missions/redstar.h"
#include "client/gallery/samplestar.h"
#include "client/player/connectionloss.h"
#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/ui/messages.h"
#include "client/ui/tooltip.h"
#include "client/view/find.h"
#include "client/view/planet.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/touch/pickmode.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/world/solarsystem.h"
#include "tests/screens/interface.h"

namespace {
/// The head-up display over a home star, seen from a fixed place.
struct Sky {
  SampleStar Home{SampleStar::RichHome};
  Interface Ui;
  HUD& Hud = *Ui.Layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<HUD>();

  void LookAt(vec2 place, float zoom) {
    Ui.Camera.SetCameraPosition(place, false);
    Ui.Camera.ZoomInterpolateTo(zoom, 0.01f, true);
    for (int frame = 0; frame < 5; ++frame) Clock::The().Step(0.02), Ui.Camera.Update();
    Home.SetZoom(Ui.Camera.GetZoomFactor());
    Home.Run(1);
  }
  ClientObject* Find(vec2 place, bool moveDestinationOnly = false) const {
    return GetObjectAtTouchPosition(Ui.Camera.GetCamera().ToScreen(place), moveDestinationOnly);
  }
};
}  // namespace

TEST_CASE("a tap finds what lies under it, and the unexplored sector where nothing does") {
  Sky sky;
  LogicSolarSystem& system = sky.Home.System();
  auto* const planet = ViewOf<ClientPlanet>(system.GetHomePlanet());
  sky.LookAt(planet->GetWorldPosition(), 0.25f);
  CHECK(sky.Find(planet->GetWorldPosition()) == planet);
  for (LogicCapitalShip& ship : system.SortedShips) {
    if (ship.DockedObjectID() != planet->Planet.ObjectID) continue;
    const vec2 place = ViewOf<ClientCapitalShip>(&ship)->GetSelectionPosition();
    CHECK(sky.Find(place) == ViewOf<ClientObject>(&ship));
    CHECK(!dynamic_cast<ClientCapitalShip*>(sky.Find(place, true)));
  }
  planet->IsSelectable = false;
  CHECK(sky.Find(planet->GetWorldPosition()) != planet);

  for (const LogicSector& sector : system.HexGrid.Sectors) {
    auto* const view = ViewOf<ClientSector>(&sector);
    sky.LookAt(view->GetWorldPosition(), 0.3f);
    ClientObject* const found = sky.Find(view->GetWorldPosition());
    if (sector.IsVisibleByPlayer(1)) CHECK(found != view);
    else CHECK(found == view);
  }
}

TEST_CASE("a pick ends with the answer that is accepted, and tells when it is given up") {
  Sky sky;
  const vec2 middle{540, 960};
  sky.LookAt({}, 0.5f);
  PickMode& pick = *PickMode::Instance.Get();
  std::string heard;
  int answers = 0;
  const auto cancelled = [&](const char* who) { return [&heard, who] { heard += who; }; };
  pick.EnterPickGameObjectMode(
      "", [&](ClientObject&) { return ++answers == 2; }, PickMode::StaticObject, cancelled("a"));
  sky.Hud.OnBackgroundClicked(middle);
  CHECK(pick.IsInPlacementOrMovementMode());
  sky.Hud.OnBackgroundClicked(middle);
  CHECK((!pick.IsInPlacementOrMovementMode() && heard.empty()));

  // One pick leads to the next. The one that it replaces is over.
  const auto askAgain = [&](ClientObject&) {
    pick.EnterPickGameObjectMode(
        "", [](ClientObject&) { return true; }, PickMode::Fleet, cancelled("c"));
    return true;
  };
  pick.EnterPickGameObjectMode("", askAgain, PickMode::StaticObject, cancelled("b"));
  sky.Hud.OnBackgroundClicked(middle);
  CHECK((pick.IsPicking(PickMode::Fleet) && heard == "b"));
  pick.OnCancelPlacementButtonClicked();
  pick.OnCancelPlacementButtonClicked();
  CHECK(heard == "bc");

  pick.EnterPickGameObjectMode(
      "", [](ClientObject&) { return true; }, PickMode::Sector, cancelled("d"));
  sky.LookAt({60, 60}, 0.3f);  // outside the grid
  sky.Hud.OnBackgroundClicked(middle);
  CHECK((!pick.IsInPlacementOrMovementMode() && heard == "bcd"));

  const ConnectionLoss line{LinkSettings()};
  pick.EnterPickGameObjectMode("", askAgain, PickMode::StaticObject, cancelled("e"));
  sky.Ui.Run(1);
  CHECK(pick.IsInPlacementOrMovementMode());
  LogicStar* const star = std::exchange(sky.Home.System().m_star, nullptr);  // it ends
  sky.Ui.Run(1);
  CHECK((!pick.IsInPlacementOrMovementMode() && heard == "bcde"));
  sky.Home.System().m_star = star;
}

TEST_CASE("the way to a mission comes and goes, and a home that waits for its player has no connection problem") {
  Sky sky;
  const ConnectionLoss line{LinkSettings()};
  LogicSolarSystem& system = sky.Home.System();
  LocalPlayer()->HomeSolarSystemId = system.SolarSystemID;
  int64_t& star = LocalPlayer()->RedStarManager.CurrentStarId;
  const Widget button = Find(sky.Hud.Root, "visit-red-star"), problem = Find(sky.Hud.Root, "connection-problem");
  const auto isSeenAfter = [&](int frames) {
    sky.Ui.Run(frames);
    return button.Get()->IsActive() && button.GetRect().hi.x > 0;
  };
  CHECK(!isSeenAfter(60));
  star = 2;
  CHECK((isSeenAfter(60) && button.GetRect().lo.x > 0));
  star = 0;
  CHECK((isSeenAfter(2) && button.GetRect().lo.x < 0));
  CHECK(!isSeenAfter(60));
  LocalPlayer()->RedStarManager.LastStarId = 2;  // its result is there now
  REQUIRE(isSeenAfter(60));
  button.Tell(Event::Click);
  CHECK(GetOpen<RedStarDialog>());

  sky.Home.App.AcknowledgeCheckpointSubtick(system.CurrentSubtick);  // it may not go on
  sky.Ui.Run(60);
  CHECK(problem.Get()->IsActive());
  system.IsSimulating = false;
  sky.Ui.Run();
  CHECK(!problem.Get()->IsActive());
}

TEST_CASE("messages push each other out, start anew when they come again, and fade") {
  Interface ui;
  ClientApplication app("LogicData", LinkSettings());
  LogicGlobals& globals = LogicDataTables::Instance->Globals;
  globals.MaxHUDNotifications = 3;
  globals.HUDNotificationMessageLifetime = 4;
  const Widget layer = ui.Layers.GetUILayer(UILayer::UILayer_Topmost)->Root;
  Destroy(MouseTooltip::Instance->Root);  // which lies there, too
  const auto read = [&] {
    std::string texts;
    for (size_t i = 0; i < layer.ItemCount(); ++i) texts += layer.Item(i).As<NotificationItem>()->Message;
    return texts;
  };
  const std::string twoLines = "One that is far too long for a single line, and so takes two";
  for (const std::string& text : {std::string("a"), std::string("b"), twoLines, std::string("b"), std::string("d")})
    AddHUDMessage(text);
  CHECK(read() == twoLines + "bd");
  for (const int frames : {1, 208}) {
    ui.Run(frames);
    for (size_t i = 0; i < 2; ++i)
      CHECK(layer.Item(i).GetRect().lo.y - layer.Item(i + 1).GetRect().hi.y == doctest::Approx(12));
  }
  CHECK(layer.Item(0).Get()->Alpha == 1);
  ui.Run(10);
  CHECK(layer.Item(0).Get()->Alpha < 1);
  AddHUDMessage("d", true);
  ui.Run(22);
  CHECK(read() == "d");
  globals.MaxHUDNotifications = 0;
  AddHUDMessage("e");
  CHECK(read() == "e");
}
