#pragma once

#include <utility>

#include "net/messages/messages.h"

class ClientLine;
class GameServer;
class Player;

/// Does what a client asks. Before he has logged in that is little, and nobody gets what he may not ask.
void HandleClientMessage(GameServer& server, ClientLine& line, LogicMessage& message);

/// Does what a player asks, when he may.
void HandleRequest(Player& player, ClientToServerMessage& request);

/// What players ask for. Each topic is a file in handlers/ with a function Handle(Player&, Message&) for each kind of
/// message. It makes itself known by its last line:
///     static const Topic s_topic(HandleMessage<Player>);
class Topic {
 public:
  using Handler = bool(Player& player, LogicMessage& message);
  explicit Topic(Handler* handler) : m_handler(handler), m_next(std::exchange(s_first, this)) {}

  /// False when no topic has a function for the message.
  static bool Handle(Player& player, LogicMessage& message) {
    const Topic* topic = s_first;
    while (topic && !topic->m_handler(player, message)) topic = topic->m_next;
    return topic;
  }

 private:
  Handler* const m_handler;
  const Topic* const m_next;
  static inline const Topic* s_first = nullptr;
};
