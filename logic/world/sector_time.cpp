/*
 * Fills sectors from data rows and then moves them through time. Each Expand method that is given
 * a row lets a generator place the first objects and calls PlaceGroup, which records the row's
 * index. NotifyTicks later counts down the timers, lets asteroids grow back under a yellow star by
 * means of that index, and runs the shipment teleport. Growth and teleport both catch up on
 * several periods in one call, so ticks may come in large steps. One LogicRandom runs through the
 * steps of an expansion, so their order affects the outcome.
 */
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/core/time.h"
#include "logic/missions/bluestargenerator.h"
#include "logic/missions/redstargenerator.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/groupdata.h"
#include "logic/ships/korvathstation.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/planet.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

// What happens to a sector: it is filled, its asteroids grow back, and its shipments deliver themselves.

static void CreateBases(LogicSolarSystem& ss, const LogicSector& sector, const LogicYellowStarSectorData& sd,
                        LogicRandom& rng) {
  for (int i = 0; i < sd.NumBases; ++i) SectorContents::CreateKorvathBase(ss, rng, sd, sector);
}

// Without a group nothing is placed, but the index is still set, as it marks the sector as filled.
// RefreshAsteroidSpawns looks it up among the yellow star rows, and NotifyTicks calls that for
// yellow stars only.
static void PlaceGroup(const LogicKorvathGroupData* group, LogicSolarSystem& ss, LogicSector& sector,
                       const LogicYellowStarSectorData& sd, LogicRandom& rng) {
  if (group) group->PlaceGroupInSector(sector, rng, ss, sd.m_name);
  sector.SectorDataIndex = sd.m_dataIndex;
}

void LogicSector::ExpandYellowStarSector(LogicSolarSystem& ss, const LogicYellowStarSectorData& sd, LogicRandom& rng) {
  LogicHomeSolarSystemGenerator::CreatePlanetsAndAsteroids(ss, *this, sd, rng);
  CreateBases(ss, *this, sd, rng);
  PlaceGroup(sd.GetKorvathGroup(0, rng, false), ss, *this, sd, rng);
  if (sd.BSAnomaly) SpawnBSAnomaly(ss);
  m_ticksRemainingForNextAsteroidSpawn = GetTicksPerAsteroidSpawn(sd);
}

void LogicSector::ExpandYellowStarSectorWithLowestAvailableSectorData(LogicSolarSystem& solarSystem) {
  // A sector that already has its row is left alone, and so is the centre. If no row is found
  // below, the sector stays unfilled and an error is logged.
  if (SectorDataIndex != -1 || DistanceFrom(0, 0) == 0) return;
  LogicRandom rng = solarSystem.CreateNewRandom();
  const auto* row = LogicYellowStarSectorData::GetRandomYellowStarSectorAtLowestUnusedLevel(
      rng, solarSystem.HexGrid.GetSectorsInUse());
  if (row) ExpandYellowStarSector(solarSystem, *row, rng);
  else
    LogicCallbacks::Instance->debug_error(
        Text("Unable to expand yellow star sector for system ", solarSystem.SolarSystemID));
  solarSystem.RefreshSolarSystemDependentPlayerParameters();
}

void LogicSector::ExpandRedStarSector(LogicSolarSystem& ss, const LogicRedStarSectorData& sd, LogicRandom& rng,
                                      const std::vector<int64_t>* playerIDs, int artifactYieldBonus, int maxBombers) {
  LogicRedStarSystemGenerator::CreatePlanetsAndAsteroids(ss, *this, sd, rng, playerIDs, artifactYieldBonus);
  CreateBases(ss, *this, sd, rng);
  // A missing list means one player, but an empty list means none.
  const int numPlayers = playerIDs ? int(playerIDs->size()) : 1;
  PlaceGroup(sd.GetKorvathGroup(numPlayers, rng, true, maxBombers), ss, *this, sd, rng);
}

void LogicSector::ExpandWhiteStarSector(LogicSolarSystem& ss, const LogicWhiteStarSectorData& sd, LogicRandom& rng) {
  LogicWhiteStarSystemGenerator::CreateAsteroids(ss, *this, sd, rng);
  CreateBases(ss, *this, sd, rng);
  PlaceGroup(sd.GetKorvathGroup(0, rng, true), ss, *this, sd, rng);
}

