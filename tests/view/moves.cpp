#include <doctest/doctest.h>

#include "base/clock.h"
#include "client/gallery/samplestar.h"
#include "client/hud/hud.h"
#include "client/ui/layer.h"
#include "client/view/find.h"
#include "client/view/listener.h"
#include "client/view/moves/warnings.h"
#include "client/view/moves/warplanepathfinding.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "client/view/touch/selection.h"
#include "logic/commands/commandmanager.h"
#include "logic/commands/world/ships.h"
#include "logic/core/callbacks.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/moon.h"
#include "logic/world/spacebuilding.h"
#include "net/client/clientapplication.h"
#include "tests/logic/ships/homestar.h"
#include "tests/screens/interface.h"

namespace {
/// A home in which all is explored, with planets at the corners of a rectangle and a ship at the first one. Its server
/// is as slow as the test wants it.
struct Home {
  ClientApplication App{"LogicData", LinkSettings()};
  Interface Ui;
  HUD& Hud = *Ui.Layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<HUD>();
  ClientSolarSystemListener Listener;
  std::shared_ptr<HomeStar> Star = std::make_shared<HomeStar>();
  LogicPlanet& A = Star->AddPlanet({0, 6000});
  LogicPlanet& B = Star->AddPlanet({9000, 6000});
  LogicPlanet& C = Star->AddPlanet({9000, 12000});
  LogicPlanet& D = Star->AddPlanet({0, 12000});
  LogicCapitalShip& Ship = Star->AddShip("Transport", A);
  const Changed<int> Speed{Ship.GetCapitalShipData()->m_speed, 180}, Wait{Globals().FleetDepartTimeInSeconds, 10},
      Use{Ship.GetCapitalShipData()->FuelUsePer5000Distance[0], 20};
  std::unique_ptr<StarScene> Scene;
  ClientCapitalShip* View;
  ShipMoveHelper2* Planner;

  Home() {
    App.m_localPlayer = std::make_unique<LogicHumanPlayer>();
    App.m_localPlayer->Id = HomeStar::Owner;
    App.m_localPlayer->EconomyManager.m_storedFuel = 100000;
    App.m_localPlayer->TutorialManager.TutorialStep = int(HomeStar::Tables().m_lstTutorialData.size());
    Star->HexGrid.ForceEverythingVisible();
    Star->Listener = &Listener;
    App.SetLoadedSolarSystem(Star);
    Scene = std::make_unique<StarScene>(Star);
    View = ViewOf<ClientCapitalShip>(&Ship);
    Planner = View->m_moveHelper.get();
  }

  /// The oldest order comes back from the server.
  void Run(CommandRef order) {
    order->m_playerId = HomeStar::Owner;
    Star->m_commandManager->ExecuteCommand(order, Star->CurrentSubtick);
  }
  void RunMove(const LogicPlanet& to, int price) {
    const auto order = std::make_shared<LogicSetStaticObjectWaypointCommand>(Ship, to, price);
    order->m_passedPlayerValidation = true;
    order->m_resourceActuallySpent = price;  // by the server
    Run(order);
  }
  /// Where the ship will go, with the price of each leg.
  std::string ReadRoute() const {
    std::string route;
    for (const LogicWaypoint& way : View->GetWaypoints()) {
      const LogicPlanet* const planets[] = {&A, &B, &C, &D};
      for (int i = 0; i < 4; ++i)
        if (way.FinalWaypointObjectId() == planets[i]->ObjectID)
          route += Text(std::string(1, "ABCD"[i]), way.FuelCost(), " ");
    }
    return route;
  }
};
}  // namespace

