/*
 * Moves ships by teleport, leap or random jump, and puts projectiles, drones and asteroid fields
 * into the system. The moves pick a static object as landing place and leave the actual jump to
 * the travel component; leaps and random jumps break the ship's bond before that. New objects are
 * built here and then handed over to the solar system, which owns them from then on. Random
 * choices draw from a LogicRandom, so the order of the draws is part of the result.
 */
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/core/time.h"
#include "logic/missions/bluestar.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/planet.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/star.h"

/// To an object, or to where it was when the preparation began.
void LogicModule::TeleportTo(LogicStaticObject* target) {
  // Modules that go to a trade station come through here too, but don't count for this goal.
  if (m_data->IsTeleport) m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::UseTeleport, 1);
  LogicWaypointTravelComponent& travel = *m_fleet.GetWaypointTravelComponent();
  if (target) return travel.TeleportTo(target);
  // Zero stands for no stored position. It is set again after use, so a later activation can't
  // jump to an old place.
  if (ActivationPosition == LogicVector2::Zero) return;
  travel.TeleportToEmptySpace(ActivationPosition);
  ActivationPosition = {};
}

/// Where most shipments wait, and of equals the farthest.
LogicPlanet* LogicModule::GetDispatchTarget() const {
  LogicPlanet* best = nullptr;
  size_t most = 0;
  int farthest = 0;
  for (const LogicSector& sector : m_fleet.m_solarSystem->HexGrid.Sectors)
    for (LogicStaticObject& object : sector.SortedPlanetsAndMoons) {
      auto* planet = dynamic_cast<LogicPlanet*>(&object);
      const size_t waiting = planet ? planet->m_lstTradeJobs.size() : 0;
      // Objects that aren't planets count as having nothing waiting. If no planet has a shipment,
      // the result is null.
      if (waiting == 0 || waiting < most) continue;
      const int distance = LogicVector2::distance(m_fleet.m_position, planet->m_position);
      // With 3 shipments at distance 500, 5 at 200 and 5 at 900, the last one wins: more shipments
      // come first, and distance settles only a tie.
      if (waiting == most && distance <= farthest) continue;
      best = planet;
      most = waiting;
      farthest = distance;
    }
  return best;
}

// Leaps into a fight

LogicCapitalShip* LogicModule::GetLeapShipTarget(const LogicCapitalShip& ship) {
  LogicCapitalShip* closest = nullptr;
  int closestDistance = INT_MAX;
  for (LogicCapitalShip& other : ship.m_solarSystem->SortedShips) {
    // Squared distances are enough to compare. Of two ships equally far away, the earlier one in
    // SortedShips stays.
    const int distance = LogicVector2::distanceSquared(ship.m_position, other.m_position);
    if (&other == &ship || (closest && distance >= closestDistance) || !other.IsValidLeapTarget() ||
        LogicCombatManager::CheckCombatHostility(*ship.m_solarSystem, ship, other))
      continue;
    closest = &other;
    closestDistance = distance;
  }
  return closest;
}

LogicStaticObject* LogicModule::GetLeapStaticObjectTarget(const LogicCapitalShip& leapTarget) {
  if (LogicStaticObject* docked = leapTarget.GetDockedObject()) return docked;
  const LogicSolarSystem& system = *leapTarget.m_solarSystem;
  // The star is left out as a landing place by its id; -1 is passed where the system has none.
  return system.GetClosestStaticObject(leapTarget.GetBasePosition(), LogicSolarSystem::AnyOwner,
                                       system.m_star ? system.m_star->ObjectID : -1);
}

