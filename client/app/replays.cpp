#include "client/app/replays.h"

#include "client/app/game.h"
#include "client/hud/hud.h"
#include "client/ui/texts.h"
#include "logic/commands/commandmanager.h"
#include "logic/world/replay.h"
#include "net/messages/requests/simulation.h"

static void OnReplayFailed(LogicCommand&) {
  if (!HUD::Instance) return;
  HUD::Instance->MessageManager.AddHUDMessage(Loc("TID_REPLAY_ERROR"), true);
  HUD::Instance->OnReturnHomeClicked();
}

void PlayReplay(std::shared_ptr<LogicReplay> replay) {
  ClientApplication& app = Game::Instance->App;
  LogicMessageVisitSolarSystem leave;  // the system that was watched
  leave.isSolarSystemId = true;
  app.SendMessageToServer(leave);

  const std::shared_ptr<LogicSolarSystem> system = replay->Restart();
  system->m_commandManager->CommandFailedCallback = OnReplayFailed;
  app.CurrentReplay = std::move(replay);
  Game::Instance->ShowWhenReady(system);
}
