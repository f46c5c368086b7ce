/*
 * Keeps the books of one hexagon: what is in it, who can see it and where it lies. Objects enter
 * and leave through the Add and Remove pairs, which share two checked helpers, and the searches
 * and counts further down read the same six lists. Positions follow from the axial coordinates q
 * and r and the grid's edge size. AddState and Fields pass on the sector's own values; of the
 * object lists only the sizes appear, in AddState.
 */
#include "logic/world/sector.h"

#include "logic/commands/world/planets.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/random.h"
#include "logic/core/state.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/shipdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/hexgridmap.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

static void Report(std::string_view what, const LogicGameObject& object) {
  LogicCallbacks::Instance->debug_error(Text(what, ", ssid=", object.m_solarSystem->SolarSystemID));
}

// The lists are keyed by ObjectID, so an object without one is reported and left out. A key that
// is already there is only reported; the object still goes on to the list.
template <class T> static void Add(SortedList<T*>& list, T& object, const char* operation, const char* listName) {
  if (object.ObjectID == -1) return Report(Text("Called ", operation, " with invalid object ID"), object);
  if (list.Find(object.ObjectID)) Report(Text(listName, " already contained key, key= ", object.ObjectID), object);
  list.Add(&object);
}

template <class T> static void Remove(SortedList<T*>& list, const T& object, const char* operation) {
  if (object.ObjectID == -1) return Report(Text("Called ", operation, " with invalid object ID"), object);
  list.Remove(object.ObjectID);
}

void LogicSector::AddShip(LogicCapitalShip& f) { Add(SortedShips, f, "AddShip", "SortedShips"); }
void LogicSector::RemoveShip(LogicCapitalShip& f) { Remove(SortedShips, f, "RemoveShip"); }
void LogicSector::AddProjectile(LogicProjectile& p) { Add(SortedProjectiles, p, "AddProjectile", "SortedProjectiles"); }
void LogicSector::RemoveProjectile(LogicProjectile& p) { Remove(SortedProjectiles, p, "RemoveProjectile"); }
void LogicSector::AddPlanetOrMoon(LogicStaticObject& o) {
  Add(SortedPlanetsAndMoons, o, "AddPlanetOrMoon", "SortedPlanetsAndMoons");
}
void LogicSector::RemovePlanetOrMoon(LogicStaticObject& o) { Remove(SortedPlanetsAndMoons, o, "RemovePlanetOrMoon"); }
void LogicSector::AddBuilding(LogicSpaceBuilding& b) { Add(SortedBuildings, b, "AddBuilding", "SortedBuildings"); }
void LogicSector::RemoveBuilding(LogicSpaceBuilding& b) { Remove(SortedBuildings, b, "RemoveBuilding"); }
void LogicSector::AddKorvathStation(LogicKorvathStation& s) {
  Add(SortedKorvathStations, s, "AddKorvathStation", "SortedKorvathStations");
}
void LogicSector::RemoveKorvathStation(LogicKorvathStation& s) {
  Remove(SortedKorvathStations, s, "RemoveKorvathStation");
}
void LogicSector::AddAsteroidField(LogicAsteroidField& a) {
  Add(SortedAsteroidFields, a, "AddAsteroidField", "SortedAsteroidFields");
}
void LogicSector::RemoveAsteroidField(LogicAsteroidField& a) { Remove(SortedAsteroidFields, a, "RemoveAsteroidField"); }

// For callers that know only the ID, so every list is tried. A new list has to be added here and
// in ClearAllObjectsExceptJumpingShips.
void LogicSector::Forget(int objectId) {
  SortedShips.Remove(objectId);
  SortedProjectiles.Remove(objectId);
  SortedPlanetsAndMoons.Remove(objectId);
  SortedBuildings.Remove(objectId);
  SortedKorvathStations.Remove(objectId);
  SortedAsteroidFields.Remove(objectId);
}

void LogicSector::ClearAllObjectsExceptJumpingShips() {
  SortedBuildings = {};
  SortedAsteroidFields = {};
  SortedKorvathStations = {};
  SortedPlanetsAndMoons = {};
  SortedProjectiles = {};
  for (LogicCapitalShip* ship : SortedShips.TakeAll())
    if (ship->PendingJump) SortedShips.Add(ship);
}

// The ID is stored before the listener is told, so a view that then asks IsVisibleByPlayer gets
// the new answer. For a player already listed the visibility is not announced again, but the
// exploration status is.
void LogicSector::SetVisibleForPlayer(int64_t playerId) {
  const bool isNew = !std::ranges::count(ExploredByPlayers, playerId);
  if (isNew) ExploredByPlayers.push_back(playerId);
  if (!Listener) return;
  if (isNew) Listener->OnVisibilityChanged();
  Listener->OnExplorationStatusChanged(false, playerId);
}

