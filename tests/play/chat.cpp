#include "net/messages/requests/social.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

/// What players have written. Natives have talked before.
static std::vector<std::string> GetLines(const std::vector<LogicStreamEntry>& entries) {
  constexpr int64_t lastNative = 1000;
  std::vector<std::string> lines;
  for (const LogicStreamEntry& entry : entries)
    if (entry.sender->PlayerID > lastNative) lines.push_back(entry.entryLine);
  return lines;
}

namespace {

struct Speaker {
  ServerProcess& Server;
  const Pilot Client;

  /// All who listen have heard it by then.
  template <class Message> void Say(Message message) const {
    std::string name = typeid(Message).name();
    name.replace(0, name.find_first_not_of("0123456789"), "says ");
    const int before = Server.Count(name);
    Client.Say(std::move(message));
    Client.Client.RunUntil([&] {
      Server.Order("advance 0");
      return Server.Count(name) > before;
    });
    Client.Client.Play(1000);
  }
  template <class Message> void Write(const std::string& line) const {
    Message message;
    message.m_chatLine = line;
    Say(std::move(message));
  }
};

}  // namespace

TEST_CASE("all who read a chat hear each line once, and find it there after a restart of the server") {
  using Lines = std::vector<std::string>;
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient first(folder.Path / "first", server);
  auto second = std::make_unique<HeadlessClient>(folder.Path / "second", server);
  const Speaker host{server, {first}}, guest{server, {*second}};
  for (HeadlessClient* client : {&first, second.get()}) client->Load();
  for (HeadlessClient* client : {&first, second.get()}) client->LogIn();
  const HeadlessClient::Events& heard = first.Heard();

  guest.Client.Visit(host.Client.Player().HomeSolarSystemId);
  guest.Write<LogicMessageSendSolarSystemChatLine>("May I?");  // he has no say in the home of another
  host.Write<LogicMessageSendSolarSystemChatLine>("Welcome <b>home</b> 🙂");
  CHECK(GetLines(heard.StarChat) == Lines(2, "Welcome <b>home</b> 🙂"));

  host.Say(LogicMessageConnectToGlobalChat());
  guest.Write<LogicMessageGlobalChat>("Anybody there?");
  guest.Say(LogicMessageConnectToGlobalChat());
  host.Write<LogicMessageGlobalChat>("Yes");
  CHECK(GetLines(heard.GlobalChat) == Lines{"Anybody there?", "Anybody there?", "Yes", "Yes"});

  // However long the lines are, those who come later can still read.
  const std::string longest = [] {
    std::string text;
    while (int(text.size()) < 3 * (Globals().MaxChatLineLength - 1)) text += "文";
    return text;
  }();
  for (int i = 0; i < 50; ++i) host.Write<LogicMessageGlobalChat>(longest);
  const int64_t lastId = heard.GlobalChat.back().ID;

  second.reset();
  server.Stop();
  server.Restart();
  first.Link = server.Settings;
  first.Start();
  host.Say(LogicMessageConnectToGlobalChat());
  CHECK(GetLines(first.Heard().StarChat) == Lines{"Welcome <b>home</b> 🙂"});
  CHECK(first.Heard().GlobalChat.size() > 10);
  CHECK(first.Heard().GlobalChat.back().ID == lastId);
}
