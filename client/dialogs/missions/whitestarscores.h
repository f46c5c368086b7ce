#pragma once

#include <array>

#include "client/dialogs/players/badge.h"
#include "logic/missions/whitestar.h"

struct WhiteStarSide {
  const LogicAllianceHeader& Alliance;
  int Score;
};
/// The player's side comes first. Who belongs to neither sees the match from the first one's.
std::array<WhiteStarSide, 2> GetSides(const LogicWhiteStarMissionStats& stats);

/// Both alliances of the shown white star, with their scores. A press on one shows it.
class WhiteStarScores : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  struct Side {
    int64_t AllianceId = 0;
    Ref<CorporationBadge> Badge;
    Widget Name, Score;
  };
  static N SideView(Side& side, const char* ink);

  Side m_sides[2];
};
