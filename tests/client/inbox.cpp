#include "client/dialogs/inbox/inbox.h"

#include <doctest/doctest.h>

#include "client/dialogs/linkdevice.h"
#include "client/player/queries.h"
#include "logic/commands/world/planets.h"
#include "logic/players/humanplayer.h"
#include "logic/world/planet.h"
#include "tests/client/otherplayer.h"

static const std::vector<std::string> c_rich{"--seed", "7", "--rich-homes"};
static const auto c_hasLetter = [] { return !LocalPlayer()->InboxManager.m_messagesList.empty(); };

TEST_CASE("a deleted letter is gone, though the player leaves at once") {
  const TestFolder folder;
  ServerProcess server(folder.Path, c_rich);
  {
    PlayedClient client(folder.Path / "client", server);
    client.Start();
    client.RunUntil(c_hasLetter);  // of one who wants to link with him
    CHECK(LocalPlayer()->InboxManager.GetNumUnread() == 1);
    client.Tap("events");
    client.Run(1);
    CHECK(LocalPlayer()->InboxManager.GetNumUnread() == 1);  // he sees the news
    const auto tellsOfLetter = [&] {
      const Widget count = client.FindShown("!");
      return count && Overlap(count.GetRect(), InboxDialog::Instance->Root.GetRect());
    };
    CHECK(tellsOfLetter());
    client.Tap(Loc("TID_UI_INBOX"));
    client.Run(1);
    CHECK(LocalPlayer()->InboxManager.GetNumUnread() == 0);
    CHECK(!tellsOfLetter());
    client.Tap("delete");
  }
  server.Stop();
  server.Restart();
  PlayedClient client(folder.Path / "client", server);
  client.RunUntil([&] { return client.IsInPlay(); });
  CHECK(!c_hasLetter());
}

TEST_CASE("news are there with their pictures, and count until they are seen, and without them the game goes on") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  NewsManager& news = client.TheGame().News;
  const std::string site = Text("http://127.0.0.1:", home.Server.Settings.WebPort, "/");
  const auto open = [&](const std::string& page) {
    news.Fetch(site + page);
    if (InboxDialog::Instance) InboxDialog::Instance->OnCancelled();
    client.RunUntil([&] { return !news.IsFetching(); });
    client.Run(0.5);  // the inbox has closed
    const int numUnread = news.GetNumUnread();
    client.Tap("events");
    client.Run(1);
    return numUnread;
  };
  ClientSettingsManager::Instance->Values.LastNewsItemSeen = 1;
  CHECK(open("news/news_en.json") == 2);
  client.RunUntil([&] { return client.Shows("A new season of the blue stars"); });
  CHECK(news.GetImage(site + "news/season.jpg"));
  CHECK(news.GetNumUnread() == 0);
  CHECK(ClientSettingsManager::Instance->Values.LastNewsItemSeen == 3);

  for (const char* page : {"terms_en.html", "nowhere"}) {
    CHECK(open(page) == 0);
    client.Tap(Loc("TID_UI_NEWS"));
    client.RunUntil([&] { return client.Shows(Loc("TID_NEWS_EMPTY")); });
  }
}

TEST_CASE("what has happened while the player was away is told once") {
  const TestFolder folder;
  ServerProcess server(folder.Path, c_rich);
  const auto play = [&](const std::function<void(PlayedClient&)>& doThings) {
    PlayedClient client(folder.Path / "client", server);
    const auto isNew = [&] { return client.Shows(Loc("TID_INTRO_MSG_ACCEPT")); };
    client.RunUntil([&] { return isNew() || client.IsInPlay(); });
    if (isNew()) client.Start();
    client.Run(1);
    doThings(client);
    client.Run(1);
  };
  const auto showsReport = [](PlayedClient& client) { return client.Shows(Loc("TID_UI_OFFLINE_REPORT")); };
  play([&](PlayedClient& client) {
    CHECK(!showsReport(client));
    const LogicPlanet& planet = *client.System().GetHomePlanet();
    CHECK(client.TheGame().App.SendClientCommand(
        std::make_shared<LogicUpgradePlanetCommand>(planet, planet.GetNextUpgradeCost())));
  });
  server.Stop();
  server.Restart(90061000);
  play([&](PlayedClient& client) {
    CHECK(showsReport(client));
    client.Tap(Loc("TID_UI_CONTINUE"));
  });
  play([&](PlayedClient& client) { CHECK(!showsReport(client)); });
}

TEST_CASE("a game that was begun on one device goes on on another by its code") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  OtherPlayer other(home.Folder.Path / "other", client);
  const auto openLink = [](const auto& tap) {
    tap("settings");
    tap(Loc("TID_SETTINGS_DLG_LINK_DEVICE"));
  };
  openLink([&](const std::string& name) { client.Tap(name), client.Run(0.5); });
  client.Tap(Loc("TID_LINK_DEVICE_THIS_IS_OLD"));
  const std::string old = "oooo oooo oooo";
  LinkDeviceDialog::Instance->SetCode("oooooooooooo", 1);  // it expires before anybody has entered it
  client.RunUntil([&] { return client.FindShown("code").GetText().size() == old.size(); });
  client.Run(1);
  client.RunUntil([&] {
    const std::string_view shown = client.FindShown("code").GetText();
    return shown.size() == old.size() && shown != old;
  });
  std::string code(client.FindShown("code").GetText());
  code[0] = char(std::toupper(code[0]));

  openLink([&](const std::string& name) { other.Tap(name), client.Run(0.5); });
  other.Tap(Loc("TID_LINK_DEVICE_THIS_IS_NEW"));
  client.Run(0.5);
  other.Tap("enter-code");
  other.Type(code);
  const int64_t id = LocalPlayer()->Id;
  CHECK(other.GetId() != id);
  other.Tap("submit-code");
  client.RunUntil([&] { return other.Shows("yes"); });
  client.Run(0.5);
  other.Tap("yes");
  client.Run(0.5);
  client.RunUntil([&] { return other.Do("is in play") == "yes"; });
  CHECK(other.GetId() == id);
}
