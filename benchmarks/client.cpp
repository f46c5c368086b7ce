#include <GLES3/gl3.h>

#include "base/clock.h"
#include "benchmarks/busyhome.h"
#include "benchmarks/measure.h"
#include "client/gallery/samplestar.h"
#include "client/ui/screen.h"
#include "engine/draw/canvas.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"

static constexpr vec2 c_screen{1080, 1920};
static constexpr std::pair<const char*, float> c_zooms[] = {{"near", 0.2f}, {"middle", 0.5f}, {"far", 1.f}};

static void Measure(const char* what, double aim, StarScene& scene, vec2 centre, auto show, int runs) {
  for (const auto& [name, zoom] : c_zooms) {
    scene.Zoom = zoom;
    scene.NormalizedZoom = (zoom - 0.2f) / 0.8f;
    const Camera camera{centre, c_screen, 1.5f + 48.5f * scene.NormalizedZoom};
    Canvas canvas;
    const auto runFrame = [&] {
      Clock::The().Step(1 / 60.);
      scene.Update();
      scene.Draw(canvas, camera);
      show(canvas);
    };
    Measure((std::string(what) + name).c_str(), aim, runFrame, runs);
  }
}

/// What a frame costs: that of a busy home but for the graphics driver, and that of a rich one drawn in software.
int main() {
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  Stage stage(c_screen);
  FitStage(c_screen, false);
  const SampleStar rich(SampleStar::RichHome);
  const auto home = std::make_shared<LogicSolarSystem>();
  MakeBusyHome(*home);
  StarScene busy(home);
  Measure(
      "busy_home_", 2000, busy, {}, [](Canvas& canvas) { canvas.Sort(), canvas.Clear(); }, 500);

  Window window(c_screen, false);
  const auto show = [&](Canvas& canvas) {
    window.Show(canvas, FindColour("ink"));
    glFinish();  // the driver draws on its own threads
  };
  Measure("rich_home_in_software_", 16667, *rich.Scene, ToWorld(rich.System().GetHomePlanet()->GetPosition()), show,
          200);
}
