#include "client/dialogs/missions/whitestarscores.h"

#include "client/player/queries.h"
#include "client/ui/pieces.h"
#include "logic/core/text.h"
#include "logic/players/humanplayer.h"

std::array<WhiteStarSide, 2> GetSides(const LogicWhiteStarMissionStats& stats) {
  const WhiteStarSide first{stats.Alliance1, stats.Score1}, second{stats.Alliance2, stats.Score2};
  if (LocalPlayer()->GetAllianceIdForCurrentWhiteStar() == second.Alliance.m_allianceId) return {second, first};
  return {first, second};
}

N WhiteStarScores::SideView(Side& side, const char* ink) {
  return btn([&side] { FollowLink(Text("_corp:", side.AllianceId)); },
             col(row(gap(), Build(side.Badge, 130.f), gap()), txt("", "strong").fit(28).align(0.5f).as(side.Name),
                 txt("", "number").size(130).ink(ink).align(0.5f).as(side.Score))
                 .gap(12)
                 .w(250));
}

N WhiteStarScores::View() {
  return row(SideView(m_sides[0], "FriendlyWSShips"), gap(), SideView(m_sides[1], "EnemyWSShips"));
}

void WhiteStarScores::OnUpdate() {
  const LogicSolarSystem* const star = CurrentSolarSystem();
  if (!star || !star->WhiteStarStats) return;
  const auto sides = GetSides(*star->WhiteStarStats);
  for (size_t i = 0; i < sides.size(); ++i) {
    const LogicAllianceHeader& alliance = sides[i].Alliance;
    m_sides[i].AllianceId = alliance.m_allianceId;
    m_sides[i].Badge->SetBadge(alliance.m_badge, alliance.AllianceLevel);
    m_sides[i].Name.SetText(alliance.m_allianceName, Trust::None);
    m_sides[i].Score.SetText(std::to_string(sides[i].Score));
  }
}
