#include "client/dialogs/alliances/alliances.h"

#include "client/dialogs/alliances/findpages.h"
#include "client/dialogs/alliances/infopage.h"
#include "client/player/queries.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "tests/screens/shown/home.h"

static void PressNamed(Node& node, std::string_view name) {
  if (node.Name == name) return Widget(&node).Tell(Event::Click);
  for (const auto& child : node.Children) PressNamed(*child, name);
}
static LogicAlliance MakeAlliance() {
  LogicAlliance alliance;
  alliance.m_header = {7, "Wwwwwwwwwwwwwwwwwwww", 12, 104620, 86, 3240, 4};
  alliance.m_description = "We trade by day and look for red stars in the evening. Everyone helps, nobody has to.";
  alliance.WSWins = 7;
  LogicWhiteStarHistoricResult result{alliance.m_header, alliance.m_header, 12, 5, 3, Globals().ReplayVersion};
  alliance.WhiteStarHistoricResults = {result, result};
  for (int i = 0; i < 12; ++i) {
    LogicAllianceMember& member = alliance.m_lstMembers.emplace_back();
    member.Role = AllianceMemberRole(std::min(i, 3));
    member.PlayerInfo.PlayerID = i ? 100 + i : LocalPlayer()->Id;
    member.PlayerInfo.PlayerName = "Wwwwwwwwwwwwww";
    member.PlayerInfo.HasAccessToWhiteStars = true;
    member.PlayerInfo.InfluencePoints = 20000 - 1000 * i;
  }
  return alliance;
}
static AlliancesDialog& ShowAlliances(Widget at, int64_t ownAlliance) {
  Make<ShownHome>(at);
  LocalPlayer()->AllianceId = ownAlliance;
  auto& dialog = *Make<AlliancesDialog>(at);
  Stage::The().Update();
  dialog.OnAllianceDataReceived(7, MakeAlliance());
  dialog.OnRecommendedAlliancesReceived({MakeAlliance().m_header, MakeAlliance().m_header});
  return dialog;
}
static const Screen s_alliance{"alliance", [](Widget at) { ShowAlliances(at, 7); }};
static const Screen s_allianceOfOthers{"alliance-of-others", [](Widget at) {
                                         AlliancesDialog& dialog = ShowAlliances(at, 0);
                                         dialog.ShowAllianceFromSearchResult(7);
                                         Stage::The().Update();
                                         dialog.OnAllianceDataReceived(7, MakeAlliance());
                                       }};
/// With a description that leaves no room for the buttons, if one lets it.
static const Screen s_allianceLong{"alliance-long", [](Widget at) {
                                     AlliancesDialog& dialog = ShowAlliances(at, 7);
                                     LogicAlliance alliance = MakeAlliance();
                                     for (int i = 0; i < 40; ++i) alliance.m_description += "\nW";
                                     dialog.OnAllianceDataReceived(7, alliance);
                                   }};
static const Screen s_allianceEnded{"alliance-ended", [](Widget at) {
                                      AlliancesDialog& dialog = ShowAlliances(at, 0);
                                      dialog.ShowAllianceFromSearchResult(8);
                                      Stage::The().Update();
                                      dialog.OnAllianceDataReceived(8, {});
                                    }};
static const Screen s_allianceLevels{"alliance-levels", [](Widget at) {
                                       ShowAlliances(at, 7);
                                       PressNamed(*at.Get(), "levels");
                                       Clock::The().Step(1);
                                     }};
static const Screen s_allianceEdit{"alliance-edit",
                                   [](Widget at) { ShowAlliances(at, 7).ShowEditAlliance(MakeAlliance()); }};
static const Screen s_allianceSearch{"alliance-search", [](Widget at) { ShowAlliances(at, 0).ShowTab(2); }};
static const Screen s_allianceCreate{"alliance-create", [](Widget at) { ShowAlliances(at, 0).ShowTab(1); }};
static const Screen s_allianceList{"alliance-list", [](Widget at) { ShowAlliances(at, 0); }};
static const Screen s_badgeEditor{"badge-editor", [](Widget at) {
                                    ShowAlliances(at, 0).ShowTab(1);
                                    Stage::The().Update();
                                    PressNamed(*at.Get(), "edit-badge");
                                  }};
static const Screen s_allianceMessage{"alliance-message", [](Widget at) { Make<SendAllianceMessageDialog>(at); }};
static const Screen s_regions{"regions", [](Widget at) { Make<SelectRegionDialog>(at)->Show([](int) {}, true); }};
