#include <doctest/doctest.h>

#include "client/dialogs/replays/star.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "logic/players/humanplayer.h"
#include "tests/client/playedclient.h"

TEST_CASE("what happens in a star joins its list while that is open") {
  PlayedHome home;
  Toggle<StarDialog>();
  home.Client.Run(0.5);
  home.Client.Tap(Loc("TID_UI_EVENTS"));
  const std::string text = Loc("TID_CHAT_ENTRY_ABANDONED_SYSTEM");
  CHECK(!home.Client.Shows(text));
  home.Client.System().AddLogEntry({LogicStarSystemLogEntry::PlayerAbandonedSystem, LocalPlayer()->Id, -1});
  home.Client.RunFrame();
  CHECK(home.Client.Shows(text));
}
