#include "client/ui/controls.h"

#include "client/hud/hud.h"
#include "client/ui/sounds.h"
#include "logic/players/economy.h"
#include "net/client/clientapplication.h"

N SpendButton::View() {
  N price = row(img(c_resources[m_currency].Icon, 40), txt("", "number").as(m_amount)).gap(10);
  N face = row(gap(), txt(m_title, "strong").fit(26).as(m_caption), std::move(price), gap()).gap(20).h(88).pad(20, 0);
  return btn([this] { OnClick(); }, std::move(face)).frame("frame/button").tint("green").name("spend");
}

void SpendButton::SetPrice(int price, std::string_view analyticsName) {
  m_price = price;
  m_analyticsName = analyticsName;
  m_amount.SetText(m_currency == Credits ? Amount(price) : std::to_string(price));
}

void SpendButton::OnUpdate() {
  const ClientApplication* const app = ClientApplication::Instance;
  if (!app || !app->m_localPlayer) return;
  const LogicEconomyManager& economy = app->m_localPlayer->EconomyManager;
  const int stored = m_currency == Credits ? economy.GetStoredBC() : economy.GetStoredFuel();
  m_amount.SetInk(FindColour(stored < m_price ? "RedPreset_Light" : c_resources[m_currency].Ink));
}

void SpendButton::OnClick() const {
  if (!IsSpendValidCallback()) return;
  if (m_currency == Credits) HUD::Instance->ConfirmBCSpend(m_price, SpendSuccessCallback, m_analyticsName);
  else HUD::Instance->ConfirmFuelSpend(m_price, SpendSuccessCallback, m_analyticsName);
}

static N Spending(SpendButton::Currencies currency, Ref<SpendButton>& button, std::string_view text) {
  N view = Build<SpendButton>(currency, text);
  button = Widget(view.Get()).As<SpendButton>();
  return view;
}
N SpendCRButton(Ref<SpendButton>& button, std::string_view text) {
  return Spending(SpendButton::Credits, button, text);
}
N SpendFuelButton(Ref<SpendButton>& button, std::string_view text) {
  return Spending(SpendButton::Hydrogen, button, text);
}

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

N NumberCounterUI::View() {
  N value = txt("0", "number").align(0.5f).w(120).as(TextValue);
  return row(IconButton("icons/minus", "edge", [this] { Change(-m_increment); }), std::move(value),
             IconButton("icons/plus", "edge", [this] { Change(m_increment); }))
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
  TextValue.SetText(std::to_string(value));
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
