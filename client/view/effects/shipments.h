#pragma once

#include "client/view/staticobject.h"

/// A ring round a place shows how full of shipments it is.
void DrawWaitingShipments(Canvas& canvas, const Xf& toScreen, const ClientStaticObject& place);

/// The cargo of a transport, block upon block beside its hull. `ship` is the ship's place on the screen.
void DrawCargo(Canvas& canvas, Pen pen, const Xf& ship, const LogicCapitalShip& transport);

/// Marks where the shipments of the selected transport or place are to go, and how many to each.
void DrawDestinations(Canvas& canvas, const Xf& toScreen, const ClientObject& selected);
