#include "tests/play/headlessclient.h"

#include <doctest/doctest.h>

#include "net/messages/answers/stars.h"
#include "net/messages/requests/login.h"

using namespace std::chrono_literals;

namespace {

struct Host final : LogicCallbacks {
  HeadlessClient::Events Heard;
  void onServerConnectionLost(int reason) override { Heard.LostConnections.push_back(reason); }
  void OnCommandFailed(const std::string& TID, const std::string&) override { Heard.RefusedOrders.push_back(TID); }
  void onCheckpointReceived() override { ++Heard.Checkpoints; }
  void OnSimpleInfoReceived(int type, const std::string&, bool, const std::string&) override {
    Heard.Notices.push_back(type);
  }
  void ShowOfflineReportFromCurrentPlayerData() override { ++Heard.OfflineReports; }
  void OnDeviceLinkCodeReceived(const std::string& code, int) override { Heard.LinkCode = code; }
  void OnReplayDataReceived(std::shared_ptr<LogicReplay> replay, bool) override { Heard.Replay = std::move(replay); }
  void HandleFutureCommandsList(const LogicMessageFutureCommandsForAllianceResponse& message) override {
    Heard.FutureOrders.push_back(message.FutureCommands);
  }
  void onSolarSystemChatMessageReceived(const LogicStreamEntry& entry, bool) override {
    Heard.StarChat.push_back(entry);
  }
  void OnAllianceChatReceived(const LogicStreamEntry& entry) override { Heard.AllianceNews.push_back(entry); }
  void OnAllianceInfoRetrieved(int64_t, const std::vector<uint8_t>& page) override { Heard.AlliancePage = page; }
  void onGlobalChatMessagesReceived(const std::vector<LogicStreamEntry>& entries) override {
    Heard.GlobalChat.insert(Heard.GlobalChat.end(), entries.begin(), entries.end());
  }
  void debug_error(const std::string& line) override { Heard.Errors.push_back(line); }
};

}  // namespace

HeadlessClient::HeadlessClient(const std::filesystem::path& folder, ServerProcess& server)
    : Link(server.Settings), m_folder(folder), m_server(server) {}

HeadlessClient::~HeadlessClient() {
  App.reset();
  std::erase(s_loaded, this);
  if (s_loaded.empty()) LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
}

HeadlessClient::Events& HeadlessClient::Heard() const { return static_cast<Host&>(*LogicCallbacks::Instance).Heard; }

void HeadlessClient::Load() {
  App.reset();
  std::erase(s_loaded, this);
  m_server.Order("advance 0");
  m_firstLine = m_server.Log.size();
  LogicCallbacks::Instance = std::make_unique<Host>();
  App = std::make_unique<ClientApplication>(DataFolder, Link);
  s_loaded.push_back(this);
}

void HeadlessClient::LogIn() {
  for (int tries = 0; tries < 10; ++tries) {
    ClientApplication::CurrentAccountInfoProvider = std::make_shared<AccountInfoProvider>(m_folder);
    App->StartServerThread();
    RunUntil([&] { return App->CurrentSolarSystem && App->m_localPlayer; });
    if (!IsLost()) return;
    Load();
  }
  FAIL("no way to the server");
}

void HeadlessClient::RunUntil(const std::function<bool()>& isDone) {
  for (int i = 1; i < 10000; ++i, std::this_thread::sleep_for(1ms)) {
    if (IsLost() || isDone()) return;
    if (WhileWaiting) WhileWaiting();
    for (HeadlessClient* client : s_loaded) {
      client->App->Update(0.001f);
      if (i % 100 == 0) client->App->SendMessageToServer(LogicMessageKeepAlive());  // soon shows a line that is dead
    }
  }
  FAIL("it does not come");
}

void HeadlessClient::Play(int milliseconds) {
  for (HeadlessClient* client : s_loaded) client->App->WaitForConnection();  // time must not overtake what they say
  m_server.Order(Text("advance ", milliseconds));
  int checkpoints = 0;
  for (const HeadlessClient* client : s_loaded) checkpoints += client->CountCheckpoints();
  for (HeadlessClient* client : s_loaded) client->App->Update(0.001f);  // a farewell brings no checkpoint
  RunUntil([&] { return Heard().Checkpoints == checkpoints; });
  for (HeadlessClient* client : s_loaded)
    while (!client->App->IsBlockedWaitingForNextCheckpoint() && !IsLost()) client->App->Update(1);
}

/// How many the server has sent since the login. A system comes with one.
int HeadlessClient::CountCheckpoints() const {
  const std::string hears = Text(App->m_loggedInAccount->m_Id, " hears ");
  return int(
      std::count_if(m_server.Log.begin() + ptrdiff_t(m_firstLine), m_server.Log.end(), [&](const std::string& line) {
        return line == hears + "LogicMessageCheckpoint" || line == hears + "LogicMessageSolarSystemData";
      }));
}

bool HeadlessClient::IsInStep(int numTurns) {
  RunUntil([&] {
    m_server.Order("advance 0");
    return m_server.Count("says LogicMessageValidateClientTurn") >= numTurns;
  });
  for (const std::string& line : m_server.Log)
    if (line.starts_with("error") || line.starts_with("system ")) MESSAGE(line);
  for (const std::string& error : Heard().Errors) MESSAGE(error);
  return !IsLost() && Heard().Errors.empty() && m_server.Stop() == 0;
}
