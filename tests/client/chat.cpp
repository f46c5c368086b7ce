#include <doctest/doctest.h>

#include "client/dialogs/chat/window.h"
#include "client/player/objectives.h"
#include "client/player/queries.h"
#include "client/tutorial/manager.h"
#include "client/view/shownstar.h"
#include "client/view/transitions.h"
#include "logic/core/datatables.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/world/star.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/login.h"
#include "net/messages/requests/stars.h"
#include "tests/client/otherplayer.h"

// Players talk. A second one has a client of his own.

static void OpenChat(PlayedClient& client, std::string_view page) {
  if (!ChatWindow::Instance->IsChatVisible()) client.Tap("chat handle");
  client.Run(1);
  client.Tap(Loc(page));
  client.Run(0.5);
}

static void Say(PlayedClient& client, std::string_view text) {
  client.Tap("chat line");
  client.Type(text);
  client.Press(Key::Enter);
}

static void TakeName(PlayedClient& client, const std::string& name) {
  LogicMessageChangePlayerName message;
  message.RequestedName = name;
  ClientApplication::Instance->SendMessageToServer(message);
  client.RunUntil([&] { return LocalPlayer()->Name == name && client.Shows("chat handle"); });
}

static const OtherPlayer::Trick s_takeName("take name", [](PlayedClient& his, const std::string& name) {
  TakeName(his, name);
  return "";
});
static const OtherPlayer::Trick s_openChat("open chat", [](PlayedClient& his, const std::string& page) {
  OpenChat(his, page);
  return "";
});
static const OtherPlayer::Trick s_say("say", [](PlayedClient& his, const std::string& text) {
  Say(his, text);
  return "";
});

template <class Message> static void Send(Message message) {
  ClientApplication::Instance->SendMessageToServer(message);
}

static const OtherPlayer::Trick s_join("ask to join", [](PlayedClient&, const std::string& alliance) {
  LogicMessageJoinAlliance request;
  request.AllianceId = std::stoll(alliance);
  Send(request);
  return "";
});
static const OtherPlayer::Trick s_goToStar("go to star", [](PlayedClient&, const std::string& star) {
  StartTransitionToSolarSystem(std::stoll(star));
  return "";
});

/// Where the marker of a ping is, in thousandths.
static std::string FindPing() {
  for (const auto& effect : ShownStar::Instance->Scene->WorldEffects.All())
    if (effect->Picture == FindLook("PingIndicatorTemplate"))
      return Text(std::lround(effect->Where.offset.at.x * 1000), " ", std::lround(effect->Where.offset.at.y * 1000));
  return "";
}
static const OtherPlayer::Trick s_findPing("find ping", [](PlayedClient&, const std::string&) { return FindPing(); });

TEST_CASE("what one types in the global channel, the other reads at once, with name and pictures") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  OtherPlayer other(home.Folder.Path / "other", client);
  TakeName(client, "Isolde");
  other.Do("take name", "Caldo");
  OpenChat(client, "TID_UI_GLOBAL");
  other.Do("open chat", "TID_UI_GLOBAL");

  Say(client, "hi 😀");
  const std::string line = "hi <quad class=\"1f600\" />";
  client.RunUntil([&] { return client.Shows(line) && other.Shows(line); });
  CHECK(other.Shows("Isolde"));
  CHECK(Find(client.FindShown("chat line"), "hi 😀 ") == nullptr);
  Say(client, " \u3000 ");  // nothing, on a Japanese keyboard too
  other.Do("say", "hello <color=red>you</color>");
  client.RunUntil([&] { return client.Shows("hello <color=red>you</color>"); });
  client.Press(Key::Escape);  // leaves the field
  client.Press(Key::Escape);
  client.Run(1);
  CHECK(home.Server.Count("says LogicMessageGlobalChat") == 2);
  CHECK((!client.Shows(line) && client.IsInPlay()));
}

TEST_CASE("allies find each other in the chat: a request, a red star, and a place in it") {
  PlayedHome home(PlayedHome::WithObjectives);
  PlayedClient& client = home.Client;
  OtherPlayer other(home.Folder.Path / "other", client);
  TakeName(client, "Isolde");
  other.Do("take name", "Caldo");
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = "Quiet Lanterns";
  founding.JoinType = uint8_t(LogicAlliance::AllianceJoinType::ApplyToJoin);
  Send(founding);
  client.RunUntil([] { return LocalPlayer()->AllianceId != 0; });

  other.Do("ask to join", std::to_string(LocalPlayer()->AllianceId));
  client.RunUntil([] { return ChatWindow::Instance->GetNumUnreadChats(ChatContainer::Alliance) > 0; });
  client.Tap("chat handle");
  client.Run(1);
  client.Tap(Loc("TID_UI_ACCEPT"));
  client.RunUntil([&] { return client.Shows(Loc("TID_CHAT_REQUEST_ACCEPT", "Isolde")); });

  // The first star is for one, but his ally may look.
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = 0;
  Send(search);
  client.RunUntil([] { return LocalPlayer()->RedStarManager.CurrentStarId != 0; });
  const int64_t star = LocalPlayer()->RedStarManager.CurrentStarId;
  StartTransitionToSolarSystem(star);
  other.Do("go to star", std::to_string(star));
  client.RunUntil([&] { return client.IsInPlay() && client.System().SolarSystemID == star; });
  client.RunUntil([&] { return other.Do("is in play") == "yes"; });

  client.Tap("chat handle");
  client.Run(1);
  client.Tap(client.System().m_star->m_customName);
  client.Run(1);
  client.Tap("ping");
  client.Run(1);
  CHECK(!client.Shows("chat handle"));
  client.Press(Key::Escape);  // not now
  client.Run(1);
  client.Tap("chat handle");
  client.Run(1);
  if (!client.Shows("ping")) client.Tap(client.System().m_star->m_customName);  // somebody else has asked to join
  client.Run(1);
  client.Tap("ping");
  client.Run(1);
  SolarSystemCamera::Instance->SetCameraPosition({10, -7.25f}, false);
  client.Tap(Loc("TID_UI_SEND"));
  for (const auto& find : {std::function(FindPing), std::function([&] { return other.Do("find ping"); })}) {
    client.RunUntil([&] { return !find().empty(); });
    CHECK(find() == "10000 -7248");
  }
  CHECK(home.Server.Stop() == 0);
}

