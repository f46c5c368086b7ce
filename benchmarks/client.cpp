#include "base/clock.h"
#include "benchmarks/busyhome.h"
#include "benchmarks/measure.h"
#include "client/view/scene.h"
#include "engine/draw/canvas.h"
#include "logic/core/config.h"

/// What a frame of a busy home costs, but for the graphics driver: from near, from the middle and from afar.
int main() {
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  LogicConfig::initialize(false, "LogicData");
  LogicDataTables::LoadAll();
  const auto home = std::make_shared<LogicSolarSystem>();
  MakeBusyHome(*home);
  StarScene scene(home);
  Canvas canvas;
  for (const auto& [name, zoom] : {std::pair("busy_home_near", 0.2f), {"busy_home", 0.5f}, {"busy_home_far", 1.f}}) {
    scene.Zoom = zoom;
    scene.NormalizedZoom = (zoom - 0.2f) / 0.8f;
    const Camera camera{{}, {1080, 1920}, 1.5f + 48.5f * scene.NormalizedZoom};
    const auto runFrame = [&] {
      Clock::The().Step(1 / 60.);
      canvas.Clear();
      scene.Update();
      scene.Draw(canvas, camera);
      canvas.Sort();
    };
    Measure(name, 2000, runFrame, 500);
  }
}
