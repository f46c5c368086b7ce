#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>

/// Prints a name, the best time of many runs in microseconds, and the aim. A run may do the same several times.
inline void Measure(const char* name, double aim, auto run, int runs = 3000, int repeats = 1) {
  using Time = std::chrono::steady_clock;
  double best = 1e9;
  for (int i = 0; i < runs; ++i) {
    const auto start = Time::now();
    run();
    best = std::min(best, std::chrono::duration<double, std::micro>(Time::now() - start).count());
  }
  std::printf("%s %.1f us %g\n", name, best / repeats, aim);
}
