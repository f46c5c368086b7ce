#include <doctest/doctest.h>

#include "logic/commands/commandmanager.h"
#include "logic/core/datatables.h"
#include "logic/missions/home.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/solarsystem.h"
#include "tests/logic/role.h"
#include "tests/play/orders.h"

TEST_CASE("an order that fails in the end leaves the player as he was, also when crystals had to help") {
  const TestClock clock(1000000);
  LogicHumanPlayer player;
  player.Id = 5;
  player.HomeSolarSystemId = 77;
  player.EconomyManager.LoadDefault();
  player.EconomyManager.SetBCIncomeForSolarSystem(77, 0, 100000000, 0, 1000000, 0, 0);
  player.TutorialManager.TutorialStep = int(LogicDataTables::Instance->m_lstTutorialData.size());
  player.XPManager.AddXP(1000000);
  player.AddPremiumCurrency(1000000);
  for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
    player.TechManager.m_moduleInfos[module.m_dataIndex] = {};

  LogicSolarSystem home(77);
  HomeSystem::CreateRich(home, player.CreateNewPlayerInfo(), 1000, 1);
  const auto getBalance = [&] {
    return std::vector{player.EconomyManager.m_StoredBC, player.EconomyManager.m_storedFuel,
                       player.GetPremiumCurrency()};
  };
  OrderGiver giver(1);
  for (int subtick = 0; subtick < 40000; ++subtick) {
    home.Subtick();
    if (subtick % 100 != 0) continue;
    const CommandRef order = giver.Next(home, player);
    if (!order) continue;
    {
      const ServerRole server;
      player.EconomyManager.m_StoredBC = player.EconomyManager.m_storedFuel = subtick % 300 == 0 ? 10 : 1000000;
      const CommandRef received = Transmit(order);
      const std::vector<int> before = getBalance();
      CAPTURE(order->GetCommandType());
      REQUIRE(received->IsValidCommandForPlayer(player));
      if (received->NeedsPlayerPostProcess()) received->PostProcessForPlayer(player, false);
      REQUIRE(getBalance() == before);
    }
    home.m_commandManager->ExecuteCommand(order, subtick);
  }
  CHECK(std::ranges::count_if(giver.Given, [](const auto& kind) { return kind.second > 0; }) > 20);
}
