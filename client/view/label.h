#pragma once

#include "engine/draw/type.h"

/// A text in the world. It is laid out when it changes.
class Label {
 public:
  void SetText(std::string_view text) {
    if (text == m_text) return;
    m_text = text;
    m_lines = text.empty() ? Paragraph()
                           : Type::The().Lay(text, Type::The().FindStyle("strong"), Type::Unbroken, Trust::None);
  }
  bool IsEmpty() const { return m_text.empty(); }
  /// With letters of a height.
  float GetWidth(float height) const { return m_lines.Size.x * height / Type::The().FindStyle("strong").size; }
  /// Its upper edge is centred on a pixel, its letters are as high as given.
  void Draw(Canvas& canvas, Pen pen, vec2 pixel, float height, Colour ink) const;

 private:
  std::string m_text;
  Paragraph m_lines;
};
