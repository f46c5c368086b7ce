#include "client/ui/motion.h"

#include "base/clock.h"
#include "client/ui/texts.h"
#include "logic/core/datatables.h"

void NumberDisplayAnimator::SetTargetValue(double value) {
  const double difference = value - m_currentValue;
  if (!std::exchange(m_initialValueSet, true)) {
    m_targetValue = m_currentValue = value;
    TextField.SetText(Amount(int64_t(value)));
  } else if (value != m_targetValue && std::abs(difference) > 0.01f) {
    m_targetValue = value;
    m_diffSpeed = difference / std::min(MaxAnimateInterval, std::abs(difference) / MinAnimateSpeed);
  }
}

void NumberDisplayAnimator::Update() {
  const double left = m_targetValue - std::trunc(m_currentValue);
  if (left == 0) return;
  m_currentValue += m_diffSpeed * Clock::The().Dt;
  if (left * (m_targetValue - m_currentValue) <= 0) m_currentValue = m_targetValue;
  TextField.SetText(Amount(int64_t(m_currentValue)));
}

float SmoothFill(SmoothProgressBarHelper& helper, float secondsLeft, float secondsTotal) {
  if (secondsTotal > float(Globals().SmoothBarTimeSec)) return 1 - Fraction(secondsLeft, secondsTotal);
  helper.SetSecondsRemaining(secondsLeft);
  helper.UpdateTime(Clock::The().Dt);
  return 1 - Fraction(helper.m_sec, secondsTotal);
}

float ShowAndHideByScaling::Update() { return m_scale.Step(m_target, m_time, Clock::The().Dt, 0.01f); }

float Pulse(double seconds, float period, float fadeTime) {
  const float share = (float(std::fmod(seconds, period + fadeTime)) - period) / fadeTime;
  return std::max(0.f, 1 - std::abs(2 * share - 1));
}
