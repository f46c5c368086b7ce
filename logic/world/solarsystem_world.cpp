#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/planet.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

// Objects by place

/// The object nearest to a place, of those that pass; the first of equals.
static auto* FindClosest(const auto& objects, LogicVector2 position, const auto& passes) {
  decltype(objects.Find(0)) closest = nullptr;
  int closestDistance = INT_MAX;
  for (auto& object : objects) {
    const int distance = LogicVector2::distanceSquared(object.m_position, position);
    if ((closest && distance >= closestDistance) || !passes(object)) continue;
    closest = &object;
    closestDistance = distance;
  }
  return closest;
}

LogicStaticObject* LogicSolarSystem::FindClosestStaticObject(
    LogicVector2 position, const std::function<bool(LogicStaticObject&)>& filter) const {
  return FindClosest(SortedStaticObjects, position, filter);
}

LogicCapitalShip* LogicSolarSystem::GetClosestShip(LogicVector2 position,
                                                   const std::function<bool(LogicCapitalShip&)>& filter) const {
  return FindClosest(SortedShips, position, filter);
}

bool LogicSolarSystem::IsAsteroidField(const LogicStaticObject& o) {
  return dynamic_cast<const LogicAsteroidField*>(&o) != nullptr;
}

LogicPlanet* LogicSolarSystem::GetHomePlanet() const {
  for (LogicStaticObject& object : SortedStaticObjects)
    if (auto* planet = dynamic_cast<LogicPlanet*>(&object)) return planet;
  return nullptr;
}

LogicStaticObject* LogicSolarSystem::GetSanctuaryTarget() const {
  if (const LogicShipProductionComponent* shipyard = GetOwnerPlayerShipyard())
    if (auto* planet = GetClosestStaticObject<LogicPlanet>(shipyard->GetOwner().m_position, OwnerPlayerId))
      return planet;
  return GetHomePlanet();
}

int LogicSolarSystem::GetClosestDistanceToPlanet(LogicVector2 testPos) const {
  const auto* planet = GetClosestStaticObject<LogicPlanet>(testPos);
  return planet ? LogicVector2::distance(testPos, planet->m_position) : INT_MAX;
}

int LogicSolarSystem::GetClosestDistanceToStaticObject(LogicVector2 testPos, int maxDistance) const {
  int distance = testPos.getLength();
  for (const LogicStaticObject& object : SortedStaticObjects) {
    const LogicVector2 offset = object.m_position - testPos;
    if (LogicMath::Abs(offset.x) <= maxDistance && LogicMath::Abs(offset.y) <= maxDistance)
      distance = std::min(distance, offset.getLength());
  }
  return distance;
}

bool LogicSolarSystem::ContainsName(int nameIdx) const {
  return std::ranges::any_of(HexGrid.Sectors, [=](const LogicSector& sector) {
    return std::ranges::any_of(sector.SortedPlanetsAndMoons.All(),
                               [=](const LogicStaticObject* o) { return o->m_originalNameDataIdx == nameIdx; });
  });
}

bool LogicSolarSystem::HasAsteroids() const {
  return std::ranges::any_of(HexGrid.Sectors, [](const LogicSector& s) { return s.SortedAsteroidFields.size() > 0; });
}

// The Korvath

bool LogicSolarSystem::HasKorvathPresence() const {
  return std::ranges::any_of(SortedShips.All(),
                             [](const LogicCapitalShip* s) { return s->OwnerPlayerId == 0 && !s->IsBlueStarBot(); }) ||
         std::ranges::any_of(SortedStaticObjects.All(), [](const LogicStaticObject* o) {
           return dynamic_cast<const LogicKorvathStation*>(o) != nullptr;
         });
}

void LogicSolarSystem::GetKorvathNumbers(int& numShips, int& numBases, const LogicSector* sector) const {
  const auto isThere = [&](const LogicGameObject& o) {
    return !sector || HexGrid.GetSectorAtPosition(o.m_position) == sector;
  };
  numShips = numBases = 0;
  for (const LogicCapitalShip& ship : SortedShips) numShips += ship.OwnerPlayerId == 0 && isThere(ship);
  for (const LogicStaticObject& object : SortedStaticObjects)
    numBases += dynamic_cast<const LogicKorvathStation*>(&object) && isThere(object);
}

int LogicSolarSystem::GetTotalNumKorvathShips() const {
  int ships = 0;
  for (const LogicSector& sector : HexGrid.Sectors)
    for (const LogicCapitalShip& ship : sector.SortedShips) ships += ship.OwnerPlayerId == 0;
  return ships;
}

void LogicSolarSystem::GetBomberCoverageStats(int& maxPlanetCoverage, int& maxStargateCoverage,
                                              int& totalBombers) const {
  maxPlanetCoverage = maxStargateCoverage = totalBombers = 0;
  for (const LogicSector& sector : HexGrid.Sectors) {
    totalBombers += sector.GetNumBombers();
    const bool hasBuildings = sector.SortedBuildings.size() > 0;
    if (!hasBuildings && sector.SortedPlanetsAndMoons.size() == 0) continue;
    int& coverage = hasBuildings ? maxStargateCoverage : maxPlanetCoverage;
    coverage = std::max(coverage, sector.GetTotalBomberCoverage(HexGrid));
  }
}

// Ships

