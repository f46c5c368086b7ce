#pragma once

#include "client/view/staticobject.h"
#include "logic/world/asteroidfield.h"

/// Rocks, the more the more hydrogen they hold.
class ClientAsteroidField : public ClientStaticObject {
 public:
  ClientAsteroidField(StarScene& scene, const LogicAsteroidField& field);
  const LogicAsteroidField& Field;

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;
  /// Called while it is being mined. The dust settles a second later.
  void OnAsteroidFieldMinedFrom() { m_miningFxTime = 1; }

  std::string GetObjectName() const override;
  Status GetSelectionAreaDescription() override;
  void FillInfoItems(InfoRows& rows) const override;
  int GetSelectionPriority() const override { return 0; }  // whatever else lies there is meant
  Rect GetUnscaledBounds() const override { return GetBoundsOf(1.4f); }
  bool SupportsPlacementIndicators() const override { return true; }

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {1, 8}; }
  float GetSelectionScaleFactor() const override { return 1.5f; }

  float m_miningFxTime = 0;  // seconds
  Ref<Effect> m_miningFx;
};
