#include "client/dialogs/trade/trade.h"

#include "client/dialogs/trade/jump.h"
#include "client/dialogs/trade/relay.h"
#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/planet.h"
#include "tests/screens/shown/home.h"

static const Screen s_trade{"trade", [](Widget at) {
                              const auto* const home = Make<ShownHome>(at);
                              const auto isLoader = [](const LogicCapitalShip& ship) {
                                return ship.IsTransportFleet();
                              };
                              const auto& planet = *home->Star.System().GetHomePlanet();
                              Make<TradeDialog>(at)->Show(planet, &home->Find<LogicCapitalShip>(isLoader));
                            }};
/// At a red star: one artifact waits, one comes on board, one is there.
static const Screen s_tradeArtifacts{"trade-artifacts", [](Widget at) {
                                       const auto* const star = Make<ShownHome>(at, SampleStar::RedStar);
                                       auto& ship = star->Find<LogicCapitalShip>([](const LogicCapitalShip& s) {
                                         return s.IsTransportFleet() && s.OwnerPlayerId == 1;
                                       });
                                       LogicStaticObject& dock = *ship.GetDockedObject();
                                       for (const int i : {0, 1, 2}) {
                                         auto artifact = std::make_unique<LogicTransportItem>();
                                         artifact->ShipmentUID = 1000 + i;
                                         artifact->Artifact = &LogicDataTables::Instance->m_lstArtifactData[4];
                                         if (i == 1) artifact->LoadingTimerTicks = artifact->GetTimeToLoadInTicks() / 3;
                                         if (i == 0) dock.m_lstTradeJobs.push_back(std::move(artifact));
                                         else ship.AddTradeJob(std::move(artifact));
                                       }
                                       Make<TradeDialog>(at)->Show(dock, &ship);
                                     }};

/// All ships are at the red star scanner.
static const Screen s_jump{"jump", [](Widget at) {
                             const auto* const home = Make<ShownHome>(at);
                             LocalPlayer()->RedStarManager.CurrentStarId = 2;
                             LogicSpaceBuilding& gate = home->FindBuilding("RedStarScanner");
                             for (LogicCapitalShip& ship : home->Star.System().SortedShips)
                               ship.SetDockedObjectID(gate.ObjectID);
                             const auto isLoader = [](const LogicCapitalShip& s) { return s.IsTransportFleet(); };
                             Make<JumpDialog>(at)->Show(home->Find<LogicCapitalShip>(isLoader));
                           }};

static const Screen s_jumpToWhiteStar{
    "jump-whitestar", [](Widget at) {
      const auto* const home = Make<ShownHome>(at);
      LocalPlayer()->WhiteStarInfo.emplace().StarID = 2;
      auto& ship = home->Find<LogicCapitalShip>([](const LogicCapitalShip& s) { return s.IsTransportFleet(); });
      ship.SetDockedObjectID(home->FindBuilding("WhiteStarScanner").ObjectID);
      Make<JumpDialog>(at)->Show(ship);
    }};

/// Two sectors are relayed, and the relay has room for more.
static const Screen s_relay{"relay", [](Widget at) {
                              const auto* const home = Make<ShownHome>(at);
                              LogicSolarSystem& system = home->Star.System();
                              auto& relay = home->FindBuilding("ShipmentRelay");
                              relay.m_upgradeLevel = 5;
                              relay.GetLogicComponent<LogicShipmentTeleportComponent>()->NumFragmentsStored = 14;
                              int relayed = 0;
                              for (LogicSector& sector : system.HexGrid.Sectors)
                                if (relayed < 2 && sector.IsValidForShipmentTeleport())
                                  sector.StartShipmentTeleport(100000 - 30000 * relayed++, 20, system);
                              Make<ShipmentRelayDialog>(at)->Show(relay);
                            }};
