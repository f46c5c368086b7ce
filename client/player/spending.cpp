#include "client/player/spending.h"

#include "client/hud/hud.h"
#include "client/player/analytics.h"
#include "logic/core/datatables.h"

N BuyMissingResourcesDialog::View() {
  N price = row(gap(), IconText("icons/crystals", m_price), gap()).pad(0, 16);
  N buy = Button("TID_UI_BUY", "green", [this] { OnConfirmButtonClicked(); }).name("buy");
  return Window("", txt().wrap().pad(0, 12).as(m_description), std::move(price), std::move(buy));
}

void BuyMissingResourcesDialog::InitDialog(int amount, bool isCredits, std::function<void()> cb,
                                           std::string_view itemAnalyticsName) {
  m_resourceAmountRequired = amount;
  m_isCredits = isCredits;
  m_cb = std::move(cb);
  m_itemToBuyAnalyticsName = itemAnalyticsName;
  m_price.SetText(Amount(GetPrice()));
  TitleField.SetTextId(isCredits ? "TID_MISSING_RES_DLG_NOT_ENOUGH_CR_TITLE"
                                 : "TID_MISSING_RES_DLG_NOT_ENOUGH_FUEL_TITLE");
  const std::string text =
      Loc(isCredits ? "TID_MISSING_RES_DLG_BUY_MISSING_CR" : "TID_MISSING_RES_DLG_BUY_MISSING_FUEL", Amount(amount));
  m_description.SetText(ReplaceColorBlock(ReplaceSingleQuotesWithDoubleQuotes(text),
                                          FindColour(isCredits ? "YellowPreset_Light" : "PurplePreset_Light")));
}

int BuyMissingResourcesDialog::GetPrice() const {
  return m_isCredits ? Globals().GetNumPremiumCurrencyForBC(m_resourceAmountRequired)
                     : Globals().GetNumPremiumCurrencyForFuel(m_resourceAmountRequired);
}

void BuyMissingResourcesDialog::OnConfirmButtonClicked() {
  if (Closing) return;
  const int price = GetPrice();
  if (HUD::Instance->CheckForPremiumCurrencySpend(price)) {
    GameAnalytics::OnCrystalsSpent((m_isCredits ? "cr_" : "hy_") + m_itemToBuyAnalyticsName, price);
    m_cb();
  }
  OnConfirm();
}

N NotEnoughCrystalsDialog::View() {
  N store = Button("icons/crystals", "TID_UI_STORE", "green", [this] {
    OnCancelled();
    HUD::Instance->ShowIAPDialog();
  });
  return Window("TID_SHIPMENT_CRYSTALS", txt("TID_NOT_ENOUGH_CRYSTALS").wrap().pad(0, 12), std::move(store));
}
