#include <doctest/doctest.h>

#include "logic/commands/world/buildings.h"
#include "logic/commands/world/planets.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/ships/capitalship.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/login.h"
#include "tests/play/headlessclient.h"
#include "tests/play/orders.h"
#include "tests/play/testfolder.h"
#include "tests/soak/seed.h"

TEST_CASE("a new player's home runs in step for ten minutes") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  CHECK(client.App->IsNewAccount);
  client.App->EnsureCurrentSolarSystemIsSimulating();
  for (int second = 0; second < 600; second += 5) client.Play(5000);
  CHECK(client.App->CurrentSolarSystem->IsSimulating);
  CHECK(client.IsInStep(599));
}

/// Ten minutes under a stream of orders.
static void PlayRichHome(OrderGiver& giver, int seed) {
  CAPTURE(seed);
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", std::to_string(seed)});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  for (int i = 0; i < 300; ++i) {
    if (const CommandRef order = giver.Next(*client.App->CurrentSolarSystem, *client.App->m_localPlayer))
      client.App->SendClientCommand(order);
    client.Play(2000);
  }
  CHECK(client.IsInStep(599));
}

TEST_CASE("a rich home stays in step under all kinds of orders") {
  OrderGiver giver(5);
  for (int home = 1; home <= OrderGiver::MostHomes && !giver.GetMissing().empty(); ++home) PlayRichHome(giver, home);
  CHECK(giver.GetMissing() == "");
}

TEST_CASE("a client that differs is told so, the first value that does is named, and the step can be played again") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  client.Play(5000);
  client.Start();  // the home is recorded from here
  OrderGiver giver{5};
  for (int i = 0; i < 50; ++i) {
    if (const CommandRef order = giver.Next(*client.App->CurrentSolarSystem, *client.App->m_localPlayer))
      client.App->SendClientCommand(order);
    client.Play(2000);
  }
  const LogicSolarSystem& home = *client.App->CurrentSolarSystem;
  const int ship = (*home.SortedShips.begin()).ObjectID;
  server.Order(Text("hp ", home.SolarSystemID, " ", ship, " 44"));
  client.Play(1000);
  client.RunUntil([] { return false; });
  CHECK(client.Heard().LostConnections.front() == 104);
  CHECK(server.Stop() == 1);
  const auto report =
      std::ranges::find_if(server.Log, [](const std::string& line) { return line.starts_with("system "); });
  REQUIRE(report != server.Log.end());
  CHECK(report->ends_with(" = 44 server"));

  // Played again from its save, the home becomes what the client had: so the server was changed behind its back.
  LineProcess again;
  again.Start({GAMESERVER, "--play-again", folder.Path / "state/loststeps" / std::to_string(home.SolarSystemID)});
  CHECK(again.ReadLine("subtick ").ends_with("as the client"));
}

TEST_CASE("two hours away earn what two hours at home do, half of them at another speed") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient stays(folder.Path / "stays", server), leaves(folder.Path / "leaves", server);
  HeadlessClient* const clients[] = {&stays, &leaves};
  for (HeadlessClient* client : clients) client->Load();
  for (HeadlessClient* client : clients) client->LogIn();
  for (HeadlessClient* client : clients) {
    LogicSolarSystem& system = *client->App->CurrentSolarSystem;
    const LogicSpaceBuilding& modulator =
        *system.GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetTimeModulator());
    CHECK(client->App->SendClientCommand(std::make_shared<LogicCommandSetTimeModulatorActive>(modulator, true)));
    for (LogicCapitalShip& ship : system.SortedShips) {
      if (!ship.IsMiningFleet()) continue;
      const auto* field = system.GetClosestStaticObject<LogicAsteroidField>(ship.GetPosition());
      int price = 0;
      LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(ship, *field, 0, price);
      CHECK(client->App->SendClientCommand(std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, *field, price)));
    }
    const LogicPlanet& planet = *system.GetHomePlanet();  // it gives more from the second hour on
    CHECK(client->App->SendClientCommand(
        std::make_shared<LogicUpgradePlanetCommand>(planet, planet.GetNextUpgradeCost())));
  }
  stays.Play(60000);
  const int before = stays.App->m_localPlayer->EconomyManager.m_storedFuel;
  leaves.App->Shutdown();
  for (int minute = 0; minute < 120; ++minute) {
    stays.App->SendMessageToServer(LogicMessageKeepAlive());  // else the server thinks that nobody is there
    stays.App->WaitForConnection();
    server.Order("advance 60000");
  }
  for (HeadlessClient* client : clients) client->Load();
  for (HeadlessClient* client : clients) client->LogIn();
  const LogicHumanPlayer &here = *stays.App->m_localPlayer, &away = *leaves.App->m_localPlayer;
  CHECK(here.EconomyManager.m_storedFuel > before);
  CHECK(here.AchievementManager.TotalMineralsCollected > 0);
  CHECK(here.EconomyManager.m_StoredBC == away.EconomyManager.m_StoredBC);
  constexpr int oneDelivery = 200;
  CHECK(std::abs(here.EconomyManager.m_storedFuel - away.EconomyManager.m_storedFuel) <= oneDelivery);
  const auto getSecondsToShipments = [](const HeadlessClient& client) {
    return client.App->CurrentSolarSystem->GetNumSecondsForNextJobsRefresh();
  };
  CHECK(std::abs(getSecondsToShipments(stays) - getSecondsToShipments(leaves)) <= 10);
}

TEST_SUITE("soak" * doctest::skip()) {
  TEST_CASE("forty rich homes stay in step") {
    for (int home = 0; home < 40; ++home) {
      const int seed = GetFirstSeed(100) + home;
      OrderGiver giver{uint32_t(seed)};
      PlayRichHome(giver, seed);
    }
  }
}
