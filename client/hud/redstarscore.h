#pragma once

#include "engine/ui/panel.h"

/// In a red star: its score so far, and from where on the mission is won. It is pale until the player has done his
/// part.
class RedStarScoreBar : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Widget m_area, m_fill, m_threshold;
};
