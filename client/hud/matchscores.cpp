#include "client/hud/matchscores.h"

#include "client/dialogs/missions/whitestarscores.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "logic/missions/bluestar.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"

static N Frame(Widget& area, N content) {
  return row(content.gap(14).pad(18, 8).frame("frame/shadow").off().as(area), gap());
}

N BlueStarScoreIndicator::View() {
  return Frame(m_area, row(img("icons/ships", 52).as(m_ship), txt(":", "number").ink("mist"),
                           txt("", "number").size(40).as(m_others), img("icons/ships", 40).tint("EnemyWSShips")));
}

void BlueStarScoreIndicator::OnUpdate() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  const LogicBlueStarMissionStats* const match = system ? system->BlueStarStats.get() : nullptr;
  const bool isShown = match && LocalPlayer() && !ClientApplication::Instance->CurrentReplay;
  m_area.Show(isShown);
  if (!isShown) return;
  const bool isAlive =
      LocalPlayer()->BlueStarManager.OwnShipAliveInBlueStar() || match->WinningPlayerId == LocalPlayer()->Id;
  const int numAlive = match->GetNumBattleshipsAlive();
  m_ship.SetTint(FindColour(isAlive ? "OwnFleetColor" : "RedPreset_Dark"));
  m_others.SetText(std::to_string(isAlive && numAlive > 0 ? numAlive - 1 : numAlive));
}

N WhiteStarScoreIndicator::View() {
  const auto score = [](Widget& text, const char* ink) { return txt("", "number").size(46).ink(ink).as(text); };
  return Frame(m_area, row(Build(m_ownBadge, 60.f), score(m_ownScore, "FriendlyWSShips"), img("icons/relic", 36),
                           score(m_otherScore, "EnemyWSShips"), Build(m_otherBadge, 60.f)));
}

void WhiteStarScoreIndicator::OnUpdate() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  const LogicWhiteStarMissionStats* const stats = system ? system->WhiteStarStats.get() : nullptr;
  m_area.Show(stats);
  if (!stats) return;
  const auto [own, other] = GetSides(*stats);
  m_ownBadge->SetBadge(own.Alliance.m_badge, own.Alliance.AllianceLevel);
  m_otherBadge->SetBadge(other.Alliance.m_badge, other.Alliance.AllianceLevel);
  m_ownScore.SetText(std::to_string(own.Score));
  m_otherScore.SetText(std::to_string(other.Score));
}
