#include "client/ui/screen.h"

#include "engine/ui/stage.h"

/// Small print has 28 units. Where the screen is low and wide, units are larger, so that it keeps 11 pixels.
static int GetBaseHeight(float pixels, bool isLandscape) {
  return isLandscape ? std::clamp(int(pixels * 28 / 11), UILeastHeight, 1920) : 1920;
}

void FitStage(vec2 screenSize, float dpi) {
  const bool isLandscape = IsWide(screenSize);
  constexpr int baseWidth = 1080;
  const int baseHeight = GetBaseHeight(screenSize.y, isLandscape);
  const float aspect = screenSize.x / screenSize.y;
  ScreenSize = screenSize;
  UIReferenceWidth = std::max(int(aspect * baseHeight), isLandscape ? 0 : baseWidth);
  UIReferenceHeight = std::max(int(baseWidth / aspect), baseHeight);
  PixelsPerUnit = screenSize.y / float(UIReferenceHeight);
  Stage::The().Resize(screenSize * (1 / PixelsPerUnit));
  Stage::The().DragThreshold = std::floor(dpi / 6) / PixelsPerUnit;
}
