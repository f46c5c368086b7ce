#include <doctest/doctest.h>

#include "logic/commands/cargo/shipments.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/moduledata.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/stars.h"
#include "tests/play/headlessclient.h"
#include "tests/play/testfolder.h"

namespace {

/// What a client sees and does on a mission.
struct Pilot {
  HeadlessClient& Client;

  LogicSolarSystem& System() const { return *Client.App->CurrentSolarSystem; }
  LogicHumanPlayer& Player() const { return *Client.App->m_localPlayer; }

  LogicCapitalShip* FindShip(const LogicCapitalShipData* row) const {
    for (LogicCapitalShip& ship : System().SortedShips)
      if (ship.m_data == row && ship.OwnerPlayerId == Player().Id) return &ship;
    return nullptr;
  }
  LogicSpaceBuilding& FindBuilding(const LogicSpaceBuildingData* row) const {
    for (LogicStaticObject& object : System().SortedStaticObjects)
      if (object.m_data == row && object.OwnerPlayerId == Player().Id) return static_cast<LogicSpaceBuilding&>(object);
    throw std::runtime_error("the player has no such building");
  }

  void PlayUntil(const std::function<bool()>& isDone, int seconds = 900) const {
    for (; !isDone(); --seconds) {
      REQUIRE(seconds > 0);
      Client.Play(1000);
    }
  }
  void Order(const CommandRef& order) const {
    const bool isSent = Client.App->SendClientCommand(order);
    CAPTURE(order->ErrorTID);
    REQUIRE(isSent);
  }
  void Visit(int64_t systemId) const {
    Client.App->m_modeManager.visitSystem(systemId);
    Client.RunUntil([&] { return !Client.App->m_inTransition; });
  }

  void Send(const LogicCapitalShipData* row, LogicStaticObject& target) const {
    LogicCapitalShip& ship = *FindShip(row);
    if (ship.DockedObjectID() == target.ObjectID) return;
    int price = 0;
    LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(ship, target, 0, price);
    Order(std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, target, price));
    PlayUntil([&] { return FindShip(row) && FindShip(row)->DockedObjectID() == target.ObjectID; });
  }
  void Jump(const std::vector<LogicCapitalShip*>& ships, LogicSpaceBuilding& gate, int64_t target) const {
    const bool isGoing = LogicCommandActivateStargate::IsHeadingToRedStar(gate), isReturning = System().IsRedStar();
    Order(std::make_shared<LogicCommandActivateStargate>(ships, false, target, isGoing, isReturning, gate));
  }
};

/// What a ship takes along wherever it goes.
std::vector<std::pair<int, int>> GetModules(const LogicCapitalShip& ship) {
  std::vector<std::pair<int, int>> modules;
  for (const LogicModule& module : ship.GetModules())
    modules.push_back({module.m_data->m_dataIndex, module.FixedUpgradeLevel});
  return modules;
}

}  // namespace

