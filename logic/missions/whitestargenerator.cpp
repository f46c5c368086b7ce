/*
 * Builds a white star from a seed: a star in the middle, a hex grid, two gates facing each other
 * across the star, then planets and asteroids. GenerateSolarSystem runs the steps in order, and
 * Layout carries the system, the level and one random stream through them. A sector is free while
 * its SectorDataIndex is -1, and later steps pick from what earlier ones left. Gates come first
 * because planets are placed by their distance from them, and asteroids come last because they
 * fill the rest. Mirroring is done by negating a position or a hex coordinate.
 */
#include "logic/missions/whitestargenerator.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/missions/gendata.h"
#include "logic/missions/whitestar.h"
#include "logic/world/components/relicgenerationcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/planetdata.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"

namespace {

/// What lies at one place lies opposite too, so that neither alliance has the better side.
struct Layout {
  LogicSolarSystem& System;
  const LogicSolarSystemGenData& GenData;
  int Level;
  // The steps share this stream, so adding, removing or moving a single draw changes what follows
  // it for the same seed.
  LogicRandom Rng;

  using Sectors = std::vector<LogicSector*>;

  void GenerateStargates();
  void CreateHighPriorityPlanets(int numPlanets);
  void CreatePlanetPairs(int numPairs, Sectors candidates, const LogicPlanetData* planet);
  void FillAsteroids();

  // Needs the id of an object already in the system, so the gates must have been made before this
  // is asked for them.
  LogicVector2 GetGate(int id) const { return System.GetStaticObjectByObjectId(id)->m_position; }
  const LogicSector& GetGateSector(int id) const { return *System.HexGrid.GetSectorAtPosition(GetGate(id)); }
  LogicSector* GetSectorAt(LogicVector2 position) const { return System.HexGrid.GetSectorAtPosition(position); }
  Sectors GetFreeSectors(const auto& condition) const;
  // Makes a number even so that it can be split into pairs. An even number passes without a draw;
  // an odd one goes up or down by the toss of a coin, so 5 becomes 4 or 6 and the average is kept.
  int DrawEven(int number) { return number % 2 == 0 ? number : Rng.Next(2) == 1 ? number + 1 : number - 1; }
  void PlacePlanetAtPosition(LogicVector2 position, const LogicWhiteStarSectorData& row, LogicSector& sector,
                             const LogicPlanetData* planet);
  bool TryPlaceHighPriorityPlanet(LogicVector2 direction);
};

}  // namespace

// Ownership passes to the system before the gate is built, so the work goes on through the
// returned reference, as the pointer is empty after the move. Construction is started and finished
// at once, which spares the players the wait. The id returned is what the white star's stats keep.
static int CreateStargate(LogicSolarSystem& system, LogicVector2 position) {
  auto made = std::make_unique<LogicSpaceBuilding>(*LogicDataTables::Instance->GetStargate(), true);
  made->StargateSystemTarget = -1;
  made->m_position = position;
  LogicSpaceBuilding& gate = system.AddStaticObject(std::move(made));
  gate.StartConstructionOrUpgradeToNextLevel();
  gate.FinishConstructionNow();
  return gate.ObjectID;
}

void Layout::GenerateStargates() {
  Sectors candidates;
  System.HexGrid.CopyAllNonStarSectorsToList(candidates, 3);
  LogicSector& first = *candidates[size_t(Rng.Next(int(candidates.size())))];
  // Negating both hex coordinates gives the sector straight across the centre: (2, -3) faces (-2,
  // 3). The grid must have a sector there, since the result is used at once.
  LogicSector& second = *System.HexGrid.GetSector(-first.q, -first.r);
  const LogicWhiteStarSectorData& row = LogicDataTables::Instance->GetWhiteStarEntryGateSector();
  first.ExpandWhiteStarSector(System, row, Rng);
  second.ExpandWhiteStarSector(System, row, Rng);
  System.WhiteStarStats->Alliance1JumpGate = CreateStargate(System, first.GetCenterPosition(System.HexGrid));
  System.WhiteStarStats->Alliance2JumpGate = CreateStargate(System, second.GetCenterPosition(System.HexGrid));
}

