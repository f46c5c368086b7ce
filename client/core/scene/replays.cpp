#include "client/core/scene/replays.h"

#include "client/core/app/game.h"
#include "client/core/ui/texts.h"
#include "client/hud/hud.h"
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

  const auto system = std::make_shared<LogicSolarSystem>(replay->SolarSystemId);
  system->LoadFromFB(replay->SolarSystemInitialStatus);
  if (replay->NumSecondsForInitialFastforward > 0) system->FastForwardSystem(replay->NumSecondsForInitialFastforward);
  LogicCommandManager& commands = *system->m_commandManager;
  if (system->m_tickConfig) {
    system->m_tickConfig->LastSimulatedTick = 0;
    for (const CommandRef& command : replay->Commands) commands.ScheduleFutureCommandForClientPreview(command);
    system->ExecuteScheduledFutureCommandsAtTick(commands.ClientPreviewCommands, 0);
  } else {
    for (const CommandRef& command : replay->Commands)
      commands.ScheduleCommand(command, command->ScheduledSubtickOrTick);
  }
  commands.CommandFailedCallback = OnReplayFailed;
  app.CurrentReplay = std::move(replay);
  Game::Instance->ShowWhenReady(system);
}
