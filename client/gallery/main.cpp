#include <filesystem>
#include <stdexcept>

#include "client/gallery/samplestar.h"
#include "client/ui/screen.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"

static constexpr struct {
  const char* Name;
  SampleStar::Kinds Kind;
  float Zoom;
  float Way;  // from the star, at 0, to where the player is
} c_pictures[] = {
    {"home-near", SampleStar::RichHome, 0.21f, 1},  {"home-middle", SampleStar::RichHome, 0.33f, 0.95f},
    {"home-far", SampleStar::RichHome, 0.7f, 0.4f}, {"busyhome", SampleStar::BusyHome, 0.75f, 0},
    {"redstar", SampleStar::RedStar, 0.55f, 0},     {"bluestar", SampleStar::BlueStar, 0.5f, 0},
    {"whitestar", SampleStar::WhiteStar, 0.75f, 0}, {"fight-near", SampleStar::Fight, 0.23f, 1},
    {"fight-far", SampleStar::Fight, 0.3f, 1},
};

/// stars FOLDER [NAME…]: draws star systems, upright and wide: those whose names begin so, or all.
int main(int count, char** arguments) try {
  if (count < 2) throw std::runtime_error("stars FOLDER [NAME…]");
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  const std::span names(arguments + 2, arguments + count);
  std::filesystem::create_directories(arguments[1]);
  for (const vec2 size : {vec2{720, 1280}, vec2{1280, 720}}) {
    Window window(size, false);
    Stage stage(size);
    FitStage(size);
    for (const auto& picture : c_pictures) {
      const std::string_view name = picture.Name;
      if (!names.empty() && std::ranges::none_of(names, [&](const char* wanted) { return name.starts_with(wanted); }))
        continue;
      SampleStar sample(picture.Kind);
      sample.SetZoom(picture.Zoom);
      sample.Run(120);
      const vec2 centre = sample.GetPlayersPlace() * picture.Way;
      Canvas canvas;
      sample.Scene->Draw(canvas, sample.GetCamera(size, centre));
      window.Show(canvas, FindColour("ink"));
      const std::string shape = size.x > size.y ? "-wide" : "", path = std::string(arguments[1]) + "/" + picture.Name;
      if (!window.SaveJpeg(path + shape + ".jpg")) throw std::runtime_error(path + " cannot be written");
    }
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
