/*
 * Generates red, white and blue stars from many seeds and holds each against the limits in the
 * data tables. The three public functions share one course: fix the clock, catch what the
 * generators report, make the same star twice, compare the checksums, and hand the first star to
 * the checks of its kind. Those checks only read the star and count its sectors, planets, gates or
 * bots against the entries for its level or bracket. Reports arrive through the global callbacks
 * instance, which is replaced for as long as one of these functions runs.
 */
#include "tests/logic/missions/generatedstars.h"

#include <doctest/doctest.h>

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/bluestar.h"
#include "logic/missions/bluestargenerator.h"
#include "logic/missions/gendata.h"
#include "logic/missions/redstargenerator.h"
#include "logic/missions/whitestar.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/korvathstation.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/planet.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "tests/logic/role.h"

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }
// The ids must stay in rising order, because CheckRedStar compares sorted gate owners with a front
// part of this list.
static const std::vector<int64_t> c_players = {501, 502, 503, 504, 505};

namespace {
/// Remembers what the generators complain of while it lives.
struct Complaints {
  struct Host : LogicCallbacks {
    std::string Errors;
    void debug_error(const std::string& text) override { Errors += text; }
  };
  // Puts a Host in the global place and keeps the former callbacks in Before, so that the
  // destructor can give them back.
  Complaints() : Before(std::exchange(LogicCallbacks::Instance, std::make_unique<Host>())) {}
  ~Complaints() { LogicCallbacks::Instance = std::move(Before); }
  // Empties the text as it returns it, so that a complaint counts against one star only. The cast
  // holds as long as nobody else replaces the instance during this object's life.
  std::string Take() const { return std::exchange(static_cast<Host&>(*LogicCallbacks::Instance).Errors, ""); }

  std::unique_ptr<LogicCallbacks> Before;
};
}  // namespace

// The count must not be greater than the number of ids, since nothing here limits it.
static std::vector<int64_t> GetFirst(const std::vector<int64_t>& ids, int count) {
  return {ids.begin(), ids.begin() + count};
}

static bool IsWithin(int value, int min, int max) { return min <= value && value <= max; }

/// How many sectors each row has filled.
template <class Row> static std::map<std::string, int> CountSectors(const LogicSolarSystem& star, const Row& rows) {
  // The sector in the centre is left out before its row is looked up. A row that fills no sector
  // has no entry, and callers that read it with [] get 0.
  std::map<std::string, int> counts;
  for (const LogicSector& sector : star.HexGrid.Sectors)
    if (sector.DistanceFrom(0, 0) > 0) ++counts[rows.at(size_t(sector.SectorDataIndex)).m_name];
  return counts;
}

/// Fields of asteroids are put among what stands there already.
static void CheckFieldsKeepDistance(const LogicSolarSystem& star, int distanceToPlanets) {
  // A star without fields leaves both at INT_MAX and so passes.
  int closest = INT_MAX, closestToPlanet = INT_MAX;
  for (const LogicStaticObject& field : star.SortedStaticObjects) {
    if (!dynamic_cast<const LogicAsteroidField*>(&field)) continue;
    for (const LogicStaticObject& other : star.SortedStaticObjects) {
      // Looks only at objects with lower ids, which also takes each pair of fields once. Leaving
      // the loop here needs the list to be sorted by rising ObjectID.
      if (other.ObjectID >= field.ObjectID) break;
      // The reference picks the minimum that this pair may lower, because planets have a limit of
      // their own.
      int& distance = dynamic_cast<const LogicPlanet*>(&other) ? closestToPlanet : closest;
      distance = std::min(distance, LogicVector2::distance(field.m_position, other.m_position));
    }
  }
  CHECK(closest > Globals().MinDistanceBetweenAsteroids);
  CHECK(closestToPlanet >= distanceToPlanets);
}

// Red stars

/// Each player has his own copies of a planet's artifacts.
static void CheckPlanetSector(const LogicSector& sector, const LogicRedStarSectorData& row,
                              const std::vector<int64_t>& players, const LogicHexGridMap& grid) {
  // Ends the test case when there is no planet, as the next line takes the first one.
  REQUIRE(sector.SortedPlanetsAndMoons.size() > 0);
  const LogicStaticObject& planet = *sector.SortedPlanetsAndMoons.All()[0];
  const int fromCenter = LogicVector2::distance(planet.m_position, sector.GetCenterPosition(grid));
  CHECK(IsWithin(fromCenter, row.MinPlanetDistanceFromCenter - 5, row.MaxPlanetDistanceFromCenter + 5));
  for (const int64_t player : players) {
    // The limits hold for each player by himself: with at most 3 artifacts and two players, the
    // planet may carry 6.
    const auto isHis = [&](const auto& item) { return item->RestrictPickupToPlayerId == player; };
    CHECK(IsWithin(int(std::ranges::count_if(planet.m_lstTradeJobs, isHis)), row.MinArtifacts, row.MaxArtifacts));
  }
}

