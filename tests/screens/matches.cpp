#include <doctest/doctest.h>

#include "client/dialogs/missions/bluestarrewards.h"
#include "client/dialogs/missions/whitestar.h"
#include "client/dialogs/missions/whitestarscores.h"
#include "client/gallery/samplestar.h"
#include "client/player/queries.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/players/humanplayer.h"
#include "tests/screens/interface.h"

TEST_CASE("a leader leaves out two of nine: the next five play, and the server hears of the two") {
  Interface interface;
  const SampleStar home(SampleStar::RichHome);
  LocalPlayer()->AllianceId = 1;
  LocalPlayer()->AllianceRole = AllianceMemberRole::Leader;
  auto* const dialog = interface.Modal().AddObject<WhiteStarDialog>();
  dialog->Show(*home.System().GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetWhiteStarScanner()));
  LogicMessageWhiteStarStatusUpdate status;
  for (int i = 1; i <= 9; ++i) status.EligibleMembers.emplace_back().PlayerInfo.PlayerID = i;
  dialog->OnWhiteStarSearchStatusRetrieved(status);
  interface.Run(30);

  const Widget rows = dialog->GetRows()[0]->Root.Get()->Parent;
  for (const size_t row : {1, 4}) Find(rows.Item(row), "include").Tell(Event::Click);
  interface.Run();
  std::string positions;
  for (size_t i = 0; i < 9; ++i) {
    const Widget position = rows.Item(i).Item(0).Item(0);
    positions += Text(position.Shown() ? position.GetText() : "", ",");
  }
  CHECK(positions == "1,,2,3,,4,5,,,");
  CHECK(Find(dialog->Root, Loc("TID_WS_VERSUS_BRACKET", 5)).Shown());
  CHECK(Find(dialog->Root, Loc("TID_WS_NEXT_PARTICIPANT_LEVEL", 10)).Shown());
  CHECK(dialog->GetSearch().MatchSize == 5);
  CHECK(dialog->GetSearch().ExclusionList == std::vector<int64_t>{2, 5});
  rows.Item(2).Tell(Event::Click);
  interface.Run(30);
  status.EligibleMembers.emplace_back().PlayerInfo.PlayerID = 10;  // somebody joins
  dialog->OnWhiteStarSearchStatusRetrieved(status);
  interface.Run(30);
  CHECK(interface.Popups().Root.ItemCount() == 1);  // what can be done with the third
  CHECK((dialog->GetRows().size() == 10 && dialog->GetSearch().ExclusionList == std::vector<int64_t>{2, 5}));
}

TEST_CASE("who joins another alliance in the middle of a white star is still on his old side there") {
  const SampleStar star(SampleStar::WhiteStar);
  const LogicWhiteStarMissionStats& match = *star.System().WhiteStarStats;
  LogicHumanPlayer& player = *LocalPlayer();
  player.AllianceId = match.Alliance2.m_allianceId;
  CHECK(GetSides(match)[0].Alliance.m_allianceId == match.Alliance2.m_allianceId);
  player.WhiteStarInfo.emplace();
  player.WhiteStarInfo->StarID = star.System().SolarSystemID;
  player.WhiteStarInfo->AllianceID = match.Alliance1.m_allianceId;
  CHECK(GetSides(match)[0].Alliance.m_allianceId == match.Alliance1.m_allianceId);
}

TEST_CASE("blue stars bring hydrogen up to the limits of a match and of a day") {
  const SampleStar home(SampleStar::NewHome);
  LogicStarManager& matches = LocalPlayer()->BlueStarManager;
  LocalPlayer()->EconomyManager.MaxFuelStorage = 20000;  // 5 % of it a match, 20 % a day
  const struct {
    int HadToday, SecondsOfDay, Expected;
  } cases[] = {{0, 5000, 1000}, {3500, 5000, 500}, {4000, 5000, 0}, {4000, -1, 1000}};
  for (const auto& c : cases) {
    matches.CurrentBSHydroAwardedSoFarToday = c.HadToday;
    matches.HydroRewardsDayEndTs = LogicTime::GetFutureTimestamp(c.SecondsOfDay);
    CAPTURE(c.HadToday);
    CHECK(GetMaxHydrogenReward() == c.Expected);
  }
}
