#pragma once

#include <map>

#include "client/view/killcircle.h"
#include "client/view/object.h"
#include "engine/draw/camera.h"

/// The shown star system as the player sees it: a view for each object and sector, the effects, and the sky behind.
/// Whoever shows another system makes another scene.
class StarScene {
 public:
  /// Makes the views of all that is there. It keeps the system, so that no view outlives its object.
  explicit StarScene(std::shared_ptr<LogicSolarSystem> system);
  ~StarScene();

  const std::shared_ptr<LogicSolarSystem> System;
  Effects WorldEffects;
  Effects LastingEffects;  // these survive a supernova

  // Objects come and go. A kind without a view, and an object without one, are nothing.
  void Add(LogicGameObject& object);
  void Remove(const LogicGameObject& object) { m_views.erase(object.ObjectID); }
  void Explode();  // all but the lasting effects goes

  /// A frame: first what moves, by object id, then the picture.
  void Update();
  void Draw(Canvas& canvas, const Camera& camera);

  // How far the camera is away, set in each frame before the update
  float Zoom = 1;            // from 0.2, near, to 1
  float NormalizedZoom = 1;  // from 0 to 1
  vec2 Centre;               // of the view
  bool HasBackgroundStars = true;
  /// How much a thing grows that is `most` times as large from farthest away: at no zoom does it look smaller than
  /// there.
  float GetGrowth(float most) const { return std::max(1.f, most * Mix(0.03f, 1.f, NormalizedZoom)); }
  /// Ships grow with it, and so do their rockets: from 0, near, to 1.
  float GetFarness() const { return std::clamp((Zoom - 0.2f) / 0.6f, 0.f, 1.f); }
  float GetShipSize() const { return Mix(0.135f, 2.f, GetFarness()); }

  /// Where the cargo of the selected object is to go, by object id, and how many shipments to each.
  std::map<int, int> Destinations;

  const BlueStarKillCirle* GetKillCircle() const { return m_killCircle ? &*m_killCircle : nullptr; }

 private:
  void SeparateShips();
  void SizeEffects() const;
  void DrawSky(Canvas& canvas, const Camera& camera) const;

  std::vector<std::unique_ptr<ClientSector>> m_sectors;
  std::map<int, std::unique_ptr<ClientObject>> m_views;  // by object id
  std::optional<BlueStarKillCirle> m_killCircle;
};
