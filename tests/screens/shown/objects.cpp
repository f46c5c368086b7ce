#include "client/dialogs/objectinfo.h"
#include "client/dialogs/production.h"
#include "logic/core/datatables.h"
#include "logic/ships/capitalship.h"
#include "logic/world/planet.h"
#include "tests/screens/shown/home.h"

static void ShowInfo(Widget at, const LogicGameObject& object, bool isUpgradeScreen) {
  Make<ClientObjectInfoDialog>(at)->Show(*ViewOf<ClientObject>(&object), isUpgradeScreen);
}

static const Screen s_ship{"info-ship", [](Widget at) {
                             const auto* const home = Make<ShownHome>(at);
                             const auto isMiner = [](const LogicCapitalShip& ship) { return ship.IsMiningFleet(); };
                             ShowInfo(at, home->Find<LogicCapitalShip>(isMiner), false);
                           }};
static const Screen s_planet{
    "info-planet", [](Widget at) { ShowInfo(at, *Make<ShownHome>(at)->Star.System().GetHomePlanet(), true); }};
static const Screen s_building{"info-building",
                               [](Widget at) { ShowInfo(at, Make<ShownHome>(at)->FindBuilding("Shipyard"), true); }};
static const Screen s_scanner{"info-scanner", [](Widget at) {
                                const auto* const home = Make<ShownHome>(at);
                                LocalPlayer()->HasCompletedRSTutorial = true;
                                LocalPlayer()->RedStarManager.MaxStarLevel = 8;  // the next has no limit
                                ShowInfo(at, home->FindBuilding("RedStarScanner"), true);
                              }};
static const Screen s_ships{"production-ships", [](Widget at) {
                              const auto* const home = Make<ShownHome>(at);
                              Make<ProductionDialog>(at)->Show(home->FindBuilding("Shipyard"));
                            }};
static const Screen s_design{"production-design", [](Widget at) {
                               const auto* const home = Make<ShownHome>(at);
                               auto* const dialog = Make<ProductionDialog>(at);
                               dialog->Show(home->FindBuilding("Shipyard"));
                               dialog->ShowUpgradeShipDesignArea(*LogicDataTables::Instance->GetMinerShip());
                             }};
static const Screen s_buildings{"production-buildings", [](Widget at) {
                                  const auto* const home = Make<ShownHome>(at);
                                  Make<ProductionDialog>(at)->Show(*home->Star.System().GetHomePlanet());
                                }};