TEST_CASE("a trip to the first red star brings its artifact home") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData *battleship = tables.GetBattleship(), *transport = tables.GetTransportShip();

  client.App->SendMessageToServer(LogicMessageSearchForRedStar());
  pilot.PlayUntil([&] { return pilot.Player().RedStarManager.CurrentStarId != 0; });
  const int64_t star = pilot.Player().RedStarManager.CurrentStarId;

  LogicSpaceBuilding& scanner = pilot.FindBuilding(tables.GetRedStarScanner());
  pilot.Send(battleship, scanner);
  pilot.Send(transport, scanner);
  LogicCapitalShip &warship = *pilot.FindShip(battleship), &carrier = *pilot.FindShip(transport);
  const auto modules = GetModules(warship);
  const std::string name = carrier.FleetName;
  const int level = carrier.ShipUpgradeLevel;
  pilot.Jump({&warship, &carrier}, scanner, star);
  pilot.PlayUntil([&] { return !pilot.FindShip(battleship); });

  pilot.Visit(star);
  pilot.PlayUntil([&] { return pilot.FindShip(transport) && pilot.FindShip(battleship); });
  LogicPlanet& planet = *pilot.System().GetClosestStaticObject<LogicPlanet>({0, 0});
  REQUIRE(planet.m_lstTradeJobs.size() == 1);
  pilot.Send(battleship, planet);
  pilot.PlayUntil([&] { return !pilot.System().HasKorvathPresence(); });
  pilot.Send(transport, planet);
  pilot.Order(
      std::make_shared<LogicLoadJobOnFleetCommand>(*pilot.FindShip(transport), planet, *planet.m_lstTradeJobs[0]));
  pilot.PlayUntil([&] { return planet.m_lstTradeJobs.empty(); });
  LogicSpaceBuilding& gate = pilot.FindBuilding(tables.GetStargate());
  pilot.Send(transport, gate);
  pilot.Send(battleship, gate);
  pilot.Jump({pilot.FindShip(transport), pilot.FindShip(battleship)}, gate, pilot.Player().HomeSolarSystemId);
  pilot.PlayUntil([&] { return !pilot.FindShip(transport); });

  pilot.Visit(pilot.Player().HomeSolarSystemId);
  pilot.PlayUntil([&] { return pilot.FindShip(transport) && pilot.FindShip(battleship); });
  CHECK(pilot.FindShip(transport)->FleetName == name);
  CHECK(pilot.FindShip(transport)->ShipUpgradeLevel == level);
  CHECK(GetModules(*pilot.FindShip(battleship)) == modules);
  CHECK(pilot.Player().RedStarManager.NumTransportsSent == 0);
  CHECK(pilot.Player().RedStarManager.NumBattleshipsSent == 0);
  CHECK(pilot.Player().HasCompletedRSTutorial);

  LogicSpaceBuilding& station = pilot.FindBuilding(tables.GetResearchStation());
  pilot.Send(transport, station);
  const auto* research = station.GetLogicComponent<LogicResearchComponent>();
  pilot.PlayUntil([&] { return !research->HasFreeSlot() || research->m_lstResearchItems[0].Artifact; });
  CHECK(research->m_lstResearchItems[0].Artifact->Artifact->m_dataIndex == 0);
  CHECK(client.IsInStep(1));
}

TEST_CASE("a blue star's match of two players and bots ends with places and rewards") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient first(folder.Path / "first", server), second(folder.Path / "second", server);
  const Pilot pilots[] = {{first}, {second}};
  for (const Pilot& pilot : pilots) pilot.Client.Load();
  for (const Pilot& pilot : pilots) pilot.Client.LogIn();
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (const Pilot& pilot : pilots) pilot.Send(tables.GetBattleship(), pilot.FindBuilding(tables.GetBlueStarScanner()));
  for (const Pilot& pilot : pilots) {
    LogicMessageSearchForBlueStar search;
    search.CommittedShipId = pilot.FindShip(tables.GetBattleship())->ObjectID;
    pilot.Client.App->SendMessageToServer(search);
  }
  const auto getStar = [](const Pilot& pilot) { return pilot.Player().BlueStarManager.CurrentStarId; };
  for (const Pilot& pilot : pilots) pilot.PlayUntil([&] { return getStar(pilot) != 0; }, 60);
  const int64_t star = getStar(pilots[0]);
  CHECK(getStar(pilots[1]) == star);
  for (const Pilot& pilot : pilots) pilot.Visit(star);
  for (const Pilot& pilot : pilots) pilot.PlayUntil([&] { return pilot.FindShip(tables.GetBattleship()); }, 60);

  for (const Pilot& pilot : pilots) pilot.PlayUntil([&] { return getStar(pilot) == 0; });
  for (const Pilot& pilot : pilots) {
    const LogicStarManager& mission = pilot.Player().BlueStarManager;
    CHECK(mission.LastStarId == star);
    const int place = mission.LastStarScore;  // idle ships share one
    CHECK(place >= 1);
    CHECK(place <= 5);
    CHECK(mission.OwnShipAliveInBlueStar() == (place == 1));
    CHECK(mission.LastMatchFRAwarded == Globals().BlueStar_Fragments[size_t(place - 1)]);
    CHECK(pilot.Player().BlueStarFragments == mission.LastMatchFRAwarded);
  }
  CHECK(first.IsInStep(100));
}
