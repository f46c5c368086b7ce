#pragma once

#include "logic/commands/command.h"

/// Shows the future of a system in slowed time: it goes back to the start as often as one likes and runs ahead from
/// there.
class LogicTimeMachine {
 public:
  std::shared_ptr<LogicSolarSystem> SS0;  // another one after each reload
  std::vector<uint8_t> SS0Data;           // the start
  int m_initialTick = 0;
  CommandsByTick m_ScheduledCommands;

  void Initialize(std::shared_ptr<LogicSolarSystem> initialSystemState, CommandsByTick commands,
                  bool isFuturePreviewMode);
  void SetScheduledCommands(CommandsByTick commands) { m_ScheduledCommands = std::move(commands); }
  void ReloadInitialState();
  void AdvanceToFutureTick(int tickToAdvanceTo);
};
