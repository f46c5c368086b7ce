/*
 * Guides the player through trading: a transport picks up a shipment at the nearest place that
 * offers one and takes it to its destination. Both public guides choose a ship that isn't
 * travelling and hand it to Trade(), which goes by what the ship carries: with no shipment aboard
 * it turns to Load(), otherwise to the delivery.
 */
#include "client/dialogs/trade/trade.h"
#include "client/hud/topbar.h"
#include "client/tutorial/guides/find.h"
#include "client/tutorial/guides/guides.h"

static std::string Load(ClientTutorialHelper& guide, const ClientCapitalShip& transport,
                        const LogicStaticObject& place) {
  const TradeDialog* const dialog = GetOpen<TradeDialog>();
  const bool isThere = transport.Ship.DockedObjectID() == place.ObjectID;
  // The dialog helps only if it is about this place and the ship is docked there; any other open
  // one is closed before the next step.
  if (dialog && isThere && dialog->IsAbout(place))
    return guide.PointAt(dialog->GetFirstLoadButton(), "TID_TUT_SELECT_LOAD_SHIPMENT");
  if (dialog) return guide.Close(*dialog, "TID_TUT_CLOSE_SHIPMENTS");
  // Anything that isn't a planet gets the text for moons.
  if (!isThere)
    return guide.MoveShip(transport, place, "TID_TUT_SELECT_TRANSPORT_SHIP",
                          dynamic_cast<const LogicPlanet*>(&place) ? "TID_TUT_MOVE_TO_PLANET_FOR_SHIPMENTS"
                                                                   : "TID_TUT_MOVE_TO_MOON_FOR_SHIPMENTS");
  if (!transport.IsSelected()) return guide.PointAt(&transport, "TID_TUT_SELECT_TRANSPORT_SHIP");
  return guide.PointAt(Bar().ButtonBottom(), "TID_TUT_SELECT_SHIPMENTS");
}

/// From loading to delivery, with a ship that has nothing else to do. Artifacts are no shipments.
static std::string Trade(ClientTutorialHelper& guide, const ClientCapitalShip& transport) {
  // Expects a ship that doesn't travel; both callers see to that. Only the first shipment decides
  // the destination, the others get their turn on later calls.
  const LogicCapitalShip& ship = transport.Ship;
  const auto shipment =
      std::ranges::find_if(ship.m_lstCarriedJobs, [](const auto& i) { return !i->IsArtifactOrRelic(); });
  if (shipment == ship.m_lstCarriedJobs.end()) {
    const auto* const place =
        FindNearest<LogicStaticObject>(ship, [](const auto& object) { return !object.m_lstTradeJobs.empty(); });
    return place ? Load(guide, transport, *place) : guide.Hide();
  }
  const TradeDialog* const dialog = GetOpen<TradeDialog>();
  // While the ship is being sent the dialog is left alone, as closing it would interrupt the
  // player.
  if (dialog && !IsBeingSent(transport)) return guide.Close(*dialog, "TID_TUT_CLOSE_SHIPMENTS");
  const auto* const destination = FindObject<LogicStaticObject>((*shipment)->ShipmentDestinationObjectId);
  return destination
             ? guide.MoveShip(transport, *destination, "TID_TUT_SELECT_TRANSPORT_SHIP", "TID_TUT_SELECT_DESTINATION")
             : "";
}

std::string TradeFirstItem(ClientTutorialHelper& guide) {
  const ClientCapitalShip* const transport = FindOwnShip(Tables().GetTransportShip());
  if (!transport) return guide.Hide();
  if (!transport->IsTravelling()) return Trade(guide, *transport);
  // Called to make the transport the awaited object; its text is dropped in favour of Hide().
  guide.ShowHint(transport);
  return guide.Hide();
}

/// With the selected transport, or else with any that is free.
std::string DeliverShipments(ClientTutorialHelper& guide) {
  if (!IsAtHome()) return guide.ReturnHome();
  const LogicCapitalShipData& kind = *Tables().GetTransportShip();
  const ClientCapitalShip *free = nullptr, *busy = nullptr;
  // A selected free ship stays once it is found, otherwise the last free one wins: of A, B and C
  // with B selected the result is B, with none selected it is C.
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips) {
    const auto* const view = ship.m_data == &kind && IsOwn(ship) ? ViewOf<ClientCapitalShip>(&ship) : nullptr;
    if (view && view->IsTravelling()) busy = view;
    else if (view && !IsSelected(free)) free = view;
  }
  // Shown even if another transport is free, since the returned text is dropped and the
  // instruction follows below.
  if (busy) guide.ShowHint(TutorialTarget{TopBar::Instance->HydrogenPanel, nullptr}, "TID_TUT_HINT_HYDRO");
  if (free) return Trade(guide, *free);
  // Another transport is built only if there is none at all; if all are travelling, the player
  // waits.
  return busy ? guide.Hide() : guide.BuildShip(kind);
}
