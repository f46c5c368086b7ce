#include "client/dialogs/missions/bluestar.h"
#include "client/dialogs/missions/redstar.h"
#include "client/dialogs/missions/whitestar.h"
#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "tests/screens/shown/home.h"

/// The scanner in one state of its mission.
static void ShowRedStar(Widget at, void (*prepare)(LogicHumanPlayer& player)) {
  const auto* const home = Make<ShownHome>(at);
  prepare(*LocalPlayer());
  Make<RedStarDialog>(at)->Show(home->FindBuilding("RedStarScanner"));
}
static const Screen s_scan{"redstar-scan", [](Widget at) {
                             ShowRedStar(at, [](LogicHumanPlayer& player) {
                               player.HasCompletedRSTutorial = true;
                               player.RedStarManager.MaxStarLevel = 4;
                               player.InfluencePoints = 1000000;
                               player.AllianceId = 1;
                             });
                           }};

static const Screen s_search{"redstar-search", [](Widget at) {
                               ShowRedStar(at, [](LogicHumanPlayer& player) {
                                 LogicStarManager& mission = player.RedStarManager;
                                 mission.Searching = true;
                                 mission.SearchStartedTimestamp = LogicTime::GetFutureTimestamp(-40);
                                 mission.MaxSearchTimestamp = LogicTime::GetFutureTimestamp(80);
                               });
                             }};
static const Screen s_found{"redstar-found", [](Widget at) {
                              ShowRedStar(at, [](LogicHumanPlayer& player) {
                                player.RedStarManager.CurrentStarId = 2;
                                player.RedStarManager.StarName = "Orion 12";
                                player.RedStarManager.CurrentStarSupernovaTimestamp =
                                    LogicTime::GetFutureTimestamp(7000);
                                player.TutorialManager.TutorialStep = 1000;
                              });
                            }};
static const Screen s_result{
    "redstar-result", [](Widget at) {
      ShowRedStar(at, [](LogicHumanPlayer& player) {
        player.AllianceId = 1;
        player.RedStarManager.LastStarId = 2;
        player.RedStarManager.LastStarScore = 120;
        player.RedStarManager.ReplayVersion = Globals().ReplayVersion;
        player.RedStarManager.LastRedStarMissionResults.emplace().PlayersWhoContributed = {player.Id};
      });
    }};

/// Two battleships are docked at the scanner, the first one with modules.
static LogicCapitalShip& DockBattleships(const ShownHome& home) {
  LogicSolarSystem& system = home.Star.System();
  LogicSpaceBuilding& scanner = home.FindBuilding("BlueStarScanner");
  LogicCapitalShip* first = nullptr;
  const LogicCapitalShipData* const row = LogicDataTables::Instance->GetBattleship();
  LogicTechManager& tech = LocalPlayer()->TechManager;
  tech.m_unlockededShipLevels[row->m_dataIndex] = 4;
  for (int i = 0; i < 2; ++i) {
    auto ship = std::make_unique<LogicCapitalShip>(row, true);
    ship->SetOwnerPlayer(LocalPlayer()->Id);
    ship->UpgradeToLevel(4);
    LogicCapitalShip& docked = system.AddFleet(std::move(ship), false, &scanner);
    if (!first) first = &docked;
  }
  for (const LogicModule& module : first->GetModules()) tech.m_moduleInfos[module.m_data->m_dataIndex] = {0, 0};
  for (const char* const name : {"AreaShield", "EMP", "Teleport"}) {
    const LogicModuleData& module = *LogicDataTables::Instance->GetModuleByName(name);
    const int slot = first->GetModuleInstallSlot(module.m_dataIndex);
    tech.m_moduleInfos[module.m_dataIndex] = {0, 4};
    if (slot != -1) first->AddModule(module, 4, slot, true);
  }
  return *first;
}
static void ShowBlueStar(Widget at, void (*prepare)(const ShownHome& home, LogicHumanPlayer& player)) {
  const auto* const home = Make<ShownHome>(at);
  prepare(*home, *LocalPlayer());
  Make<BlueStarDialog>(at)->Show(home->FindBuilding("BlueStarScanner"));
}
static const Screen s_blueScan{"bluestar-scan", [](Widget at) {
                                 ShowBlueStar(at, [](const ShownHome& home, LogicHumanPlayer& player) {
                                   DockBattleships(home);
                                   player.EconomyManager.MaxFuelStorage = 20000;
                                   player.EconomyManager.MaxBCStorage = 100;
                                   player.BlueStarManager.NextBSCRRewardTs = LogicTime::GetFutureTimestamp(80000);
                                 });
                               }};
