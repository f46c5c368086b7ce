/*
 * Tests how a LogicSector changes with time and how it is first filled. NotifyTicks takes any
 * number of ticks at once and must then give the same result as single steps, both for asteroids
 * growing back and for cooldowns. The last case lets the generator fill a sector from a changed
 * row and checks where planets, moons and asteroids end up.
 */
#include "logic/world/sector.h"

#include "logic/core/random.h"
#include "logic/missions/sectorcontents.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/moon.h"
#include "logic/world/sectordata.h"
#include "tests/logic/ships/homestar.h"

TEST_CASE("asteroids grow back, one field after the other, up to what the sector holds") {
  HomeStar home;
  LogicSector& sector = *home.HexGrid.GetSector(1, 0);
  const LogicYellowStarSectorData& row = HomeStar::Tables().m_lstYellowStarSectors[3];
  sector.SectorDataIndex = row.m_dataIndex;
  const int period = LogicSector::GetTicksPerAsteroidSpawn(row);
  sector.m_ticksRemainingForNextAsteroidSpawn = 5;
  // Fields appear after 5 ticks, after one more period and after a second one, which makes three.
  // The 3 ticks left over already count towards the next field, so period - 3 remain.
  sector.NotifyTicks(5 + 2 * period + 3, home);
  CHECK((sector.SortedAsteroidFields.size() == 3 && sector.m_ticksRemainingForNextAsteroidSpawn == period - 3));
  // A full sector holds a day's hydrogen, so this is the share of one field. Single fields may
  // stray from it by a fifteenth.
  const int mean = row.HydrogenPerDay / row.AsteroidsMax;
  for (const LogicAsteroidField& field : sector.SortedAsteroidFields)
    CHECK(std::abs(field.GetMineralQuantityRemainingInteger() - mean) <= mean / 15);
  // Far more time than is needed, to show that growth stops at AsteroidsMax.
  sector.NotifyTicks(20 * period, home);
  CHECK(int(sector.SortedAsteroidFields.size()) == row.AsteroidsMax);
}

TEST_CASE("cooldowns of a sector rest at -1") {
  HomeStar home;
  LogicSector& sector = home.HexGrid.Sectors[0];
  // 0 still counts as running: one more tick takes it to -1, where it stays. A step that is too
  // long, such as 5 ticks for a cooldown of 3, also stops at -1.
  for (auto [ticks, passed, left] : {std::tuple(3, 5, -1), {0, 1, -1}, {-1, 1, -1}, {9, 5, 4}}) {
    sector.EnrichTicksRemaining = ticks;
    sector.NotifyTicks(passed, home);
    CHECK(sector.EnrichTicksRemaining == left);
  }
}

TEST_CASE("a sector gets its planets with their moons, and all its hydrogen around the first") {
  HomeStar home;
  LogicYellowStarSectorData row = HomeStar::Tables().m_lstYellowStarSectors[0];
  row.PlanetTypes = {"temperate", "ice"};
  row.NumMoons = {3, 0};
  // With equal bounds both planets are 2500 away from the centre. As they lie opposite each other,
  // their offsets add up to nearly zero, and the limit of 10 below allows for rounding.
  row.MinPlanetDistanceFromCenter = row.MaxPlanetDistanceFromCenter = 2500;
  const LogicSector& sector = *home.HexGrid.GetSector(0, 1);
  LogicRandom random(1);
  const LogicPlanet* last = LogicHomeSolarSystemGenerator::CreatePlanetsAndAsteroids(home, sector, row, random);

  std::vector<const LogicPlanet*> planets;
  std::vector<const LogicMoon*> moons;
  for (const LogicStaticObject& object : sector.SortedPlanetsAndMoons) {
    if (auto* planet = dynamic_cast<const LogicPlanet*>(&object)) planets.push_back(planet);
    if (auto* moon = dynamic_cast<const LogicMoon*>(&object)) moons.push_back(moon);
  }
  REQUIRE((planets.size() == 2 && moons.size() == 3 && planets[1] == last));
  const LogicVector2 center = sector.GetCenterPosition(home.HexGrid);
  const LogicVector2 opposite = planets[0]->m_position - center + planets[1]->m_position - center;
  CHECK(opposite.getLength() < 10);
  for (int i = 0; i < 3; ++i) {
    CHECK((moons[i]->GetPlanet() == planets[0] && moons[i]->m_moonIndex == i));
    // The moons are spaced by half a MoonDistance: 1, 1.5 and 2 times its value.
    CHECK(moons[i]->GetOrbitComponent()->m_distanceFromOrbitCenter == row.MoonDistance * (2 + i) / 2);
    CHECK(moons[i]->m_originalNameDataIdx == planets[0]->m_originalNameDataIdx);
  }
  int hydrogen = 0;
  for (const LogicAsteroidField& field : sector.SortedAsteroidFields) {
    hydrogen += field.GetMineralQuantityRemainingInteger();
    CHECK(LogicVector2::distance(field.m_position, planets[0]->m_position) <= row.AsteroidBeltAxis1Size + 50);
  }
  // The sum has to match exactly, so nothing may be lost when the hydrogen is divided among the
  // fields.
  CHECK((int(sector.SortedAsteroidFields.size()) == row.AsteroidsMin && hydrogen == row.HydrogenPerDay));
}
