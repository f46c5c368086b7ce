/*
 * Steers a ship that bombards the surroundings of its bound sector. Each timed update first
 * handles movement, which brings the ship back to that sector or picks a place there far from the
 * players' ships, and then firing. A volley sends a rocket towards one object per player with a
 * suitable ship, and in a Blue Star with bots also one per bot ship found nearby. The weapon
 * module found when the object id is assigned holds the cooldown that spaces the volleys, so
 * without it nothing is fired.
 */
#include "logic/ships/ai/bomber.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/bluestar.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuildingdata.h"

void LogicBomberAIHandler::OnObjectIDAssigned(int objectId) {
  m_weapon = m_fleet.GetWeaponModule();
  LogicTimedAIHandler::OnObjectIDAssigned(objectId);
}

void LogicBomberAIHandler::SupressWeapon(int ticks) {
  // The ticks are added to what is left, so calls pile up: 50 remaining and 100 more make 150.
  // UpdateFiring holds its fire until the timer is below 1.
  if (m_weapon) m_weapon->ActivateCooldownTimer += ticks;
}

void LogicBomberAIHandler::Update() {
  UpdateMovement();
  UpdateFiring();
}

LogicSector* LogicBomberAIHandler::GetCenterSectorToFireAt() const {
  const LogicVector2 bound = GetBoundSectorCoords();
  // The result is null if the coordinates are not on the grid, and callers must check for it. An
  // OwnerSector of 0 leads to the sector in the middle.
  return m_fleet.m_solarSystem->HexGrid.GetSector(bound.x, bound.y);
}

bool LogicBomberAIHandler::client_CanLaunchRocketAgainstShipAtPosition(const LogicCapitalShip& ship,
                                                                       const LogicStaticObject& targetObject) const {
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  const LogicSector* center = GetCenterSectorToFireAt();
  if (!center || !LogicCombatManager::CheckCombatHostility(system, ship, m_fleet)) return false;
  // What counts is the sector of the object's dock position, not the one the ship is in now.
  const LogicSector* target = system.HexGrid.GetSectorAtPosition(targetObject.GetDockPosition(0));
  // A distance below 2 takes in the bound sector and the ring around it, which is also where a
  // volley looks for ships.
  return target && target->DistanceFrom(*center) < 2;
}

// Movement

void LogicBomberAIHandler::UpdateMovement() {
  const LogicWaypointTravelComponent& travel = *m_fleet.GetWaypointTravelComponent();
  // A trip under way or about to begin is finished before a new place is chosen.
  if (travel.IsTravelling() || travel.IsPreparingToDepart()) return;
  const LogicSector* sector = m_fleet.m_sector;
  // Away from its sector, the ship just heads back; a place within the sector is chosen on a later
  // update.
  if (!sector || sector != GetCenterSectorToFireAt()) return ReturnToBoundSector();
  const LogicStaticObject* best = nullptr;
  // A place must score above 0 to be chosen. With no player's ship in the sector all score 0, best
  // stays null and MoveTo leaves the ship where it is.
  int bestScore = 0;
  const auto consider = [&](const auto& objects) {
    for (const LogicStaticObject& candidate : objects) {
      const int score = GetMoveScore(candidate, *sector);
      if (score <= bestScore) continue;
      best = &candidate;
      bestScore = score;
    }
  };
  consider(sector->SortedAsteroidFields);
  consider(sector->SortedPlanetsAndMoons);
  MoveTo(best);
}

int LogicBomberAIHandler::GetMoveScore(const LogicStaticObject& dest, const LogicSector& sector) const {
  int score = 0;
  for (const LogicCapitalShip& ship : sector.SortedShips)
    if (ship.OwnerPlayerId != 0) score += LogicVector2::distance(dest.m_position, ship.GetBasePosition());
  return score;
}

// Rockets