void LogicSector::ExpandBlueStarSector(LogicSolarSystem& ss, const LogicBlueStarSectorData& sd, LogicRandom& rng,
                                       const std::vector<int64_t>* playerIDs, int rsLevel) {
  LogicBlueStarSystemGenerator::PlaceAsteroids(ss, *this, sd, rng);
  const int numPlayers = playerIDs ? int(playerIDs->size()) : 1;
  PlaceGroup(sd.GetKorvathGroup_BS(numPlayers, rng, true, INT_MAX, rsLevel), ss, *this, sd, rng);
}

void LogicSector::SpawnBSAnomaly(LogicSolarSystem& ss) {
  if (ss.BSAnomaly)
    return LogicCallbacks::Instance->LogErrorFormat("Trying to spawn second BS anomaly, system {0}", ss.SolarSystemID);
  auto anomaly = std::make_unique<LogicGameObject>();
  // The pointer has to be taken before the move below, which leaves anomaly null. The move hands
  // over ownership and not the object itself, so the address still holds.
  ss.BSAnomaly = anomaly.get();
  LogicRandom rng = ss.CreateNewRandom();
  anomaly->SetPosition(SectorContents::FindRoom(ss, rng, 1500, *this, 500));
  ss.AddGameObject(std::move(anomaly));
  if (ss.Listener) ss.Listener->OnBSAnomalyUpdated(ss);
}

void LogicSector::NotifyTicks(int numTicks, LogicSolarSystem& ss) {
  CountDown(EnrichTicksRemaining, numTicks, -1);
  CountDown(GenesisTicksRemaining, numTicks, -1);
  if (ss.IsYellowStar()) RefreshAsteroidSpawns(numTicks, ss);
  TickShipmentTeleport(numTicks, ss);
}

// While a teleport runs, the limit is its end; otherwise the sector sets none. The periods in
// between need no stop, since TickShipmentTeleport catches up on them.
int LogicSector::GetMaxFastForwardTime() const {
  return ShipmentTeleportTicksRemaining < 1 ? INT_MAX : GetSecondsToEnd(ShipmentTeleportTicksRemaining);
}

// Spreads a full set of fields over a day: with an AsteroidsMax of 24 one falls due every hour.
// AsteroidsMax must not be 0.
int LogicSector::GetTicksPerAsteroidSpawn(const LogicYellowStarSectorData& sd) {
  return LogicTime::TicksPerDay / sd.AsteroidsMax;
}

void LogicSector::RefreshAsteroidSpawns(int numTicks, LogicSolarSystem& ss) {
  const auto& rows = LogicDataTables::Instance->m_lstYellowStarSectors;
  if (SectorDataIndex < 0 || SectorDataIndex >= int(rows.size())) return;
  m_ticksRemainingForNextAsteroidSpawn -= numTicks;
  if (m_ticksRemainingForNextAsteroidSpawn >= 0) return;

  const LogicYellowStarSectorData& row = rows[SectorDataIndex];
  const int period = GetTicksPerAsteroidSpawn(row);
  // With a period of 100, 30 ticks left and 250 passed, the timer stands at -220. Then 220 / 100 +
  // 1 = 3 fields are due, and adding 300 sets the timer to 80.
  const int due = -m_ticksRemainingForNextAsteroidSpawn / period + 1;
  m_ticksRemainingForNextAsteroidSpawn += period * due;
  // The timer has already moved on, so fields that are due while the sector is full are dropped,
  // not saved up. Above the maximum the count is negative and ends the work as well.
  const int count = LogicMath::Min(due, row.AsteroidsMax - int(SortedAsteroidFields.size()));
  if (count < 1) return;
  LogicRandom rng = ss.CreateNewRandom();
  const int hydrogen = row.HydrogenPerDay / row.AsteroidsMax;
  for (int i = 0; i < count; ++i) {
    // A share of 150 varies by 150 / 15 = 10, which makes the call Next(140, 161). The amount has
    // to fit into the int16_t below.
    const int amount = rng.Next(hydrogen - hydrogen / 15, hydrogen + hydrogen / 15 + 1);
    CreateAsteroidField(ss, rng, int16_t(amount));
  }
}

