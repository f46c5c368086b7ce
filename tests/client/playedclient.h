#pragma once

#include "client/app/game.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"
#include "tests/play/serverprocess.h"
#include "tests/play/testfolder.h"

class OtherPlayer;

/// The client as a player has it, but on a fixed clock, and with a finger that a test moves. It plays against a server
/// in another process, whose time goes along.
class PlayedClient {
 public:
  PlayedClient(std::filesystem::path folder, ServerProcess& server, vec2 screen = {1080, 1920});
  /// Somebody else moves the server's clock.
  PlayedClient(std::filesystem::path folder, const LinkSettings& link, vec2 screen);
  ~PlayedClient();

  Game& TheGame() const { return *m_game; }
  LogicSolarSystem& System() const { return *m_game->App.CurrentSolarSystem; }

  /// Where the next login goes. Without a server, its time stands still.
  void SetServer(ServerProcess* server);
  const LinkSettings& GetLink() const { return m_options.Link; }
  std::vector<OtherPlayer*> Others;  // whose time goes along
  void Resize(vec2 screen) { m_screen = screen; }
  /// Its process dies, and the player presses the button of the dialog once there is another.
  void LoseServer();
  /// The window is away for so long.
  void Minimise(int seconds);
  /// The machine sleeps for so long.
  void Sleep(int seconds);

  void RunFrame();
  void Run(double seconds);
  /// Plays on until it is so; fails when that takes longer than half a minute.
  void RunUntil(const std::function<bool()>& isSo);

  /// Whether the player sees his star live.
  bool IsInPlay() const;
  /// A new player accepts the terms, and begins.
  void Start();

  // Things are found by what is written on them, or by name.
  Widget FindShown(std::string_view nameOrText) const;
  bool Shows(std::string_view nameOrText) const { return FindShown(nameOrText).Get(); }
  void Tap(std::string_view nameOrText);
  void Tap(const Widget& control);
  void TapWorld(vec2 world);
  void Drag(vec2 from, vec2 to);  // pixels
  void Press(vec2 pixel);
  void Move(vec2 pixel);
  void Release();
  void Scroll(vec2 pixel, float notches);
  void Press(Key key);
  void Type(std::string_view text);  // into the field that has the focus

  /// What a player would see now.
  void SavePicture(const std::string& path);

 private:
  void Begin();
  void KeepLineAlive(double seconds);
  void PassTime(int seconds, const std::function<void()>& everySecond, const std::function<void()>& wakeUp);

  vec2 m_screen;
  Game::Options m_options;
  ServerProcess* m_server = nullptr;
  std::unique_ptr<Stage> m_stage;
  vec2 m_at;  // the finger
  std::unique_ptr<Game> m_game;
  double m_serverBehind = 0;  // milliseconds
  double m_silence = 0;       // seconds since it was last kept alive
  std::unique_ptr<Window> m_window;
};

/// A player in a home of his own, with a server in another process.
struct PlayedHome {
  using Options = std::vector<std::string>;
  explicit PlayedHome(const Options& options = {"--seed", "7", "--rich-homes"}) : Server(Folder.Path, options) {
    Client.Start();
    Client.Run(1);
  }
  static inline const Options New{"--seed", "7"};
  static inline const Options WithObjectives{"--seed", "7", "--rich-homes", "--objectives"};

  const TestFolder Folder;
  ServerProcess Server;
  PlayedClient Client{Folder.Path / "client", Server};
};

void LookAt(PlayedClient& client, const ClientObject& view, float zoom);
/// Somewhere in the home that the rules allow.
std::optional<LogicVector2> FindPlaceFor(const LogicSpaceBuildingData& kind, const LogicPlanet& builder);
