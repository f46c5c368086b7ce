#pragma once

#include "engine/draw/camera.h"
#include "engine/ui/panel.h"

/// Shows how many frames a second there are.
class FPSMeter : public Panel {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  double m_cycleStartTime = 0;
  int64_t m_cycleStartFrame = 0;
};

/// Shows the star from anywhere in space. While the cursor is free, the eye circles around the middle of the world;
/// while it is locked, one flies with mouse and keys. It takes the presses that were for the world, and hands on those
/// that are taps.
class FlyCamera : public Panel {
 public:
  N View() override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void Turn(vec2 way);
  void Fly();
  void Orbit();
  bool IsHeld() const;
  void Show() const;

  Widget m_help;
  Widget m_world;  // takes its presses
  Eye m_eye;
  vec2 m_rotation;    // degrees, to the right and up
  float m_zoom = 10;  // how far the middle of the world is away
};
