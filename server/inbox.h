#pragma once

#include "logic/players/inbox.h"

class Player;

/// The letters that the server writes to a player, whether he is there or not. He deletes one by its type, object and
/// time, so no two have the same time.
struct Inbox {
  static void Send(Player& player, LogicInboxMessage letter);
  /// A text with numbers, which '!' parts.
  static void SendNumbers(Player& player, std::string textId, std::string numbers);
  static bool IsInvitation(const LogicInboxMessage& letter, int64_t allianceId);
  static void MarkAsRead(Player& player);
  static void Delete(Player& player, int type, int objectId, int timestamp);
};
