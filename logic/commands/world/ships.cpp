/*
 * Checks, prices and carries out the orders that players give to ships and rockets: to travel, to
 * take back or hasten a departure, to redirect a rocket, to scrap a ship. The orders hold ids
 * instead of pointers, and each step looks the objects up again. The check for the solar system
 * has to come right before the execution, which follows its pointers untested and, for a move,
 * uses the price and the stop positions that the check has left in the command. Cancelling works
 * in two steps: the execution changes the route and notes the refund, then the step for the player
 * pays it out.
 */
#include "logic/commands/world/ships.h"

#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/lanes/warplanepathfinding.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/projectile.h"
#include "logic/world/projectiledata.h"
#include "logic/world/sectordata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"

// Waypoints alone do not count: the ship must also be flying or about to. The price and the check
// for empty sectors both ask here, so that they measure a new leg from the same point.
static bool HasRoute(const LogicWaypointTravelComponent& travel) {
  return (travel.IsTravelling() || travel.IsPreparingToDepart()) && !travel.m_waypoints.empty();
}

// Prices

int LogicSetStaticObjectWaypointCommand::GetFuelUsePer5000Distance(const LogicCapitalShip& ship, bool forNextLevel) {
  // The bool adds 0 or 1. At the highest level it adds nothing, so the index stays within the
  // table and the next level costs the same as the present one.
  const int level = ship.ShipUpgradeLevel + (forNextLevel && !ship.IsAtMaxLevel());
  int use = ship.GetCapitalShipData()->FuelUsePer5000Distance[level], percent = 0;
  for (const LogicModule& module : ship.GetModules()) {
    if (module.IsUnderInstallation()) continue;
    const int increase = module.m_data->FuelUseIncrease[module.FixedUpgradeLevel];
    // With the global set, the increase of such a module is a percentage on the whole instead of a
    // summand. It is applied after the loop, so the order of the modules does not change the
    // result. Ship 40, another module 10, this one 50: percent is 150, and (40 + 10) * 150 / 100 =
    // 75.
    if (module.m_data->JumpToSafety && Globals().SanctuaryHydroCostPct) percent = increase + 100;
    else use += increase;
  }
  return percent > 0 ? use * percent / 100 : use;
}

bool LogicSetStaticObjectWaypointCommand::GetFuelCostFromCustomOrigin(const LogicCapitalShip& ship, LogicVector2 origin,
                                                                      const LogicStaticObject* originObject,
                                                                      const LogicStaticObject& targetObject,
                                                                      uint8_t targetDockAngle, int& outValue,
                                                                      bool capLow) {
  // A leg along an active warp lane is free, and counts as priced. This comes before the distance,
  // so the minimum of 1 below does not touch it.
  if (originObject && LogicWaypointTravelComponent::IsActiveWarpLaneSegment(originObject->ObjectID, &targetObject)) {
    outValue = 0;
    return true;
  }
  const int distance = LogicVector2::distance(origin, targetObject.GetDockPosition(targetDockAngle));
  if (distance < 1) return false;
  // Multiplying first keeps the fraction until the end. At a use of 30, a distance of 12000 costs
  // 360000 / 5000 = 72. A distance of 100 gives 3000 / 5000 = 0, which capLow raises to 1; without
  // capLow it stays 0.
  outValue = LogicMath::Max(distance * GetFuelUsePer5000Distance(ship, false) / 5000, capLow ? 1 : INT_MIN);
  return true;
}

bool LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(const LogicCapitalShip& ship,
                                                                                  const LogicStaticObject& newWaypoint,
                                                                                  uint8_t newWaypointDockAngle,
                                                                                  int& outValue) {
  const LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
  LogicVector2 origin = ship.GetBasePosition();
  const LogicStaticObject* originObject = nullptr;
  // There are three origins. A ship with a route starts from the end of its last leg. One that
  // stands still starts from where it is, and its docked object may open a warp lane. One that is
  // under way without waypoints starts from its position with no object, so no lane can make the
  // leg free.
  if (HasRoute(travel)) {
    origin = travel.m_waypoints.back().FinalPosition();
    originObject = ship.m_solarSystem->GetStaticObjectByObjectId(travel.m_waypoints.back().FinalWaypointObjectId());
  } else if (!travel.IsTravelling() && !travel.IsPreparingToDepart()) {
    originObject = ship.GetDockedObject();
  }
  return GetFuelCostFromCustomOrigin(ship, origin, originObject, newWaypoint, newWaypointDockAngle, outValue, true);
}

// Routes through empty sectors