void LogicModule::Leap(LogicGameObject* target) {
  // Without a ship as target, or without a place to land near it, nobody moves or is disabled, yet
  // the listener still hears that the module has ended.
  auto* ship = dynamic_cast<LogicCapitalShip*>(target);
  if (LogicStaticObject* landing = ship ? GetLeapStaticObjectTarget(*ship) : nullptr) {
    if (m_fleet.Listener) m_fleet.Listener->OnStartedTravellingOnWarpLane();
    BreakBondOfOwner(Globals().LeapBreaksBond);
    m_fleet.GetWaypointTravelComponent()->TeleportTo(landing);
    // The leap costs both sides: the ship leapt to and the one leaping are disabled for the same
    // whole seconds.
    ship->DisableFor(GetEffectDurationx10() / 10);
    m_fleet.DisableFor(GetEffectDurationx10() / 10);
  }
  if (m_fleet.Listener) m_fleet.Listener->OnModuleDeactivated(*this);
}

void LogicModule::DoTeleportToRandomSector() {
  LogicSolarSystem& system = *m_fleet.m_solarSystem;
  // A preview doesn't draw a destination. It marks the ship as unpredictable and goes no further.
  if (system.client_FuturePreviewMode) {
    m_fleet.SetClientUnpredictableMode();
    m_fleet.DestroyModules();
    return BreakBondOfOwner(Globals().DestinyBreaksBond);
  }

  std::vector<LogicSector*> sectors;
  system.HexGrid.CopyAllValidRandomTeleportSectorsToList(sectors, m_fleet.m_sector);
  LogicRandom rng = system.CreateNewRandom();
  // With no other sector to choose from, the ship's own one is used. That may be null too, which
  // ends in the error below.
  const LogicSector* sector = sectors.empty() ? m_fleet.m_sector : sectors[size_t(rng.Next(int(sectors.size())))];
  if (!sector)
    return LogicCallbacks::Instance->debug_error(
        Text("Cannot find valid random teleport sector, SSID=", system.SolarSystemID));
  // Continues with the generator that chose the sector, so an additional draw in between would
  // change the landing place.
  const LogicVector2 position =
      sector->GetRandomPositionInSector(sector->GetCenterPosition(system.HexGrid), system.HexGrid, rng, 0);
  const int radius = system.IsBlueStar() ? system.BlueStarStats->CurrentKillRadius : 0;
  LogicStaticObject* destination = system.GetClosestStaticObject<LogicStaticObject>(
      position, LogicSolarSystem::AnyOwner, 0, false, nullptr, [&](LogicStaticObject& object) {
        return !system.IsBlueStar() || !object.IsDockPointOutsideBlueStarKillzone(radius * radius);
      });

  if (m_fleet.Listener) m_fleet.Listener->OnStartedTravellingOnWarpLane();
  BreakBondOfOwner(Globals().DestinyBreaksBond);
  // Without a destination the ship stays where it is, but the bond is already broken and the
  // disabling below still applies.
  if (destination) m_fleet.GetWaypointTravelComponent()->TeleportTo(destination);
  if (const int seconds = Globals().DestinyDisableTimes.at(system.IsWhiteStar()); seconds > 0)
    m_fleet.DisableFor(seconds);
  if (system.IsRedStar() && !m_fleet.GetSanctuary())
    m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::UseDestinyNoSanct, 1, system.SolarSystemGenLevel);
}

// New objects

void LogicModule::LaunchProjectile(LogicStaticObject& target) {
  auto made = std::make_unique<LogicProjectile>(nullptr, true);
  made->OwnerPlayerId = m_fleet.OwnerPlayerId;
  made->OwnerShipId = m_fleet.ObjectID;
  made->m_allianceId = m_fleet.m_allianceId;
  made->Initialize(*m_data->Projectile, FixedUpgradeLevel, m_fleet.OwnerPlayerId);
  made->m_position = m_fleet.GetBasePosition();
  // The move leaves the local pointer empty, so the returned reference is what has to be used
  // afterwards.
  LogicProjectile& projectile = m_fleet.m_solarSystem->AddProjectile(std::move(made));
  projectile.GetWaypointTravelComponent()->AddWaypoint(&target, LogicWaypoint::NoDockOffset);
}

