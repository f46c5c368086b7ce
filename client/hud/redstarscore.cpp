#include "client/hud/redstarscore.h"

#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "client/ui/texts.h"
#include "client/ui/tooltip.h"
#include "logic/missions/redstar.h"
#include "logic/players/humanplayer.h"

/// Influence 27 / 30
static std::string GetNumbers() {
  const LogicRedStarMissionStats& stats = *CurrentSolarSystem()->RedStarStats;
  return Text(Loc("TID_UI_INFLUENCE"), " ", AmountOf(stats.CalculateTotalScore(), stats.ScoreThreshold));
}

N RedStarScoreBar::View() {
  N bar = stack(N().frame("frame/bar").as(m_fill), N().frame("frame/mark").place({}).as(m_threshold));
  const auto tell = [this](const Pointer& pointer) {
    if (MouseTooltip::Instance && pointer.Id < 0) return;  // the mouse has been told
    m_numbers.Press<SimplePopup>(m_area, [](SimplePopup& popup) { popup.Text.SetText(GetNumbers()); });
  };
  N area = row(img("icons/influence", 40), bar.h(20).grow()).gap(12).w(330).name("score").off().as(m_area);
  return row(WithTooltip(area.on(Event::Click, tell), GetNumbers), gap());
}

void RedStarScoreBar::OnUpdate() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  const LogicRedStarMissionStats* const stats = system ? system->RedStarStats.get() : nullptr;
  const bool isShown = stats && stats->MaxScore > 0 && LocalPlayer();
  m_area.Show(isShown);
  if (!isShown) return;
  const int score = stats->CalculateTotalScore();
  const bool hasContributed =
      std::ranges::find(stats->PlayersWhoContributed, LocalPlayer()->Id) != stats->PlayersWhoContributed.end();
  Colour colour = FindColour(score < stats->ScoreThreshold ? "RedPreset_Light" : "BluePreset_Light");
  colour.a = hasContributed ? 1 : 0.25f;
  m_fill.SetTint(colour);
  m_fill.SetFill(std::clamp(Fraction(float(score), float(stats->MaxScore)), 0.f, 1.f));
  const float threshold = Fraction(float(stats->ScoreThreshold), float(stats->MaxScore));
  m_threshold.SetPlace({{threshold, 0}, {threshold, 1}, {0.5f, 0.5f}, {}, {5, 12}});
}
