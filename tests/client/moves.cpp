#include <doctest/doctest.h>

#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/find.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/planet.h"
#include "tests/client/playedclient.h"
#include "tests/play/testfolder.h"

static vec2 GetPixel(const ClientObject& object) {
  return SolarSystemCamera::Instance->GetCamera().ToScreen(object.GetSelectionPosition());
}

/// At one dock.
static std::vector<ClientCapitalShip*> FindOwnShips(const LogicSolarSystem& system) {
  std::vector<ClientCapitalShip*> ships;
  for (const LogicCapitalShip& ship : system.SortedShips)
    if (auto* const view = ViewOf<ClientCapitalShip>(&ship);
        view->IsOwn() && (ships.empty() || ship.DockedObjectID() == ships[0]->Ship.DockedObjectID()))
      ships.push_back(view);
  return ships;
}

static int GetPrice(const ClientCapitalShip& ship, const ClientStaticObject& target) {
  return ship.m_moveHelper->FindLeg(target.GetStaticObject()).FuelCost;
}

TEST_CASE("a player drags ships to an object, reads what that takes, and they set out") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "7"});
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  client.Run(4);  // the camera comes to rest
  const auto ships = FindOwnShips(client.System());
  REQUIRE(ships.size() > 1);
  ClientCapitalShip *const ship = ships[0], *const other = ships[1];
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
  Selected().SetObjectSelected(other, true);

  const int hydrogen = LocalPlayer()->EconomyManager.GetStoredFuel();
  const std::string offer = Loc("TID_HUD_MOVETO_POPUP_DESTINATION", target->GetObjectName());
  const vec2 from = GetPixel(*ship), to = GetPixel(*target);
  client.Drag(from, from + vec2{20, 20});  // a finger trembles
  client.Run(0.5);
  CHECK(!ship->IsPreparingToDepart());
  client.Press(from);
  client.Move(to);
  const int price = GetPrice(*ship, *target) + GetPrice(*other, *target);
  CHECK((ship->IsBeingDraggedToMove() && client.Shows(offer) && client.Shows(Amount(price))));
  client.Release();
  client.RunFrame();
  CHECK((ship->IsPreparingToDepart() && other->IsPreparingToDepart() && !client.Shows(offer)));
  CHECK(!ship->Ship.GetWaypointTravelComponent()->IsPreparingToDepart());

  const auto isLively = [&] {
    Canvas canvas;
    client.TheGame().Draw(canvas);
    canvas.Clear();
    client.RunFrame();
    client.TheGame().Draw(canvas);
    return canvas.IsLively;
  };
  client.Run(1);
  CHECK(!isLively());
  const auto areTravelling = [&] {
    return ship->Ship.GetWaypointTravelComponent()->IsTravelling() &&
           other->Ship.GetWaypointTravelComponent()->IsTravelling();
  };
  HUD::Instance->OnRightMouseClick(to);  // they wait for that already: now, then
  CHECK((ship->IsTravelling() && !areTravelling()));
  client.RunUntil(areTravelling);
  CHECK(LocalPlayer()->EconomyManager.GetStoredFuel() == hydrogen - price);
  const vec2 place = ship->GetWorldPosition();
  client.Run(10);
  CHECK(Length(ship->GetWorldPosition() - place) > 1);
  LookAt(client, *ship, SolarSystemCamera::MinZoomFactor);
  CHECK(isLively());  // a flight near the camera wants all pictures a second

  Selected().SetSingle(ship);
  const LogicStaticObject& start = *client.System().GetHomePlanet();
  for (const LogicStaticObject* const stop : {&start, &target->GetStaticObject()})
    ship->m_moveHelper->AddWaypoint(*stop);
  client.Run(1);
  const auto countStops = [&] { return ship->m_moveHelper->EvaluatedPredictedWaypoints().size(); };
  REQUIRE(countStops() == 3);
  const vec2 undo = ToPixels(client.FindShown(Loc("TID_OBJECT_ACTION_CLEAR_WAYPOINTS")).GetRect().Centre());
  for (int i = 0; i < 2; ++i) client.Press(undo), client.Release(), client.Run(0.2);
  CHECK(countStops() == 1);
  CHECK(client.IsInPlay());
}
