#pragma once

#include "engine/draw/geometry.h"

// Places on the screen. The interface counts in units of its own: at least 1080 x 1920 of them on an upright screen.

inline int UIReferenceWidth = 1080, UIReferenceHeight = 1920;
inline constexpr int UILeastHeight = 1640;  // on a low wide screen. Every dialog has room in it
inline vec2 ScreenSize;                     // in pixels
inline float PixelsPerUnit = 1;

/// Call it at the start, and when the window has another size. The stage becomes as large as the screen.
void FitStage(vec2 screenSize, bool isLandscape, float dpi = 120);

inline vec2 ToPixels(vec2 units) { return units * PixelsPerUnit; }
inline vec2 ToUnits(vec2 pixel) { return pixel * (1 / PixelsPerUnit); }