// Only this sector's lists are searched, so an object just across the border does not count.
// isFree expects a minimum that is already squared. Entries of SortedPlanetsAndMoons that are no
// LogicPlanet are passed over.
bool LogicSector::HasRoomForAsteroids(LogicVector2 position, const LogicSolarSystem& ss) const {
  const auto isFree = [position](const LogicGameObject& object, int minDistance) {
    return LogicVector2::distanceSquared(object.m_position, position) >= minDistance;
  };
  const auto square = [](int distance) { return distance * distance; };
  const int toPlanets = square(Globals().MinDistanceBetweenPlanetsAndAsteroids);
  const int toAsteroids = square(Globals().MinDistanceBetweenAsteroids);
  const int toBuildings = square(Globals().MinDistanceBetweenBuildingsAndAsteroids);

  if (ss.HexGrid.GetSectorAtPosition(position) != this) return false;
  for (const LogicStaticObject& object : SortedPlanetsAndMoons)
    if (dynamic_cast<const LogicPlanet*>(&object) && !isFree(object, toPlanets)) return false;
  for (const LogicAsteroidField& field : SortedAsteroidFields)
    if (!isFree(field, toAsteroids)) return false;
  for (const LogicKorvathStation& station : SortedKorvathStations)
    if (!isFree(station, toPlanets)) return false;
  for (const LogicSpaceBuilding& building : SortedBuildings) {
    // This distance comes squared from the row, unlike the global ones: 10000 means 100. At 0 or
    // less the global distance applies.
    const int ownDistance = building.GetBuildingData().OverrideMinAsteroidDistSquared;
    if (!isFree(building, ownDistance > 0 ? ownDistance : toBuildings)) return false;
  }
  // The anomaly keeps a place free for its scanner.
  return !ss.BSAnomaly || GetNumBuildingsOfType(*LogicDataTables::Instance->GetBlueStarScanner()) > 0 ||
         ss.HexGrid.GetSectorAtPosition(ss.BSAnomaly->m_position) != this || isFree(*ss.BSAnomaly, toBuildings);
}

void LogicSector::CreateAsteroidField(LogicSolarSystem& ss, LogicRandom& rng, int16_t hydrogenAmount) {
  const LogicVector2 center = GetCenterPosition(ss.HexGrid);
  LogicVector2 position;
  int attempts = 0;
  do {
    // Ten places are tried. If none has room, no field is made, and RefreshAsteroidSpawns does not
    // make up for it later.
    if (++attempts > 10) return;
    position = GetRandomPositionInSector(center, ss.HexGrid, rng, 300);
  } while (!HasRoomForAsteroids(position, ss));
  if (position == LogicVector2::Zero) return;  // the star's place
  auto field = std::make_unique<LogicAsteroidField>();
  field->SetIntegerHydrogenAmount(hydrogenAmount);
  field->SetPosition(position);
  ss.AddStaticObject(std::move(field));
}

/// A planet or moon that sends its shipments along.
static bool IsOfSystemOwner(const LogicStaticObject& planetOrMoon) {
  return planetOrMoon.OwnerPlayerId == planetOrMoon.m_solarSystem->OwnerPlayerId;
}

// Asks for a place that can send shipments, not whether any are waiting there. A teleport still
// running rules out another.
bool LogicSector::IsValidForShipmentTeleport() const {
  return ShipmentTeleportTicksRemaining < 1 &&
         (std::ranges::any_of(SortedBuildings.All(), [](auto* building) { return building->SupportsShipments(); }) ||
          std::ranges::any_of(SortedPlanetsAndMoons.All(), [](auto* object) { return IsOfSystemOwner(*object); }));
}

