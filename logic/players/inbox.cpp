/*
 * Moves a player's messages, and the fields that only the server knows, between memory and save
 * tables. The message manager hands its list to SaveFields, and counting the unread ones goes
 * through that list anew on each call, so no separate counter has to be kept in step.
 */
#include "logic/players/inbox.h"

#include "logic/savedata/savefields.h"

/// Until then, members who were thrown out heard of it as of any other news of the alliance.
static constexpr int KickedHasItsOwnType = 546365400;

void LogicInboxMessage::Fields(SaveFields& f, LogicGameEventSaveDataT& data) {
  f(StringParam, data.StringParam);
  f(LongParam, data.LongParam);
  f(MessageType, data.EventType);
  f(ObjectId, data.ObjectId);
  f(Timestamp, data.Timestamp);
  f(IntParam, data.IntParam);
  f(Unread, data.Unread);
  f(TIDParam, data.TidParam);
  f.Table(CustomPlayerInfo, data.CustomPlayerInfo);
  // Needs MessageType and Timestamp, so it comes after both. A message stamped 546365399 is
  // converted, one stamped 546365400 is not.
  if (f.IsLoading() && MessageType == InboxMessageType::INBOXMESSAGE_ALLIANCEMESSAGE && Timestamp < KickedHasItsOwnType)
    MessageType = InboxMessageType::KICKED_FROM_ALLIANCE;
}

int LogicInboxMessageManager::GetNumUnread() const {
  return int(std::ranges::count(m_messagesList, true, &LogicInboxMessage::Unread));
}

void LogicInboxMessageManager::Fields(SaveFields& f, LogicGameEventManagerSaveDataT& data) {
  f.List(m_messagesList, data.Events);
}

void LogicHumanPlayerServerFields::Fields(SaveFields& f, LogicHumanPlayerServerFieldsSaveDataT& data) {
  f.Table(GoalSequence, data.GoalSequence);
  f(OneTimeGoalsAlreadyOffered, data.OneTimeGoalsAlreadyOffered);
  f(LastPlayersMatchedInBS, data.BsLastMatchedPlayers);
  f(KnownAlts, data.BsKnownAlts);
}
