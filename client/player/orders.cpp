#include "client/player/orders.h"

#include "client/ui/messages.h"
#include "client/ui/texts.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"

bool CheckCommandValidity(LogicCommand& cmd) {
  LogicHumanPlayer& player = *LocalPlayer();
  if (cmd.IsValidCommandForPlayer(player) && cmd.IsValidCommandForSolarSystem(*CurrentSolarSystem(), player.Id))
    return true;
  const std::string_view reason = cmd.ErrorTID.empty() ? "TID_CMD_FAILED_GENERIC" : std::string_view(cmd.ErrorTID);
  AddHUDMessage(Loc(reason, cmd.ErrorStringParam1), true);
  return false;
}

/// What is planned is paid when it is due.
bool SendOrder(const CommandRef& order) {
  if (IsUnderWay(*order) || !ClientApplication::Instance->SendClientCommand(order)) return false;
  if (OnOrderSent) OnOrderSent();
  if (!IsPlanning()) CountOrder(*order);
  return true;
}

static void Send(const Order& order) {
  const CommandRef command = order.Make();
  if (command && SendOrder(command) && order.Sent) order.Sent();
}

/// A price that has risen while the player was asked is asked for anew.
static bool HasRisen(const Order& order, int price) {
  const CommandRef now = order.Make();
  return now && now->GetPrice().Amount > price;
}

static void Pay(const Order& order) {
  const CommandRef command = order.Make();
  if (!command) return;
  const auto [currency, amount] = command->GetPrice();
  const auto send = [order, price = amount] { HasRisen(order, price) ? Pay(order) : Send(order); };
  if (order.IsAgreed) send();
  else if (currency == LogicCommand::Price::Credits) ConfirmBCSpend(amount, send, order.Item);
  else if (currency == LogicCommand::Price::Hydrogen) ConfirmFuelSpend(amount, send, order.Item);
  else if (CheckForPremiumCurrencySpend(amount)) send();
}

static bool Check(LogicCommand& command) {
  const auto [currency, amount] = command.GetPrice();
  return currency == LogicCommand::Price::Crystals ? CheckForPremiumCurrencySpend(amount)
                                                   : CheckCommandValidity(command);
}

void PlaceOrder(const Order& order) {
  const CommandRef command = order.Make();
  if (!command || IsUnderWay(*command) || (order.CheckFirst && !Check(*command))) return;
  if (order.Question.empty()) return Pay(order);
  const auto [currency, amount] = command->GetPrice();
  const auto pay = [order, price = amount](std::string_view) {
    HasRisen(order, price) ? PlaceOrder(order) : Pay(order);
  };
  ShowConfirmCurrencySpendDialog(currency, amount, order.Seconds, order.Question, pay, order.AsksAlways);
}
