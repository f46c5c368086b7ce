#include <doctest/doctest.h>

#include "client/dialogs/objectinfo.h"
#include "client/hud/hud.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/screen.h"
#include "client/view/planet.h"
#include "client/view/touch/background.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "engine/ui/stage.h"
#include "logic/commands/world/names.h"
#include "logic/core/callbacks.h"
#include "logic/world/planet.h"
#include "tests/client/playedclient.h"

TEST_CASE("information tells an object's new name, and goes with the object") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  LogicPlanet& planet = *client.System().GetHomePlanet();
  Selected().SetSingle(ViewOf<ClientObject>(&planet));
  client.Run(0.1);
  client.Tap("info");
  for (const bool isUpgrade : {true, false}) {  // the other page replaces it
    client.Run(0.5);
    ToggleObjectInfo(*ViewOf<ClientObject>(&planet), isUpgrade);
    REQUIRE((GetOpen<ClientObjectInfoDialog>() && ClientObjectInfoDialog::Instance->UpgradeMode == isUpgrade));
  }
  client.Run(0.5);
  const Widget dialog = ClientObjectInfoDialog::Instance->Root;
  SendOrder(std::make_shared<LogicChangeStaticObjectNameCommand>(planet, "New Hope"));
  client.RunUntil([&] { return bool(Find(dialog, "New Hope")); });

  LogicCallbacks::Instance->onGameObjectDestroyed(planet);
  client.Run(0.5);
  CHECK(!dialog);
}

TEST_CASE("an upgrade is no longer offered once it has begun, however late that is") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const LogicPlanet& planet = *client.System().GetHomePlanet();
  Selected().SetSingle(ViewOf<ClientObject>(&planet));
  client.Run(0.5);
  const auto open = [&] {
    client.Tap("right");
    client.Run(0.5);
    REQUIRE((GetOpen<ClientObjectInfoDialog>() && ClientObjectInfoDialog::Instance->UpgradeMode));
  };
  open();
  client.SetServer(nullptr);  // the line is cut
  client.Tap("spend");
  client.Run(0.5);
  if (client.Shows("yes")) client.Tap("yes");
  client.Run(0.5);
  open();
  client.SetServer(&home.Server);
  client.RunUntil([&] { return !planet.CanUpgrade(); });
  client.Run(0.5);
  CHECK(!ClientObjectInfoDialog::Instance);
}

TEST_CASE("a right click tells of one object after the other") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  int count = 0;
  for (const LogicStaticObject& object : client.System().SortedStaticObjects) {
    const auto* const view = dynamic_cast<const LogicPlanet*>(&object) ? ViewOf<ClientObject>(&object) : nullptr;
    if (!view || ++count > 2) continue;
    LookAt(client, *view, 0.3f);
    for (int click = 0; click < 2; ++click) {
      HUD::Instance->OnRightMouseClick(SolarSystemCamera::Instance->GetCamera().ToScreen(view->GetWorldPosition()));
      client.Run(0.5);
      REQUIRE(ClientObjectInfoDialog::Instance);
      CHECK(ClientObjectInfoDialog::Instance->ObjectToShowInfoFor.Get() == view);
    }
  }
}

TEST_CASE("a hard press tells what an object is, as long as it lasts") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  BackgroundClickHandler::EnableHardTouch = true;
  const ClientObject& planet = *ViewOf<ClientObject>(client.System().GetHomePlanet());
  LookAt(client, planet, 0.3f);
  const vec2 pixel = SolarSystemCamera::Instance->GetCamera().ToScreen(planet.GetWorldPosition());
  const vec2 at = ToUnits(pixel);
  for (const float pressure : {0.7f, 0.8f}) {
    Stage::The().Press(0, at, pressure);
    client.Run(0.5);
    CHECK(bool(ClientObjectInfoDialog::Instance) == (pressure > 0.75f));
  }
  const Widget row = Find(ClientObjectInfoDialog::Instance->Root, Loc("TID_PLANET_LEVEL_DESCR"));
  const float before = row.GetRect().lo.y;
  Stage::The().Move(0, at + vec2{0, 30}, 0.8f);
  client.Run(0.1);
  CHECK(row.GetRect().lo.y == doctest::Approx(before + 30));  // the list follows the finger
  Stage::The().Release(0);
  client.Run(0.5);
  CHECK((!ClientObjectInfoDialog::Instance && !BackgroundClickHandler::Instance->IsPressedHard() &&
         BackgroundClickHandler::Instance->HardTouchFactor == 0));
  BackgroundClickHandler::EnableHardTouch = false;
}