void LogicSector::StartShipmentTeleport(int totalTicks, int numShipmentsPerHour, LogicSolarSystem& ss) {
  ShipmentTeleportTicksRemaining = totalTicks;
  // 90 an hour become 90 * 10000 / 60 + 1 = 15001, about one and a half shipments per
  // STPeriodTicks. The 1 makes up for the rounding: 20 an hour give 3334, which passes 10000 in
  // three periods, while 3333 would stop at 9999.
  NumShipmentsToTeleportPerMinuteFP = numShipmentsPerHour * ShipmentTelportUnitFP / 60 + 1;
  NextTeleportTicksRemaining = Globals().STPeriodTicks;
  if (ss.Listener) ss.Listener->OnShipmentTeleportSectorsChanged(ss);
}

void LogicSector::TickShipmentTeleport(int numTicks, LogicSolarSystem& ss) {
  if (ShipmentTeleportTicksRemaining < 1) return;
  NextTeleportTicksRemaining -= numTicks;
  if (NextTeleportTicksRemaining <= 0) {
    // Catches up as RefreshAsteroidSpawns does, except that a timer of exactly 0 is due here and
    // counts as one period.
    const int periods = -NextTeleportTicksRemaining / Globals().STPeriodTicks + 1;
    NextTeleportTicksRemaining += periods * Globals().STPeriodTicks;
    // The counter carries the fractions over. From 0 and at a rate of 15001, the first period
    // sends 1 shipment and keeps 5001; the second reaches 20002, sends 2 and keeps 2.
    m_teleportShipmentCounter += NumShipmentsToTeleportPerMinuteFP * periods;
    const int shipments = m_teleportShipmentCounter / ShipmentTelportUnitFP;
    if (shipments > 0) TeleportShipments(shipments);
    // The full number is taken off even if fewer shipments were waiting, so unused ones do not
    // pile up.
    m_teleportShipmentCounter -= shipments * ShipmentTelportUnitFP;
  }
  if (CountDown(ShipmentTeleportTicksRemaining, numTicks) && ss.Listener)
    ss.Listener->OnShipmentTeleportSectorsChanged(ss);
}

// ProcessShipments lowers max through its reference, so the places share it: with 5 allowed and 3
// sent from the first building, 2 are left for the next. Planets and moons get what the buildings
// leave.
void LogicSector::TeleportShipments(int max) {
  for (LogicSpaceBuilding& building : SortedBuildings)
    if (building.SupportsShipments() && ProcessShipments(building, max)) return;
  for (LogicStaticObject& object : SortedPlanetsAndMoons)
    if (IsOfSystemOwner(object) && ProcessShipments(object, max)) return;
}

bool LogicSector::ProcessShipments(LogicStaticObject& outpost, int& maxRemaining) {
  auto& jobs = outpost.m_lstTradeJobs;
  int reward = 0;
  // Runs from the back, so that erasing a job shifts only those already looked at. The test comes
  // before the decrement, which lets the unsigned index reach 0 and still end the loop.
  for (size_t i = jobs.size(); i-- > 0 && maxRemaining > 0;) {
    if (!jobs[i]->SupportsShipmentTeleport()) continue;
    reward += jobs[i]->ShipmentReward;
    jobs.erase(jobs.begin() + i);
    --maxRemaining;
  }
  if (reward > 0) {
    LogicSolarSystem& ss = *outpost.m_solarSystem;
    ss.AddResourceFromShipmentToPlayer(0, ss.OwnerPlayerId, reward, true);
    if (outpost.Listener) {
      outpost.Listener->BCAwarded(ss.OwnerPlayerId, reward, 0);
      outpost.Listener->OnShipmentsTeleportedFromThisOutpost();
    }
  }
  return maxRemaining < 1;
}

int LogicSector::Client_GetNextShipmentTeleportSeconds() const {
  int ticks = NextTeleportTicksRemaining;
  // The coming period adds rate anyway, so only what is missing after it costs further periods.
  // With an empty counter and a rate of 3334, 6666 are missing, which takes two more. The test for
  // rate > 0 below keeps a zero out of the division.
  const int rate = NumShipmentsToTeleportPerMinuteFP,
            missing = ShipmentTelportUnitFP - rate - m_teleportShipmentCounter;
  if (rate > 0 && missing > 0) ticks += LogicMath::Ceil(missing, rate) * Globals().STPeriodTicks;
  return ticks / LogicTime::TicksPerSecond;
}
