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

bool SendOrder(const CommandRef& order) {
  if (!ClientApplication::Instance->SendClientCommand(order)) return false;
  if (OnOrderSent) OnOrderSent();
  CountPromised(*order);
  return true;
}

static void Send(const Order& order) {
  const CommandRef command = order.Make();
  if (command && SendOrder(command) && order.Sent) order.Sent();
}

static void Pay(const Order& order) {
  if (order.IsAgreed) return Send(order);
  const auto send = [order] { Send(order); };
  if (order.Currency == Credits) ConfirmBCSpend(order.Price, send, order.Item);
  else if (order.Currency == Hydrogen) ConfirmFuelSpend(order.Price, send, order.Item);
  else if (CheckForPremiumCurrencySpend(order.Price)) send();
}

static bool Check(const Order& order) {
  if (order.Currency == Crystals) return CheckForPremiumCurrencySpend(order.Price);
  const CommandRef command = order.Make();
  return command && CheckCommandValidity(*command);
}

void PlaceOrder(const Order& order) {
  if (order.CheckFirst && !Check(order)) return;
  if (order.Question.empty()) return Pay(order);
  ShowConfirmCurrencySpendDialog(
      order.Currency, order.Price, order.Seconds, order.Question, [order](std::string_view) { Pay(order); },
      order.AsksAlways);
}
