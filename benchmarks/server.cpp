#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/digests.h"
#include "net/client/clientapplication.h"
#include "tests/fuzz/messages.h"
#include "tests/play/serverprocess.h"
#include "tests/play/testfolder.h"

using Time = std::chrono::steady_clock;

static double GetMillisecondsSince(Time::time_point start) {
  return std::chrono::duration<double, std::milli>(Time::now() - start).count();
}

/// From the connect to a running system.
static double LogIn(const LinkSettings& settings) {
  ClientApplication client("LogicData", settings);
  const auto start = Time::now();
  client.StartServerThread();
  while (!client.CurrentSolarSystem || client.CurrentSolarSystem->CurrentSubtick == 0) {
    client.Update(0.1f);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return GetMillisecondsSince(start);
}

/// A player who only looks at his home. The simulation on his side is not the server's concern.
static std::unique_ptr<TestLine> MakeViewer(const ServerProcess& server, int device) {
  auto viewer = std::make_unique<TestLine>(server.Connect(device));
  LogicMessageRequestNewAccount login;
  login.requestedName = "Viewer";
  login.overallMD5 = CsvHashes(LogicDataTables::s_csvFilenames).OverallMD5;
  viewer->SendMessage(login);
  return viewer;
}

int main() {
  const TestFolder folder;
  LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
  ClientApplication::CurrentAccountInfoProvider = std::make_shared<AccountInfoProvider>(folder.Path);
  ServerProcess server(folder.Path, {"--rich-homes"});
  double fastest = 1e9;
  for (int i = 0; i < 5; ++i) fastest = std::min(fastest, LogIn(server.Settings));
  std::printf("connect_to_running_system %.0f ms 300\n", fastest);

  constexpr int homes = 200, homesOfOneDevice = 40;
  std::vector<std::unique_ptr<TestLine>> viewers;
  for (int i = 0; i < homes; ++i) {
    viewers.push_back(MakeViewer(server, 2 + i / homesOfOneDevice));
    server.Order("advance 50");
  }
  constexpr int seconds = 40;  // with a save
  const double start = server.GetCpuSeconds();
  for (size_t step = 0; step < seconds * 20; ++step) {
    for (size_t i = step % 20; i < viewers.size(); i += 20) {  // each reports once a second
      LogicMessageValidateClientTurn report;
      viewers[i]->SendMessage(report);
      viewers[i]->Update();
    }
    server.Order("advance 50");
  }
  const double used = server.GetCpuSeconds() - start;
  const auto isPlaying = [](const auto& viewer) { return viewer->IsConnected() && viewer->Received.size() > seconds; };
  if (const auto served = std::ranges::count_if(viewers, isPlaying); served != homes) {
    std::fprintf(stderr, "Only %d of %d homes were served.\n", int(served), homes);
    return 1;
  }
  std::printf("server_load_of_200_homes %.1f %%_of_a_core 3\n", 100 * used / seconds);
}