static const Screen s_blueDesigns{
    "bluestar-designs", [](Widget at) {
      ShowBlueStar(at, [](const ShownHome& home, LogicHumanPlayer&) {
        LogicCapitalShip& ship = DockBattleships(home);
        for (LogicCapitalShip* const each : home.Star.System().SortedShips.All()) each->SetDockedObjectID(-1);
        home.Star.System().GetOwnerPlayerShipyard()->AddPredeterminedShipDesignFromShip(ship);
      });
    }};
static const Screen s_blueSearch{"bluestar-search", [](Widget at) {
                                   ShowBlueStar(at, [](const ShownHome&, LogicHumanPlayer& player) {
                                     LogicStarManager& match = player.BlueStarManager;
                                     match.Searching = true;
                                     match.SearchStartedTimestamp = LogicTime::GetFutureTimestamp(-7);
                                     match.MaxSearchTimestamp = LogicTime::GetFutureTimestamp(13);
                                   });
                                 }};
static const Screen s_blueOut{"bluestar-out", [](Widget at) {
                                ShowBlueStar(at, [](const ShownHome&, LogicHumanPlayer& player) {
                                  LogicStarManager& match = player.BlueStarManager;
                                  match.CurrentStarId = 2;
                                  match.StarName = "Orion 12";
                                  match.CurrentStarSupernovaTimestamp = LogicTime::GetFutureTimestamp(780);
                                  match.NumBattleshipsSent = 1;  // and lost
                                });
                              }};
static const Screen s_blueResult{"bluestar-result", [](Widget at) {
                                   ShowBlueStar(at, [](const ShownHome&, LogicHumanPlayer& player) {
                                     LogicStarManager& match = player.BlueStarManager;
                                     player.AllianceId = 1;
                                     match.LastStarId = 2;
                                     match.LastStarScore = 2;
                                     match.ReplayVersion = Globals().ReplayVersion;
                                     match.LastMatchCRAwarded = 1240;
                                     match.LastMatchHYAwarded = 1800;
                                     match.LastMatchFRAwarded = 8;
                                   });
                                 }};

/// The scanner of an alliance of nine, of whom the second is left out.
static WhiteStarDialog& ShowWhiteStar(Widget at, void (*prepare)(LogicMessageWhiteStarStatusUpdate& status)) {
  const auto* const home = Make<ShownHome>(at);
  LocalPlayer()->AllianceId = 1;
  LocalPlayer()->AllianceRole = AllianceMemberRole::Leader;
  LogicMessageWhiteStarStatusUpdate status;
  for (int i = 1; i <= 9; ++i) {
    LogicAllianceMember& member = status.EligibleMembers.emplace_back();
    member.Role = AllianceMemberRole(std::min(i / 2, 3));
    member.PlayerInfo.PlayerID = i;
    member.PlayerInfo.PlayerName = i == 3 ? "Wwwwwwwwwwwwwwww" : Text("Member ", i);
    member.PlayerInfo.InfluencePoints = 9000 - 700 * i;
  }
  prepare(status);
  auto* const dialog = Make<WhiteStarDialog>(at);
  dialog->Show(home->FindBuilding("WhiteStarScanner"));
  dialog->OnWhiteStarSearchStatusRetrieved(status);
  return *dialog;
}
static const Screen s_whiteReady{"whitestar-ready",
                                 [](Widget at) { ShowWhiteStar(at, [](LogicMessageWhiteStarStatusUpdate&) {}); }};
static const Screen s_whiteUnable{
    "whitestar-few", [](Widget at) {
      ShowWhiteStar(at, [](LogicMessageWhiteStarStatusUpdate& status) { status.EligibleMembers.resize(2); });
    }};
static const Screen s_whiteSearch{"whitestar-search", [](Widget at) {
                                    ShowWhiteStar(at, [](LogicMessageWhiteStarStatusUpdate& status) {
                                      status.MaxSearchEndTime = LogicTime::GetFutureTimestamp(25);
                                    });
                                  }};
static const Screen s_whiteFound{"whitestar-found", [](Widget at) {
                                   ShowWhiteStar(at, [](LogicMessageWhiteStarStatusUpdate& status) {
                                     status.MatchedStarId = 7;
                                     status.MatchedStarName = "Aurora Gate";
                                     status.MatchedStarSupernova = LogicTime::GetFutureTimestamp(400000);
                                   });
                                 }};