static void CheckBombers(const LogicSolarSystem& star, const LogicSolarSystemGenData& rules, int level) {
  int total = 0;
  for (const LogicSector& sector : star.HexGrid.Sectors) {
    total += sector.GetNumBombers();
    const bool hasGate = sector.SortedBuildings.size() > 0;
    // A sector with neither gate nor planet counts towards the total but has no limit on the
    // bombers around it.
    if (!hasGate && sector.SortedPlanetsAndMoons.size() == 0) continue;
    int around = sector.GetNumBombers();
    for (const LogicSector* neighbour : star.HexGrid.GetNeighbours(sector)) around += neighbour->GetNumBombers();
    // Counts the sector itself and its direct neighbours. Where a gate and a planet share a
    // sector, the limit for gates applies.
    CHECK(around <= (hasGate ? rules.MaxGateBomberCoverage : rules.MaxPlanetBomberCoverage)[level]);
  }
  // Without this lower bound a star with no bombers at all would pass the limits above.
  CHECK(total >= rules.MinBombers[level]);
}

static void CheckRedStar(const LogicSolarSystem& star, const LogicSolarSystemGenData& rules, int level,
                         const std::vector<int64_t>& players) {
  std::map<std::string, int> sectors = CountSectors(star, Tables().m_lstRedStarSectors);
  // Rows are found by name: level 5 looks for "ArtifactPlanet_Lv5".
  CHECK(sectors[Text("ArtifactPlanet_Lv", level)] == rules.NumMaxPlanets[level]);
  CHECK(
      IsWithin(sectors[Text("Mine_Risk1_Lv", level)], rules.MedRiskMining_Min[level], rules.MedRiskMining_Max[level]));
  CHECK(IsWithin(sectors[Text("Mine_Risk2_Lv", level)], rules.HighRiskMining_Min[level],
                 rules.HighRiskMining_Max[level]));
  // Planets of lower levels are limited by their sum, not level by level. With a lowest level of 3
  // in a star of level 5, those of levels 3 and 4 are added.
  int numLower = 0;
  for (int lower = rules.LowerPlanetsMinLevel[level]; lower < level; ++lower)
    numLower += sectors[Text("ArtifactPlanet_Lv", lower)];
  CHECK(IsWithin(numLower, rules.NumLowerPlanetsMin[level], rules.NumLowerPlanetsMax[level]));

  std::vector<int64_t> owners;
  for (const LogicSector& sector : star.HexGrid.Sectors) {
    // A sector with index -1 has no row and must be skipped before the index is used.
    if (sector.SectorDataIndex == -1) continue;
    const LogicRedStarSectorData& row = Tables().m_lstRedStarSectors[size_t(sector.SectorDataIndex)];
    CAPTURE(row.m_name);
    CHECK(int(sector.SortedKorvathStations.size()) == row.NumBases);
    CHECK(IsWithin(int(sector.SortedAsteroidFields.size()), 1, row.AsteroidsMin));
    if (row.IsArtifactPlanetSector) CheckPlanetSector(sector, row, players, star.HexGrid);
    for (const LogicSpaceBuilding& gate : sector.SortedBuildings) {
      owners.push_back(gate.OwnerPlayerId);
      CHECK((sector.CanSpawnIncomingStargate && row.MineRisk == 0));
    }
  }
  // Gates are met in the order of the sectors, so they are sorted first. The comparison then finds
  // a missing gate, a second one for the same player, and one that belongs to a stranger.
  std::ranges::sort(owners);
  CHECK(owners == players);
  // There are exactly as many sectors open to a gate as players; together with the check inside
  // the loop, no such sector is left empty.
  CHECK(std::ranges::count_if(star.HexGrid.Sectors, &LogicSector::CanSpawnIncomingStargate) == int(players.size()));
  CheckFieldsKeepDistance(star, Globals().MinDistanceBetweenAsteroids + 1);
  if (rules.MinBombers[level] > 0) CheckBombers(star, rules, level);
}

