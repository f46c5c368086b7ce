#pragma once

#include "client/hud/selectionbar.h"
#include "client/player/queries.h"
#include "client/view/planet.h"
#include "client/view/ship.h"
#include "client/view/spacebuilding.h"
#include "client/view/touch/pickmode.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/spacebuildingdata.h"

// What guides look for in the shown star. Of several, they take the oldest.

inline const LogicDataTables& Tables() { return *LogicDataTables::Instance; }
inline const RadialSelectionBar& Bar() { return *RadialSelectionBar::Instance.Get(); }
inline bool IsAtHome() { return CurrentSolarSystem()->OwnerPlayerId == LocalPlayer()->Id; }
inline bool IsOwn(const LogicGameObject& object) { return object.OwnerPlayerId == LocalPlayer()->Id; }
inline bool IsSelected(const ClientObject* view) { return view && view->IsSelected(); }
inline int GetMissingCredits(int price) { return std::max(0, price - LocalPlayer()->EconomyManager.GetStoredBC()); }
/// Only time is bought with crystals: who lacks them waits, and so does who looks for a place for something else.
inline bool CanFinishNow(int price) {
  return LocalPlayer()->GetPremiumCurrency() >= price && !PickMode::Instance->IsInPlacementOrMovementMode();
}

const LogicCapitalShip* FindShip(auto fits) {
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
    if (fits(ship)) return &ship;
  return nullptr;
}
inline const ClientCapitalShip* FindOwnShip(const LogicCapitalShipData* kind) {
  return ViewOf<ClientCapitalShip>(FindShip([&](const auto& ship) { return IsOwn(ship) && ship.m_data == kind; }));
}
/// The star takes them with it if they stay.
inline bool HasShipsInRedStar() {
  return CurrentSolarSystem()->IsRedStar() && FindOwnShip(Tables().GetTransportShip());
}
inline bool IsAtOrOnTheWay(const ClientCapitalShip& ship, const LogicStaticObject& place) {
  return ship.Ship.DockedObjectID() == place.ObjectID ||
         (ship.IsTravelling() && ship.GetFirstWaypointObjectId() == place.ObjectID);
}
/// The player chooses where it is to go.
inline bool IsBeingSent(const ClientCapitalShip& ship) {
  return ship.IsBeingDraggedToMove() || (ship.IsSelected() && PickMode::Instance->IsPicking(PickMode::StaticObject));
}
/// Or where it flies to.
inline const LogicStaticObject* FindPlaceOf(const LogicCapitalShip& ship) {
  const auto* const view = ViewOf<ClientCapitalShip>(&ship);
  return FindObject<LogicStaticObject>(view && view->IsTravelling() ? view->GetFirstWaypointObjectId()
                                                                    : ship.DockedObjectID());
}
/// The Korvath belong to nobody.
inline const LogicCapitalShip* FindEnemy() {
  return FindShip([](const auto& ship) { return ship.OwnerPlayerId == 0; });
}

template <class Object> const Object* FindPlace(auto fits) {
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects)
    if (const auto* const found = dynamic_cast<const Object*>(&object); found && fits(*found)) return found;
  return nullptr;
}
const ClientSpaceBuilding* FindOwnBuilding(auto fits) {
  return ViewOf<ClientSpaceBuilding>(
      FindPlace<LogicSpaceBuilding>([&](const auto& building) { return IsOwn(building) && fits(building); }));
}
inline const ClientSpaceBuilding* FindOwnBuilding(const LogicSpaceBuildingData* kind) {
  return FindOwnBuilding([&](const LogicSpaceBuilding& building) { return building.m_data == kind; });
}

/// The one to which a ship has the shortest way.
template <class Object> const Object* FindNearest(const LogicCapitalShip& ship, auto fits) {
  const Object* nearest = nullptr;
  int least = std::numeric_limits<int>::max();
  FindPlace<Object>([&](const Object& object) {
    const int distance = LogicVector2::distance(ship.GetPosition(), object.GetDockPosition(0));
    if (distance < least && fits(object)) nearest = &object, least = distance;
    return false;
  });
  return nearest;
}
