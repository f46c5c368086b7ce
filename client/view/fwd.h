#pragma once

#include "logic/fwd.h"

// Every view by name: headers need no more of each other.

// What the player sees of a star system
class ClientAsteroidField;
class ClientBSAnomaly;
class ClientCapitalShip;
class ClientKorvathStation;
class ClientMoon;
class ClientObject;
class ClientPlanet;
class ClientProjectile;
class ClientSector;
class ClientSpaceBuilding;
class ClientStar;
class ClientStaticObject;
class StarScene;

// What serves them
class IClientObjectDragHandler;
class InfoRows;
class ShipMoveHelper2;
