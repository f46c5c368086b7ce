#pragma once

#include "client/core/app/connectionloss.h"
#include "client/core/app/settings.h"
#include "client/core/input/background.h"
#include "client/core/input/camera.h"
#include "client/core/input/inputmanager.h"
#include "client/core/scene/selection.h"
#include "client/core/ui/layer.h"
#include "client/core/widgets/sounds.h"
#include "client/view/scene.h"
#include "engine/ui/stage.h"
#include "net/client/clientapplication.h"

class LoadingScreen;
class Window;

/// The client from its login to its reload: makes all that runs, and drives it once a frame. A reload makes a new one.
class Game {
 public:
  struct Options {
    std::filesystem::path Folder;  // for the account, the settings and newer game data
    LinkSettings Link;
    std::string DeviceLanguage = "en";
    float Dpi = 120;
    Window* Screen = nullptr;  // a test has none
  };

  /// On the current stage.
  explicit Game(const Options& options);
  ~Game();
  static inline Game* Instance = nullptr;

  // A frame: after the input, before the stage's. Then its picture, in pixels.
  void Update();
  void Draw(Canvas& canvas) const;

  // What the program is to do after this frame
  bool WantsReload = false, WantsQuit = false;

  void ChangeLanguage(const std::string& newCode);
  void ChangeScreenOrientation(bool landscape);
  void OnPause(bool isPaused);
  void OnBackKeyPressed();

  // The shown star system. The loading screen hides the change.
  std::unique_ptr<StarScene> Scene;
  Selection Selected;
  void ShowWhenReady(std::shared_ptr<LogicSolarSystem> system);
  void LoadSolarSystem(std::shared_ptr<LogicSolarSystem> system);
  void LoadSolarSystemInstantlyForTimeMachine(std::shared_ptr<LogicSolarSystem> newState);
  void OnSolarSystemExploded();
  static inline bool SuppressVFX = false;  // nothing explodes while the time machine steps

  ClientSettingsManager ClientSettings;
  ConnectionLoss Connection;
  Audio Sound;
  MusicPlayer Music{Sound};
  ClientApplication App;

 private:
  const Options m_options;
  UILayers m_layers;
  InputManager m_input;
  SolarSystemCamera m_camera;
  Ref<LoadingScreen> m_loadingScreen;
  bool m_mustBuildScene = false;
};
