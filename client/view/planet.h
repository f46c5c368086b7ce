#pragma once

#include "client/view/staticobject.h"
#include "logic/world/planet.h"

/// A planet turns its lit side to the star, and shows its growth.
class ClientPlanet : public ClientStaticObject {
 public:
  ClientPlanet(StarScene& scene, LogicPlanet& planet);
  LogicPlanet& Planet;

  void Update() override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;
  /// The order to colonise it was sent.
  void OnColonize();

  std::string GetSelectionAreaDisplayName() const override;
  Status GetSelectionAreaDescription() override;
  Rect GetUnscaledBounds() const override;
  bool SupportsPlacementIndicators() const override { return true; }

 private:
  GrowFactors GetBoundsGrowFactors() const override;
  float GetSelectionCircleSize() const override { return 1.25f; }
};
