#pragma once

#include "logic/commands/command.h"

/// The server's part of a system: the orders that wait, all of them and those of each alliance.
struct LogicSolarSystemServerFields {
  CommandsByTick FutureCommandsByTick;
  std::map<int64_t, CommandsByTick> FutureCommandsByAlliance;

  void RemoveAllCommandsAtTick(int tick);
};
