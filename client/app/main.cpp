#include <iostream>

#include "base/log.h"
#include "client/app/game.h"
#include "client/devtools/menu.h"
#include "client/devtools/options.h"
#include "client/player/analytics.h"
#include "client/player/settings.h"
#include "client/ui/screen.h"
#include "engine/draw/canvas.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"

/// Plays until the game wants to begin again. False when the player leaves.
static bool Play(Window& window, Game::Options options) {
  static Canvas s_canvas;
  Stage stage(window.Size());
  options.Dpi = s_canvas.Dpi = window.Dpi();
  GameAnalytics::Start();
  Game game(options);
  if constexpr (DEVTOOLS) DebugMenu::Open();
  window.OnPause = [&](bool isPaused) { game.OnPause(isPaused); };
  while (!game.WantsReload && !game.WantsQuit) {
    window.SetFrameRate(game.ClientSettings.GetFrameRate());
    Clock::The().Step(window.NextFrame());
    game.FitToScreen(window.Size());
    if (!window.ReadInput(stage, PixelsPerUnit)) return false;
    game.Update();
    stage.Update();
    game.Draw(s_canvas);
    stage.Draw(s_canvas, FindLayer("UI"), PixelsPerUnit);
    window.Show(s_canvas, FindColour("ink"));
  }
  return game.WantsReload;
}

static constexpr std::string_view c_usage =
    "vellmoor [--folder FOLDER]: FOLDER keeps the account, the settings and the address of the server.";

int main(int count, char** values) try {
  std::vector<std::string_view> arguments(values + 1, values + count);
  if constexpr (DEVTOOLS) DebugOptions::Take(arguments);
  if (arguments == std::vector<std::string_view>{"--help"}) {
    std::cout << c_usage << '\n';
    if constexpr (DEVTOOLS) std::cout << DebugOptions::Usage << '\n';
    return 0;
  }
  const bool namesFolder = arguments.size() == 2 && arguments[0] == "--folder";
  if (!arguments.empty() && !namesFolder) throw std::runtime_error("unknown argument; " + std::string(c_usage));
  Game::Options options;
  options.Folder = namesFolder ? arguments[1] : GetDataFolder("Vellmoor").native();
  options.Link = LinkSettings::Load(options.Folder / "link.json");
  ReadLooks("engine/skin/base.look");
  ReadLooks("client/look");
  ReadSounds("client/look");
  const auto isWide = [&] { return ClientSettingsManager(options.Folder).Values.LandscapeMode; };
  bool isLandscape = isWide();
  Window window(isLandscape ? vec2{16, 9} : vec2{9, 16}, true);
  window.SetTitle("Vellmoor");
  window.SetCursor("Cursor");
  options.Screen = &window;
  TheOnly<Display>() = &window;
  options.DeviceLanguage = window.Language();
  while (Play(window, options))
    if (std::exchange(isLandscape, isWide()) != isLandscape) window.SetPortrait(!isLandscape);
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
