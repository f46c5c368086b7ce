#include "client/player/spending.h"

#include "client/player/analytics.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/layer.h"
#include "client/ui/pieces.h"
#include "logic/commands/command.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/tutorial/tutorialstepdata.h"

static std::array<int, 3> s_promised{};  // what orders cost that were sent since the server last sent the player

void ForgetPromised() { s_promised = {}; }

void CountPromised(const LogicCommand& order) {
  if (const auto* command = dynamic_cast<const LogicCreditsCostCommand*>(&order))
    s_promised[Credits] += command->m_creditCost;
  if (const auto* command = dynamic_cast<const LogicPremiumCurrencyCostCommand*>(&order))
    s_promised[Crystals] += command->m_premiumCurrencyCost;
  const auto* const command = dynamic_cast<const LogicFuelCostCommand*>(&order);
  const bool paysHydrogen =
      LocalPlayer()->TutorialManager.TutorialStep > LogicTutorialStepData::GetTutorialStepForConsumingFuel();
  if (command && paysHydrogen) s_promised[Hydrogen] += command->m_fuelCost;
}

static int GetSpendable(Currencies currency) {
  const LogicHumanPlayer& player = *LocalPlayer();
  const int stored = currency == Credits    ? player.EconomyManager.GetStoredBC()
                     : currency == Hydrogen ? player.EconomyManager.GetStoredFuel()
                                            : player.GetPremiumCurrency();
  return std::max(0, stored - s_promised[currency]);
}

static void ConfirmSpend(Currencies currency, int amount, std::function<void()> cb,
                         std::string_view itemAnalyticsName) {
  const int missing = amount - GetSpendable(currency);
  if (amount <= 0 || missing <= 0) return cb();
  UILayers::Instance->GetBlockingLayer().AddObject<BuyMissingResourcesDialog>()->InitDialog(
      missing, currency == Credits, std::move(cb), itemAnalyticsName);
}

void ConfirmBCSpend(int bcAmount, std::function<void()> cb, std::string_view itemAnalyticsName) {
  ConfirmSpend(Credits, bcAmount, std::move(cb), itemAnalyticsName);
}

void ConfirmFuelSpend(int fuelAmount, std::function<void()> cb, std::string_view itemAnalyticsName) {
  ConfirmSpend(Hydrogen, fuelAmount, std::move(cb), itemAnalyticsName);
}

void ShowConfirmCurrencySpendDialog(int resourceType, int resourceAmount, int timeInSeconds, std::string_view text,
                                    ModalDialogBase::DialogConfirmCallback callback, std::string_view titleTID) {
  if (LocalPlayer()->TutorialManager.IsAnyTutorialActive()) {
    if (callback) callback("");
    return;
  }
  UILayers::Instance->GetBlockingLayer().AddObject<ConfirmCurrencySpendDialog>()->InitConfirmDialog(
      resourceType, resourceAmount, timeInSeconds, text, std::move(callback), titleTID);
}

bool CheckForPremiumCurrencySpend(int pcAmount) {
  if (GetSpendable(Crystals) >= pcAmount) return true;
  UILayers::Instance->GetBlockingLayer().AddObject<NotEnoughCrystalsDialog>();
  return false;
}

// What he lacks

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
  if (CheckForPremiumCurrencySpend(price)) {
    GameAnalytics::OnCrystalsSpent((m_isCredits ? "cr_" : "hy_") + m_itemToBuyAnalyticsName, price);
    m_cb();
  }
  OnConfirm();
}

N NotEnoughCrystalsDialog::View() {
  N store = Button("icons/crystals", "TID_UI_STORE", "green", [this] {
    OnCancelled();
    if (FollowLink) FollowLink("__store");
  });
  return Window("TID_SHIPMENT_CRYSTALS", txt("TID_NOT_ENOUGH_CRYSTALS").wrap().pad(0, 12), std::move(store));
}
