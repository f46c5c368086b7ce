#include "server/inbox.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "server/player.h"

void Inbox::Send(Player& player, LogicInboxMessage letter) {
  auto& letters = player.Data.InboxManager.m_messagesList;
  letter.Timestamp = LogicTime::GetCurrentTimestamp();
  if (!letters.empty()) letter.Timestamp = std::max(letter.Timestamp, letters.back().Timestamp + 1);
  letter.Unread = true;
  letters.push_back(std::move(letter));
  if (std::ssize(letters) > Globals().MaxRecentPlayerNotifications) letters.erase(letters.begin());
  player.Push();
}

void Inbox::MarkAsRead(Player& player) {
  for (LogicInboxMessage& letter : player.Data.InboxManager.m_messagesList) letter.Unread = false;
  player.Push();
}

void Inbox::Delete(Player& player, int type, int objectId, int timestamp) {
  std::erase_if(player.Data.InboxManager.m_messagesList, [&](const LogicInboxMessage& letter) {
    return int(letter.MessageType) == type && letter.ObjectId == objectId && letter.Timestamp == timestamp;
  });
  player.Push();
}
