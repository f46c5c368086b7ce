#include "client/hud/replaybar.h"

#include "base/clock.h"
#include "client/player/queries.h"
#include "client/ui/controls.h"
#include "client/ui/freeroom.h"
#include "client/ui/hints.h"
#include "client/view/transitions.h"
#include "logic/core/time.h"
#include "logic/world/star.h"
#include "net/client/clientapplication.h"

N ReplayControls::View() {
  N names = col(txt("TID_REPLAY", "title").size(40).fit(28), txt("", "small").as(m_starName).fit(28));
  N time = row(img("icons/time", 36), txt("", "number").size(52).as(m_timeLeft));
  N head = row(img("icons/replay", 52).tint("cyan"), names.grow(), time.gap(14),
               WithTooltip(IconButton("close", "edge", ReturnHome).name("close-replay"), Loc("TID_UI_CLOSE")))
               .gap(20);
  N again = Button("icons/restart", "TID_REPLAY_AGAIN", "edge", [] {
              RequestReplay(CurrentSolarSystem()->SolarSystemID, false);
            }).w(340);
  N ahead = PressAndRelease(
      Button("icons/forward", "TID_REPLAY_SPEED_UP", "own", [] {}),
      [this] { m_isHeld = true, m_pressedAt = Clock::The().Now; }, [this] { Release(); });
  constexpr vec2 corner{1, 1};
  N badge = txt("", "number")
                .ink("ink")
                .pad(16, 4)
                .frame("frame/speed")
                .touchable(false)
                .place({corner, corner, corner, {10, 16}, {}});
  N speed = stack(ahead.name("speed-up").as(m_ahead), badge.as(m_badge));
  return stack(col(std::move(head), row(again.as(m_again), speed.grow()).gap(14))
                   .gap(20)
                   .pad(28, 24)
                   .solid()
                   .frame("frame/panel")
                   .place({{}, {}, {}, {}, {1040, 0}})
                   .alpha(0)
                   .as(m_window));
}

void ReplayControls::OnUpdate() {
  const ClientApplication& app = *ClientApplication::Instance;
  const bool isPlaying = app.CurrentReplay && !IsTransitioning;
  if (std::exchange(m_isPlaying, isPlaying) != isPlaying) m_speed = {1}, m_isHeld = false;
  const float alpha = m_window.Get()->Alpha + (isPlaying ? 1 : -1) * FadeSpeed * Clock::The().Dt;
  m_window.SetAlpha(std::clamp(alpha, 0.f, 1.f));
  m_window.SetTouchable(isPlaying);
  StandAtTop(m_window, Rank::Guide, SideOfMiddle(m_window.GetRect().Size().x));
  if (!isPlaying) return;
  UpdateSpeed();
  ShowTimeLeft();
}

/// A short press moves slowed time by one tick.
void ReplayControls::Release() {
  m_isHeld = false;
  if (m_isPlaying && CurrentSolarSystem()->IsWhiteStar() && Clock::The().Now - m_pressedAt <= RapidTapTime)
    ClientApplication::Instance->StepReplay();
}

/// A white star stands still until the player turns its time.
void ReplayControls::UpdateSpeed() {
  const float normal = CurrentSolarSystem()->IsWhiteStar() ? 0 : 1;
  const float target = m_isHeld && Clock::The().Now - m_pressedAt > RapidTapTime ? MaxSpeed : normal;
  m_speed.Step(target, m_speed.Value < target ? 0.15f : 0.015f, Clock::The().Dt, 0.01f);
  Clock::The().Scale = m_speed.Value;
  const float size = m_badgeSize.Step(m_isHeld, 0.1f, Clock::The().Dt, 0.01f);
  m_badge.SetScale({size, size});
  m_badge.SetText("x" + std::to_string(int(m_speed.Value)));
}

void ReplayControls::ShowTimeLeft() const {
  const LogicSolarSystem& star = *CurrentSolarSystem();
  const int steps = ClientApplication::Instance->GetReplayStepsLeft();
  m_ahead.SetTint(FindColour(steps > 0 ? "own" : "edge"));
  m_again.SetTint(FindColour(steps > 0 ? "edge" : "own"));
  SetButtonText(m_ahead, star.IsWhiteStar() ? "TID_TIME_MACHINE_AHEAD" : "TID_REPLAY_SPEED_UP");
  m_timeLeft.SetText(
      Duration(star.m_tickConfig ? steps * star.m_tickConfig->TickPeriodInSec : steps / LogicTime::SubTicksPerSecond));
  if (star.m_star) m_starName.SetText(star.m_star->m_customName, Trust::Player);
}
