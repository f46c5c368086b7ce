/*
 * Plays the server through a Match and checks how a client logs in, keeps its accounts and takes a
 * refusal. The usual course is AcceptNewLine, Expect for the client's request, Answer or Refuse,
 * then Run until the host has been told. Another Start on the same folder stands for the next
 * start of the game, with the accounts read from disk again. The last test needs no server and
 * works on AccountInfoProvider alone.
 */
#include "net/messages/requests/login.h"

#include <doctest/doctest.h>

#include "logic/core/datatables.h"
#include "tests/net/match.h"

using Result = LogicMessageLoginResult;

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
  // Three accounts, each with a line of 50! and the id and a line for the password. An id of -1
  // stands for no account, and the last empty password has no line end.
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
    // Each of the first two refusals makes the client open a new line, and for all three the host
    // is told once.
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
  // One flipped bit makes a single file differ, so the request must hold this hash and no other.
  answer.FilenameHashToMD5Map.at(-999441660)[0] ^= 1;
  match.Answer(std::move(answer));
  CHECK(match.Expect<LogicMessageRequestCsv>().FilenameHashes == std::vector{-999441660});

  LogicMessageCsvFile file;
  file.filename = "globals.csv";
  file.data = {'n', 'e', 'w'};
  match.Answer(std::move(file));
  match.Run([] { return Host::Events.size() == 2; });
  CHECK(Host::Events == std::vector<std::string>{"file globals.csv new", "reload"});

  // When they could not be kept, the player hears of it; the game does not begin again for ever.
  match.Start();
  match.AcceptNewLine();
  match.Expect<LogicMessageRequestNewAccount>();
  match.Refuse(Result::CsvMismatch);
  match.Run([] { return Host::Events.size() == 3; });
  CHECK(Host::Events.back() == "lost 5");
}

TEST_CASE("what was said last arrives, though the client ends at once and the line is slow") {
  Match match;
  match.AcceptNewLine();
  match.Expect<LogicMessageRequestNewAccount>();
  LogicMessageRequestCsv last;  // a long one, and more of them than a line takes that nobody reads
  // 16000 numbers of four bytes stay below the longest message, and 30 such messages come to
  // nearly 2 MB.
  last.FilenameHashes.resize(16000);
  for (int i = 0; i < 30; ++i) match.Client->SendMessageToServer(last);
  match.Client->Shutdown();
  // Linux resets a connection that is closed with input unread, and a reset can lose what is still
  // under way. This message gives the client such input while it ends.
  match.Answer(LogicMessageCheckpoint());
  match.Run([&] { return !match.Line->IsConnected(); });
  CHECK(match.Line->Received.size() == 30);
}

TEST_CASE("an account that cannot be saved is told of, and saved as soon as there is room") {
  Match match;
  match.AcceptNewLine();
  match.Expect<LogicMessageRequestNewAccount>();
  // A plain file in the folder's place makes saving fail; this works only as long as the folder
  // has not been made.
  std::ofstream(match.Folder) << "in the way";
  Result answer;
  answer.m_account.emplace();
  answer.m_account->m_Id = 77;
  match.Answer(std::move(answer));
  match.Run([] { return !Host::Events.empty(); });
  CHECK(Host::Events ==
        std::vector{Text("notice ", int(LogicMessageSimpleInfo::BlockingDialog), " TID_MSG_ACCOUNT_NOT_SAVED")});

  std::filesystem::remove(match.Folder);
  // Run passes no time to the client, so the seconds until it tries again have to be given here.
  for (int i = 0; i < 10; ++i) match.Client->Update(1);
  CHECK(AccountInfoProvider(match.Folder).GetAccountInfo(0)->Id == 77);
}

TEST_CASE("a damaged account file costs only the accounts it spoils") {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / Text("accounts-", getpid());
  const Guid password = Guid::New();
  // The first account has no valid password, the second is whole, and the third begins with 49!
  // instead of 50!.
  const std::string damaged = Text("50!7\nno password\n50!8\n", password.ToText(), "\n49!9\n", password.ToText());
  REQUIRE(Files(folder).Write("login.info", damaged));
  AccountInfoProvider accounts(folder);
  CHECK(!accounts.GetAccountInfo(0));
  CHECK(accounts.GetAccountInfo(1)->Password == password);
  CHECK(!accounts.GetAccountInfo(2));

  accounts.saveAccountInfo(0, AccountInfo{8, password});
  accounts.FixDuplicates();  // nobody is the same person on two servers
  CHECK(!AccountInfoProvider(folder).GetAccountInfo(1));
  accounts.saveAccountInfo(0, {});
  CHECK(Files(folder).Read("login.info.before") == damaged);  // perhaps somebody can mend it
  // Emptying the account set the file aside as it stood, under a new name, so the first copy
  // survives. Removing the duplicate made no copy, or this one would show 50!8 twice.
  CHECK(Files(folder).Read("login.info.before2") == Text("50!8\n", password.ToText(), "\n50!-1\n\n50!-1\n"));
  std::filesystem::remove_all(folder);

  std::filesystem::create_directories(folder / "login.info");  // there, but it cannot be read: nobody is a new player
  CHECK_THROWS_AS(AccountInfoProvider{folder}, std::runtime_error);
  std::filesystem::remove_all(folder);
}
