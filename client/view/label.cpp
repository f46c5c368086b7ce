#include "client/view/label.h"

void Label::Draw(Canvas& canvas, Pen pen, vec2 pixel, float height, Colour ink) const {
  if (IsEmpty() || ink.a <= 0) return;
  const float scale = height / Type::The().FindStyle("strong").size;
  Type::The().Draw(canvas, pen, Xf::At(pixel - vec2{GetWidth(height) / 2, 0}, scale), m_lines, ink);
}
