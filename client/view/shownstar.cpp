#include "client/view/shownstar.h"

#include "client/player/connectionloss.h"
#include "client/player/pending.h"
#include "client/player/purchases.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/ui/layer.h"
#include "client/view/loadingscreen.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "engine/platform/outside.h"
#include "logic/core/datatables.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "net/client/clientapplication.h"

ShownStar::ShownStar() {
  Instance = this;
  Selected() = {};
  EndTransition();
}

bool ShownStar::IsCurrentSystemShown() const {
  return Scene && Scene->System == ClientApplication::Instance->CurrentSolarSystem;
}

void ShownStar::ShowWhenReady(std::shared_ptr<LogicSolarSystem> system) {
  system->Listener = &m_listener;
  if (LoadingScreen::Instance) LoadingScreen::Instance->SetSolarSystemToLoad(std::move(system));
  else LoadSolarSystem(std::move(system));
}

void ShownStar::LoadSolarSystem(std::shared_ptr<LogicSolarSystem> system) {
  ClientCapitalShip::NextTransportLayer = 0;
  UILayers::Instance->OnLevelTransition();
  Selected().Clear();
  ClientApplication::Instance->SetLoadedSolarSystem(std::move(system));
  Clock::The().Scale = 1;
  m_mustShowScene = true;
  m_returnsFromFailedSystem = false;
}

void ShownStar::BuildScene() {
  Scene = nullptr;  // its views leave their objects before new ones come
  TradeCommandManager::Instance.OnAreaTransition();
  ForgetOrders();
  Scene = std::make_unique<StarScene>(ClientApplication::Instance->CurrentSolarSystem);
}

void ShownStar::UpdateScene() const {
  const SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  Scene->Zoom = camera.GetZoomFactor();
  Scene->NormalizedZoom = camera.GetNormalizedZoomFactor();
  Scene->Centre = camera.GetCameraPosition();
  const ClientSettingsManager* const settings = ClientSettingsManager::Instance;
  Scene->HasBackgroundStars = !settings || settings->Values.HighQualityRendering;
  Scene->Update();
}

/// The player keeps his eye on the same ships.
void ShownStar::LoadSolarSystemInstantlyForTimeMachine(std::shared_ptr<LogicSolarSystem> newState) {
  std::vector<int> selected;
  for (const ClientObject* const view : Selected().GetObjects()) selected.push_back(view->Object->ObjectID);
  newState->Listener = &m_listener;
  ClientApplication::Instance->SetLoadedSolarSystem(std::move(newState));
  BuildScene();
  if (!Scene->System->m_star) Scene->Explode();  // it has, on the way there
  for (const int id : selected)
    if (auto* const view = ViewOf<ClientObject>(FindObject<LogicGameObject>(id))) {
      Selected().SetObjectSelected(view, true);
      view->EndSelectionAnimation();
    }
  UpdateScene();  // the next picture already shows it
}

/// When home fails too, there is no way that the player could take.
void ShownStar::ReturnHomeFromFailedSystem() {
  constexpr int serverError = 3;
  if (std::exchange(m_returnsFromFailedSystem, true)) return ConnectionLoss::Instance->OnLostConnection(serverError);
  CancelTransition();
  ClientApplication::Instance->m_modeManager.returnHome();
  LoadingScreen::Instance->ShowLoadingScreen();
}

/// The next window is as he has left this one.
static void SaveWindow(ClientSettingsManager::Settings& settings) {
  const Display& display = *TheOnly<Display>();
  settings.LandscapeMode = IsLandscape();
  settings.IsWindowMaximised = display.IsMaximised();
  if (settings.IsWindowMaximised) return;
  const Display::Mode mode = display.GetMode();
  settings.WindowWidth = mode.Width, settings.WindowHeight = mode.Height;
}

void SaveSettings() {
  ClientSettingsManager& settings = *ClientSettingsManager::Instance;
  SaveWindow(settings.Values);
  if (const auto& scene = ShownStar::Instance->Scene) {
    const SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
    const vec2 position = camera.GetCameraPosition();
    settings.Values.LastCameraPos = {position.x, position.y};
    settings.Values.LastSolarSystemId = scene->System->SolarSystemID;
    settings.Values.Zoom = camera.GetZoomFactor();
  }
  settings.SaveSettings();
}

// Objects

void ShownStar::OnObjectAdded(LogicGameObject& object) {
  if (Scene && Scene->System.get() == object.m_solarSystem) Scene->Add(object);
}

void ShownStar::OnObjectDestroyed(LogicGameObject& object) {
  auto* const view = ViewOf<ClientObject>(&object);
  if (!view) return;
  if (Selected().Contains(view)) Selected().SetObjectSelected(view, false);
  PlayEndOf(*view, object);
  Scene->Remove(object);
}

static std::string_view FindEndOf(const ClientObject& view, const LogicGameObject& object) {
  if (dynamic_cast<const LogicKorvathStation*>(&object)) return "ExplosionFX_KorvathBase";
  if (dynamic_cast<const LogicPlanet*>(&object)) return "ExplosionFX_Planet";
  const auto* const ship = dynamic_cast<const LogicCapitalShip*>(&object);
  if (!ship || static_cast<const ClientCapitalShip&>(view).IsJumping) return "";
  const bool neverFights = ship->m_data == LogicDataTables::Instance->GetTutorialBattleship();
  if (neverFights || view.m_forceJumpOutAnim) return "WarpJumpEffectTemplate";
  return ship->OwnerPlayerId == 0 ? "ExplosionFX_Korvath" : "ExplosionFX";
}

void ShownStar::PlayEndOf(const ClientObject& view, const LogicGameObject& object) {
  Scene->LastingEffects.Play(FindEndOf(view, object), view.GetSpot());
}
