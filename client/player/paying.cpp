#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/player/spending.h"
#include "client/tutorial/section.h"
#include "client/ui/commondialogs.h"
#include "logic/players/humanplayer.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "net/client/clientapplication.h"

// Orders and what they cost. Only the server charges: until it tells what is left, the client counts what it has sent.

bool HUD::CheckCommandValidity(LogicCommand& cmd) {
  LogicHumanPlayer& player = *LocalPlayer();
  if (cmd.IsValidCommandForPlayer(player) && cmd.IsValidCommandForSolarSystem(*CurrentSolarSystem(), player.Id))
    return true;
  const std::string_view reason = cmd.ErrorTID.empty() ? "TID_CMD_FAILED_GENERIC" : std::string_view(cmd.ErrorTID);
  MessageManager.AddHUDMessage(Loc(reason, cmd.ErrorStringParam1), true);
  return false;
}

bool HUD::SendOrder(const CommandRef& order) {
  if (!ClientApplication::Instance->SendClientCommand(order)) return false;
  if (TutorialSection::Instance) TutorialSection::Instance->CloseForActionComplete();
  if (const auto* command = dynamic_cast<LogicCreditsCostCommand*>(order.get()))
    m_promised[Credits] += command->m_creditCost;
  if (const auto* command = dynamic_cast<LogicPremiumCurrencyCostCommand*>(order.get()))
    m_promised[Crystals] += command->m_premiumCurrencyCost;
  const auto* const command = dynamic_cast<LogicFuelCostCommand*>(order.get());
  const bool paysHydrogen =
      LocalPlayer()->TutorialManager.TutorialStep > LogicTutorialStepData::GetTutorialStepForConsumingFuel();
  if (command && paysHydrogen) m_promised[Hydrogen] += command->m_fuelCost;
  return true;
}

void HUD::OnLocalPlayerRefreshed() {
  m_promised = {};
  RefreshPlayerInfo();
}

int HUD::GetSpendable(Currency currency) const {
  const LogicHumanPlayer& player = *LocalPlayer();
  const int stored = currency == Credits    ? player.EconomyManager.GetStoredBC()
                     : currency == Hydrogen ? player.EconomyManager.GetStoredFuel()
                                            : player.GetPremiumCurrency();
  return std::max(0, stored - m_promised[currency]);
}

void HUD::ConfirmSpend(Currency currency, int amount, SimpleCallback cb, std::string_view itemAnalyticsName) {
  const int missing = amount - GetSpendable(currency);
  if (amount <= 0 || missing <= 0) return cb();
  UILayers::Instance->GetBlockingLayer().AddObject<BuyMissingResourcesDialog>()->InitDialog(
      missing, currency == Credits, std::move(cb), itemAnalyticsName);
}

void HUD::ConfirmBCSpend(int bcAmount, SimpleCallback cb, std::string_view itemAnalyticsName) {
  ConfirmSpend(Credits, bcAmount, std::move(cb), itemAnalyticsName);
}

void HUD::ConfirmFuelSpend(int fuelAmount, SimpleCallback cb, std::string_view itemAnalyticsName) {
  ConfirmSpend(Hydrogen, fuelAmount, std::move(cb), itemAnalyticsName);
}

void HUD::ShowConfirmCurrencySpendDialog(int resourceType, int resourceAmount, int timeInSeconds, std::string_view text,
                                         DialogConfirmCallback callback, std::string_view titleTID) {
  if (LocalPlayer()->TutorialManager.IsAnyTutorialActive()) {
    if (callback) callback("");
    return;
  }
  UILayers::Instance->GetBlockingLayer().AddObject<ConfirmCurrencySpendDialog>()->InitConfirmDialog(
      resourceType, resourceAmount, timeInSeconds, text, std::move(callback), titleTID);
}

bool HUD::CheckForPremiumCurrencySpend(int pcAmount) {
  if (GetSpendable(Crystals) >= pcAmount) return true;
  UILayers::Instance->GetBlockingLayer().AddObject<NotEnoughCrystalsDialog>();
  return false;
}
