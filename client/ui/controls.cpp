#include "client/ui/controls.h"

static const Input s_on("on");

N Checkbox::View() {
  return btn(
      [this] {
        SetChecked(!m_checked);
        if (OnToggleChanged) OnToggleChanged(m_checked);
      },
      img("toggle", 96));
}

void Checkbox::SetChecked(bool checked, bool skipAnimation) {
  m_checked = checked;
  if (skipAnimation) m_t = checked;
}

void Checkbox::OnUpdate() {
  m_t = std::clamp(m_t + (m_checked ? 1 : -1) * AnimationSpeed * Clock::The().Dt, 0.f, 1.f);
  Root.Set(s_on, m_t);
}

N WithSwitch(N label, Ref<Checkbox>& checkbox) {
  N box = Build(checkbox);
  const Widget control = box.Get();
  return btn([control] { control.Tell(Event::Click); }, row(label.grow(), std::move(box)).gap(20).pad(24, 0))
      .frame("frame/row")
      .tint("edge");
}

N NumberCounterUI::View() {
  N value = txt("0", "number").fit(24).align(0.5f).w(120).as(TextValue);
  return row(StepButton("icons/minus", [this] { Change(-m_increment); }), std::move(value),
             StepButton("icons/plus", [this] { Change(m_increment); }))
      .gap(16);
}

void NumberCounterUI::Initialize(int minVal, int maxVal, int increment, int initialValue,
                                 std::function<void(int)> onValueChanged) {
  m_minVal = minVal;
  m_maxVal = maxVal;
  m_increment = increment;
  m_onValueChanged = std::move(onValueChanged);
  SetCurrentValue(initialValue);
}

void NumberCounterUI::SetCurrentValue(int value) {
  m_currentValue = value;
  TextValue.SetText(Amount(value));
  Root.Item(0).SetTouchable(value - m_increment >= m_minVal);
  Root.Item(2).SetTouchable(value + m_increment <= m_maxVal);
}

void NumberCounterUI::Change(int step) {
  const int next = m_currentValue + step;
  if (next < m_minVal || next > m_maxVal) return;
  SetCurrentValue(next);
  m_onValueChanged(next);
}

Routine Rest(Widget button, float seconds) {
  button.SetTouchable(false);
  co_await Seconds{seconds};
  button.SetTouchable(true);
}

N PressAndRelease(N face, std::function<void()> press, std::function<void()> release) {
  return face.solid()
      .on(Event::Down, [press = std::move(press)](const Pointer&) { press(); })
      .on(Event::Up, [release = std::move(release)](const Pointer&) { release(); });
}
