#include "client/player/otherplayers.h"

#include <map>

#include "net/client/clientapplication.h"
#include "net/messages/answers/social.h"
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