// The list is a snapshot. It does not shrink when a sector is taken later, so callers erase the
// ones they use.
Layout::Sectors Layout::GetFreeSectors(const auto& condition) const {
  Sectors sectors;
  System.HexGrid.CopyAllNonStarSectorsToList(sectors);
  std::erase_if(sectors, [&](const LogicSector* s) { return s->SectorDataIndex != -1 || !condition(*s); });
  return sectors;
}

void Layout::PlacePlanetAtPosition(LogicVector2 position, const LogicWhiteStarSectorData& row, LogicSector& sector,
                                   const LogicPlanetData* planet) {
  // A null planet means the first type named in the row, and a row without types throws here.
  if (!planet) planet = LogicDataTables::Instance->GetPlanetByName(row.PlanetTypes.at(0));
  auto made = std::make_unique<LogicPlanet>(*planet);
  made->AppearanceVariation = uint8_t(Rng.Next(int(planet->ModelFolders.size())));
  made->m_originalNameDataIdx = SectorContents::DrawName(System, Rng);
  made->m_position = position;
  LogicPlanet& added = System.AddStaticObject(std::move(made));
  // The relic component is added only for a rate of at least 1. A planet without one is logged but
  // stays on the map, and makes no relics.
  if (planet->TicksPerRelic >= 1) added.AddComponent<LogicRelicGenerationComponent>();
  else
    LogicCallbacks::Instance->debug_error(
        Text("White star Planet didn't have RelicsPerTickx1000 set: ", planet->m_name));
  // High priority planets are kept apart by distance and not by sector, so two may share one. The
  // check keeps the second from expanding the sector again.
  if (sector.SectorDataIndex == -1) sector.ExpandWhiteStarSector(System, row, Rng);
}

/// On a line through the star, as far from one gate as from the other.
bool Layout::TryPlaceHighPriorityPlanet(LogicVector2 direction) {
  const int edge = GenData.HexCellEdgeSize[Level], length = direction.getLength();
  // Drawn before the tests below, so a failed try also moves the random stream on. With an edge of
  // 100 and a grid radius of 4, the distance starts at 100 and stays below 800.
  const int distance = Rng.Next(edge, 2 * edge * GenData.HexGridMaxRadius[Level]);
  if (length == 0) return false;
  // Multiplying before dividing keeps the precision of whole numbers. A direction of (30, 40) has
  // length 50, so a distance of 200 gives (120, 160); dividing first would give (0, 0).
  LogicVector2 position{direction.x * distance / length, direction.y * distance / length};
  LogicSector* sector = GetSectorAt(position);
  const auto isTooClose = [&](const LogicStaticObject* object) {
    return dynamic_cast<const LogicPlanet*>(object) &&
           LogicVector2::distanceSquared(object->m_position, position) < edge * edge;
  };
  // A null sector means that the spot fell outside the grid. The caller then tries again with
  // another distance.
  if (!sector || std::ranges::any_of(System.SortedStaticObjects.All(), isTooClose)) return false;

  const LogicVector2 toCenter = sector->GetCenterPosition(System.HexGrid) - position;
  // The limit is 0.865 of the edge, just under the distance from a hexagon's centre to the middle
  // of a side. With an edge of 100 the limit is 86 and the pull 25, so a planet 90 from the centre
  // moves in to about 65. The division by offCenter cannot meet zero, because it is done only
  // beyond the limit.
  const int offCenter = toCenter.getLength(), pull = edge / 4, farthest = edge * 173 / 200;
  if (toCenter.getLengthSquared() > farthest * farthest)
    position = position + LogicVector2{toCenter.x * pull / offCenter, toCenter.y * pull / offCenter};
  PlacePlanetAtPosition(position, LogicDataTables::Instance->GetWhiteStarHighQualityPlanetSector(), *sector, nullptr);
  return true;
}

