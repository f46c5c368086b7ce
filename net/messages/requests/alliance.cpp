/*
 * Decides whether an alliance request may go ahead, from its fields, the configured limits and the
 * state of the player who sends it. Small predicates hold the limits that several requests share,
 * and the ValidateParameters methods combine them with their own conditions on membership and
 * role. One failed condition refuses the whole request. The data tables must be loaded before a
 * region is checked.
 */
#include "net/messages/requests/alliance.h"

#include "logic/core/datatables.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/alliancedata.h"
#include "logic/players/humanplayer.h"

static bool IsRegion(int index) { return index >= 0 && index < int(LogicDataTables::Instance->m_lstRegions.size()); }

static bool IsAllowedMinInfluence(int influence) {
  return influence >= 0 && influence <= Globals().CorpMaxMinInfluence;
}

static bool IsAllianceName(const std::string& name) {
  const int length = GetUtf16Length(name);
  // Lengths are in UTF-16 units, so a character outside the basic plane counts as two. The first
  // test refuses an empty name even if the configured minimum is 0.
  return length > 0 && length >= Globals().MinAllianceNameLength && length <= Globals().MaxAllianceNameLength;
}

static bool IsDescription(const std::string& text) {
  return GetUtf16Length(text) <= Globals().MaxAllianceDescriptionLength;
}

static bool CanBeInAlliance(const LogicHumanPlayer& player) {
  // The setting is one above the lowest GetLevel() that passes: with AlliancesUnlockLevel 5, a
  // GetLevel() of 4 is enough.
  return player.XPManager.GetLevel() >= Globals().AlliancesUnlockLevel - 1;
}

static bool IsOtherMember(const LogicHumanPlayer& player, int64_t targetPlayerId) {
  // Keeps players from promoting, demoting or kicking themselves; an id of 0, the default of these
  // requests, is refused as well.
  return targetPlayerId != 0 && targetPlayerId != player.Id && player.AllianceId != 0;
}

bool LogicMessageCreateAlliance::ValidateParameters(const LogicHumanPlayer& player) {
  // Region must be a real row here: the -1 for any region, which the request for recommendations
  // accepts, fails.
  return IsRegion(Region) && player.AllianceId == 0 && CanBeInAlliance(player) && IsAllowedMinInfluence(MinInfluence) &&
         IsAllianceName(AllianceToCreate.m_allianceName) && AllianceToCreate.m_badge.Validate() &&
         IsDescription(Description);
}

bool LogicMessageEditAlliance::ValidateParameters(const LogicHumanPlayer& player) {
  // The header carries an alliance id of its own, which must be the player's, so that an editor
  // cannot name another alliance. An absent description is tested as an empty text.
  return IsRegion(Region) && player.AllianceId != 0 && AllianceEditInfo.m_allianceId == player.AllianceId &&
         LogicAllianceMember::CanEditAllianceSettings(player.AllianceRole) &&
         IsAllianceName(AllianceEditInfo.m_allianceName) && IsAllowedMinInfluence(MinInfluence) &&
         IsDescription(NewDescription.value_or("")) && AllianceEditInfo.m_badge.Validate();
}

bool LogicMessageJoinAlliance::ValidateParameters(const LogicHumanPlayer& player) {
  return CanBeInAlliance(player) && player.AllianceId == 0;
}

bool LogicMessageLeaveAlliance::ValidateParameters(const LogicHumanPlayer& player) { return player.AllianceId != 0; }

bool LogicMessageAskForRecommendedAlliances::ValidateParameters(const LogicHumanPlayer&) {
  return Region == -1 || IsRegion(Region);
}

/// The ranks are the server's to compare.
bool LogicMessagePromoteOrDemoteAllianceMember::ValidateParameters(const LogicHumanPlayer& player) {
  return IsOtherMember(player, TargetPlayerId);
}

bool LogicMessageKickAllianceMember::ValidateParameters(const LogicHumanPlayer& player) {
  return IsOtherMember(player, TargetPlayerId);
}

bool LogicMessageRespondToAllianceJoinRequest::ValidateParameters(const LogicHumanPlayer& player) {
  return player.AllianceId != 0 && LogicAllianceMember::CanRespondToJoinRequests(player.AllianceRole);
}

bool LogicMessageSendAllianceInboxMessage::ValidateParameters(const LogicHumanPlayer& player) {
  return player.AllianceId != 0 && LogicAllianceMember::CanSendAllianceMessages(player.AllianceRole) &&
         !Message.empty() && GetUtf16Length(Message) <= Globals().MaxAllianceMessageLength;
}

bool LogicMessageSendAllianceInvite::ValidateParameters(const LogicHumanPlayer& player) {
  return player.AllianceId != 0 && InvitedPlayerId != 0 && LogicAllianceMember::CanInvite(player.AllianceRole);
}

bool LogicMessageAcceptAllianceInvite::ValidateParameters(const LogicHumanPlayer& player) {
  // A player who is still in an alliance has to leave it before an invitation can be accepted.
  return AllianceID != 0 && player.AllianceId == 0;
}

bool LogicMessageSearchForAlliance::IsValid() const {
  // A search with its default values fails, since MinMembers starts at 0 and must be at least 1.
  // An empty SearchTerm passes the length test.
  return MinMembers > 0 && MaxMembers <= LogicDataTables::Instance->MaxCorpMembers && MinInfluence >= 0 &&
         MaxInfluence <= Globals().CorpSearchInfluenceMax &&
         GetUtf16Length(SearchTerm) <= Globals().MaxAllianceNameLength;
}
