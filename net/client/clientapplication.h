#pragma once

#include "logic/core/digests.h"
#include "logic/players/humanplayer.h"
#include "logic/world/replay.h"
#include "logic/world/solarsystem.h"
#include "logic/world/timemachine.h"
#include "net/client/accountinfo.h"
#include "net/client/modemanager.h"
#include "net/client/serverconnection.h"
#include "net/messages/answers/session.h"

/// The player's side of the game without its pictures: logs in, runs the shown star system in step with the server, and
/// carries the player's orders there. The host makes one, calls its Update each frame and listens to LogicCallbacks.
class ClientApplication {
 public:
  /// Loads all game data. What went wrong there is thrown.
  ClientApplication(const std::string& dataFolder, const LinkSettings& settings);
  ~ClientApplication();

  static inline ClientApplication* Instance = nullptr;

  // The host sets these first. Without an account provider the accounts lie in the user's documents.
  static inline std::string AppLocale, AppLanguage = "en";
  static inline std::shared_ptr<AccountInfoProvider> CurrentAccountInfoProvider;

  // The connection. Nothing that is sent without one arrives.
  void StartServerThread();
  void Shutdown();
  void SetKeepAlive(bool keepAlive) { ServerConnectionManager::KeepAlive = keepAlive; }
  void SendMessageToServer(LogicMessage& message);
  void SendMessageToServer(LogicMessage&& message) { SendMessageToServer(message); }
  float MessagesToServerPerMinute();
  /// Sleeps until nothing is under way any more on this side of the line: for tests, whose time is not that of the
  /// wall.
  void WaitForConnection();
  std::string_view DEBUG_GetServerConnectedTo() const;

  /// Passes one message of the server on, and time to the system.
  void Update(float dt);

  // The account
  std::optional<LogicAccount> m_loggedInAccount;
  bool IsNewAccount = false;
  std::string SteamCountry, SteamCurrency;  // of the PC store
  /// Another account that belongs to the player's id at the games service: he may switch to it.
  std::optional<LogicAccount> PendingAccount;
  std::string PendingAccountName;
  int PendingAccountXP = 0;
  void SwitchToPendingAccount();
  static void SetGooglePlayInfo(const std::string& userId, const std::string& userName);
  void OnLoggedIn(const LogicAccount& account);
  void OnLoginFailed(const LogicMessageLoginResult& answer);
  void OnCsvDownloaded();
  /// Of an account that the server does not know. The next login makes a new one.
  void ForgetAccount() const;

  // What is shown: a system in step with the server, or its replay, or the time machine with its past and future
  std::unique_ptr<LogicHumanPlayer> m_localPlayer;
  std::shared_ptr<LogicSolarSystem> CurrentSolarSystem;
  std::shared_ptr<LogicReplay> CurrentReplay;
  std::shared_ptr<LogicTimeMachine> CurrentTimeMachine;
  std::vector<uint8_t> ReplayData;  // the pieces of the next replay that have come
  int GetReplayStepsLeft() const;   // subticks, or ticks of a slowed system
  void StepReplay();                // up to its end
  ModeManager m_modeManager{*this};
  bool m_inTransition = false;  // the next system has been asked for
  void SetLoadedSolarSystem(std::shared_ptr<LogicSolarSystem> system);
  void EnsureCurrentSolarSystemIsSimulating();

  // The server's clock
  void AcknowledgeCheckpointSubtick(int subtick);
  bool IsBlockedWaitingForNextCheckpoint() const;

  /// Checks an order of the player and sends it. It runs when it comes back from the server; in the time machine it
  /// waits there for its tick. False when it was refused, which the player has been told.
  bool SendClientCommand(const CommandRef& command);
  int NumScheduledCommands = 0;                      // set by the time machine's screen, like the next one:
  std::function<int()> GetMinScheduledTickCallback;  // the earliest tick for another order
  std::function<void(const std::vector<PendingCommand>&)> OnLiveCommands;  // meanwhile the live star is given these

  // Snapshots of the current system and player, for developers. Their files lie in the user's documents. What was
  // loaded goes to the host, as a system of the server does.
  bool SaveCurrentSolarSystem(const std::string& filename) const;
  bool LoadCurrentSolarSystem(const std::string& filename);

 private:
  static constexpr float ServerDisconnectTimeoutTimer = 30;  // seconds of waiting for the server
  static constexpr double TimePerReplayTick = 0.25;          // of a slowed system

  void RequestAccountCallback(int serverIndex, TcpConnection& connection);
  void SendNewAccountRequest(TcpConnection& connection);
  bool KeepAccount(const LogicAccount& account);
  void UpdateCSVs(const std::map<int, Md5>& serverFilenameMD5Map);

  void ReceiveMessage(LogicMessage& message);
  void UpdateWatchdog(float dt);
  void Simulate(float dt);
  void UpdateReplay(float dt);
  void UpdateSolarSystem(float dt);
  int GetSpeed() const;
  void ValidateChecksumWithServer();

  bool SendFutureCommand(const CommandRef& command);

  const LinkSettings m_settings;
  std::unique_ptr<CsvHashes> m_csvHashes;
  int m_remainingCSV = 0;                   // data files that are still to come
  static inline bool s_hasNewData = false;  // downloaded since the last login: the game starts anew with them
  std::unique_ptr<ServerConnectionManager> m_serverConnection;

  double m_subtickTimer = 0;  // seconds that the shown system has not been given yet
  int m_acknowledgedCheckpointSubtick = -1;
  float m_timeoutTimer = ServerDisconnectTimeoutTimer;

  int m_numMessages = 0;  // to the server, since the moment below
  double m_messagesCountedSince = 0;
  float m_messagesPerMinute = 0;
};
