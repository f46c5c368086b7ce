#pragma once

#include "logic/fwd.h"

// Every class of the client by name: headers need no more of each other.

// What runs all of it
class Game;
class Main;

// Layers, dialogs, popups and lists
class ConfirmDialog;
class ModalDialogBase;
class PopupBase;
class ScrollArea2;
class TabContainer;
class UILayer;
class UILayers;

// Fingers, mouse and camera
class BackgroundClickHandler;
class InputManager;
class MouseTooltip;
class SolarSystemCamera;

// What is heard
class MusicPlayer;
class SFXManager;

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
class InfoRows;
class ShipMoveHelper2;
class StarScene;

// What lies over it
class HUD;
class HUDMessageManager;
class RadialSelectionBar;
class SimpleDialog;

// Answers of the server that screens show
struct LogicMessageArtifactRewards;
