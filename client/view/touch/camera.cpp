#include "client/view/touch/camera.h"

#include <charconv>
#include <optional>

#include "client/app/game.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/view/ship.h"
#include "logic/core/datatables.h"
#include "logic/missions/whitestar.h"
#include "logic/ships/capitalship.h"
#include "logic/world/sector.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/star.h"

static constexpr float c_minOrthoSize = 1.5f, c_maxOrthoSize = 50;            // half the visible height, near and far
static constexpr float c_zoomPinchSpeedNear = 1, c_zoomPinchSpeedFar = 3;     // zoom factors an inch
static constexpr float c_zoomMouseWheelScrollSpeed = 0.1f;                    // a notch
static constexpr float c_bounds = 50, c_convergeSpeed = 20;                   // world units, a second
static constexpr float c_autoscrollSpeedNear = 25, c_autoscrollZone = 0.75f;  // world units a second, of half a screen

void SolarSystemCamera::Update() {
  if (BackgroundClickHandler::Instance) BackgroundClickHandler::Instance->FeelFingers();
  Autoscroll();
  ZoomByItself();
  if (m_glide.TimeLeft > 0) GlideByItself();
  else if (!m_zoomInterpolating) FollowPlayer();
  ForceCameraWithinSystemBounds();
  RefreshCameraPosition();
  FocusObject();
}

float SolarSystemCamera::GetSelectionBoundsGrowFactor(float minZoomFactor, float maxZoomFactor) const {
  return Mix(minZoomFactor, maxZoomFactor, std::clamp(GetNormalizedZoomFactor(), 0.f, 1.f));
}

void SolarSystemCamera::RefreshCameraPosition() {
  const HUD* const hud = HUD::Instance.Get();
  const float hardTouch = hud && BackgroundClickHandler::EnableHardTouch ? hud->HardTouchFactor : 0;
  const float zoom = GetNormalizedZoomFactor() - hardTouch * BackgroundClickHandler::HardTouchZoomFactor;
  m_camera.Centre = m_lookAtPoint;
  m_camera.Size = Mix(c_minOrthoSize, c_maxOrthoSize, std::clamp(zoom, 0.f, 1.f));
  m_camera.Screen = EngineUtils::ToPixels(Stage::The().Size());
}

// By itself

void SolarSystemCamera::InterpolateTo(vec2 targetPos, float timeInterval) {
  m_glide = {m_lookAtPoint, targetPos, timeInterval, timeInterval};
}

void SolarSystemCamera::ZoomInterpolateTo(float targetZoom, float timeInterval, bool linear) {
  m_zoomInterpolating = true;
  m_linearZoomInterpolation = linear;
  m_zoom = {m_zoomFactor};
  m_zoomOrigin = m_zoomFactor;
  m_zoomTarget = targetZoom;
  m_zoomInterval = m_zoomTimeLeft = timeInterval;
}

void SolarSystemCamera::SetCameraPosition(vec2 pos, bool zoomIn) {
  m_lookAtPoint = pos;
  if (zoomIn) m_zoomFactor = MinZoomFactor;
}

void SolarSystemCamera::ZoomByItself() {
  if (!m_zoomInterpolating) return;
  const float dt = Clock::The().Dt;
  if (m_linearZoomInterpolation) {
    m_zoomTimeLeft = std::max(0.f, m_zoomTimeLeft - dt);
    m_zoomFactor = Mix(m_zoomTarget, m_zoomOrigin, m_zoomInterval > 0 ? m_zoomTimeLeft / m_zoomInterval : 0);
  } else {
    m_zoomFactor = m_zoom.Step(m_zoomTarget, m_zoomInterval, dt);
  }
  if (std::abs(m_zoomFactor - m_zoomTarget) >= 0.001f) return;
  m_zoomFactor = m_zoomTarget;
  m_zoomInterpolating = false;
}

void SolarSystemCamera::GlideByItself() {
  m_glide.TimeLeft = std::max(0.f, m_glide.TimeLeft - Clock::The().Dt);
  const float t = m_glide.TimeLeft / m_glide.Interval;
  m_lookAtPoint = Mix(m_glide.Target, m_glide.Origin, t * t * (3 - 2 * t));
}

