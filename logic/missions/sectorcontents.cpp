/*
 * Finds places for objects by drawing random points and testing them against what is already in
 * the system, which is why each object is added before the next one looks for room. There are two
 * strategies: belts draw points on an ellipse and drop a field that finds none, whereas FindRoom
 * draws points in a sector and settles for the roomiest. The home generator combines them with
 * planets and moons at computed angles, which are placed without any such test. The caller's
 * random source runs through all of it, so the order of calls is part of the result.
 */
#include "logic/missions/sectorcontents.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/core/time.h"
#include "logic/ships/korvathstation.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/planetdata.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/staticobjectnamesdata.h"

/// A point of an ellipse around (0, 0), at an angle from its middle.
static LogicVector2 GetPointOfEllipse(int angle, int axis1Size, int axis2Size) {
  // Dividing first and multiplying by 33 at the end rounds the result to steps of 33. At angle 0
  // the square below is 10000 * a1 * a1, which fits an int up to an a1 of 463, or a size of about
  // 15300. Both sizes must be at least 33, or d can become 0.
  const int a1 = axis1Size / 33, a2 = axis2Size / 33;  // so that their products fit
  const int c = LogicMath::Cos(angle, 100), s = LogicMath::Sin(angle, 100);
  const int d = LogicMath::Sqrt(c * c * a1 * a1 + s * a2 * s * a2);
  // The second size lies along x and the first along y: with 3300 and 6600, angle 0 gives (6600,
  // 0) and angle 90 gives (0, 3300).
  return {c * a1 * a2 / d * 33, s * a1 * a2 / d * 33};
}

// Gives up after 20 points. The object is passed by value, so on failure it is destroyed on return
// and cannot be tried elsewhere.
bool SectorContents::TryPlaceStaticObjectEllipse(LogicSolarSystem& system, LogicRandom& rng,
                                                 std::unique_ptr<LogicStaticObject> object, LogicVector2 reference,
                                                 int axis1Size, int axis2Size, int closestAllowedDistance, int tilt,
                                                 const ValidPositionCallback& isValid) {
  for (int attempt = 0; attempt < 20; ++attempt) {
    const LogicVector2 offset = GetPointOfEllipse(rng.Next(0, 360), axis1Size, axis2Size);
    const LogicVector2 position = reference + LogicMath::RotateVector(offset, tilt);
    // The bounds are checked first, so isValid sees only points inside the world. The length is an
    // output that is not needed here.
    if (int length; !LogicMath::IsVectorWithinWorldBounds(position.x, position.y, length) || !isValid(position))
      continue;
    // Asking for one more than the limit is enough to tell the two cases apart: with 500 allowed,
    // 500 is too close and 501 passes.
    if (system.GetClosestDistanceToStaticObject(position, closestAllowedDistance + 1) <= closestAllowedDistance)
      continue;
    object->SetPosition(position);
    system.AddStaticObject(std::move(object));
    return true;
  }
  return false;
}

void SectorContents::PlaceAsteroidFieldBelt(LogicSolarSystem& system, LogicVector2 center, LogicRandom& rng,
                                            int numFields, int totalHydrogen, int axis1Size, int axis2Size,
                                            int minSeparation, const ValidPositionCallback& isValid) {
  if (numFields < 1) return;
  // One tilt for the whole belt, so that all its fields lie on the same ellipse.
  const int tilt = rng.Next(0, 180), share = totalHydrogen / numFields;
  int left = totalHydrogen;
  for (int i = 1; i <= numFields; ++i) {
    auto field = std::make_unique<LogicAsteroidField>();
    // Each field varies by a tenth and the last takes the remainder, so the sum is exact. For 1000
    // in four fields the share is 250: three draw 225 to 275 each, and the last gets between 175
    // and 325.
    const int amount = i == numFields ? left : rng.Next(share - share / 10, share + share / 10 + 1);
    left -= amount;
    field->SetIntegerHydrogenAmount(amount);
    // The hydrogen of a field that finds no place is lost with it and not passed on to the others.
    TryPlaceStaticObjectEllipse(system, rng, std::move(field), center, axis1Size, axis2Size, minSeparation, tilt,
                                isValid);
  }
}

