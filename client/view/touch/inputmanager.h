#pragma once

#include <utility>

#include "engine/base/spring.h"
#include "engine/ui/widget.h"

/// Stands between the gestures on the world and the camera: it turns drags and pinches into ways in the world, and
/// keeps the speed with which the world glides on when the finger has lifted.
class InputManager {
 public:
  InputManager() { Instance = this; }
  ~InputManager() { Instance = nullptr; }
  static inline InputManager* Instance = nullptr;

  float Dpi = 120;  // of the screen

  // The gestures tell it
  void startDrag() { m_dragging = true; }
  void onDragMoved(const Pointer& pointer) { SetFingerMoveDelta(GetWorldWay(pointer.At, pointer.Moved)); }
  void endDrag() { m_dragging = false; }
  void resetZoom() { FrameZoomDelta = 0; }
  void updateZoom(const Pointer& p0, const Pointer& p1);
  void TurnWheel(const Pointer& mouse);

  // The camera asks, once a frame
  float FrameZoomDelta = 0;  // inches by which two fingers have come together
  vec2 ZoomCenter;           // of fingers or wheel, in pixels
  float TakeWheel();         // notches, spread over some frames
  vec2 RetrieveAndResetDragDiffOnLastFingerMove() { return std::exchange(m_dragDiffOnLastFingerMove, {}); }
  vec2 GetDragFalloffVector() const;
  void ApplyFalloffToDrag();

 private:
  static float GetClampedTimeDelta();
  static vec2 GetWorldWay(vec2 to, vec2 moved);
  void SetFingerMoveDelta(vec2 worldWay);

  bool m_dragging = false;
  vec2 m_dragDiffOnLastFingerMove;  // world units
  Spring m_glideX, m_glideY;        // world units a second
  Spring m_wheel;                   // notches that are still to come
};