void LogicModule::SpawnDrone(LogicStaticObject* target) {
  LogicSolarSystem& system = *m_fleet.m_solarSystem;
  // A ship index outside the table throws here, before anything has been spawned.
  const LogicCapitalShipData& row = LogicDataTables::Instance->m_lstShipData.at(size_t(m_data->SpawnedShip));
  LogicCapitalShip& drone = system.SpawnShip(row, m_fleet.GetBasePosition(), target, m_fleet.OwnerPlayerId,
                                             FixedUpgradeLevel, m_fleet.m_allianceId);
  drone.m_droneLifetimeTicks = drone.m_droneMaxLifeInTicks =
      m_data->GetSpawnLifetime(system.IsWhiteStar(), FixedUpgradeLevel) * LogicTime::TicksPerSecond;
  // The first level decides whether the drone's own capacity is replaced. The cast keeps 8 bits,
  // so the column has to stay within 0 to 255, as does the shipment bonus below.
  if (m_data->SpawnCapacity[0] != 0) drone.m_customShipmentCapacity = uint8_t(m_data->SpawnCapacity[FixedUpgradeLevel]);
  if (m_data->DroneShipmentBonus[0] != 0)
    drone.m_droneShipmentBonus = uint8_t(m_data->DroneShipmentBonus[FixedUpgradeLevel]);
}

static bool IsFarEnough(const LogicSector& sector, LogicVector2 position) {
  const LogicGlobals& g = Globals();
  // All four distances must be strictly greater than their minimum; asteroid fields and stations
  // share one.
  return sector.GetMinDistance(sector.SortedAsteroidFields, position) > g.MinDistanceBetweenAsteroids &&
         sector.GetMinDistance(sector.SortedPlanetsAndMoons, position) > g.MinDistanceBetweenPlanetsAndAsteroids &&
         sector.GetMinDistance(sector.SortedKorvathStations, position) > g.MinDistanceBetweenAsteroids &&
         sector.GetMinDistance(sector.SortedBuildings, position) > g.MinDistanceBetweenBuildingsAndAsteroids;
}

/// Each field gets 20 tries to find its place.
void LogicModule::DoSpawnNewAsteroids() {
  LogicSector* sector = m_fleet.m_sector;
  if (!sector) return;
  LogicSolarSystem& system = *m_fleet.m_solarSystem;
  const int numFields = int(sector->SortedAsteroidFields.size());
  // If a level allows 3 and a sector holds at most 6, four existing fields leave room for 2. In a
  // fuller sector the number is 0 or negative and the loop doesn't run.
  const int numNew =
      LogicMath::Min(m_data->MaxNewAsteroids[FixedUpgradeLevel], Globals().MaxAsteroidsInSector - numFields);
  // The seed depends on ship, system, sector and number of fields, so equal states give equal
  // places. As the number grows with new fields, the next use starts from another seed.
  LogicRandom rng(m_fleet.ObjectID + FoldId(system.SolarSystemID) + 25 * sector->r + 13 * sector->q + numFields);
  const LogicVector2 center = sector->GetCenterPosition(system.HexGrid);
  int numCreated = 0;
  for (int i = 0; i < numNew; ++i)
    for (int tries = 0; tries < 20; ++tries) {
      const LogicVector2 position = sector->GetRandomPositionInSector(center, system.HexGrid, rng, 200);
      if (!IsFarEnough(*sector, position)) continue;
      auto field = std::make_unique<LogicAsteroidField>();
      field->SetIntegerHydrogenAmount(m_data->HydroPerNewAsteroid[FixedUpgradeLevel]);
      field->m_position = position;
      system.AddStaticObject(std::move(field));
      LogicCallbacks::Instance->PlayEffectAtPosition(position, m_data->ActivateFX);
      ++numCreated;
      // Ends the tries for this field. One that finds no place in 20 is left out, so fewer fields
      // than planned may appear.
      break;
    }
  // If no field found a place, neither the goal nor the sector's cooldown is touched.
  if (numCreated == 0) return;
  m_fleet.UpdatePlayerGoal(m_fleet.OwnerPlayerId, PlayerGoalType::UseGenesis, numCreated);
  sector->GenesisTicksRemaining = Globals().SectorGenesisCooldownSeconds * LogicTime::TicksPerSecond;
}
