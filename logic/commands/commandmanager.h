#pragma once

#include <functional>

#include "logic/commands/command.h"

/// The orders that wait in a star system. Each runs in its subtick, after those that came before it.
class LogicCommandManager {
 public:
  using ScheduledCommandFailedCallback = std::function<void(LogicCommand&)>;

  explicit LogicCommandManager(LogicSolarSystem& solarSystem) : m_solarSystem(solarSystem) {}

  /// For who runs recorded history again, where nothing may fail: hears of a refused command in place of the listener.
  ScheduledCommandFailedCallback CommandFailedCallback;
  CommandsByTick ClientPreviewCommands;
  int m_latestScheduledCommandSubtick = 0;

  void ScheduleCommand(CommandRef cmd, int subtickToExecute);
  void ScheduleFutureCommandForClientPreview(CommandRef cmd);
  void ProcessScheduledCommands();
  /// Runs a command now, and tells whether it could.
  bool ExecuteCommand(const CommandRef& cmd, int currentSubtick);
  const std::vector<PendingCommand>& GetScheduledCommands() const { return m_lstScheduledCommands; }

 private:
  void DropMissedCommand(LogicCommand& cmd);
  void TellListener(LogicCommand& cmd, bool succeeded);

  LogicSolarSystem& m_solarSystem;
  std::vector<PendingCommand> m_lstScheduledCommands;
};
