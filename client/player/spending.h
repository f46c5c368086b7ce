#pragma once

#include "client/ui/dialog.h"

/// The player lacks credits or hydrogen: offers them for crystals, and goes on with what they are for.
class BuyMissingResourcesDialog : public ModalDialogBase {
 public:
  void InitDialog(int amount, bool isCredits, std::function<void()> cb, std::string_view itemAnalyticsName);

  N View() override;

 protected:
  void OnUpdate() override {}  // it does not give way
  bool IsFloatingDialog() const override { return false; }

 private:
  int GetPrice() const;
  void OnConfirmButtonClicked();

  int m_resourceAmountRequired = 0;
  bool m_isCredits = false;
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