LogicCapitalShip& LogicSolarSystem::SpawnShip(const LogicCapitalShipData& ship, LogicVector2 initialPosition,
                                              LogicStaticObject* moveTarget, int64_t ownerPlayerId, int upgradeLevel,
                                              int64_t allianceId) {
  auto made = std::make_unique<LogicCapitalShip>(&ship, true);
  made->SetOwnerPlayer(ownerPlayerId);
  made->m_allianceId = allianceId;
  made->m_position = initialPosition;
  LogicCapitalShip& spawned = AddFleet(std::move(made));
  if (spawned.AIHandler) spawned.AIHandler->PickNextDestination();
  if (moveTarget && spawned.GetWaypointTravelComponent()->AddWaypoint(moveTarget))
    spawned.GetWaypointTravelComponent()->StartTravel();
  if (upgradeLevel > 0) spawned.UpgradeToLevel(upgradeLevel);
  if (spawned.AIHandler) spawned.AIHandler->UpdateBindSector();
  return spawned;
}

void LogicSolarSystem::CheckForJumpingShips() {
  bool found = false;
  for (LogicCapitalShip& ship : SortedShips) found |= std::exchange(ship.PendingJump, false);
  if (found)
    LogicCallbacks::Instance->debug_error(
        "Found ships pending jumps. This is not expected, except after catastrophic failure.");
}

// The supernova

void LogicSolarSystem::ExplodeStar() {
  LogicStar* star = m_star;
  for (LogicCapitalShip& ship : SortedShips) {
    if (BlueStarStats && (ship.m_data == LogicDataTables::Instance->GetBattleship() ||
                          ship.m_data == LogicDataTables::Instance->GetBlueStarBot()))
      BlueStarStats->OnBattleshipLost(ship);
    if (ship.PendingJump || ship.TryOutgoingGateJump()) continue;
    if (ship.GetSanctuary()) ship.DestroyFromCombat();
    else DestroyInSupernova(ship);
  }
  for (LogicStaticObject& object : SortedStaticObjects) RemoveGameObject(object);
  for (LogicProjectile& projectile : SortedProjectiles) RemoveGameObject(projectile);
  for (auto& newborn : std::exchange(m_lstObjectsToAddAtEndOfTick, {})) {
    Unregister(*newborn);
    m_lstRemovedObjects.push_back(std::move(newborn));
  }
  for (LogicSector& sector : HexGrid.Sectors) sector.ClearAllObjectsExceptJumpingShips();
  LogicCallbacks::Instance->onSolarSystemExploded(*this);
  if (!IsSimulatingForReal() || !Listener) return;
  LogicStar* current = std::exchange(m_star, star);
  Listener->OnStarWentSupernova(*this);
  m_star = current;
}

void LogicSolarSystem::DestroyInSupernova(LogicCapitalShip& ship) {
  if (ship.OwnerPlayerId != 0) {
    if (IsSimulatingForReal() && Listener) Listener->OnShipDestroyed(ship, true);
    UnregisterShipForPlayer(ship.OwnerPlayerId, *ship.GetCapitalShipData(), ship.GetShipCRValueForBlueStar(false));
    ship.RemoveFromWSLeaderboards();
  }
  ship.DestroyModules();
  SortedShips.Remove(ship.ObjectID);
  RemoveGameObject(ship);
}

// Crystals that come once a day

LogicPlanet* LogicSolarSystem::SetCrystalPackShipments(int numDays) {
  const std::string line =
      Format("LogicSolarSystem.SetCrystalPackShipments {0} days, ssid={1}, previous={2}, next tick={3}",
             {ToText(numDays), ToText(SolarSystemID), ToText(m_crystalPackShipmentsRemaining),
              ToText(m_nextCrystalPackShipmentTickCounter)});
  if (m_crystalPackShipmentsRemaining < 0) {
    if (LogicConfig::IsServer) LogicCallbacks::Instance->debug_error(line);
    m_crystalPackShipmentsRemaining = 0;
  } else if (LogicConfig::IsServer) {
    LogicCallbacks::Instance->debug_logMessage(line);
  }
  m_crystalPackShipmentsRemaining += numDays;
  if (m_nextCrystalPackShipmentTickCounter != 0 || !m_tradeJobManager->CanAddCrystalShipment()) return nullptr;
  m_nextCrystalPackShipmentTickCounter = LogicTime::TicksPerDay;
  return AwardCrystalPackShipment();
}

/// What is due waits until the player has a planet for it.
void LogicSolarSystem::ProgressCrystalPackShipments(int numTicks) {
  int& counter = m_nextCrystalPackShipmentTickCounter;
  if (m_crystalPackShipmentsRemaining < 1) {
    counter = 0;
    return;
  }
  counter -= numTicks;
  if (counter >= 0) return;
  if (!m_tradeJobManager->CanAddCrystalShipment()) {
    counter = 0;
    return;
  }
  const int daysEnded = -counter / LogicTime::TicksPerDay + 1;
  counter += daysEnded * LogicTime::TicksPerDay;
  for (int i = 0; i < daysEnded; ++i) AwardCrystalPackShipment();
}

LogicPlanet* LogicSolarSystem::AwardCrystalPackShipment() {
  if (--m_crystalPackShipmentsRemaining < 0) {
    m_crystalPackShipmentsRemaining = 0;
    return nullptr;
  }
  if (IsSimulatingForReal())
    LogicCallbacks::Instance->LogDebugFormat(
        "Solar system {0} trying to award crystal pack shipment, m_crystalPackShipmentsRemaining = {1}", SolarSystemID,
        m_crystalPackShipmentsRemaining);
  return m_tradeJobManager->AddCrystalShipment();
}

// The log

void LogicSolarSystem::AddLogEntry(LogicStarSystemLogEntry entry) {
  if (!IsSimulatingForReal()) return;
  if (!SystemLog.empty() && int(SystemLog.size()) >= Globals().MaxStarSystemLogEntries)
    SystemLog.erase(SystemLog.begin());
  entry.Timestamp = GetFastForwardAwareTimestamp();
  SystemLog.push_back(entry);
  LogicCallbacks::Instance->OnLogEntryAdded(SystemLog.back());
}
