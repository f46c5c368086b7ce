#pragma once

#include <string>

#include "net/messages/message.h"
#include "net/wire/cipher.h"

/// A message as it travels: the length of the cipher text in two bytes, then the cipher text; within are the message's
/// type in two bytes and its fields. Throws when it is too long.
std::vector<uint8_t> MakeFrame(const LogicEncryption& encryptor, LogicMessage& message);

/// Carries whole messages both ways over one socket. All bytes move in Update, which never waits: its owner calls it
/// every few milliseconds, on the thread that does everything else with the connection.
class TcpConnection {
 public:
  explicit TcpConnection(const LogicEncryption& encryptor, int acceptedSocket = -1);
  TcpConnection(const TcpConnection&) = delete;
  virtual ~TcpConnection() { Shutdown(); }

  /// Waits for the name server and the host, which may take minutes.
  bool TryConnectToPort(const std::string& hostName, int port);
  bool IsConnected() const { return m_socket >= 0; }
  int GetSocket() const { return m_socket; }
  bool HasUnsent() const { return !m_outgoing.empty(); }
  std::string GetRemoteAddress() const;

  void SendMessage(LogicMessage& message);
  void SendFrame(std::span<const uint8_t> frame);
  /// Who does not listen leaves what the other end says on its way.
  void Update(bool isListening = true);
  void Shutdown();
  /// The same for who goes, but what he said last still gets there: for five seconds the rest is sent, while nobody
  /// waits for it.
  void ShutdownWhenSent();

  /// Set behind a last message: the socket closes as soon as it has left.
  bool closeConnectionAfterSendQueueEmpty = false;

 protected:
  /// A message whose fields could not all be read comes too, with those that could.
  virtual void OnMessageReceived(std::unique_ptr<LogicMessage> message) = 0;
  virtual void OnMessageUnpackageFailed(const std::exception& error);
  virtual void OnMessageDecodeFailed() {}
  /// What the other end has sent is no message.
  virtual void OnFault(const std::string& what);
  /// Every failure of the socket, as the system numbers them, and -1 for all others.
  virtual void HandleConnectionError(int errorCode) = 0;

 private:
  static constexpr size_t MaxUnsentSize = 2 << 20;  // of a peer that no longer reads

  void AdoptSocket(int socket);
  void Send();
  void Receive();
  void CheckForCompleteMessage();
  void ProcessFrame(std::span<const uint8_t> body);
  void Fail(int errorCode);

  const LogicEncryption m_encryptor;
  int m_socket = -1;
  std::vector<uint8_t> m_outgoing;  // frames the socket has not taken yet
  std::vector<uint8_t> m_incoming;  // the start of a frame whose end has not come yet
};
