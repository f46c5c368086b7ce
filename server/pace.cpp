#include "server/pace.h"

#include <algorithm>
#include <vector>

#include "net/messages/messages.h"
#include "server/steadytime.h"

namespace {

struct Limit {
  int AtOnce, MillisecondsEach;
};

struct Row {
  Limit Most;
  std::vector<int> Types;
};

}  // namespace

/// What others hear of, what the disk keeps, and what takes the server long.
static const Row c_limits[] = {
    {{500, 500}, {LogicMessageAddCommand::Type}},
    {{50, 500}, {LogicMessageAddFutureCommand::Type, LogicMessageRemoveFutureCommand::Type}},
    {{20, 500},
     {LogicMessageGlobalChat::Type, LogicMessageSendSolarSystemChatLine::Type, LogicMessageSendAllianceChatLine::Type,
      LogicMessageSendPing::Type, LogicMessageShareStarSystemView::Type, LogicMessageShareReplay::Type,
      LogicMessageVisitSolarSystem::Type, LogicMessageReturnHome::Type}},
    {{20, 1000},
     {LogicMessagePromoteOrDemoteAllianceMember::Type, LogicMessageKickAllianceMember::Type,
      LogicMessageRespondToAllianceJoinRequest::Type, LogicMessageSendAllianceInvite::Type,
      LogicMessageRequestDiplomacyContact::Type, LogicMessageRespondToDiplomacyRequest::Type,
      LogicMessageRemoveDiplomacyContact::Type, LogicReportPlayerMessage::Type}},
    {{10, 2000},
     {LogicMessageCreateAlliance::Type, LogicMessageEditAlliance::Type, LogicMessageJoinAlliance::Type,
      LogicMessageAcceptAllianceInvite::Type, LogicMessageLeaveAlliance::Type,
      LogicMessageSendAllianceInboxMessage::Type, LogicMessageSearchForRedStar::Type, LogicMessageAbandonStar::Type,
      LogicMessageSearchForBlueStar::Type, LogicMessageSearchForWhiteStar::Type,
      LogicMessageCancelWhiteStarSearch::Type, LogicMessageAskForReplayData::Type, LogicMessageRequestLogin::Type,
      LogicMessageRequestNewLinkCode::Type, LogicMessageLinkToDeviceWithCode::Type}},
    {{50, 10000}, {LogicMessageRequestNewAccount::Type}},  // of all lines together
    {{600, 100}, {LogicMessageValidateClientTurn::Type}},  // a client that was behind has many to tell
};

static constexpr Limit c_otherwise{50, 100};

static Limit GetLimit(int messageType) {
  for (const auto& [most, types] : c_limits)
    if (std::ranges::count(types, messageType)) return most;
  return c_otherwise;
}

bool Pace::Allows(int messageType) {
  const auto [atOnce, millisecondsEach] = GetLimit(messageType);
  const int64_t now = GetSteadyTime();
  int64_t& usedUntil = m_usedUntil[messageType];
  const int64_t next = std::max(usedUntil, now) + millisecondsEach;
  if (next > now + int64_t(atOnce) * millisecondsEach) return false;
  usedUntil = next;
  return true;
}
