#include "client/ui/popup.h"

#include "client/ui/screen.h"
#include "client/ui/slide.h"
#include "engine/ui/stage.h"

static constexpr float c_fadeInTime = 0.05f, c_fadeInYDistance = 50, c_mostOwnerMoves = 40;

N PopupBase::Frame(float width, N content) {
  return content.pad(24).solid().frame("frame/popup").place({{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {}, {width, 0}});
}

void PopupBase::OnStart() {
  m_isShown = true;
  m_hasOwner = bool(OwnerTransform);
  m_origPopupPosY = OwnerTransform.GetRect().lo.y;
  Slide(false);
}

void PopupBase::OnUpdate() {
  if (m_hasOwner && !OwnerTransform) ClosePopup();
  if (!OwnerTransform) return;
  Root.SetPlace({{}, {}, {0.5f, 1}, FindPlace() + vec2{0, m_offset}, Root.GetPlace().Size});
  if (std::abs(OwnerTransform.GetRect().lo.y - m_origPopupPosY) > c_mostOwnerMoves) ClosePopup();
}

/// It hangs below its owner, as far as the screen has room. An explanation never covers what it is about.
vec2 PopupBase::FindPlace() const {
  constexpr float gap = 8, margin = 16;  // to its owner, to the sides of the screen
  const Rect owner = OwnerTransform.GetRect();
  const vec2 size = Root.GetRect().Size();
  const float left = size.x / 2 + margin, right = Stage::The().Size().x - left;
  const float below = std::max(owner.lo.y - gap, size.y), above = owner.hi.y + gap + size.y;
  const bool isAbove = IsInfoSection && below > owner.lo.y && above < Stage::The().Size().y;
  return {std::clamp(owner.Centre().x, left, std::max(left, right)), isAbove ? above : below};
}

void PopupBase::Slide(bool isOut) {
  const float target = isOut ? -c_fadeInYDistance : 0;
  const auto apply = [=, this](float offset) {
    m_offset = offset;
    Root.SetAlpha(1 + offset / c_fadeInYDistance);
    if (isOut && offset == target) Destroy(Root);
  };
  if (m_slide) m_slide->Retire();
  if (!isOut) apply(-c_fadeInYDistance);
  m_slide = Run(SlideTo({m_offset, (target - m_offset) / c_fadeInTime}, target, c_fadeInTime, apply));
}

void PopupBase::ClosePopup() {
  if (std::exchange(m_closing, true)) return;
  if (!m_isShown) return Destroy(Root);  // nobody has seen it yet
  Root.SetTouchable(false);
  Slide(true);
}

N SimplePopup::View() { return Box(640, txt("", "small").wrap().as(Text)); }

N StatInfoPopup::View() {
  N box = Box(760, txt("", "strong").fit(28).as(Title), LinkText(DescriptionText));
  return box.on(Event::Click, [this](const Pointer&) { ClosePopup(); });
}

N MaintenanceInfoPopup::View() {
  Widget text;
  N box = Box(760, LinkText(text));
  text.SetText(ReplaceSingleQuotesWithDoubleQuotes(Loc("TID_MAINTENANCE_INFO")));
  return box;
}
