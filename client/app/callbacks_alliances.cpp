#include "client/app/callbacks.h"
#include "client/player/queries.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/stars.h"

void EngineCallbacks::OnPlayerLoggedIn() {
  if (LocalPlayer()->AllianceId == 0) return;
  LogicMessageAskForWhiteStarStatus request;
  request.SkipEligibleMembers = true;
  ClientApplication::Instance->SendMessageToServer(request);
}
