#include <doctest/doctest.h>

#include "client/core/scene/queries.h"
#include "client/core/ui/texts.h"
#include "client/hud/hud.h"
#include "client/view/ship.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "tests/client/playedclient.h"
#include "tests/play/testfolder.h"

static vec2 GetPixel(const ClientObject& object) {
  return SolarSystemCamera::Instance->GetCamera().ToScreen(object.GetSelectionPosition());
}

static ClientCapitalShip* FindOwnTransport(const LogicSolarSystem& system) {
  for (const LogicCapitalShip& ship : system.SortedShips)
    if (auto* const view = ViewOf<ClientCapitalShip>(&ship); view->IsOwn() && ship.IsTransportFleet()) return view;
  return nullptr;
}

TEST_CASE("a player drags a ship to an object, reads what that takes, and it sets out") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "7"});
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  client.Run(2);  // the camera comes to rest
  ClientCapitalShip* const ship = FindOwnTransport(client.System());
  REQUIRE(ship);
  const auto isAway = [&](const ClientObject& view) {
    return Length(view.GetWorldPosition() - ship->GetWorldPosition()) > 6;
  };
  auto* const target = FindClosestObject<ClientStaticObject>(ship->GetWorldPosition(), false, isAway);
  REQUIRE(target);
  SolarSystemCamera::Instance->SetCameraPosition((ship->GetWorldPosition() + target->GetWorldPosition()) * 0.5f, false);
  SolarSystemCamera::Instance->SetZoomFactor(0.4f);
  client.Run(0.5);
  client.TapWorld(ship->GetSelectionPosition());
  REQUIRE(ship->IsSelected());

  const int hydrogen = LocalPlayer()->EconomyManager.GetStoredFuel();
  const std::string offer = Loc("TID_HUD_MOVETO_POPUP_DESTINATION", target->GetObjectName());
  const vec2 from = GetPixel(*ship), to = GetPixel(*target);
  client.Drag(from, from + vec2{20, 20});  // a finger trembles
  client.Run(0.5);
  CHECK(!ship->IsPreparingToDepart());
  client.Press(from);
  client.Move(to);
  CHECK((ship->IsBeingDraggedToMove() && client.Shows(offer)));
  client.Release();
  client.RunFrame();
  CHECK((ship->IsPreparingToDepart() && !client.Shows(offer)));
  const LogicWaypointTravelComponent& travel = *ship->Ship.GetWaypointTravelComponent();
  CHECK(travel.m_waypoints.empty());

  client.RunUntil([&] { return travel.IsPreparingToDepart(); });
  HUD::Instance->OnRightMouseClick(to);  // there already: at once, then
  CHECK(ship->IsTravelling());
  client.RunUntil([&] { return travel.IsTravelling(); });
  CHECK(LocalPlayer()->EconomyManager.GetStoredFuel() == hydrogen - travel.m_waypoints[0].FuelCost());
  const vec2 place = ship->GetWorldPosition();
  client.Run(10);
  CHECK(Length(ship->GetWorldPosition() - place) > 1);
  CHECK(client.IsInPlay());
}