TEST_CASE("orders count when they are sent, and the simulation finds the same route") {
  Home home;
  const LogicWaypointTravelComponent& travel = *home.Ship.GetWaypointTravelComponent();
  home.Planner->AddWaypoint(home.A);  // it is there
  CHECK(home.ReadRoute() == "");
  home.Planner->AddWaypoint(home.B);
  CHECK(home.View->IsPreparingToDepart());
  home.Planner->AddWaypoint(home.A);  // it has not left yet
  home.Planner->AddWaypoint(home.C);
  CHECK((home.ReadRoute() == "B36 C24 " && home.View->IsPreparingToDepart()));
  CHECK(home.View->GetFirstWaypointObjectId() == home.B.ObjectID);
  CHECK(travel.m_waypoints.empty());

  home.RunMove(home.B, 36);
  CHECK(travel.m_waypoints.size() == 1);
  CHECK(home.ReadRoute() == "B36 C24 ");
  home.RunMove(home.C, 24);
  CHECK(travel.m_waypoints.size() == 2);
  CHECK((home.ReadRoute() == "B36 C24 " && home.View->IsPreparingToDepart()));

  home.Planner->RemoveLastWaypoint();
  CHECK(home.ReadRoute() == "B36 ");
  home.Planner->RemoveLastWaypoint();  // the last one stays
  home.Planner->DepartNow();
  CHECK((home.View->IsTravelling() && !travel.IsTravelling() && !home.View->IsPreparingToDepart()));
  home.Run(std::make_shared<LogicCancelWaypointsCommand>(home.Ship));
  home.Run(std::make_shared<LogicCommandFleetDepartNow>(home.Ship));
  CHECK((home.View->IsTravelling() && travel.IsTravelling() && home.ReadRoute() == "B36 "));
  home.RunMove(home.C, 24);
  home.Planner->RemoveLastWaypoint();
  CHECK(!home.View->IsPreparingToDepart());
}

TEST_CASE("a ship shows where it goes and how long it will take, and then goes at that pace") {
  Home home;
  const auto read = [&] {  // in tenths of world units
    std::string stops;
    for (const RouteLines::Stop& stop : home.View->GetStops())
      stops += Text(std::lround(stop.At.x * 10), ",", std::lround(stop.At.y * 10), " ", stop.Time, " ");
    return stops;
  };
  home.Planner->AddWaypoint(home.B);
  CHECK(read() == "180,114 51s ");
  {
    const Changed prediction(Globals().ClientMovePrediction, false);
    CHECK(read() == "");
  }
  Selected().SetSingle(home.View);
  CHECK(home.View->GetSelectionAreaDescription().Seconds == 11);
  home.RunMove(home.B, 36);
  RunTicks(*home.Star, 1);
  CHECK(read() == "180,114 51s ");
  CHECK(home.View->GetSelectionAreaDescription().Seconds == 10);
  home.Run(std::make_shared<LogicCommandFleetDepartNow>(home.Ship));
  home.Planner->AddWaypoint(home.C);
  CHECK(read() == "180,114  180,234  ");

  home.App.AcknowledgeCheckpointSubtick(INT32_MAX);
  RunTicks(*home.Star, 100);
  const auto findAfter = [&](double seconds) {
    Clock::The().Step(seconds);
    home.Scene->Update();
    return home.View->GetWorldPosition().x;
  };
  CHECK(findAfter(0) == doctest::Approx(3.6f));
  CHECK(findAfter(0.05) == doctest::Approx(3.618f));
  home.App.AcknowledgeCheckpointSubtick(home.Star->CurrentSubtick);  // the server's next word is awaited
  CHECK(findAfter(0.05) == doctest::Approx(3.618f));
}

TEST_CASE("hostile ships show their range beside the way that is planned, not far from it") {
  const auto isShown = [](vec2 place) { return IsCloseToWay(place, 1, {}, {10, 0}); };
  CHECK(isShown({5, 1.5f}));
  CHECK(!isShown({13, 1.5f}));
  CHECK(!isShown({5, 2.5f}));
  CHECK(IsCloseToWay({1, 0}, 1, {}, {}));
}

TEST_CASE("a new way after a cancelled one is priced from where the ship then is") {
  Home home;
  home.RunMove(home.B, 36);
  home.RunMove(home.C, 24);
  home.Planner->CancelPendingDepart();
  CHECK((home.ReadRoute() == "" && !home.View->IsPreparingToDepart()));
  home.Planner->AddWaypoint(home.D);
  CHECK((home.ReadRoute() == "D24 " && home.View->IsPreparingToDepart()));
  home.Run(std::make_shared<LogicCommandFleetCancelDepart>(home.Ship));
  home.RunMove(home.D, 24);
  CHECK(home.Ship.GetWaypointTravelComponent()->m_waypoints.size() == 1);
}

TEST_CASE("an order from another device ends what was expected") {
  Home home;
  home.Planner->AddWaypoint(home.B);
  home.Planner->AddWaypoint(home.C);
  home.Run(std::make_shared<LogicCommandFleetDepartNow>(home.Ship));
  CHECK(home.ReadRoute() == "");
  home.RunMove(home.D, 24);
  CHECK(home.ReadRoute() == "D24 ");
}

TEST_CASE("a route has room for so many waypoints, sent ones included") {
  Home home;
  const Changed most(Globals().MaxWaypoints, 2);
  for (const LogicPlanet* planet : {&home.B, &home.C, &home.D}) home.Planner->AddWaypoint(*planet);
  CHECK((home.ReadRoute() == "B36 C24 " && !home.View->HasRoomForMoreWaypoints()));
}

