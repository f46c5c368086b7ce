#pragma once

#include "logic/commands/world/ships.h"
#include "logic/ships/capitalship.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

/// Where a ship flies first on its way to a target: there, or to what lies beside an unexplored sector in between.
inline const LogicStaticObject& FindNextStop(const LogicCapitalShip& ship, const LogicStaticObject& target) {
  const LogicSolarSystem& system = *ship.m_solarSystem;
  const auto isOpen = [&](LogicVector2 from, const LogicStaticObject& to) {
    return !LogicSetStaticObjectWaypointCommand::PassesThroughEmptySector(system, from, to.GetDockPosition(0));
  };
  if (isOpen(ship.GetBasePosition(), target)) return target;
  for (const LogicStaticObject& stop : system.SortedStaticObjects)
    if (&stop != system.m_star && isOpen(ship.GetBasePosition(), stop) && isOpen(stop.GetDockPosition(0), target))
      return stop;
  return target;
}
