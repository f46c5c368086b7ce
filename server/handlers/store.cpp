#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/storedata.h"
#include "server/gameserver.h"
#include "server/handlers.h"

// What crystals buy, and the crystals that are a gift.

/// The balances may have moved since he saw the price: he gets and pays what is right now.
static void Handle(Player& player, LogicMessageBuyStoreItem& m) {
  LogicHumanPlayer& data = player.Data;
  const int credits = m.GetNumCreditsToPurchase(data), hydrogen = credits > 0 ? 0 : m.GetNumFuelToPurchase(data);
  if (!data.SpendPremiumCurrencyAmount(m.GetNumPremiumCurrencyRequiredForPurchase(data))) return;
  data.EconomyManager.AddBC(credits, true, false, false);
  data.EconomyManager.AddFuel(hydrogen, true, false, false);
  player.Push();
}

static void Handle(Player& player, LogicMessageBuyFreeCrystalShipmentsPack&) {
  constexpr int secondsPerDay = 86400;
  auto shipments = std::make_shared<LogicCommandSetCrystalShipments>();
  shipments->m_playerId = player.Data.Id;
  shipments->NumDays = LogicDataTables::Instance->GetCrystalShipmentPack()->CrystalShipmentNumDays;
  player.Data.ClaimedDec18CrystalShipmentPack = true;
  player.Data.BoosterPackExpireTime = LogicTime::GetFutureTimestamp(shipments->NumDays * secondsPerDay);
  player.Server.FindHome(player)->Schedule(shipments);
  player.Push();
}

static const Topic s_topic(HandleMessage<Player>);
