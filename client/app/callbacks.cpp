#include "client/app/callbacks.h"

#include "base/log.h"
#include "client/app/game.h"
#include "client/app/newerdata.h"
#include "client/app/replays.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/production.h"
#include "client/hud/hud.h"
#include "client/hud/selectionbar.h"
#include "client/player/analytics.h"
#include "client/player/maintenance.h"
#include "client/player/queries.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/loadingscreen.h"
#include "client/view/ship.h"
#include "client/view/staticobject.h"
#include "logic/world/projectile.h"
#include "net/messages/answers/session.h"
#include "net/messages/requests/stars.h"

static Game& TheGame() { return *Game::Instance; }

static void ShowMessage(std::string_view text, bool isError = false, bool isNotification = false) {
  if (HUD* const hud = HUD::Instance.Get()) hud->MessageManager.AddHUDMessage(text, isError, isNotification);
}

// The star system on show

void EngineCallbacks::onFleetAddedToSolarSystem(LogicCapitalShip& ship) { TheGame().OnObjectAdded(ship); }
void EngineCallbacks::onProjectileAddedToSolarSystem(LogicProjectile& projectile) {
  TheGame().OnObjectAdded(projectile);
}
void EngineCallbacks::OnStaticObjectAddedToSolarSystem(LogicStaticObject& object) { TheGame().OnObjectAdded(object); }
void EngineCallbacks::onGameObjectDestroyed(LogicGameObject& object) { TheGame().OnObjectDestroyed(object); }

void EngineCallbacks::OnShipJumping(LogicCapitalShip& ship) {
  auto* const view = ViewOf<ClientCapitalShip>(&ship);
  if (!view) return;
  view->IsJumping = true;
  view->IsSelectable = false;
  if (TheGame().Selected.Contains(view)) TheGame().Selected.Clear();
  view->PlayEffect("WarpJumpEffectTemplate");
  if (ship.m_solarSystem->client_FuturePreviewMode) ship.DestroyModules();
}

void EngineCallbacks::OnShipJumpFailed(LogicCapitalShip& ship) {
  if (const auto* player = LocalPlayer(); player && player->Id == ship.OwnerPlayerId)
    ShowMessage(Loc("TID_MSG_CANNOT_JUMP_SHIP"), true);
}

void EngineCallbacks::OnObjectNameUpdated(LogicGameObject& object) {
  const ClientObject* const selected = TheGame().Selected.GetSingle();
  if (!selected || selected->Object != &object) return;
  TheGame().ActionButtons->SetSelectedObjectName(selected->GetSelectionAreaDisplayName());
  ClientObjectInfoDialog* const info = ClientObjectInfoDialog::Instance.Get();
  if (info && info->ObjectToShowInfoFor.Get() == selected) info->RefreshObjectName();
}

void EngineCallbacks::onSolarSystemExploded(LogicSolarSystem& system) {
  const auto& scene = TheGame().Scene;
  if (scene && scene->System.get() == &system) scene->Explode();
}

void EngineCallbacks::PlayEffectAtPosition(LogicVector2 position, const std::string& effect) {
  if (TheGame().Scene && !Game::SuppressVFX)
    TheGame().Scene->LastingEffects.Play("module_fx/" + effect,
                                         {nullptr, Xf::At(ToWorld(position)), FindLayer("Fleets")});
}

void EngineCallbacks::OnNewPlayerJoinedRedStar(const std::string& playerName) {
  ShowMessage(Loc("TID_PLAYER_JOIN_RED_STAR", playerName));
}

void EngineCallbacks::OnCommandFailed(const std::string& TID, const std::string& stringParams) {
  ShowMessage(Loc(TID, stringParams), true);
}

// Star systems and replays from the server

void EngineCallbacks::OnSolarSystemDataReceived(std::shared_ptr<LogicSolarSystem> system) {
  TheGame().App.CurrentReplay = nullptr;
  TheGame().ShowWhenReady(std::move(system));
}

void EngineCallbacks::OnReplayDataReceived(std::shared_ptr<LogicReplay> replay, bool error) {
  if (replay) try {
      return PlayReplay(std::move(replay));
    } catch (const std::exception& problem) {
      Warn("The replay cannot be played: ", problem.what());
      error = true;
    }
  HUD::Instance->CancelTransition();
  ShowMessage(Loc(error ? "TID_REPLAY_ERROR" : "TID_REPLAY_FAILED"), true);
}

