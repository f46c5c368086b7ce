#include "net/wire/connection.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <thread>
#include <utility>

#include "logic/core/callbacks.h"

static constexpr size_t MaxFrameSize = 65534;

std::vector<uint8_t> MakeFrame(const LogicEncryption& encryptor, LogicMessage& message) {
  Writer payload;
  uint16_t type = uint16_t(message.MessageType());
  payload(type, message);
  if (payload.m_bytes.size() >= MaxFrameSize) throw DataError("Serialized message too long");
  std::vector<uint8_t> frame = encryptor.Encrypt(payload.m_bytes);
  const size_t length = frame.size();
  if (length >= MaxFrameSize) throw DataError("Serialized encrypted message too long");
  frame.insert(frame.begin(), {uint8_t(length), uint8_t(length >> 8)});
  return frame;
}

TcpConnection::TcpConnection(const LogicEncryption& encryptor, int acceptedSocket) : m_encryptor(encryptor) {
  if (acceptedSocket >= 0) AdoptSocket(acceptedSocket);
}

void TcpConnection::AdoptSocket(int socket) {
  m_socket = socket;
  const int yes = 1;
  setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
  fcntl(socket, F_SETFL, O_NONBLOCK);
}

bool TcpConnection::TryConnectToPort(const std::string& hostName, int port) {
  Shutdown();
  addrinfo wanted{}, *found = nullptr;
  wanted.ai_socktype = SOCK_STREAM;
  if (getaddrinfo(hostName.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) return false;
  for (const addrinfo* address = found; address && !IsConnected(); address = address->ai_next) {
    const int socket = ::socket(address->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (socket < 0) continue;
    if (connect(socket, address->ai_addr, address->ai_addrlen) == 0) AdoptSocket(socket);
    else close(socket);
  }
  freeaddrinfo(found);
  return IsConnected();
}

std::string TcpConnection::GetRemoteAddress() const {
  sockaddr_storage address{};
  socklen_t size = sizeof address;
  getpeername(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
  const bool isIp = address.ss_family == AF_INET || address.ss_family == AF_INET6;
  char text[INET6_ADDRSTRLEN];
  if (!isIp || getnameinfo(reinterpret_cast<sockaddr*>(&address), size, text, sizeof text, nullptr, 0, NI_NUMERICHOST))
    return "unknown";
  return text;
}

void TcpConnection::Shutdown() {
  if (IsConnected()) close(std::exchange(m_socket, -1));
  m_outgoing.clear();
  m_incoming.clear();
}

/// The other end is heard until it hangs up: when it speaks to a closed socket, the system drops what it has not sent.
static void SendAndClose(int socket, std::span<const uint8_t> rest) {
  using namespace std::chrono;
  const auto end = steady_clock::now() + 5s;
  uint8_t heard[4096];
  pollfd line{socket, POLLIN | POLLOUT, 0};
  for (auto left = 5000ms; left > 0ms && poll(&line, 1, int(left.count())) > 0;
       left = duration_cast<milliseconds>(end - steady_clock::now())) {
    if (line.revents & POLLOUT) {
      const ssize_t count = send(socket, rest.data(), rest.size(), MSG_NOSIGNAL);
      rest = rest.subspan(size_t(std::max<ssize_t>(count, 0)));
      if (rest.empty()) shutdown(socket, SHUT_WR), line.events = POLLIN;
    }
    if (line.revents & ~POLLOUT && recv(socket, heard, sizeof heard, 0) <= 0) break;
  }
  close(socket);
}

void TcpConnection::ShutdownWhenSent() {
  if (!IsConnected()) return;
  if (m_outgoing.empty()) shutdown(m_socket, SHUT_WR);  // mostly all is said, and then he has gone at once
  std::thread([socket = std::exchange(m_socket, -1), rest = std::exchange(m_outgoing, {})] {
    SendAndClose(socket, rest);
  }).detach();
}

void TcpConnection::SendMessage(LogicMessage& message) {
  try {
    SendFrame(MakeFrame(m_encryptor, message));
  } catch (const std::exception& error) {
    LogicCallbacks::Instance->debug_logMessage(error.what());
    HandleConnectionError(-1);
  }
}

void TcpConnection::SendFrame(std::span<const uint8_t> frame) {
  if (!IsConnected()) return;
  m_outgoing.insert(m_outgoing.end(), frame.begin(), frame.end());
  Send();
}

void TcpConnection::Update(bool isListening) {
  if (IsConnected()) Send();
  if (IsConnected() && isListening) Receive();
}

void TcpConnection::Send() {
  if (!m_outgoing.empty()) {
    const ssize_t count = send(m_socket, m_outgoing.data(), m_outgoing.size(), MSG_NOSIGNAL);
    // The other end has gone. What it said last can still be read.
    if (count < 0 && (errno == EPIPE || errno == ECONNRESET)) return m_outgoing.clear();
    if (count < 0 && errno != EAGAIN && errno != EINTR) return Fail(errno);
    m_outgoing.erase(m_outgoing.begin(), m_outgoing.begin() + std::max<ssize_t>(count, 0));
    if (m_outgoing.size() > MaxUnsentSize) return Fail(ETIMEDOUT);
  }
  if (m_outgoing.empty() && closeConnectionAfterSendQueueEmpty) Shutdown();
}

void TcpConnection::Receive() {
  uint8_t bytes[65536];
  const ssize_t count = recv(m_socket, bytes, sizeof bytes, 0);
  if (count == 0) return Shutdown();
  if (count < 0) return errno == EAGAIN || errno == EINTR ? void() : Fail(errno);
  if (closeConnectionAfterSendQueueEmpty) return;  // all is said
  m_incoming.insert(m_incoming.end(), bytes, bytes + count);
  CheckForCompleteMessage();
}

void TcpConnection::CheckForCompleteMessage() {
  const std::vector<uint8_t> received = std::exchange(m_incoming, {});
  std::span<const uint8_t> rest(received);
  while (IsConnected() && !closeConnectionAfterSendQueueEmpty && rest.size() >= 2) {
    const size_t length = rest[0] | rest[1] << 8;
    if (length + 2 > MaxFrameSize) {
      OnFault(Text("Incoming message too long (", length, " bytes)."));
      return Fail(-1);
    }
    if (rest.size() < length + 2) break;
    ProcessFrame(rest.subspan(2, length));
    rest = rest.subspan(length + 2);
  }
  if (IsConnected()) m_incoming.assign(rest.begin(), rest.end());
}

void TcpConnection::ProcessFrame(std::span<const uint8_t> body) {
  std::vector<uint8_t> payload;
  uint16_t type = 0;
  try {
    payload = m_encryptor.Decrypt(body);
    Reader header(payload);
    header(type);
  } catch (const DataError&) {
    OnFault("Decrypt error");
  }
  auto message = LogicMessageGenerator::createMessageFromType(type);
  if (!message) {
    OnFault(Text("Invalid message type [", type, "] from connection [", GetRemoteAddress(), "]"));
    return OnMessageDecodeFailed();
  }
  try {
    Reader fields{std::span(payload).subspan(2)};
    fields(*message);
  } catch (const std::exception& error) {
    OnMessageUnpackageFailed(error);
  }
  OnMessageReceived(std::move(message));
}

void TcpConnection::OnFault(const std::string& what) { LogicCallbacks::Instance->debug_error(what); }

void TcpConnection::OnMessageUnpackageFailed(const std::exception& error) { OnFault(error.what()); }

void TcpConnection::Fail(int errorCode) {
  Shutdown();
  HandleConnectionError(errorCode);
}
