#include "client/app/game.h"

#include "client/app/applocale.h"
#include "client/app/callbacks.h"
#include "client/app/newerdata.h"
#include "client/hud/hud.h"
#include "client/hud/selectionbar.h"
#include "client/hud/shareview.h"
#include "client/player/maintenance.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/layers.h"
#include "client/view/loadingscreen.h"
#include "client/view/touch/draghandler.h"
#include "engine/draw/type.h"
#include "engine/platform/window.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/players/xp.h"

/// What the simulation and the line ask of their host. It must be there before the game data are loaded.
std::string Game::Prepare(const Options& options, const ClientSettingsManager& settings) {
  LogicCallbacks::Instance = std::make_unique<EngineCallbacks>();
  LogicConfig::CustomTextReader = std::make_unique<NewerData>(options.Folder);
  ClientApplication::CurrentAccountInfoProvider = std::make_shared<AccountInfoProvider>(options.Folder);
  ClientApplication::AppLocale = GetAppLocale(options.DeviceLanguage);
  ClientApplication::AppLanguage = settings.Values.LanguageCode;
  return "LogicData";
}

Game::Game(const Options& options)
    : ClientSettings(options.Folder),
      Connection(options.Link),
      Sound(options.Screen),
      App(Prepare(options, ClientSettings), options.Link),
      m_screen(options.Screen),
      m_world(Stage::The().Layer("World")),
      m_layers(ClientSettings.Values.LandscapeMode) {
  Instance = this;
  m_input.Dpi = options.Dpi;
  SFXManager::UISFX = &Sound;
  SFXManager::SFXEnabled = ClientSettings.Values.SFXEnabled;
  if (ClientSettings.Values.MusicEnabled) Music.StartMusic();
  Stage::Localise = [](std::string_view id) { return LogicDataTables::Instance->GetLocString(id); };
  Stage::OnAnyClick = SFXManager::OnButtonClicked;
  Type::The().SetLanguage(LogicConfig::LanguageCode);
  Node::MayTextShrink = !LogicConfig::OverrideBestFit;

  Maintenance::Refresh(false, 0);
  MakeScreens();
  Connection.ResetInactivityTimer();
  App.StartServerThread();
  if (Globals().NoKeepAliveDuringLoad) App.SetKeepAlive(false);
}

Game::~Game() {
  SaveSettings();
  App.Shutdown();
  Stage::The().Clear();  // what is still open may ask the game a last time
  Scene = nullptr;
  SFXManager::UISFX = nullptr;
  Stage::OnAnyClick = nullptr;
  Instance = nullptr;
}

void Game::MakeScreens() {
  auto* const background = Make<BackgroundClickHandler>(m_world);
  BackgroundClickHandler::EnableHardTouch = Globals().HardTouchEnableAndroid;
  BackgroundClickHandler::HardTouchEnablePressure = float(Globals().HardTouchEnablePressure) / 100;
  BackgroundClickHandler::HardTouchZoomFactor = float(Globals().HardTouchZoomFactor) / 10000;
  background->OnTap = [](vec2 pixel) { HUD::Instance->OnBackgroundClicked(pixel); };
  background->OnRightClick = [](vec2 pixel) { HUD::Instance->OnRightMouseClick(pixel); };
  background->FindDragHandler = [](vec2 pixel) {
    ClientObject* const object = HUD::Instance->GetObjectAtTouchPosition(pixel, false);
    return object ? object->GetDragHandler() : nullptr;
  };
  m_layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<SupernovaWarning>();
  m_layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<HUD>();
  ActionButtons = m_layers.GetUILayer(UILayer::UILayer_HUDOverlay)->AddObject<RadialSelectionBar>();
  m_layers.GetUILayer(UILayer::UILayer_HUDOverlay)->AddObject<LoadingScreen>();
}

void Game::FitToScreen(vec2 pixels) {
  if (std::exchange(m_screenSize, pixels) == pixels) return;
  EngineUtils::CalculateUIReferenceSizes(pixels, IsLandscape());
}

// A frame

