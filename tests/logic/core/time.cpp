/*
 * Checks the client's clock, a countdown timer and the values derived from the tick settings,
 * which in part are static and so are set again at the end of a case.
 */
#include "logic/core/time.h"

#include <doctest/doctest.h>

TEST_CASE("a client follows the server's clock, whatever its own shows") {
  static int64_t now = 5000;
  LogicTime::LocalClock = [] { return now; };
  LogicTime::Client_SetCurrentTimestamp(800'000'000);
  CHECK(LogicTime::GetCurrentTimestamp() == 800'000'000);
  now += 2500;
  CHECK(LogicTime::GetCurrentTimestamp() == 800'000'002);
  CHECK(LogicTime::GetFutureTimestamp(60) == 800'000'062);
  // The clock stands at 800'000'002.5 here and keeps its half second, so the rows below see 1.5,
  // -0.5 and -1.5.
  LogicTime::Client_SetCurrentTimestamp(800'000'002);  // told in whole seconds, it does not step back
  // Fractions are dropped towards zero: 1.5 s ahead, 0.5 s and 1.5 s past.
  for (auto [timestamp, seconds] : {std::pair(4, 1), {2, 0}, {1, -1}})
    CHECK(LogicTime::GetSecondsUntilFutureTimestamp(800'000'000 + timestamp) == seconds);
  LogicTime::LocalClock = LogicTime::ReadLocalClock;
}

TEST_CASE("a timer counts below zero and never shows it") {
  LogicCountdownTimer timer(1);
  timer.m_remainingTicks += 5;
  CHECK(timer.GetRemainingSeconds() == 1);
  // Ten ticks make a second: 15 ticks show as 1, and taking off 20 leaves -5.
  timer.FastForwardTime(2);
  CHECK((timer.m_remainingTicks == -5 && timer.GetRemainingSeconds() == 0));
}

TEST_CASE("units follow the globals") {
  LogicTime::Initialize(10, 3, 60, 30);
  CHECK((LogicTime::MillisecondsPerSubtick == 33 && LogicTime::SubTicksPerSecond == 30));
  LogicTime::Initialize(10, 2, 20, 10);
}
