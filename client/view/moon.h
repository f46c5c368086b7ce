#pragma once

#include "client/view/staticobject.h"
#include "logic/world/moon.h"

/// A moon and its orbit. From afar it can be selected only where cargo is to go there.
class ClientMoon : public ClientStaticObject {
 public:
  ClientMoon(StarScene& scene, const LogicMoon& moon);
  const LogicMoon& Moon;

  void Update() override;
  void DrawPaths(Canvas& canvas, const Xf& toScreen) const override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;
  std::string GetObjectName() const override;
  Rect GetUnscaledBounds() const override { return GetBoundsOf(0.5f); }

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {1.5f, 20}; }
  float GetSelectionScaleFactor() const override { return 1.5f; }

  float m_orbitAlpha = 1;
};
