#pragma once

#include "client/player/connectionloss.h"
#include "client/player/gamesservice.h"
#include "client/player/settings.h"
#include "client/ui/layer.h"
#include "client/ui/sounds.h"
#include "client/view/listener.h"
#include "client/view/scene.h"
#include "client/view/touch/background.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/inputmanager.h"
#include "client/view/touch/selection.h"
#include "engine/ui/stage.h"
#include "net/client/clientapplication.h"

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

  // A frame: after the input, before the stage's. Then the picture of the star system, below the stage's.
  void Update();
  void Draw(Canvas& canvas) const;
  void FitToScreen(vec2 pixels);

  // What the program is to do after this frame
  bool WantsReload = false, WantsQuit = false;

  void ChangeLanguage(const std::string& newCode);
  void ChangeScreenOrientation(bool landscape);
  void OnPause(bool isPaused);
  void SaveSettings();  // with what is heard, and where the player looks

  // The shown star system
  std::unique_ptr<StarScene> Scene;
  Selection Selected;
  Ref<RadialSelectionBar> ActionButtons;
  /// The loading screen hides the change. Without one, it shows at once.
  void ShowWhenReady(std::shared_ptr<LogicSolarSystem> system);
  void LoadSolarSystem(std::shared_ptr<LogicSolarSystem> system);
  void ReturnHomeFromFailedSystem();
  void LoadSolarSystemInstantlyForTimeMachine(std::shared_ptr<LogicSolarSystem> newState);
  bool IsCurrentSystemShown() const { return Scene && Scene->System == App.CurrentSolarSystem; }
  void OnObjectAdded(LogicGameObject& object);
  void OnObjectDestroyed(LogicGameObject& object);
  static inline bool SuppressVFX = false;  // nothing explodes while the time machine steps

  ClientSettingsManager ClientSettings;
  ConnectionLoss Connection;
  Audio Sound;
  MusicPlayer Music{Sound};
  ClientApplication App;
  GooglePlayServicesManager GamesServices{App, ClientSettings};

 private:
  static std::string Prepare(const Options& options, const ClientSettingsManager& settings);
  void MakeScreens();
  void OnBackKeyPressed();
  void TellOfSelection();
  void AskForAccountChange();

  void BuildScene();
  void ShowScene();
  void ShowIntroNotice();
  void PlayEndOf(const ClientObject& view, const LogicGameObject& object);

  Window* const m_screen;
  const Widget m_world;  // below all layers
  UILayers m_layers;
  InputManager m_input;
  SolarSystemCamera m_camera;
  ClientSolarSystemListener m_listener;
  vec2 m_screenSize;  // that the stage fits
  bool m_mustShowScene = false, m_returnsFromFailedSystem = false, m_isPaused = false, m_accountChangePending = false,
       m_introShown = false;
  static inline bool s_loadedNewAccountScene = false;  // also over a reload
};
