#pragma once

#include <utility>

#include "engine/base/spring.h"
#include "engine/ui/widget.h"

// How numbers, bars and sizes move. Call Update in every frame.

/// A number that counts up or down to what it shall show.
class NumberDisplayAnimator {
 public:
  Widget TextField;
  void SetTargetValue(double value);
  void Update();
  double GetCurrentValue() const { return m_currentValue; }
  void Reset() { m_initialValueSet = false; }

 private:
  static constexpr double MaxAnimateInterval = 1, MinAnimateSpeed = 100;
  double m_targetValue = 0, m_currentValue = 0, m_diffSpeed = 0;
  bool m_initialValueSet = false;
};

/// Keeps a bar moving between the whole seconds of a countdown.
struct SmoothProgressBarHelper {
  float m_sec = -1;
  void SetSecondsRemaining(float sec) {
    if (m_sec < 0 || std::abs(m_sec - sec) > 1) m_sec = sec;
  }
  void UpdateTime(float dt) { m_sec -= dt; }
};
/// The share of a countdown that is over, for a bar.
float SmoothFill(SmoothProgressBarHelper& helper, float secondsLeft, float secondsTotal);

/// Grows into view and shrinks out of it.
class ShowAndHideByScaling {
 public:
  explicit ShowAndHideByScaling(float timeToAnimate = 1) : m_time(timeToAnimate) {}
  void SetVisible(bool isVisible) { m_target = isVisible, m_scale.Velocity = 0; }
  float Update();  // the scale

 private:
  float m_time, m_target = 0;
  Spring m_scale;
};

/// A light that rises and falls within `fadeTime` after each `period`.
float Pulse(double seconds, float period = 5, float fadeTime = 0.5f);
