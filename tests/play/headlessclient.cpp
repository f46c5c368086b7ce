#include "tests/play/headlessclient.h"

#include <doctest/doctest.h>

using namespace std::chrono_literals;

namespace {

struct Host final : LogicCallbacks {
  HeadlessClient::Events Heard;
  void onServerConnectionLost(int reason) override { Heard.LostConnections.push_back(reason); }
  void OnCommandFailed(const std::string& TID, const std::string&) override { Heard.RefusedOrders.push_back(TID); }
  void onCheckpointReceived() override { ++Heard.Checkpoints; }
  void debug_error(const std::string& line) override { Heard.Errors.push_back(line); }
};

}  // namespace

HeadlessClient::HeadlessClient(const std::filesystem::path& folder, ServerProcess& server)
    : m_folder(folder), m_server(server) {}

HeadlessClient::~HeadlessClient() {
  App.reset();
  std::erase(s_loaded, this);
  if (s_loaded.empty()) LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
}

HeadlessClient::Events& HeadlessClient::Heard() const { return static_cast<Host&>(*LogicCallbacks::Instance).Heard; }

void HeadlessClient::Load() {
  App.reset();
  std::erase(s_loaded, this);
  LogicCallbacks::Instance = std::make_unique<Host>();
  App = std::make_unique<ClientApplication>("LogicData", m_server.Settings);
  s_loaded.push_back(this);
}

void HeadlessClient::LogIn() {
  ClientApplication::CurrentAccountInfoProvider = std::make_shared<AccountInfoProvider>(m_folder);
  App->StartServerThread();
  RunUntil([&] { return App->CurrentSolarSystem && App->m_localPlayer; });
}

void HeadlessClient::RunUntil(const std::function<bool()>& isDone) {
  for (int i = 0; i < 10000; ++i, std::this_thread::sleep_for(1ms)) {
    if (isDone()) return;
    for (HeadlessClient* client : s_loaded) client->App->Update(0.001f);
  }
  FAIL("it does not come");
}

void HeadlessClient::Play(int milliseconds) {
  m_server.Order(Text("advance ", milliseconds));
  const int checkpoints =
      m_server.Count("hears LogicMessageCheckpoint") + m_server.Count("hears LogicMessageSolarSystemData");
  RunUntil([&] { return Heard().Checkpoints == checkpoints; });
  for (HeadlessClient* client : s_loaded)
    while (!client->App->IsBlockedWaitingForNextCheckpoint() && Heard().LostConnections.empty()) client->App->Update(1);
}

bool HeadlessClient::IsInStep(int numTurns) {
  RunUntil([&] {
    m_server.Order("advance 0");
    return m_server.Count("says LogicMessageValidateClientTurn") >= numTurns || !Heard().LostConnections.empty();
  });
  for (const std::string& line : m_server.Log)
    if (line.starts_with("error") || line.starts_with("system ")) MESSAGE(line);
  for (const std::string& error : Heard().Errors) MESSAGE(error);
  return Heard().LostConnections.empty() && Heard().Errors.empty() && m_server.Stop() == 0;
}
