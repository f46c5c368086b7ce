#include "logic/commands/modules/modules.h"
#include "logic/commands/world/ships.h"
#include "tests/logic/ships/homestar.h"

TEST_CASE("a ship pays the right price, and departs, flies and docks on the tick") {
  const Changed departTime(Globals().FleetDepartTimeInSeconds, 6);
  const Changed fuelUse(HomeStar::Tables().GetMinerShip()->FuelUsePer5000Distance, PerLevel<int>(40));
  HomeStar star;
  star.HexGrid.ForceEverythingVisible();
  LogicStaticObject &a = star.AddDock({0, 3000}), &b = star.AddDock({4000, -6000});
  LogicCapitalShip& ship = star.AddShip("Miner", a);  // 80 units a second
  CHECK(ship.GetBasePosition() == LogicVector2{0, 2600});
  for (int price : {77, 78, 79}) {
    LogicSetStaticObjectWaypointCommand order(ship, b, price);
    order.m_passedPlayerValidation = true;
    CHECK(order.IsValidCommandForSolarSystem(star, star.Owner) == (price == 78));
  }
  CHECK(ship.GetWaypointTravelComponent()->AddWaypoint(&b));
  CHECK(!ship.GetWaypointTravelComponent()->AddWaypoint(&b));

  int tick = 0;
  const std::tuple<int, LogicVector2, int> stages[] = {{59, {0, 2600}, a.ObjectID}, {60, {3, 2592}, -1},
                                                       {160, {328, 1860}, -1},      {675, {2003, -1908}, -1},
                                                       {1288, {3996, -6392}, -1},   {1289, {4000, -6400}, b.ObjectID}};
  for (auto [stage, place, dock] : stages) {
    RunTicks(star, stage - std::exchange(tick, stage));
    CHECK(ship.m_position == place);
    CHECK(ship.DockedObjectID() == dock);
  }
}

TEST_CASE("a flight takes the speed that the ship has when it sets out") {
  HomeStar star;
  LogicCapitalShip& ship = star.AddShip("Miner", star.AddDock({0, 3000}));
  LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
  travel.AddWaypoint(&star.AddDock({4000, -6000}));
  CHECK(travel.GetTotalTicksForCurrentSegmentTravel() == 1230);
  const Changed speed(ship.GetCapitalShipData()->m_speed, 160);
  while (!travel.IsTravelling()) RunTicks(star, 1);
  CHECK(travel.GetTotalTicksForCurrentSegmentTravel() == 610);
}

TEST_CASE("a speed change on the way changes the arrival and not the place") {
  HomeStar star;
  LogicStaticObject &a = star.AddDock({0, 3000}), &b = star.AddDock({4000, -6000});
  LogicCapitalShip& ship = star.AddShip("Miner", a);
  LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
  travel.AddWaypoint(&b);
  travel.StartTravel();
  RunTicks(star, 600);
  CHECK(travel.GetRemainingTicksToReachNextWaypoint() == 630);
  CHECK(ship.m_position == LogicVector2{1951, -1791});

  const Changed speed(ship.GetCapitalShipData()->m_speed, 120);
  travel.OnOwnerSpeedChanged();
  CHECK(travel.GetRemainingTicksToReachNextWaypoint() == 420);
  CHECK(travel.GetPosition() == ship.m_position);
}

TEST_CASE("a route survives a save in the middle, and a fast-forward ends where ticks do") {
  HomeStar star;
  LogicPlanet &b = star.AddPlanet({4000, -6000}), &c = star.AddPlanet({0, -3000});
  LogicCapitalShip& ship = star.AddShip("Transport", star.AddPlanet({0, 3000}));
  LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
  travel.AddWaypoint(&b, 3, 0, {c.ObjectID, b.ObjectID}, {c.GetDockPosition(0), b.GetDockPosition(3)});
  travel.AddWaypoint(&c);
  RunTicks(star, 200);

  LogicSolarSystem copy;
  copy.LoadFromFB(star.SaveToFB());
  copy.CurrentSubtick = star.CurrentSubtick;
  CHECK(star.FirstDifference(copy) == "");
  LogicCapitalShip& copiedShip = *copy.GetCapitalShipByObjectId(ship.ObjectID);
  RunTicks(star, 4000);
  copy.FastForwardSystem(400);
  CHECK(ship.DockedObjectID() == c.ObjectID);
  CHECK(copiedShip.DockedObjectID() == c.ObjectID);
  CHECK(copiedShip.m_position == ship.m_position);
}

TEST_CASE("a towed ship hangs on its puller, and a drone then goes on to where it was heading") {
  HomeStar star;
  LogicStaticObject &a = star.AddDock({0, 3000}), &b = star.AddDock({4000, -6000});
  LogicCapitalShip &puller = star.AddShip("Transport", a), &drone = star.AddShip("ShipmentDrone", b);
  drone.m_droneLifetimeTicks = 100000;
  LogicWaypointTravelComponent &towed = *drone.GetWaypointTravelComponent(),
                               &towing = *puller.GetWaypointTravelComponent();
  towed.AddWaypoint(&a);
  towed.StartPulling(puller);
  CHECK(!towed.AddWaypoint(&b));
  towing.AddWaypoint(&b);
  towing.StartTravel();
  RunTicks(star, 100);
  CHECK(drone.m_position == puller.m_position + LogicVector2{4000, -9000});

  towed.StopPulling();
  RunTicks(star, 1);
  CHECK(towed.IsTravelling());
  CHECK(towed.m_waypoints.front().FinalWaypointObjectId() == a.ObjectID);
}

TEST_CASE("ships tow each other in a line of three at most, and never in a ring") {
  HomeStar star(3);
  const LogicModuleData& bond = *star.Tables().GetModuleByName("Bond");
  std::vector<LogicCapitalShip*> ships;
  for (int player = 1; player <= 5; ++player) {
    ships.push_back(&star.AddShip("Battleship", star.AddDock({9000 + 300 * player, 0}), player));
    ships.back()->UpgradeToLevel(2);
    ships.back()->AddModule(bond, 0, 2, true);
  }
  const auto tow = [&](int puller, int pulled) {
    LogicCommandActivateModule order(*ships[puller], *ships[puller]->GetModule(&bond), ships[pulled]);
    const bool isValid = order.IsValidCommandForSolarSystem(star, puller + 1);
    if (isValid) order.ExecuteForSolarSystem(star);
    return isValid;
  };
  const auto getPuller = [&](int pulled) { return ships[pulled]->GetWaypointTravelComponent()->PulledByObjectId; };
  CHECK((tow(0, 1) && tow(1, 2)));
  CHECK(!tow(2, 0));
  CHECK(!tow(3, 2));
  CHECK(tow(2, 3));
  CHECK(!tow(3, 4));
  ships[1]->GetModule(&bond)->ForceDeactivate();
  CHECK((getPuller(2) == -1 && getPuller(3) == ships[2]->ObjectID));
  CHECK(tow(3, 2));  // frees itself
  CHECK((getPuller(2) == -1 && getPuller(3) == -1));
  CHECK(tow(4, 2));
  ships[1]->DestroyFleet();  // whose catch that was
  CHECK(getPuller(2) == ships[4]->ObjectID);
}

TEST_CASE("an order to where nothing is leaves no ship stuck on its way") {
  HomeStar star;
  LogicCapitalShip& ship = star.AddShip("Transport", star.AddDock({0, 3000}));
  LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
  travel.AddWaypointToEmptySpace({0, 0});
  travel.StartTravel();
  CHECK(!ship.IsMoving());
  CHECK(travel.m_waypoints.empty());
}
