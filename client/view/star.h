#pragma once

#include "client/view/staticobject.h"
#include "logic/world/star.h"

/// The star in the middle. That of a mission shows its end coming.
class ClientStar : public ClientStaticObject {
 public:
  ClientStar(StarScene& scene, LogicStar& star);
  LogicStar& Star;

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;
  /// 1 while time is modulated, else 0.
  void SetTargetTimeModulationFactor(float target) { m_targetTimeModulationFactor = target; }
  /// A bomber is gone: its coverage has to go too.
  void InvalidateBomberViz() { m_refreshBomberViz = true; }

  Status GetSelectionAreaDescription() override;

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {1, 6}; }
  float GetSelectionCircleSize() const override;

  float m_timeModulationFactor = 0, m_targetTimeModulationFactor = 0;
  bool m_refreshBomberViz = false;
};
