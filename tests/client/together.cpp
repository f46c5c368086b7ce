#include <doctest/doctest.h>

#include "client/player/queries.h"
#include "client/view/transitions.h"
#include "logic/players/humanplayer.h"
#include "tests/client/otherplayer.h"

// What two players do together

static const OtherPlayer::Trick s_visit("visit", [](PlayedClient& his, const std::string& player) {
  StartTransitionToPlayersSystem(std::stoll(player));
  his.RunFrame();
  return "";
});
static const OtherPlayer::Trick s_whereIsHe("whose star", [](PlayedClient& his, const std::string&) {
  return std::to_string(his.IsInPlay() ? his.System().OwnerPlayerId : 0);
});

TEST_CASE("a player looks at another one's home, and both stay in step") {
  PlayedHome home;
  const std::string host = std::to_string(LocalPlayer()->Id);
  {
    OtherPlayer guest(home.Folder.Path / "guest", home.Client);
    CHECK(guest.GetId() != LocalPlayer()->Id);
    guest.Do("visit", host);
    home.Client.RunUntil([&] { return guest.Do("whose star") == host; });
    home.Client.Run(5);
    CHECK(guest.Do("whose star") == host);
  }
  CHECK(home.Server.Stop() == 0);  // no checksum differed
}