/// A new player's first: the planet with his artifact on one side of the star, his gate on the other.
static void CheckTutorialStar(const LogicSolarSystem& star, int64_t player) {
  // The indexes below rely on this fixed layout of three sectors.
  REQUIRE(star.HexGrid.Sectors.size() == 3);
  const LogicSector &planet = star.HexGrid.Sectors[1], &gate = star.HexGrid.Sectors[2];
  REQUIRE((planet.SortedPlanetsAndMoons.size() == 1 && gate.SortedBuildings.size() == 1));
  const auto& artifacts = planet.SortedPlanetsAndMoons.All()[0]->m_lstTradeJobs;
  CHECK((artifacts.size() == 1 && artifacts[0]->Artifact->m_dataIndex == 0));
  CHECK(gate.SortedBuildings.All()[0]->OwnerPlayerId == player);
  CheckFieldsKeepDistance(star, Globals().MinDistanceBetweenAsteroids + 1);
}

void CheckRedStars(int numSeeds) {
  TestClock clock(0);
  const Complaints complaints;
  const LogicSolarSystemGenData& rules = *Tables().GetRedStarGenData();
  for (int level = 0; level < rules.m_levels; ++level)
    for (int seed = 1; seed <= numSeeds; ++seed) {
      // The seed of a red star comes from the clock. As the clock stands still while both copies
      // are made, they must come out equal.
      clock.Seconds = seed;
      const std::vector<int64_t> players = GetFirst(c_players, rules.NumPlayersWithAccess[level]);
      CAPTURE(level);
      CAPTURE(SectorContents::GetSeedFromClock());
      LogicSolarSystem star, again;
      // A difference between the two would mean that something besides the arguments and the clock
      // has a part in the result.
      for (LogicSolarSystem* made : {&star, &again})
        LogicRedStarSystemGenerator::GenerateSolarSystem(*made, rules, level, players, players, 0, 0);
      CHECK(star.CalculateChecksum() == again.CalculateChecksum());
      CHECK(complaints.Take() == "");
      // Level 0 has a fixed layout of its own, which the limits for the other levels do not
      // describe.
      if (level == 0) CheckTutorialStar(star, players[0]);
      else CheckRedStar(star, rules, level, players);
    }
}

// White stars

static void CheckWhiteStar(const LogicSolarSystem& star, const LogicSolarSystemGenData& rules, size_t bracket) {
  const int edge = rules.HexCellEdgeSize[0];
  const LogicWhiteStarMissionStats& war = *star.WhiteStarStats;
  // The two gates must lie opposite each other through the centre, so that neither alliance has
  // the shorter way.
  const LogicVector2 gate = star.GetStaticObjectByObjectId(war.Alliance1JumpGate)->m_position;
  CHECK(star.GetStaticObjectByObjectId(war.Alliance2JumpGate)->m_position == -gate);

  std::map<std::string, int> planets, sectors = CountSectors(star, Tables().m_lstWhiteStarSectors);
  const auto& good = Tables().GetWhiteStarHighQualityPlanetSector().PlanetTypes[0];
  const auto& poor = Tables().GetWhiteStarLowQualityPlanetSector().PlanetTypes[0];
  std::vector<const LogicStaticObject*> placed;
  for (const LogicStaticObject& object : star.SortedStaticObjects) {
    if (!dynamic_cast<const LogicPlanet*>(&object)) continue;
    ++planets[object.m_data->m_name];
    const bool isGood = object.m_data->m_name == good;  // those were an edge apart, and then drawn into their sectors
    // The kind of the later planet decides the limit: with an edge of 1000, a good one keeps 750
    // from those before it and any other 250.
    for (const LogicStaticObject* other : placed)
      CHECK(LogicVector2::distance(object.m_position, other->m_position) >= (isGood ? edge * 3 / 4 : edge / 4));
    placed.push_back(&object);
  }
  // A pair finds no place when something else lies opposite.
  const int numRich = sectors[Tables().GetWhiteStarHighYieldAsteroidsSector().m_name];
  CHECK(planets[good] == rules.HQPlanetsPerBracket[bracket]);
  CHECK(planets["whitestar_l1"] == 2);
  CHECK(IsWithin(planets[poor], 0, rules.LQPlanetsPerBracket[bracket]));
  CHECK(IsWithin(numRich, 0, rules.HighRiskMining_Max[0]));
  // Pairs are placed whole or not at all, so an odd number would mean that one side has more.
  CHECK((planets[poor] % 2 == 0 && numRich % 2 == 0));
  CheckFieldsKeepDistance(star, Globals().MinDistanceBetweenPlanetsAndAsteroids / 2);
}

