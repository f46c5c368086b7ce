#include "client/dialogs/leaderboards/leaderboards.h"

#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "tests/screens/shown/home.h"

static const Screen s_boards{"leaderboards", [](Widget at) {
                               Make<ShownHome>(at);
                               auto* const dialog = Make<LeaderboardsDialog>(at);
                               std::vector<LogicPlayerLeaderboardEntry> entries(200);
                               for (int i = 0; i < 200; ++i) {
                                 entries[size_t(i)].PlayerInfo.PlayerID = i ? 100 + i : LocalPlayer()->Id;
                                 entries[size_t(i)].PlayerInfo.PlayerName = Text("Wwwwwwwwwww", i);
                                 entries[size_t(i)].PlayerInfo.InfluencePoints = 1200000 - 1000 * i;
                               }
                               dialog->ReceiveLeaderboards(entries, 0, 0, 0, {});
                             }};
static const Screen s_shipBoard{"leaderboards-ships", [](Widget at) {
                                  Make<ShownHome>(at);
                                  auto* const dialog = Make<LeaderboardsDialog>(at);
                                  dialog->Show(LeaderboardsDialog::ByShips);
                                  LogicShipInfo ship;
                                  ship.dataIdx = LogicDataTables::Instance->GetBattleship()->m_dataIndex;
                                  ship.upgradeLevel = 3;
                                  ship.XP = 1234567;
                                  ship.ownerPlayer.emplace().PlayerName = "Maro Vey";
                                  ship.installedModules = {{1, 1}, {5, 2}, {9, 3}, {12, 4}, {7, 3}};
                                  dialog->ReceiveShipLeaderboards({ship, ship, ship, ship}, 100000);
                                }};
static const Screen s_allianceBoard{"leaderboards-alliances", [](Widget at) {
                                      Make<ShownHome>(at);
                                      auto* const dialog = Make<LeaderboardsDialog>(at);
                                      dialog->Show(LeaderboardsDialog::ByRedStars);
                                      std::vector<LogicAllianceLeaderboardEntry> entries(12);
                                      for (int i = 0; i < 12; ++i) {
                                        LogicAllianceHeader& header = entries[size_t(i)].AllianceInfo;
                                        header = {i + 1, "Wwwwwwwwwwwwwwwwwwww", 23, 100000, i * 100, 9000, i};
                                      }
                                      const PrivateRSEventData event{-1000, 100000, 3, {1, 10, 50}, {5000, 2000, 1000}};
                                      dialog->ReceiveAllianceLeaderboards(entries, 2, &event);
                                    }};
