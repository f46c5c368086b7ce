#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "net/wire/settings.h"

/// A local server in a process of its own. Its clock stands still until the test moves it.
class ServerProcess {
 public:
  /// A second server with the same folder goes on where the first has stopped.
  explicit ServerProcess(std::filesystem::path folder, std::vector<std::string> arguments = {});
  ~ServerProcess();

  LinkSettings Settings;         // for its clients
  std::vector<std::string> Log;  // all that it has said
  /// How often a line ended like this, such as "hears LogicMessageCheckpoint".
  int Count(const std::string& end) const;

  /// How long it has kept a processor busy.
  double GetCpuSeconds() const;

  /// Gives an order and waits for its answer.
  std::string Order(const std::string& order);
  /// Ends it and tells its exit status.
  int Stop();
  /// Ends it at once, whatever it is doing.
  void Kill();
  /// Starts it again, some time later, on other ports.
  void Restart(int millisecondsLater = 0);

 private:
  void Start();
  std::string ReadLine();

  const std::filesystem::path m_folder;
  const std::vector<std::string> m_arguments;
  int64_t m_time = 0;  // milliseconds, once its clock has been moved
  int m_process = -1, m_input = -1, m_output = -1;
  std::string m_rest;
};
