#include "client/view/touch/camera.h"

#include <charconv>

#include "base/clock.h"
#include "client/ui/freeroom.h"
#include "client/ui/screen.h"
#include "client/view/touch/background.h"
#include "client/view/touch/inputmanager.h"
#include "client/view/touch/pickmode.h"
#include "client/view/units.h"
#include "engine/ui/stage.h"
#include "logic/core/text.h"

static constexpr float c_minOrthoSize = 1.5f, c_maxOrthoSize = 50;            // half the visible height, near and far
static constexpr float c_bounds = 50, c_convergeSpeed = 20;                   // world units, a second
static constexpr float c_autoscrollSpeedNear = 25, c_autoscrollZone = 0.75f;  // world units a second, of half a screen
// Zoom factors an inch. So what shows grows by the same share near as far, and the map keeps to fingers that are 1.6
// inches apart.
static constexpr float c_zoomPinchSpeedNear = 0.0155f, c_zoomPinchSpeedFar = 0.515f;
static constexpr float c_pinchOfWheel = 0.64f;  // inches a notch

void SolarSystemCamera::Update() {
  if (BackgroundClickHandler::Instance) BackgroundClickHandler::Instance->FeelFingers();
  if (m_showsEvent && IsPlayerChoosing()) ResetInterpolation();
  Autoscroll();
  ZoomByItself();
  if (m_glide.TimeLeft > 0) GlideByItself();
  else if (!m_zoomInterpolating) FollowPlayer();
  if (!FreeEye) ForceCameraWithinSystemBounds();
  RefreshCameraPosition();
}

static float GetCameraSize(float normalizedZoom) {
  return Mix(c_minOrthoSize, c_maxOrthoSize, std::clamp(normalizedZoom, 0.f, 1.f));
}

/// How much of the world a unit of the screen shows.
static float GetWorldPerUnit(float zoomFactor) {
  return 2 * GetCameraSize(SolarSystemCamera::Normalize(zoomFactor)) / Stage::The().Size().y;
}

bool SolarSystemCamera::Shows(const Rect& area) const {
  constexpr vec2 tolerance{1, 1};
  const Rect seen{ToUnits(m_camera.ToScreen(area.lo)) + tolerance, ToUnits(m_camera.ToScreen(area.hi)) - tolerance};
  const float width = seen.Size().x;
  const Rect room = FreeRoom(Rank::Star, width, seen.lo.x / (Stage::The().Size().x - width));
  return Intersect(room, seen) == seen;
}

vec2 SolarSystemCamera::FindViewOf(vec2 place, float zoomFactor) const {
  constexpr float width = 700;
  const vec2 aside = FreeRoom(Rank::Star, width).Centre() - Stage::The().Size() * 0.5f;
  return place - aside * GetWorldPerUnit(zoomFactor);
}

/// What is left of a way after the part that can be spared.
static float GetExcess(float way, float spare) {
  spare = std::max(spare, 0.f);
  return way - std::clamp(way, -spare, spare);
}

vec2 SolarSystemCamera::FindViewWith(const Rect& area, vec2 lookAt, float zoomFactor) {
  const vec2 screen = Stage::The().Size();
  const Rect room = FreeRoom(Rank::Star, screen.x);
  const float scale = GetWorldPerUnit(zoomFactor);
  const vec2 spare = (room.Size() * scale - area.Size()) * 0.5f;
  const vec2 way = area.Centre() - lookAt - (room.Centre() - screen * 0.5f) * scale;
  return lookAt + vec2{GetExcess(way.x, spare.x), GetExcess(way.y, spare.y)};
}

/// From where half the screen's height shows so much.
static float FindZoomOf(float cameraSize) {
  const float zoom = std::clamp((cameraSize - c_minOrthoSize) / (c_maxOrthoSize - c_minOrthoSize), 0.f, 1.f);
  return Mix(SolarSystemCamera::MinZoomFactor, SolarSystemCamera::MaxZoomFactor, zoom);
}

float SolarSystemCamera::FindZoomFor(float extent) {
  const vec2 screen = Stage::The().Size();
  return FindZoomOf(extent / 2 * std::max(1.f, screen.y / screen.x));
}

