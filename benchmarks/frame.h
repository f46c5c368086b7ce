#pragma once

#include "base/clock.h"
#include "engine/draw/canvas.h"
#include "engine/ui/stage.h"

/// A sixtieth of a second on the stage: all that a frame costs but for the graphics driver.
inline void RunFrame(Stage& stage, Canvas& canvas) {
  Clock::The().Step(1 / 60.);
  stage.Update();
  stage.Draw(canvas, 1, 1);
  canvas.Sort();
  canvas.Clear();
}
