#pragma once

#include "logic/core/config.h"
#include "logic/core/time.h"

/// Plays the server for a while. Only servers charge players.
struct ServerRole {
  ServerRole() { LogicConfig::IsServer = true; }
  ~ServerRole() { LogicConfig::IsServer = false; }
};

/// A clock that only the test moves.
struct TestClock {
  static inline int Seconds;
  explicit TestClock(int seconds) {
    Seconds = seconds;
    LogicTime::LocalClock = [] { return Seconds * int64_t(1000); };
    LogicTime::Client_SetCurrentTimestamp(seconds);
  }
  ~TestClock() { LogicTime::LocalClock = LogicTime::ReadLocalClock; }
};
