#include "logic/commands/world/planets.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/planet.h"
#include "net/messages/requests/social.h"
#include "net/messages/requests/stars.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

/// A miner works, a planet grows, and a battleship is left behind in a red star.
static int64_t LeaveMuchBehind(const Pilot& pilot) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  pilot.Say(LogicMessageSearchForRedStar());
  pilot.PlayUntil([&] { return pilot.Player().RedStarManager.CurrentStarId != 0; });
  const int64_t star = pilot.Player().RedStarManager.CurrentStarId;
  LogicSpaceBuilding& scanner = pilot.FindBuilding(tables.GetRedStarScanner());
  pilot.Send(tables.GetBattleship(), scanner);
  pilot.Jump({pilot.FindShip(tables.GetBattleship())}, scanner, star);
  pilot.PlayUntil([&] { return !pilot.FindShip(tables.GetBattleship()); });
  pilot.Visit(star);
  pilot.PlayUntil([&] { return pilot.FindShip(tables.GetBattleship()); });
  pilot.Send(tables.GetBattleship(), *pilot.System().GetClosestStaticObject<LogicPlanet>({0, 0}));
  pilot.PlayUntil([&] { return !pilot.System().HasKorvathPresence(); });
  pilot.Visit(pilot.Player().HomeSolarSystemId);

  const LogicCapitalShip& miner = *pilot.FindShip(tables.GetMinerShip());
  pilot.Order(
      pilot.GetOrderToMove(miner, *pilot.System().GetClosestStaticObject<LogicAsteroidField>(miner.GetPosition())));
  for (LogicStaticObject& object : pilot.System().SortedStaticObjects)
    if (auto* planet = dynamic_cast<LogicPlanet*>(&object); planet && planet->OwnerPlayerId == pilot.Player().Id) {
      pilot.Order(std::make_shared<LogicUpgradePlanetCommand>(*planet, planet->GetNextUpgradeCost()));
      break;
    }
  pilot.Client.Play(1000);
  return star;
}

static void ComeBackLater(HeadlessClient& client, ServerProcess& server, int seconds) {
  server.Stop();
  server.Restart(seconds * 1000);
  client.Link = server.Settings;
  client.Start();
  client.Play(1000);
}

TEST_CASE("who comes back reads what has happened, until he has closed it") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--objectives", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  const int64_t star = LeaveMuchBehind(pilot);
  const std::string starName = pilot.Player().RedStarManager.StarName;
  const int hydrogen = pilot.Player().EconomyManager.GetStoredFuel();
  const int incomePerHour = pilot.Player().EconomyManager.TotalFuelChangePerHr;  // until the planet is done
  const int secondsToIncome = pilot.Player().EconomyManager.Client_GetSecondsRemainingForHourlyDrop();
  CHECK(client.Heard().OfflineReports == 0);

  constexpr int away = 7261, hour = 3600;
  const int hoursPaid = 1 + (away - secondsToIncome) / hour;
  ComeBackLater(client, server, away);
  for (int i = 0; i < 2; ++i) {
    CHECK(client.Heard().OfflineReports == 1);
    const LogicOfflinePlayerReport& report = pilot.Player().OfflineReport;
    CHECK(report.SecondsSinceLastLogin == away + 10 * i);
    CHECK(report.MineralsCollected > 0);
    const LogicEconomyManager& now = pilot.Player().EconomyManager;
    CHECK(now.GetStoredFuel() == hydrogen + report.MineralsCollected + hoursPaid * incomePerHour);
    CHECK(report.SupernovaStarId == star);
    CHECK(report.SupernovaStarName == starName);
    CHECK(report.SupernovaStarScore == pilot.Player().RedStarManager.LastStarScore);
    REQUIRE(report.ShipLostInfos.size() == 1);
    CHECK(report.ShipLostInfos[0].StarName == starName);
    CHECK(report.ShipLostInfos[0].StarType == 1);
    CHECK(report.PlanetUpgradeInfos.size() == 1);
    if (i == 0) ComeBackLater(client, server, 10);
  }

  pilot.Say(LogicMessageConfirmOfflineReportSeen());
  pilot.PlayUntil([&] { return pilot.Player().OfflineReport.SupernovaStarId == 0; }, 10);
  ComeBackLater(client, server, 0);
  CHECK(client.Heard().OfflineReports == 0);
}

TEST_CASE("a miner refills the storage that its owner found full, load after load, while he is away again") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  ComeBackLater(client, server, 20 * 86400);
  const Pilot pilot{client};
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto isFull = [&] {
    return pilot.Player().EconomyManager.GetStoredFuel() == pilot.Player().EconomyManager.MaxFuelStorage;
  };
  CHECK(isFull());
  const LogicCapitalShip& traveller = *pilot.FindShip(tables.GetBattleship());
  for (int i = 0; i < 4; ++i)  // to and fro
    for (const auto* row : {tables.GetWhiteStarScanner(), tables.GetDiplomacyCenter()}) {
      pilot.Order(pilot.GetOrderToMove(traveller, pilot.FindBuilding(row)));
      client.Play(1000);
    }
  const LogicCapitalShip& miner = *pilot.FindShip(tables.GetMinerShip());
  pilot.Order(
      pilot.GetOrderToMove(miner, *pilot.System().GetClosestStaticObject<LogicAsteroidField>(miner.GetPosition())));
  client.Play(1000);
  CHECK(!isFull());
  ComeBackLater(client, server, 4 * 3600);
  CHECK(isFull());
}
