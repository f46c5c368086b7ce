#include "client/dialogs/replays/star.h"
#include "client/player/queries.h"
#include "logic/missions/bluestar.h"
#include "logic/players/humanplayer.h"
#include "tests/screens/shown/home.h"

static void ShowStar(Widget at, SampleStar::Kinds kind, int tab) {
  LogicSolarSystem& star = Make<ShownHome>(at, kind)->Star.System();
  const LogicStaticObject& place = *star.SortedStaticObjects.begin();
  using Entry = LogicStarSystemLogEntry;
  for (int type = Entry::FleetJumpedIn; type < Entry::PlanetAbandoned; ++type)
    star.AddLogEntry(Entry(Entry::LogEntryType(type), LocalPlayer()->Id, place.ObjectID));
  if (star.BlueStarStats) star.BlueStarStats->MatchEnded = true;
  auto& player = star.m_lstAllPlayersInThisSystem[LocalPlayer()->Id];
  if (!player) player = std::make_unique<LogicPlayerInfo>();
  player->PlayerName = "Wwwwwwwwwwwwww";
  Make<StarDialog>(at)->ShowTab(tab);
}
static const Screen s_starHome{"star", [](Widget at) { ShowStar(at, SampleStar::RichHome, 0); }};
static const Screen s_starLog{"star-events", [](Widget at) { ShowStar(at, SampleStar::RichHome, 1); }};
static const Screen s_starRed{"star-red", [](Widget at) { ShowStar(at, SampleStar::RedStar, 0); }};
static const Screen s_starBlue{"star-blue", [](Widget at) { ShowStar(at, SampleStar::BlueStar, 0); }};
static const Screen s_starWhite{"star-white", [](Widget at) { ShowStar(at, SampleStar::WhiteStar, 0); }};
