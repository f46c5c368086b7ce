#include "net/messages/requests/login.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

static void Enter(const Pilot& pilot, const std::string& code) {
  LogicMessageLinkToDeviceWithCode message;
  message.Code = code;
  pilot.Say(std::move(message));
  pilot.Client.Play(100);
}

TEST_CASE("a game goes on on another device by its code, once, and who guesses codes is sent away") {
  using Info = LogicMessageSimpleInfo;
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  auto first = std::make_unique<HeadlessClient>(folder.Path / "first", server);
  HeadlessClient second(folder.Path / "second", server);
  for (HeadlessClient* client : {first.get(), &second}) client->Load();
  for (HeadlessClient* client : {first.get(), &second}) client->LogIn();
  const Pilot old{*first}, other{second};
  const int64_t game = old.Player().Id;

  LogicMessageRequestNewLinkCode request;
  request.Platform = 1;
  old.Say(std::move(request));
  const HeadlessClient::Events& heard = second.Heard();
  old.PlayUntil([&] { return !heard.LinkCode.empty(); }, 10);
  CHECK(heard.LinkCode.size() == 12);
  for (const char* guess : {"", "abcdefghijkl", "abcdefghijkm"}) Enter(other, guess);
  other.PlayUntil([&] { return heard.Notices.size() == 3; }, 10);
  CHECK(!second.App->PendingAccount);
  for (int i = 0; i < 2; ++i) Enter(other, heard.LinkCode);
  other.PlayUntil([&] { return heard.Notices.size() == 4; }, 10);
  CHECK(heard.Notices == std::vector<int>(4, Info::DeviceLinkCodeNotFound));
  REQUIRE(second.App->PendingAccount);
  CHECK(second.App->PendingAccount->m_Id == game);
  Enter(other, "abcdefghijkn");
  second.RunUntil([] { return false; });
  CHECK(second.IsLost());

  first.reset();
  const Files files(folder.Path / "second");
  const auto ownGame = files.Read("login.info");
  second.App->SwitchToPendingAccount();
  CHECK(files.Read("login.info.before") == ownGame);
  second.Start();
  CHECK(other.Player().Id == game);
}

TEST_CASE("where push messages reach a player stands in no log") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  LogicMessageUpdateDevicePushNotificationToken message;
  message.token = "for-no-eyes";
  client.App->SendMessageToServer(message);
  client.RunUntil([&] {
    server.Order("advance 0");
    return server.Count("says LogicMessageUpdateDevicePushNotificationToken") == 1;
  });
  server.Stop();
  for (const std::string& line : server.Log) CHECK(line.find(message.token) == line.npos);
}
