#pragma once

#include "engine/ui/panel.h"

/// Stands by the finger that drags a ship, and tells where it will go, how far that is, and what it takes.
class MoveInfoPopup : public Panel {
 public:
  N View() override;

  Widget Destination, Distance, TimeToReach, FuelCost;
  void ShowMove(bool hasDestination) const;  // or that nothing will happen
  void SetPosition(vec2 pixel) const;

 private:
  Widget m_mainArea, m_cancelMoveArea;
};
