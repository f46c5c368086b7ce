#include "client/view/moves/moveinfopopup.h"

#include "client/ui/pieces.h"
#include "client/ui/screen.h"
#include "engine/ui/stage.h"

N MoveInfoPopup::View() {
  N costs = row(IconText("icons/time", TimeToReach), IconText("icons/hydrogen", FuelCost), gap(),
                txt("", "small").as(Distance));
  N main = col(txt("", "strong").fit(28).as(Destination), costs.gap(28)).gap(10).w(520);
  N cancel = row(img("sign/cross", 36).tint("RedPreset_Light"), txt("TID_UI_CANCEL", "strong")).gap(14);
  return stack(main.as(m_mainArea), cancel.as(m_cancelMoveArea)).pad(26, 18).frame("frame/popup").touchable(false);
}

void MoveInfoPopup::ShowMove(bool hasDestination) const {
  m_mainArea.Show(hasDestination);
  m_cancelMoveArea.Show(!hasDestination);
}

/// Above the finger, which hides what lies under it; below it when there is no room. Never past the sides.
void MoveInfoPopup::SetPosition(vec2 pixel) const {
  constexpr float away = 110, margin = 16;
  const vec2 at = ToUnits(pixel), size = Root.GetRect().Size();
  const vec2 screen = Stage::The().Size();
  const float least = size.x / 2 + margin, x = std::clamp(at.x, least, std::max(least, screen.x - least));
  const bool hasRoomAbove = at.y + away + size.y < screen.y;
  Root.SetPlace({{}, {}, {0.5f, hasRoomAbove ? 0.f : 1.f}, {x, at.y + (hasRoomAbove ? away : -away)}});
}
