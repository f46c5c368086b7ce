#include "client/player/connectionloss.h"

#include "client/ui/commondialogs.h"
#include "client/ui/texts.h"
#include "engine/base/json.h"
#include "engine/ui/stage.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/login.h"
#include "net/wire/settings.h"

static constexpr int c_none = -1, c_unknownAccount = 1, c_oldVersion = 2, c_ownInactivity = 999;

static constexpr std::string_view c_noInternet = "TID_CONNECTION_ERROR_REASON_NO_INTERNET",
                                  c_maintenance = "TID_MAINTENANCE_INFO";

namespace {
struct LossText {
  int Reason;
  std::string_view Text, Button = "TID_RETRY";
};
}  // namespace
static constexpr LossText c_texts[] = {
    {-2, c_noInternet},
    {-1, c_noInternet},
    {0, "TID_CONNECTION_LOST_INACTIVITY"},
    {c_oldVersion, "TID_CONNECTION_ERROR_OLD_VERSION", ""},
    {4, "TID_CONNECTION_ERROR_ACCOUNT_BANNED"},
    {5, "TID_CONNECTION_ERROR_NEWER_DATA"},
    {6, c_maintenance},
    {7, c_noInternet},
    {102, "TID_CONNECTION_LOST_INACTIVITY"},
    {103, "TID_CONNECTION_ERROR_LOGGED_IN_ELSEWHERE", "TID_RECONNECT"},
    {104, "TID_CONNECTION_ERROR_OUT_OF_SYNC", "TID_RECONNECT"},
    {107, c_maintenance},
    {109, "TID_CONNECTION_ERROR_SERVER_HEAVY_LOAD"},
    {200, "TID_CONNECTION_ERROR_STEAM_NOT_RUNNING"},
    {c_ownInactivity, "TID_CONNECTION_LOST_INACTIVITY", "TID_RECONNECT"},
};

static LossText FindText(int reason) {
  const auto found = std::ranges::find(c_texts, reason, &LossText::Reason);
  return found == std::end(c_texts) ? LossText{reason, "TID_CONNECTION_ERROR_SERVER_ERROR"} : *found;
}

ConnectionLoss::ConnectionLoss(const LinkSettings& link)
    : m_statusPage(Text(link.WebHost, ":", link.WebPort, "/news/server-status.json")) {
  Instance = this;
}

void ConnectionLoss::OnLostConnection(int errorCode) {
  m_connectionLost = true;
  if (m_connectionLostReason == c_none) m_connectionLostReason = errorCode;
  // The line died while the player was away: he need not hear of it.
  if (Globals().BackgroundReloadSec >= 100 && Clock::The().Utc() - m_lastUnpause < 1000)
    LogicCallbacks::Instance->ReloadGame();
}

/// A machine that sleeps tells nobody. Its line may be dead by now, though all is well.
void ConnectionLoss::NoticeSleep() {
  constexpr int64_t longestFrame = 10000;
  const int64_t now = Clock::The().Utc(), last = std::exchange(m_lastFrame, now);
  if (last == 0 || now - last < longestFrame) return;
  s_wokenAt = Clock::The().Now;
  m_pausedAt = last;
  OnPause(false);
}

void ConnectionLoss::Update() {
  NoticeSleep();
  if (m_serverStatus) ProbeServerStatus();
  if (!m_connectionLost || std::exchange(m_connectionLostDialogShown, true)) return;
  if (m_connectionLostReason == c_unknownAccount) return OfferNewGame();
  const LossText loss = FindText(m_connectionLostReason);
  if (loss.Text != c_noInternet) return ShowConnectionLostDialog(loss.Text, loss.Button);
  m_serverStatus = std::make_unique<HttpGet>(m_statusPage);
  m_probeStarted = Clock::The().Now;
}

namespace {
struct ServerStatus {
  int server_status = 1;
  void Io(Json& j) { j("server_status", server_status); }
};
}  // namespace

/// Perhaps the servers rest. Their page has a second to say so. And a machine that has just woken may find its network
/// a little later.
void ConnectionLoss::ProbeServerStatus() {
  constexpr double longestWayToNetwork = 15;
  const double now = Clock::The().Now;
  const bool isWaking = now - s_wokenAt < longestWayToNetwork;
  if ((isWaking || !m_serverStatus->Done()) && now - m_probeStarted <= 1) return;
  ServerStatus status;
  const std::string* const page = m_serverStatus->Body();
  const bool isResting = page && Json::Read(*page, status) && status.server_status == 0;
  m_serverStatus = nullptr;
  if (isWaking && !isResting) return LogicCallbacks::Instance->ReloadGame();
  ShowConnectionLostDialog(isResting ? c_maintenance : c_noInternet, "TID_RETRY");
}

/// The server may have lost its world for good, or for now. However the question ends, the game starts again.
void ConnectionLoss::OfferNewGame() {
  const auto reload = [] {
    if (Instance) LogicCallbacks::Instance->ReloadGame();
  };
  ShowConfirmDialog(
      Text(Loc("TID_CONNECTION_ERROR_UNKNOWN_ACCOUNT"), "\n\n", Loc("TID_CONNECTION_ERROR_NEW_GAME")),
      [](std::string_view) { ClientApplication::Instance->ForgetAccount(); }, nullptr, reload, "TID_CONNECTION_ERROR",
      true);
}

void ConnectionLoss::ShowConnectionLostDialog(std::string_view textId, std::string_view confirmButtonTID) {
  const bool isMaintenance = textId == c_maintenance;
  std::string text = Loc(textId);
  if (isMaintenance) text = ReplaceSingleQuotesWithDoubleQuotes(text);
  if (m_connectionLostReason == c_oldVersion)
    text += Text("\n\n<a name=\"", Globals().GooglePlayDownloadURL, "\">",
                 Loc("TID_CONNECTION_ERROR_OLD_VERSION_DOWNLOAD_LINK"), "</a>");
  ShowSimpleDialog(
      Loc(isMaintenance ? "TID_MAINTENANCE_TITLE" : "TID_CONNECTION_ERROR"), text, confirmButtonTID,
      [](std::string_view) { LogicCallbacks::Instance->ReloadGame(); }, true);
}

void ConnectionLoss::ResetInactivityTimer() { m_begunAt = Clock::The().Now; }

void ConnectionLoss::UpdateInactivityTimer() {
  const double idle = Clock::The().Now - std::max(m_begunAt, Stage::The().UsedAt);
  if (idle < Globals().InactivityDisconnectTimeSec || m_connectionLost) return;
  ClientApplication::Instance->SendMessageToServer(LogicMessageClientRequestsDisconnect());
  OnLostConnection(c_ownInactivity);
}

void ConnectionLoss::OnPause(bool isPaused) {
  const int64_t now = Clock::The().Utc();
  if (isPaused) {
    m_pausedAt = now;
  } else if (const int64_t pausedAt = std::exchange(m_pausedAt, 0)) {
    m_lastUnpause = now;
    const int delay = Globals().BackgroundReloadSec;
    if (delay < 100 && now - pausedAt >= delay * 1000) LogicCallbacks::Instance->ReloadGame();
  }
}
