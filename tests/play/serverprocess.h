#pragma once

#include <filesystem>

#include "net/wire/settings.h"
#include "tests/play/lineprocess.h"

/// A local server in a process of its own. Its clock stands still until the test moves it.
class ServerProcess : public LineProcess {
 public:
  /// A second server with the same folder goes on where the first has stopped.
  explicit ServerProcess(std::filesystem::path folder, std::vector<std::string> arguments = {});

  LinkSettings Settings;  // for its clients
  /// How often a line ended like this, such as "hears LogicMessageCheckpoint".
  int Count(const std::string& end) const;

  /// A bare line to it. Each device has an address of its own.
  int Connect(int device = 1) const;
  /// Gives an order and waits for its answer.
  std::string Order(const std::string& order);
  /// Ends it and tells its exit status.
  int Stop();
  /// Starts it again, some time later, on other ports.
  void Restart(int millisecondsLater = 0);

 private:
  void Start();

  const std::filesystem::path m_folder;
  const std::vector<std::string> m_arguments;
  int64_t m_time = 0;  // milliseconds, once its clock has been moved
};
