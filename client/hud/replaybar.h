#pragma once

#include "engine/base/spring.h"
#include "engine/ui/panel.h"

/// Over a star that is seen again: how much is left, its speed, and the ways to its start and out of it. It comes with
/// the replay and goes with it.
class ReplayControls : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  static constexpr float MaxSpeed = 20, RapidTapTime = 0.1f, FadeSpeed = 5;

  void Release();
  void UpdateSpeed();
  void ShowTimeLeft() const;

  bool m_isPlaying = false, m_isHeld = false;
  double m_pressedAt = 0;
  Spring m_speed, m_badgeSize;
  Widget m_window, m_starName, m_timeLeft, m_again, m_ahead, m_badge;
};
