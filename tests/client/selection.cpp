#include "client/view/touch/selection.h"

#include <doctest/doctest.h>

#include "client/dialogs/objectinfo.h"
#include "client/hud/selectionbar.h"
#include "client/tutorial/hint.h"
#include "client/ui/layer.h"
#include "client/ui/screen.h"
#include "client/view/arrival.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "engine/ui/stage.h"
#include "logic/core/callbacks.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/planet.h"
#include "tests/client/playedclient.h"
#include "tests/play/testfolder.h"

TEST_CASE("on a wide screen, open information follows the selection") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes"});
  PlayedClient client(folder.Path / "client", server, {1920, 1080});
  client.Start();
  const auto select = [&](const LogicGameObject& object) {
    Selected().SetSingle(ViewOf<ClientObject>(&object));
    client.Run(0.5);
  };
  const auto isShown = [](const LogicGameObject& object) {
    return ClientObjectInfoDialog::Instance &&
           ClientObjectInfoDialog::Instance->ObjectToShowInfoFor.Get() == ViewOf<ClientObject>(&object);
  };
  const LogicPlanet& home = *client.System().GetHomePlanet();
  const LogicCapitalShip& ship = *client.System().SortedShips.begin();
  select(home);
  client.Tap("info");
  client.Run(0.5);
  CHECK(isShown(home));
  select(ship);
  CHECK(isShown(ship));

  for (const LogicStaticObject& object : client.System().SortedStaticObjects) {
    const auto* const planet = dynamic_cast<const LogicPlanet*>(&object);
    if (!planet || planet == &home) continue;
    select(home);
    if (!ClientObjectInfoDialog::Instance->UpgradeMode) ToggleObjectInfo(*ViewOf<ClientObject>(&home), true);
    client.Run(0.5);
    select(*planet);
    REQUIRE(isShown(*planet));
    CHECK(ClientObjectInfoDialog::Instance->UpgradeMode == (planet->OwnerPlayerId != 0));
  }
  Selected().Clear();
  client.Run(0.5);
  CHECK(!ClientObjectInfoDialog::Instance);
}

TEST_CASE("a ship that is tapped where its bar comes is seen above it, once the finger is up, and above advice") {
  PlayedHome home;
  const ClientCapitalShip& ship = *ViewOf<ClientCapitalShip>(&*home.Client.System().SortedShips.begin());
  LookAt(home.Client, ship, 0.3f);
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  const float upwards = camera.GetCamera().Size * 0.8f;
  camera.SetCameraPosition(ship.GetSelectionPosition() + vec2{0, upwards}, false);
  home.Client.Run(0.2);
  const vec2 view = camera.GetCameraPosition();
  home.Client.TapWorld(ship.GetSelectionPosition());
  home.Client.Press({500, 900});
  home.Client.Run(0.5);
  CHECK(camera.GetCameraPosition() == view);
  home.Client.Move({540, 860});  // a drag lets nothing go
  home.Client.Release();
  home.Client.Run(0.5);
  REQUIRE(ship.IsSelected());
  const auto isAbove = [&](const Widget& piece) {
    return ToUnits(camera.GetCamera().ToScreen(ship.GetUnscaledBounds().lo)).y > piece.GetRect().hi.y;
  };
  CHECK(isAbove(RadialSelectionBar::Instance->Root));
  TutorialHint::Activate({{}, &ship}, "It comes as the ship departs.");
  home.Client.Run(1.5);
  const auto getAdvice = [] { return UILayers::Instance->GetUILayer(UILayer::UILayer_TutorialHint)->Root.Item(0); };
  CHECK(isAbove(getAdvice()));

  TutorialHint::Activate({{}, &ship}, "It departs.");
  home.Client.Run(1.5);
  camera.SetCameraPosition(ship.GetSelectionPosition() + vec2{0, camera.GetCamera().Size * 0.7f}, false);
  home.Client.Run(0.5);
  CHECK(!isAbove(getAdvice()));  // he moves the map as he likes
}

TEST_CASE("a ship that is chosen from the fleet's list is in view, wherever its dock and that dock's bar were") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  const LogicCapitalShip* docked = nullptr;
  for (const LogicCapitalShip& ship : client.System().SortedShips)
    if (ViewOf<ClientCapitalShip>(&ship)->IsOwn() && ship.GetDockedObject()) docked = &ship;
  REQUIRE(docked);
  const ClientObject& ship = *ViewOf<ClientObject>(docked);
  for (const float height : {0.f, 0.4f, 0.6f, 0.7f, 0.8f, 0.9f}) {
    CAPTURE(height);
    LookAt(client, ship, 0.35f);
    camera.SetCameraPosition(ship.GetSelectionPosition() + vec2{0, camera.GetCamera().Size * height}, false);
    Selected().SetSingle(ViewOf<ClientObject>(docked->GetDockedObject()));
    client.Run(1);
    camera.FocusObjectId = docked->ObjectID;
    client.Run(1.5);
    CHECK(ship.IsSelected());
    CHECK(camera.Shows(ship.GetCurrentScaledBounds()));
  }
}

TEST_CASE("with a key held, ships join the selection one by one, and take orders together") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  std::vector<ClientCapitalShip*> ships;
  for (const LogicCapitalShip& ship : client.System().SortedShips)
    if (auto* const view = ViewOf<ClientCapitalShip>(&ship); view->IsOwn()) ships.push_back(view);
  LookAt(client, *ships[0], 0.2f);
  Stage::The().Press(Key::Shift);
  const auto tap = [&](const ClientObject& view) {
    client.TapWorld(view.GetSelectionPosition());
    return Selected().GetObjects().size();
  };
  CHECK(tap(*ships[0]) == 1);
  CHECK(tap(*ships[1]) == 2);
  CHECK(tap(*ships[2]) == 3);
  CHECK(tap(*ships[1]) == 2);
  LogicCallbacks::Instance->onGameObjectDestroyed(const_cast<LogicCapitalShip&>(ships[2]->Ship));
  CHECK(Selected().GetSingle() == ships[0]);
  CHECK(tap(*ships[1]) == 2);
  Stage::The().Release(Key::Shift);
  CHECK(tap(*ships[1]) == 1);
  CHECK(tap(*ships[1]) == 1);  // a double tap
  client.Run(0.3);
  CHECK(tap(*ships[1]) == 0);

  // A thumb rests on the map while the other one opens a dialog.
  client.Run(0.6);
  CHECK(tap(*ships[1]) == 1);
  Stage::The().Press(1, {540, 1000});
  Open<ClientObjectInfoDialog>(*ships[1], false);
  client.Run(0.6);
  Stage::The().Release(1);
  client.RunFrame();
  CHECK(Selected().GetSingle() == ships[1]);
}

TEST_CASE("a ship and the asteroids that it is led to come into view whole, though they show larger from afar") {
  PlayedHome home;
  home.Client.Resize({1366, 768});
  const ClientCapitalShip& ship = *ViewOf<ClientCapitalShip>(&*home.Client.System().SortedShips.begin());
  for (const LogicStaticObject& object : home.Client.System().SortedStaticObjects) {
    if (!dynamic_cast<const LogicAsteroidField*>(&object)) continue;
    const ClientObject& field = *ViewOf<ClientObject>(&object);
    LookAt(home.Client, ship, 0.2f);
    ShowWhole(field, &ship, field.GetWorldPosition());
    home.Client.Run(1);
    CHECK(SolarSystemCamera::Instance->Shows(field.GetCurrentScaledBounds()));
  }
}
