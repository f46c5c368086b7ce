/*
 * Guides for raising buildings, building ships, fighting and mining. Each looks up its objects in
 * the shown star, settles the cases in which there is nothing to do, and leaves the single steps
 * to the helper. An empty result means that there is no instruction at the moment.
 */
#include "client/tutorial/guides/find.h"
#include "client/tutorial/guides/guides.h"
#include "logic/ships/shipdata.h"
#include "logic/world/asteroidfield.h"

std::string ConstructBuilding(ClientTutorialHelper& guide) {
  const LogicSpaceBuildingData* const kind = Tables().GetSpaceBuildingByName(guide.Step.NameParam);
  if (!kind) return "";
  // The search below only sees the shown star, so away from home it would miss a building that
  // already stands there.
  if (!IsAtHome()) return guide.ReturnHome();
  const ClientSpaceBuilding* const building = FindOwnBuilding(kind);
  // A building still under construction is found as well, so from then on only the hint is shown.
  return building ? guide.ShowHint(building) : guide.Build(*kind);
}

std::string UpgradeBuilding(ClientTutorialHelper& guide) {
  const LogicSpaceBuildingData* const kind = Tables().GetSpaceBuildingByName(guide.Step.NameParam);
  if (!IsAtHome()) return guide.ReturnHome();
  const ClientSpaceBuilding* const building = kind ? FindOwnBuilding(kind) : nullptr;
  if (!building) return "";
  const std::string_view select = kind->TID_CUSTOM_TUT_SELECT.empty() ? "TID_TUT_SELECT_NEW_BUILDING"
                                                                      : std::string_view(kind->TID_CUSTOM_TUT_SELECT);
  // Without this case, the player would be told to start an upgrade that is already running.
  return building->Building.IsUnderUpgrade() ? guide.WaitForConstruction(*building, select)
                                             : guide.Upgrade(*building, building->Building.GetUpgradeCost(), select);
}

std::string ConstructFleet(ClientTutorialHelper& guide) {
  const LogicCapitalShipData* const kind = Tables().GetShipByName(guide.Step.NameParam);
  return kind ? guide.BuildShip(*kind) : "";
}

std::string DefeatKorvath(ClientTutorialHelper& guide) {
  const LogicCapitalShip* const enemy = FindEnemy();
  const ClientCapitalShip* const battleship = FindOwnShip(Tables().GetBattleship());
  const LogicStaticObject* const place = enemy ? FindPlaceOf(*enemy) : nullptr;
  if (!enemy || !battleship) return "";
  // Tested before the place, so a battleship in flight is left alone even if it flies elsewhere.
  if (battleship->IsTravelling()) return guide.ShowHint(battleship);
  // For an enemy in flight, the place is the one it flies to. A battleship already docked there
  // needs no order.
  if (!place || battleship->Ship.DockedObjectID() == place->ObjectID) return "";
  return guide.MoveShip(*battleship, *place, "TID_TUT_SELECT_BATTLESHIP", "TID_TUT_MOVE_BATTLESHIP_TO_ENEMY_FLEET");
}

std::string DoMining(ClientTutorialHelper& guide) {
  const auto* const miner =
      ViewOf<ClientCapitalShip>(FindShip([](const auto& ship) { return IsOwn(ship) && ship.IsMiningFleet(); }));
  if (!miner) return "";
  // Chosen anew with each call, by the distance from the ship's present position to the field's
  // dock.
  const auto* const field = FindNearest<LogicAsteroidField>(miner->Ship, [](const auto&) { return true; });
  if (!field) return guide.Hide();
  // A miner under way or already at the field gets no new order, only the hint.
  if (miner->IsTravelling() || miner->Ship.DockedObjectID() == field->ObjectID) return guide.ShowHint(miner);
  return guide.MoveShip(*miner, *field, "TID_TUT_SELECT_MINER_SHIP", "TID_TUT_MOVE_TO_ASTEROID");
}
