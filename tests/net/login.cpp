#include "net/messages/requests/login.h"

#include <doctest/doctest.h>
#include <netinet/in.h>
#include <unistd.h>

#include <fstream>
#include <thread>
#include <utility>

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "net/client/clientapplication.h"
#include "net/wire/compression.h"
#include "tests/fuzz/messages.h"

namespace {

using Result = LogicMessageLoginResult;

/// Notes what a client tells its host.
struct Host final : LogicCallbacks {
  static inline std::vector<std::string> Events;
  void onServerConnectionLost(int reason) override { Events.push_back(Text("lost ", reason)); }
  void SaveCSVFile(const std::string& fileName, const std::string& data) override {
    Events.push_back(Text("file ", fileName, " ", data));
  }
  void ReloadGame() override { Events.push_back("reload"); }
};

/// A server that the test plays itself, and a client with a folder of its own.
struct Match {
  std::filesystem::path Folder = std::filesystem::temp_directory_path() / Text("login-", getpid());
  int Listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
  LinkSettings Settings{"0123456789abcdef", "fedcba9876543210"};
  std::unique_ptr<TestLine> Line;
  std::unique_ptr<ClientApplication> Client;

  Match() {
    std::filesystem::remove_all(Folder);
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
    Start();
  }
  ~Match() {
    Client.reset();
    close(Listener);
    std::filesystem::remove_all(Folder);
    LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
  }

  void Start() {
    Client.reset();
    ClientApplication::CurrentAccountInfoProvider = std::make_shared<AccountInfoProvider>(Folder);
    Client = std::make_unique<ClientApplication>("LogicData", Settings);
    Client->StartServerThread();
  }
  void Run(const std::function<bool()>& isDone) {
    for (int i = 0; i < 5000; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
      if (isDone()) return;
      if (Line) Line->Update();
      Client->Update(0.001f);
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
    REQUIRE(message->MessageType() == Message::Type);
    return std::move(static_cast<Message&>(*message));
  }
  void Answer(LogicMessage&& message) { Line->SendMessage(message); }
  void Refuse(uint8_t code) {
    Result answer;
    answer.m_resultCode = code;
    Answer(std::move(answer));
  }
  std::string ReadAccountFile() const {
    std::ifstream file(Folder / "login.info");
    return {std::istreambuf_iterator<char>(file), {}};
  }
};

}  // namespace

TEST_CASE("a first start makes an account that later starts log in to") {
  Match match;
  match.AcceptNewLine();
  CHECK(!match.Expect<LogicMessageRequestNewAccount>().requestedName.empty());
  Result answer;
  answer.m_newAccount = true;
  answer.m_account.emplace();
  answer.m_account->m_Id = 77;
  const Guid password = answer.m_account->m_password = Guid::New();
  match.Answer(std::move(answer));
  match.Run([&] { return match.Client->m_loggedInAccount.has_value(); });
  CHECK(match.Client->IsNewAccount);
  CHECK(match.ReadAccountFile() == Text("50!77\n", password.ToText(), "\n50!-1\n\n50!-1\n"));
  CHECK(std::filesystem::status(match.Folder / "login.info").permissions() == std::filesystem::perms(0600));

  match.Start();
  match.AcceptNewLine();
  const auto login = match.Expect<LogicMessageRequestLogin>();
  CHECK(login.Id == 77);
  CHECK(login.Password == password);
}

TEST_CASE("a client that is too new tries the next servers, and the first reason is told") {
  Match match;
  for (int server = 0; server < 3; ++server) {
    match.AcceptNewLine();
    match.Expect<LogicMessageRequestNewAccount>();
    match.Refuse(Result::ClientTooNew);
  }
  match.Run([] { return !Host::Events.empty(); });
  CHECK(Host::Events == std::vector<std::string>{"lost 7"});
}

TEST_CASE("a client asks for the data files that differ, and starts anew with them") {
  Match match;
  match.AcceptNewLine();
  match.Expect<LogicMessageRequestNewAccount>();
  Result answer;
  answer.m_resultCode = Result::CsvMismatch;
  answer.FilenameHashToMD5Map = CsvHashes(LogicDataTables::s_csvFilenames).FilenameHashToMD5Map;
  answer.FilenameHashToMD5Map.at(-999441660)[0] ^= 1;
  match.Answer(std::move(answer));
  CHECK(match.Expect<LogicMessageRequestCsv>().FilenameHashes == std::vector{-999441660});

  LogicMessageCsvFile file;
  file.filename = "globals.csv";
  file.data = {'n', 'e', 'w'};
  if (Globals().CompressCSVUpdates) file.data = Compression::Compress(file.data);
  match.Answer(std::move(file));
  match.Run([] { return Host::Events.size() == 2; });
  CHECK(Host::Events == std::vector<std::string>{"file globals.csv new", "reload"});
}

TEST_CASE("a damaged account file costs only the accounts it spoils") {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / Text("accounts-", getpid());
  const Guid password = Guid::New();
  Files(folder).Write("login.info",
                      Text("50!7\nno password\n50!8\n", password.ToText(), "\n49!9\n", password.ToText()));
  AccountInfoProvider accounts(folder);
  CHECK(!accounts.GetAccountInfo(0));
  CHECK(accounts.GetAccountInfo(1)->Password == password);
  CHECK(!accounts.GetAccountInfo(2));

  accounts.saveAccountInfo(0, AccountInfo{8, password});
  accounts.FixDuplicates();  // nobody is the same person on two servers
  CHECK(!AccountInfoProvider(folder).GetAccountInfo(1));
  std::filesystem::remove_all(folder);
}
