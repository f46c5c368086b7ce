#include "client/view/transitions.h"

#include <charconv>

#include "base/log.h"
#include "client/player/queries.h"
#include "client/ui/layer.h"
#include "client/view/loadingscreen.h"
#include "client/view/shownstar.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"

static bool s_isTransitioning = false;
const bool& IsTransitioning = s_isTransitioning;
void EndTransition() { s_isTransitioning = false; }
static struct {
  vec2 Place;
  float Zoom = 0;
} s_viewBefore;  // the transition that is under way

int64_t ReadId(std::string_view text) {
  int64_t id = 0;
  const char* const last = text.data() + text.size();
  const auto [end, error] = std::from_chars(text.data(), last, id);
  return error == std::errc() && end == last ? id : 0;
}

void RememberViewOfHome() {
  const bool hasSeenStar = !LoadingScreen::Instance->IsLoadingScreenVisible();
  if (IsInLocalPlayersHome() && hasSeenStar)
    SolarSystemCamera::HomeEncodedZoomPos = SolarSystemCamera::Instance->GetEncodedPositionAndZoom();
}

/// False when a way has been taken already.
static bool StartTransitioning() {
  UILayers::Instance->CloseDialogs();
  if (IsTransitioning) return false;
  if (PickMode::Instance) PickMode::Instance->OnCancelPlacementButtonClicked();
  RememberViewOfHome();
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  s_viewBefore = {camera.GetCameraPosition(), camera.GetZoomFactor()};
  camera.InterpolateTo({}, 1);
  camera.ZoomInterpolateTo(0.8f, 1, false);
  LoadingScreen::Instance->ShowLoadingScreen();
  Selected().Clear();
  s_isTransitioning = true;
  return true;
}

void StartTransitionToSolarSystem(int64_t targetSystemId, bool force) {
  if (targetSystemId == 0) return WriteLog(Severity::Error, "Trying to transition to star with ID 0");
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!force && system && system->SolarSystemID == targetSystemId) return;
  SaveSettings();
  if (StartTransitioning()) ClientApplication::Instance->m_modeManager.visitSystem(targetSystemId);
}

void StartTransitionToPlayersSystem(int64_t playerId) {
  if (StartTransitioning()) ClientApplication::Instance->m_modeManager.visitPlayer(playerId);
}

void RequestReplay(int64_t ssId, bool isOngoingSystem) {
  if (StartTransitioning()) ClientApplication::Instance->m_modeManager.ViewReplayForSystem(ssId, isOngoingSystem);
}

void ReturnHome() {
  if (const LogicHumanPlayer* const player = LocalPlayer()) StartTransitionToSolarSystem(player->HomeSolarSystemId);
}

void GoToShip(const LogicPlayerShipInventory::PlayerShipInfo& shipInfo) {
  if (IsTransitioning) return;
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!system || system->SolarSystemID != shipInfo.ShipSystemId) StartTransitionToSolarSystem(shipInfo.ShipSystemId);
  SolarSystemCamera::Instance->FocusObjectId = shipInfo.ObjectID;
}

void CancelTransition() {
  constexpr float time = 0.25f;
  LoadingScreen::Instance->HideLoadingScreen();
  EndTransition();
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  if (const float zoom = std::exchange(s_viewBefore.Zoom, 0)) {
    camera.InterpolateTo(s_viewBefore.Place, time);
    camera.ZoomInterpolateTo(zoom, time, false);
  }
  camera.FocusObjectId = -1, camera.NextEncodedZoomPos = "";  // he would have seen them there
  ClientApplication::Instance->m_modeManager.CancelTransition();
}
