#pragma once

#include "engine/ui/panel.h"

/// Tells what lies under the mouse. The topmost layer has one in landscape. See WithTooltip.
class MouseTooltip : public Panel {
 public:
  static inline Ref<MouseTooltip> Instance;

  void ShowTooltip(std::string_view text, const Widget& owner);
  void Hide() { m_owner = nullptr; }

  N View() override;
  void OnAwake() override { Instance = this; }
  void OnUpdate() override;

 private:
  Widget m_text, m_owner;  // it goes with its owner
  float m_alpha = 0;
};

/// A window that the pointer moves. Its View ends with a place.
class DraggableWindow : public Panel {
 public:
  void InitializeWindow(float bottomLeftX, float bottomLeftY, float width, float height);
  void SetPosition(vec2 position);
  vec2 GetSizeInUISpace() const { return Root.GetRect().Size(); }
  vec2 GetWindowPosNorm() const;  // as shares of the screen

 protected:
  N Handle(N piece);  // the piece by which it is moved

 private:
  vec2 m_dragOffset, m_windowPos;
};
