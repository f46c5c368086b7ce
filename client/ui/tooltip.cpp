#include "client/ui/tooltip.h"

#include "client/ui/screen.h"
#include "engine/ui/stage.h"

static constexpr float c_fadesPerSecond = 10, c_margin = 20;

N MouseTooltip::View() {
  N frame = stack(txt("", "small").as(m_text)).pad(c_margin).frame("frame/popup");
  return frame.off().alpha(0).touchable(false).place({{}, {}, {0.5f, 1}});
}

void MouseTooltip::ShowTooltip(std::string_view text, const Widget& owner) {
  m_owner = owner;
  m_text.SetText(text);
  Root.Show(true);
}

/// Above the mouse when there is no room below it, and never past the sides of the screen.
void MouseTooltip::OnUpdate() {
  const auto mouse = Stage::The().Pointers().find(-1);
  const bool isThere = mouse != Stage::The().Pointers().end();
  if (isThere && mouse->second.WentDown) Hide();  // else it would lie on the dialog that opens
  m_alpha = std::clamp(m_alpha + (m_owner ? 1 : -1) * c_fadesPerSecond * Clock::The().Dt, 0.f, 1.f);
  Root.SetAlpha(m_alpha);
  if (m_alpha == 0) return Root.Show(false);
  if (!isThere) return;
  const vec2 at = mouse->second.At, half = Root.GetRect().Size() * 0.5f;
  const float x = std::clamp(at.x, half.x, std::max(half.x, Stage::The().Size().x - half.x));
  const bool isOver = at.y - 3 * half.y <= 0;
  Root.SetPlace({{}, {}, {0.5f, isOver ? -0.2f : 1.4f}, {x, at.y}});
}
