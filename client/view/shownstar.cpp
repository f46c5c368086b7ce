#include "client/app/game.h"
#include "client/dialogs/objectinfo.h"
#include "client/hud/hud.h"
#include "client/player/pending.h"
#include "client/player/queries.h"
#include "client/tutorial/manager.h"
#include "client/ui/commondialogs.h"
#include "client/ui/texts.h"
#include "client/view/loadingscreen.h"
#include "client/view/ship.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"

// How a star system comes on the screen, and what comes and goes there.

void Game::ShowWhenReady(std::shared_ptr<LogicSolarSystem> system) {
  system->Listener = &m_listener;
  if (LoadingScreen::Instance) LoadingScreen::Instance->SetSolarSystemToLoad(std::move(system));
  else LoadSolarSystem(std::move(system));
}

/// The new views are made in the next frame, so that the loading screen can say so.
void Game::LoadSolarSystem(std::shared_ptr<LogicSolarSystem> system) {
  ClientCapitalShip::NextTransportLayer = 0;
  if (Globals().NoKeepAliveDuringLoad && !m_isPaused) App.SetKeepAlive(true);
  m_layers.OnLevelTransition();
  Selected.Clear();
  App.SetLoadedSolarSystem(std::move(system));
  Clock::The().Scale = 1;
  m_mustShowScene = true;
  m_returnsFromFailedSystem = false;
}

/// When home fails too, there is no way that the player could take.
void Game::ReturnHomeFromFailedSystem() {
  constexpr int serverError = 3;
  if (std::exchange(m_returnsFromFailedSystem, true)) return Connection.OnLostConnection(serverError);
  HUD::Instance->CancelTransition();
  App.m_modeManager.returnHome();
  LoadingScreen::Instance->ShowLoadingScreen();
}

void Game::LoadSolarSystemInstantlyForTimeMachine(std::shared_ptr<LogicSolarSystem> newState) {
  newState->Listener = &m_listener;
  App.SetLoadedSolarSystem(std::move(newState));
  BuildScene();
}

void Game::BuildScene() {
  Scene = nullptr;  // its views leave their objects before new ones come
  TradeCommandManager::Instance.OnAreaTransition();
  Scene = std::make_unique<StarScene>(App.CurrentSolarSystem);
}

void Game::ShowScene() {
  BuildScene();
  // The tutorial has a view of its own for a new player.
  if (std::exchange(s_loadedNewAccountScene, true) || !App.IsNewAccount) {
    m_camera.ResetInterpolation();
    m_camera.GoToDefaultPositionAndZoomForCurrentSystem();
  }
  HUD::Instance->IsTransitioning = false;
  if (App.IsNewAccount && !std::exchange(m_introShown, true)) {
    ShowIntroNotice();
  } else {
    LoadingScreen::Instance->HideLoadingScreen();
    App.EnsureCurrentSolarSystemIsSimulating();
  }
  if (LocalPlayer()->TutorialManager.IsAnyTutorialActive() && !ClientTutorialManager::Instance)
    m_layers.GetUILayer(UILayer::UILayer_Topmost)->AddObject<ClientTutorialManager>();
  HUD::Instance->NotifyNewLevelReady();
  Music.OnLevelChanged(App.CurrentSolarSystem.get());
}

/// A new home waits until the player has accepted it.
void Game::ShowIntroNotice() {
  const auto address = [](const std::string& page) {
    return Tagged{Text("\"", Format(page, {LogicConfig::LanguageCode}), "\"")};
  };
  const std::string text =
      Loc("TID_INTRO_MESSAGE", address(Globals().PrivacyPolicyURL), address(Globals().TermsOfServiceURL));
  const auto start = [this](std::string_view) {
    LoadingScreen::Instance->HideLoadingScreen();
    if (ClientTutorialManager::Instance) ClientTutorialManager::Instance->StartNewGameAnimation();
    else App.EnsureCurrentSolarSystemIsSimulating();
  };
  SimpleDialog* const dialog =
      HUD::Instance->ShowSimpleDialog(Loc("TID_INTRO_MESSAGE_TITLE"), text, "TID_INTRO_MSG_ACCEPT", start, true);
  dialog->PreventCancellation = true;
  dialog->HideCloseButton();
}

// Objects

void Game::OnObjectAdded(LogicGameObject& object) {
  if (Scene && Scene->System.get() == object.m_solarSystem) Scene->Add(object);
}

void Game::OnObjectDestroyed(LogicGameObject& object) {
  auto* const view = ViewOf<ClientObject>(&object);
  if (!view) return;
  if (Selected.Contains(view)) Selected.Clear();
  ClientObjectInfoDialog* const info = ClientObjectInfoDialog::Instance.Get();
  if (info && info->ObjectToShowInfoFor.Get() == view) info->OnCancelled();
  PlayEndOf(*view, object);
  Scene->Remove(object);
}

static std::string_view FindEndOf(const ClientObject& view, const LogicGameObject& object) {
  if (dynamic_cast<const LogicKorvathStation*>(&object)) return "ExplosionFX_KorvathBase";
  if (dynamic_cast<const LogicPlanet*>(&object)) return "ExplosionFX_Planet";
  const auto* const ship = dynamic_cast<const LogicCapitalShip*>(&object);
  if (!ship || static_cast<const ClientCapitalShip&>(view).IsJumping || Game::SuppressVFX) return "";
  constexpr int jumpingKind = 11;  // it never fights
  if (ship->m_data->m_dataIndex == jumpingKind || view.m_forceJumpOutAnim) return "WarpJumpEffectTemplate";
  return ship->OwnerPlayerId == 0 ? "ExplosionFX_Korvath" : "ExplosionFX";
}

void Game::PlayEndOf(const ClientObject& view, const LogicGameObject& object) {
  const Anchor place{nullptr, Xf::At(view.GetWorldPosition()), FindLayer("Fleets"), 1};
  Scene->LastingEffects.Play(FindEndOf(view, object), place);
}