LogicVector2 SectorContents::FindRoom(const LogicSolarSystem& system, LogicRandom& rng, int minIdealSeparation,
                                      const LogicSector& sector, int marginFromBorder) {
  const LogicVector2 center = sector.GetCenterPosition(system.HexGrid);
  LogicVector2 best = center;
  int bestDistance = 0;
  for (int attempt = 0; attempt < 10; ++attempt) {
    const LogicVector2 position = sector.GetRandomPositionInSector(center, system.HexGrid, rng, marginFromBorder);
    const int distance = system.GetClosestDistanceToStaticObject(position, minIdealSeparation + 1);
    // The first point with enough room ends the search, so the number of draws depends on what is
    // already in the system. Otherwise the largest distance wins: of 300, 700 and 500, the 700. If
    // all are 0, the center stays.
    if (distance > minIdealSeparation) return position;
    if (distance <= bestDistance) continue;
    best = position;
    bestDistance = distance;
  }
  return best;
}

LogicStaticObject& SectorContents::PlaceStaticObject(std::unique_ptr<LogicStaticObject> object,
                                                     LogicSolarSystem& system, LogicRandom& rng, int minIdealSeparation,
                                                     const LogicSector& sector, int marginFromBorder) {
  // Unlike the ellipse version this adds the object in any case, even closer to others than the
  // ideal separation.
  object->SetPosition(FindRoom(system, rng, minIdealSeparation, sector, marginFromBorder));
  return system.AddStaticObject(std::move(object));
}

LogicKorvathStation& SectorContents::CreateKorvathBase(LogicSolarSystem& system, LogicRandom& rng,
                                                       const LogicYellowStarSectorData& sectorData,
                                                       const LogicSector& sector) {
  auto station = std::make_unique<LogicKorvathStation>(*sectorData.BaseType);
  // Taken before the move, which hands over the pointer and leaves the station at its address.
  LogicKorvathStation& added = *station;
  PlaceStaticObject(std::move(station), system, rng, Globals().ClosestAllowedDistanceBetweenKorvathBases, sector, 1000);
  return added;
}

LogicSector& SectorContents::GetIncomingSector(LogicSolarSystem& system, int baseAngle, int slot, int numSlots) {
  // Three slots from 200 give 200, 320 and 440, which becomes 80. A base below 360 and a slot
  // below numSlots keep the sum under 720, so one subtraction is enough. The step is a whole
  // number: seven slots are 51 degrees apart, and the last gap is 54.
  const int angle = baseAngle + slot * (360 / numSlots);
  LogicSector* sector =
      system.HexGrid.GetClosestCell(LogicMath::VectorFromPolarCoords(angle > 360 ? angle - 360 : angle, 23000));
  if (sector) return *sector;
  LogicCallbacks::Instance->debug_error("Unable to find proper stargate sector. Using last cell instead.");
  // Several slots may end up in this same sector. The grid must have at least one.
  return system.HexGrid.Sectors.back();
}

// The remainder keeps the number within the range of an int.
int SectorContents::GetSeedFromClock() { return int(LogicTime::LocalClock() * 10000 % 2147483647); }

static void PlaceAsteroidsAround(LogicVector2 center, LogicSolarSystem& system, const LogicSector& sector,
                                 const LogicYellowStarSectorData& sectorData, LogicRandom& rng) {
  SectorContents::PlaceAsteroidFieldBelt(
      system, center, rng, sectorData.AsteroidsMin, sectorData.HydrogenPerDay, sectorData.AsteroidBeltAxis1Size,
      sectorData.AsteroidBeltAxis2Size, Globals().MinDistanceBetweenAsteroids,
      [&](LogicVector2 position) { return system.HexGrid.GetSectorAtPosition(position) == &sector; });
}

