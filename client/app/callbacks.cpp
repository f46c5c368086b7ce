#include "client/app/callbacks.h"

#include "base/log.h"
#include "client/app/game.h"
#include "client/app/newerdata.h"
#include "client/dialogs/chat/window.h"
#include "client/dialogs/linkdevice.h"
#include "client/dialogs/production.h"
#include "client/player/connectionloss.h"
#include "client/player/maintenance.h"
#include "client/ui/commondialogs.h"
#include "client/ui/layer.h"
#include "client/ui/messages.h"
#include "client/ui/texts.h"
#include "client/view/shownstar.h"
#include "net/messages/answers/session.h"

// The program and its connection

static const NewerData& GetNewerData() { return static_cast<NewerData&>(*LogicConfig::CustomTextReader); }

void EngineCallbacks::OnStartup() { GetNewerData().CheckVersion(); }
void EngineCallbacks::ReloadGame() { Game::Instance->WantsReload = true; }
void EngineCallbacks::SaveCSVFile(const std::string& fileName, const std::string& data) {
  GetNewerData().Save(fileName, data);
}
void EngineCallbacks::onServerConnectionLost(int reason) { ConnectionLoss::Instance->OnLostConnection(reason); }

using Notice = LogicMessageSimpleInfo;

/// What a notice says when that is all it does. {0} is its parameter.
static constexpr std::pair<int, std::string_view> c_notices[] = {
    {Notice::AllianceJoined, "TID_HUD_MSG_CORP_JOINED"},
    {Notice::AllianceLeft, "TID_HUD_MSG_CORP_LEFT"},
    {Notice::CannotJoinAlliance_Full, "TID_HUD_MSG_CORP_CANTJOIN_FULL"},
    {Notice::CannotJoinAlliance_AlreadyInTheAlliance, "TID_HUD_MSG_CORP_CANTJOIN_ALREADYIN"},
    {Notice::CannotJoinAlliance_AllianceIsInviteOnly, "TID_HUD_MSG_CORP_CANTJOIN_CLOSED"},
    {Notice::CannotJoinAlliance_InternalServerError, "TID_HUD_MSG_CORP_CANTJOIN_INTERNALSERVERERROR"},
    {Notice::AllianceJoinRequestSent, "TID_HUD_MSG_CORP_JOIN_REQUEST_SENT"},
    {Notice::DiplomacyRequest_SentSuccessfully, "TID_MSG_REQUEST_SENT"},
    {Notice::DiplomacyRequest_OtherPlayersSlotsFull, "TID_MSG_REQUEST_OTHER_PLAYER_SLOTS_FULL"},
    {Notice::DiplomacyRequest_OtherPlayerInboxFull, "TID_MSG_REQUEST_OTHER_PLAYER_INBOX_FULL"},
    {Notice::DiplomacyRequest_AlreadyWaitingForResponse, "TID_MSG_REQUEST_ALREADY_WAITING_FOR_RESPONSE"},
    {Notice::ServerShuttingDownForMaintenance, "TID_MSG_SERVER_SHUTTING_DOWN_MAINTENANCE"},
    {Notice::SolarSystemFailedToLoad, "TID_MSG_SOLAR_SYSTEM_LOAD_FAIL"},
    {Notice::CannotStartRedStarSearchDuringMaintenance, "TID_MSG_CANNOT_START_RED_STAR_SEARCH_DURING_MAINTENANCE"},
    {Notice::DeviceLinkCodeNotFound, "TID_MSG_DEVICE_LINK_CODE_NOT_FOUND"},
    {Notice::AccountAlreadyLinked, "TID_MSG_ACCOUNT_ALREADY_LINKED"},
    {Notice::MustLoginBeforeAccountLink, "TID_MSG_CANT_LINK_NOT_LOGGEDIN"},
    {Notice::ErrorGeneratingDeviceCode, "TID_MSG_ERROR_GENERATING_CODE"},
    {Notice::ShipDesignUpgradeCompleted, "TID_MSG_SHIP_DESIGN_UPGRADE_COMPLETE"},
    {Notice::CannotJoinAlliance_InfluenceTooLow, "TID_HUD_MSG_CORP_CANTJOIN_INFLUENCE_LOW"},
};

/// One text, or two joined by !!!. Each may be an id.
static std::vector<std::string> ReadTexts(const std::string& param) {
  constexpr std::string_view joint = "!!!";
  std::vector<std::string> texts{param.substr(0, param.find(joint))};
  if (texts[0].size() < param.size()) texts.push_back(param.substr(texts[0].size() + joint.size()));
  for (std::string& text : texts)
    if (const std::string known = Loc(text); !known.empty()) text = known;
  return texts;
}

/// A text, or title and text.
static void ShowBlockingDialog(const std::string& param) {
  const std::vector<std::string> texts = ReadTexts(param);
  ShowSimpleDialog(texts.size() > 1 ? texts[0] : "", ReplaceSingleQuotesWithDoubleQuotes(texts.back()), "TID_OK")
      ->SurviveLevelTransitions = true;
}

static void ShowNews(const std::string& tid, const std::string& param) {
  const std::vector<std::string> texts = ReadTexts(param);
  AddHUDMessage(LocText(tid, {texts.begin(), texts.end()}), false, true);
}

void EngineCallbacks::OnSimpleInfoReceived(int simpleInfoType, const std::string& param, bool error,
                                           const std::string& tid) {
  if (simpleInfoType == Notice::ServerShuttingDownForMaintenance) {
    const int seconds = std::atoi(param.c_str());
    Maintenance::Refresh(seconds >= 0, seconds);
    if (seconds < 0) return;
  }
  if (!UILayers::Instance) return;
  if (simpleInfoType == Notice::BlockingDialog) return ShowBlockingDialog(param);
  if (simpleInfoType == Notice::PushNotification) return ShowNews(tid, param);
  if (simpleInfoType == Notice::CustomTID) return AddHUDMessage(Loc(tid, param), error);
  if (simpleInfoType == Notice::AllianceLeft) ChatWindow::Instance->ClearAllAllianceMessages();
  if (simpleInfoType == Notice::SolarSystemFailedToLoad) ShownStar::Instance->ReturnHomeFromFailedSystem();
  if (simpleInfoType == Notice::ShipDesignUpgradeCompleted && ProductionDialog::Instance)
    ProductionDialog::Instance->OnCancelled();
  const auto notice = std::ranges::find(c_notices, simpleInfoType, &std::pair<int, std::string_view>::first);
  if (notice != std::end(c_notices)) AddHUDMessage(Loc(notice->second, param), error);
}

void EngineCallbacks::OnDeviceLinkCodeReceived(const std::string& code, int seconds) {
  if (LinkDeviceDialog::Instance) LinkDeviceDialog::Instance->SetCode(code, seconds);
}

// The log

void EngineCallbacks::debug_logMessage(const std::string& msg) { WriteLog(Severity::Information, msg); }
void EngineCallbacks::debug_error(const std::string& msg) { WriteLog(Severity::Warning, msg); }
