#pragma once

#include <string>
#include <vector>

#include "base/files.h"
#include "server/listener.h"

/// The game's web pages: its news with their pictures, what the settings open, and whether the server is being
/// maintained, for a client that has no connection.
class Web {
 public:
  explicit Web(int port) : m_listener(port) {}
  ~Web();

  int GetPort() const { return m_listener.GetPort(); }
  int GetSocket() const { return m_listener.GetSocket(); }
  void Update(bool isInMaintenance);

 private:
  static constexpr size_t MaxVisitors = 100, MaxRequestSize = 8192;
  struct Visitor {
    int Socket;
    std::string Request, Answer;  // what is still to be sent
  };

  /// Never waits for him. False when he is done.
  bool Serve(Visitor& visitor, bool isInMaintenance) const;
  std::string MakeAnswer(std::string_view request, bool isInMaintenance) const;

  const Files m_pages{"server/pages"};
  Listener m_listener;
  std::vector<Visitor> m_visitors;
};
