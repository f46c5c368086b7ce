#include "logic/world/timemachine.h"

#include "logic/commands/commandmanager.h"
#include "logic/world/replay.h"
#include "logic/world/serverfields.h"
#include "logic/world/solarsystem.h"

void LogicSolarSystemServerFields::RemoveAllCommandsAtTick(int tick) {
  for (auto& [alliance, commands] : FutureCommandsByAlliance) commands.erase(tick);
  FutureCommandsByTick.erase(tick);
}

static int GetTick(const LogicSolarSystem& system) {
  return system.m_tickConfig ? system.m_tickConfig->LastSimulatedTick : 0;
}

void LogicTimeMachine::Initialize(std::shared_ptr<LogicSolarSystem> initialSystemState, CommandsByTick commands,
                                  bool isFuturePreviewMode) {
  SS0 = std::move(initialSystemState);
  SS0->client_FuturePreviewMode = isFuturePreviewMode;
  SS0Data = SS0->SaveToFB();
  m_initialTick = GetTick(*SS0);
  m_ScheduledCommands = std::move(commands);
}

void LogicTimeMachine::InitializePast(const LogicReplay& recording) {
  const auto system = recording.Restart();
  Initialize(system, system->m_commandManager->ClientPreviewCommands, false);
}

void LogicTimeMachine::ReloadInitialState() {
  auto reloaded = std::make_shared<LogicSolarSystem>(SS0->SolarSystemID);
  reloaded->LoadFromFB(SS0Data);
  reloaded->client_FuturePreviewMode = SS0->client_FuturePreviewMode;
  reloaded->Listener = SS0->Listener;
  reloaded->m_commandManager->CommandFailedCallback = SS0->m_commandManager->CommandFailedCallback;
  SS0 = std::move(reloaded);
  m_initialTick = GetTick(*SS0);
}

void LogicTimeMachine::AdvanceToFutureTick(int tickToAdvanceTo) {
  SS0->CatchUpToTick(tickToAdvanceTo, m_ScheduledCommands);
}

int LogicTimeMachine::GetFirstTickToCome(int secondsToNextTick) const {
  if (secondsToNextTick > 0) return m_initialTick + 1;
  return m_initialTick + 2 - secondsToNextTick / SS0->m_tickConfig->TickPeriodInSec;
}