float SolarSystemCamera::FindZoomWith(const Rect& area) {
  const vec2 screen = Stage::The().Size(), room = FreeRoom(Rank::Star, screen.x).Size(), size = area.Size();
  return FindZoomOf(screen.y / 2 * std::max(size.x / room.x, size.y / room.y));
}

void SolarSystemCamera::RefreshCameraPosition() {
  const BackgroundClickHandler* const touch = BackgroundClickHandler::Instance.Get();
  const float hardTouch = touch && BackgroundClickHandler::EnableHardTouch ? touch->HardTouchFactor : 0;
  const float zoom = GetNormalizedZoomFactor() - hardTouch * BackgroundClickHandler::HardTouchZoomFactor;
  m_camera.Centre = m_lookAtPoint;
  m_camera.Size = GetCameraSize(zoom);
  m_camera.Screen = ToPixels(Stage::The().Size());
  m_camera.Tilt.reset();
  if (FreeEye) m_camera.LookFrom(*FreeEye);
}

// Flights to a place

void SolarSystemCamera::InterpolateTo(vec2 targetPos, float timeInterval) {
  m_glide = {m_lookAtPoint, targetPos, timeInterval, timeInterval};
  m_showsEvent = false;
}

void SolarSystemCamera::ZoomInterpolateTo(float targetZoom, float timeInterval, bool linear) {
  m_zoomInterpolating = true;
  m_linearZoomInterpolation = linear;
  m_zoom = {m_zoomFactor};
  m_zoomOrigin = m_zoomFactor;
  m_zoomTarget = targetZoom;
  m_zoomInterval = m_zoomTimeLeft = timeInterval;
  m_showsEvent = false;
}

bool SolarSystemCamera::ShowEvent(vec2 lookAt, float zoom, float timeInterval) {
  if (IsPlayerChoosing()) return false;
  InterpolateTo(lookAt, timeInterval);
  ZoomInterpolateTo(zoom, timeInterval, false);
  return m_showsEvent = true;
}

bool SolarSystemCamera::IsAtRest() const { return !m_zoomInterpolating && Stage::The().Touches().empty(); }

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

// Drags, wheel and keys

/// Then the world holds still.
static bool IsPressedHard() {
  const BackgroundClickHandler* const touch = BackgroundClickHandler::Instance.Get();
  return touch && touch->IsPressedHard();
}

void SolarSystemCamera::FollowPlayer() {
  InputManager* const input = InputManager::Instance;
  if (!input) return;
  const float pinch = input->FrameZoomDelta - input->TakeWheel() * c_pinchOfWheel;
  const float speed = Mix(c_zoomPinchSpeedNear, c_zoomPinchSpeedFar, GetNormalizedZoomFactor());
  if (pinch != 0) ChangeZoom(input->ZoomCenter, pinch * speed);
  if (!IsPressedHard())
    m_lookAtPoint = m_lookAtPoint - input->RetrieveAndResetDragDiffOnLastFingerMove() - input->GetDragFalloffVector();
  input->ApplyFalloffToDrag();
}

/// What lies under the fingers stays there.
void SolarSystemCamera::ChangeZoom(vec2 pixel, float change) {
  const vec2 before = m_camera.ToWorld(pixel);
  m_zoomFactor = std::clamp(m_zoomFactor + change, MinZoomFactor, MaxZoomFactor);
  RefreshCameraPosition();
  if (!IsPressedHard()) m_lookAtPoint = m_lookAtPoint - (m_camera.ToWorld(pixel) - before);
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

// To where a player looked

std::string SolarSystemCamera::GetEncodedPositionAndZoom() const {
  const LogicVector2 at = ToLogic(m_lookAtPoint);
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
  ZoomInterpolateTo(std::clamp(float(numbers[2]) / 100, 0.f, MaxZoomFactor), time, false);
}

vec2 ScreenToWorld(vec2 pixel) {
  return SolarSystemCamera::Instance ? SolarSystemCamera::Instance->GetCamera().ToWorld(pixel) : vec2{};
}
