#include "tests/client/playedclient.h"

#include <doctest/doctest.h>

#include <thread>

#include "client/player/purchaseguard.h"
#include "client/player/queries.h"
#include "client/player/settings.h"
#include "client/ui/layer.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/loadingscreen.h"
#include "client/view/touch/camera.h"
#include "engine/draw/canvas.h"
#include "engine/ui/field.h"
#include "logic/commands/world/buildings.h"
#include "logic/core/callbacks.h"
#include "logic/players/humanplayer.h"
#include "net/messages/requests/login.h"
#include "tests/client/otherplayer.h"

PlayedClient::PlayedClient(std::filesystem::path folder, ServerProcess& server, vec2 screen)
    : PlayedClient(std::move(folder), server.Settings, screen) {
  SetServer(&server);
}

PlayedClient::PlayedClient(std::filesystem::path folder, const LinkSettings& link, vec2 screen) : m_screen(screen) {
  m_options.Folder = std::move(folder);
  m_options.Link = link;
  Begin();
}

PlayedClient::~PlayedClient() {
  m_game = nullptr;
  m_stage = nullptr;
  LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
}

void PlayedClient::Begin() {
  m_game = nullptr;
  m_stage = nullptr;
  m_stage = std::make_unique<Stage>(m_screen);
  m_game = std::make_unique<Game>(m_options);
}

void PlayedClient::SetServer(ServerProcess* server) {
  m_server = server;
  if (server) m_options.Link = server->Settings;
}

/// The connection has a thread of its own, which goes by another clock than the test.
void PlayedClient::KeepLineAlive(double seconds) {
  if ((m_silence += seconds) < 20 || !ServerConnectionManager::KeepAlive) return;
  m_silence = 0;
  m_game->App.SendMessageToServer(LogicMessageKeepAlive());
  m_game->App.WaitForConnection();
}

void PlayedClient::RunFrame() {
  constexpr double frame = 1 / 60.;
  Clock::The().Step(frame);
  KeepLineAlive(frame);
  m_serverBehind += frame * 1000;
  if (m_server && m_serverBehind >= 50) {
    const int milliseconds = int(std::exchange(m_serverBehind, 0));
    m_game->App.WaitForConnection();  // time must not overtake what he says, nor what he hears
    m_server->Order(Text("advance ", milliseconds));
    m_game->App.WaitForConnection();
    for (OtherPlayer* const other : Others) other->Follow(milliseconds);
  }
  m_game->FitToScreen(m_screen);
  m_game->Update();
  m_stage->Update();
  if (m_game->WantsReload) Begin();
}

void PlayedClient::LoseServer() {
  ServerProcess* const server = std::exchange(m_server, nullptr);
  server->Stop();
  RunUntil([this] { return Shows(Loc("TID_RETRY")); });
  server->Restart();
  SetServer(server);
  Run(0.5);
  Tap(Loc("TID_RETRY"));
}

void PlayedClient::Minimise(int seconds) {
  m_game->OnPause(true);
  PassTime(
      seconds, [&] { KeepLineAlive(1); }, [&] { m_game->OnPause(false); });
}

void PlayedClient::Sleep(int seconds) {
  RunFrame();
  PassTime(
      seconds, [] {}, [&] { RunFrame(); });
}

/// Without the client, who then does something.
void PlayedClient::PassTime(int seconds, const std::function<void()>& everySecond,
                            const std::function<void()>& wakeUp) {
  for (int i = 0; i < seconds; ++i) {
    everySecond();
    m_server->Order("advance 1000");
  }
  const auto utc = Clock::The().Utc;
  Clock::The().Utc = [utc, seconds] { return utc() + seconds * 1000; };
  wakeUp();
  Clock::The().Utc = utc;
}

void PlayedClient::Run(double seconds) {
  for (const double end = Clock::The().Now + seconds; Clock::The().Now < end;) RunFrame();
}

void PlayedClient::RunUntil(const std::function<bool()>& isSo) {
  for (int frame = 0; frame < 1800; ++frame) {
    if (isSo()) return;
    RunFrame();
    std::this_thread::sleep_for(std::chrono::microseconds(500));  // for the connection's thread
  }
  FAIL("it does not come");
}

bool PlayedClient::IsInPlay() const {
  return !m_game->Connection.IsLost() && m_game->Star.IsCurrentSystemShown() && System().IsSimulating &&
         !LoadingScreen::Instance->IsLoadingScreenVisible();
}

void PlayedClient::Start() {
  RunUntil([this] { return Shows(Loc("TID_INTRO_MSG_ACCEPT")); });
  Run(0.5);
  Tap(Loc("TID_INTRO_MSG_ACCEPT"));
  RunUntil([this] { return IsInPlay(); });
}

