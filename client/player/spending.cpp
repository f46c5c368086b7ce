/*
 * Stands between a wish to spend and the action that it pays for. ConfirmSpend runs the callback
 * at once when nothing is missing, and otherwise hands it to BuyMissingResourcesDialog, which runs
 * it after checking the crystals. If those are short too, NotEnoughCrystalsDialog opens and the
 * callback is dropped. ConfirmCurrencySpendDialog is a separate way: it only asks, and returns the
 * answer through its own callback.
 */
#include "client/player/spending.h"

#include "client/player/analytics.h"
#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/ui/commondialogs.h"
#include "client/ui/layer.h"
#include "client/ui/pieces.h"
#include "logic/players/humanplayer.h"

static void ConfirmSpend(Currencies currency, int amount, std::function<void()> cb,
                         std::string_view itemAnalyticsName) {
  // While planning, the callback runs even if the stock is too small, since payment comes later.
  // It runs inside this call, so the caller must be ready for it before asking.
  if (IsPlanning() || GetMissing(currency, amount) == 0) return cb();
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
  // An active tutorial answers yes for the player, with an empty string as the argument, unless
  // the caller insists on the question.
  if (!asksAlways && LocalPlayer()->TutorialManager.IsAnyTutorialActive()) {
    if (callback) callback("");
    return;
  }
  UILayers::Instance->GetBlockingLayer().AddObject<ConfirmCurrencySpendDialog>()->InitConfirmDialog(
      resourceType, resourceAmount, timeInSeconds, text, std::move(callback));
}

// Only compares and reports: no crystals are taken here. On false the player has already been
// told, so callers need no message of their own.
bool CheckForPremiumCurrencySpend(int pcAmount) {
  if (GetSpendable(Crystals) >= pcAmount) return true;
  UILayers::Instance->GetBlockingLayer().AddObject<NotEnoughCrystalsDialog>();
  return false;
}

// The question

N ConfirmCurrencySpendDialog::View() {
  // The first icon only fills the place until InitConfirmDialog sets the right one.
  N price = row(img(c_resources[0].Icon, 56).as(m_logo), txt("", "number").size(48).as(m_amount)).gap(16);
  N time = row(img("icons/time", 44).tint("mist"), txt("", "number").as(m_time)).gap(12);
  N sum = row(gap(), price.as(m_price), time.as(m_timeArea), gap()).gap(64).pad(0, 16);
  N no = Button("TID_UI_CANCEL", "edge", [this] { OnCancelled(); });
  N yes = PurchaseGuard::Around(Button("TID_OK", "green", [this] { OnConfirm(); })).name("yes").as(m_yes);
  return Window("", txt().wrap().pad(0, 12).as(m_text), std::move(sum), Answers(std::move(no), std::move(yes)));
}

void ConfirmCurrencySpendDialog::InitConfirmDialog(int resourceType, int resourceAmount, int timeInSeconds,
                                                   std::string_view text, DialogConfirmCallback cb) {
  TitleField.SetTextId("TID_CONFIRM_DLG_TITLE");
  m_text.SetText(text);
  OnDialogConfirm = std::move(cb);
  m_amount.SetText(Amount(resourceAmount));
  m_price.Show(resourceAmount > 0);
  m_time.SetText(Duration(timeInSeconds));
  m_timeArea.Show(timeInSeconds > 0);
  if (resourceType == Hydrogen) PurchaseGuard::SetPurchase(m_yes, "");
  // The type comes as a plain int and is used as an index below, so it is checked first. A type
  // such as 3 or -1 shows the amount without a logo and in its usual colour.
  const bool isKnown = resourceType >= 0 && resourceType < 3;
  m_logo.Show(isKnown);
  if (!isKnown) return;
  m_logo.SetLook(c_resources[resourceType].Icon);
  m_amount.SetInk(FindColour(c_resources[resourceType].Ink));
}

// The offer to buy what is missing

N BuyMissingResourcesDialog::View() {
  N price = row(gap(), IconText("icons/crystals", m_price), gap()).pad(0, 16);
  N buy = PurchaseGuard::Around(Button("TID_UI_BUY", "green", [this] { OnConfirmButtonClicked(); })).name("buy");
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
  // Fills in text and price at once, so that m_shownPrice is already right if the button is
  // pressed before the next update.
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
  // The price is kept as shown, so that the check and the report on confirming use the number that
  // the player saw. If his stock grows while the dialog is open, both the missing amount and this
  // price are worked out again.
  m_shownPrice = GetPriceOfMissing(m_currency, m_resourceAmountRequired);
  m_price.SetText(Amount(m_shownPrice));
}

void BuyMissingResourcesDialog::OnConfirmButtonClicked() {
  // A second press while the dialog closes would otherwise run the callback twice.
  if (Closing) return;
  // The dialog closes in either case. When crystals are short, the message about them is opened
  // first and m_cb never runs, so the player has to start the order again.
  if (CheckForPremiumCurrencySpend(m_shownPrice)) {
    GameAnalytics::OnCrystalsSpent((m_currency == Credits ? "cr_" : "hy_") + m_itemToBuyAnalyticsName, m_shownPrice);
    m_cb();
  }
  OnConfirm();
}

N NotEnoughCrystalsDialog::View() {
  N store = Button("icons/crystals", "TID_UI_STORE", "green", [this] {
    // Closes this dialog before the link is followed, and does without the store if no handler is
    // set.
    OnCancelled();
    if (FollowLink) FollowLink("__store");
  });
  return Window("TID_SHIPMENT_CRYSTALS", txt("TID_NOT_ENOUGH_CRYSTALS").wrap().pad(0, 12), std::move(store));
}
