#include "engine/platform/window.h"

#include <SDL2/SDL.h>
#include <doctest/doctest.h>

#include <fstream>
#include <thread>

#include "base/clock.h"
#include "engine/platform/audio.h"
#include "engine/ui/field.h"
#include "engine/ui/stage.h"
#include "tests/play/testfolder.h"

static void Push(auto member, auto event) {
  SDL_Event any{};
  any.*member = event;
  SDL_PushEvent(&any);
}

TEST_CASE("the window's input reaches the interface once a frame, in units from the low left") {
  Window window({200, 100}, false);
  Stage stage({400, 200});
  Widget name;
  int drags = 0;
  vec2 moved;
  Add(stage.Layer("layer"),
      row(field(10).as(name).w(200), N().solid().w(200).h(200).on(Event::Drag, [&](const Pointer& p) {
        ++drags;
        moved = p.Moved;
      })));
  const auto mouse = [](uint32_t type, int x, int y) {
    if (type == SDL_MOUSEMOTION)
      Push(&SDL_Event::motion, SDL_MouseMotionEvent{type, 0, 0, 0, SDL_BUTTON_LMASK, x, y, 0, 0});
    else Push(&SDL_Event::button, SDL_MouseButtonEvent{type, 0, 0, 0, SDL_BUTTON_LEFT, 0, 1, 0, x, y});
  };
  const auto read = [&] { return window.ReadInput(stage, 0.5f); };
  mouse(SDL_MOUSEBUTTONDOWN, 150, 50);
  mouse(SDL_MOUSEMOTION, 160, 50);
  mouse(SDL_MOUSEMOTION, 170, 40);
  CHECK((read() && drags == 1 && moved == vec2{40, 20} && stage.Pointers().at(-1).At == vec2{340, 120}));
  mouse(SDL_MOUSEBUTTONUP, 170, 40);

  Push(&SDL_Event::tfinger, SDL_TouchFingerEvent{SDL_FINGERDOWN, 0, 1, 4711, 0.25f, 0.5f, 0, 0, 0.8f, 0});
  Push(&SDL_Event::tfinger, SDL_TouchFingerEvent{SDL_FINGERUP, 0, 1, 4711, 0.25f, 0.5f, 0, 0, 1, 0});
  CHECK((read() && stage.Pointers().at(0).WentUp && stage.Selected == name));
  CHECK(stage.Pointers().at(0).Pressure == 0.8f);
  const auto press = [](SDL_Keycode code) {
    Push(&SDL_Event::key,
         SDL_KeyboardEvent{SDL_KEYDOWN, 0, 0, SDL_PRESSED, 0, 0, 0, {SDL_SCANCODE_UNKNOWN, code, 0, 0}});
  };
  Push(&SDL_Event::text, SDL_TextInputEvent{SDL_TEXTINPUT, 0, 0, "ab"});
  press(SDLK_BACKSPACE);
  press(SDLK_ESCAPE);
  press(SDLK_F8);
  CHECK((read() && name.As<Field>()->GetText() == "a" && !stage.Selected));
  CHECK((!stage.Keys.WentDown(Key::Escape) && stage.Keys.WentDown(Key::F8)));
}

TEST_CASE("without a device the window's input goes on, and one that comes later hears nothing that is past") {
  const TestFolder folder;
  const std::string later = folder.Path / "later", file = later + "/sound";
  std::ofstream(folder.Path / "test.tone") << "[Missed]\ntone 440 1\n";
  ReadSounds(folder.Path / "test.tone");
  const Window window({200, 100}, false);
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
  Audio audio;
  audio.Open();
  audio.Close();
  CHECK(SDL_WasInit(SDL_INIT_EVENTS));
  audio.Play("Missed");
  audio.Open();
  std::filesystem::create_directory(later);
  const auto isHeard = [&] { return std::filesystem::exists(file) && std::filesystem::file_size(file) > 0; };
  for (int i = 0; i < 1000 && !isHeard(); ++i) {
    Clock::The().Step(0.1);
    audio.Update();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  audio.Close();
  std::ifstream heard(file);
  CHECK((isHeard() && std::all_of(std::istreambuf_iterator(heard), {}, [](char byte) { return byte == 0; })));
  CHECK(SDL_WasInit(SDL_INIT_EVENTS));
  unsetenv("SDL_AUDIODRIVER");
  unsetenv("SDL_DISKAUDIOFILE");
}

TEST_CASE("a window that is turned upright and back is as large as before") {
  Window window({200, 100}, false);
  window.SetMode({1000, 700, 60});
  window.SetPortrait(true);
  CHECK(window.Size().x < window.Size().y);
  window.SetPortrait(false);
  CHECK(window.Size() == vec2{1000, 700});
}

TEST_CASE("only a minimised window pauses, and pictures follow its size") {
  Window window({200, 100}, false);
  Stage stage({400, 200});
  std::string log;
  window.OnPause = [&](bool isPaused) { log += isPaused ? "paused " : "back "; };
  const auto tell = [](SDL_WindowEventID event) {
    Push(&SDL_Event::window, SDL_WindowEvent{SDL_WINDOWEVENT, 0, 1, uint8_t(event), 0, 0, 0, 0, 0});
  };
  tell(SDL_WINDOWEVENT_FOCUS_LOST);
  CHECK((window.ReadInput(stage, 1) && log == ""));
  tell(SDL_WINDOWEVENT_MINIMIZED);
  tell(SDL_WINDOWEVENT_RESTORED);
  CHECK((window.ReadInput(stage, 1) && log == "paused back "));
  window.SetMode({320, 240, 60});
  CHECK(window.Size() == vec2{320, 240});
  Push(&SDL_Event::quit, SDL_QuitEvent{SDL_QUIT, 0});
  CHECK(!window.ReadInput(stage, 1));
}
