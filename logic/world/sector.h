#pragma once

#include <functional>
#include <string>

#include "logic/world/sortedlist.h"
#include "logic/world/staticobject.h"

class LogicRandom;

/// Tells the view of a sector who can see it, and who is looking.
class LogicSectorListener {
 public:
  virtual ~LogicSectorListener() = default;
  virtual void OnVisibilityChanged() {}
  virtual void OnExplorationStatusChanged(bool /*underExploration*/, int64_t /*exploringPlayerId*/) {}
};

/// One hexagon of a system's grid. Whatever stands or flies in it is listed here, so that nobody has to look through
/// the whole system.
class LogicSector {
 public:
  static constexpr int ShipmentTelportUnitFP = 10000;  // one shipment

  explicit LogicSector(int q_ = 0, int r_ = 0) : q(q_), r(r_) {}

  mutable LogicSectorListener* Listener = nullptr;
  int q, r;                                // axial coordinates
  std::vector<int64_t> ExploredByPlayers;  // 0 = everybody
  int SectorDataIndex = -1;                // the row that filled it; -1 = none yet
  bool CanSpawnIncomingStargate = false;

  SortedList<LogicCapitalShip*> SortedShips;
  SortedList<LogicProjectile*> SortedProjectiles;
  SortedList<LogicStaticObject*> SortedPlanetsAndMoons;
  SortedList<LogicSpaceBuilding*> SortedBuildings;
  SortedList<LogicKorvathStation*> SortedKorvathStations;
  SortedList<LogicAsteroidField*> SortedAsteroidFields;

  // Timed effects, in ticks
  int m_ticksRemainingForNextAsteroidSpawn = -1;
  int EnrichTicksRemaining = 0;   // until it can be enriched again
  int GenesisTicksRemaining = 0;  // until new asteroids can be made again
  int ShipmentTeleportTicksRemaining = 0;
  int NumShipmentsToTeleportPerMinuteFP = 0;
  int NextTeleportTicksRemaining = 0;
  int m_teleportShipmentCounter = 0;  // fixed point

  // The objects come and go by themselves.
  void AddShip(LogicCapitalShip& f);
  void RemoveShip(LogicCapitalShip& f);
  void AddProjectile(LogicProjectile& p);
  void RemoveProjectile(LogicProjectile& p);
  void AddPlanetOrMoon(LogicStaticObject& o);
  void RemovePlanetOrMoon(LogicStaticObject& o);
  void AddBuilding(LogicSpaceBuilding& b);
  void RemoveBuilding(LogicSpaceBuilding& b);
  void AddKorvathStation(LogicKorvathStation& s);
  void RemoveKorvathStation(LogicKorvathStation& s);
  void AddAsteroidField(LogicAsteroidField& a);
  void RemoveAsteroidField(LogicAsteroidField& a);
  void Forget(int objectId);  // whatever it is
  void ClearAllObjectsExceptJumpingShips();

  // Sight
  void SetVisibleForPlayer(int64_t playerId);
  void ForceVisibleForAllPlayers() { SetVisibleForPlayer(0); }
  bool IsVisibleByPlayer(int64_t playerId) const;
  bool CanBeUnlocked(LogicSolarSystem& ss, int64_t playerId) const;

  // Geometry
  int DistanceFrom(const LogicSector& other) const { return DistanceFrom(other.q, other.r); }
  int DistanceFrom(int otherQ, int otherR) const;
  LogicVector2 GetCenterPosition(const LogicHexGridMap& map) const;
  LogicVector2 GetRandomPositionInSector(LogicVector2 centerPos, const LogicHexGridMap& map, LogicRandom& rng,
                                         int MaxPaddingFromBorder) const;
  std::string CalculateDisplayName() const;

  // What is there
  LogicStaticObject* GetClosestMoveTarget(LogicVector2 pos) const;
  LogicStaticObject* GetClosestStaticObjectWithinMaxDistance(LogicVector2 position, int maxDistSq,
                                                             int& minDistSq) const;
  template <class T> static int GetMinDistance(const SortedList<T*>& objects, LogicVector2 testPos) {
    int distance = INT_MAX;
    for (const T& object : objects)
      distance = LogicMath::Min(distance, LogicVector2::distance(testPos, object.m_position));
    return distance;
  }
  int GetNumUniquePlayersWithShipsInThisSector(const std::function<bool(LogicCapitalShip&)>& isValidPlayer) const;
  bool HasKorvath() const;
  int GetNumBuildingsOfType(const LogicSpaceBuildingData& bldData) const;
  int GetNumBombers() const;
  int GetTotalBomberCoverage(const LogicHexGridMap& hexGrid) const;  // with the sectors around
  bool HasAdjacentShortRangeScanner(const LogicSolarSystem& ss) const;

  // Expansion: a row fills the empty sector. No players means one.
  void ExpandYellowStarSector(LogicSolarSystem& ss, const LogicYellowStarSectorData& sd, LogicRandom& rng);
  void ExpandYellowStarSectorWithLowestAvailableSectorData(LogicSolarSystem& solarSystem);
  void ExpandRedStarSector(LogicSolarSystem& ss, const LogicRedStarSectorData& sd, LogicRandom& rng,
                           const std::vector<int64_t>* playerIDs, int artifactYieldBonus, int maxBombers);
  void ExpandWhiteStarSector(LogicSolarSystem& ss, const LogicWhiteStarSectorData& sd, LogicRandom& rng);
  void ExpandBlueStarSector(LogicSolarSystem& ss, const LogicBlueStarSectorData& sd, LogicRandom& rng,
                            const std::vector<int64_t>* playerIDs, int rsLevel);
  void SpawnBSAnomaly(LogicSolarSystem& ss);

  // Time
  void NotifyTicks(int numTicks, LogicSolarSystem& ss);
  int GetMaxFastForwardTime() const;  // seconds
  static int GetTicksPerAsteroidSpawn(const LogicYellowStarSectorData& sd);
  void RefreshAsteroidSpawns(int numTicks, LogicSolarSystem& ss);
  void CreateAsteroidField(LogicSolarSystem& ss, LogicRandom& rng, int16_t hydrogenAmount);

  // Shipments that deliver themselves while a relay's teleport runs
  bool IsValidForShipmentTeleport() const;
  void StartShipmentTeleport(int totalTicks, int numShipmentsPerHour, LogicSolarSystem& ss);
  void TickShipmentTeleport(int numTicks, LogicSolarSystem& ss);
  void TeleportShipments(int max);
  static bool ProcessShipments(LogicStaticObject& outpost, int& maxRemaining);
  int Client_GetNextShipmentTeleportSeconds() const;

  void AddState(StateSink& s) const;
  void Fields(SaveFields& f, struct LogicSectorSaveDataT& data);

 private:
  bool HasRoomForAsteroids(LogicVector2 position, const LogicSolarSystem& ss) const;
};
