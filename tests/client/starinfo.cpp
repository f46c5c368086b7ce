#include <doctest/doctest.h>

#include "client/dialogs/replays/star.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "tests/client/playedclient.h"

TEST_CASE("a star tells how much of it is explored, what there was to earn, and what happens") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  client.SetServer(nullptr);  // it would not agree to what follows
  LogicSolarSystem& star = client.System();
  std::vector<LogicSector>& sectors = star.HexGrid.Sectors;
  REQUIRE(sectors.size() == 37);
  for (size_t i = 0; i < sectors.size(); ++i) sectors[i].SectorDataIndex = i < 12 ? 1 : -1;
  Toggle<StarDialog>();
  client.Run(0.5);
  CHECK(client.Shows(Loc("TID_STAR_GOALS_HOMESTAR_PCT_EXPLORED", 34)));

  const auto getCredits = [&] {
    return client.FindShown(Loc("TID_STAR_GOALS_HOMESTAR_PCT_EXPLORED", 34)).Get()->Parent->Children[2]->Text;
  };
  const std::string credits = getCredits();
  for (LogicStaticObject& object : star.SortedStaticObjects) object.m_lstTradeJobs.clear();
  client.RunFrame();
  CHECK(getCredits() == credits);

  client.Tap(Loc("TID_UI_EVENTS"));
  const std::string text = Loc("TID_CHAT_ENTRY_ABANDONED_SYSTEM");
  CHECK(!client.Shows(text));
  star.AddLogEntry({LogicStarSystemLogEntry::PlayerAbandonedSystem, LocalPlayer()->Id, -1});
  client.RunFrame();
  CHECK(client.Shows(text));
}
