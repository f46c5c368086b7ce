#pragma once

#include "client/ui/pieces.h"

/// A button that has its price paid before it does something. The price turns red when the player has less.
class SpendButton : public Panel {
 public:
  enum Currencies { Credits, Hydrogen };
  SpendButton(Currencies currency, std::string_view text) : m_currency(currency), m_title(text) {}

  // The opener sets them: whether it can be done at all, and what is done once it is paid.
  std::function<bool()> IsSpendValidCallback;
  std::function<void()> SpendSuccessCallback;
  void SetPrice(int price, std::string_view analyticsName);
  void SetTitle(std::string_view textId) { m_caption.SetTextId(textId); }

  N View() override;
  void OnUpdate() override;

 private:
  void OnClick() const;

  const Currencies m_currency;
  const std::string m_title;
  std::string m_analyticsName;
  int m_price = 0;
  Widget m_caption, m_amount;
};
N SpendCRButton(Ref<SpendButton>& button, std::string_view text);
N SpendFuelButton(Ref<SpendButton>& button, std::string_view text);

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
