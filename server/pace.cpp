#include "server/pace.h"

#include <algorithm>
#include <vector>

#include "net/messages/messages.h"
#include "server/steadytime.h"

namespace {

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
      LogicMessageRemoveDiplomacyContact::Type, LogicMessageSetOptInToWhiteStar::Type, LogicReportPlayerMessage::Type}},
    {{10, 2000},
     {LogicMessageCreateAlliance::Type, LogicMessageEditAlliance::Type, LogicMessageJoinAlliance::Type,
      LogicMessageAcceptAllianceInvite::Type, LogicMessageLeaveAlliance::Type,
      LogicMessageSendAllianceInboxMessage::Type, LogicMessageSearchForRedStar::Type, LogicMessageAbandonStar::Type,
      LogicMessageSearchForBlueStar::Type, LogicMessageSearchForWhiteStar::Type,
      LogicMessageCancelWhiteStarSearch::Type, LogicMessageAskForReplayData::Type, LogicMessageRequestLogin::Type,
      LogicMessageRequestNewAccount::Type, LogicMessageRequestNewLinkCode::Type,
      LogicMessageLinkToDeviceWithCode::Type}},
    {{600, 100}, {LogicMessageValidateClientTurn::Type}},  // a client that was behind has many to tell
};

static constexpr Limit c_otherwise{50, 100};

static Limit GetLimit(int messageType) {
  for (const auto& [most, types] : c_limits)
    if (std::ranges::count(types, messageType)) return most;
  return c_otherwise;
}

int64_t Usage::GetWait() const {
  const int64_t now = GetSteadyTime(), free = now + int64_t(m_limit.AtOnce - 1) * m_limit.MillisecondsEach;
  return std::max<int64_t>(m_until - free, 0);
}

void Usage::Count() { m_until = std::max(m_until, GetSteadyTime()) + m_limit.MillisecondsEach; }

bool Usage::IsOver() const { return m_until <= GetSteadyTime(); }

bool Pace::Allows(int messageType) {
  Usage& usage = m_usages.try_emplace(messageType, GetLimit(messageType)).first->second;
  if (usage.GetWait() > 0) return false;
  usage.Count();
  return true;
}