void LogicBomberAIHandler::UpdateFiring() {
  const LogicSector* center = GetCenterSectorToFireAt();
  if (m_fleet.IsDisabled() || m_fleet.SupressTicks > 0 || !center) return;
  if (!m_weapon || m_weapon->ActivateCooldownTimer >= 1 || !m_weapon->m_data->Projectile) return;
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  const std::vector<int64_t> players = GetPlayersToFireAt(*center);
  // Elsewhere an empty list does not end the volley, as there may still be bots to fire at.
  if (players.empty() && system.IsWhiteStar()) return;

  // Counts rockets launched, not targets tried, so a player without a target leaves no gap in the
  // formation.
  int launchIndex = 0;
  const auto fireAt = [&](const LogicStaticObject* destination) {
    if (destination) FireProjectileAt(*destination, launchIndex++);
  };
  for (const int64_t player : players)
    if (player != 0) fireAt(GetTargetForPlayer(player, *center));
  if (system.BlueStarStats && system.BlueStarStats->NumBots != 0) {
    const auto fireAtBots = [&](const LogicSector& sector) {
      // Bots are served by ship, not by owner: two bot ships in reach draw two rockets.
      for (const LogicCapitalShip& ship : sector.SortedShips)
        if (ship.IsBlueStarBot()) fireAt(GetFireTargetForShip(m_fleet, ship, *center, INT_MAX));
    };
    fireAtBots(*center);
    for (const LogicSector* neighbour : system.HexGrid.GetNeighbours(*center)) fireAtBots(*neighbour);
  }
  // One activation covers the whole volley. If nothing was launched the module is not activated,
  // and the next update can try again.
  if (launchIndex > 0) m_weapon->StartModuleActivation(nullptr);
}

/// Those with access to the star. In a white star they are many: there only those whose ships are near.
std::vector<int64_t> LogicBomberAIHandler::GetPlayersToFireAt(const LogicSector& center) const {
  const LogicSolarSystem& system = *m_fleet.m_solarSystem;
  if (!system.IsWhiteStar()) return system.PlayersWithAccess;
  std::vector<int64_t> players;
  const auto addPlayersIn = [&](const LogicSector& sector) {
    // A player is listed once however many ships are near, and so draws one rocket per volley.
    for (const LogicCapitalShip& ship : sector.SortedShips)
      if (ship.OwnerPlayerId != 0 && std::ranges::find(players, ship.OwnerPlayerId) == players.end())
        players.push_back(ship.OwnerPlayerId);
  };
  addPlayersIn(center);
  for (const LogicSector* neighbour : system.HexGrid.GetNeighbours(center)) addPlayersIn(*neighbour);
  return players;
}

LogicStaticObject* LogicBomberAIHandler::GetTargetForPlayer(int64_t playerId, const LogicSector& firingCell) const {
  int distance = INT_MAX;
  const LogicCapitalShip* target = GetClosestPlayerShipInSector(firingCell, playerId, distance);
  // The neighbours are searched just when the firing sector holds no suitable ship, even if one
  // next door is closer. The distance carries over between them, so a later sector wins only with
  // a nearer ship.
  if (!target)
    for (const LogicSector* neighbour : m_fleet.m_solarSystem->HexGrid.GetNeighbours(firingCell))
      if (const LogicCapitalShip* closer = GetClosestPlayerShipInSector(*neighbour, playerId, distance))
        target = closer;
  return target ? GetFireTargetForShip(m_fleet, *target, firingCell, INT_MAX) : nullptr;
}

