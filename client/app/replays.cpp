#include "client/app/replays.h"

#include "client/app/game.h"
#include "client/dialogs/chat/window.h"
#include "client/hud/hud.h"
#include "client/ui/messages.h"
#include "client/ui/texts.h"
#include "client/view/shownstar.h"
#include "client/view/transitions.h"
#include "logic/commands/commandmanager.h"
#include "logic/world/replay.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/simulation.h"

static void OnReplayFailed(LogicCommand&) {
  Refuse("TID_REPLAY_ERROR");
  ReturnHome();
}

void PlayReplay(std::shared_ptr<LogicReplay> replay) {
  const std::shared_ptr<LogicSolarSystem> system = replay->Restart();  // else the player stays where he is
  system->m_commandManager->CommandFailedCallback = OnReplayFailed;

  ClientApplication& app = *ClientApplication::Instance;
  LogicMessageVisitSolarSystem leave;  // the system that was watched
  leave.isSolarSystemId = true;
  app.SendMessageToServer(leave);
  app.CurrentReplay = std::move(replay);
  app.CurrentTimeMachine = nullptr;
  ChatWindow::Instance->Close();
  ShownStar::Instance->ShowWhenReady(system);
}
