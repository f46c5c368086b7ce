#pragma once

#include "client/ui/pieces.h"

/// A switch whose ball slides.
class Checkbox : public Panel {
 public:
  std::function<void(bool)> OnToggleChanged;
  bool IsChecked() const { return m_checked; }
  void SetChecked(bool checked, bool skipAnimation = false);

  N View() override;
  void OnUpdate() override;

 private:
  static constexpr float AnimationSpeed = 4;  // a second
  bool m_checked = false;
  float m_t = 0;
};

/// A line with a switch at its end. A press anywhere on it turns that.
N WithSwitch(N label, Ref<Checkbox>& checkbox);

/// A number with a minus and a plus.
class NumberCounterUI : public Panel {
 public:
  void Initialize(int minVal, int maxVal, int increment, int initialValue, std::function<void(int)> onValueChanged);
  int GetCurrentValue() const { return m_currentValue; }
  void SetCurrentValue(int value);

  N View() override;

 private:
  void Change(int step);

  int m_minVal = 0, m_maxVal = 0, m_increment = 1, m_currentValue = 0;
  std::function<void(int)> m_onValueChanged;
  Widget TextValue;
};

/// Takes no clicks from a button for a while: Run(Rest(m_button, 0.5f))
Routine Rest(Widget button, float seconds);
/// Tells of the press and of the release.
N PressAndRelease(N face, std::function<void()> press, std::function<void()> release);
