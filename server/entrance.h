#pragma once

#include <string>

#include "logic/core/digests.h"
#include "server/pace.h"

class ClientLine;
class GameServer;
struct LogicMessageRequestLogin;
struct LogicMessageRequestNewAccount;

/// Who may come in, and when.
class Entrance {
 public:
  explicit Entrance(GameServer& server) : m_server(server) {}

  /// The reason why a client may not play, whoever it is.
  int CheckClient(int major, int minor, const Md5& dataFiles) const;
  /// Whether it is a line's turn to log in.
  bool Admits(ClientLine& line, const LogicMessageRequestLogin& login);
  /// The same for a new account. Who would wait too long for it is let go.
  bool Admits(ClientLine& line, const LogicMessageRequestNewAccount& request);

 private:
  static constexpr int64_t LongestWait = 20000;  // milliseconds: a client gives up after 30 seconds
  static constexpr Limit Newcomers{500, 10000}, NewcomersFromOneAddress{50, 10000};

  bool HasRoomFor(ClientLine& newcomer);

  GameServer& m_server;
  Usage m_newcomers{Newcomers};
  std::map<std::string, Usage> m_addresses;  // from which some have come
};
