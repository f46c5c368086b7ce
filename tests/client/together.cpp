#include <doctest/doctest.h>

#include "client/dialogs/players/diplomacy.h"
#include "client/player/queries.h"
#include "client/view/transitions.h"
#include "logic/commands/world/buildings.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/login.h"
#include "net/messages/requests/social.h"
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

// Diplomacy

static void OpenDiplomacy(const std::string& ownName) {
  LogicMessageChangePlayerName message;
  message.RequestedName = ownName;
  ClientApplication::Instance->SendMessageToServer(message);
  for (const LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects)
    if (object.m_data == LogicDataTables::Instance->GetDiplomacyCenter())
      Toggle<DiplomacyLinkDialog>(static_cast<const LogicSpaceBuilding&>(object));
}

static const OtherPlayer::Trick s_openDiplomacy("open diplomacy", [](PlayedClient&, const std::string& ownName) {
  OpenDiplomacy(ownName);
  return "";
});
static const OtherPlayer::Trick s_accept("accept", [](PlayedClient& his, const std::string& player) {
  his.Tap(Find(his.FindShown(player).Get()->Parent, Loc("TID_UI_ACCEPT")).Get()->Parent);
  return "";
});

TEST_CASE("two neighbours link their homes and part again, and both see it without reopening anything") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  OtherPlayer other(home.Folder.Path / "other", client);
  OpenDiplomacy("Isolde");
  other.Do("open diplomacy", "Caldo");
  client.Run(1);
  LogicMessageRequestDiplomacyContact request;
  request.targetPlayerId = other.GetId();
  ClientApplication::Instance->SendMessageToServer(request);
  client.RunUntil([&] { return client.Shows(Loc("TID_UI_CANCEL")) && client.Shows("Caldo"); });
  client.RunUntil([&] { return other.Shows(Loc("TID_UI_ACCEPT")) && other.Shows("Isolde"); });
  other.Do("accept", "Isolde");

  const std::string end = Loc("TID_DIPLOMACY_DLG_END_RELATIONS");
  client.RunUntil([&] { return client.Shows(end) && other.Shows(end); });
  CHECK((client.Shows("Caldo") && other.Shows("Isolde")));
  client.Tap(end);
  client.Run(0.5);
  client.Tap("yes");
  client.RunUntil([&] { return !client.Shows(end) && !other.Shows(end); });
  CHECK(home.Server.Stop() == 0);
}

TEST_CASE("a new centre is linked while an older one is being built, and stays so when that is given up") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const LogicSpaceBuildingData* const kind = LogicDataTables::Instance->GetDiplomacyCenter();
  const auto getCentres = [kind] {
    std::vector<LogicSpaceBuilding*> centres;
    for (LogicStaticObject& object : CurrentSolarSystem()->SortedStaticObjects)
      if (object.m_data == kind) centres.push_back(static_cast<LogicSpaceBuilding*>(&object));
    return centres;
  };
  const auto order = [](CommandRef command) { CHECK(ClientApplication::Instance->SendClientCommand(command)); };
  const LogicPlanet& builder = *client.System().GetHomePlanet();
  for (size_t count = 2; count <= 3; ++count) {
    const LogicVector2 place = FindPlaceFor(*kind, builder).value();
    order(std::make_shared<LogicBuySpaceBuildingCommand>(builder, place.x, place.y, *kind));
    client.RunUntil([&] { return getCentres().size() == count; });
  }
  const LogicSpaceBuilding &older = *getCentres()[1], &newer = *getCentres()[2];
  CHECK(!newer.IsUnderUpgrade());
  const int price = Globals().GetNumPremiumCurrencyForTime(newer.GetRemainingConstructionOrUpgradeTimeInSeconds());
  order(std::make_shared<LogicSpeedUpConstructionCommand>(newer, price));
  client.RunUntil([&] { return !newer.IsUnderConstruction(); });

  LogicMessageRequestDiplomacyContact request;  // from the first centre, which waits for an answer already
  for (const int64_t native : {40, 20}) {
    request.targetPlayerId = native;
    ClientApplication::Instance->SendMessageToServer(request);
  }
  client.RunUntil([&] { return newer.LinkedDiplomacyPlayerId == request.targetPlayerId; });
  order(std::make_shared<LogicCancelBuildingConstructionCommand>(older));
  client.RunUntil([&] { return getCentres().size() == 2; });
  client.Run(1);
  CHECK(LocalPlayer()->DiplomacyManager.GetPlayerIdAtBuilding(1) == request.targetPlayerId);
}
