#include "net/client/clientapplication.h"

#include "base/clock.h"
#include "base/log.h"
#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/digests.h"
#include "logic/core/time.h"

/// The game's pages lie on the server's own site, and only the settings know its port.
static void FillInSite(LogicGlobals& globals, const LinkSettings& settings) {
  constexpr std::string_view site = "{site}";
  for (std::string* const page : {&globals.SupportWebURL, &globals.PrivacyPolicyURL, &globals.TermsOfServiceURL,
                                  &globals.NewsURL, &globals.GooglePlayDownloadURL})
    if (page->starts_with(site)) page->replace(0, site.size(), Text(settings.WebHost, ":", settings.WebPort));
}

ClientApplication::ClientApplication(const std::string& dataFolder, const LinkSettings& settings)
    : m_settings(settings) {
  Instance = this;
  LogicTime::Client_SetCurrentTimestamp(int(LogicTime::LocalClock() / 1000));
  LogicConfig::initialize(false, dataFolder);
  LogicCallbacks::Instance->OnStartup();
  LogicConfig::LanguageCode = AppLanguage;
  LogicConfig::DeviceLocale = AppLocale;
  LogicDataTables::LoadAll();
  FillInSite(LogicDataTables::Instance->Globals, settings);
  m_csvHashes = std::make_unique<CsvHashes>(LogicDataTables::s_csvFilenames);
}

ClientApplication::~ClientApplication() {
  Shutdown();
  if (Instance == this) Instance = nullptr;
}

void ClientApplication::StartServerThread() {
  if (!CurrentAccountInfoProvider)
    CurrentAccountInfoProvider = std::make_shared<AccountInfoProvider>(GetDocumentsFolder() / "Vellmoor");
  const LogicGlobals& globals = Globals();
  std::vector<ServerConnectionManager::Attempt> attempts;
  for (size_t i = 0; i < globals.ConnectionPortOrders.size(); ++i)
    attempts.push_back({globals.ConnectionPortOrders[i], globals.ConnectionTimeouts[i]});
  WriteLog(Severity::Information, "*** Server connection thread about to launch");
  m_serverConnection = std::make_unique<ServerConnectionManager>(
      m_settings, [this](int index, TcpConnection& connection) { RequestAccountCallback(index, connection); },
      std::move(attempts));
}

void ClientApplication::Shutdown() {
  if (!m_serverConnection) return;
  m_serverConnection = nullptr;
  WriteLog(Severity::Information, "server thread shut down");
}

std::string_view ClientApplication::DEBUG_GetServerConnectedTo() const {
  return m_serverConnection ? m_serverConnection->DEBUG_GetServerConnectedTo() : "Offline";
}

void ClientApplication::SendMessageToServer(LogicMessage& message) {
  if (!m_serverConnection) return;
  m_serverConnection->SendMessageToServer(message);
  ++m_numMessages;
}

void ClientApplication::WaitForConnection() {
  using namespace std::chrono_literals;
  for (int i = 0; i < 50000 && m_serverConnection && !m_serverConnection->IsIdle(); ++i)
    std::this_thread::sleep_for(20us);
}

float ClientApplication::MessagesToServerPerMinute() {
  constexpr double period = 2;
  const double passed = Clock::The().Now - m_messagesCountedSince;
  if (passed > period) {
    m_messagesPerMinute = float(m_numMessages * 60 / passed);
    m_messagesCountedSince = Clock::The().Now;
    m_numMessages = 0;
  }
  return m_messagesPerMinute;
}

void ClientApplication::Update(float dt) {
  dt = std::min(dt, 1.f);
  UpdateWatchdog(dt);
  if (m_serverConnection) {
    if (const auto message = m_serverConnection->popPendingMessageFromServer()) ReceiveMessage(*message);
    m_serverConnection->updateFromMainThread();
  }
  if (m_loggedInAccount) CurrentAccountInfoProvider->Update(dt);
  if (!m_inTransition) Simulate(dt);
}

/// Nobody waits for ever: not for his login, nor for another star, nor for the next checkpoint.
void ClientApplication::UpdateWatchdog(float dt) {
  const bool isWaiting =
      m_serverConnection && (!m_loggedInAccount || m_inTransition || IsBlockedWaitingForNextCheckpoint());
  m_timeoutTimer = isWaiting ? m_timeoutTimer - dt : ServerDisconnectTimeoutTimer;
  if (m_timeoutTimer >= 0) return;
  m_timeoutTimer = ServerDisconnectTimeoutTimer;
  WriteLog(Severity::Information, ">>>> Haven't received an answer from the server in a while - disconnecting");
  LogicCallbacks::Instance->onServerConnectionLost(-1);
}
