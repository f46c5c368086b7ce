#pragma once

#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>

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

/// The same for the work of all processors together, which is what warms a laptop: the mean of many runs in a row, and
/// of these the best.
inline void MeasureWork(const char* name, double aim, auto run, int runs = 50, int repeats = 10) {
  double best = 1e9;
  for (int i = 0; i < repeats; ++i) {
    const std::clock_t start = std::clock();
    for (int k = 0; k < runs; ++k) run();
    best = std::min(best, double(std::clock() - start) / runs * (1e6 / CLOCKS_PER_SEC));
  }
  std::printf("%s %.0f us %g\n", name, best, aim);
}

/// What of this program lies in the machine's memory now: its own, and the files and libraries that it reads.
inline void MeasureResidentMemory(const char* name, int aim) {
  std::ifstream file("/proc/self/statm");
  long size = 0, resident = 0;
  file >> size >> resident;
  std::printf("%s %ld MiB %d\n", name, resident * sysconf(_SC_PAGESIZE) >> 20, aim);
}
