#include "client/player/otherplayers.h"

#include <map>

#include "client/player/queries.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/answers/social.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/social.h"

static std::map<int64_t, std::function<void(const LogicMessagePlayerInfoResponse&)>> s_waiting;

void AskServerForPlayerInfo(int64_t playerId, std::function<void(const LogicMessagePlayerInfoResponse&)> cb) {
  LogicMessageAskForPlayerInfo request;
  request.PlayerId = playerId;
  ClientApplication::Instance->SendMessageToServer(request);
  s_waiting[playerId] = std::move(cb);
}

void OnPlayerInfoRetrieved(const LogicMessagePlayerInfoResponse& msg) {
  if (const auto waiting = s_waiting.extract(msg.PlayerInfoResponse.PlayerID)) waiting.mapped()(msg);
}

bool CanInviteToAlliance(const LogicPlayerInfo& other) {
  const LogicHumanPlayer& player = *LocalPlayer();
  return other.PlayerID != player.Id && other.AllianceID == 0 && player.AllianceId != 0 &&
         LogicAllianceMember::CanInvite(player.AllianceRole);
}

void InviteToAlliance(int64_t playerId) {
  LogicMessageSendAllianceInvite invitation;
  invitation.InvitedPlayerId = playerId;
  ClientApplication::Instance->SendMessageToServer(invitation);
}