namespace {
/// A long way from west to east, and hubs beside it.
struct LongWay : Home {
  LogicStaticObject &Start = Star->AddDock({-10000, 400}), &End = Star->AddDock({10000, 400});
  LogicCapitalShip& Traveller = Star->AddShip("Transport", Start);
  const Changed<int> LaneTime{Globals().TimeToTravelActiveWarpLaneSegmentSeconds, 30},
      Budget{Globals().WarpLaneAutoAbortMs, 10000};

  LogicSpaceBuilding& AddHub(LogicVector2 position) {
    auto hub = std::make_unique<LogicSpaceBuilding>(*HomeStar::Tables().GetWarpLaneHub(), true);
    hub->m_position = position;
    return Star->AddStaticObject(std::move(hub));
  }
  LogicSpaceBuilding& AddLane(int from, int to, int minutes = 60) {
    LogicSpaceBuilding &a = AddHub({from, 400}), &b = AddHub({to, 400});
    for (const auto& [hub, other] : {std::pair(&a, &b), {&b, &a}}) {
      hub->GetLogicComponent<LogicWarpLaneComponent>()->m_linkedObjectId = other->ObjectID;
      hub->GetLogicComponent<LogicWarpLaneComponent>()->m_activationTicksRemaining = minutes * 600;
    }
    return b;
  }
  /// How far east the stops are, in thousands.
  std::string Find(LogicStaticObject& end) {
    std::string stops;
    for (const LogicStaticObject* stop : WarpLanePathfinding().FindAcceleratedPath(&Start, end))
      stops += Text(stop->GetPosition().x / 1000, " ");
    return stops;
  }
};
}  // namespace

TEST_CASE("a ship takes the lanes that shorten its way") {
  LongWay way;
  CHECK(way.Find(way.End) == "");
  way.AddLane(-9000, -1000);
  way.AddLane(9000, 1000);
  CHECK(way.Find(way.End) == "-9 -1 1 9 10 ");
  way.AddLane(-8000, 8000, Globals().AutoWarpLaneMinActivationTimeMin - 1);  // it ends too soon
  CHECK(way.Find(way.End) == "-9 -1 1 9 10 ");
  LogicSpaceBuilding& exit = way.AddLane(-9000, 9000);
  CHECK(way.Find(way.End) == "-9 9 10 ");
  CHECK(way.Find(exit) == "-9 9 ");

  const auto path = WarpLanePathfinding().FindAcceleratedPath(&way.Start, way.End);
  CHECK(WarpLanePathfinding::CalculateTotalTravelTime(way.Traveller, path) == 40);
  CHECK(LogicWarpLanePathfinding::CalculateFuelUseForPath(way.Traveller, path) == 8);
  CHECK(WarpLanePathfinding::CalculateTotalTravelTime(way.Traveller, {&way.End}) == 111);

  way.Scene->Add(way.Traveller);
  ShipMoveHelper2& planner = *ViewOf<ClientCapitalShip>(&way.Traveller)->m_moveHelper;
  planner.AddWaypoint(way.End);
  const LogicWaypoint planned = planner.EvaluatedPredictedWaypoints()[0];
  const auto order = std::make_shared<LogicSetStaticObjectWaypointCommand>(way.Traveller, way.End, planned.FuelCost());
  order->compositeWaypoints = planned.CompositeWaypoints;
  order->m_passedPlayerValidation = true;
  order->m_resourceActuallySpent = planned.FuelCost();
  way.Run(order);
  const auto& route = way.Traveller.GetWaypointTravelComponent()->m_waypoints;
  REQUIRE(route.size() == 1);
  CHECK((route[0].FuelCost() == 8 && route[0].CompositePositions == planned.CompositePositions));
}

TEST_CASE("lanes are left alone where they are dangerous or unknown, and when the search takes too long") {
  LongWay way;
  way.AddLane(-9000, 9000);
  {
    const Changed budget(Globals().WarpLaneAutoAbortMs, 0);
    CHECK(way.Find(way.End) == "");
  }
  {
    const Changed automatic(Globals().WarpLaneAutoPath, false);
    CHECK(way.Find(way.End) == "");
  }
  CHECK(way.Find(way.End) == "-9 9 10 ");
  way.Star->AddShip("Transport", way.Star->AddDock({0, 400}), 0);
  CHECK(way.Find(way.End) == "");
}

