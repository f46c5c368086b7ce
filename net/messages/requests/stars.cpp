#include "net/messages/requests/stars.h"

#include "logic/core/datatables.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"

static bool CanStartWhiteStarSearch(const LogicHumanPlayer& player) {
  return player.AllianceId != 0 && LogicAllianceMember::CanStartWhiteStarSearch(player.AllianceRole);
}

bool LogicMessageSearchForRedStar::ValidateParameters(const LogicHumanPlayer& player) {
  if (RedStarLevel == 0) return !player.HasCompletedRSTutorial;
  if (RedStarLevel > player.RedStarManager.GetMaxRedStarMissionLevel()) return false;
  if (IsPrivateAllianceSearch && player.AllianceId == 0) return false;
  if (ExistingMatchToJoin != 0 && !IsPrivateAllianceSearch) return false;
  return player.RedStarManager.CurrentStarId == 0;
}

bool LogicMessageAbandonStar::ValidateParameters(const LogicHumanPlayer& player) {
  return StarType == 0 && player.RedStarManager.CurrentStarId != 0;
}

bool LogicMessageSearchForWhiteStar::ValidateParameters(const LogicHumanPlayer& player) {
  return CanStartWhiteStarSearch(player) && std::ssize(ExclusionList) <= LogicDataTables::Instance->MaxCorpMembers;
}

bool LogicMessageAskForWhiteStarStatus::ValidateParameters(const LogicHumanPlayer& player) {
  return player.AllianceId != 0;
}

bool LogicMessageCancelWhiteStarSearch::ValidateParameters(const LogicHumanPlayer& player) {
  return CanStartWhiteStarSearch(player);
}

bool LogicMessageSetOptInToWhiteStar::ValidateParameters(const LogicHumanPlayer& player) {
  return OptIn != player.OptInToWhiteStars;
}

bool LogicMessageSearchForBlueStar::ValidateParameters(const LogicHumanPlayer& player) {
  return CommittedShipId != 0 && player.BlueStarManager.CurrentStarId == 0;
}