void CheckWhiteStars(int numSeeds) {
  // The seed is an argument here, so the clock can keep one time for the whole run.
  const TestClock clock(1000000);
  const Complaints complaints;
  const LogicSolarSystemGenData& rules = *Tables().GetSolarSystemGenDataByName("WhiteStar");
  LogicAllianceHeader alliances[2];
  alliances[0].m_allianceId = 1, alliances[1].m_allianceId = 2;
  for (size_t bracket = 0; bracket < rules.HQPlanetsPerBracket.size(); ++bracket)
    for (int seed = 1; seed <= numSeeds; ++seed) {
      CAPTURE(bracket);
      CAPTURE(seed);
      // The first bracket is tried with one member, and a later one with the number stored for the
      // bracket before it. PlayerNumberBrackets may therefore be one entry shorter than the list
      // of brackets.
      const int numMembers = bracket == 0 ? 1 : rules.PlayerNumberBrackets[bracket - 1];
      LogicSolarSystem star, again;
      for (LogicSolarSystem* made : {&star, &again})
        LogicWhiteStarSystemGenerator::GenerateSolarSystem(*made, rules, 0, alliances[0], alliances[1], numMembers,
                                                           seed, uint8_t(bracket));
      CHECK(star.CalculateChecksum() == again.CalculateChecksum());
      CHECK(complaints.Take() == "");
      CheckWhiteStar(star, rules, bracket);
    }
}

// Blue stars

static void CheckBlueStar(const LogicSolarSystem& star, const LogicSolarSystemGenData& rules, int numPlayers) {
  const int numSlots = rules.NumPlayersWithAccess[0];
  CHECK(star.BlueStarStats->NumParticipants == numSlots);
  CHECK(star.BlueStarStats->NumBots == numSlots - numPlayers);
  // Gathers the sectors where bots and players start. Two that start in the same sector make the
  // set smaller than the number of places, and a position outside the grid puts a null pointer
  // into it.
  std::set<const LogicSector*> starts;
  int numBots = 0;
  for (const LogicCapitalShip& ship : star.SortedShips) {
    if (!ship.IsBlueStarBot()) continue;
    ++numBots;
    CHECK(std::ranges::all_of(ship.ModuleSlots, [](const auto& slot) { return slot.Module != nullptr; }));
    starts.insert(star.HexGrid.GetSectorAtPosition(ship.m_position));
  }
  CHECK(numBots == numSlots - numPlayers);
  // Bots stand in the star already, while players have only a starting position, read from the
  // front of the list.
  for (int i = 0; i < numPlayers; ++i)
    starts.insert(star.HexGrid.GetSectorAtPosition(star.PlayerDefaultStartingPositions[size_t(i)]));
  CHECK((int(starts.size()) == numSlots && !starts.contains(nullptr)));

  for (const LogicSector& sector : star.HexGrid.Sectors) {
    if (sector.DistanceFrom(0, 0) == 0) continue;
    // Sectors where a gate may arrive use row 0 whatever their distance; the others use the row
    // for their distance from the centre.
    const LogicBlueStarSectorData& row =
        Tables().GetBlueStarSector(sector.CanSpawnIncomingStargate ? 0 : sector.DistanceFrom(0, 0));
    CHECK(sector.SectorDataIndex == row.m_dataIndex);
    CHECK(IsWithin(int(sector.SortedAsteroidFields.size()), row.AsteroidsMin, row.AsteroidsMax));
  }
}

void CheckBlueStars(int numSeeds) {
  TestClock clock(0);
  const Complaints complaints;
  const LogicSolarSystemGenData& rules = *Tables().GetBlueStarGenData();
  for (int redStarLevel = 1; redStarLevel <= Globals().MaxRedStarLevel(); ++redStarLevel)
    for (int seed = 1; seed <= numSeeds; ++seed) {
      clock.Seconds = seed;
      // Goes through each number of players, none included: with 5 places, seeds 1 to 6 give 1, 2,
      // 3, 4, 5 and 0. The list of players must be as long as the number of places.
      const int numPlayers = seed % (rules.NumPlayersWithAccess[0] + 1);
      CAPTURE(redStarLevel);
      CAPTURE(SectorContents::GetSeedFromClock());
      LogicSolarSystem star, again;
      for (LogicSolarSystem* made : {&star, &again})
        LogicBlueStarSystemGenerator::GenerateSolarSystem(*made, rules, 0, GetFirst(c_players, numPlayers),
                                                          redStarLevel, {seed * 10});
      CHECK(star.CalculateChecksum() == again.CalculateChecksum());
      CHECK(complaints.Take() == "");
      CheckBlueStar(star, rules, numPlayers);
    }
}
