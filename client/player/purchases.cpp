#include "client/player/purchases.h"

#include "base/clock.h"
#include "client/player/queries.h"
#include "client/ui/messages.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "net/client/clientapplication.h"

namespace {

struct Purchase {
  bool IsOrder = false;
  int Type = 0;
  std::vector<uint8_t> Purpose;
  double SentAt = Clock::The().Now;

  bool IsFor(const Purchase& other) const {
    return IsOrder == other.IsOrder && Type == other.Type && Purpose == other.Purpose;
  }
};
std::vector<Purchase> s_underWay;
std::array<int, 3> s_promised{};  // what was sent since the server last told the balances

/// Not everything that is refused is answered: nobody waits for ever.
const std::vector<Purchase>& GetUnderWay() {
  constexpr double longest = 10;  // seconds
  std::erase_if(s_underWay, [](const Purchase& purchase) { return Clock::The().Now > purchase.SentAt + longest; });
  return s_underWay;
}

bool IsUnderWay(const Purchase& purchase) {
  return std::ranges::any_of(GetUnderWay(), [&](const Purchase& other) { return other.IsFor(purchase); });
}

/// By all that it carries behind its price: that may change from one press to the next.
Purchase Describe(LogicCommand& order) {
  Writer whole, price;
  order.Io(whole);
  if (auto* const credits = dynamic_cast<LogicCreditsCostCommand*>(&order)) credits->LogicCreditsCostCommand::Io(price);
  if (auto* const crystals = dynamic_cast<LogicPremiumCurrencyCostCommand*>(&order))
    crystals->LogicPremiumCurrencyCostCommand::Io(price);
  return {true, order.GetCommandType(), {whole.m_bytes.begin() + ptrdiff_t(price.m_bytes.size()), whole.m_bytes.end()}};
}

void Promise(LogicCommand::Price price) {
  const auto currency = Currencies(price.Currency);
  const bool paysHydrogen =
      LocalPlayer()->TutorialManager.TutorialStep > LogicTutorialStepData::GetTutorialStepForConsumingFuel();
  if (currency == Hydrogen && !paysHydrogen) return;
  if (currency != Crystals) s_promised[Crystals] += GetPriceOfMissing(currency, price.Amount);
  s_promised[currency] += price.Amount;
}

}  // namespace

int GetSpendable(Currencies currency) {
  const LogicHumanPlayer& player = *LocalPlayer();
  const int stored = currency == Credits    ? player.EconomyManager.GetStoredBC()
                     : currency == Hydrogen ? player.EconomyManager.GetStoredFuel()
                                            : player.GetPremiumCurrency();
  return std::max(0, stored - s_promised[currency]);
}

int GetMissing(Currencies currency, int amount) { return std::max(0, amount - GetSpendable(currency)); }
int GetPriceOfMissing(Currencies currency, int amount) {
  const int missing = GetMissing(currency, amount);
  if (missing == 0) return 0;
  return currency == Credits ? Globals().GetNumPremiumCurrencyForBC(missing)
                             : Globals().GetNumPremiumCurrencyForFuel(missing);
}

bool IsAnythingUnderWay() { return !GetUnderWay().empty(); }
bool IsUnderWay(LogicCommand& order) { return IsUnderWay(Describe(order)); }

/// Ships may be sent as often as their player likes: only what costs credits or crystals waits.
void CountOrder(LogicCommand& order) {
  const LogicCommand::Price price = order.GetPrice();
  Promise(price);
  if (price.Amount > 0 && price.Currency != LogicCommand::Price::Hydrogen) s_underWay.push_back(Describe(order));
}

/// The steps of the tutorial need the credits. Orders have a check of their own.
void Buy(ClientToServerMessage& request, LogicCommand::Price price) {
  const bool isLed = Globals().EnableTutorialCommandLimiter && LocalPlayer()->TutorialManager.IsHardTutorialActive();
  if (isLed && price.Currency == LogicCommand::Price::Credits) return Refuse("TID_CMD_FAILED_TUTORIAL");
  Writer purpose;
  request.Io(purpose);
  const Purchase purchase{false, request.MessageType(), std::move(purpose.m_bytes)};
  if (IsUnderWay(purchase)) return;
  ClientApplication::Instance->SendMessageToServer(request);
  s_underWay.push_back(purchase);
  Promise(price);
}

/// Orders of a kind run one after the other. One that the server has refused no longer tells what it was for.
void OnOrderAnswered(const LogicCommand& order) {
  const auto answered = std::ranges::find_if(s_underWay, [&](const Purchase& purchase) {
    return purchase.IsOrder && purchase.Type == order.GetCommandType();
  });
  if (answered != s_underWay.end()) s_underWay.erase(answered);
}

void OnBalancesTold() {
  s_promised = {};
  std::erase_if(s_underWay, [](const Purchase& purchase) { return !purchase.IsOrder; });
}

void ForgetOrders() { std::erase_if(s_underWay, &Purchase::IsOrder); }
