#include "server/inbox.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "server/player.h"

using Letters = std::vector<LogicInboxMessage>;

/// The player or the alliance that it comes from; -1 for the server itself.
static int64_t GetSender(const LogicInboxMessage& letter) {
  return letter.CustomPlayerInfo ? letter.CustomPlayerInfo->PlayerID : letter.LongParam;
}

static size_t GetTextSize(const Letters& letters) {
  size_t size = 0;
  for (const LogicInboxMessage& letter : letters) size += letter.StringParam.size() + letter.TIDParam.size();
  return size;
}

/// All of them travel with each update of the player.
static bool IsTooFull(const Letters& letters) {
  constexpr size_t maxTextSize = 20000;
  return std::ssize(letters) > Globals().MaxRecentPlayerNotifications || GetTextSize(letters) > maxTextSize;
}

/// Makes room for the newest letter: the oldest of a sender who has many goes first.
static void MakeRoom(Letters& letters) {
  constexpr ptrdiff_t mostOfOneSender = 5;
  const int64_t sender = GetSender(letters.back());
  if (sender != -1 && std::ranges::count(letters, sender, GetSender) > mostOfOneSender)
    letters.erase(std::ranges::find(letters, sender, GetSender));
  while (IsTooFull(letters)) letters.erase(letters.begin());
}

void Inbox::Send(Player& player, LogicInboxMessage letter) {
  Letters& letters = player.Data.InboxManager.m_messagesList;
  letter.Timestamp = LogicTime::GetCurrentTimestamp();
  if (!letters.empty()) letter.Timestamp = std::max(letter.Timestamp, letters.back().Timestamp + 1);
  letter.Unread = true;
  letters.push_back(std::move(letter));
  MakeRoom(letters);
  player.Push();
}

void Inbox::SendNumbers(Player& player, std::string textId, std::string numbers) {
  LogicInboxMessage letter;
  letter.MessageType = LogicInboxMessage::InboxMessageType::INBOXMESSAGE_CUSTOMTID_RESOURCES;
  letter.StringParam = std::move(textId);
  letter.TIDParam = std::move(numbers);
  Send(player, std::move(letter));
}

bool Inbox::IsInvitation(const LogicInboxMessage& letter, int64_t allianceId) {
  return letter.MessageType == LogicInboxMessage::InboxMessageType::ALLIANCE_INVITE && letter.LongParam == allianceId;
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
