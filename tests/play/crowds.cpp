#include "logic/core/config.h"
#include "tests/play/bareclient.h"
#include "tests/play/testfolder.h"

// Many want to come in at one moment. The server takes them as fast as it can, and nobody locks others out.

using Result = LogicMessageLoginResult;

namespace {

struct GameData {
  GameData() {
    LogicConfig::initialize(false, "LogicData");
    LogicDataTables::LoadAll();
  }
};

struct Crowd {
  ServerProcess& Server;
  std::vector<std::unique_ptr<TestLine>> Lines{};

  /// Each over a line of his own.
  template <class Message> void Say(int count, Message message, int device = 1) {
    message.overallMD5 = CsvHashes(LogicDataTables::s_csvFilenames).OverallMD5;
    for (int i = 0; i < count; ++i) {
      Lines.push_back(std::make_unique<TestLine>(Server.Connect(device)));
      Lines.back()->SendMessage(message);
    }
  }
  /// How many have been told this after some time.
  int CountAnswers(int result, int milliseconds) {
    Server.Order(Text("advance ", milliseconds));
    return int(std::ranges::count_if(Lines, [&](const auto& line) {
      line->Update();
      const auto* const answer = line->Received.empty() ? nullptr : dynamic_cast<Result*>(line->Received[0].get());
      return answer && answer->m_resultCode == result;
    }));
  }
};

}  // namespace

TEST_CASE("of many newcomers at one place most come in, and who would wait for long is told so") {
  const GameData data;
  const TestFolder folder;
  ServerProcess server(folder.Path);
  Crowd crowd{server};
  crowd.Say(55, LogicMessageRequestNewAccount());
  crowd.Say(1, LogicMessageRequestNewAccount(), 2);
  CHECK(crowd.CountAnswers(Result::Accepted, 5000) == 51);
  CHECK(std::ranges::count_if(crowd.Lines, [](const auto& line) {
          return !line->Received.empty() && line->Received[0]->MessageType() == LogicMessageDisconnectForReason::Type;
        }) == 3);
  CHECK(crowd.CountAnswers(Result::Accepted, 20000) == 53);
}

TEST_CASE("logins count for their player, and wrong passwords do not") {
  const GameData data;
  const TestFolder folder;
  ServerProcess server(folder.Path);
  BareClient player(server);
  player.LogIn();
  LogicMessageRequestLogin login;
  login.Id = player.Id;
  Crowd strangers{server}, devices{server};
  strangers.Say(30, login);
  login.Password = player.Find<Result>()->m_account->m_password;
  devices.Say(12, login);
  CHECK(strangers.CountAnswers(Result::UnknownAccount, 1000) == 30);
  CHECK(devices.CountAnswers(Result::Accepted, 0) == 10);
  CHECK(devices.CountAnswers(Result::Accepted, 4000) == 12);
}
