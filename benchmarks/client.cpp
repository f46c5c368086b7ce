#include <GLES3/gl3.h>

#include "base/clock.h"
#include "benchmarks/busyhome.h"
#include "benchmarks/measure.h"
#include "client/gallery/samplestar.h"
#include "client/ui/screen.h"
#include "client/view/layers.h"
#include "client/view/loadingscreen.h"
#include "client/view/shownstar.h"
#include "engine/draw/canvas.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/lanes/warplanecomponent.h"

static constexpr vec2 c_screen{1080, 1920};
static constexpr std::pair<const char*, float> c_zooms[] = {{"near", 0.2f}, {"middle", 0.5f}, {"far", 1.f}};

namespace {
/// How the camera moves.
struct Motion {
  float Way = 0;       // pixels a frame
  bool Zooms = false;  // to and fro, 1 % a frame
};
}  // namespace

/// Calls `measure` with the name of a zoom and what runs a frame of the scene there.
static void AtEachZoom(StarScene& scene, vec2 centre, Motion motion, auto show, auto measure) {
  for (const auto& [name, zoom] : c_zooms) {
    scene.Zoom = zoom;
    scene.NormalizedZoom = (zoom - 0.2f) / 0.8f;
    const float size = 1.5f + 48.5f * scene.NormalizedZoom;
    Camera camera{centre, c_screen, size};
    Canvas canvas;
    int frame = 0;
    measure(name, [&] {
      Clock::The().Step(1 / 60.);
      camera.Centre.x += motion.Way * camera.UnitsPerPixel();
      if (motion.Zooms) camera.Size = size * std::pow(1.01f, float(std::abs(frame++ % 100 - 50)));
      scene.Update();
      scene.Draw(canvas, camera);
      show(canvas);
    });
  }
}

static auto ShowIn(Window& window) {
  return [&window](Canvas& canvas) {
    window.Show(canvas, FindColour("ink"));
    glFinish();  // the driver draws on its own threads
  };
}

/// The time machine shows the star anew whenever it goes back.
static void MeasureWhiteStar() {
  const SampleStar war(SampleStar::WhiteStar);
  Measure(
      "show_white_star", 50000, [&] { StarScene scene(war.App.CurrentSolarSystem); }, 20);
}

/// The loading picture comes and goes over the home, again and again, and the camera finds its place meanwhile.
static void MeasureFade(const char* name, SampleStar& home, vec2 screen) {
  Window window(screen, false);
  Stage stage(screen);
  FitStage(screen);
  const ShownStar shown;
  auto* const cover = Make<LoadingScreen>(stage.Layer("UI"));
  home.SetZoom(0.2f);
  Camera camera = home.GetCamera(screen, home.GetPlayersPlace());
  Canvas canvas;
  constexpr int frames = 30;
  int frame = 0;
  const auto run = [&] {
    if (frame % frames == 0) frame / frames % 2 ? cover->ShowLoadingScreen() : cover->HideLoadingScreen();
    ++frame;
    Clock::The().Step(1 / 60.);
    if (frame % frames < frames / 2) camera.Size *= frame / frames % 2 ? 1.01f : 1 / 1.01f;
    home.Scene->Update();
    stage.Update();
    if (!cover->HidesStar()) home.Scene->Draw(canvas, camera);
    cover->DrawVeil(canvas);
    stage.Draw(canvas, Layers().UI, PixelsPerUnit);
    ShowIn(window)(canvas);
  };
  MeasureWork(name, 20000, run, 2 * frames);
}

/// Two years later: planets have their ships, some of them build, and miners are at work or ask for some.
static void Grow(const SampleStar& sample) {
  constexpr int hour = 3600;
  LogicSolarSystem& home = sample.System();
  sample.App.m_localPlayer->TutorialManager.TutorialStep = INT_MAX;
  sample.App.m_localPlayer->EconomyManager.MaxFuelStorage = INT_MAX;
  std::vector<LogicStaticObject*> planets, fields;
  std::vector<LogicWarpLaneComponent*> hubs;
  for (LogicStaticObject& object : home.SortedStaticObjects) {
    auto* const planet = dynamic_cast<LogicPlanet*>(&object);
    while (planet && planet->UpgradePlanet() && planet->ObjectID % 8) planet->FinishUpgrade();
    if (planet) planets.push_back(planet);
    if (dynamic_cast<LogicAsteroidField*>(&object)) fields.push_back(&object);
    if (auto* const hub = object.GetLogicComponent<LogicWarpLaneComponent>()) hubs.push_back(hub);
  }
  home.FastForwardSystem(hour);  // all arrive somewhere
  for (LogicCapitalShip& ship : home.SortedShips) {
    const auto& places = ship.IsMiningFleet() && ship.ObjectID % 4 < 2 ? fields : planets;
    if (ship.OwnerPlayerId == home.OwnerPlayerId) ship.TravelTo(*places[size_t(ship.ObjectID) * 7 % places.size()]);
  }
  home.FastForwardSystem(hour / 4);
  for (size_t i = 0; i < hubs.size(); ++i) {
    hubs[i]->m_linkedObjectId = hubs[i ^ 1]->GetOwner().ObjectID;
    hubs[i]->m_activationTicksRemaining = hour;
  }
}

static void MeasureGrownHome() {
  const SampleStar grown(SampleStar::BusyHome);
  Grow(grown);
  Window window(c_screen, false);
  const vec2 middle = ToWorld(grown.System().GetHomePlanet()->GetPosition());
  AtEachZoom(*grown.Scene, middle, {}, ShowIn(window), [](std::string name, auto run) {
    MeasureWork(("work_at_rest_in_grown_home_" + name).c_str(), 8000, run, 240, 4);  // by then, everything has moved
  });
}

static void MeasureRichHome(const SampleStar& rich) {
  Window window(c_screen, false);
  const vec2 middle = ToWorld(rich.System().GetHomePlanet()->GetPosition());
  const auto show = ShowIn(window);
  AtEachZoom(*rich.Scene, middle, {}, show,
             [](std::string name, auto run) { Measure(("rich_home_in_software_" + name).c_str(), 16667, run, 200); });
  AtEachZoom(*rich.Scene, middle, {}, show,
             [](std::string name, auto run) { MeasureWork(("work_at_rest_" + name).c_str(), 8000, run); });
  AtEachZoom(*rich.Scene, middle, {.Way = 1}, show,
             [](std::string name, auto run) { MeasureWork(("work_moving_" + name).c_str(), 20000, run); });
  AtEachZoom(*rich.Scene, middle, {.Zooms = true}, show,
             [](std::string name, auto run) { MeasureWork(("work_zooming_" + name).c_str(), 20000, run, 100, 5); });
  MeasureResidentMemory("memory_in_rich_home", 192);
}

/// What a frame costs: that of a busy home but for the graphics driver, and that of a rich one drawn in software; and
/// how much memory the client takes there.
int main() {
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  Stage stage(c_screen);
  FitStage(c_screen);
  MeasureWhiteStar();
  SampleStar rich(SampleStar::RichHome);
  const auto home = std::make_shared<LogicSolarSystem>();
  MakeBusyHome(*home);
  StarScene busy(home);
  const auto gather = [](Canvas& canvas) { canvas.Sort(), canvas.Clear(); };
  AtEachZoom(busy, {}, {}, gather,
             [](std::string name, auto run) { Measure(("busy_home_" + name).c_str(), 2000, run, 500); });
  MeasureRichHome(rich);
  MeasureFade("work_fading_upright", rich, c_screen);
  MeasureFade("work_fading_wide", rich, {c_screen.y, c_screen.x});
  MeasureGrownHome();
}
