#include "logic/world/timemachine.h"

#include "logic/commands/commandmanager.h"
#include "logic/commands/jumps/serverjumps.h"
#include "logic/core/time.h"
#include "logic/ships/capitalship.h"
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
  m_ScheduledCommands = std::move(commands);
  m_initialTick = GetTick(*SS0);
  AddLiveCommands(SS0->m_commandManager->GetScheduledCommands());
  Begin();
}

/// The server lets them out of the live system before its next tick. A recording has that order.
static void LetShipsLeave(LogicSolarSystem& system) {
  if (!system.client_FuturePreviewMode) return;
  LogicCommandStartJumpingShip departure;
  for (const LogicCapitalShip& ship : system.SortedShips)
    if (ship.PendingJump) departure.ShipIDs.push_back(ship.ObjectID);
  departure.ExecuteForSolarSystem(system);
}

void LogicTimeMachine::Begin() {
  SS0->ExecuteScheduledFutureCommandsAtTick(m_liveCommands, m_initialTick);
  LetShipsLeave(*SS0);
  m_numPassedCommands = CountPassedCommands();
}

/// The live system runs what was planned like any other order, once it has come to its tick.
void LogicTimeMachine::AddLiveCommands(const std::vector<PendingCommand>& commands) {
  for (const auto& [command, subtick] : commands) {
    m_ScheduledCommands.erase(m_ScheduledCommands.begin(),
                              m_ScheduledCommands.upper_bound(command->ScheduledSubtickOrTick));
    const int period = SS0->m_tickConfig->TickPeriodInSec * LogicTime::SubTicksPerSecond;
    m_liveCommands[m_initialTick + (subtick - SS0->m_nextTickSubtick + period - 1) / period].push_back(command);
  }
}

CommandsByTick LogicTimeMachine::GetAllCommands() const {
  CommandsByTick all = m_ScheduledCommands;
  for (const auto& [tick, commands] : m_liveCommands)
    all[tick].insert(all[tick].end(), commands.begin(), commands.end());
  return all;
}

size_t LogicTimeMachine::CountPassedCommands() const {
  size_t count = 0;
  for (const CommandsByTick* all : {&m_ScheduledCommands, &m_liveCommands})
    for (const auto& [tick, commands] : *all) count += tick <= GetTick(*SS0) ? commands.size() : 0;
  return count;
}

void LogicTimeMachine::InitializePast(const LogicReplay& recording) {
  const auto system = recording.Restart();
  Initialize(system, system->m_commandManager->ClientPreviewCommands, false);
}

void LogicTimeMachine::ReloadInitialState() {
  auto reloaded = std::make_shared<LogicSolarSystem>(SS0->SolarSystemID);
  reloaded->LoadFromFB(SS0Data);
  reloaded->client_FuturePreviewMode = SS0->client_FuturePreviewMode;
  reloaded->VisitSolarSystem(SS0->CurrentSubtick);
  reloaded->m_nextTickSubtick = SS0->m_nextTickSubtick;
  reloaded->Listener = SS0->Listener;
  reloaded->m_commandManager->CommandFailedCallback = SS0->m_commandManager->CommandFailedCallback;
  SS0 = std::move(reloaded);
  Begin();
}

void LogicTimeMachine::AdvanceToFutureTick(int tickToAdvanceTo) {
  const size_t numPassed = CountPassedCommands();
  const CommandsByTick commands = GetAllCommands();
  for (int tick = GetTick(*SS0) + 1; tick <= tickToAdvanceTo; ++tick) {
    SS0->CatchUpToTick(tick, commands);
    LetShipsLeave(*SS0);
  }
  m_numPassedCommands += CountPassedCommands() - numPassed;
}

int LogicTimeMachine::GetFirstTickToCome(int secondsToNextTick) const {
  if (secondsToNextTick > 0) return m_initialTick + 1;
  return m_initialTick + 2 - secondsToNextTick / SS0->m_tickConfig->TickPeriodInSec;
}