// The program and its connection

static const NewerData& GetNewerData() { return static_cast<NewerData&>(*LogicConfig::CustomTextReader); }

void EngineCallbacks::OnStartup() { GetNewerData().CheckVersion(); }
void EngineCallbacks::ReloadGame() { TheGame().WantsReload = true; }
void EngineCallbacks::SaveCSVFile(const std::string& fileName, const std::string& data) {
  GetNewerData().Save(fileName, data);
}
void EngineCallbacks::onServerConnectionLost(int reason) { TheGame().Connection.OnLostConnection(reason); }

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

/// A text, or title and text joined by !!!. Each may be an id.
static void ShowBlockingDialog(std::string_view param) {
  constexpr std::string_view joint = "!!!";
  const size_t end = param.find(joint);
  const auto read = [](std::string_view text) { return text.starts_with("TID") ? Loc(text) : std::string(text); };
  const std::string title = end == param.npos ? "" : read(param.substr(0, end));
  const std::string text = read(end == param.npos ? param : param.substr(end + joint.size()));
  HUD::Instance->ShowSimpleDialog(title, ReplaceSingleQuotesWithDoubleQuotes(text), "TID_OK");
}

void EngineCallbacks::OnSimpleInfoReceived(int simpleInfoType, const std::string& param, bool error,
                                           const std::string& tid) {
  if (simpleInfoType == Notice::ServerShuttingDownForMaintenance) Maintenance::Refresh(true, std::atoi(param.c_str()));
  if (!HUD::Instance) return;
  if (simpleInfoType == Notice::BlockingDialog) return ShowBlockingDialog(param);
  if (simpleInfoType == Notice::PushNotification) return ShowMessage(Loc(tid, param), false, true);
  if (simpleInfoType == Notice::CustomTID) return ShowMessage(Loc(tid, param), error);
  if (simpleInfoType == Notice::SolarSystemFailedToLoad) TheGame().ReturnHomeFromFailedSystem();
  if (simpleInfoType == Notice::ShipDesignUpgradeCompleted && ProductionDialog::Instance)
    ProductionDialog::Instance->OnCancelled();
  if (simpleInfoType == Notice::ShipDesignUpgradeCompleted && ProductionDialog::Instance)
    ProductionDialog::Instance->OnCancelled();
  const auto notice = std::ranges::find(c_notices, simpleInfoType, &std::pair<int, std::string_view>::first);
  if (notice != std::end(c_notices)) ShowMessage(Loc(notice->second, param), error);
}

// Players

void EngineCallbacks::OnPlayerLoggedIn() {
  if (LocalPlayer()->AllianceId == 0) return;
  LogicMessageAskForWhiteStarStatus request;
  request.SkipEligibleMembers = true;
  TheGame().App.SendMessageToServer(request);
}

void EngineCallbacks::OnLocalPlayerRefreshed(bool) {
  if (HUD::Instance) HUD::Instance->OnLocalPlayerRefreshed();
}
void EngineCallbacks::OnPlayerLevelUp(int newLevel) {
  if (HUD::Instance) HUD::Instance->OnPlayerLevelUp();
  GameAnalytics::OnPlayerLeveledUp(newLevel);
}
void EngineCallbacks::OnArtifactAwardsReceived(const LogicMessageArtifactRewards& msg) {
  if (HUD::Instance) HUD::Instance->ShowResearchRewardsDialog(msg);
}
void EngineCallbacks::ShowOfflineReportFromCurrentPlayerData() {
  if (HUD::Instance) HUD::Instance->ShowOfflineReportDialog();
}
void EngineCallbacks::RefreshPlayerInfo() {
  if (HUD::Instance) HUD::Instance->RefreshPlayerInfo();
}
void EngineCallbacks::HandlePlayerInfoResponse(const LogicMessagePlayerInfoResponse& msg) {
  EngineUtils::OnPlayerInfoRetrieved(msg);
}

// The log

void EngineCallbacks::debug_logMessage(const std::string& msg) { WriteLog(Severity::Information, msg); }
void EngineCallbacks::debug_error(const std::string& msg) { WriteLog(Severity::Warning, msg); }