/// The farther away, the nearer it goes, and from there back.
void SolarSystemCamera::ProcessDoubleTap(vec2 tapWorldPos) {
  constexpr float minZoom = 0.2f, maxZoom = 0.5f, innerLimit = 0.3f, outerLimit = 0.6f, time = 0.1f;
  const bool isBetween = m_zoomFactor > innerLimit && m_zoomFactor <= outerLimit;
  ZoomInterpolateTo(isBetween ? minZoom : maxZoom, time, true);
  InterpolateTo(tapWorldPos, time);
}

// By the player

void SolarSystemCamera::FollowPlayer() {
  InputManager* const input = InputManager::Instance;
  if (!input) return;
  const float n = GetNormalizedZoomFactor();
  const float pinch = input->FrameZoomDelta * Mix(c_zoomPinchSpeedNear, c_zoomPinchSpeedFar, n);
  const float change = pinch - input->TakeWheel() * c_zoomMouseWheelScrollSpeed;
  if (change != 0) ChangeZoom(input->ZoomCenter, change);
  if (!HUD::Instance || !HUD::Instance->InQuickInfoMode)
    m_lookAtPoint = m_lookAtPoint - input->RetrieveAndResetDragDiffOnLastFingerMove() - input->GetDragFalloffVector();
  input->ApplyFalloffToDrag();
}

/// What lies under the fingers stays there.
void SolarSystemCamera::ChangeZoom(vec2 pixel, float change) {
  const vec2 before = m_camera.ToWorld(pixel);
  m_zoomFactor = std::clamp(m_zoomFactor + change, MinZoomFactor, MaxZoomFactor);
  RefreshCameraPosition();
  if (!HUD::Instance || !HUD::Instance->InQuickInfoMode)
    m_lookAtPoint = m_lookAtPoint - (m_camera.ToWorld(pixel) - before);
}

/// Past the edge of the system it eases back.
void SolarSystemCamera::ForceCameraWithinSystemBounds() {
  const float share = std::min(1.f, Clock::The().Dt * c_convergeSpeed);
  const vec2 inside{std::clamp(m_lookAtPoint.x, -c_bounds, c_bounds), std::clamp(m_lookAtPoint.y, -c_bounds, c_bounds)};
  m_lookAtPoint = Mix(m_lookAtPoint, inside, share);
}

void SolarSystemCamera::UpdateAutoscroll(vec2 pixel) {
  const vec2 half = m_camera.Screen * 0.5f, way = pixel - half;
  const vec2 share = way * vec2{1 / (half.x * c_autoscrollZone), 1 / (half.y * c_autoscrollZone)};
  const float edge = Dot(share, share);
  m_doAutoscroll |= edge < 1;
  if (m_doAutoscroll && edge >= 1) m_autoscrollSpeed = way * ((std::min(edge, 2.f) - 1) / Length(way));
}

/// It must be asked for in every frame.
void SolarSystemCamera::Autoscroll() {
  m_lookAtPoint = m_lookAtPoint + std::exchange(m_autoscrollSpeed, {}) * (c_autoscrollSpeedNear * Clock::The().Dt);
}

// To an object

void SolarSystemCamera::FocusObject() {
  constexpr float zoom = 0.07f, time = 0.25f;
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  if (FocusObjectId == -1 || !ss || (HUD::Instance && HUD::Instance->IsTransitioning)) return;
  ClientObject* const view = ViewOf<ClientObject>(ss->GetGameObjectById(std::exchange(FocusObjectId, -1)));
  if (!view) return;
  InterpolateTo(view->GetWorldPosition(), time);
  ZoomInterpolateTo(zoom, time, false);
  Game::Instance->Selected.SetSingle(view);
}

// To where a player looked

std::string SolarSystemCamera::GetEncodedPositionAndZoom() const {
  const LogicVector2 at = EngineUtils::createLogicVector(m_lookAtPoint);
  return Text(at.x, "!", at.y, "!", int(m_zoomFactor * 100));
}

