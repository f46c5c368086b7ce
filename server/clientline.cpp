#include "server/clientline.h"

#include <iostream>
#include <utility>

#include "base/log.h"
#include "net/messages/answers/session.h"
#include "server/steadytime.h"

ClientLine::ClientLine(const LogicEncryption& encryptor, int acceptedSocket)
    : TcpConnection(encryptor, acceptedSocket), LastHeardAt(GetSteadyTime()) {}

void ClientLine::Log(const ClientLine& line, std::string_view direction, const LogicMessage& message) {
  if (!IsLogging) return;
  const std::string_view name = typeid(message).name();  // its length goes first
  std::cout << line.PlayerId << ' ' << direction << ' ' << name.substr(name.find_first_not_of("0123456789")) << '\n';
}

void ClientLine::Say(LogicMessage& message) {
  Log(*this, "hears", message);
  SendMessage(message);
}

void ClientLine::Disconnect(int reason) {
  LogicMessageDisconnectForReason message;
  message.reason = reason;
  closeConnectionAfterSendQueueEmpty = true;
  Waiting.clear();
  Say(message);
}

void ClientLine::Complain(const std::string& what) {
  if (closeConnectionAfterSendQueueEmpty) return;
  if (++m_complaints <= MaxLoggedComplaints) Warn(PlayerId ? Text("player ", PlayerId) : "a stranger", ": ", what);
  if (PlayerId != 0 && m_complaints < MaxComplaints) return;
  closeConnectionAfterSendQueueEmpty = true;
  Waiting.clear();
}

void ClientLine::OnMessageReceived(std::unique_ptr<LogicMessage> message) {
  LastHeardAt = GetSteadyTime();
  if (const auto fault = std::exchange(m_fault, {}))
    return Complain(Text("message ", message->MessageType(), ": ", *fault));
  Log(*this, "says", *message);
  if (Waiting.size() < MaxWaitingMessages) Waiting.push_back(std::move(message));
  else Disconnect(LogicMessageDisconnectForReason::HeavyLoad);
}
