#pragma once

#include "client/player/spending.h"
#include "client/ui/pieces.h"

/// A button that has its price paid before it does something. The price turns red when the player has less.
class SpendButton : public Panel {
 public:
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
  Widget m_caption, m_priceArea, m_amount;
};
N SpendCRButton(Ref<SpendButton>& button, std::string_view text);
N SpendFuelButton(Ref<SpendButton>& button, std::string_view text);
