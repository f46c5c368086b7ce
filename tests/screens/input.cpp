#include <doctest/doctest.h>

#include "client/ui/screen.h"
#include "client/view/touch/camera.h"
#include "tests/screens/interface.h"

TEST_CASE("the interface has room on every shape of screen") {
  const struct {
    vec2 Pixels;
    int Width, Height;
  } screens[] = {{{1080, 1920}, 1080, 1920}, {{1080, 2400}, 1080, 2400}, {{1536, 2048}, 1440, 1920},
                 {{1920, 1080}, 3413, 1920}, {{1228, 691}, 3124, 1758},  {{922, 518}, 2919, 1640}};
  for (const auto& screen : screens) {
    Stage stage({1, 1});
    FitStage(screen.Pixels);
    CAPTURE(screen.Pixels.x);
    CHECK(UIReferenceWidth == screen.Width);
    CHECK(UIReferenceHeight == screen.Height);
    CHECK(Length(ToPixels(stage.Size()) - screen.Pixels) < 0.01f);
  }
}

TEST_CASE("19 pixels are a tap on the world, 20 move it") {
  for (const vec2 screen : {vec2{1080, 1920}, {1536, 2048}, {1920, 1080}}) {
    Interface ui(screen);
    ui.Run();
    for (const float way : {19.f, 20.f}) {
      const vec2 before = ui.Camera.GetCameraPosition();
      ui.Press(0, {500, 500});
      ui.Run();
      ui.Move(0, {500 + way, 500});
      ui.Run();
      const float moved = before.x - ui.Camera.GetCameraPosition().x;
      CHECK(moved == doctest::Approx(way < 20 ? 0 : way * ui.Camera.GetWorldUnitsPerPixel()));
      ui.Release(0);
      CHECK(ui.Taps.size() == 1);
    }
    CHECK(Length(ui.Taps[0] - vec2{519, 500}) < 0.01f);
  }
}

TEST_CASE("two fingers zoom, and neither taps") {
  Interface ui;
  ui.Run();
  const auto getWorld = [&](float x) { return ui.Camera.GetCamera().ToWorld({x, 960}); };
  const vec2 left = getWorld(444), right = getWorld(636);
  ui.Press(0, {444, 960});
  ui.Press(1, {636, 960});
  ui.Run();
  ui.Move(0, {434, 960});
  ui.Move(1, {646, 960});
  ui.Run();
  CHECK(Length(getWorld(434) - left) < 0.1f);  // each keeps what it has touched
  CHECK(Length(getWorld(646) - right) < 0.1f);

  // The one that stays goes on with the world, and holds it.
  ui.Release(0);
  ui.Run(60);
  ui.Move(1, {606, 960}), ui.Run();
  const vec2 held = getWorld(606);
  for (const float x : {586.f, 566.f, 546.f}) ui.Move(1, {x, 960}), ui.Run();
  CHECK(Length(getWorld(546) - held) < 0.001f);
  ui.Release(1);
  CHECK(ui.Taps.empty());
}

TEST_CASE("the wheel zooms at the pointer, and other buttons do their part") {
  Interface ui;
  ui.Run();
  const float size = ui.Camera.GetCamera().Size;
  const vec2 at{200, 1500}, under = ui.Camera.GetCamera().ToWorld(at);
  ui.Screen.Scroll(at, 1);
  ui.Screen.Scroll(at, 1);
  ui.Run(60);
  CHECK(ui.Camera.GetCamera().Size == doctest::Approx(size * 0.45).epsilon(0.05));
  CHECK(Length(ui.Camera.GetCamera().ToWorld(at) - under) < 0.02f);

  ui.Press(-2, at);
  ui.Release(-2);
  CHECK((ui.RightClicks.size() == 1 && ui.Taps.empty()));
  ui.Press(-3, at);
  ui.Release(-3);
  ui.Run(30);
  CHECK(Length(ui.Camera.GetCameraPosition() - under) < 0.02f);
}

