#pragma once

#include "client/player/connectionloss.h"
#include "client/player/gamesservice.h"
#include "client/player/news.h"
#include "client/player/notifications.h"
#include "client/player/settings.h"
#include "client/ui/layer.h"
#include "client/view/music.h"
#include "client/view/shownstar.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/inputmanager.h"
#include "net/client/clientapplication.h"

class Window;

/// The client from its login to its reload: makes all that runs, and drives it once a frame. A reload makes a new one.
class Game {
 public:
  struct Options {
    std::filesystem::path Folder;  // for the account, the settings and newer game data
    LinkSettings Link;
    std::string DeviceLanguage = "en";
  };

  /// On the current stage.
  explicit Game(const Options& options);
  ~Game();
  static inline Game* Instance = nullptr;

  /// Without a window, as in a test, there is no sound either.
  void ShowOn(Window& window);

  // A frame: after the input, before the stage's. Then the picture of the star system, below the stage's.
  void Update();
  void Draw(Canvas& canvas) const;
  void FitToScreen(vec2 pixels);

  // What the program is to do after this frame
  bool WantsReload = false, WantsQuit = false;

  void OnPause(bool isPaused);

  ClientSettingsManager ClientSettings;
  ConnectionLoss Connection;
  Audio Sound;
  MusicPlayer Music{Sound};
  ClientApplication App;
  GooglePlayServicesManager GamesServices{App, ClientSettings};
  NotificationManager Notifications{App};
  NewsManager News;
  ShownStar Star;

 private:
  static std::string Prepare(const Options& options, ClientSettingsManager& settings);
  static void SetHooks();
  void MakeScreens();
  void OnBackKeyPressed();
  void AskForAccountChange();

  void ShowScene();
  void ReturnToMatch() const;
  void ShowIntroNotice();

  Window* m_screen = nullptr;
  const Widget m_world;  // below all layers
  UILayers m_layers;
  InputManager m_input;
  SolarSystemCamera m_camera;
  vec2 m_screenSize;  // that the stage fits
  int64_t m_shownStarId = 0;
  bool m_isPaused = false, m_accountChangePending = false, m_introShown = false;

  // Kept over a reload
  static inline bool s_loadedNewAccountScene = false;
  static inline int64_t s_starBeforeReload = 0, s_playerId = 0;
};
