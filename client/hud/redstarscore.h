#pragma once

#include "client/ui/popup.h"

/// In a red star: its score so far, and from where on the mission is won; mouse and finger get the numbers. It is pale
/// until the player has done his part.
class RedStarScoreBar : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Widget m_area, m_fill, m_threshold;
  PopupToggle m_numbers;
};
