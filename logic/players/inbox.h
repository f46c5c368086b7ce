#pragma once

#include "logic/players/goals/goals.h"
#include "logic/players/records.h"

/// A message to a player. What its parameters mean depends on its type.
struct LogicInboxMessage {
  enum class InboxMessageType {
    INCOMING_DIPLOMACY_REQUEST,
    DIPLOMACY_REQUEST_ACCEPTED,
    DIPLOMACY_REQUEST_DENIED,
    DIPLOMACY_RELATIONS_ENDED,
    INBOXMESSAGE_CUSTOMTID,  // StringParam is the text's id, TIDParam its "{0}": as it is when IntParam is 1, else an
                             // id
    INBOXMESSAGE_CUSTOMTEXT,
    INBOXMESSAGE_ALLIANCEMESSAGE,
    KICKED_FROM_ALLIANCE,             // StringParam is "who@whom"
    ALLIANCE_INVITE,                  // StringParam is "who|&|where"
    INBOXMESSAGE_CUSTOMTID_RESOURCES  // TIDParam holds the numbers of the text, parted by '!'
  };

  InboxMessageType MessageType = InboxMessageType::INCOMING_DIPLOMACY_REQUEST;
  int Timestamp = 0;
  bool Unread = false;
  int ObjectId = -1, IntParam = -1;
  int64_t LongParam = -1;
  std::string StringParam, TIDParam;
  std::optional<LogicPlayerInfo> CustomPlayerInfo;

  void Fields(SaveFields& f, struct LogicGameEventSaveDataT& data);
};

/// The messages that a player has received.
class LogicInboxMessageManager {
 public:
  std::vector<LogicInboxMessage> m_messagesList;

  int GetNumUnread() const;
  void Fields(SaveFields& f, struct LogicGameEventManagerSaveDataT& data);
};

/// What only the server knows of a player.
struct LogicHumanPlayerServerFields {
  GoalSequenceList GoalSequence;
  std::set<int> OneTimeGoalsAlreadyOffered;
  std::vector<int64_t> LastPlayersMatchedInBS;
  std::set<int64_t> KnownAlts;  // other accounts of the same person

  void Fields(SaveFields& f, struct LogicHumanPlayerServerFieldsSaveDataT& data);
};
