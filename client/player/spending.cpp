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

static int GetSpendable(Currencies currency) {
  const LogicHumanPlayer& player = *LocalPlayer();
  const int stored = currency == Credits    ? player.EconomyManager.GetStoredBC()
                     : currency == Hydrogen ? player.EconomyManager.GetStoredFuel()
                                            : player.GetPremiumCurrency();
  return std::max(0, stored - s_promised[currency]);
}

/// What the player lacks of credits or hydrogen, and what it costs in crystals.
static int GetMissing(Currencies currency, int amount) { return std::max(0, amount - GetSpendable(currency)); }
static int GetPriceOfMissing(Currencies currency, int amount) {
  const int missing = GetMissing(currency, amount);
  if (missing == 0) return 0;
  return currency == Credits ? Globals().GetNumPremiumCurrencyForBC(missing)
                             : Globals().GetNumPremiumCurrencyForFuel(missing);
}

void CountPromised(const LogicCommand& order) {
  const LogicCommand::Price price = order.GetPrice();
  const auto currency = Currencies(price.Currency);
  const bool paysHydrogen =
      LocalPlayer()->TutorialManager.TutorialStep > LogicTutorialStepData::GetTutorialStepForConsumingFuel();
  if (currency == Hydrogen && !paysHydrogen) return;
  if (currency != Crystals) s_promised[Crystals] += GetPriceOfMissing(currency, price.Amount);
  s_promised[currency] += price.Amount;
}

static void ConfirmSpend(Currencies currency, int amount, std::function<void()> cb,
                         std::string_view itemAnalyticsName) {
  if (GetMissing(currency, amount) == 0) return cb();
  UILayers::Instance->GetBlockingLayer().AddObject<BuyMissingResourcesDialog>()->InitDialog(
      currency, amount, std::move(cb), itemAnalyticsName);
}

void ConfirmBCSpend(int bcAmount, std::function<void()> cb, std::string_view itemAnalyticsName) {
  ConfirmSpend(Credits, bcAmount, std::move(cb), itemAnalyticsName);
}

void ConfirmFuelSpend(int fuelAmount, std::function<void()> cb, std::string_view itemAnalyticsName) {
  ConfirmSpend(Hydrogen, fuelAmount, std::move(cb), itemAnalyticsName);
}

void ShowConfirmCurrencySpendDialog(int resourceType, int resourceAmount, int timeInSeconds, std::string_view text,
                                    ModalDialogBase::DialogConfirmCallback callback, bool asksAlways) {
  if (!asksAlways && LocalPlayer()->TutorialManager.IsAnyTutorialActive()) {
    if (callback) callback("");
    return;
  }
  UILayers::Instance->GetBlockingLayer().AddObject<ConfirmCurrencySpendDialog>()->InitConfirmDialog(
      resourceType, resourceAmount, timeInSeconds, text, std::move(callback));
}

bool CheckForPremiumCurrencySpend(int pcAmount) {
  if (GetSpendable(Crystals) >= pcAmount) return true;
  UILayers::Instance->GetBlockingLayer().AddObject<NotEnoughCrystalsDialog>();
  return false;
}

// The offer to buy what is missing

N BuyMissingResourcesDialog::View() {
  N price = row(gap(), IconText("icons/crystals", m_price), gap()).pad(0, 16);
  N buy = Button("TID_UI_BUY", "green", [this] { OnConfirmButtonClicked(); }).name("buy");
  return Window("", txt().wrap().pad(0, 12).as(m_description), std::move(price), std::move(buy));
}

void BuyMissingResourcesDialog::InitDialog(Currencies currency, int amountRequired, std::function<void()> cb,
                                           std::string_view itemAnalyticsName) {
  m_currency = currency;
  m_resourceAmountRequired = amountRequired;
  m_cb = std::move(cb);
  m_itemToBuyAnalyticsName = itemAnalyticsName;
  TitleField.SetTextId(currency == Credits ? "TID_MISSING_RES_DLG_NOT_ENOUGH_CR_TITLE"
                                           : "TID_MISSING_RES_DLG_NOT_ENOUGH_FUEL_TITLE");
  OnUpdate();
}

/// Other orders may have gone before this one since it asked.
void BuyMissingResourcesDialog::OnUpdate() {
  const bool isCredits = m_currency == Credits;
  const std::string text =
      Loc(isCredits ? "TID_MISSING_RES_DLG_BUY_MISSING_CR" : "TID_MISSING_RES_DLG_BUY_MISSING_FUEL",
          Amount(GetMissing(m_currency, m_resourceAmountRequired)));
  m_description.SetText(ReplaceColorBlock(ReplaceSingleQuotesWithDoubleQuotes(text),
                                          FindColour(isCredits ? "YellowPreset_Light" : "PurplePreset_Light")));
  m_shownPrice = GetPriceOfMissing(m_currency, m_resourceAmountRequired);
  m_price.SetText(Amount(m_shownPrice));
}

void BuyMissingResourcesDialog::OnConfirmButtonClicked() {
  if (Closing) return;
  if (CheckForPremiumCurrencySpend(m_shownPrice)) {
    GameAnalytics::OnCrystalsSpent((m_currency == Credits ? "cr_" : "hy_") + m_itemToBuyAnalyticsName, m_shownPrice);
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
