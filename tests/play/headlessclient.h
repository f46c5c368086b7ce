#pragma once

#include "logic/core/callbacks.h"
#include "net/client/clientapplication.h"
#include "tests/play/serverprocess.h"

/// The game without a window, played by a test. Its time moves with the server's.
class HeadlessClient {
 public:
  explicit HeadlessClient(const std::filesystem::path& folder, ServerProcess& server);
  ~HeadlessClient();

  std::unique_ptr<ClientApplication> App;

  struct Events {
    std::vector<int> LostConnections;        // reasons
    std::vector<std::string> RefusedOrders;  // text ids
    std::vector<std::string> Errors;         // of the simulation
    int Checkpoints = 0;
  };
  Events& Heard() const;

  /// Logs in and waits for a star system.
  void Start();
  /// Lets time pass on both sides, and the client follow to the last checkpoint.
  void Play(int milliseconds);
  /// Handles what the server has said until then.
  void RunUntil(const std::function<bool()>& isDone);

  /// Ends the server, and tells whether so many turns were compared without a difference or any other fault.
  bool IsInStep(int numTurns);

 private:
  const std::filesystem::path m_folder;
  ServerProcess& m_server;
};
