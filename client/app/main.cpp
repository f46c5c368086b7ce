#include <future>
#include <iostream>
#include <thread>

#include "base/log.h"
#include "client/app/game.h"
#include "client/devtools/menu.h"
#include "client/devtools/options.h"
#include "client/player/analytics.h"
#include "client/player/settings.h"
#include "client/ui/screen.h"
#include "client/view/loadingscreen.h"
#include "engine/draw/canvas.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"

/// Most logins end while the window is made. Then the star is the first picture, and the loading picture is spared.
static void AwaitLogin(Game& game) {
  for (int i = 0; i < 30 && LoadingScreen::Instance->HidesStar(); ++i) {
    Clock::The().Step(0.001);
    game.Update();
    Stage::The().Update();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

/// Plays until the game wants to begin again. False when the player leaves.
static bool Play(Window& window, Game& game) {
  static Canvas s_canvas;
  Stage& stage = Stage::The();
  s_canvas.Dpi = window.Dpi();
  GameAnalytics::Start();
  game.ShowOn(window);
  if constexpr (DEVTOOLS) DebugMenu::Open();
  game.FitToScreen(window.Size());
  AwaitLogin(game);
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
  options.DeviceLanguage = Window::Language();
  options.Link = LinkSettings::Load(options.Folder / "link.json");
  const ClientSettingsManager::Settings settings = ClientSettingsManager(options.Folder).Values;
  Stage stage({1080, 1920});
  // While the window is made, the game reads its data and logs in.
  std::future<std::unique_ptr<Game>> first = std::async(std::launch::async, [&] {
    ReadLooks("engine/skin/base.look");
    ReadLooks("client/look");
    ReadSounds("client/look");
    return std::make_unique<Game>(options);
  });
  Window window({}, true, {float(settings.WindowWidth), float(settings.WindowHeight)});
  if (settings.IsWindowMaximised) window.Maximise();
  window.SetTitle("Vellmoor");
  TheOnly<Display>() = &window;
  std::unique_ptr<Game> game = first.get();
  window.SetCursor("Cursor");
  while (Play(window, *game)) {
    game = nullptr;
    game = std::make_unique<Game>(options);
  }
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
