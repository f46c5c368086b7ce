#include "client/view/killcircle.h"

#include "client/view/layers.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "logic/core/time.h"
#include "logic/missions/bluestar.h"
#include "logic/world/solarsystem.h"

static const Input s_pulse("pulse"), s_radius("radius");

void BlueStarKillCirle::Update() {
  const LogicBlueStarMissionStats& stats = *m_scene.System->BlueStarStats;
  const int radius = stats.GetCurrentKillRadius();
  const float secondsLeft = float(stats.m_cycleTimer) / float(LogicTime::TicksPerSecond);
  const bool isWarning = secondsLeft <= 20;
  m_contractedRadius = isWarning ? std::max(radius - stats.KillRadiusReductionPerCycle, 1) : 0;
  m_warningSpeed = secondsLeft <= 10 ? 16 : 4;

  m_circle.at = Xf::At({}, float(std::max(radius, 1)) * WorldUnitsPerLogicUnit);  // at last all burn
  m_nextCircle.at = Xf::At({}, float(m_contractedRadius) * WorldUnitsPerLogicUnit);
  const uint8_t layer = Layers().PlanetOverlays;
  m_scene.LastingEffects.Keep(m_circleFx, true, "BlueStarKillCircle", {&m_circle, {}, layer});
  m_scene.LastingEffects.Keep(m_nextCircleFx, isWarning, "BlueStarWarningCircle", {&m_nextCircle, {}, layer});
  if (m_circleFx) m_circleFx->Args.Set(s_radius, m_circle.at.Scale());
  if (m_nextCircleFx) m_nextCircleFx->Args.Set(s_pulse, m_warningSpeed / 2);
}

bool BlueStarKillCirle::ShowWarningFor(const ClientCapitalShip& ship, float& warningSpeed) const {
  warningSpeed = m_warningSpeed;
  const vec2 place = ToWorld(ship.Ship.GetBasePosition());
  return m_contractedRadius > 0 && Length(place) > float(m_contractedRadius) * WorldUnitsPerLogicUnit;
}
