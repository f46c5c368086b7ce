/*
 * Derives the units of simulated time from the settings and gives the current time in milliseconds
 * since the start of 2000. A client adds the lead of the server's clock to its own, while the
 * server uses its own as it is.
 */
#include "logic/core/time.h"

#include <chrono>

#include "logic/core/config.h"
#include "logic/savedata/savefields.h"

void LogicTime::Initialize(int ticksPerSecond, int subticksPerTick, int subTicksPerTurn, int subticksPerCheckpoint) {
  TicksPerSecond = ticksPerSecond;
  SubticksPerTick = subticksPerTick;
  SubTicksPerTurn = subTicksPerTurn;
  SubticksPerCheckpoint = subticksPerCheckpoint;
  SubTicksPerSecond = ticksPerSecond * subticksPerTick;
  // Whole division: 30 subticks a second give 33. SubTicksPerSecond must not be 0, and above 1000
  // the result is 0.
  MillisecondsPerSubtick = 1000 / SubTicksPerSecond;
  TicksPerDay = ticksPerSecond * 86400;
}

int64_t LogicTime::ReadLocalClock() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now() - sys_days(2000y / January / 1)).count();
}

int64_t LogicTime::GetTimeNow() { return LocalClock() + (LogicConfig::IsServer ? 0 : s_serverAhead); }

/// It counts whole seconds: a clock that says the same goes on, or countdowns would step back.
void LogicTime::Client_SetCurrentTimestamp(int secondsSinceEpoch) {
  if (GetCurrentTimestamp() == secondsSinceEpoch) return;
  // The LL makes the product 64 bits wide; an int would overflow after 2147483 seconds, about 24
  // days.
  s_serverAhead = secondsSinceEpoch * 1000LL - LocalClock();
}

void LogicCountdownTimer::Fields(SaveFields& f, LogicCountdownTimerSaveDataT& data) {
  f(m_remainingTicks, data.RemainingTicks);
}
