/*
 * Builds a complete red star from a seed and the data tables, and starts over with the next seed
 * while its bombers are too few or cover too much. An attempt resets the system, creates the star
 * and the grid, reserves the incoming sectors with their gates, and then fills the sectors in
 * random order, unless the level has fixed ones. The gates come first because planets are chosen
 * by their distance from them. Layout carries what the steps of one attempt share, above all the
 * random source, so adding or moving a draw changes what comes after it.
 */
#include "logic/missions/redstargenerator.h"

#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/gendata.h"
#include "logic/missions/redstar.h"
#include "logic/players/alliancedata.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/world/planet.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"

namespace {

/// One attempt at a layout.
struct Layout {
  // References to what the caller of DoGenerate owns, so a Layout must not outlive that call.
  LogicSolarSystem& System;
  const LogicSolarSystemGenData& GenData;
  int Level;
  const std::vector<int64_t>&SystemIds, &PlayerIds;  // may be empty
  int ArtifactYieldBonus;
  LogicRandom Rng;
  // Filled by CreateIncomingPlayerSectors, which must run before the planets are dealt out. Two
  // slots that fall on the same sector give one entry. The pointers lead into HexGrid.Sectors, so
  // no sector may be added to that list or removed from it afterwards.
  std::set<const LogicSector*> IncomingSectors;

  void CreateIncomingPlayerSectors();
  void CreateRedStarSectors();
  const LogicRedStarSectorData* TakePlanetSector(std::vector<const LogicRedStarSectorData*>& queue,
                                                 const LogicSector& sector);
  int GetBomberLimit(const LogicSector& sector, bool getsPlanet) const;
  void TestSectorForBomberCoverage(const LogicSector& sector, bool forcePlanetSector, int& maxBombers) const;
};

}  // namespace

void Layout::CreateIncomingPlayerSectors() {
  // The random angle turns the whole ring of gates, while the slots keep their distance from each
  // other.
  const int baseAngle = Rng.Next(360), numSlots = GenData.NumPlayersWithAccess[Level];
  std::vector<LogicSector>& sectors = System.HexGrid.Sectors;
  for (int slot = 0; slot < numSlots; ++slot) {
    LogicSector* sector = &SectorContents::GetIncomingSector(System, baseAngle, slot, numSlots);
    // In a grid of exactly three sectors every slot shares the third one, whatever its angle.
    if (sectors.size() == 3) sector = &sectors[2];
    sector->CanSpawnIncomingStargate = true;
    IncomingSectors.insert(sector);
    // A slot without a system still reserves its sector: with four slots and two ids, up to four
    // sectors are marked but two gates are built. PlayerIds may be shorter than SystemIds, and the
    // gate then gets the owner 0.
    if (slot < int(SystemIds.size()) && SystemIds[size_t(slot)] != 0)
      LogicRedStarSystemGenerator::CreateStargate(*sector, System, Rng, SystemIds[size_t(slot)],
                                                  slot < int(PlayerIds.size()) ? PlayerIds[size_t(slot)] : 0);
  }
}

/// The first in the queue that may lie so far from the gates.
const LogicRedStarSectorData* Layout::TakePlanetSector(std::vector<const LogicRedStarSectorData*>& queue,
                                                       const LogicSector& sector) {
  // The nearest gate counts: at distances of 5, 2 and 3 the rows are tested with 2. Without
  // incoming sectors it stays at INT_MAX.
  int distance = INT_MAX;
  for (const LogicSector* gate : IncomingSectors) distance = LogicMath::Min(distance, sector.DistanceFrom(*gate));
  // Rows in front get the first chance, and those that fail stay queued for a later sector.
  // TestSpawn is handed the random source, so the order of the queue can matter for the draws too.
  const auto place = std::ranges::find_if(queue, [&](auto* row) { return row->TestSpawn(distance, Rng); });
  if (place == queue.end()) return nullptr;
  const LogicRedStarSectorData* row = *place;
  // Removes this one entry; the same row may be queued several times, once for each planet wanted.
  queue.erase(place);
  return row;
}