bool LogicSector::IsVisibleByPlayer(int64_t playerId) const {
  return std::ranges::any_of(ExploredByPlayers, [=](int64_t id) { return id == 0 || id == playerId; });
}

bool LogicSector::CanBeUnlocked(LogicSolarSystem& ss, int64_t playerId) const {
  return playerId == ss.OwnerPlayerId &&
         LogicUnlockSectorCommand::GetAvailableScannerToRevealSector(ss, playerId, *this) != nullptr;
}

// The third hexagon axis is -(q + r), so its difference is dq + dr up to the sign. One step
// changes two of the three differences by 1, hence the half: from (0, 0) to (2, -1) the sum is 2 +
// 1 + 1 = 4, which is 2 steps.
int LogicSector::DistanceFrom(int otherQ, int otherR) const {
  const int dq = q - otherQ, dr = r - otherR;
  return (LogicMath::Abs(dq) + LogicMath::Abs(dq + dr) + LogicMath::Abs(dr)) / 2;
}

// 866 and 1732 are half the root of 3 and the root of 3 in thousandths. With an edge of 1000 the
// sector (1, 0) lies at (1500, 866) and (0, 1) at (0, 1732). The products need 64 bits: at q = 2
// the first one is already 3,000,000,000.
LogicVector2 LogicSector::GetCenterPosition(const LogicHexGridMap& map) const {
  const int64_t edge = map.EdgeSize, x = q * 1000, y = r * 1000;
  return {int(x * edge * 1500 / 1'000'000), int((x * 866 + y * 1732) * edge / 1'000'000)};
}

LogicVector2 LogicSector::GetRandomPositionInSector(LogicVector2 centerPos, const LogicHexGridMap& map,
                                                    LogicRandom& rng, int MaxPaddingFromBorder) const {
  // To three of the corners: each pair of neighbours spans a third of the hexagon.
  constexpr LogicVector2 axisVectors[] = {{-1000, 0}, {500, 866}, {500, -866}};
  // The chosen third is a rhombus, and a and b are the ways along its two sides. With third 0, a =
  // 200 and b = 400 the offset is (0, 346). Changing the order of the draws changes the place that
  // a given generator state leads to.
  const int third = rng.Next(3);
  const LogicVector2 axisA = axisVectors[third], axisB = axisVectors[(third + 1) % 3];
  // An edge of 1000 and a padding of 300 leave 700 for each side. The padding has to stay below
  // the edge size, or reach is no longer positive.
  const int reach = map.EdgeSize - MaxPaddingFromBorder;
  const int a = rng.Next(reach), b = rng.Next(reach);
  return centerPos + LogicVector2{(a * axisA.x + b * axisB.x) / 1000, (a * axisA.y + b * axisB.y) / 1000};
}

// The sector (0, 0) is H-5 and (-2, 1) is F-6. The letter lies within A to Z only for q from -7 to
// 18.
std::string LogicSector::CalculateDisplayName() const { return Text(std::string(1, char('H' + q)), "-", r + 5); }

/// Replaces the best so far by an object that is closer, if it lies within the maximum too.
static void TakeCloser(const auto& objects, LogicVector2 position, int maxDistSq, int& minDistSq,
                       LogicStaticObject*& best) {
  for (auto& object : objects) {
    const int distance = LogicVector2::distanceSquared(object.m_position, position);
    // On a tie the earlier object stays, so the order in which callers pass their lists decides.
    if (distance > maxDistSq || distance >= minDistSq) continue;
    best = &object;
    minDistSq = distance;
  }
}

LogicStaticObject* LogicSector::GetClosestMoveTarget(LogicVector2 pos) const {
  LogicStaticObject* best = nullptr;
  int distance = INT_MAX;
  TakeCloser(SortedAsteroidFields, pos, INT_MAX, distance, best);
  TakeCloser(SortedPlanetsAndMoons, pos, INT_MAX, distance, best);
  return best;
}

// minDistSq is read as well as written, so the caller must set it first. Carried from one sector
// to the next it holds the best so far; null then means that nothing here was closer, and the
// value is unchanged. With 90000 passed in, an object at distance 400 (160000) is skipped whatever
// the maximum.
LogicStaticObject* LogicSector::GetClosestStaticObjectWithinMaxDistance(LogicVector2 position, int maxDistSq,
                                                                        int& minDistSq) const {
  LogicStaticObject* best = nullptr;
  TakeCloser(SortedAsteroidFields, position, maxDistSq, minDistSq, best);
  TakeCloser(SortedPlanetsAndMoons, position, maxDistSq, minDistSq, best);
  TakeCloser(SortedBuildings, position, maxDistSq, minDistSq, best);
  TakeCloser(SortedKorvathStations, position, maxDistSq, minDistSq, best);
  return best;
}

int LogicSector::GetNumUniquePlayersWithShipsInThisSector(
    const std::function<bool(LogicCapitalShip&)>& isValidPlayer) const {
  std::set<int64_t> players;
  for (LogicCapitalShip& ship : SortedShips)
    if (isValidPlayer(ship)) players.insert(ship.OwnerPlayerId);
  return int(players.size());
}

