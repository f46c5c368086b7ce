/*
 * Sets up a home system in two forms that share CreateStart, which registers the owner, builds the
 * star and the grid, and expands one starting sector. Create then adds a single transport and
 * leaves the simulation off. CreateRich goes on to reveal sectors, settle planets, place buildings
 * and dock ships, and switches the simulation on near the end. Its order matters: the planets are
 * chosen by the sector left to the Korvath, the buildings go into sectors already expanded, and
 * the ships dock at the settled planets.
 */
#include "logic/missions/home.h"

#include "logic/core/datatables.h"
#include "logic/missions/gendata.h"
#include "logic/missions/sectorcontents.h"
#include "logic/players/achievementdata.h"
#include "logic/players/records.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"

static const LogicSolarSystemGenData& GetHomeRow() {
  const auto& rows = LogicDataTables::Instance->m_lstSolarSystemGenData;
  // The first row marked as home is used if there are several. The caller gets a reference into
  // the tables, not a copy.
  const auto row = std::ranges::find_if(rows, &LogicSolarSystemGenData::IsHome);
  if (row == rows.end()) throw DataError("solar_system_gen_data.csv has no home");
  return *row;
}

/// A star, its grid, and one sector with a free planet, two steps from the star so that all its neighbours exist.
static LogicSector& CreateStart(LogicSolarSystem& system, const LogicPlayerInfo& owner, int storedHydrogen, int seed) {
  const LogicSolarSystemGenData& row = GetHomeRow();
  system.OwnerPlayerId = owner.PlayerID;
  // Stays off while the system is being built. Create leaves it so, and CreateRich turns it on
  // once all is placed.
  system.IsSimulating = false;
  system.Version = LogicSolarSystem::MaxSolarSystemVersion;
  system.CurrentOwnerPlayerHydrogenAmount = storedHydrogen;
  // The system holds a copy of its own, so later changes to the caller's owner do not reach it.
  system.m_lstAllPlayersInThisSystem[owner.PlayerID] = std::make_unique<LogicPlayerInfo>(owner);
  system.Reset(&row, 0);
  system.InitializeRandom(seed);
  // The star's name, the crystal cycle and the starting sector draw from this stream in that
  // order. A change to the order gives other homes for the same seeds.
  LogicRandom rng = system.CreateNewRandom();
  system.CreateStar(*row.Stars[0]).GenerateStarName(rng);
  system.GenerateHexGrid(row.HexGridSizeX[0], row.HexGridSizeY[0], row.HexGridMaxRadius[0], row.HexCellEdgeSize[0]);

  system.m_tradeJobManager->StartCrystalCycle(rng.Next(30));

  std::vector<LogicSector*> candidates;
  system.HexGrid.CopyAllNonStarSectorsToList(candidates, 2);
  // Throws if no sector lies two steps out. LogicSolarSystemGenData::Check refuses such a grid for
  // home rows.
  LogicSector& start = *candidates.at(rng.Next(int(candidates.size())));
  system.StartingCellQ = start.q;
  system.StartingCellR = start.r;
  start.ForceVisibleForAllPlayers();
  system.HexGrid.GetSector(0, 0)->ForceVisibleForAllPlayers();  // ships may not fly through the unknown
  start.ExpandYellowStarSectorWithLowestAvailableSectorData(system);
  return start;
}

void HomeSystem::Create(LogicSolarSystem& system, const LogicPlayerInfo& owner, int storedHydrogen, int seed) {
  const LogicSector& start = CreateStart(system, owner, storedHydrogen, seed);
  // Needs the starting sector to be expanded already, as the planet comes from there.
  LogicPlanet& planet = *system.GetHomePlanet();
  const LogicVector2 center = start.GetCenterPosition(system.HexGrid);
  // Mirrors the planet through the centre of the sector. With the centre at (500, 300) and the
  // planet at (700, 300), the transport appears at (300, 300) and has the sector to cross.
  const LogicVector2 acrossFromPlanet = center + center - planet.GetPosition();
  system.SpawnShip(*LogicDataTables::Instance->GetTransportShip(), acrossFromPlanet, &planet, owner.PlayerID, 0, 0);
}

/// Reveals the sectors next to the start, then those behind them, and drives the Korvath out of all but the last.
static LogicSector& RevealSectors(LogicSolarSystem& system, const LogicSector& start, int count) {
  std::vector<LogicSector*> sectors;
  system.HexGrid.CopyAllNonStarSectorsToList(sectors);
  // The start has distance 0 and so comes first. The stable sort keeps sectors at equal distance
  // in grid order, so that equal seeds give equal homes.
  std::ranges::stable_sort(sectors, {}, [&](const LogicSector* sector) { return sector->DistanceFrom(start); });
  // The start is included, so a count of 12 means the start and eleven others. At least two are
  // kept, because the last one stays with the Korvath and must not be the start.
  sectors.resize(std::clamp(count, 2, int(sectors.size())));
  for (LogicSector* sector : sectors) {
    sector->ForceVisibleForAllPlayers();
    sector->ExpandYellowStarSectorWithLowestAvailableSectorData(system);
    // The last sector is revealed and expanded like the others, but the loop ends before its
    // Korvath are removed.
    if (sector == sectors.back()) break;
    for (LogicCapitalShip& ship : sector->SortedShips)
      if (ship.OwnerPlayerId == 0) system.RemoveFleet(ship, false);
    for (LogicKorvathStation& station : sector->SortedKorvathStations) station.DestroyObject();
  }
  return *sectors.back();
}