// Deals out the planet rows first and the mines after them. A sector takes the first planet row
// that fits it, or else a mine, and planet rows that are still queued when the sectors run out are
// dropped.
void Layout::CreateRedStarSectors() {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  std::vector<LogicSector*> pending;
  System.HexGrid.CopyAllNonStarSectorsToList(pending);
  // The same row for this level, repeated NumMaxPlanets times. These stand at the front, so they
  // are offered to a sector before the lower planets are.
  std::vector<const LogicRedStarSectorData*> planets(size_t(GenData.NumMaxPlanets[Level]),
                                                     tables.GetRedStarPlanetSectorByLevel(Level));
  // Next leaves out its upper end. The + 1 therefore lets the maximum be drawn, while the level of
  // a lower planet stays below Level: from 3 at level 6, it is 3, 4 or 5.
  for (int n = Rng.Next(GenData.NumLowerPlanetsMin[Level], GenData.NumLowerPlanetsMax[Level] + 1); n > 0; --n)
    planets.push_back(tables.GetRedStarPlanetSectorByLevel(Rng.Next(GenData.LowerPlanetsMinLevel[Level], Level)));
  // A level without a row yields null, and TakePlanetSector calls TestSpawn on each entry it
  // reaches.
  std::erase(planets, nullptr);
  int medium = Rng.Next(GenData.MedRiskMining_Min[Level], GenData.MedRiskMining_Max[Level] + 1);
  int high = Rng.Next(GenData.HighRiskMining_Min[Level], GenData.HighRiskMining_Max[Level] + 1);

  while (!pending.empty()) {
    // The random order decides where planets and risky mines end up. Erasing the entry leaves the
    // sector itself alone, as the list holds pointers into the grid.
    const auto pick = pending.begin() + Rng.Next(0, int(pending.size()));
    LogicSector& sector = **pick;
    pending.erase(pick);
    const bool isIncoming = IncomingSectors.contains(&sector);
    // Incoming sectors get neither a planet nor a mine of risk 1 or 2, and they use up nothing of
    // those numbers.
    const LogicRedStarSectorData* row = isIncoming ? nullptr : TakePlanetSector(planets, sector);
    const bool getsPlanet = row;
    if (!row) {
      int risk = 0;
      // With high at 1 and medium at 2, the first three sectors that get here and are not incoming
      // have the risks 2, 1 and 1, and later ones 0.
      if (!isIncoming && high > 0) risk = 2, --high;
      else if (!isIncoming && medium > 0) risk = 1, --medium;
      row = tables.GetRedStarMiningSectorByRisk(risk, Level);
    }
    // Must be asked before the sector is filled: it counts the bombers placed so far, and
    // getsPlanet stands in for the planet that is not there yet.
    const int maxBombers = GetBomberLimit(sector, getsPlanet);
    // Without a mining row for this risk and level, the sector is left as it is. An empty
    // PlayerIds is passed on as null, since an empty list would yield no artifacts at all, while
    // null yields one set for anyone.
    if (row)
      sector.ExpandRedStarSector(System, *row, Rng, PlayerIds.empty() ? nullptr : &PlayerIds, ArtifactYieldBonus,
                                 maxBombers);
  }
}

/// So many that neither the sector nor what lies beside it is bombed from all sides.
int Layout::GetBomberLimit(const LogicSector& sector, bool getsPlanet) const {
  int maxBombers = INT_MAX;
  // With both limits below 1 there is no restriction. As soon as one of them is 1 or more, a 0 in
  // the other does count and allows no bombers there.
  if (GenData.MaxPlanetBomberCoverage[Level] < 1 && GenData.MaxGateBomberCoverage[Level] < 1) return maxBombers;
  TestSectorForBomberCoverage(sector, getsPlanet, maxBombers);
  // Bombers placed here also reach the neighbours. One that is still to be filled has nothing to
  // protect and sets no limit, but a gate is already in place by now. Once the limit is 0 it
  // cannot get any lower, so the rest are skipped.
  for (const LogicSector* neighbour : System.HexGrid.GetNeighbours(sector))
    if (maxBombers > 0) TestSectorForBomberCoverage(*neighbour, false, maxBombers);
  return maxBombers;
}

