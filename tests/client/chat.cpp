#include <doctest/doctest.h>

#include "client/dialogs/chat/window.h"
#include "client/player/queries.h"
#include "logic/players/humanplayer.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/login.h"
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
  client.Run(0.5);
  CHECK((client.Shows(line) && other.Shows(line) && other.Shows("Isolde")));
  CHECK(Find(client.FindShown("chat line"), "hi 😀 ") == nullptr);
  other.Do("say", "hello <color=red>you</color>");
  client.Run(0.5);
  CHECK(client.Shows("hello <color=red>you</color>"));
  client.Press(Key::Escape);  // leaves the field
  client.Press(Key::Escape);
  client.Run(1);
  CHECK((!client.Shows(line) && client.IsInPlay()));
}
