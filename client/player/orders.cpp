#include "client/player/orders.h"

static void Send(const Order& order) {
  const CommandRef command = order.Make();
  if (command && HUD::Instance->SendOrder(command) && order.Sent) order.Sent();
}

static void Pay(const Order& order) {
  HUD& hud = *HUD::Instance.Get();
  const auto send = [order] { Send(order); };
  if (order.Currency == HUD::Credits) hud.ConfirmBCSpend(order.Price, send, order.Item);
  else if (order.Currency == HUD::Hydrogen) hud.ConfirmFuelSpend(order.Price, send, order.Item);
  else if (hud.CheckForPremiumCurrencySpend(order.Price)) send();
}

static bool Check(const Order& order) {
  if (order.Currency == HUD::Crystals) return HUD::Instance->CheckForPremiumCurrencySpend(order.Price);
  const CommandRef command = order.Make();
  return command && HUD::Instance->CheckCommandValidity(*command);
}

void PlaceOrder(const Order& order) {
  if (order.CheckFirst && !Check(order)) return;
  if (order.Question.empty()) return Pay(order);
  HUD::Instance->ShowConfirmCurrencySpendDialog(order.Currency, order.Price, order.Seconds, order.Question,
                                                [order](std::string_view) { Pay(order); });
}