// Lowers maxBombers to what this sector still tolerates and never raises it, so calls for several
// sectors add up to the strictest limit.
void Layout::TestSectorForBomberCoverage(const LogicSector& sector, bool forcePlanetSector, int& maxBombers) const {
  const bool hasPlanet = forcePlanetSector || sector.SortedPlanetsAndMoons.size() != 0;
  if (!hasPlanet && sector.SortedBuildings.size() == 0) return;
  // A sector with both a planet and buildings goes by the planet limit alone.
  const int limit = hasPlanet ? GenData.MaxPlanetBomberCoverage[Level] : GenData.MaxGateBomberCoverage[Level];
  // -1 means no limit for this kind of sector.
  if (limit == -1) return;
  // With a limit of 3 and a coverage of 1, two more are allowed; with a coverage of 5 it is 0 and
  // not -2.
  maxBombers = LogicMath::Min(maxBombers, LogicMath::Max(limit - sector.GetTotalBomberCoverage(System.HexGrid), 0));
}

// Tries ten random points and takes the one whose closest static object is farthest away. The
// center remains if no point qualifies, or if the setting asks for the middle; in that case no
// points are drawn at all.
LogicSpaceBuilding& LogicRedStarSystemGenerator::CreateStargate(LogicSector& sector, LogicSolarSystem& system,
                                                                LogicRandom& rng, int64_t targetSystemId,
                                                                int64_t playerId) {
  const LogicVector2 center = sector.GetCenterPosition(system.HexGrid);
  LogicVector2 best = center;
  int bestScore = 0;
  for (int attempt = 0; attempt < 10 && !Globals().PlaceIncomingStargateInMiddleOfSector; ++attempt) {
    const LogicVector2 candidate = sector.GetRandomPositionInSector(center, system.HexGrid, rng, 700);
    const LogicVector2 dock = candidate + LogicVector2{0, LogicSpaceBuilding::DockOffsetDistance};
    // The gate and its dock must both lie in this sector; near the border the dock can already
    // belong to the next one.
    if (system.HexGrid.GetSectorAtPosition(candidate) != &sector || system.HexGrid.GetSectorAtPosition(dock) != &sector)
      continue;
    const LogicStaticObject* closest = system.GetClosestStaticObject(candidate);
    // Squared distances are enough, as they are merely compared with each other. In an empty
    // system each score is 0, which never beats the initial 0, so the center stays.
    const int score = closest ? LogicVector2::distanceSquared(closest->m_position, candidate) : 0;
    if (score <= bestScore) continue;
    best = candidate;
    bestScore = score;
  }
  auto made = std::make_unique<LogicSpaceBuilding>(*LogicDataTables::Instance->GetStargate(), true);
  made->StargateSystemTarget = targetSystemId;
  made->m_position = best;
  made->OwnerPlayerId = playerId;
  // The system takes ownership here and made is empty afterwards, so the rest works on the
  // returned reference.
  LogicSpaceBuilding& gate = system.AddStaticObject(std::move(made));
  // Started and finished in one go, so the gate is complete from the beginning.
  gate.StartConstructionOrUpgradeToNextLevel();
  gate.FinishConstructionNow();
  return gate;
}

