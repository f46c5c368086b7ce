#pragma once

#include <deque>
#include <set>

#include "net/wire/connection.h"
#include "server/pace.h"

/// The line to one client, and what it has said since the last turn. A message that is not whole never counts.
class ClientLine final : public TcpConnection {
 public:
  ClientLine(const LogicEncryption& encryptor, int acceptedSocket);

  std::deque<std::unique_ptr<LogicMessage>> Waiting;
  /// Nothing more is read until all that waits has been done.
  bool IsListening() const { return Waiting.empty(); }
  int64_t PlayerId = 0;  // 0 until he has logged in
  Pace StrangersPace;    // until then
  int64_t EntersAt = 0;  // milliseconds: when it is a newcomer's turn, as soon as he knows
  std::optional<int64_t> GlobalChatHeard;  // id of the last line, once he reads along
  std::set<int> DataFilesHeard;     // hashes of names: nobody needs one twice
  int WrongCodes = 0;               // with which he has tried to get at another game
  std::set<int64_t> KnownContacts;  // whom it can show in the diplomacy buildings
  int64_t LastHeardAt;              // milliseconds

  void Say(LogicMessage& message);
  void Say(LogicMessage&& message) { Say(message); }
  /// Tells the reason and closes.
  void Disconnect(int reason);
  /// Notes in the log what it has done wrong. A stranger then has to go, and a player who does not stop.
  void Complain(const std::string& what);

  /// Names every message on the standard output, for tests. In play that would fill the disk.
  static inline bool IsLogging = false;
  static void Log(const ClientLine& line, std::string_view direction, const LogicMessage& message);

 private:
  static constexpr size_t MaxWaitingMessages = 1000;
  static constexpr int MaxComplaints = 1000, MaxLoggedComplaints = 100;

  void OnMessageReceived(std::unique_ptr<LogicMessage> message) override;
  void OnMessageUnpackageFailed(const std::exception& error) override { m_fault = error.what(); }
  void OnFault(const std::string& what) override { Complain(what); }
  void HandleConnectionError(int) override {}

  std::optional<std::string> m_fault;  // of the message that comes next
  int m_complaints = 0;
};
