#include "client/dialogs/alliances/alliances.h"

#include <doctest/doctest.h>

#include "client/dialogs/players/otherplayer.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/stars.h"
#include "tests/client/otherplayer.h"

static const OtherPlayer::Trick s_lookAt("look at alliance", [](PlayedClient& his, const std::string& alliance) {
  ShowAlliance(std::stoll(alliance));
  his.Run(0.5);
  return "";
});
static const OtherPlayer::Trick s_close("close dialog", [](PlayedClient& his, const std::string&) {
  his.Press(Key::Escape);
  his.Run(0.5);
  return "";
});
static const OtherPlayer::Trick s_accept("accept invitation", [](PlayedClient& his, const std::string&) {
  his.Tap("events");
  his.Run(1);
  his.Tap(Loc("TID_UI_INBOX"));
  his.Run(0.5);
  his.Tap(Loc("TID_UI_ACCEPT"));
  return "";
});
static const OtherPlayer::Trick s_credits("tell credits", [](PlayedClient&, const std::string&) {
  return std::to_string(LocalPlayer()->EconomyManager.GetStoredBC());
});
static const OtherPlayer::Trick s_letter("count letters", [](PlayedClient&, const std::string& text) {
  return std::to_string(
      std::ranges::count(LocalPlayer()->InboxManager.m_messagesList, text, &LogicInboxMessage::StringParam));
});
static const OtherPlayer::Trick s_rank("tell rank", [](PlayedClient&, const std::string&) {
  return LocalPlayer()->AllianceId == 0 ? "none" : std::to_string(int(LocalPlayer()->AllianceRole));
});

TEST_CASE("a player founds an alliance, another one joins, rises and is removed, and both see each step at once") {
  const TestFolder folder;
  const std::string data = CopyData(folder.Path / "data", {{"globals.csv", "CreationCost,2000", "CreationCost,60000"}});
  ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes", "--data", data});
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  client.Run(1);
  const int crystals = LocalPlayer()->GetPremiumCurrency();
  Toggle<AlliancesDialog>();
  client.Run(0.5);
  client.Tap(Loc("TID_CORP_TAB_CREATE_CORP"));
  client.Tap("alliance-name");
  client.Type("Quiet Lanterns");
  client.Tap("join-type");
  client.Tap("done");
  client.Run(0.5);
  client.Tap("buy");  // what he lacks
  client.RunUntil([&] { return LocalPlayer()->AllianceId != 0 && client.Shows("Quiet Lanterns"); });
  CHECK(LocalPlayer()->EconomyManager.GetStoredBC() == 0);
  CHECK(LocalPlayer()->GetPremiumCurrency() == crystals - Globals().GetNumPremiumCurrencyForBC(10000));

  OtherPlayer other(folder.Path / "other", client);
  const std::string name = "Caldo";  // both may begin with the same
  other.Do("take name", name);
  other.Do("look at alliance", std::to_string(LocalPlayer()->AllianceId));
  client.RunUntil([&] { return other.Shows("Quiet Lanterns"); });
  other.Tap(Loc("TID_UI_JOIN"));

  // Natives ask, too.
  const std::string accept = Loc("TID_UI_ACCEPT");
  client.Press(Key::Escape);
  client.Run(0.5);
  client.Tap("chat handle");
  client.Run(1);
  client.Tap(Loc("TID_UI_ALLIANCE"));
  while (other.Do("tell rank") != "3") {
    client.RunUntil([&] { return client.Shows(accept); });
    client.Tap(accept);
    client.Run(0.5);
  }
  other.Do("close dialog");
  other.Do("open chat", "TID_UI_ALLIANCE");
  client.RunUntil([&] { return client.Shows(accept); });
  CHECK(!other.Shows(accept));

  Toggle<AlliancesDialog>();
  client.RunUntil([&] { return client.Shows(name); });
  client.Tap(name);
  client.RunUntil([&] { return client.Shows(Loc("TID_PLAYER_DETAILS_PROMOTE")); });
  client.Tap(Loc("TID_PLAYER_DETAILS_PROMOTE"));
  client.RunUntil([&] { return other.Do("tell rank") == "2" && other.Shows(accept); });
  other.Tap(accept);
  client.RunUntil([&] { return other.Shows(Loc("TID_CHAT_REQUEST_ACCEPT", name)); });

  other.Do("look at alliance", std::to_string(LocalPlayer()->AllianceId));
  client.Tap(name);
  client.RunUntil([&] { return client.Shows(Loc("TID_PLAYER_DETAILS_KICK")); });
  client.Tap(Loc("TID_PLAYER_DETAILS_KICK"));
  client.Run(0.5);
  client.Tap("yes");
  client.RunUntil([&] { return other.Do("tell rank") == "none" && !client.Shows(name); });
  CHECK(other.Shows(Loc("TID_CORP_TAB_CREATE_CORP")));  // his pages have changed with him
}

