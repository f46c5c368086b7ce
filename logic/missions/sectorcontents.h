#pragma once

#include <functional>

#include "logic/core/logicmath.h"
#include "logic/fwd.h"
#include "logic/world/staticobject.h"

/// Puts objects into new sectors. Client and server fill a home's sectors while it is played, so each draw counts, also
/// those of objects that find no place.
struct SectorContents {
  using ValidPositionCallback = std::function<bool(LogicVector2)>;

  /// Fields on a tilted ellipse, with all the hydrogen that the sector gives. Those that find no place are left out.
  static void PlaceAsteroidFieldBelt(LogicSolarSystem& system, LogicVector2 center, LogicRandom& rng, int numFields,
                                     int totalHydrogen, int axis1Size, int axis2Size, int minSeparation,
                                     const ValidPositionCallback& isValid);
  /// True when the object has found a place, and is in the system.
  static bool TryPlaceStaticObjectEllipse(LogicSolarSystem& system, LogicRandom& rng,
                                          std::unique_ptr<LogicStaticObject> object, LogicVector2 reference,
                                          int axis1Size, int axis2Size, int closestAllowedDistance, int tilt,
                                          const ValidPositionCallback& isValid);
  /// A point of the sector with that much room around it, or the one with the most room that was found.
  static LogicVector2 FindRoom(const LogicSolarSystem& system, LogicRandom& rng, int minIdealSeparation,
                               const LogicSector& sector, int marginFromBorder);
  static LogicStaticObject& PlaceStaticObject(std::unique_ptr<LogicStaticObject> object, LogicSolarSystem& system,
                                              LogicRandom& rng, int minIdealSeparation, const LogicSector& sector,
                                              int marginFromBorder);
  static LogicKorvathStation& CreateKorvathBase(LogicSolarSystem& system, LogicRandom& rng,
                                                const LogicYellowStarSectorData& sectorData, const LogicSector& sector);
  /// Where the ships of one of several players arrive: they spread evenly along the border.
  static LogicSector& GetIncomingSector(LogicSolarSystem& system, int baseAngle, int slot, int numSlots);
  /// For systems that must not repeat.
  static int GetSeedFromClock();
  /// For a planet: one that no other object has, if there is any left.
  static int DrawName(const LogicSolarSystem& system, LogicRandom& rng);
};

struct LogicHomeSolarSystemGenerator : SectorContents {
  /// The row's planets with their moons, and asteroids around the first. Gives the last planet, or none.
  static LogicPlanet* CreatePlanetsAndAsteroids(LogicSolarSystem& system, const LogicSector& sector,
                                                const LogicYellowStarSectorData& sectorData, LogicRandom& rng);
};
