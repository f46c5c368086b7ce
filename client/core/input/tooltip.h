#pragma once

#include "client/fwd.h"
#include "engine/ui/panel.h"

/// Tells the mouse what lies under it. Game makes one on the topmost layer in landscape.
class MouseTooltip : public Panel {
 public:
  static inline Ref<MouseTooltip> Instance;

  void ShowTooltip(std::string_view text, const Widget& owner);
  void Hide();

  N View() override;
  void OnAwake() override;
  void OnUpdate() override;

 private:
  Widget m_text, m_owner;
  float m_alpha = 0;
};

/// A window that the pointer moves.
class DraggableWindow : public Panel {
 public:
  void InitializeWindow(float bottomLeftX, float bottomLeftY, float width, float height);
  void SetPosition(vec2 position);
  vec2 GetSizeInUISpace() const { return Root.GetRect().Size(); }
  vec2 GetWindowPosNorm() const;  // as shares of the screen

 protected:
  /// Makes a piece of the layout the handle.
  N Handle(N piece);

 private:
  vec2 m_dragOffset, m_windowPos;
};
