#pragma once

#include <bitset>

#include "engine/draw/geometry.h"

enum class Key : uint8_t {  // clang-format off
  None, Left, Right, Up, Down, Home, End, PageUp, PageDown, Backspace, Delete, Enter, Escape, Tab, Space,
  Shift, Control, Alt,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Count
};  // clang-format on

/// The keys in this frame. While a field has the focus they are the field's, and nobody else sees them.
class Keyboard {
 public:
  bool IsHeld(Key key) const { return m_held[size_t(key)]; }
  bool WentDown(Key key) const { return m_down[size_t(key)]; }
  bool WentUp(Key key) const { return m_up[size_t(key)]; }
  /// Where the arrow keys point: -1, 0 or 1 each way. A short press counts for a frame.
  vec2 GetArrows() const {
    const auto points = [this](Key key) { return int(IsHeld(key) || WentDown(key)); };
    return vec2(points(Key::Right) - points(Key::Left), points(Key::Up) - points(Key::Down));
  }

  void Press(Key key) {
    if (!IsHeld(key)) m_down.set(size_t(key));  // and not when the key repeats
    m_held.set(size_t(key));
  }
  void Release(Key key) {
    if (IsHeld(key)) m_up.set(size_t(key));
    m_held.reset(size_t(key));
  }
  void EndFrame() { m_down.reset(), m_up.reset(); }

 private:
  std::bitset<size_t(Key::Count)> m_held, m_down, m_up;
};
