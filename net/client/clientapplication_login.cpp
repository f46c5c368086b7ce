#include "base/log.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/digests.h"
#include "logic/core/random.h"
#include "logic/core/time.h"
#include "logic/world/staticobjectnamesdata.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/login.h"

namespace {

/// The player at the games service. The login reads it on the connection's thread.
struct {
  std::mutex Lock;
  std::string GooglePlayUserId, GooglePlayUserName;
} s_socialInfo;

}  // namespace

void ClientApplication::SetGooglePlayInfo(const std::string& userId, const std::string& userName) {
  const std::lock_guard guard(s_socialInfo.Lock);
  s_socialInfo.GooglePlayUserId = userId;
  s_socialInfo.GooglePlayUserName = userName;
}

void ClientApplication::RequestAccountCallback(int serverIndex, TcpConnection& connection) {
  if (serverIndex == 1) CurrentAccountInfoProvider->FixDuplicates();
  const auto& account = CurrentAccountInfoProvider->GetAccountInfo(serverIndex);
  if (!account) return SendNewAccountRequest(connection);

  LogicMessageRequestLogin request;
  request.Id = account->Id;
  request.Password = account->Password;
  request.locale = AppLocale;
  request.overallMD5 = m_csvHashes->OverallMD5;
  connection.SendMessage(request);
}

void ClientApplication::SendNewAccountRequest(TcpConnection& connection) {
  LogicMessageRequestNewAccount request;
  {
    const std::lock_guard guard(s_socialInfo.Lock);
    request.GooglePlayId = s_socialInfo.GooglePlayUserId;
    request.requestedName = s_socialInfo.GooglePlayUserName;
  }
  if (request.requestedName.empty()) {
    const auto& names = LogicDataTables::Instance->m_lstPlayerDefaultNamesData;
    request.requestedName = names[LogicRandom(int(LogicTime::LocalClock())).Next(int(names.size()))].m_name;
  }
  request.requestedName = CutToUtf16Length(request.requestedName, 15);
  request.locale = AppLocale;
  request.overallMD5 = m_csvHashes->OverallMD5;
  connection.SendMessage(request);
}

void ClientApplication::OnLoggedIn(const LogicAccount& account) {
  m_loggedInAccount = account;
  s_hasNewData = false;
  WriteLog(Severity::Information, Text("Logged in, unique id=", account.m_Id));
  KeepAccount(account);
}

/// A new account is nowhere else: whoever cannot keep it must know, as long as he can still make room for it.
bool ClientApplication::KeepAccount(const LogicAccount& account) {
  if (CurrentAccountInfoProvider->saveAccountInfo(m_serverConnection->GetServerIndex(),
                                                  AccountInfo{account.m_Id, account.m_password}))
    return true;
  LogicCallbacks::Instance->OnSimpleInfoReceived(LogicMessageSimpleInfo::BlockingDialog, "TID_MSG_ACCOUNT_NOT_SAVED",
                                                 true, "");
  return false;
}

void ClientApplication::OnLoginFailed(const LogicMessageLoginResult& answer) {
  using Result = LogicMessageLoginResult;
  const int result = answer.m_resultCode;
  if (result == Result::CsvMismatch && !std::exchange(s_hasNewData, false))
    return UpdateCSVs(answer.FilenameHashToMD5Map);

  const auto log = [](auto... pieces) { WriteLog(Severity::Information, Text(pieces...)); };
  std::atomic<int>& shown = m_serverConnection->FailResultCodeToDiplayToUser;
  if (m_serverConnection->CanTryNextServer()) {
    const bool isFirstServer = m_serverConnection->GetServerIndex() == 0;
    if (result == Result::Maintenance || (result == Result::ClientTooOld ? isFirstServer : shown == -1)) shown = result;
    if (result == Result::ClientTooNew) {
      m_serverConnection->MoveToNextServer();
      m_timeoutTimer = ServerDisconnectTimeoutTimer;
      return log("Connection failed (", Result::DEBUG_GetErrorReason(result), "), trying next server");
    }
  }
  log("Final login failed (", Result::DEBUG_GetErrorReason(result), ")");
  LogicCallbacks::Instance->onServerConnectionLost(shown);
  log("Login failed. Error reason: ", Result::DEBUG_GetErrorReason(shown));
}

void ClientApplication::UpdateCSVs(const std::map<int, Md5>& serverFilenameMD5Map) {
  LogicMessageRequestCsv request;
  const auto& ours = m_csvHashes->FilenameHashToMD5Map;
  for (const auto& [filenameHash, digest] : serverFilenameMD5Map)
    if (const auto file = ours.find(filenameHash); file == ours.end() || file->second != digest)
      request.FilenameHashes.push_back(filenameHash);
  m_remainingCSV = int(request.FilenameHashes.size());
  SendMessageToServer(request);
}

void ClientApplication::OnCsvDownloaded() {
  m_timeoutTimer = ServerDisconnectTimeoutTimer;
  if (--m_remainingCSV != 0) return;
  s_hasNewData = true;
  LogicCallbacks::Instance->ReloadGame();
}

void ClientApplication::ForgetAccount() const {
  CurrentAccountInfoProvider->saveAccountInfo(m_serverConnection->GetServerIndex(), {});
}

void ClientApplication::SwitchToPendingAccount() {
  if (PendingAccount && KeepAccount(*std::exchange(PendingAccount, {}))) LogicCallbacks::Instance->ReloadGame();
}