// The two directions are at right angles to the line between the gates: a gate at (3, 4) gives (4,
// -3) and (-4, 3). Each planet gets up to 20 tries and is then given up, so fewer than numPlanets
// may appear.
void Layout::CreateHighPriorityPlanets(int numPlanets) {
  const LogicVector2 gate = GetGate(System.WhiteStarStats->Alliance1JumpGate);
  bool isOnFirstSide = Rng.Next(2) == 1;
  for (int i = 0; i < numPlanets; ++i)
    for (int tries = 0; tries < 20; ++tries)
      if (TryPlaceHighPriorityPlanet(isOnFirstSide ? LogicVector2{gate.y, -gate.x} : LogicVector2{-gate.y, gate.x})) {
        // The side changes only after a success, so the planets alternate between the two sides
        // even when some tries fail.
        isOnFirstSide = !isOnFirstSide;
        break;
      }
}

// Takes its own copy of the candidates and erases used sectors from it, so each gets at most one
// planet here. The count is an upper limit, since a turn may pass without a pair.
void Layout::CreatePlanetPairs(int numPairs, Sectors candidates, const LogicPlanetData* planet) {
  const LogicWhiteStarSectorData& row = LogicDataTables::Instance->GetWhiteStarLowQualityPlanetSector();
  for (int i = 0; i < numPairs && !candidates.empty(); ++i) {
    LogicSector* sector = candidates[size_t(Rng.Next(int(candidates.size())))];
    const LogicVector2 position = sector->GetRandomPositionInSector(
        sector->GetCenterPosition(System.HexGrid), System.HexGrid, Rng, GenData.HexCellEdgeSize[Level] / 3);
    LogicSector* opposite = GetSectorAt(-position);
    // Also catches a null sector from a mirrored spot outside the grid. The turn is spent, but
    // nothing is placed on one side alone.
    if (std::ranges::find(candidates, opposite) == candidates.end()) continue;
    PlacePlanetAtPosition(position, row, *sector, planet);
    PlacePlanetAtPosition(-position, row, *opposite, planet);
    std::erase(candidates, sector);
    std::erase(candidates, opposite);
  }
}

void Layout::FillAsteroids() {
  // The added 1 lets the maximum itself be drawn. With limits 3 and 5, a draw of 5 becomes 4 or 6,
  // which makes 2 or 3 pairs.
  const int numRich = DrawEven(Rng.Next(GenData.HighRiskMining_Min[Level], GenData.HighRiskMining_Max[Level] + 1));
  Sectors candidates = GetFreeSectors([](const LogicSector&) { return true; });
  const LogicWhiteStarSectorData& rich = LogicDataTables::Instance->GetWhiteStarHighYieldAsteroidsSector();
  for (int i = 0; i < numRich / 2 && !candidates.empty(); ++i) {
    LogicSector* sector = candidates[size_t(Rng.Next(int(candidates.size())))];
    LogicSector* opposite = GetSectorAt(-sector->GetCenterPosition(System.HexGrid));
    if (std::ranges::find(candidates, opposite) == candidates.end()) continue;
    for (LogicSector* s : {sector, opposite}) {
      s->ExpandWhiteStarSector(System, rich, Rng);
      std::erase(candidates, s);
    }
  }
  const LogicWhiteStarSectorData& poor = LogicDataTables::Instance->GetWhiteStarLowYieldAsteroidsSector();
  for (LogicSector* sector : candidates) {
    // Marked by hand, because CreateAsteroids takes the sector as const and cannot mark it as
    // used.
    sector->SectorDataIndex = poor.m_dataIndex;
    LogicWhiteStarSystemGenerator::CreateAsteroids(System, *sector, poor, Rng);
  }
}

