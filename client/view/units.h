#pragma once

#include "engine/draw/geometry.h"
#include "logic/core/logicmath.h"

/// Logic units are whole; a world unit has 500 of them.
constexpr float WorldUnitsPerLogicUnit = 0.002f;
inline vec2 ToWorld(LogicVector2 v) { return vec2{float(v.x), float(v.y)} * WorldUnitsPerLogicUnit; }
inline LogicVector2 ToLogic(vec2 world) {
  return {int(world.x / WorldUnitsPerLogicUnit), int(world.y / WorldUnitsPerLogicUnit)};
}
