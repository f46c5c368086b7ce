#pragma once

#include <atomic>
#include <functional>
#include <thread>

#include "net/client/mailbox.h"
#include "net/wire/connection.h"
#include "net/wire/settings.h"

/// The client's end of the line: keeps what arrives until the main thread takes it.
class ServerConnection final : public TcpConnection {
 public:
  ServerConnection(class ServerConnectionManager& manager, const LogicEncryption& encryptor)
      : TcpConnection(encryptor), m_manager(manager) {}

  Mailbox<std::unique_ptr<LogicMessage>> IncomingMessages;

 private:
  void OnMessageReceived(std::unique_ptr<LogicMessage> message) override;
  void HandleConnectionError(int errorCode) override;

  ServerConnectionManager& m_manager;
};

/// Runs the thread that connects to a server, sends what the main thread has queued and keeps the line alive.
class ServerConnectionManager {
 public:
  /// Sends the first message to a server. Runs on the connection's thread after each connect.
  using LoginCallback = std::function<void(int serverIndex, TcpConnection& connection)>;
  /// For each attempt to connect: which of the settings' ports, and for how many milliseconds (0 = as long as it
  /// takes).
  struct Attempt {
    int Port = 0, Timeout = 0;
  };

  ServerConnectionManager(const LinkSettings& settings, LoginCallback login, std::vector<Attempt> attempts);
  /// Ends the thread, after the connect that it may be in.
  ~ServerConnectionManager();

  // For the main thread
  void SendMessageToServer(LogicMessage& message);
  std::unique_ptr<LogicMessage> popPendingMessageFromServer();
  /// Whether all that was said has gone out, and all that has come can be taken. A test's clock waits for it.
  bool IsIdle();
  /// Tells the host of a failure since the last call, once.
  void updateFromMainThread();

  // The servers in turn: 0 production, 1 staging, 2 development
  int GetServerIndex() const { return m_serverIndex; }
  bool CanTryNextServer() const { return m_serverIndex < LastServer; }
  std::string_view DEBUG_GetServerConnectedTo() const;
  void MoveToNextServer();

  /// The host is told this when the connection fails: -1 for no reason in particular, -2 when no server could be
  /// reached, else the result of the login.
  std::atomic<int> FailResultCodeToDiplayToUser = -1;

  /// Off while a client is busy for long, so that the server may let it go. Stays when the game reloads.
  static inline std::atomic<bool> KeepAlive = true;

 private:
  friend ServerConnection;
  static constexpr int LastServer = 2;
  static constexpr double KeepAliveInterval = 20;  // seconds in which nothing was sent

  void Run();
  void Wait(const ServerConnection* connection, int milliseconds);
  void ConnectToServerIndex(int index);
  std::shared_ptr<ServerConnection> Connect(const std::string& hostName, Attempt attempt);
  void HandleConnectionError(int errorCode);

  const LinkSettings m_settings;
  const LogicEncryption m_encryptor{m_settings.Key, m_settings.IV};
  const LoginCallback m_loginCallback;
  const std::vector<Attempt> m_attempts;
  std::atomic<std::shared_ptr<ServerConnection>> m_establishedConnection;
  Mailbox<std::vector<uint8_t>> m_pendingMessagesToServer;  // as frames
  std::atomic<int> m_serverIndex = 0;
  std::atomic<bool> m_notifyConnectionError = false;
  std::atomic<bool> m_isRunning = true, m_isWaiting = false;
  const int m_wakeUp;  // an eventfd: the main thread wants something
  std::thread m_thread;
};
