#pragma once

#include <string>
#include <vector>

#include "server/listener.h"

/// The small web pages of the game. A client without a connection reads there whether the server is being maintained.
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
    std::string Request;
  };

  Listener m_listener;
  std::vector<Visitor> m_visitors;
};
