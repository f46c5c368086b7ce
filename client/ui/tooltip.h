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
