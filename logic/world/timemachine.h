#pragma once

#include "logic/commands/command.h"

/// Shows the future or the past of a system in slowed time: it goes back to the start as often as one likes and runs
/// ahead from there.
class LogicTimeMachine {
 public:
  std::shared_ptr<LogicSolarSystem> SS0;  // another one after each reload
  std::vector<uint8_t> SS0Data;           // the start
  int m_initialTick = 0;
  CommandsByTick m_ScheduledCommands;
  CommandsByTick m_liveCommands;  // which the live system runs, and had not run at the start

  void Initialize(std::shared_ptr<LogicSolarSystem> initialSystemState, CommandsByTick commands,
                  bool isFuturePreviewMode);
  void InitializePast(const LogicReplay& recording);
  void SetScheduledCommands(CommandsByTick commands) { m_ScheduledCommands = std::move(commands); }
  void AddLiveCommands(const std::vector<PendingCommand>& commands);
  /// What it shows was foreseen with other commands than are known now.
  bool IsOutdated() const { return CountPassedCommands() != m_numPassedCommands; }
  void ReloadInitialState();
  void AdvanceToFutureTick(int tickToAdvanceTo);
  /// The first tick that the live system has not run, and for which an order can still be given. The live system goes
  /// on: the seconds that it had left to its next tick at the start are counted down, below 0 too.
  int GetFirstTickToCome(int secondsToNextTick) const;

 private:
  void Begin();
  CommandsByTick GetAllCommands() const;
  size_t CountPassedCommands() const;

  size_t m_numPassedCommands = 0;  // which have run
};
