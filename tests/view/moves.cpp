#include <doctest/doctest.h>

#include "client/hud/hud.h"
#include "client/view/listener.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "logic/commands/commandmanager.h"
#include "logic/commands/world/ships.h"
#include "logic/players/humanplayer.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "net/client/clientapplication.h"
#include "tests/logic/ships/homestar.h"
#include "tests/screens/interface.h"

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

TEST_CASE("orders count when they are sent, and the simulation finds the same route") {
  Home home;
  const LogicWaypointTravelComponent& travel = *home.Ship.GetWaypointTravelComponent();
  home.Planner->AddWaypoint(home.A);  // it is there
  CHECK(home.ReadRoute() == "");
  home.Planner->AddWaypoint(home.B);
  CHECK(home.View->IsPreparingToDepart());
  home.Planner->AddWaypoint(home.C);
  CHECK(home.ReadRoute() == "B36 C24 ");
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