TEST_CASE("the world glides on when the finger lifts, and rests when it is touched") {
  Interface ui;
  ui.Run();
  const auto throwIt = [&] {
    ui.Press(0, {500, 500});
    for (int i = 1; i < 10; ++i) ui.Move(0, {500 + 30.f * i, 500 - 20.f * i}), ui.Run();
    ui.Release(0);
  };
  throwIt();
  vec2 last = ui.Camera.GetCameraPosition(), way;
  for (int i = 0; i < 120; ++i) {
    ui.Run();
    way = ui.Camera.GetCameraPosition() - last;
    CHECK((way.x <= 0 && way.y >= 0));  // it never turns round
    last = ui.Camera.GetCameraPosition();
  }
  CHECK(Length(way) == 0);

  throwIt();
  ui.Run();
  ui.Press(0, {500, 500});
  last = ui.Camera.GetCameraPosition();
  ui.Run(10);
  CHECK(ui.Camera.GetCameraPosition() == last);
}

namespace {
struct CountingHandler : IClientObjectDragHandler {
  int Drags = 0, Ends = 0;
  void OnInitializePotentialDrag(Pointer&) override {}
  void OnDrag(Pointer&) override { ++Drags; }
  void OnEndDrag(Pointer&) override { ++Ends; }
};
}  // namespace

TEST_CASE("a drag that begins on a ship is the ship's, until it is gone") {
  Interface ui;
  auto ship = std::make_unique<CountingHandler>();
  ui.World->FindDragHandler = [&](vec2) { return ship.get(); };
  ui.Run();
  const vec2 before = ui.Camera.GetCameraPosition();
  ui.Press(0, {500, 500});
  ui.Move(0, {600, 500});
  ui.Run();
  CHECK((ship->Drags == 1 && ui.Camera.GetCameraPosition() == before));
  ship = nullptr;
  ui.Move(0, {650, 500});
  ui.Run();
  CHECK(ui.Camera.GetCameraPosition().x < before.x);
  ui.Release(0);
  CHECK(ui.Taps.empty());
}

TEST_CASE("a view of a star is a short text") {
  Interface ui;
  ui.Camera.SetCameraPosition({10, -2.25f}, false);
  CHECK(ui.Camera.GetEncodedPositionAndZoom() == "5000!-1125!85");
  ui.Camera.SetCameraPosition({1.5f, 0}, false);
  CHECK(ui.Camera.GetEncodedPositionAndZoom() == "749!0!85");

  for (const char* broken : {"5000!-1125", "a!b!c", "", "1!2!3x"}) ui.Camera.GotoEncodedPositionAndZoom(broken);
  ui.Run(60);
  CHECK(ui.Camera.GetCameraPosition().x == 1.5f);
  ui.Camera.GotoEncodedPositionAndZoom("5000!-1125!60!9");
  ui.Run(120);
  CHECK(Length(ui.Camera.GetCameraPosition() - vec2{10, -2.25f}) < 1e-4f);
  CHECK(ui.Camera.GetCamera().Size * 2 == doctest::Approx(51.5));  // the height that shows at zoom 0.6
  ui.Camera.GotoEncodedPositionAndZoom("0!0!10000000");
  ui.Run(120);
  CHECK(ui.Camera.GetZoomFactor() == SolarSystemCamera::MaxZoomFactor);
}

TEST_CASE("a double tap changes between near and nearer, and the view comes back into the system") {
  Interface ui;
  for (const float zoom : {0.5f, 0.2f, 0.5f}) {
    ui.Camera.ProcessDoubleTap({60, 0});
    ui.Run(7);
    CHECK(ui.Camera.GetZoomFactor() == doctest::Approx(zoom));
  }
  ui.Run(60);
  CHECK(ui.Camera.GetCameraPosition().x == doctest::Approx(50));
}

TEST_CASE("a ship at the edge of the screen takes the view along") {
  Interface ui;
  ui.Run();
  ui.Camera.UpdateAutoscroll({1080, 960});  // it has not been inside yet
  ui.Run();
  CHECK(ui.Camera.GetCameraPosition().x == 0);
  ui.Camera.UpdateAutoscroll({540, 960});
  ui.Camera.UpdateAutoscroll({1080, 960});
  ui.Run();
  CHECK(ui.Camera.GetCameraPosition().x > 0);
  const vec2 at = ui.Camera.GetCameraPosition();
  ui.Run();
  CHECK(ui.Camera.GetCameraPosition() == at);  // it must be asked for in every frame
}
