#include "engine/platform/screen.h"

#include <filesystem>
#include <stdexcept>

#include "base/log.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"

static std::vector<const Screen*>& Screens() {
  static std::vector<const Screen*> s_screens;
  return s_screens;
}

const std::vector<const Screen*>& Screen::All() { return Screens(); }

Screen::Screen(std::string_view name, std::function<void(Widget at)> open) : Name(name), Open(std::move(open)) {
  Screens().push_back(this);
}

static void Run(Stage& stage, int numFrames) {
  for (int frame = 0; frame < numFrames; ++frame) Clock::The().Step(1 / 60.), stage.Update();
}

/// Opens it and waits until it rests.
static Widget Show(const Screen& screen, Stage& stage) {
  const Widget layer = stage.Layer(screen.Name);
  screen.Open(layer);
  Run(stage, 50);
  return layer;
}

std::string Screen::FindFault(const std::vector<vec2>& sizes) const {
  std::string fault;
  const LogReader before = SetLogReader([&](Severity severity, const std::string& line) {
    if (severity != Severity::Information && fault.empty()) fault = line;
  });
  {
    Stage stage(sizes.at(0));
    const Widget layer = Show(*this, stage);
    for (const vec2 size : sizes) {
      stage.Resize(size);
      Run(stage, 3);
      if (fault.empty()) fault = ::FindFault(layer);
      if (fault.empty()) continue;
      fault += " (" + std::to_string(int(size.x)) + " x " + std::to_string(int(size.y)) + ")";
      break;
    }
  }
  SetLogReader(before);
  return fault;
}

void SaveScreens(const std::string& folder) {
  std::filesystem::create_directories(folder);
  for (const auto& [shape, size] : {std::pair("", vec2{1080, 1920}), {"_wide", {1920, 1080}}}) {
    Window window(size, false);
    for (const Screen* screen : Screen::All()) {
      const float pixelsPerUnit = size.y / 1920;
      Stage stage(size * (1 / pixelsPerUnit));
      Show(*screen, stage);
      for (int frame = 0; frame < 2; ++frame) {  // letters for which there was no room come with the second one
        Canvas canvas;
        stage.Draw(canvas, 1, pixelsPerUnit);
        window.Show(canvas, FindColour("ink"));
      }
      const std::string path = folder + "/" + screen->Name + shape + ".png";
      if (!window.SavePng(path)) throw std::runtime_error(path + " cannot be written");
    }
  }
}