/// What lies on top counts, and what is hidden does not.
static Widget FindTopmost(Node& node, std::string_view nameOrText) {
  if (!node.IsShown || node.Alpha == 0) return nullptr;
  for (const auto& child : node.Children | std::views::reverse)
    if (const Widget found = FindTopmost(*child, nameOrText)) return found;
  return node.Name == nameOrText || node.Text == nameOrText ? &node : nullptr;
}

Widget PlayedClient::FindShown(std::string_view nameOrText) const {
  Node* root = UILayers::Instance->GetUILayer(UILayer::UILayer_HUD)->Root.Get();
  while (root->Parent) root = root->Parent;
  return FindTopmost(*root, nameOrText);
}

void PlayedClient::Tap(std::string_view nameOrText) {
  const Widget control = FindShown(nameOrText);
  CAPTURE(nameOrText);
  REQUIRE(control);
  Tap(control);
}

/// As a player does, who looks at what he is about to buy, and sees when it goes meanwhile.
void PlayedClient::Tap(const Widget& control) {
  const auto isGone = [&] { return !control || !control.Get()->IsActive(); };
  RunUntil([&] { return isGone() || PurchaseGuard::LetsThrough(m_stage->Hit(control.GetRect().Centre())); });
  if (!isGone()) m_stage->Tap(control);
  RunFrame();
}

void PlayedClient::TapWorld(vec2 world) {
  const vec2 pixel = SolarSystemCamera::Instance->GetCamera().ToScreen(world);
  m_stage->Press(0, ToUnits(pixel));
  RunFrame();
  m_stage->Release(0);
  RunFrame();
}

void PlayedClient::Drag(vec2 from, vec2 to) {
  Press(from);
  Move(to);
  Release();
}

void PlayedClient::Press(vec2 pixel) {
  m_at = pixel;
  m_stage->Press(0, ToUnits(pixel));
}

/// As a finger does, not at once.
void PlayedClient::Move(vec2 pixel) {
  constexpr int steps = 10;
  const vec2 from = std::exchange(m_at, pixel);
  for (int i = 1; i <= steps; ++i) {
    RunFrame();
    m_stage->Move(0, ToUnits(Mix(from, pixel, float(i) / steps)));
  }
  RunFrame();
}

void PlayedClient::Release() { m_stage->Release(0); }

void PlayedClient::Scroll(vec2 pixel, float notches) {
  m_stage->Scroll(ToUnits(pixel), notches);
  RunFrame();
}

void PlayedClient::Press(Key key) {
  m_stage->Press(key);
  RunFrame();
  m_stage->Release(key);
  RunFrame();
}

void PlayedClient::Type(std::string_view text) {
  REQUIRE(m_stage->Selected.As<Field>());
  m_stage->Type(text);
  RunFrame();
}

void PlayedClient::SavePicture(const std::string& path) {
  if (!m_window) m_window = std::make_unique<Window>(m_screen, false);
  Canvas canvas;
  m_game->Draw(canvas);
  m_stage->Draw(canvas, FindLayer("UI"), PixelsPerUnit);
  m_window->Show(canvas, FindColour("ink"));
  CHECK(path.ends_with(".jpg") ? m_window->SaveJpeg(path) : m_window->SavePng(path));
}

void LookAt(PlayedClient& client, const ClientObject& view, float zoom) {
  SolarSystemCamera::Instance->InterpolateTo(view.GetWorldPosition(), 0.1f);
  SolarSystemCamera::Instance->ZoomInterpolateTo(zoom, 0.1f, false);
  client.Run(0.5);
}

std::optional<LogicVector2> FindPlaceFor(const LogicSpaceBuildingData& kind, const LogicPlanet& builder) {
  const LogicSolarSystem& system = *CurrentSolarSystem();
  const auto isFree = [&](LogicVector2 at) {
    std::string reason;
    return LogicBuySpaceBuildingCommand::IsValidBuildingLocation(kind, builder, at.x, at.y, system, LocalPlayer()->Id,
                                                                 reason);
  };
  constexpr int finger = 50;  // a tap is not exact
  constexpr LogicVector2 around[] = {{0, 0}, {finger, 0}, {-finger, 0}, {0, finger}, {0, -finger}};
  for (const LogicSector& sector : system.HexGrid.Sectors)
    for (int step = 0; step < 36; ++step) {
      const LogicVector2 at =
          sector.GetCenterPosition(system.HexGrid) + LogicVector2{(step % 6 - 3) * 500, (step / 6 - 3) * 500};
      if (std::ranges::all_of(around, [&](LogicVector2 offset) { return isFree(at + offset); })) return at;
    }
  return {};
}
