#pragma once

#include <functional>

#include "logic/fwd.h"

/// Walks around a ship that minds share. A callback answers true to stop.
struct LogicAIUtils {
  using ShipCallback = std::function<bool(LogicCapitalShip&)>;
  using AsteroidCallback = std::function<bool(LogicAsteroidField&)>;
  using StaticObjectCallback = std::function<bool(LogicStaticObject&)>;

  static bool ProcessInSector(const LogicSector& sector, const ShipCallback& cb);
  static bool ProcessInSector(const LogicSector& sector, const AsteroidCallback& cb);
  /// The sector and its neighbours. To stop in the sector itself only ends the walk there.
  static void ProcessAllNearbyShips(const LogicSolarSystem& ss, const LogicSector& sector, const ShipCallback& cb);
  static void ProcessAllNearbyAsteroids(const LogicSolarSystem& ss, const LogicSector& sector,
                                        const AsteroidCallback& cb);
  static bool ProcessAllStaticObjects(const LogicSolarSystem& ss, const StaticObjectCallback& cb);

  static bool IsAnyShipFiringOn(const LogicCapitalShip& myShip);
  static bool WillCertainlyDieFromBSContraction(LogicCapitalShip& ship);
};
