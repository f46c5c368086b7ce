#include "client/ui/screen.h"

#include <charconv>
#include <map>

#include "client/dialogs/settings.h"
#include "client/hud/hud.h"
#include "client/ui/texts.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/inputmanager.h"
#include "engine/platform/address.h"
#include "engine/ui/stage.h"
#include "logic/core/datatables.h"
#include "logic/players/trade/transportitem.h"
#include "logic/world/solarsystem.h"
#include "net/client/clientapplication.h"
#include "net/messages/answers/social.h"
#include "net/messages/requests/social.h"

// The screen

void EngineUtils::CalculateUIReferenceSizes(vec2 screenSize, bool isLandscape) {
  constexpr int baseWidth = 1080, baseHeight = 1920;
  const float aspect = screenSize.x / screenSize.y;
  ScreenSize = screenSize;
  UIReferenceWidth = std::max(int(aspect * baseHeight), isLandscape ? 0 : baseWidth);
  UIReferenceHeight = std::max(int(baseWidth / aspect), baseHeight);
  PixelsPerUnit = screenSize.y / float(UIReferenceHeight);
  Stage::The().Resize(screenSize * (1 / PixelsPerUnit));
  const float dpi = InputManager::Instance ? InputManager::Instance->Dpi : 120;
  Stage::The().DragThreshold = std::floor(dpi / 6) / PixelsPerUnit;
}

vec2 EngineUtils::screenToWorldPos(vec2 pixel) {
  return SolarSystemCamera::Instance ? SolarSystemCamera::Instance->GetCamera().ToWorld(pixel) : vec2{};
}

// Links

static void ShowReplay(std::string_view id) {
  int64_t systemId = 0;
  const char* const last = id.data() + id.size();
  if (const auto [end, error] = std::from_chars(id.data(), last, systemId); error == std::errc() && end == last)
    HUD::Instance->RequestReplay(systemId, false);
}

void EngineUtils::OnLinkClicked(std::string_view name) {
  constexpr std::string_view address = "lnk:", replay = "_replay:";
  HUD* const hud = HUD::Instance.Get();
  if (name.starts_with(address)) OpenAddress(std::string(name.substr(address.size())));
  else if (name == "__rate") OpenAddress(Globals().GooglePlayDownloadURL);
  else if (!name.starts_with('_')) OpenAddress(std::string(name));
  else if (!hud) return;
  else if (name == "__support") SettingsDialog::SendContactSupportEmail();
  else if (name == "__xpldb" || name == "__bsldb") hud->ShowLeaderboardsDialog(1);
  else if (name == "__rsldb") hud->ShowLeaderboardsDialog(102);
  else if (name == "__joincorp") hud->ShowAlliancesDialog(0);
  else if (name.starts_with(replay)) ShowReplay(name.substr(replay.size()));
}

// Players

static std::map<int64_t, EngineUtils::OnPlayerInfoRetrievedCallback> s_registeredCallbacks;

void EngineUtils::AskServerForPlayerInfo(int64_t playerId, OnPlayerInfoRetrievedCallback cb) {
  LogicMessageAskForPlayerInfo request;
  request.PlayerId = playerId;
  ClientApplication::Instance->SendMessageToServer(request);
  s_registeredCallbacks[playerId] = std::move(cb);
}

void EngineUtils::OnPlayerInfoRetrieved(const LogicMessagePlayerInfoResponse& msg) {
  if (const auto waiting = s_registeredCallbacks.extract(msg.PlayerInfoResponse.PlayerID)) waiting.mapped()(msg);
}

std::string EngineUtils::GetYourEmpireName() {
  const LogicHumanPlayer& player = *ClientApplication::Instance->m_localPlayer;
  return player.NumberOfTimesNameHasChanged == 0 ? Loc("TID_YOUR_EMPIRE") : player.Name;
}

bool EngineUtils::DisplayJobForCurrentPlayer(const LogicSolarSystem& ss, const LogicTransportItem& job) {
  const int64_t local = ClientApplication::Instance->m_localPlayer->Id;
  const int64_t shownTo = ss.PlayerHasAccess(local) ? local : ss.GetFirstPlayerWithAccess();
  return job.RestrictPickupToPlayerId == 0 || job.RestrictPickupToPlayerId == shownTo;
}
