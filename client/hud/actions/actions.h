#pragma once

#include "client/hud/actions/offers.h"
#include "client/ui/dialog.h"
#include "client/view/object.h"
#include "client/view/touch/selection.h"
#include "logic/fwd.h"

class ClientBSAnomaly;
class ClientCapitalShip;
class ClientMoon;
class ClientPlanet;
class ClientProjectile;
class ClientSector;
class ClientSpaceBuilding;

// What each kind of object offers. An action stands beside the function that it runs, and below them the rules: of each
// button, the first that fits counts.

Offers OffersFor(const ClientCapitalShip& view);
Offers OffersForShips(const std::vector<ClientObject*>& selected);  // all of the player's follow
Offers OffersFor(const ClientProjectile& view);
Offers OffersFor(const ClientPlanet& view);
Offers OffersFor(const ClientMoon& view);
Offers OffersFor(const ClientSpaceBuilding& view);
Offers OffersFor(const ClientBSAnomaly& view);
Offers OffersFor(const ClientSector& view);

// What several kinds offer
extern const Action c_shipments, c_production, c_upgrade;
bool HasShipments(const LogicStaticObject& object);
Offer OfferMission(const LogicSpaceBuilding& scanner);
Offer OfferScan(const LogicSpaceBuilding& scanner);  // of a sector

/// The open dialog to which an action leads: where each object has one of its own, that of the selected one.
template <class T> ModalDialogBase* FindOwn() {
  T* const open = GetOpen<T>();
  if constexpr (requires(const LogicGameObject& object) { open->IsAbout(object); }) {
    const ClientObject* const selected = Selected().GetSingle();
    return open && selected && selected->Object && open->IsAbout(*selected->Object) ? open : nullptr;
  } else return open;
}
/// What such an action does: a second press closes the dialog, and that of another object gives way.
template <class T> void ToggleOwn(const auto&... about) { FindOwn<T>() ? Toggle<T>(about...) : Open<T>(about...); }