TEST_CASE("whoever has fought for a white star is paid, though he was removed, or has left, or is away") {
  const TestFolder folder;
  const std::string data = CopyData(folder.Path / "data", {{"stars.csv", "600,                  12", "50,0"},
                                                           {"solar_system_gen_data.csv", "432000", "4000"},
                                                           {"globals.csv", "5!10!15", "2!10!15"}});
  ServerProcess server(folder.Path, {"--seed", "7", "--rich-homes", "--data", data});
  PlayedClient client(folder.Path / "client", server);
  client.Start();
  client.Run(1);
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = "Quiet Lanterns";
  ClientApplication::Instance->SendMessageToServer(founding);
  client.RunUntil([] { return LocalPlayer()->AllianceId != 0; });
  const auto isFighting = [] { return LocalPlayer()->WhiteStarInfo && LocalPlayer()->WhiteStarInfo->StarID != 0; };
  const auto getCredits = [] { return LocalPlayer()->EconomyManager.GetStoredBC(); };
  const int ownCredits = getCredits();
  int hisCredits = 0;
  {
    OtherPlayer other(folder.Path / "other", client);
    other.Do("ask to join", std::to_string(LocalPlayer()->AllianceId));
    client.RunUntil([&] { return other.Do("tell rank") == "3"; });
    LogicMessageSearchForWhiteStar search;
    search.MatchSize = 2;
    ClientApplication::Instance->SendMessageToServer(search);
    client.Run(10);
    client.RunUntil(isFighting);

    LogicMessageKickAllianceMember kick;
    kick.TargetPlayerId = other.GetId();
    ClientApplication::Instance->SendMessageToServer(kick);
    client.RunUntil([&] { return other.Do("tell rank") == "none"; });
    Open<OtherPlayerInfoDialog>(other.GetId());
    client.RunUntil([&] { return client.Shows(Loc("TID_PLAYER_DETAILS_INVITE")); });
    client.Tap(Loc("TID_PLAYER_DETAILS_INVITE"));
    client.Run(1);
    other.Do("accept invitation");
    client.RunUntil([&] { return other.Do("tell rank") == "3"; });
    hisCredits = std::stoi(other.Do("tell credits"));
  }
  ClientApplication::Instance->SendMessageToServer(LogicMessageLeaveAlliance());
  client.RunUntil([] { return LocalPlayer()->AllianceId == 0; });
  client.Minimise(4000);
  client.Run(1);
  client.RunUntil([&] { return client.IsInPlay() && !isFighting(); });
  CHECK(getCredits() > ownCredits + 60000);  // an hour's income came before the reward, which fills the storage

  OtherPlayer other(folder.Path / "other", client);
  CHECK(std::stoi(other.Do("tell credits")) - hisCredits == getCredits() - ownCredits);
  CHECK(other.Do("count letters", "TID_INBOX_WHITE_STAR_DRAWN") == "1");
  CHECK(other.Do("tell rank") == "0");  // he comes before the natives who are members for longer
}
