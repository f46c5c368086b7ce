/*
 * Runs a real ClientApplication against a server that the test plays over a loopback connection.
 * Host takes the place of the library's callbacks and notes what the client reports, while Match
 * owns the listener, the client and the server's end of the line. Run updates both ends in turn
 * until a condition holds, and AcceptNewLine and Expect are built on it.
 */
#pragma once

#include <doctest/doctest.h>
#include <netinet/in.h>
#include <unistd.h>

#include <fstream>
#include <thread>
#include <utility>

#include "logic/core/callbacks.h"
#include "net/client/clientapplication.h"
#include "tests/fuzz/messages.h"

/// Notes what a client tells its host.
struct Host final : LogicCallbacks {
  static inline std::vector<std::string> Events;
  static inline std::shared_ptr<LogicReplay> Replay;
  // A new Match clears Events and Logins, but Checkpoints counts on from one match to the next, so
  // compare it with an earlier value.
  static inline int Checkpoints = 0, Logins = 0;
  void onCheckpointReceived() override { ++Checkpoints; }
  void onServerConnectionLost(int reason) override { Events.push_back(Text("lost ", reason)); }
  void SaveCSVFile(const std::string& fileName, const std::string& data) override {
    Events.push_back(Text("file ", fileName, " ", data));
  }
  void OnPlayerLoggedIn() override { ++Logins; }
  void OnSimpleInfoReceived(int type, const std::string& param, bool, const std::string&) override {
    Events.push_back(Text("notice ", type, param.empty() ? "" : " ", param));
  }
  void ReloadGame() override { Events.push_back("reload"); }
  void OnReplayDataReceived(std::shared_ptr<LogicReplay> replay, bool hasFailed) override {
    Events.push_back(replay ? "replay" : hasFailed ? "damaged replay" : "no replay");
    Replay = std::move(replay);
  }
};

/// A server that the test plays itself, and a client with a folder of its own.
struct Match {
  std::filesystem::path Folder = std::filesystem::temp_directory_path() / Text("login-", getpid());
  // On a socket that does not block, accept4 returns at once when nobody has called, and Run can
  // go on updating the client.
  int Listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
  LinkSettings Settings{"0123456789abcdef", "fedcba9876543210"};
  std::unique_ptr<TestLine> Line;
  std::unique_ptr<ClientApplication> Client;

  Match() {
    std::filesystem::remove_all(Folder);
    // The port stays zero, so the system picks a free one, which getsockname then tells.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    REQUIRE(bind(Listener, reinterpret_cast<sockaddr*>(&address), size) == 0);
    REQUIRE(listen(Listener, 5) == 0);
    getsockname(Listener, reinterpret_cast<sockaddr*>(&address), &size);
    Settings.Ports = {ntohs(address.sin_port), ntohs(address.sin_port)};
    LogicCallbacks::Instance = std::make_unique<Host>();
    Host::Events.clear();
    Host::Logins = 0;
    Start();
  }
  ~Match() {
    // The client goes first, while the listener, the folder and the Host that it uses are still
    // there.
    Client.reset();
    close(Listener);
    std::filesystem::remove_all(Folder);
    LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
  }

  void Start() {
    // The old client has to end before the new provider reads the account file, or it could still
    // change the file afterwards.
    Client.reset();
    ClientApplication::CurrentAccountInfoProvider = std::make_shared<AccountInfoProvider>(Folder);
    Client = std::make_unique<ClientApplication>("LogicData", Settings);
    Client->StartServerThread();
  }
  void Run(const std::function<bool()>& isDone) {
    // 5000 rounds with a pause of a millisecond give at least five seconds before the test fails.
    // Update(0) lets no time pass for the client, so waiting here does not use up its own time
    // limits.
    for (int i = 0; i < 5000; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
      if (isDone()) return;
      if (Line) Line->Update();
      Client->Update(0);
    }
    FAIL("it does not come");
  }
  void AcceptNewLine() {
    int socket = -1;
    Run([&] { return (socket = accept4(Listener, nullptr, nullptr, 0)) >= 0; });
    Line = std::make_unique<TestLine>(socket);
  }
  template <class Message> Message Expect() {
    Run([&] { return !Line->Received.empty(); });
    const auto message = std::move(Line->Received.front());
    Line->Received.erase(Line->Received.begin());
    // A message of another type ends the test here, so the cast below is right.
    REQUIRE(message->MessageType() == Message::Type);
    return std::move(static_cast<Message&>(*message));
  }
  void Answer(LogicMessage&& message) { Line->SendMessage(message); }
  void Refuse(uint8_t code) {
    LogicMessageLoginResult answer;
    answer.m_resultCode = code;
    Answer(std::move(answer));
  }
  std::string ReadAccountFile() const {
    std::ifstream file(Folder / "login.info");
    return {std::istreambuf_iterator<char>(file), {}};
  }
};