void Game::Update() {
  if (Stage::The().Keys.WentDown(Key::Escape)) OnBackKeyPressed();
  Connection.Update();
  if (!Connection.IsLost()) {
    Connection.UpdateInactivityTimer();
    App.Update(App.CurrentReplay ? Clock::The().GameDt : Clock::The().Dt);
    GamesServices.Update();
  }
  if (std::exchange(m_mustShowScene, false)) ShowScene();
  TellOfSelection();
  if (App.PendingAccount && !m_accountChangePending) AskForAccountChange();

  m_camera.Update();
  if (Scene) {
    Scene->Zoom = m_camera.GetZoomFactor();
    Scene->NormalizedZoom = m_camera.GetNormalizedZoomFactor();
    Scene->Centre = m_camera.GetCameraPosition();
    Scene->HasBackgroundStars = ClientSettings.Values.HighQualityRendering;
    Scene->Update();
  }
  Music.Update(App.CurrentSolarSystem.get());
  Sound.Update();
}

void Game::Draw(Canvas& canvas) const {
  if (Scene) Scene->Draw(canvas, m_camera.GetCamera());
  if (!m_screen || !m_screen->IsFast()) return;
  // The camera's effects reach up to the layers of the star system and its HUD.
  canvas.Seen.Below = Layers().UI + 1 + UILayer::UILayer_HUDOverlay;
  canvas.Seen.IsBlurred = ClientSettings.Values.HighQualityRendering && m_layers.IsShowingModalContent();
  canvas.Seen.Bloom = HUD::Instance->HardTouchFactor * 0.5f;
}

void Game::TellOfSelection() {
  if (!Selected.TakeChange()) return;
  HUD::Instance->_OnSelectedObjectChanged();
  ActionButtons->OnSelectionChanged();
  SFXManager::OnObjectSelectionChanged();
}

/// Closes or ends whatever is on top.
void Game::OnBackKeyPressed() {
  HUD& hud = *HUD::Instance.Get();
  if (m_layers.CloseTopDialog()) return;
  if (hud.IsInPlacementOrMovementMode()) return hud.OnCancelPlacementButtonClicked();
  if (!Selected.GetObjects().empty()) return Selected.Clear();
  hud.ShowConfirmDialog(Loc("TID_MSG_QUIT_GAME"), [this](std::string_view) { WantsQuit = true; });
}

void Game::AskForAccountChange() {
  m_accountChangePending = true;
  const int level = LogicXPManager::CalculateLevelFromXP(App.PendingAccountXP);
  const std::string text = ReplaceColorBlock(Loc("TID_SWITCH_TO_CONNECTED_ACCOUNT", App.PendingAccountName, level),
                                             FindColour("YellowPreset_Light"));
  const auto close = [this] {
    if (std::exchange(App.PendingAccount, {})) GamesServices.LogOut();  // he stays with the account of this device
    m_accountChangePending = false;
  };
  HUD::Instance->ShowConfirmDialog(
      text, [this](std::string_view) { App.SwitchToPendingAccount(); }, nullptr, close, "", true);
}

// Settings, and the program in the background

void Game::ChangeLanguage(const std::string& newCode) {
  ClientSettings.Values.LanguageCode = newCode;
  WantsReload = true;
}

void Game::ChangeScreenOrientation(bool landscape) {
  ClientSettings.Values.LandscapeMode = landscape;
  if (m_screen) m_screen->SetPortrait(!landscape);
  WantsReload = true;
}

void Game::SaveSettings() {
  auto& values = ClientSettings.Values;
  values.SFXEnabled = SFXManager::SFXEnabled;
  values.MusicEnabled = Music.IsPlaying();
  if (Scene) {
    const vec2 position = m_camera.GetCameraPosition();
    values.LastCameraPos = {position.x, position.y};
    values.LastSolarSystemId = Scene->System->SolarSystemID;
    values.Zoom = m_camera.GetZoomFactor();
  }
  ClientSettings.SaveSettings();
}

void Game::OnPause(bool isPaused) {
  m_isPaused = isPaused;
  if (isPaused) SaveSettings();
  Connection.OnPause(isPaused);
  App.SetKeepAlive(!isPaused);
}
