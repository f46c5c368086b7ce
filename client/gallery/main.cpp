#include <stdexcept>

#include "client/core/input/engineutils.h"
#include "client/gallery/samplestar.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"

static constexpr struct {
  const char* Name;
  SampleStar::Kinds Kind;
} c_stars[] = {{"newhome", SampleStar::NewHome},   {"home", SampleStar::RichHome},
               {"busyhome", SampleStar::BusyHome}, {"redstar", SampleStar::RedStar},
               {"bluestar", SampleStar::BlueStar}, {"whitestar", SampleStar::WhiteStar}};
static constexpr struct {
  const char* Name;
  float Zoom;
} c_distances[] = {{"near", 0.22f}, {"middle", 0.4f}, {"far", 0.7f}, {"whole", 1}};

/// Near pictures look at the place where the player begins, and far ones at the star.
static vec2 FindCentre(const LogicSolarSystem& system, float zoom) {
  const LogicPlanet* const planet = system.GetHomePlanet();
  if (!planet || zoom > 0.5f) return {};
  return ToWorld(planet->GetPosition()) * (zoom < 0.3f ? 1 : 0.8f);
}

/// stars FOLDER [NAME]: draws star systems near and far, upright and wide, into PNG files.
int main(int count, char** arguments) try {
  if (count < 2) throw std::runtime_error("stars FOLDER [NAME]");
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  const std::string wanted = count > 2 ? arguments[2] : "";
  for (const vec2 size : {vec2{1080, 1920}, vec2{1920, 1080}}) {
    Window window(size, false);
    Stage stage(size);
    EngineUtils::CalculateUIReferenceSizes(size, size.x > size.y);
    for (const auto& star : c_stars) {
      if (!wanted.empty() && wanted != star.Name) continue;
      SampleStar sample(star.Kind);
      for (const auto& distance : c_distances) {
        sample.SetZoom(distance.Zoom);
        sample.Run(120);
        static Canvas s_canvas;
        sample.Scene->Draw(s_canvas, sample.GetCamera(size, FindCentre(sample.System(), distance.Zoom)));
        window.Show(s_canvas, FindColour("ink"));
        const std::string shape = size.x > size.y ? "-wide" : "";
        window.SavePng(std::string(arguments[1]) + "/" + star.Name + "-" + distance.Name + shape + ".png");
      }
    }
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