void LogicRedStarSystemGenerator::CreatePlanetsAndAsteroids(LogicSolarSystem& system, const LogicSector& sector,
                                                            const LogicRedStarSectorData& sectorData, LogicRandom& rng,
                                                            const std::vector<int64_t>* playerIDs,
                                                            int artifactYieldBonus) {
  LogicPlanet* planet = LogicHomeSolarSystemGenerator::CreatePlanetsAndAsteroids(system, sector, sectorData, rng);
  // The artifacts go to the planet returned, which is the last one of the row. A row without
  // planets, or with MinArtifacts at 0, gets none.
  if (!planet || sectorData.MinArtifacts <= 0) return;
  std::vector<const LogicArtifactData*> candidates;
  for (const LogicArtifactData& row : LogicDataTables::Instance->m_lstArtifactData)
    if (row.HasGroupName(sectorData.ArtifactGroupName)) candidates.push_back(&row);
  if (candidates.empty()) return;

  // A restriction to player 0 leaves the item open to anyone.
  const std::vector<int64_t> anyone{0};
  for (int picks = rng.Next(sectorData.MinArtifacts, sectorData.MaxArtifacts + 1); picks > 0; --picks) {
    const LogicArtifactData* artifact = candidates[size_t(rng.Next(int(candidates.size())))];
    // Every player gets a copy of the same pick: three picks for two players make six items, three
    // for each, with the same artifacts on both sides. Each copy needs a UID of its own.
    for (const int64_t player : playerIDs ? *playerIDs : anyone) {
      auto item = std::make_unique<LogicTransportItem>();
      item->Artifact = artifact;
      item->ArtifactYieldBonus = artifactYieldBonus;
      item->ShipmentUID = system.m_tradeJobManager->GetNextJobUID();
      item->ShipmentDestinationObjectId = -1;
      item->RestrictPickupToPlayerId = player;
      planet->m_lstTradeJobs.push_back(std::move(item));
    }
  }
}

/// As many as the first player has, where they still are.
void LogicRedStarSystemGenerator::AddArtifactsForPlayer(LogicSolarSystem& system, int64_t playerId) {
  const int64_t first = system.GetFirstPlayerWithAccess();
  // Items restricted to 0 are those for anyone, so going on with 0 would copy the open ones.
  if (first == 0) return;
  for (const LogicSector& sector : system.HexGrid.Sectors) {
    const auto objects = sector.SortedPlanetsAndMoons.All();
    if (objects.empty() || !dynamic_cast<LogicPlanet*>(objects[0])) continue;
    auto& items = objects[0]->m_lstTradeJobs;
    // The copies are appended to the list being read, so the count is fixed beforehand. Otherwise
    // a playerId equal to the first player would keep finding its own copies and never finish.
    // Items are reached by index because push_back may move the list's storage.
    const size_t numItems = items.size();
    for (size_t i = 0; i < numItems; ++i) {
      if (items[i]->RestrictPickupToPlayerId != first) continue;
      auto copy = std::make_unique<LogicTransportItem>();
      copy->Artifact = items[i]->Artifact;
      copy->ShipmentUID = system.m_tradeJobManager->GetNextJobUID();
      copy->ShipmentDestinationObjectId = -1;
      copy->RestrictPickupToPlayerId = playerId;
      items.push_back(std::move(copy));
    }
  }
}

static int GetArtifactYieldBonus(int64_t privateAllianceId, int privateAllianceLevel) {
  const auto& rows = LogicDataTables::Instance->m_lstAllianceLevels;
  // The level is an index into the rows: with three rows, 0 to 2 are known and 3 gives no bonus.
  const bool isKnown = privateAllianceLevel >= 0 && privateAllianceLevel < int(rows.size());
  return privateAllianceId != 0 && isKnown ? rows[size_t(privateAllianceLevel)].ArtifactYieldBonus : 0;
}

