#pragma once

#include <sys/socket.h>
#include <unistd.h>

#include "logic/players/humanplayer.h"
#include "net/messages/messages.h"
#include "net/wire/connection.h"

/// One end of a line whose other end the test writes to.
class TestLine final : public TcpConnection {
 public:
  TestLine() : TestLine(MakeSockets()) {}
  explicit TestLine(int socket) : TestLine(std::pair(socket, -1)) {}
  ~TestLine() { close(OtherEnd); }

  int OtherEnd;
  std::vector<std::unique_ptr<LogicMessage>> Received;
  std::vector<int> Errors;

  static const LogicEncryption& GetEncryptor() {
    static const LogicEncryption encryptor("0123456789abcdef", "fedcba9876543210");
    return encryptor;
  }
  void Receive(std::span<const uint8_t> bytes) {
    if (write(OtherEnd, bytes.data(), bytes.size()) == ssize_t(bytes.size())) Update();
  }

 private:
  explicit TestLine(std::pair<int, int> sockets)
      : TcpConnection(GetEncryptor(), sockets.first), OtherEnd(sockets.second) {}
  static std::pair<int, int> MakeSockets() {
    int sockets[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, sockets) != 0) throw std::runtime_error("no sockets");
    return {sockets[0], sockets[1]};
  }
  void OnMessageReceived(std::unique_ptr<LogicMessage> message) override { Received.push_back(std::move(message)); }
  void HandleConnectionError(int errorCode) override { Errors.push_back(errorCode); }
};

inline void ReadFrames(std::span<const uint8_t> bytes) {
  TestLine line;
  line.Receive(bytes.first(std::min<size_t>(bytes.size(), 65536)));
}

/// Which message, and its fields, as far as a server looks into them for any player.
inline void ReadMessage(std::span<const uint8_t> bytes) {
  static const std::vector<int> s_types = [] {
    std::vector<int> types;
    LogicMessages::ForEach([&](const auto& message) { types.push_back(message.MessageType()); });
    return types;
  }();
  static const LogicHumanPlayer s_player;
  Reader reader(bytes);
  uint8_t which = 0;
  reader(which);
  const auto message = LogicMessageGenerator::createMessageFromType(s_types[which % s_types.size()]);
  reader(*message);
  if (auto* request = dynamic_cast<ClientToServerMessage*>(message.get())) request->ValidateParameters(s_player);
}
