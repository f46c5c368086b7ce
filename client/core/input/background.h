#pragma once

#include <map>

#include "client/fwd.h"
#include "engine/ui/panel.h"

/// The star system behind all layers, as fingers and mouse feel it: taps go to the HUD, drags to the ship under the
/// finger or to the camera, two fingers and the wheel zoom, and a hard press shows what an object is.
/// Make it on the lowest layer of the stage: it takes whatever nothing else has taken.
class BackgroundClickHandler : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

  // Who is told, in pixels: the HUD
  std::function<void(vec2 pixel)> OnTap, OnRightClick;
  std::function<IClientObjectDragHandler*(vec2 pixel)> FindDragHandler;

  static inline bool EnableHardTouch = false;
  static inline float HardTouchEnablePressure = 0.75f, HardTouchZoomFactor = 0.015f;

 private:
  void OnPointerDown(const Pointer& pointer);
  void OnInitializePotentialDrag(Pointer& pointer);
  void OnDrag(Pointer& pointer);
  void OnEndDrag(Pointer& pointer);
  void OnPointerUp(const Pointer& pointer);
  void FeelHardPress();
  void Pinch();

  static constexpr int kInvalidPointerId = -2147483647;
  int m_clickPointerId = kInvalidPointerId;      // whose release may be a tap
  int m_draggingPointerId = kInvalidPointerId;   // who moves the world or a ship
  int m_longPressPointerId = kInvalidPointerId;  // who holds a hard press
  std::vector<int> m_activePresses;
  std::map<int, IClientObjectDragHandler*> m_dragHandlers;
};
