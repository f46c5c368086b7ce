#include "client/view/moon.h"

#include "base/clock.h"
#include "client/view/effects/shipments.h"
#include "client/view/layers.h"
#include "client/view/scene.h"
#include "client/view/touch/camera.h"
#include "logic/core/text.h"
#include "logic/world/planet.h"

static const Input s_radius("radius"), s_sun("sun");

ClientMoon::ClientMoon(StarScene& scene, const LogicMoon& moon) : ClientStaticObject(scene, moon), Moon(moon) {}

void ClientMoon::Update() {
  Root.at = Xf::At(ToWorld(Moon.GetPosition()));
  ScaleRoot.at = Xf::At(Root.at.at, GetPop() * float(Moon.GetMoonSize()) / 100);
  const bool isNear = Scene.NormalizedZoom <= SolarSystemCamera::MoonRevealZoomFactor;
  IsSelectable = isNear || Scene.Destinations.contains(Moon.ObjectID);
  m_orbitAlpha = std::clamp(m_orbitAlpha + (isNear ? 2 : -2) * Clock::The().Dt, 0.f, 1.f);
  ClientStaticObject::Update();
}

void ClientMoon::DrawPaths(Canvas& canvas, const Xf& toScreen) const {
  static const Look* const orbit = FindLook("MoonOrbit");
  const LogicOrbitComponent* const way = Moon.GetOrbitComponent();
  if (!way || m_orbitAlpha <= 0) return;
  LookArgs args;
  args.alpha = m_orbitAlpha;
  args.Set(s_radius, float(way->m_distanceFromOrbitCenter) * WorldUnitsPerLogicUnit);
  orbit->Draw(canvas, {Layers().SolarSystem, -9}, toScreen * Xf::At(ToWorld(way->m_orbitCenter)), args);
}

void ClientMoon::Draw(Canvas& canvas, const Xf& toScreen) const {
  static const Look* const picture = FindLook("moon");
  picture->Draw(canvas, {Layers().SolarSystem, 1}, toScreen * ScaleRoot.at, GetLookArgs().Set(s_sun, GetTurnToStar()));
  DrawWaitingShipments(canvas, toScreen, *this);
}

/// Called by its planet's name and its number there.
std::string ClientMoon::GetObjectName() const {
  constexpr const char* numbers[] = {" I", " II", " III", " IV", " V", " VI", " VII", " VIII", " IX", " X"};
  const std::string planet = ClientStaticObject::GetObjectName(Moon.GetPlanet());
  if (planet.empty() || Moon.m_moonIndex < 0) return planet;
  return planet + (Moon.m_moonIndex < 10 ? numbers[Moon.m_moonIndex] : Text(" ", Moon.m_moonIndex + 1));
}
