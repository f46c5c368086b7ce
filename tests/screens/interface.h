#pragma once

#include "client/ui/layer.h"
#include "client/view/touch/background.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/inputmanager.h"
#include "engine/ui/stage.h"

/// The client's interface without a game: all layers over an empty world. Places are in pixels.
struct Interface {
  explicit Interface(vec2 screen = {1080, 1920}) {
    FitStage(screen);
    World->OnTap = [this](vec2 pixel) { Taps.push_back(pixel); };
    World->OnRightClick = [this](vec2 pixel) { RightClicks.push_back(pixel); };
  }
  ~Interface() { Clock::The().Scale = 1; }  // a time machine or a replay has slowed it

  Stage Screen{{1080, 1920}};
  InputManager Input;
  SolarSystemCamera Camera;
  BackgroundClickHandler* const World = Make<BackgroundClickHandler>(Screen.Layer("world"));
  UILayers Layers;
  std::vector<vec2> Taps, RightClicks;

  void Run(int frames = 1) {
    for (int i = 0; i < frames; ++i) {
      Clock::The().Step(1 / 60.);
      Camera.Update();
      Screen.Update();
    }
  }
  UILayer& Modal() const { return *Layers.GetUILayer(UILayer::UILayer_BlockingModalDialog); }
  UILayer& Popups() const { return *Layers.GetUILayer(UILayer::UILayer_Popups); }

  void Press(int pointer, vec2 pixel) { Screen.Press(pointer, ToUnits(pixel)); }
  void Move(int pointer, vec2 pixel) { Screen.Move(pointer, ToUnits(pixel)); }
  void Release(int pointer) { Screen.Release(pointer); }
};
