#pragma once

#include "engine/draw/geometry.h"

// Places on the screen. The interface counts in units of its own: at least 1080 x 1920 of them on an upright screen.

inline int UIReferenceWidth = 1080, UIReferenceHeight = 1920;
inline constexpr int UILeastHeight = 1640;  // on a low wide screen. Every dialog has room in it
inline vec2 ScreenSize;                     // in pixels
inline float PixelsPerUnit = 1;

/// Call it at the start, and when the window has another size. The stage becomes as large as the screen.
void FitStage(vec2 screenSize, float dpi = 120);

/// Whether the star has room beside a dialog. On all other screens they lie over it.
inline bool IsWide(vec2 screenSize) { return screenSize.x >= 1.25f * screenSize.y; }

inline vec2 ToPixels(vec2 units) { return units * PixelsPerUnit; }
inline vec2 ToUnits(vec2 pixel) { return pixel * (1 / PixelsPerUnit); }
