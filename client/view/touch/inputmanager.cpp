#include "client/view/touch/inputmanager.h"

#include "client/ui/layer.h"
#include "client/ui/screen.h"
#include "client/view/touch/camera.h"

static constexpr float c_glideTime = 0.2f, c_wheelTime = 0.06f;

/// A long frame must not throw the world away.
float InputManager::GetClampedTimeDelta() { return std::clamp(Clock::The().Dt, 0.001f, 0.05f); }

vec2 InputManager::GetWorldWay(vec2 to, vec2 moved) {
  return ScreenToWorld(ToPixels(to)) - ScreenToWorld(ToPixels(to - moved));
}

void InputManager::SetFingerMoveDelta(vec2 worldWay) {
  m_dragDiffOnLastFingerMove = worldWay;
  m_glideX = {worldWay.x / GetClampedTimeDelta()};
  m_glideY = {worldWay.y / GetClampedTimeDelta()};
}

/// Both fingers also move the world, by the way of their middle.
void InputManager::updateZoom(const Pointer& p0, const Pointer& p1) {
  if (UILayers::Instance && UILayers::Instance->IsShowingModalContent()) return;
  const vec2 middle = (p0.At + p1.At) * 0.5f, moved = (p0.Moved + p1.Moved) * 0.5f;
  const float before = Length(p0.At - p0.Moved - p1.At + p1.Moved), now = Length(p0.At - p1.At);
  ZoomCenter = ToPixels(middle);
  FrameZoomDelta = (before - now) * PixelsPerUnit / Dpi;
  SetFingerMoveDelta(GetWorldWay(middle, moved));
}

void InputManager::TurnWheel(const Pointer& mouse) {
  if (mouse.Wheel == 0) return;
  ZoomCenter = ToPixels(mouse.At);
  m_wheel.Value += mouse.Wheel;
}

float InputManager::TakeWheel() {
  const float before = m_wheel.Value;
  return before - m_wheel.Step(0, c_wheelTime, Clock::The().Dt, 0.01f);
}

vec2 InputManager::GetDragFalloffVector() const {
  return m_dragging ? vec2{} : vec2{m_glideX.Value, m_glideY.Value} * GetClampedTimeDelta();
}

void InputManager::ApplyFalloffToDrag() {
  for (Spring* const glide : {&m_glideX, &m_glideY}) glide->Step(0, c_glideTime, Clock::The().Dt, 1e-6f);
}
