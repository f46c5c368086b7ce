#include <GLES3/gl3.h>

#include "base/clock.h"
#include "benchmarks/busyhome.h"
#include "benchmarks/measure.h"
#include "client/view/scene.h"
#include "engine/draw/canvas.h"
#include "engine/platform/window.h"
#include "logic/core/config.h"

/// What a frame of a busy home costs, from near, from the middle and from afar: but for the graphics driver, and drawn
/// in software, too.
int main() {
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  LogicConfig::initialize(false, "LogicData");
  LogicDataTables::LoadAll();
  const auto home = std::make_shared<LogicSolarSystem>();
  MakeBusyHome(*home);
  StarScene scene(home);
  const vec2 screen{1080, 1920};
  Window window(screen, false);
  Canvas canvas;
  for (const auto& [name, zoom] : {std::pair("busy_home_near", 0.2f), {"busy_home", 0.5f}, {"busy_home_far", 1.f}}) {
    scene.Zoom = zoom;
    scene.NormalizedZoom = (zoom - 0.2f) / 0.8f;
    const Camera camera{{}, screen, 1.5f + 48.5f * scene.NormalizedZoom};
    const auto draw = [&] {
      Clock::The().Step(1 / 60.);
      scene.Update();
      scene.Draw(canvas, camera);
    };
    Measure(name, 2000, [&] { canvas.Clear(), draw(), canvas.Sort(); }, 500);
    canvas.Clear();
    const auto show = [&] {
      draw();
      window.Show(canvas, FindColour("ink"));
      glFinish();  // the driver draws on its own threads
    };
    Measure(Text(name, "_in_software").c_str(), 16667, show, 200);
  }
}
