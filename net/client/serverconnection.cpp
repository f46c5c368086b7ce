#include "net/client/serverconnection.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <future>

#include "base/log.h"
#include "logic/core/callbacks.h"
#include "net/messages/requests/login.h"

using namespace std::chrono_literals;

void ServerConnection::OnMessageReceived(std::unique_ptr<LogicMessage> message) {
  IncomingMessages.Put(std::move(message));
}

void ServerConnection::HandleConnectionError(int errorCode) { m_manager.HandleConnectionError(errorCode); }

ServerConnectionManager::ServerConnectionManager(const LinkSettings& settings, LoginCallback login,
                                                 std::vector<Attempt> attempts)
    : m_settings(settings),
      m_loginCallback(std::move(login)),
      m_attempts(std::move(attempts)),
      m_wakeUp(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
  m_thread = std::thread([this] { Run(); });
}

ServerConnectionManager::~ServerConnectionManager() {
  m_isRunning = false;
  eventfd_write(m_wakeUp, 1);
  m_thread.join();
  close(m_wakeUp);
}

void ServerConnectionManager::SendMessageToServer(LogicMessage& message) {
  try {
    m_pendingMessagesToServer.Put(MakeFrame(m_encryptor, message));
    eventfd_write(m_wakeUp, 1);
  } catch (const std::exception& error) {
    LogicCallbacks::Instance->debug_logMessage(error.what());
    HandleConnectionError(-1);
  }
}

std::unique_ptr<LogicMessage> ServerConnectionManager::popPendingMessageFromServer() {
  const auto connection = m_establishedConnection.load();
  auto message = connection ? connection->IncomingMessages.TakeOne() : std::nullopt;
  return message ? std::move(*message) : nullptr;
}

void ServerConnectionManager::MoveToNextServer() {
  m_serverIndex = std::min(m_serverIndex + 1, LastServer);
  eventfd_write(m_wakeUp, 1);
}

void ServerConnectionManager::updateFromMainThread() {
  if (m_notifyConnectionError.exchange(false))
    LogicCallbacks::Instance->onServerConnectionLost(FailResultCodeToDiplayToUser);
}

void ServerConnectionManager::HandleConnectionError(int errorCode) {
  int noReasonYet = -1;
  if (errorCode == ETIMEDOUT) FailResultCodeToDiplayToUser.compare_exchange_strong(noReasonYet, -2);
  m_notifyConnectionError = true;
  WriteLog(Severity::Information, Text("Connection failed [", errorCode, "]. Will stop further connection attempts."));
}

void ServerConnectionManager::Run() {
  using Clock = std::chrono::steady_clock;
  LogicMessageKeepAlive keepAlive;
  int index = 0;
  std::shared_ptr<ServerConnection> lost;
  ConnectToServerIndex(index);
  auto lastSent = Clock::now();
  for (bool isRunning = true; isRunning;) {
    if (index != m_serverIndex) {
      ConnectToServerIndex(index = m_serverIndex);
      lastSent = Clock::now();
    }
    const auto connection = m_establishedConnection.load();
    const bool isLossUntold = connection && connection != lost && !connection->IsConnected();
    Wait(connection.get(), isLossUntold ? 2 : 1000);  // a keep-alive can wait a second
    isRunning = m_isRunning;                          // what was said before the end is still taken below
    if (!connection) continue;                        // what waits for the server goes on waiting
    if (KeepAlive && Clock::now() - lastSent > std::chrono::duration<double>(KeepAliveInterval))
      m_pendingMessagesToServer.Put(MakeFrame(m_encryptor, keepAlive));
    const auto frames = m_pendingMessagesToServer.TakeAll();
    for (const auto& frame : frames) connection->SendFrame(frame);
    if (!frames.empty()) {
      lastSent = Clock::now();
      if (!connection->IsConnected()) HandleConnectionError(ETIMEDOUT);
    }
    connection->Update();
    // A player on his way to another star sends nothing that would show it. What the server said last comes first.
    if (!connection->IsConnected() && connection != lost && connection->IncomingMessages.IsEmpty()) {
      lost = connection;
      HandleConnectionError(ETIMEDOUT);
    }
  }
  if (const auto connection = m_establishedConnection.load()) connection->ShutdownWhenSent();
}

/// Until there is something to send or to receive.
void ServerConnectionManager::Wait(const ServerConnection* connection, int milliseconds) {
  const short events = connection && connection->HasUnsent() ? POLLIN | POLLOUT : POLLIN;
  pollfd sockets[] = {{m_wakeUp, POLLIN, 0}, {connection ? connection->GetSocket() : -1, events, 0}};
  m_isWaiting = true;
  poll(sockets, std::size(sockets), milliseconds);
  m_isWaiting = false;
  eventfd_t count;
  eventfd_read(m_wakeUp, &count);
}

bool ServerConnectionManager::IsIdle() {
  const auto connection = m_establishedConnection.load();
  pollfd sockets[] = {{m_wakeUp, POLLIN, 0}, {connection ? connection->GetSocket() : -1, POLLIN, 0}};
  // In this order: the thread has stopped waiting before it takes anything, and waits again when all is done.
  return m_pendingMessagesToServer.IsEmpty() && poll(sockets, std::size(sockets), 0) == 0 && m_isWaiting;
}

void ServerConnectionManager::ConnectToServerIndex(int index) {
  const std::string& hostName = m_settings.Hosts[index];
  WriteLog(Severity::Information, Text("Connecting to ", hostName, " [", DEBUG_GetServerConnectedTo(), "]"));
  m_establishedConnection.store({});
  std::shared_ptr<ServerConnection> connection;
  for (const Attempt attempt : m_attempts)
    if ((connection = Connect(hostName, attempt))) break;
  if (!connection) return HandleConnectionError(ETIMEDOUT);
  m_pendingMessagesToServer.TakeAll();  // meant for an earlier connection
  m_loginCallback(index, *connection);
  m_establishedConnection = connection;
}

std::string_view ServerConnectionManager::DEBUG_GetServerConnectedTo() const {
  static constexpr std::string_view names[] = {"Production", "Stage", "Dev"};
  return names[m_serverIndex];
}

/// Connects on a thread of its own, for a server that does not answer may hold it for minutes. Whoever comes too late
/// is closed with that thread, the last to hold it.
std::shared_ptr<ServerConnection> ServerConnectionManager::Connect(const std::string& hostName, Attempt attempt) {
  auto connection = std::make_shared<ServerConnection>(*this, m_encryptor);
  std::packaged_task<bool()> connect([connection, hostName, port = m_settings.Ports[attempt.Port]] {
    return connection->TryConnectToPort(hostName, port);
  });
  std::future<bool> connected = connect.get_future();
  std::thread(std::move(connect)).detach();
  const auto end = std::chrono::steady_clock::now() + attempt.Timeout * 1ms;
  while (connected.wait_for(10ms) != std::future_status::ready)
    if (!m_isRunning || (attempt.Timeout > 0 && std::chrono::steady_clock::now() > end)) return nullptr;
  return connected.get() ? connection : nullptr;
}
