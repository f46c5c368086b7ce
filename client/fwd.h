#pragma once

#include "logic/fwd.h"

// Every class of the client by name: headers need no more of each other.

// The shown star system
class ClientAsteroidField;
class ClientBSAnomaly;
class ClientCapitalShip;
class ClientKorvathStation;
class ClientMoon;
class ClientObject;
class ClientPlanet;
class ClientProjectile;
class ClientSector;
class ClientSolarSystemListener;
class ClientSpaceBuilding;
class ClientStar;
class ClientStaticObject;
class HexGridRenderer;
class IClientObjectDragHandler;
class StarScene;

// What lies over it
class HUD;
class HUDMessageManager;
class SimpleDialog;

// Answers of the server that screens show
struct LogicMessageArtifactRewards;
