#pragma once

#include "client/player/purchases.h"
#include "client/ui/dialog.h"

// Paying. The callback runs at once, or when the player has bought what he lacks.
void ConfirmBCSpend(int bcAmount, std::function<void()> cb, std::string_view itemAnalyticsName);
void ConfirmFuelSpend(int fuelAmount, std::function<void()> cb, std::string_view itemAnalyticsName);
/// When he lacks crystals, he hears of it.
bool CheckForPremiumCurrencySpend(int pcAmount);
/// Asks whether it is to be spent. The tutorial does not ask, but for what cannot be taken back.
void ShowConfirmCurrencySpendDialog(int resourceType, int resourceAmount, int timeInSeconds, std::string_view text,
                                    ModalDialogBase::DialogConfirmCallback callback, bool asksAlways = false);

/// Asks before credits, hydrogen or crystals are spent, and tells how long it takes.
class ConfirmCurrencySpendDialog : public ModalDialogBase {
 public:
  void InitConfirmDialog(int resourceType, int resourceAmount, int timeInSeconds, std::string_view text,
                         DialogConfirmCallback cb);

  N View() override;

 protected:
  bool IsFloatingDialog() const override { return false; }

 private:
  Widget m_text, m_price, m_logo, m_amount, m_timeArea, m_time, m_yes;
};

/// The player lacks credits or hydrogen: offers them for crystals, and goes on with what they are for.
class BuyMissingResourcesDialog : public ModalDialogBase {
 public:
  void InitDialog(Currencies currency, int amountRequired, std::function<void()> cb,
                  std::string_view itemAnalyticsName);

  N View() override;

 protected:
  void OnUpdate() override;  // it does not give way
  bool IsFloatingDialog() const override { return false; }

 private:
  void OnConfirmButtonClicked();

  Currencies m_currency = Credits;
  int m_resourceAmountRequired = 0, m_shownPrice = 0;
  std::function<void()> m_cb;
  std::string m_itemToBuyAnalyticsName;
  Widget m_description, m_price;
};

/// The player lacks crystals: leads him to the store.
class NotEnoughCrystalsDialog : public ModalDialogBase {
 public:
  N View() override;

 protected:
  bool IsFloatingDialog() const override { return false; }
};
