#include "net/messages/requests/social.h"

#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"

bool LogicMessageGlobalChat::ValidateParameters(const LogicHumanPlayer&) {
  return GetUtf16Length(m_chatLine) < Globals().MaxChatLineLength;
}

bool LogicMessageSendSolarSystemChatLine::ValidateParameters(const LogicHumanPlayer&) {
  return GetUtf16Length(m_chatLine) < Globals().MaxChatLineLength;
}

/// Here a line may be as long as the limit.
bool LogicMessageSendAllianceChatLine::ValidateParameters(const LogicHumanPlayer& player) {
  return GetUtf16Length(m_chatLine) <= Globals().MaxChatLineLength && player.AllianceId != 0;
}

bool LogicMessageRespondToDiplomacyRequest::ValidateParameters(const LogicHumanPlayer& player) {
  return requestingPlayerId != 0 && requestingPlayerId != player.Id;
}

bool LogicMessageRequestDiplomacyContact::ValidateParameters(const LogicHumanPlayer& player) {
  return targetPlayerId >= 0 && targetPlayerId != player.Id;
}

bool LogicMessageRemoveDiplomacyContact::ValidateParameters(const LogicHumanPlayer& player) {
  return targetPlayerId >= 0 && targetPlayerId != player.Id;
}

bool LogicMessageAskForRecommendedDiplomacyPlayers::ValidateParameters(const LogicHumanPlayer& player) {
  return player.DiplomacyManager.HasFreeDiplomacySlots();
}
