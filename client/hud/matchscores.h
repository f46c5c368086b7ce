#pragma once

#include "client/dialogs/players/badge.h"

// How the match of the shown star goes.

/// In a blue star: whether the player's battleship lives, and how many others do.
class BlueStarScoreIndicator : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Widget m_area, m_ship, m_others;
};

/// In a white star: the relics of both alliances, the own one at the left.
class WhiteStarScoreIndicator : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Widget m_area, m_ownScore, m_otherScore;
  Ref<CorporationBadge> m_ownBadge, m_otherBadge;
};
