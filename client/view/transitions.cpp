#include "base/clock.h"
#include "base/log.h"
#include "client/app/game.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/view/loadingscreen.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"

// The ways from star to star

static void CloseEverything() {
  const UILayers& layers = *UILayers::Instance;
  layers.CloseAllPopups();
  for (const auto type : {UILayer::UILayer_FloatingDialog, UILayer::UILayer_BlockingModalDialog})
    if (UILayer* const layer = layers.GetUILayer(type)) layer->CloseAllLayerModalDialogs();
}

/// False when a way has been taken already.
bool HUD::StartTransitioning() {
  if (IsTransitioning) return false;
  OnCancelPlacementButtonClicked();
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  if (IsInLocalPlayersHome()) SolarSystemCamera::HomeEncodedZoomPos = camera.GetEncodedPositionAndZoom();
  camera.InterpolateTo({}, 1);
  camera.ZoomInterpolateTo(0.8f, 1, false);
  LoadingScreen::Instance->ShowLoadingScreen();
  Game::Instance->Selected.Clear();
  IsTransitioning = true;
  return true;
}

void HUD::StartTransitionToSolarSystem(int64_t targetSystemId, bool force) {
  if (targetSystemId == 0) return WriteLog(Severity::Error, "Trying to transition to star with ID 0");
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!force && system && system->SolarSystemID == targetSystemId) return;
  CloseEverything();
  Game::Instance->SaveSettings();
  if (StartTransitioning()) Game::Instance->App.m_modeManager.visitSystem(targetSystemId);
}

void HUD::StartTransitionToPlayersSystem(int64_t playerId) {
  if (StartTransitioning()) Game::Instance->App.m_modeManager.visitPlayer(playerId);
}

void HUD::RequestReplay(int64_t ssId, bool isOngoingSystem) {
  CloseEverything();
  if (StartTransitioning()) Game::Instance->App.m_modeManager.ViewReplayForSystem(ssId, isOngoingSystem);
}

void HUD::OnReturnHomeClicked() {
  if (const LogicHumanPlayer* const player = LocalPlayer()) StartTransitionToSolarSystem(player->HomeSolarSystemId);
}

/// Into its star, too, when that is another one. The camera finds the ship there.
void HUD::GoToShip(const LogicPlayerShipInventory::PlayerShipInfo& shipInfo) {
  if (IsTransitioning) return;
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!system || system->SolarSystemID != shipInfo.ShipSystemId) StartTransitionToSolarSystem(shipInfo.ShipSystemId);
  SolarSystemCamera::Instance->FocusObjectId = shipInfo.ObjectID;
}

/// The server will not complete it.
void HUD::CancelTransition() {
  LoadingScreen::Instance->HideLoadingScreen();
  IsTransitioning = false;
  SolarSystemCamera::Instance->ZoomInterpolateTo(0.5f, 0.25f, false);
  Game::Instance->App.m_modeManager.CancelTransition();
  if (Globals().NoKeepAliveDuringLoad) Game::Instance->App.SetKeepAlive(true);
}

void HUD::SetDefaultSpeedForCurrentStar() {
  const LogicSolarSystem* const system = CurrentSolarSystem();
  if (!system) return;
  const bool isModulated = system->IsTimeModulationActive();
  Clock::The().Scale = system->IsWhiteStar() ? 1. / Globals().WhiteStarParticleSlowdown
                       : isModulated         ? Globals().TimeModulationFxSpeedup / 100.
                                             : 1;
}
