/*
 * Keeps commands until their subtick comes, then checks, runs and reports them.
 * ProcessScheduledCommands takes due entries from the list one by one and passes them to
 * ExecuteCommand, or drops those whose subtick has passed. The listener learns how a command
 * ended, except in a fake simulation or when a failure callback takes its place. Commands that a
 * replay needs are added to it after they have run.
 */
#include "logic/commands/commandmanager.h"

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/world/replay.h"
#include "logic/world/solarsystem.h"

void LogicCommandManager::ScheduleCommand(CommandRef cmd, int subtickToExecute) {
  // Only ever rises here; taking a command off the list does not lower it.
  m_latestScheduledCommandSubtick = std::max(m_latestScheduledCommandSubtick, subtickToExecute);
  m_lstScheduledCommands.push_back({std::move(cmd), subtickToExecute});
}

void LogicCommandManager::ScheduleFutureCommandForClientPreview(CommandRef cmd) {
  // Previews are kept by tick, apart from the waiting list, so ProcessScheduledCommands does not
  // run them.
  ClientPreviewCommands[cmd->ScheduledSubtickOrTick].push_back(std::move(cmd));
}

void LogicCommandManager::ProcessScheduledCommands() {
  const int now = m_solarSystem.CurrentSubtick;
  for (size_t i = 0; i < m_lstScheduledCommands.size();) {  // a command may schedule another
    // A copy, because the entry is erased before it runs and a command may add to the list, which
    // can move its elements. After the erase the next entry stands at i, so i does not advance.
    const PendingCommand pending = m_lstScheduledCommands[i];
    if (pending.subtick > now) {
      ++i;
      continue;
    }
    // One that throws has failed for good; those behind it still wait.
    m_lstScheduledCommands.erase(m_lstScheduledCommands.begin() + ptrdiff_t(i));
    try {
      if (pending.subtick < now) DropMissedCommand(*pending.cmd);
      else ExecuteCommand(pending.cmd, now);
    } catch (const std::exception&) {
      TellListener(*pending.cmd, false);
      throw;
    }
  }
}

/// The server has charged it, so there it fails like any other.
void LogicCommandManager::DropMissedCommand(LogicCommand& cmd) {
  LogicCallbacks::Instance->debug_error("Missed command " + cmd.DumpCommandInfo());
  if (LogicConfig::IsServer) TellListener(cmd, false);
}

bool LogicCommandManager::ExecuteCommand(const CommandRef& cmd, int currentSubtick) {
  const auto& slowedTime = m_solarSystem.m_tickConfig;
  const bool isValid = cmd->IsValidCommandForSolarSystem(m_solarSystem, cmd->m_playerId);
  cmd->client_IsRefused = !isValid;
  // Without a callback, a refused command goes on to TellListener as a failure.
  if (!isValid && CommandFailedCallback) {
    CommandFailedCallback(*cmd);
    return false;
  }
  LogicReplay* replay = m_solarSystem.RecordedReplay.get();
  // Asked before execution, while the star system is still in the state the command was given for.
  const bool isRecorded = isValid && replay && cmd->IsNeededForReplay(m_solarSystem);
  if (isValid) {
    cmd->ExecuteForSolarSystem(m_solarSystem);
    if (LogicConfig::IsServer && slowedTime && !m_solarSystem.InFakeSimulationMode()) {
      cmd->ScheduledSubtickOrTick = slowedTime->LastSimulatedTick;
      LogicCallbacks::Instance->debug_logMessage(
          cmd->debug_GetWSCommandDescription(Text(m_solarSystem.SolarSystemID, " WS Command Executed")));
    }
  }
  TellListener(*cmd, isValid);
  if (isRecorded) {
    // The command is stamped with the time it really ran: a tick if there is a tick configuration,
    // otherwise a subtick.
    cmd->ScheduledSubtickOrTick = slowedTime ? slowedTime->LastSimulatedTick : currentSubtick;
    replay->Commands.push_back(cmd);
  }
  return isValid;
}

void LogicCommandManager::TellListener(LogicCommand& cmd, bool succeeded) {
  if (m_solarSystem.Listener && !m_solarSystem.InFakeSimulationMode())
    m_solarSystem.Listener->PostProcessCommand(cmd, succeeded);
}
