#include "client/app/game.h"

#include "client/app/applocale.h"
#include "client/app/callbacks.h"
#include "client/app/links.h"
#include "client/app/newerdata.h"
#include "client/dialogs/chat/viewmessage.h"
#include "client/dialogs/production.h"
#include "client/dialogs/replays/timemachine.h"
#include "client/hud/chatbutton.h"
#include "client/hud/hud.h"
#include "client/hud/replaybar.h"
#include "client/hud/selectionbar.h"
#include "client/hud/supernova.h"
#include "client/player/maintenance.h"
#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/tutorial/manager.h"
#include "client/tutorial/section.h"
#include "client/ui/commondialogs.h"
#include "client/ui/pieces.h"
#include "client/ui/screen.h"
#include "client/ui/sounds.h"
#include "client/ui/texts.h"
#include "client/view/arrival.h"
#include "client/view/find.h"
#include "client/view/layers.h"
#include "client/view/loadingscreen.h"
#include "client/view/touch/background.h"
#include "client/view/touch/draghandler.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "client/view/transitions.h"
#include "engine/draw/type.h"
#include "engine/platform/window.h"
#include "engine/ui/stage.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"

/// What the simulation and the line ask of their host. It must be there before the game data are loaded.
std::string Game::Prepare(const Options& options, ClientSettingsManager& settings) {
  ClientSettingsManager::Instance = &settings;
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
      App(Prepare(options, ClientSettings), options.Link),
      m_world(Stage::The().Layer("World")) {
  Instance = this;
  SFXManager::UISFX = &Sound;
  SFXManager::SFXEnabled = ClientSettings.Values.SFXEnabled;
  if (ClientSettings.Values.MusicEnabled) Music.StartMusic();
  Stage::Localise = [](std::string_view id) { return LogicDataTables::Instance->GetLocString(id); };
  Stage::OnAnyClick = SFXManager::OnButtonClicked;
  Type::The().SetLanguage(LogicConfig::LanguageCode);
  Node::MayTextShrink = !LogicConfig::OverrideBestFit;

  Maintenance::Refresh(false, 0);
  SetHooks();
  MakeScreens();
  News.Fetch(Format(Globals().NewsURL, {LogicConfig::LanguageCode}));
  Connection.ResetInactivityTimer();
  App.StartServerThread();
}

Game::~Game() {
  SaveSettings();
  if (WantsReload) RememberViewOfHome();
  if (WantsReload && App.CurrentSolarSystem) s_starBeforeReload = App.CurrentSolarSystem->SolarSystemID;
  Stage::The().Clear();  // what is still open may ask the game, and tell the server, a last time
  App.Shutdown();
  Star.Scene = nullptr;
  SFXManager::UISFX = nullptr;
  Stage::OnAnyClick = nullptr;
  ClientSettingsManager::Instance = nullptr;
  Instance = nullptr;
}

void Game::ShowOn(Window& window) {
  m_screen = &window;
  m_input.Dpi = window.Dpi();
  Sound.Open();
}

/// What rooms below tell those above them.
void Game::SetHooks() {
  FollowLink = OnLinkClicked;
  OnOrderSent = [] {
    if (TutorialSection::Instance) TutorialSection::Instance->CloseForActionComplete();
  };
  OnOwnOrderRan = [](const LogicCommand& order) {
    if (dynamic_cast<const LogicCommandProduceShip*>(&order) && ProductionDialog::Instance)
      ProductionDialog::Instance->OnCancelled();
  };
}

void Game::MakeScreens() {
  auto* const background = Make<BackgroundClickHandler>(m_world);
  BackgroundClickHandler::EnableHardTouch = Globals().HardTouchEnableAndroid;
  BackgroundClickHandler::HardTouchEnablePressure = float(Globals().HardTouchEnablePressure) / 100;
  BackgroundClickHandler::HardTouchZoomFactor = float(Globals().HardTouchZoomFactor) / 10000;
  background->OnTap = [](vec2 pixel) { HUD::Instance->OnBackgroundClicked(pixel); };
  background->OnRightClick = [](vec2 pixel) { HUD::Instance->OnRightMouseClick(pixel); };
  background->OnHardPress = [](vec2 pixel) { HUD::Instance->EnterQuickInfoMode(pixel); };
  background->OnHardPressEnded = [] { HUD::Instance->ExitQuickInfoMode(false); };
  background->FindDragHandler = [](vec2 pixel) {
    ClientObject* const object = GetObjectAtTouchPosition(pixel, false);
    return object ? object->GetDragHandler() : nullptr;
  };
  m_layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<SupernovaWarning>();
  m_layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<HUD>();
  m_layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<ReplayControls>();
  m_layers.GetUILayer(UILayer::UILayer_HUDOverlay)->AddObject<RadialSelectionBar>();
  m_layers.GetUILayer(UILayer::UILayer_HUDOverlay)->AddObject<LoadingScreen>();
  m_layers.GetUILayer(UILayer::UILayer_Chat)->AddObject<ChatWindow>();
  m_layers.GetUILayer(UILayer::UILayer_Chat)->AddObject<ChatButton>();
}

void Game::FitToScreen(vec2 pixels) {
  if (std::exchange(m_screenSize, pixels) == pixels) return;
  FitStage(pixels, m_input.Dpi);
  m_layers.FollowShape();
}

// A frame

void Game::Update() {
  if (Stage::The().Keys.WentDown(Key::Escape)) OnBackKeyPressed();
  Connection.Update();
  const bool isLoading = App.m_inTransition || !App.CurrentSolarSystem;
  App.SetKeepAlive(!m_isPaused && !(isLoading && Globals().NoKeepAliveDuringLoad));
  if (!Connection.IsLost()) {
    Connection.UpdateInactivityTimer();
    App.Update(App.CurrentReplay ? Clock::The().GameDt : Clock::The().Dt);
    GamesServices.Update();
    Notifications.Update();
  }
  News.Update();
  if (Star.TakeLoaded()) ShowScene();
  if (Selected().TakeChange()) {
    HUD::Instance->_OnSelectedObjectChanged();
    RadialSelectionBar::Instance->OnSelectionChanged();
  }
  if (App.PendingAccount && !m_accountChangePending) AskForAccountChange();

  m_camera.Update();
  FocusObject();
  FollowLateShip();
  if (Star.Scene) Star.UpdateScene();
  Music.Update(App.CurrentSolarSystem.get());
  Sound.Update();
}

void Game::Draw(Canvas& canvas) const {
  LoadingScreen& cover = *LoadingScreen::Instance.Get();
  if (Star.Scene && !cover.HidesStar()) Star.Scene->Draw(canvas, m_camera.GetCamera());
  cover.DrawVeil(canvas);
  if (!m_screen || !m_screen->IsFast()) return;
  // The camera's effects reach up to the layers of the star system and its HUD.
  canvas.Seen.Below = Layers().UI + 1 + UILayer::UILayer_HUDOverlay;
  canvas.Seen.IsBlurred =
      m_camera.HasBlur && ClientSettings.Values.HighQualityRendering && m_layers.IsShowingModalContent();
  canvas.Seen.Bloom = BackgroundClickHandler::Instance->HardTouchFactor * 0.5f;
}

/// Closes or ends whatever is on top.
void Game::OnBackKeyPressed() {
  if (m_layers.CloseTopDialog()) return;
  if (ViewMessageUI::Instance) return ViewMessageUI::Instance->Close();
  PickMode& pick = *PickMode::Instance.Get();
  if (pick.IsInPlacementOrMovementMode()) return pick.OnCancelPlacementButtonClicked();
  if (ChatWindow::Instance->IsChatVisible()) return ChatWindow::Instance->Close();
  if (!Selected().GetObjects().empty()) return Selected().Clear();
  if (TimeMachineHUD::Instance) return TimeMachineHUD::Instance->Close();
  if (App.CurrentReplay) return ReturnHome();
  ShowConfirmDialog(Loc("TID_MSG_QUIT_GAME"), [this](std::string_view) { WantsQuit = true; });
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
  ShowConfirmDialog(
      text, [this](std::string_view) { App.SwitchToPendingAccount(); }, nullptr, close, "", true);
}

// A new star system

static void SetDefaultSpeed(const LogicSolarSystem& system) {
  const bool isModulated = system.IsTimeModulationActive();
  Clock::The().Scale = system.IsWhiteStar() ? 1. / Globals().WhiteStarParticleSlowdown
                       : isModulated        ? Globals().TimeModulationFxSpeedup / 100.
                                            : 1;
}

void Game::ShowScene() {
  Star.BuildScene();
  const int64_t playerId = LocalPlayer()->Id;
  if (std::exchange(s_playerId, playerId) != playerId) SolarSystemCamera::HomeEncodedZoomPos = "";  // of another's home
  // The tutorial has a view of its own for a new player.
  const bool isFirst = !std::exchange(s_loadedNewAccountScene, true) && App.IsNewAccount;
  // When the server has halted, it sends the same star again: the player looks on where he did.
  const int64_t starId = App.CurrentSolarSystem->SolarSystemID;
  const bool isSame = std::exchange(m_shownStarId, starId) == starId && !IsTransitioning;
  if (!isSame && (!isFirst || !LocalPlayer()->TutorialManager.IsAnyTutorialActive())) {
    m_camera.ResetInterpolation();
    GoToDefaultPositionAndZoomForCurrentSystem();
  }
  EndTransition();
  const bool hasAccepted = !App.IsNewAccount && (App.CurrentSolarSystem->IsSimulating || !IsInLocalPlayersHome());
  if (!hasAccepted && !std::exchange(m_introShown, true)) {
    ShowIntroNotice();
  } else {
    LoadingScreen::Instance->HideLoadingScreen();
    App.EnsureCurrentSolarSystemIsSimulating();
  }
  if (LocalPlayer()->TutorialManager.IsAnyTutorialActive() && !ClientTutorialManager::Instance)
    m_layers.GetUILayer(UILayer::UILayer_Topmost)->AddObject<ClientTutorialManager>();
  SetDefaultSpeed(*App.CurrentSolarSystem);
  Music.OnLevelChanged(App.CurrentSolarSystem.get());
  ReturnToMatch();
}

/// A login shows the player's home. Whoever has lost the line in the middle of a match is back there.
void Game::ReturnToMatch() const {
  const int64_t star = std::exchange(s_starBeforeReload, 0);
  const LogicHumanPlayer& player = *LocalPlayer();
  const bool isRunning = star == player.RedStarManager.CurrentStarId || star == player.BlueStarManager.CurrentStarId ||
                         (player.WhiteStarInfo && star == player.WhiteStarInfo->StarID);
  if (star != 0 && isRunning) StartTransitionToSolarSystem(star);
}

/// A new home waits until the player has accepted it.
void Game::ShowIntroNotice() {
  const auto address = [](const std::string& page) {
    return Tagged{Text("\"", Format(page, {LogicConfig::LanguageCode}), "\"")};
  };
  const std::string text =
      Loc("TID_INTRO_MESSAGE", address(Globals().PrivacyPolicyURL), address(Globals().TermsOfServiceURL));
  LoadingScreen::Instance->AskToAccept(text, [this] {
    if (ClientTutorialManager::Instance) ClientTutorialManager::Instance->StartNewGameAnimation();
    else App.EnsureCurrentSolarSystemIsSimulating();
  });
}

void Game::OnPause(bool isPaused) {
  m_isPaused = isPaused;
  App.SetKeepAlive(!isPaused);  // no frame runs that could
  if (isPaused) SaveSettings();
  if (m_screen) isPaused ? Sound.Close() : Sound.Open();
  Connection.OnPause(isPaused);
}