void LogicWhiteStarSystemGenerator::CreateAsteroids(LogicSolarSystem& system, const LogicSector& sector,
                                                    const LogicWhiteStarSectorData& sectorData, LogicRandom& rng) {
  const int numFields = rng.Next(sectorData.AsteroidsMin, sectorData.AsteroidsMax + 1);
  PlaceAsteroidFieldBelt(system, sector.GetCenterPosition(system.HexGrid), rng, numFields, sectorData.HydrogenPerDay,
                         sectorData.AsteroidBeltAxis1Size, sectorData.AsteroidBeltAxis2Size,
                         Globals().MinDistanceBetweenAsteroids, [&](LogicVector2 position) {
                           // Compares addresses, so the sector passed in must be the grid's own
                           // object; a copy would refuse every position. The test keeps a belt
                           // from spilling into neighbouring sectors.
                           return system.HexGrid.GetSectorAtPosition(position) == &sector &&
                                  system.GetClosestDistanceToPlanet(position) >=
                                      Globals().MinDistanceBetweenPlanetsAndAsteroids / 2;
                         });
}

void LogicWhiteStarSystemGenerator::GenerateSolarSystem(LogicSolarSystem& system,
                                                        const LogicSolarSystemGenData& genData, int level,
                                                        const LogicAllianceHeader& alliance1,
                                                        const LogicAllianceHeader& alliance2, int maxMembersPerAlliance,
                                                        int seed, uint8_t sizeBucket) {
  // Bad ids are only logged, and the system is still built.
  if (alliance1.m_allianceId == 0 || alliance2.m_allianceId == 0 || alliance1.m_allianceId == alliance2.m_allianceId)
    LogicCallbacks::Instance->LogErrorFormat(
        "LogicWhiteStarSystemGenerator.GenerateSolarSystem invalid alliance params [{0}] [{1}]", alliance1.m_allianceId,
        alliance2.m_allianceId);
  system.Reset(&genData, level);
  system.CustomStarType = 2;
  system.WhiteStarStats = std::make_unique<LogicWhiteStarMissionStats>();
  // The stats must exist before the gates are made, because GenerateStargates writes the gate ids
  // into them.
  system.WhiteStarStats->Initialize(alliance1, alliance2, sizeBucket);
  system.InitializeRandom(seed);
  // Created after the seed is set, so that the layout follows from it.
  Layout layout{system, genData, level, system.CreateNewRandom()};
  system.Version = LogicSolarSystem::MaxSolarSystemVersion;
  system.CreateStar(*genData.Stars[level]).GenerateStarName(layout.Rng);
  system.GenerateHexGrid(genData.HexGridSizeX[level], genData.HexGridSizeY[level], genData.HexGridMaxRadius[level],
                         genData.HexCellEdgeSize[level]);
  layout.GenerateStargates();

  // Counts the bounds that the alliance size has reached, which gives the index of its bracket.
  // With bounds 5, 10 and 15, a size of 10 gives 2, and a size of 15 gives 3, so the planet lists
  // then need a fourth entry or at() throws.
  const auto bracket = size_t(std::ranges::count_if(genData.PlayerNumberBrackets,
                                                    [&](int members) { return members <= maxMembersPerAlliance; }));
  layout.CreateHighPriorityPlanets(genData.HQPlanetsPerBracket.at(bracket));
  const LogicSector& gate1 = layout.GetGateSector(system.WhiteStarStats->Alliance1JumpGate);
  const LogicSector& gate2 = layout.GetGateSector(system.WhiteStarStats->Alliance2JumpGate);
  const int numLowPriority = layout.DrawEven(genData.LQPlanetsPerBracket.at(bracket));
  // Leaves the sectors next to the gates free, for the pair placed after this.
  layout.CreatePlanetPairs(numLowPriority / 2, layout.GetFreeSectors([&](const LogicSector& s) {
    return s.DistanceFrom(gate1) > 1 && s.DistanceFrom(gate2) > 1;
  }),
                           nullptr);
  layout.CreatePlanetPairs(1, layout.GetFreeSectors([&](const LogicSector& s) {
    return s.DistanceFrom(gate1) == 1 || s.DistanceFrom(gate2) == 1;
  }),
                           LogicDataTables::Instance->GetWhiteStarL1Planet());
  layout.FillAsteroids();
  system.EnableJobRefresh = false;
}
