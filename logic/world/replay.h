#pragma once

#include "logic/commands/command.h"
#include "logic/core/state.h"

/// A recorded stretch of a system's life: how it began and the orders that followed.
class LogicReplay {
 public:
  LogicReplay() = default;
  /// Begins now.
  explicit LogicReplay(std::vector<uint8_t> initialData);

  int64_t SolarSystemId = 0;
  int ReplayVersion = 0;     // of the rules under which it began
  int EndSubtickOrTick = 0;  // a tick in slowed time, else a subtick
  int NumSecondsForInitialFastforward = 0;
  std::vector<uint8_t> SolarSystemInitialStatus;  // a save
  std::vector<CommandRef> Commands;
  std::map<int, ChecksumDebugger> ReplayChecksums;  // by tick, on request
  int FirstSimulationTick = 0;                      // likewise a subtick, when time is not slowed
  std::map<int, int> TickChecksums;

  /// The system as it began, with the orders waiting for their moments.
  std::shared_ptr<LogicSolarSystem> Restart() const;
  void Io(Wire& a);
  void Load(Reader& reader, bool includeChecksums);
};
