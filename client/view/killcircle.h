#pragma once

#include "client/view/fwd.h"
#include "engine/draw/effects.h"

/// The circle of a blue star outside of which ships burn. Before it shrinks, a second one shows how far.
class BlueStarKillCirle {
 public:
  explicit BlueStarKillCirle(StarScene& scene) : m_scene(scene) {}

  void Update();
  /// Whether a ship will be outside, and how fast it is to be warned.
  bool ShowWarningFor(const ClientCapitalShip& ship, float& warningSpeed) const;

 private:
  StarScene& m_scene;
  Seat m_circle, m_nextCircle;
  int m_contractedRadius = 0;  // logic units; 0: no warning
  float m_warningSpeed = 0;
  Ref<Effect> m_circleFx, m_nextCircleFx;
};
