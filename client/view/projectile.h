#pragma once

#include "client/view/effects/fire.h"
#include "client/view/motion.h"
#include "client/view/object.h"
#include "client/view/routes.h"
#include "logic/world/projectile.h"

/// A rocket on its way, and what it will hit.
class ClientProjectile : public ClientObject {
 public:
  ClientProjectile(StarScene& scene, const LogicProjectile& projectile);
  const LogicProjectile& Projectile;

  void Update() override;
  void DrawPaths(Canvas& canvas, const Xf& toScreen) const override;
  void Draw(Canvas& canvas, const Xf& toScreen) const override;
  void OnTickComplete();

  std::string GetSelectionAreaDisplayName() const override;
  Status GetSelectionAreaDescription() override;
  void FillInfoItems(InfoRows& rows) const override;
  Rect GetUnscaledBounds() const override { return GetBoundsOf(1.5f); }

 private:
  GrowFactors GetBoundsGrowFactors() const override { return {2, 2}; }
  float GetSelectionCircleSize() const override { return 2; }
  float GetSize() const;
  void UpdateBlast();

  const Look* const m_picture;
  std::optional<Colour> m_colour;
  TickMotion m_motion;
  float m_heading = 0;  // degrees
  RouteLines m_route;
  Fire m_aim{*this};  // marks whom it will hit
  Ref<Effect> m_blast, m_neutralizedBlast;
};
