#pragma once

#include "engine/draw/geometry.h"

/// Carries what flies from one tick to the next: from where the last tick left it, on to where the next will take it.
struct TickMotion {
  vec2 Base, Speed;  // world units, and those a second
  float Time = 0;    // since the tick
  bool IsOn = false;

  vec2 At(float impulse = 1) const { return Base + Speed * (Time * impulse); }
};