void SolarSystemCamera::GotoEncodedPositionAndZoom(std::string_view encodedPosZoom) {
  constexpr float time = 0.25f;
  const std::vector<std::string_view> pieces = Split(encodedPosZoom, "!");
  int numbers[3];
  if (pieces.size() < std::size(numbers)) return;
  for (size_t i = 0; i < std::size(numbers); ++i) {
    const char* const last = pieces[i].data() + pieces[i].size();
    if (const auto [end, error] = std::from_chars(pieces[i].data(), last, numbers[i]);
        error != std::errc() || end != last)
      return;
  }
  InterpolateTo(ToWorld({numbers[0], numbers[1]}), time);
  ZoomInterpolateTo(float(numbers[2]) / 100, time, false);
}

/// The middle of the player's ships.
static std::optional<vec2> FindOwnShips(const LogicSolarSystem& ss, int64_t playerId) {
  vec2 sum;
  int count = 0;
  for (const LogicCapitalShip& ship : ss.SortedShips)
    if (const auto* const view = ViewOf<ClientCapitalShip>(&ship); view && ship.OwnerPlayerId == playerId)
      sum = sum + view->GetSelectionPosition(), ++count;
  if (count == 0) return {};
  return sum * (1 / float(count));
}

/// The player's first building, or in a white star his alliance's gate.
static const LogicGameObject* FindOwnBase(const LogicSolarSystem& ss, const LogicHumanPlayer& player) {
  if (const LogicWhiteStarMissionStats* const stats = ss.WhiteStarStats.get()) {
    if (player.AllianceId == 0) return nullptr;
    if (player.AllianceId == stats->Alliance1.m_allianceId) return ss.GetGameObjectById(stats->Alliance1JumpGate);
    if (player.AllianceId == stats->Alliance2.m_allianceId) return ss.GetGameObjectById(stats->Alliance2JumpGate);
    return nullptr;
  }
  for (const LogicStaticObject& object : ss.SortedStaticObjects)
    if (object.OwnerPlayerId == player.Id && dynamic_cast<const LogicSpaceBuilding*>(&object)) return &object;
  return nullptr;
}

/// At home it shows where the player began; elsewhere it swoops in on his ships, or near his base.
void SolarSystemCamera::GoToDefaultPositionAndZoomForCurrentSystem() {
  constexpr float time = 0.25f, towardsBase = 0.65f, homeZoom = 0.1f;
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  const LogicHumanPlayer* const player = LocalPlayer();
  if (!ss || !player) return;
  if (NextEncodedZoomPos.empty() && IsInLocalPlayersHome()) NextEncodedZoomPos = HomeEncodedZoomPos;
  if (!NextEncodedZoomPos.empty()) return GotoEncodedPositionAndZoom(std::exchange(NextEncodedZoomPos, ""));

  if (ss->OwnerPlayerId == player->Id) {
    const LogicSector* const sector = ss->HexGrid.GetSector(ss->StartingCellQ, ss->StartingCellR);
    if (!sector) return;
    m_lookAtPoint = {};
    InterpolateTo(ToWorld(sector->GetCenterPosition(ss->HexGrid)), time);
    return ZoomInterpolateTo(homeZoom, time, false);
  }
  m_lookAtPoint = {};
  if (!ss->IsYellowStar()) {
    const LogicGameObject* const base = FindOwnBase(*ss, *player);
    m_lookAtPoint = FindOwnShips(*ss, player->Id).value_or(base ? ToWorld(base->GetPosition()) * towardsBase : vec2{});
  }
  m_zoomFactor = MaxZoomFactor;
  ZoomInterpolateTo(MinZoomFactor, time, false);
}

bool IsSupernovaImminent() {
  const LogicSolarSystem* const ss = CurrentSolarSystem();
  if (!ss || !ss->m_star || !(ss->IsRedStar() || ss->IsWhiteStar())) return false;
  const int ticks = ss->m_star->GetTicksUntilStarExplosion();
  return ticks != -1 &&
         ss->client_ConvertTicksToRemainingTimeInSeconds(ticks) <= Globals().RedStarFullScreenWarningSeconds;
}
