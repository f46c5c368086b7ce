#pragma once

#include <map>

#include "client/view/staticobject.h"

/// A ring round a place shows how full of shipments it is.
void DrawWaitingShipments(Canvas& canvas, const Xf& toScreen, const ClientStaticObject& place);

/// The cargo of a transport, block upon block beside its hull. `ship` is the ship's place on the screen.
void DrawCargo(Canvas& canvas, Pen pen, const Xf& ship, const LogicCapitalShip& transport);

/// Where the shipments of the selected transport or place are to go, by object id, and how many to each.
std::map<int, int> CountDestinations(const ClientObject& selected);
/// Marks them.
void DrawDestinations(Canvas& canvas, const Xf& toScreen, const StarScene& scene);
