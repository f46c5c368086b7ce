#include <doctest/doctest.h>

#include "client/player/queries.h"
#include "client/ui/freeroom.h"
#include "client/ui/texts.h"
#include "client/view/arrival.h"
#include "client/view/find.h"
#include "client/view/loadingscreen.h"
#include "client/view/planet.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "tests/client/playedclient.h"
#include "tests/play/testfolder.h"

static Camera GetCamera() { return SolarSystemCamera::Instance->GetCamera(); }

TEST_CASE("a home opens on its first planet, whole with the ships at its docks, upright and wide") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--seed", "2", "--rich-homes"});  // it lies far from the middle of its sector
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  client.Run(1);
  CHECK(SolarSystemCamera::Instance->GetZoomFactor() < 0.5f);
  for (const vec2 screen : {vec2{1080, 1920}, vec2{1920, 1080}}) {
    CAPTURE(screen.x);
    client.Resize(screen);
    client.Run(1);
    SolarSystemCamera::HomeEncodedZoomPos = "";
    GoToDefaultPositionAndZoomForCurrentSystem();
    client.Run(2);
    const Rect room = FreeRoom(Rank::Star, Stage::The().Size().x);
    const auto checkIsWhole = [&](const ClientObject& view) {
      const Rect bounds = view.GetUnscaledBounds();
      CHECK(room.Contains(ToUnits(GetCamera().ToScreen(bounds.lo))));
      CHECK(room.Contains(ToUnits(GetCamera().ToScreen(bounds.hi))));
    };
    const LogicPlanet& planet = *client.System().GetHomePlanet();
    checkIsWhole(*ViewOf<ClientPlanet>(&planet));
    for (const LogicCapitalShip& ship : client.System().SortedShips)
      if (ship.DockedObjectID() == planet.ObjectID) checkIsWhole(*ViewOf<ClientCapitalShip>(&ship));
  }
}

TEST_CASE("the star takes taps while it rises from the dark, and none before") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes"});
  PlayedClient(folder.Path / "client", server).Start();
  PlayedClient client(folder.Path / "client", server);
  client.RunUntil([&] { return client.TheGame().Star.IsCurrentSystemShown(); });
  client.Run(0.2);
  const LoadingScreen& cover = *LoadingScreen::Instance.Get();
  const ClientObject& home = *ViewOf<ClientObject>(client.System().GetHomePlanet());
  client.TapWorld(home.GetWorldPosition());
  CHECK((cover.IsLoadingScreenVisible() && home.IsSelected()));
  Selected().Clear();
  LoadingScreen::Instance->ShowLoadingScreen();
  client.Run(0.1);
  client.TapWorld(home.GetWorldPosition());
  CHECK(!home.IsSelected());
}

TEST_CASE("a new player accepts the terms, looks around in his home, and reads what a planet is called") {
  for (const vec2 screen : {vec2{1080, 1920}, vec2{1920, 1080}}) {
    CAPTURE(screen.x);
    const TestFolder folder;
    ServerProcess server(folder.Path, {"--seed", "7"});
    const auto isAsked = [](const PlayedClient& client) { return client.Shows(Loc("TID_INTRO_MESSAGE_TITLE")); };
    {
      PlayedClient hesitant(folder.Path / "client", server, screen);
      hesitant.RunUntil([&] { return isAsked(hesitant); });
    }
    PlayedClient client(folder.Path / "client", server, screen);
    client.RunUntil([&] { return isAsked(client); });
    CHECK(!client.System().IsSimulating);
    client.Start();
    client.RunUntil([&] { return client.System().CurrentSubtick > 150; });

    const vec2 middle = screen * 0.5f, aside = middle + vec2{200, 150};
    for (int notch = 0; notch < 12; ++notch) client.Scroll(middle, -1);
    client.Run(0.5);
    CHECK(SolarSystemCamera::Instance->GetZoomFactor() == doctest::Approx(1));
    const vec2 under = GetCamera().ToWorld(aside);
    client.Scroll(aside, 1);
    client.Run(0.5);
    CHECK(Length(GetCamera().ToWorld(aside) - under) < 0.01f);

    SolarSystemCamera::Instance->SetCameraPosition({}, false);  // far from the end of the world
    client.Run(0.1);
    const vec2 held = GetCamera().ToWorld(middle);
    client.Drag(middle, aside);
    CHECK(Length(GetCamera().ToWorld(aside) - held) < 2);
    client.Run(2);

    ClientPlanet* const planet = FindClosestObject<ClientPlanet>(GetCamera().Centre, false);
    REQUIRE(planet);
    SolarSystemCamera::Instance->InterpolateTo(planet->GetWorldPosition(), 0.1f);  // it may be anywhere
    client.Run(0.5);
    client.TapWorld(planet->GetWorldPosition());
    CHECK((planet->IsSelected() && client.Shows(planet->GetSelectionAreaDisplayName())));

    client.Tap("fleet");
    client.Run(0.5);
    for (const bool isFirst : {true, false}) {  // the list of ships goes before the selection
      client.Press(Key::Escape);
      client.Run(0.5);
      CHECK(planet->IsSelected() == isFirst);
    }
    client.Press(Key::Escape);
    client.Run(0.5);
    CHECK(client.Shows(Loc("TID_MSG_QUIT_GAME")));
    client.Tap("yes");
    client.Run(0.5);
    CHECK(client.TheGame().WantsQuit);
  }
}
