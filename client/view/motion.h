#pragma once

#include <optional>

#include "client/view/fwd.h"
#include "engine/draw/geometry.h"

/// Carries what flies from one tick to the next: from where the last tick left it, on to where the next will take it.
struct TickMotion {
  vec2 Base, Speed;  // world units, and those a second
  float Time = 0;    // since the tick
  bool IsOn = false;

  /// After a tick. Who is pulled moves as the one who pulls.
  void Start(const LogicWaypointTravelComponent& own, const LogicWaypointTravelComponent& mover);
  /// Where it is in this frame. While the server's next word is awaited, it stands. None: where the simulation has it.
  std::optional<vec2> Advance(const LogicWaypointTravelComponent& own);
  vec2 At(float impulse = 1) const { return Base + Speed * (Time * impulse); }
};