// Ships of owner 0 count as Korvath, so a sector without a station can qualify too.
bool LogicSector::HasKorvath() const {
  return SortedKorvathStations.size() > 0 ||
         std::ranges::any_of(SortedShips.All(), [](auto* ship) { return ship->OwnerPlayerId == 0; });
}

// Rows are compared by address: a copy of a row with equal contents would count nothing.
static int CountOfRow(const auto& list, const LogicData* row) {
  return int(std::ranges::count_if(list.All(), [row](auto* object) { return object->m_data == row; }));
}

int LogicSector::GetNumBuildingsOfType(const LogicSpaceBuildingData& bldData) const {
  return CountOfRow(SortedBuildings, &bldData);
}

int LogicSector::GetNumBombers() const {
  return CountOfRow(SortedShips, LogicDataTables::Instance->GetKorvathBomber());
}

int LogicSector::GetTotalBomberCoverage(const LogicHexGridMap& hexGrid) const {
  int bombers = GetNumBombers();
  for (const LogicSector* sector : hexGrid.GetAdjacentSectors(*this)) bombers += sector->GetNumBombers();
  return bombers;
}

bool LogicSector::HasAdjacentShortRangeScanner(const LogicSolarSystem& ss) const {
  const LogicSpaceBuildingData* scanner = LogicDataTables::Instance->GetShortRangeScanner();
  return std::ranges::any_of(ss.HexGrid.GetAdjacentSectors(*this),
                             [scanner](auto* sector) { return sector->GetNumBuildingsOfType(*scanner) > 0; });
}

void LogicSector::AddState(StateSink& s) const {
  const auto add = [&](StateSink::Term term, const char* name) { s.Add(term, name, q, "_", r); };
  // Ties a count to its place: the sector (2, 1) gets 50 + 20 + 1 = 71, and adjacent sectors get
  // different weights. The rest is a multiple of ten, so the 1 keeps the weight from being 0.
  const int weight = 50 * r + 10 * q + 1;
  if (!ExploredByPlayers.empty()) add(int(ExploredByPlayers.size()), "SECTOR_EBP_");
  add(SectorDataIndex, "SECTOR_SDI_");
  add(m_ticksRemainingForNextAsteroidSpawn, "SECTOR_TRASPWN_");
  add({int(SortedShips.size()), weight}, "SECTOR_NUMSH_");
  add({int(SortedProjectiles.size()), weight}, "SECTOR_NUMPR_");
  add({int(SortedPlanetsAndMoons.size()), weight}, "SECTOR_NUMPM_");
  add({int(SortedBuildings.size()), weight}, "SECTOR_NUMBL_");
  add({int(SortedKorvathStations.size()), weight}, "SECTOR_NUMCS_");
  add({int(SortedAsteroidFields.size()), weight}, "SECTOR_NUMAF_");
  add({CanSpawnIncomingStargate, weight}, "SECTOR_SIS_");
  add({EnrichTicksRemaining, weight}, "SECTOR_EXT_");
  add({GenesisTicksRemaining, weight}, "SECTOR_GXT");
  add({ShipmentTeleportTicksRemaining, weight}, "SECTOR_STT");
  add({NumShipmentsToTeleportPerMinuteFP, weight}, "SECTOR_NST");
  add({NextTeleportTicksRemaining, weight}, "SECTOR_NTT");
  add({m_teleportShipmentCounter, weight}, "SECTOR_TSC");
}

// EnrichExpiresTick, GenesisExpiresTick and NextTeleportTick are paired with ticks that remain,
// not with points in time.
void LogicSector::Fields(SaveFields& f, LogicSectorSaveDataT& data) {
  f(q, data.Q);
  f(r, data.R);
  f(ExploredByPlayers, data.ExploredByPlayers);
  f(SectorDataIndex, data.SectorDataIndex);
  f(m_ticksRemainingForNextAsteroidSpawn, data.AsteroidSpawnTickCounter);
  f(CanSpawnIncomingStargate, data.CanSpawnIncomingStargate);
  f(EnrichTicksRemaining, data.EnrichExpiresTick);
  f(GenesisTicksRemaining, data.GenesisExpiresTick);
  f(ShipmentTeleportTicksRemaining, data.ShipmentTeleportTicksRemaining);
  f(NumShipmentsToTeleportPerMinuteFP, data.NumShipmentsToTeleportPerMinFP);
  f(NextTeleportTicksRemaining, data.NextTeleportTick);
  f(m_teleportShipmentCounter, data.TeleportShipmentCounter);
  // The bound also keeps q * 1000 and r * 1000 in GetCenterPosition well within an int.
  f.Demand(q >= -511 && q <= 511 && r >= -511 && r <= 511, "a sector lies far out");
}