/// The planets that no Korvath holds. All but the last are owned, and have grown a little.
static std::vector<LogicPlanet*> SettlePlanets(LogicSolarSystem& system, const LogicSector& korvathSector) {
  std::vector<LogicPlanet*> planets;
  for (LogicStaticObject& object : system.SortedStaticObjects)
    if (auto* planet = dynamic_cast<LogicPlanet*>(&object))
      if (system.HexGrid.GetSectorAtPosition(planet->GetPosition()) != &korvathSector) planets.push_back(planet);
  for (LogicPlanet* planet : planets) {
    // Left without an owner for the transport that CreateRich docks there.
    if (planet == planets.back()) break;
    planet->ColonizePlanet(system.OwnerPlayerId);
    planet->FinishColonize();
    // Up to six upgrades, each finished at once so that the next can begin. The loop ends early
    // when UpgradePlanet refuses.
    for (int level = 0; level < 6 && planet->UpgradePlanet(); ++level) planet->FinishUpgrade();
  }
  return planets;
}

/// Whether a scanner would find work there.
static bool HasUnknownNeighbour(const LogicSolarSystem& system, const LogicSector& sector) {
  return std::ranges::any_of(system.HexGrid.GetNeighbours(sector),
                             [](const LogicSector* neighbour) { return !neighbour->IsVisibleByPlayer(0); });
}

/// One of each kind, and what comes in pairs twice.
static void BuildEverything(LogicSolarSystem& system, LogicRandom& rng) {
  std::vector<LogicSector*> sectors;
  // Sectors without data are passed over, so the buildings keep to those that have been expanded.
  system.HexGrid.CopyAllSectorsThatPassConditionToList(sectors, [](auto& s) { return s.SectorDataIndex != -1; });
  size_t next = 0;
  for (const LogicSpaceBuildingData& row : LogicDataTables::Instance->m_lstSpaceBuildingData) {
    if (!row.CanBeBuilt) continue;
    for (int i = 0; i < (row.BuyInPairs ? 2 : 1); ++i) {
      auto building = std::make_unique<LogicSpaceBuilding>(row, true);
      // Taken before the pointer is moved into the system, since building is empty after that
      // while the object lives on.
      LogicSpaceBuilding& added = *building;
      building->OwnerPlayerId = system.OwnerPlayerId;
      // Walks the sectors in turn and wraps around, which spreads the buildings. A scanner moves
      // on until its sector has an unseen neighbour, so the list must hold at least one such
      // sector.
      do ++next;
      while (row.CanScanSectors && !HasUnknownNeighbour(system, *sectors[next % sectors.size()]));
      const LogicSector& sector = *sectors[next % sectors.size()];
      SectorContents::PlaceStaticObject(std::move(building), system, rng, 1000, sector, 700);
      // Comes after the placement, which decides where the building stands. The anomaly is moved
      // to the scanner, not the scanner to the anomaly.
      if (&row == LogicDataTables::Instance->GetBlueStarScanner() && system.BSAnomaly)
        system.BSAnomaly->m_position = added.m_position;  // it stands on the anomaly
      // Construction is started and then completed on the spot, so that the home begins with
      // working buildings.
      added.StartConstructionOrUpgradeToNextLevel();
      added.FinishConstructionNow();
      if (auto* relay = added.GetLogicComponent<LogicShipmentTeleportComponent>())
        relay->NumFragmentsStored = relay->GetMaxFragments();
    }
  }
}

void HomeSystem::CreateRich(LogicSolarSystem& system, const LogicPlayerInfo& owner, int storedHydrogen, int seed,
                            int numSectors) {
  const LogicSector& start = CreateStart(system, owner, storedHydrogen, seed);
  const LogicSector& korvathSector = RevealSectors(system, start, numSectors);
  const std::vector<LogicPlanet*> planets = SettlePlanets(system, korvathSector);
  // A stream separate from the one in CreateStart, used for placing the buildings.
  LogicRandom rng = system.CreateNewRandom();
  BuildEverything(system, rng);

  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto dock = [&](const LogicCapitalShipData* row, LogicPlanet& planet, int64_t player) {
    auto ship = std::make_unique<LogicCapitalShip>(row, true);
    ship->SetOwnerPlayer(player);
    system.AddFleet(std::move(ship), false, &planet);
  };
  // All three go to the first planet. SettlePlanets must have found at least one, or front and
  // back would have nothing to return.
  for (const LogicCapitalShipData* row : {tables.GetTransportShip(), tables.GetMinerShip(), tables.GetBattleship()})
    dock(row, *planets.front(), owner.PlayerID);
  dock(tables.GetTransportShip(), *planets.back(), owner.PlayerID);  // so that its planet can be colonised

  // Has to follow the docking above, because it counts the ships from the current scene.
  if (LogicShipProductionComponent* shipyard = system.GetOwnerPlayerShipyard())
    shipyard->CalculateInitialShipsBuiltBasedOnCurrentScene();

  LogicPlayerInfo guest;
  // One above the owner's id, so the two never share an entry in the player map.
  guest.PlayerID = owner.PlayerID + 1;
  guest.PlayerName = "Guest";
  system.m_lstAllPlayersInThisSystem[guest.PlayerID] = std::make_unique<LogicPlayerInfo>(guest);
  dock(tables.GetTransportShip(), *planets.front(), guest.PlayerID);
  system.IsSimulating = true;
  system.RefreshSolarSystemDependentPlayerParameters();
  // Levels are stored from 0 and reported from 1: a planet with m_upgradeLevel 3 counts as 4.
  system.RefreshAchievementProgressForPlayer(owner.PlayerID, UnlockType::UpgradePlanet,
                                             planets.front()->m_upgradeLevel + 1);
}
