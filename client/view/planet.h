#pragma once

#include "base/clock.h"
#include "client/ui/motion.h"
#include "client/view/label.h"
#include "client/view/staticobject.h"
#include "logic/world/planet.h"

/// A planet turns its lit side to the star, and shows how far its people have come.
class ClientPlanet : public ClientStaticObject {
 public:
  ClientPlanet(StarScene& scene, const LogicPlanet& planet);
  const LogicPlanet& Planet;

  /// The farther one looks from, the larger it is, and the wider its ships stand.
  float GetScaleFromAfar() const;
  void Update() override;
  void DrawPaths(Canvas& canvas, const Xf& toScreen) const override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;
  /// The order to colonise it was sent. Until it runs, there is nothing more to order.
  void OnColonize();
  bool IsColonizeOrdered() const { return Clock::The().Now < m_colonizeOrderedUntil; }

  std::string GetSelectionAreaDisplayName() const override;
  Status GetSelectionAreaDescription() override;
  void FillInfoItems(InfoRows& rows) const override;
  Rect GetUnscaledBounds() const override { return GetBoundsOf(1); }
  bool SupportsPlacementIndicators() const override { return true; }

 private:
  void DrawLabels(Canvas& canvas, const Xf& place) const;
  GrowFactors GetBoundsGrowFactors() const override { return {1, Planet.GetPlanetSize() < 150 ? 4.f : 2.f}; }
  float GetSelectionCircleSize() const override { return 1.25f; }

  /// Of a white star's planet.
  const LogicRelicGenerationComponent* GetRelics() const;
  float GetRelicProgress(int& secondsLeft) const;

  const Look* m_picture;
  const float m_turn;  // towards the star
  SmoothProgressBarHelper m_progress;
  Label m_name, m_numRelics;
  float m_nameAlpha = 0;
  double m_colonizeOrderedUntil = 0;
};
