#pragma once

#include <functional>

#include "engine/base/routine.h"
#include "engine/base/spring.h"

/// Moves something to its place and tells in each frame where it is, at the least once. So dialogs and popups come and
/// go.
inline Routine SlideTo(Spring way, float target, float smoothTime, std::function<void(float)> apply) {
  do {
    co_await NextFrame{};
    apply(way.Step(target, smoothTime, Clock::The().Dt, 1));
  } while (way.Value != target);
}