TEST_CASE("what is refused or not paid is not shown as ordered, and a late answer finds the ship as it is") {
  struct Ear : LogicCallbacks {
    std::string Refused;
    void OnCommandFailed(const std::string& TID, const std::string&) override { Refused = TID; }
  };
  Home home;
  auto ear = std::make_unique<Ear>();
  const std::string& refused = ear->Refused;
  auto before = std::exchange(LogicCallbacks::Instance, std::move(ear));
  home.Planner->AddWaypoint(*home.Star->m_star);
  CHECK(refused == "TID_CMD_FAIL_CANNOT_MOVE_TO_STAR");
  home.Star->HexGrid.GetSectorAtPosition(home.D.GetPosition())->ExploredByPlayers.clear();
  home.Planner->AddWaypoint(home.D);
  CHECK(refused == "TID_CMD_ROUTE_EMPTY_SECTOR");

  home.Hud.Root.Show(false);  // it would tell of a connection
  home.App.m_localPlayer->AddPremiumCurrency(100000);
  const auto buy = [&] {
    home.Ui.Run(60);
    const Widget button = Find(home.Ui.Modal().Root, "buy");
    REQUIRE(button);
    home.Ui.Screen.Tap(button);
    home.Ui.Run(30);
  };
  home.App.m_localPlayer->EconomyManager.m_storedFuel = 10;
  home.Planner->AddWaypoint(home.B);
  CHECK(home.ReadRoute() == "");
  buy();
  CHECK(home.ReadRoute() == "B36 ");
  home.Planner->AddWaypoint(home.C);
  home.Scene->Remove(home.Ship);
  CHECK_NOTHROW(buy());
  LogicCallbacks::Instance = std::move(before);
}

TEST_CASE("ships that are sent off together while they load ask once") {
  Home home;
  LogicCapitalShip& other = home.Star->AddShip("Transport", home.A);
  home.Scene->Add(other);
  home.Hud.Root.Show(false);  // it would tell of a connection
  for (LogicCapitalShip* const ship : {&home.Ship, &other}) {
    auto cargo = std::make_unique<LogicTransportItem>();
    cargo->LoadingTimerTicks = 100;
    ship->AddTradeJob(std::move(cargo));
    ViewOf<ClientCapitalShip>(ship)->m_moveHelper->AddWaypoint(home.B);
  }
  home.Ui.Run(60);
  CHECK(home.ReadRoute() == "");
  home.Ui.Screen.Tap(Find(home.Ui.Modal().Root, "yes"));
  home.Ui.Run(60);
  CHECK(home.ReadRoute() == "B36 ");
  CHECK(ViewOf<ClientCapitalShip>(&other)->GetWaypoints().size() == 1);
  CHECK(!home.Ui.Modal().HasOpenChildren());
}

TEST_CASE("from afar, a ship at a gate stands for the gate, and cargo can be sent to a moon") {
  SampleStar home(SampleStar::RichHome);
  Interface ui;
  const LogicSolarSystem& system = home.System();
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto findShip = [&](const LogicData* kind) {
    return *std::ranges::find(system.SortedShips.All(), kind, &LogicCapitalShip::m_data);
  };
  LogicCapitalShip &transport = *findShip(tables.GetTransportShip()), &battleship = *findShip(tables.GetBattleship());
  LogicStaticObject& gate = *system.GetOwnerPlayerBuilding(*tables.GetRedStarScanner());
  battleship.SetDockedObjectID(gate.ObjectID);
  home.SetZoom(0.8f);
  home.Run(60);
  ui.Run();
  Selected().SetSingle(ViewOf<ClientObject>(&transport));
  const auto point = [&](const LogicGameObject& object) {
    const vec2 place = ViewOf<ClientObject>(&object)->GetSelectionPosition();
    const ClientObject* const meant = GetObjectAtTouchPosition(ui.Camera.GetCamera().ToScreen(place), true);
    return meant ? meant->Object : nullptr;
  };
  CHECK(point(battleship) == &gate);

  const auto isMoon = [](const LogicStaticObject* object) { return dynamic_cast<const LogicMoon*>(object); };
  const LogicStaticObject& moon = **std::ranges::find_if(system.SortedStaticObjects.All(), isMoon);
  CHECK(point(moon) != &moon);
  auto& cargo = transport.m_lstCarriedJobs.emplace_back(std::make_unique<LogicTransportItem>());
  cargo->ShipmentDestinationObjectId = moon.ObjectID;
  home.Run(1);
  CHECK(point(moon) == &moon);
}
