#pragma once

#include <optional>

#include "client/view/fwd.h"
#include "engine/draw/geometry.h"

// What hostile ships could do to a ship while the player plans its way: as he drags it, and until it departs.

/// Whether the way comes near to what a ship can fire at, or ends where a bomber would strike.
bool ShouldShowAttackRangeIndicatorForShip(const ClientCapitalShip& hostile);
/// The destination, when a ship would launch a rocket at it.
std::optional<vec2> FindRocketTarget(const ClientCapitalShip& hostile);

/// Whether a place is within twice the range of a way, or beside it.
bool IsCloseToWay(vec2 place, float range, vec2 start, vec2 end);
