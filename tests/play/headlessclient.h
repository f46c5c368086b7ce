#pragma once

#include "logic/core/callbacks.h"
#include "net/client/clientapplication.h"
#include "net/messages/answers/social.h"
#include "tests/play/serverprocess.h"

/// The game without a window, played by a test. Its time moves with the server's. Several share their process, and with
/// it the game's data and what they hear: all are loaded before the first one logs in.
class HeadlessClient {
 public:
  explicit HeadlessClient(const std::filesystem::path& folder, ServerProcess& server);
  ~HeadlessClient();

  std::unique_ptr<ClientApplication> App;
  LinkSettings Link;                   // at first the server's own
  std::function<void()> WhileWaiting;  // for what lies between client and server
  std::string DataFolder = "LogicData";

  struct Events {                            // since the last start
    std::vector<int> LostConnections;        // reasons
    std::vector<std::string> RefusedOrders;  // text ids
    std::vector<std::string> Errors;         // of the simulation
    std::vector<int> Notices;                // LogicMessageSimpleInfo::InfoType
    int Checkpoints = 0;
    int OfflineReports = 0;
    std::string LinkCode;
    std::shared_ptr<LogicReplay> Replay;
    std::vector<CommandsByTick> FutureOrders;  // each answer
    std::vector<LogicStreamEntry> StarChat, AllianceNews, GlobalChat;
    std::vector<uint8_t> AlliancePage;  // the last one
  };
  Events& Heard() const;
  bool IsLost() const { return !Heard().LostConnections.empty(); }

  void Load();
  /// Logs in and waits for a star system. When the line breaks, it tries again.
  void LogIn();
  void Start() {
    Load();
    LogIn();
  }
  /// Lets time pass on both sides, and all clients follow to the last checkpoint.
  void Play(int milliseconds);
  /// Handles what the server has said to any client until then, or until a line is lost.
  void RunUntil(const std::function<bool()>& isDone);

  /// Ends the server, and tells whether so many turns were compared without a difference or any other fault.
  bool IsInStep(int numTurns);

 private:
  int CountCheckpoints() const;

  const std::filesystem::path m_folder;
  ServerProcess& m_server;
  size_t m_firstLine = 0;  // of the server's log that is for this login

  static inline std::vector<HeadlessClient*> s_loaded;
};
