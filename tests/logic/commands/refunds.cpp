#include <doctest/doctest.h>

#include "logic/commands/commandmanager.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/missions/home.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/solarsystem.h"
#include "tests/logic/role.h"
#include "tests/logic/ships/homestar.h"
#include "tests/play/orders.h"

/// Settles accounts when an order has run or has failed.
struct Cashier : LogicSolarSystemListener {
  explicit Cashier(LogicHumanPlayer& player) : Player(player) {}
  LogicHumanPlayer& Player;

  void PostProcessCommand(LogicCommand& cmd, bool succeeded) override {
    if (cmd.NeedsPlayerPostProcess()) cmd.PostProcessForPlayer(Player, succeeded);
  }
};

static void MakeRich(LogicHumanPlayer& player) {
  player.Id = 5;
  player.HomeSolarSystemId = 77;
  player.EconomyManager.LoadDefault();
  player.EconomyManager.SetBCIncomeForSolarSystem(77, 0, 100000000, 0, 1000000, 0, 0);
  player.TutorialManager.TutorialStep = int(LogicDataTables::Instance->m_lstTutorialData.size());
  player.XPManager.AddXP(1000000);
  player.AddPremiumCurrency(1000000);
  for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
    player.TechManager.m_moduleInfos[module.m_dataIndex] = {};
}

/// All that is kept of a player, but for the hydrogen that he has spent today: refunds do not count there.
static std::vector<uint8_t> Save(LogicHumanPlayer& player) {
  std::vector<int>& spent = player.EconomyManager.HydrogenSpendPerDayReport.StoredNumbersPerPeriod;
  const std::vector<int> before = std::exchange(spent, {});
  const std::vector<uint8_t> save = player.SaveToFB(true);
  spent = before;
  return save;
}

TEST_CASE("an order that fails leaves the player as he was, whoever refuses it and whenever") {
  const TestClock clock(1000000);
  LogicHumanPlayer player;
  MakeRich(player);
  LogicSolarSystem home(77), elsewhere(78);
  HomeSystem::CreateRich(home, player.CreateNewPlayerInfo(), 1000, 1);
  for (LogicCapitalShip& ship : home.SortedShips) ship.UpgradeToLevel(3);

  OrderGiver giver(1);
  for (int subtick = 0; subtick < 20000; ++subtick) {
    home.Subtick();
    if (subtick % 40 != 0) continue;
    const CommandRef order = giver.Next(home, player);
    if (!order) continue;
    CAPTURE(order->GetCommandType());
    const ServerRole server;
    const auto pay = [&](LogicHumanPlayer& payer) {
      CommandRef received = Transmit(order);
      return received->IsValidCommandForPlayer(payer) ? received : nullptr;
    };
    const auto failsIn = [&](LogicSolarSystem& system, LogicHumanPlayer& payer) {
      Cashier cashier(payer);
      system.Listener = &cashier;
      const std::vector<uint8_t> before = Save(payer);
      const CommandRef paid = pay(payer);
      const bool hasFailed = !paid || !system.m_commandManager->ExecuteCommand(paid, subtick);
      if (hasFailed) REQUIRE(Save(payer) == before);
      system.Listener = nullptr;
      return hasFailed;
    };
    // Crystals have to help now and then.
    player.EconomyManager.m_StoredBC = player.EconomyManager.m_storedFuel = subtick % 120 == 0 ? 10 : 1000000;
    LogicHumanPlayer poor;
    poor.LoadFromFB(player.SaveToFB(true));
    poor.EconomyManager.m_StoredBC = poor.EconomyManager.m_storedFuel = 1;
    poor.SpendPremiumCurrencyAmount(poor.GetPremiumCurrency() - 1);
    CHECK(failsIn(elsewhere, poor));
    CHECK(failsIn(elsewhere, player));
    CHECK(!failsIn(home, player));
    failsIn(home, player);  // where the first has overtaken it
  }
  for (const auto& [type, count] : giver.Given) {
    CAPTURE(type);
    CHECK((count > 0 || type == 88));  // no rocket of a home can be redirected
  }
}

TEST_CASE("a route that is taken back is paid back, leg by leg") {
  const ServerRole server;
  LogicHumanPlayer player;
  MakeRich(player);
  Cashier cashier(player);
  HomeStar star;
  star.Listener = &cashier;
  star.HexGrid.ForceEverythingVisible();
  LogicCapitalShip& ship = star.AddShip("Transport", star.AddPlanet({0, 3000}));
  ship.OwnerPlayerId = player.Id;
  const LogicPlanet &near = star.AddPlanet({3000, 3000}), &far = star.AddPlanet({9000, 3000});
  std::vector<int> hydrogen;
  const auto give = [&](CommandRef order) {
    hydrogen.push_back(player.EconomyManager.m_storedFuel);
    order->m_playerId = player.Id;
    REQUIRE(order->IsValidCommandForPlayer(player));
    REQUIRE(star.m_commandManager->ExecuteCommand(order, 0));
  };
  for (const LogicPlanet* stop : {&near, &far}) {
    int price = 0;
    LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(ship, *stop, 0, price);
    give(std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, *stop, price));
  }
  give(std::make_shared<LogicCancelWaypointsCommand>(ship));
  give(std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, far, hydrogen[1] - hydrogen[2]));
  give(std::make_shared<LogicCommandFleetCancelDepart>(ship));
  CHECK((hydrogen[0] > hydrogen[1] && hydrogen[1] > hydrogen[2]));
  CHECK((hydrogen[3] == hydrogen[1] && hydrogen[4] == hydrogen[2]));
  CHECK(player.EconomyManager.m_storedFuel == hydrogen[0]);
  CHECK((!ship.IsMoving() && ship.GetWaypointTravelComponent()->m_waypoints.empty()));
}