// maxDistanceSq is both limit and result, as a squared distance from the bomber. It shrinks with
// each nearer ship, and stays as it was when null is returned. Of two ships equally far, the first
// in the list wins.
LogicCapitalShip* LogicBomberAIHandler::GetClosestPlayerShipInSector(const LogicSector& sector, int64_t playerId,
                                                                     int& maxDistanceSq) const {
  LogicCapitalShip* closest = nullptr;
  for (LogicCapitalShip& ship : sector.SortedShips) {
    if (ship.OwnerPlayerId != playerId || ship.IsStealthed()) continue;
    const LogicStaticObject* docked = ship.GetDockedObject();
    // Ships docked at a stargate are spared. The test of m_data keeps an object without a data row
    // from matching if the stargate lookup gives null.
    if (docked && docked->m_data && docked->m_data == LogicDataTables::Instance->GetStargate()) continue;
    const int distance = LogicVector2::distanceSquared(ship.GetBasePosition(), m_fleet.GetBasePosition());
    if (distance >= maxDistanceSq) continue;
    closest = &ship;
    maxDistanceSq = distance;
  }
  return closest;
}

LogicStaticObject* LogicBomberAIHandler::GetFireTargetForShip(const LogicCapitalShip& firingShip,
                                                              const LogicCapitalShip& targetShip,
                                                              const LogicSector& firingCell, int maxDistSq) {
  // A docked ship is hit through the object it is docked at, without regard to maxDistSq or the
  // firing sector.
  if (LogicStaticObject* docked = targetShip.GetDockedObject()) return docked;
  int distance = INT_MAX;
  const LogicVector2 position = targetShip.GetBasePosition();
  LogicStaticObject* closest = firingCell.GetClosestStaticObjectWithinMaxDistance(position, maxDistSq, distance);
  // This relies on the search giving null unless it beats the distance passed in; otherwise the
  // last neighbour would replace a nearer object.
  for (const LogicSector* neighbour : firingShip.m_solarSystem->HexGrid.GetNeighbours(firingCell))
    if (LogicStaticObject* closer = neighbour->GetClosestStaticObjectWithinMaxDistance(position, maxDistSq, distance))
      closest = closer;
  return closest;
}

/// The rockets of a volley leave in pairs, left and right, each pair ahead of the one before.
void LogicBomberAIHandler::FireProjectileAt(const LogicStaticObject& destination, int launchIndex) {
  auto made = std::make_unique<LogicProjectile>(nullptr, true);
  made->OwnerPlayerId = m_fleet.OwnerPlayerId;
  made->OwnerShipId = m_fleet.ObjectID;
  made->m_allianceId = m_fleet.m_allianceId;
  made->Initialize(*m_weapon->m_data->Projectile, m_weapon->FixedUpgradeLevel, m_fleet.OwnerPlayerId);

  const LogicVector2 offset = Globals().BomberLaunchOffsetV;
  const LogicVector2 way = destination.m_position - m_fleet.GetBasePosition();
  // Even indexes go to one side of the flight path and odd ones to the other. With an offset of
  // 20, 50 and a way of 0, 100, index 3 is in pair 1 and starts at 20, 50 from the bomber, while
  // index 0 starts at -20, 0.
  LogicVector2 forward = way, side = launchIndex % 2 ? LogicVector2{way.y, -way.x} : LogicVector2{-way.y, way.x};
  // The first pair needs no step forward. Where Normalize fails, the offset is dropped rather than
  // left at the full length of the way.
  if (launchIndex < 2 || !forward.Normalize(offset.y)) forward = {};
  if (!side.Normalize(offset.x)) side = {};
  const int pair = launchIndex / 2;
  made->m_position = m_fleet.GetBasePosition() + LogicVector2{forward.x * pair, forward.y * pair} + side;
  // The solar system takes over the projectile here and made is empty afterwards, so the waypoint
  // is set through the returned reference.
  LogicProjectile& projectile = m_fleet.m_solarSystem->AddProjectile(std::move(made));
  projectile.GetWaypointTravelComponent()->AddWaypoint(&destination, LogicWaypoint::NoDockOffset);
}

void LogicBomberAIHandler::Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) {
  LogicTimedAIHandler::Fields(f, data);
  // The base class already uses IntParam1 of this record for the countdown, so the sector goes
  // into a field of its own.
  f(OwnerSector, data.LongParam);
}