TEST_CASE("what was not read counts until it is, whoever begins again meanwhile") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "7"});
  const auto countUnread = [] { return ChatWindow::Instance->GetNumUnreadChats(ChatContainer::Alliance); };
  const auto comeBack = [](PlayedClient& client) {
    client.RunUntil([&] { return client.IsInPlay(); });
    client.Run(1);
  };
  {
    PlayedClient client(folder.Path / "client", server);
    client.Start();
    LogicMessageCreateAlliance founding;
    founding.AllianceToCreate.m_allianceName = "Quiet Lanterns";
    Send(founding);
    client.RunUntil([] { return LocalPlayer()->AllianceId != 0; });
    OtherPlayer other(folder.Path / "other", client);
    other.Do("ask to join", std::to_string(LocalPlayer()->AllianceId));
    client.RunUntil([&] { return countUnread() == 1; });
    other.Do("open chat", "TID_UI_ALLIANCE");
    other.Do("say", "Good morning");
    client.RunUntil([&] { return countUnread() == 2; });
  }
  server.Stop();
  server.Restart();
  {
    PlayedClient client(folder.Path / "client", server);
    comeBack(client);
    CHECK(countUnread() >= 2);  // others may have joined
    const vec2 handle = ToPixels(client.FindShown("chat handle").GetRect().Centre());
    client.Drag(handle, handle + vec2{0, 400});
    client.Run(1);
    CHECK((client.Shows("Good morning") && countUnread() == 0));
  }
  PlayedClient client(folder.Path / "client", server);
  comeBack(client);
  CHECK(countUnread() == 0);
}

TEST_CASE("the chat opens at what is new, however far one has read back before") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  ChatWindow& chat = *ChatWindow::Instance.Get();
  for (int i = 1; i <= 40; ++i) {
    LogicStreamEntry entry;
    entry.ID = i;
    entry.entryLine = Text("line ", i);
    chat.AddChatMessage(ChatContainer::LocalStar, entry);
  }
  client.Tap("chat handle");
  client.Run(1);
  const auto seesLast = [&] { return chat.Root.GetRect().Contains(Find(chat.Root, "line 40").GetRect().Centre()); };
  REQUIRE(seesLast());
  client.Scroll(ToPixels(chat.Root.GetRect().Centre()), 20);
  client.Run(0.5);
  REQUIRE(!seesLast());
  client.Tap("chat handle");
  client.Run(1);
  client.Tap("chat handle");
  client.Run(1);
  CHECK(seesLast());
}

TEST_CASE("upright, an open chat leaves in reach what stands at the top, and the guide leads out of it") {
  PlayedHome home(PlayedHome::WithObjectives);
  PlayedClient& client = home.Client;
  client.Tap("player-info");
  client.Run(0.5);
  client.Tap(Loc("TID_UI_CLAIM"));  // the next one leads to a ship
  client.RunUntil([&] { return client.Shows("0 / 10"); });
  client.Press(Key::Escape);
  ShowObjectiveTutorial = true;
  client.RunUntil([] { return bool(ClientTutorialManager::Instance->GetTarget().View); });
  client.Tap("chat handle");
  client.Run(1);
  const Widget handle = client.FindShown("chat handle");
  for (const char* const name : {"credits", "store", "fleet", "settings"}) {
    const Rect button = client.FindShown(name).GetRect();
    CHECK_MESSAGE((!Overlap(button, handle.GetRect()) && button.lo.y > ChatWindow::Instance->Root.GetRect().hi.y),
                  name);
  }
  client.Tap("fleet");
  client.Run(0.5);
  client.Tap(Loc(LogicDataTables::Instance->GetBattleship()->TID));
  client.Run(1);
  CHECK(!ChatWindow::Instance->IsChatVisible());  // it would hide the ship
  client.Tap("chat handle");
  client.Run(1);
  REQUIRE(ClientTutorialManager::Instance->GetTarget().Control == handle);
  client.Tap(handle);
  client.Run(1);
  CHECK(ClientTutorialManager::Instance->GetTarget().View);

  client.Tap(handle);
  client.SetServer(nullptr);
  client.RunUntil([&] { return client.Shows("connection-problem"); });
  client.Run(1);
  CHECK(!Overlap(client.FindShown("connection-problem").GetRect(), handle.GetRect()));
}

TEST_CASE("in a wide window, who plays and the way home stand beside an open chat") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  client.Resize({1024, 768});
  client.Run(0.5);
  client.Tap("chat handle");
  client.Run(1);
  const Rect player = client.FindShown("player-info").GetRect();
  CHECK(player.lo.x > ChatWindow::Instance->Root.GetRect().hi.x);
  CHECK(player.hi.x < client.FindShown("credits").GetRect().lo.x);
}
