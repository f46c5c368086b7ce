#include "client/ui/screen.h"

#include "engine/ui/stage.h"

void FitStage(vec2 screenSize, bool isLandscape, float dpi) {
  constexpr int baseWidth = 1080, baseHeight = 1920;
  const float aspect = screenSize.x / screenSize.y;
  ScreenSize = screenSize;
  UIReferenceWidth = std::max(int(aspect * baseHeight), isLandscape ? 0 : baseWidth);
  UIReferenceHeight = std::max(int(baseWidth / aspect), baseHeight);
  PixelsPerUnit = screenSize.y / float(UIReferenceHeight);
  Stage::The().Resize(screenSize * (1 / PixelsPerUnit));
  Stage::The().DragThreshold = std::floor(dpi / 6) / PixelsPerUnit;
}
