#include "client/dialogs/alliances/alliances.h"

#include <doctest/doctest.h>

#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "logic/players/humanplayer.h"
#include "tests/client/otherplayer.h"

static const OtherPlayer::Trick s_lookAt("look at alliance", [](PlayedClient& his, const std::string& alliance) {
  ShowAlliance(std::stoll(alliance));
  his.Run(0.5);
  return "";
});
static const OtherPlayer::Trick s_rank("tell rank", [](PlayedClient&, const std::string&) {
  return LocalPlayer()->AllianceId == 0 ? "none" : std::to_string(int(LocalPlayer()->AllianceRole));
});

TEST_CASE("a player founds an alliance, another one joins, is promoted and removed, and both see each step at once") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  Toggle<AlliancesDialog>();
  client.Run(0.5);
  client.Tap(Loc("TID_CORP_TAB_CREATE_CORP"));
  client.Tap("alliance-name");
  client.Type("Quiet Lanterns");
  client.Tap("done");
  client.RunUntil([&] { return LocalPlayer()->AllianceId != 0 && client.Shows("Quiet Lanterns"); });

  OtherPlayer other(home.Folder.Path / "other", client);
  const std::string name = "Caldo";  // both may begin with the same
  other.Do("take name", name);
  other.Do("look at alliance", std::to_string(LocalPlayer()->AllianceId));
  client.RunUntil([&] { return other.Shows("Quiet Lanterns"); });
  other.Tap(Loc("TID_UI_JOIN"));
  client.RunUntil([&] { return other.Do("tell rank") == "3"; });

  client.RunUntil([&] { return client.Shows(name); });
  client.Tap(name);
  client.RunUntil([&] { return client.Shows(Loc("TID_PLAYER_DETAILS_PROMOTE")); });
  client.Tap(Loc("TID_PLAYER_DETAILS_PROMOTE"));
  client.RunUntil([&] { return other.Do("tell rank") == "2"; });

  client.Run(0.5);
  client.Tap(name);
  client.RunUntil([&] { return client.Shows(Loc("TID_PLAYER_DETAILS_KICK")); });
  client.Tap(Loc("TID_PLAYER_DETAILS_KICK"));
  client.Run(0.5);
  client.Tap("yes");
  client.RunUntil([&] { return other.Do("tell rank") == "none" && !client.Shows(name); });
  CHECK(other.Shows(Loc("TID_CORP_TAB_CREATE_CORP")));  // his pages have changed with him
}
