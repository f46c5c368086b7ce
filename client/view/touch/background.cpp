#include "client/view/touch/background.h"

#include "client/ui/screen.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/inputmanager.h"
#include "engine/ui/stage.h"

N BackgroundClickHandler::View() {
  return stack(img("HardPress").off().as(m_glow))
      .solid()
      .on(Event::Down, [this](const Pointer& pointer) { OnPointerDown(pointer); })
      .on(Event::PotentialDrag, [this](Pointer& pointer) { OnInitializePotentialDrag(pointer); })
      .on(Event::Drag, [this](Pointer& pointer) { OnDrag(pointer); })
      .on(Event::EndDrag, [this](Pointer& pointer) { OnEndDrag(pointer); })
      .on(Event::Up, [this](const Pointer& pointer) { OnPointerUp(pointer); });
}

/// A second finger takes the tap away from the first.
void BackgroundClickHandler::OnPointerDown(const Pointer& pointer) {
  m_clickPointerId = m_clickPointerId == kInvalidPointerId ? pointer.Id : kInvalidPointerId;
  InputManager::Instance->startDrag();
}

void BackgroundClickHandler::OnInitializePotentialDrag(Pointer& pointer) {
  IClientObjectDragHandler* const handler = FindDragHandler ? FindDragHandler(ToPixels(pointer.At)) : nullptr;
  m_dragHandlers[pointer.Id] = handler;
  if (handler) handler->OnInitializePotentialDrag(pointer);
}

/// One pointer at a time, and none while two fingers zoom.
void BackgroundClickHandler::OnDrag(Pointer& pointer) {
  if (m_draggingPointerId == kInvalidPointerId) {
    m_draggingPointerId = pointer.Id;
    InputManager::Instance->startDrag();  // another finger may just have let go
  } else if (pointer.Id != m_draggingPointerId || pointer.Id == m_longPressPointerId ||
             Stage::The().Touches().size() == 2) {
    return;
  }
  if (IClientObjectDragHandler* const handler = m_dragHandlers[pointer.Id].Get()) handler->OnDrag(pointer);
  else InputManager::Instance->onDragMoved(pointer);
}

void BackgroundClickHandler::OnEndDrag(Pointer& pointer) {
  if (IClientObjectDragHandler* const handler = m_dragHandlers[pointer.Id].Get()) handler->OnEndDrag(pointer);
  else InputManager::Instance->endDrag();
}

void BackgroundClickHandler::OnPointerUp(const Pointer& pointer) {
  if (pointer.Id == m_longPressPointerId) EndHardPress();
  if (pointer.Id == m_draggingPointerId) m_draggingPointerId = kInvalidPointerId;
  if (pointer.Id != m_clickPointerId) return;
  m_clickPointerId = kInvalidPointerId;
  if (!pointer.CanClick || pointer.Under != Root) return;  // a dialog may have come to lie there

  constexpr int rightButton = -2, middleButton = -3;
  constexpr float glideTime = 0.25f;
  const vec2 pixel = ToPixels(pointer.At);
  SolarSystemCamera* const camera = SolarSystemCamera::Instance.Get();
  if (pointer.Id == middleButton) {
    if (camera && !camera->IsZoomInterpolating()) camera->InterpolateTo(camera->GetCamera().ToWorld(pixel), glideTime);
  } else if (const auto& told = pointer.Id == rightButton ? OnRightClick : OnTap) {
    told(pixel);
  }
}

void BackgroundClickHandler::FeelFingers() {
  std::vector<const Pointer*> fingers = Stage::The().Touches();
  std::erase_if(fingers, [](const Pointer* pointer) { return pointer->Id < 0; });
  if (EnableHardTouch) FeelHardPress(fingers);

  InputManager& input = *InputManager::Instance;
  input.resetZoom();
  if (fingers.size() == 2 && fingers[0]->PressedOn == Root && fingers[1]->PressedOn == Root)
    input.updateZoom(*fingers[0], *fingers[1]);
  const auto& pointers = Stage::The().Pointers();
  if (const auto mouse = pointers.find(-1); mouse != pointers.end() && mouse->second.Under == Root)
    input.TurnWheel(mouse->second);
}

/// As long as one finger alone presses hard where it came down, the object under it tells of itself.
void BackgroundClickHandler::FeelHardPress(const std::vector<const Pointer*>& fingers) {
  if (fingers.empty()) return;
  const Pointer& finger = *fingers[0];
  if (fingers.size() > 1) return EndHardPress();
  if (finger.PressedOn != Root) return;
  const vec2 pixel = ToPixels(finger.At), way = pixel - ToPixels(finger.PressedAt);
  constexpr float mostWay = 20;  // pixels
  if (m_longPressPointerId == kInvalidPointerId && finger.Pressure > HardTouchEnablePressure &&
      std::max(std::abs(way.x), std::abs(way.y)) <= mostWay)
    m_longPressPointerId = finger.Id;
  if (m_longPressPointerId != finger.Id) return;
  HardTouchFactor = finger.Pressure;
  PointerY = pixel.y;
  ShowGlow(finger.At);
  if (OnHardPress) OnHardPress(pixel);
}

void BackgroundClickHandler::EndHardPress() {
  m_longPressPointerId = kInvalidPointerId;
  HardTouchFactor = 0;
  ShowGlow({});
  if (OnHardPressEnded) OnHardPressEnded();
}

/// As strong as the press, and larger than the finger.
void BackgroundClickHandler::ShowGlow(vec2 at) const {
  m_glow.Show(HardTouchFactor > 0);
  m_glow.SetAlpha(std::min(1.f, HardTouchFactor));
  m_glow.SetPlace({{}, {}, {0.5f, 0.5f}, at, {420, 420}});
}