bool LogicSetStaticObjectWaypointCommand::PassesThroughEmptySector(const LogicSolarSystem& ss, LogicVector2 origin,
                                                                   LogicVector2 destination) {
  // The question is asked for player 0 and not for the one who gives the order, so the answer is
  // the same whoever sends the ship.
  return ss.HexGrid.HasSectorOnWay(origin, destination,
                                   [](const LogicSector& sector) { return !sector.IsVisibleByPlayer(0); });
}

// Orders to travel

LogicSetStaticObjectWaypointCommand::LogicSetStaticObjectWaypointCommand(const LogicCapitalShip& ship,
                                                                         const LogicStaticObject& so, int fuelCost)
    : m_fleetId(ship.ObjectID), m_staticObjectId(so.ObjectID) {
  m_fuelCost = fuelCost;
}

bool LogicSetStaticObjectWaypointCommand::IsValidCommandForTutorialStep(const LogicTutorialStepData& step,
                                                                        LogicSolarSystem&) {
  return !step.DisableMovement;
}

/// A move that could not be paid is refused by all machines together, so the answer travels with it.
bool LogicSetStaticObjectWaypointCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  // The result is stored instead of returned. IsValidCommandForSolarSystem reads it first and
  // refuses there, and Io carries it along with the order.
  m_passedPlayerValidation = LogicFuelCostCommand::IsValidCommandForPlayer(player);
  return true;
}

/// Some sectors of red stars let nobody out.
static bool MayLeaveSector(const LogicCapitalShip& ship, const LogicStaticObject& target) {
  const LogicHexGridMap& grid = ship.m_solarSystem->HexGrid;
  const LogicSector* sector = grid.GetSectorAtPosition(ship.GetBasePosition());
  // The index -1 stands for a sector without a data row, and must be sorted out before the table
  // is read below.
  if (!ship.m_solarSystem->IsRedStar() || !sector || sector->SectorDataIndex == -1) return true;
  const auto& rows = LogicDataTables::Instance->m_lstRedStarSectors;
  // Both lookups go to the same grid, so comparing pointers tells whether the target lies in the
  // ship's own sector. Moves within a closed sector stay allowed.
  return !rows[size_t(sector->SectorDataIndex)].DisableMoveOutsideSector ||
         grid.GetSectorAtPosition(target.m_position) == sector;
}

// Looks at the ship first and then at the target, which must be found before its position is used.
// A caller that gets true may rely on the target being there, and on its not being the star.
bool LogicSetStaticObjectWaypointCommand::CheckValidity_WaypointIndependent(const LogicCapitalShip& ship,
                                                                            int64_t playerId) {
  const LogicSolarSystem& ss = *ship.m_solarSystem;
  if (ship.GetCapitalShipData()->IsDrone || ship.PendingJump || ship.OwnerPlayerId != playerId ||
      ship.GetModuleInPrep(true))
    return Refuse();
  if (ship.GetWaypointTravelComponent()->IsBeingPulled()) return Refuse("TID_CMD_FAIL_CANTMOVE_BOND");
  const LogicStaticObject* target = ss.GetStaticObjectByObjectId(m_staticObjectId);
  if (!target) return Refuse();
  if (target == ss.m_star) return Refuse("TID_CMD_FAIL_CANNOT_MOVE_TO_STAR");
  if (!ss.HexGrid.IsPointVisibleByPlayer(playerId, target->GetBasePosition()))
    return Refuse("TID_CMD_CANT_SEND_SHIP_OUTSIDE_FOW");
  if (ship.IsInstallingModule()) return Refuse("TID_CANNOT_MOVE_SHIPS_UNDER_UPGRADE");
  return MayLeaveSector(ship, *target) || Refuse("TID_CANNOT_MOVE_ACROSS_SECTORS_HERE");
}

bool LogicSetStaticObjectWaypointCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  // This is where an order that failed the player's check ends, on every machine that received the
  // flag.
  if (!m_passedPlayerValidation) return Refuse();
  LogicWarpLanePathfinding::Path path;
  // The same order may be checked more than once. Without this, each check would append its
  // positions to those of the last, and they would no longer match the ids one to one.
  cached_compositeWaypointPositions.clear();
  if (compositeWaypoints) {
    // A list that is present must have at least one stop, and must end at the very object the
    // order names, since later steps use both as the destination.
    if (compositeWaypoints->empty() || compositeWaypoints->back() != m_staticObjectId || !ss.IsYellowStar())
      return Refuse();
    for (const int id : *compositeWaypoints) {
      LogicStaticObject* stop = ss.GetStaticObjectByObjectId(id);
      if (!stop || stop == ss.m_star) return Refuse();
      path.push_back(stop);
      cached_compositeWaypointPositions.push_back(stop->GetDockPosition(0));
    }
  }
  LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(m_fleetId);
  if (!ship) return Refuse();
  if (!CheckValidity_WaypointIndependent(*ship, playerId)) return false;

  const LogicWaypointTravelComponent& travel = *ship->GetWaypointTravelComponent();
  // A route that already ends at the target is refused, since the new leg would have no length.
  // The target may still occur earlier in the route: after A, B a further A passes this test.
  const bool endsThere =
      !travel.m_waypoints.empty() && travel.m_waypoints.back().FinalWaypointObjectId() == m_staticObjectId;
  if (endsThere || !travel.HasRoomForMoreWaypoints() || m_staticObjectId == ship->DockedObjectID()) return Refuse();
  // Needs no test for null: CheckValidity_WaypointIndependent has already found the object.
  const LogicStaticObject& target = *ss.GetStaticObjectByObjectId(m_staticObjectId);
  const LogicVector2 origin = HasRoute(travel) ? travel.m_waypoints.back().FinalPosition() : ship->GetBasePosition();
  // Without stops the straight line from the end of the route is tested, otherwise the path from
  // stop to stop.
  if (path.empty() ? PassesThroughEmptySector(ss, origin, target.GetDockPosition(0))
                   : LogicWarpLanePathfinding::PassesThroughEmptySector(ss, path))
    return Refuse("TID_CMD_ROUTE_EMPTY_SECTOR");
  // The price function leaves its output alone for a leg without length, so an earlier check's
  // price would remain here without the reset.
  m_cachedFuelCost = 0;
  if (path.empty()) GetFuelCost_FromEndOfRouteToNewWaypoint(*ship, target, 0, m_cachedFuelCost);
  else m_cachedFuelCost = LogicWarpLanePathfinding::CalculateFuelUseForPath(*ship, path, -1);
  // The order carries the price that its sender saw. If it was made at 72 and the leg now costs
  // 80, it is refused instead of charging another sum. The preview of the future lets the
  // difference pass.
  return m_cachedFuelCost == m_fuelCost || ss.client_FuturePreviewMode || Refuse();
}

/// The leg keeps its price, which comes back with it. In white stars a foresight runs the order before it is charged,
/// and nobody flies there for nothing.
void LogicSetStaticObjectWaypointCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCapitalShip& ship = *ss.GetCapitalShipByObjectId(m_fleetId);
  // The price stored in the leg is what a cancelled departure pays back. If a leg nobody paid for
  // kept its 72, cancelling would hand out 72 for nothing; hence the 0.
  const bool wasFree = !ss.IsWhiteStar() && m_crystalsConsumed == 0 && m_resourceActuallySpent == 0;
  ship.GetWaypointTravelComponent()->AddWaypoint(
      ss.GetStaticObjectByObjectId(m_staticObjectId), 0, wasFree ? 0 : m_cachedFuelCost,
      compositeWaypoints.value_or(std::vector<int>()), cached_compositeWaypointPositions);
  ship.OnGivenMoveCommandByPlayer();
}

// A ship that is gone gives false without a text; errorTid is set just for a ship whose future
// cannot be foretold.
bool LogicSetStaticObjectWaypointCommand::CanScheduleNow(std::string& errorTid, LogicSolarSystem& ss) const {
  const LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(m_fleetId);
  if (ship && ship->client_InUnpredictableTimeMachineMode) errorTid = "TID_TM_OBJECT_UNPREDICTABLE";
  return ship && !ship->client_InUnpredictableTimeMachineMode;
}

void LogicSetStaticObjectWaypointCommand::TakeCurrentPrice(LogicSolarSystem& ss) {
  const LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(m_fleetId);
  const LogicStaticObject* target = ss.GetStaticObjectByObjectId(m_staticObjectId);
  // The old price stays if the ship or the target is gone, or if the leg has no length.
  if (ship && target) GetFuelCost_FromEndOfRouteToNewWaypoint(*ship, *target, 0, m_fuelCost);
}

LogicCommand::ScheduledCommandDisplayInfo LogicSetStaticObjectWaypointCommand::client_GetScheduledCommandDisplayInfo(
    LogicSolarSystem& ss) const {
  return {GetShipName(ss.GetCapitalShipByObjectId(m_fleetId)),
          LogicDataTables::Instance->GetLocString(
              "TID_FCMD_MOVE_TO", {GetStaticObjectName(ss.GetStaticObjectByObjectId(m_staticObjectId))})};
}

std::string LogicSetStaticObjectWaypointCommand::debug_GetDescr() const {
  return Text(" [", m_fleetId, "] -> ", m_staticObjectId, " ");
}