static void DoGenerate(int seed, LogicSolarSystem& system, const LogicSolarSystemGenData& genData, int level,
                       const std::vector<int64_t>& playerSolarSystemIds, const std::vector<int64_t>& playerIDs,
                       int64_t privateAllianceId, int privateAllianceLevel) {
  system.Reset(&genData, level);
  // Must come before CreateNewRandom below, so that the layout's draws follow from the seed.
  system.InitializeRandom(seed);
  Layout layout{system,
                genData,
                level,
                playerSolarSystemIds,
                playerIDs,
                GetArtifactYieldBonus(privateAllianceId, privateAllianceLevel),
                system.CreateNewRandom(),
                {}};
  system.Version = LogicSolarSystem::MaxSolarSystemVersion;
  // One place for each player the level admits, all of them 0 for now.
  system.PlayersWithAccess.assign(size_t(genData.NumPlayersWithAccess[level]), 0);
  system.CreateStar(*genData.Stars[level]).GenerateStarName(layout.Rng);
  // Fixed sectors bring their own contents, so CreateRedStarSectors is left out. Either way the
  // grid has to exist before incoming sectors can be picked from it.
  if (!genData.FixedSectors[level].empty()) {
    system.GenerateFixedSectors(genData.FixedSectors[level], genData.HexCellEdgeSize[level], layout.Rng);
    layout.CreateIncomingPlayerSectors();
  } else {
    system.GenerateHexGrid(genData.HexGridSizeX[level], genData.HexGridSizeY[level], genData.HexGridMaxRadius[level],
                           genData.HexCellEdgeSize[level]);
    layout.CreateIncomingPlayerSectors();
    // Needs the gates in place: planet rows are tested by their distance from the incoming
    // sectors, and bomber limits look at the buildings.
    layout.CreateRedStarSectors();
  }
  system.RedStarStats = std::make_unique<LogicRedStarMissionStats>();
  system.RedStarStats->PrivateAllianceId = privateAllianceId;
  system.RedStarStats->Initialize(genData, level);
  system.EnableJobRefresh = false;
  // The ships choose where to go last, when the sectors are filled.
  for (const LogicCapitalShip& ship : system.SortedShips)
    if (ship.AIHandler) ship.AIHandler->PickNextDestination();
}

static bool IsRSOptimal(const LogicSolarSystem& system, const LogicSolarSystemGenData& genData, int level) {
  // A minimum below 1 switches off all three checks, including the two for coverage.
  if (genData.MinBombers[level] < 1) return true;
  int planetCoverage, gateCoverage, totalBombers;
  system.GetBomberCoverageStats(planetCoverage, gateCoverage, totalBombers);
  const char* reason = nullptr;
  // A value equal to its limit passes: a coverage of 3 is fine with a maximum of 3. The first
  // check that fails gives the reason in the log.
  if (totalBombers < genData.MinBombers[level]) reason = ", too few bombers";
  else if (planetCoverage > genData.MaxPlanetBomberCoverage[level]) reason = ", too high planet bomber coverage";
  else if (gateCoverage > genData.MaxGateBomberCoverage[level]) reason = ", too high gate bomber coverage";
  if (reason) LogicCallbacks::Instance->debug_logMessage(Text("Rejecting RS", level, reason));
  return !reason;
}

void LogicRedStarSystemGenerator::GenerateSolarSystem(LogicSolarSystem& system, const LogicSolarSystemGenData& genData,
                                                      int level, const std::vector<int64_t>& playerSolarSystemIds,
                                                      const std::vector<int64_t>& playerIDs, int64_t privateAllianceId,
                                                      int privateAllianceLevel) {
  const int seed = GetSeedFromClock();
  for (int tries = 0; tries < 10; ++tries) {
    // The clock is read once, and each try adds one to it, so no attempt repeats the layout of
    // another even if the clock has not moved.
    DoGenerate(seed + tries, system, genData, level, playerSolarSystemIds, playerIDs, privateAllianceId,
               privateAllianceLevel);
    if (IsRSOptimal(system, genData, level))
      return LogicCallbacks::Instance->debug_logMessage(Text("Created optimal RS", level, " in ", tries, " tries"));
  }
  // The tenth layout stays in the system, though it was rejected and need not be the best of them.
  // The caller gets no return value, so this message is the only sign.
  LogicCallbacks::Instance->debug_error(Text("Ran out of tries picking optimal RS ", level,
                                             ". This shouldn't happen more than once per million systems"));
}