/// Takes the 21st name, even if another object has it.
int SectorContents::DrawName(const LogicSolarSystem& system, LogicRandom& rng) {
  const int numNames = int(LogicDataTables::Instance->m_lstStaticObjectNamesData.size());
  int name = rng.Next(numNames);
  // One draw was made above, and up to 20 more follow while the name is taken. The result is a row
  // index, not the name itself.
  for (int draws = 1; draws < 21 && system.ContainsName(name); ++draws) name = rng.Next(numNames);
  return name;
}

static void AddMoons(int count, int distance, const LogicPlanet& planet, LogicSolarSystem& system, LogicRandom& rng) {
  if (count < 1) return;
  int angle = rng.Next(-180, 180);
  for (int i = 0; i < count; ++i) {
    // Each moon follows the one before it by 50 to 70 degrees. The sum may pass 180.
    if (i > 0) angle += rng.Next(-10, 11) + 60;
    auto moon = std::make_unique<LogicMoon>(true);
    moon->SetMoonSize(100);
    moon->m_originalNameDataIdx = planet.m_originalNameDataIdx;
    moon->m_moonIndex = i;
    // Refers to the planet by its id, so pass the planet that is already in the system.
    moon->m_orbitingPlanetId = planet.ObjectID;
    LogicOrbitComponent& orbit = *moon->GetOrbitComponent();
    orbit.m_orbitCenter = planet.GetPosition();
    orbit.m_originalAngle = angle;
    // Each orbit is half the base distance wider than the last, and slower: from 400 they are 400,
    // 600 and 800.
    orbit.m_distanceFromOrbitCenter = distance + i * (distance / 2);
    orbit.m_periodInSeconds = 3'000'000 + 500'000 * i;
    // Center, angle and distance must be set before this, as the position is read from the orbit
    // right after it.
    orbit.updateAngle();
    moon->SetPosition(orbit.m_position);
    system.AddStaticObject(std::move(moon));
  }
}

LogicPlanet* LogicHomeSolarSystemGenerator::CreatePlanetsAndAsteroids(LogicSolarSystem& system,
                                                                      const LogicSector& sector,
                                                                      const LogicYellowStarSectorData& sectorData,
                                                                      LogicRandom& rng) {
  const LogicVector2 center = sector.GetCenterPosition(system.HexGrid);
  const int numPlanets = int(sectorData.PlanetTypes.size());
  if (numPlanets == 0) {
    PlaceAsteroidsAround(center, system, sector, sectorData, rng);
    return nullptr;
  }

  LogicPlanet* last = nullptr;
  const int firstAngle = rng.Next(-180, 180);
  for (int i = 0; i < numPlanets; ++i) {
    const int distance = rng.Next(sectorData.MinPlanetDistanceFromCenter, sectorData.MaxPlanetDistanceFromCenter + 1);
    const LogicPlanetData& data = *LogicDataTables::Instance->GetPlanetByName(sectorData.PlanetTypes[i]);
    auto planet = std::make_unique<LogicPlanet>(data);
    // The planets share the circle evenly: three of them from 100 stand at 100, 220 and 340.
    planet->SetPosition(center +
                        LogicMath::VectorFromPolarCoords((firstAngle + i * (360 / numPlanets)) % 360, distance));
    planet->AppearanceVariation = uint8_t(rng.Next(int(data.ModelFolders.size())));
    // Drawn before the planet is added, so the check for used names covers just the others.
    planet->m_originalNameDataIdx = DrawName(system, rng);
    last = &system.AddStaticObject(std::move(planet));
    // NumMoons may be shorter than PlanetTypes; planets beyond its end have no moons.
    if (i < int(sectorData.NumMoons.size()))
      AddMoons(sectorData.NumMoons[i], sectorData.MoonDistance, *last, system, rng);
    // Done once, as a belt takes the hydrogen of the whole row. It comes before the second planet
    // is placed, so the fields keep their distance from the first planet and its moons, but not
    // from later planets.
    if (i == 0) PlaceAsteroidsAround(last->GetPosition(), system, sector, sectorData, rng);
  }
  return last;
}
