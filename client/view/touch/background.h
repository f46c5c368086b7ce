#pragma once

#include <map>

#include "client/view/touch/draghandler.h"
#include "engine/ui/panel.h"

/// The star system behind all layers, as fingers and mouse feel it: taps go to the HUD, drags to the ship under the
/// finger or to the camera, two fingers and the wheel zoom, and a hard press shows what an object is.
/// Make it on the lowest layer of the stage: it takes whatever nothing else has taken.
class BackgroundClickHandler : public Panel {
 public:
  static inline Ref<BackgroundClickHandler> Instance;

  // Whom it asks and tells. Places are in pixels.
  std::function<void(vec2 pixel)> OnTap, OnRightClick;
  std::function<void(vec2 pixel)> OnHardPress;  // in each frame, as long as it lasts
  std::function<void()> OnHardPressEnded;
  std::function<IClientObjectDragHandler*(vec2 pixel)> FindDragHandler;

  /// What fingers and wheel do in this frame, beside drags. The camera calls it before it moves.
  void FeelFingers();

  // For devices that feel how hard a finger presses. The game data set them.
  static inline bool EnableHardTouch = false;
  static inline float HardTouchEnablePressure = 0, HardTouchZoomFactor = 0;
  bool IsPressedHard() const { return m_longPressPointerId != kInvalidPointerId; }
  float HardTouchFactor = 0;         // how hard it presses now
  static inline float PointerY = 0;  // where, in pixels

  N View() override;
  void OnAwake() override { Instance = this; }

 private:
  void OnPointerDown(const Pointer& pointer);
  void OnInitializePotentialDrag(Pointer& pointer);
  void OnDrag(Pointer& pointer);
  void OnEndDrag(Pointer& pointer);
  void OnPointerUp(const Pointer& pointer);
  void FeelHardPress(const std::vector<const Pointer*>& fingers);
  void EndHardPress();
  void ShowGlow(vec2 at) const;

  static constexpr int kInvalidPointerId = -2147483647;
  int m_clickPointerId = kInvalidPointerId;      // whose release may be a tap
  int m_draggingPointerId = kInvalidPointerId;   // who moves the world or a ship
  int m_longPressPointerId = kInvalidPointerId;  // who holds a hard press
  Widget m_glow;                                 // under the finger that presses hard
  std::map<int, Ref<IClientObjectDragHandler>> m_dragHandlers;
};