// Orders about a journey

LogicShipCommand::LogicShipCommand(const LogicCapitalShip& ship) : m_fleetId(ship.ObjectID) {}

void LogicShipCommand::Io(Wire& a) {
  // The base class goes first. The order of the fields is the format, so both ends must keep to
  // it.
  LogicCommand::Io(a);
  a(m_fleetId);
}

std::string LogicShipCommand::debug_GetDescr() const { return Text(" [", m_fleetId, "] "); }

/// Back into the storage, and off the day's expenses.
void LogicRouteRefundCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool /*commandSucceeded*/) {
  // The success flag is not needed: the refund is 0 until an execution sets it, so an order that
  // was refused pays nothing.
  if (m_fuelRefund != 0) player.EconomyManager.AddFuel(m_fuelRefund, true, false, true);
}

bool LogicCancelWaypointsCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicCapitalShip* ship = GetOwnShip(ss, m_fleetId, playerId);
  // At least two legs are needed, so that one remains after the last is taken back. A ship that
  // has not yet left can drop its whole route with LogicCommandFleetCancelDepart.
  return (ship && !ship->GetCapitalShipData()->IsDrone &&
          ship->GetWaypointTravelComponent()->m_waypoints.size() >= 2) ||
         Refuse();
}

void LogicCancelWaypointsCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  // The component removes the leg and returns the sum to give back, which PostProcessForPlayer
  // then books.
  m_fuelRefund = ss.GetCapitalShipByObjectId(m_fleetId)->GetWaypointTravelComponent()->CancelLastWaypoint();
}

bool LogicCommandFleetCancelDepart::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicCapitalShip* ship = GetOwnShip(ss, m_fleetId, playerId);
  return (ship && ship->GetWaypointTravelComponent()->IsPreparingToDepart() && !ship->GetCapitalShipData()->IsDrone) ||
         Refuse();
}

/// The whole route goes, and all its legs were paid.
void LogicCommandFleetCancelDepart::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicWaypointTravelComponent& travel = *ss.GetCapitalShipByObjectId(m_fleetId)->GetWaypointTravelComponent();
  // Starting from 0 keeps a repeated execution of the same command from adding to the earlier sum.
  m_fuelRefund = 0;
  // The sum has to be taken before CancelDeparture, while the legs are still there. Legs of 72, 1
  // and 30 give back 103.
  for (const LogicWaypoint& waypoint : travel.m_waypoints) m_fuelRefund += waypoint.FuelCost();
  if (!travel.m_waypoints.empty()) travel.CancelDeparture();
}

bool LogicCommandFleetDepartNow::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicCapitalShip* ship = GetOwnShip(ss, m_fleetId, playerId);
  // Waiting to depart is not enough here: a pending jump or the preparation mode of the star
  // system also holds the ship back.
  return (ship && !ship->PendingJump && ship->GetWaypointTravelComponent()->IsPreparingToDepart() &&
          !ss.IsInPreparationMode() && !ship->GetCapitalShipData()->IsDrone) ||
         Refuse();
}

void LogicCommandFleetDepartNow::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  ss.GetCapitalShipByObjectId(m_fleetId)->GetWaypointTravelComponent()->StartTravel();
}

// Rockets

LogicSetProjectileWaypointCommand::LogicSetProjectileWaypointCommand(const LogicProjectile& projectile,
                                                                     const LogicStaticObject& so)
    : m_projectileParentShipId(projectile.OwnerShipId), m_staticObjectId(so.ObjectID) {}

/// The ship's first one that can still be redirected.
LogicProjectile* LogicSetProjectileWaypointCommand::GetProjectileByOwnerShipId(LogicSolarSystem& ss) const {
  // The order names the ship and not the rocket, so it can be given before the rocket exists. The
  // check and the execution both search here, and find the same rocket as long as nothing changes
  // in between.
  for (LogicProjectile& projectile : ss.SortedProjectiles)
    if (projectile.OwnerShipId == m_projectileParentShipId && projectile.GetProjectileData().AdditionalWaypoint &&
        !projectile.AdditionalWaypointSet)
      return &projectile;
  return nullptr;
}

bool LogicSetProjectileWaypointCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicProjectile* projectile = GetProjectileByOwnerShipId(ss);
  const LogicStaticObject* target = ss.GetStaticObjectByObjectId(m_staticObjectId);
  // Stays null both when no rocket is found and when it has no travel component, so one test below
  // covers the two.
  const auto* travel = projectile ? projectile->GetWaypointTravelComponent() : nullptr;
  if (!travel || projectile->OwnerPlayerId != playerId || !target) return Refuse();
  // The first waypoint is where the rocket is heading now; sending it there again would use up its
  // one change for nothing.
  const bool isOnItsWay =
      !travel->m_waypoints.empty() && travel->m_waypoints[0].FinalWaypointObjectId() == m_staticObjectId;
  return (target != ss.m_star && !isOnItsWay) || Refuse("TID_HUD_MSG_MODULE_INVALID_TARGET");
}

void LogicSetProjectileWaypointCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicProjectile& projectile = *GetProjectileByOwnerShipId(ss);
  projectile.GetWaypointTravelComponent()->AddWaypoint(ss.GetStaticObjectByObjectId(m_staticObjectId),
                                                       LogicWaypoint::NoDockOffset);
  // From here on GetProjectileByOwnerShipId passes over this rocket, so a further order for the
  // same ship gets its next one, or none.
  projectile.AdditionalWaypointSet = true;
}

/// One that has yet to fly, or has got its destination, is of the kind that can get one.
LogicCommand::ScheduledCommandDisplayInfo LogicSetProjectileWaypointCommand::client_GetScheduledCommandDisplayInfo(
    LogicSolarSystem& ss) const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicProjectile* projectile = GetProjectileByOwnerShipId(ss);
  std::string name = "TID_FCMD_UNKNOWN_SHIP";
  // A rocket in flight is matched to its kind by address. Otherwise each kind that can be
  // redirected matches, and as the loop runs on, the last of them gives the name.
  for (const LogicProjectileData& kind : tables.m_lstProjectiles)
    if (projectile ? &kind == &projectile->GetProjectileData() : kind.AdditionalWaypoint) name = kind.TID;
  return {
      tables.GetLocString(name),
      tables.GetLocString("TID_FCMD_MOVE_TO", {GetStaticObjectName(ss.GetStaticObjectByObjectId(m_staticObjectId))})};
}

std::string LogicSetProjectileWaypointCommand::debug_GetDescr() const {
  return Text(" [", m_projectileParentShipId, "] -> ", m_staticObjectId, " ");
}

// Scrapping

bool LogicDisbandFleetCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  // The level is compared with one less than the configured one: with 5 in the settings, a
  // GetLevel of 4 is enough.
  return player.XPManager.GetLevel() >= Globals().DisbandFleetUnlockLevel - 1 || Refuse();
}

bool LogicDisbandFleetCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicCapitalShip* ship = GetOwnShip(ss, m_fleetId, playerId);
  return (ship && !ship->PendingJump && !ss.IsBlueStar() && !ship->GetCapitalShipData()->IsDrone) || Refuse();
}

void LogicDisbandFleetCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCapitalShip& ship = *ss.GetCapitalShipByObjectId(m_fleetId);
  // The bonus comes first, while the ship still stands in its sector; after RemoveFleet the
  // reference must not be used.
  ship.ApplySalvageBonusToOtherShipsInSector();
  ss.RemoveFleet(ship, true);
}

// On the wire

void LogicSetStaticObjectWaypointCommand::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  // Written as 1, and overwritten when reading. Data of version 0 ends before the stops, so they
  // are not asked for.
  int version = 1;
  a(version, m_fleetId, m_staticObjectId, m_passedPlayerValidation);
  if (version > 0) IoCompositeWaypoints(a);
}

/// The ids of a route that is too long do not travel.
void LogicSetStaticObjectWaypointCommand::IoCompositeWaypoints(Wire& a) {
  // The flag goes separately because no list and an empty list differ: the first is a straight
  // move, the second is refused by the check.
  bool isThere = compositeWaypoints.has_value();
  int count = isThere ? int(compositeWaypoints->size()) : 0;
  a(isThere);
  if (isThere) a(count);
  // Must come before the resize, where a negative count would turn into a huge size.
  if (count < 0) throw DataError("a route has ", count, " stops");
  // With 100 stops the flag and the count still go over the wire, but no ids. Reader and writer
  // both drop the list here, so they stay in step; 99 stops still pass.
  if (!isThere || count > MaxCompositeWaypoints) return compositeWaypoints.reset();
  // One path serves both directions. When writing, the list already has this size and keeps its
  // ids; when reading, this makes the places that the loop fills.
  compositeWaypoints.emplace(std::move(compositeWaypoints).value_or(std::vector<int>())).resize(count);
  for (int& id : *compositeWaypoints) a(id);
}

void LogicSetProjectileWaypointCommand::Io(Wire& a) {
  LogicCommand::Io(a);
  int version = 1;
  a(version, m_projectileParentShipId, m_staticObjectId);
}
