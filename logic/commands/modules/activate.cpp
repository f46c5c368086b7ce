/*
 * Checks and carries out the activation of one module of a player's ship, and prices it in fuel.
 * The command holds only ids and the fuel cost, so each step looks the ship and module up again in
 * the solar system it is given. IsValidCommandForSolarSystem tests the state of system, ship,
 * module and sector, and hands the target to ValidateTarget, where CheckTarget picks the checks
 * that the module's data asks for. The first check that fails decides the reason given.
 * ExecuteForSolarSystem relies on those checks having passed: it uses ship and module without null
 * tests and only starts the module.
 */
#include "logic/commands/modules/modules.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/players/trade/transportautomation.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/planet.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"

// Fixes the fuel cost at the moment the command is made; validation later compares it with the
// cost of that time. A target id of -1 stands for no target.
LogicCommandActivateModule::LogicCommandActivateModule(const LogicCapitalShip& ship, const LogicModule& module,
                                                       const LogicGameObject* target)
    : m_fleetId(ship.ObjectID),
      m_moduleId(module.m_data->m_dataIndex),
      m_targetObjectId(target ? target->ObjectID : -1) {
  m_fuelCost = GetActivationFuelCost(module);
}

int LogicCommandActivateModule::GetActivationFuelCost(const LogicModule& module) {
  return module.m_data->ActivationFuelCost[module.FixedUpgradeLevel];
}

// Renews the cost carried since the command was made, so that the equality test in
// IsValidCommandForSolarSystem can pass after the module's level has changed. When the ship or
// module is gone, the old cost stays.
void LogicCommandActivateModule::TakeCurrentPrice(LogicSolarSystem& ss) {
  const LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(m_fleetId);
  if (const LogicModule* module = ship ? ship->FindModule(m_moduleId) : nullptr)
    m_fuelCost = GetActivationFuelCost(*module);
}

void LogicCommandActivateModule::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  int version = 0;
  a(version, m_fleetId, m_moduleId, m_targetObjectId);
}

static bool IsHostile(const LogicCapitalShip& ship, const LogicGameObject& other) {
  return LogicCombatManager::CheckCombatHostility(*ship.m_solarSystem, ship, other);
}

static bool HasHostile(const auto& objects, const LogicCapitalShip& ship, int distanceSq = INT_MAX) {
  return std::ranges::any_of(objects.All(), [&](const LogicGameObject* object) {
    return IsHostile(ship, *object) &&
           (distanceSq == INT_MAX || LogicVector2::distanceSquared(object->m_position, ship.m_position) <= distanceSq);
  });
}

// Takes the distance already squared, which spares a square root for each object. An object
// exactly at the distance still counts.
bool LogicCommandActivateModule::TestForEnemyObjectInRange(const LogicSector& sector, const LogicCapitalShip& ship,
                                                           int distanceSq) {
  return HasHostile(sector.SortedShips, ship, distanceSq) || HasHostile(sector.SortedProjectiles, ship, distanceSq);
}

// Looks in the ship's own sector and then in the neighbours the grid gives, with the range
// measured from the ship itself. With a radius of 300 the limit handed on is 90000, so an enemy
// 300 away is found and one 301 away is not. A ship in no sector finds none.
static bool HasEnemyInEMPRange(const LogicCapitalShip& ship, const LogicModule& module) {
  if (!ship.m_sector) return false;
  const int radius = module.m_data->EffectRadius[module.FixedUpgradeLevel];
  const auto isIn = [&](const LogicSector& sector) {
    return LogicCommandActivateModule::TestForEnemyObjectInRange(sector, ship, radius * radius);
  };
  if (isIn(*ship.m_sector)) return true;
  return std::ranges::any_of(ship.m_solarSystem->HexGrid.GetNeighbours(*ship.m_sector),
                             [&](const LogicSector* sector) { return isIn(*sector); });
}

// A Korvath station counts by being there, without a hostility test; ships and projectiles must be
// hostile, at any distance within the sector.
static bool HasEnemyInSector(const LogicCapitalShip& ship) {
  const LogicSector* sector = ship.m_sector;
  return sector && (sector->SortedKorvathStations.size() != 0 || HasHostile(sector->SortedShips, ship) ||
                    HasHostile(sector->SortedProjectiles, ship));
}

static bool HasStargate(const LogicSector* sector) {
  return sector && std::ranges::any_of(sector->SortedBuildings.All(), [](const LogicSpaceBuilding* building) {
           return building->m_data == LogicDataTables::Instance->GetStargate();
         });
}

static bool HasFreeTransportSlots(const LogicCapitalShip& ship) {
  int used, total;
  ship.GetTradeJobCapacity(used, total);
  return used < total;
}

// Runs from general to particular: system, ship, module, target, sector, then cooldown and cost.
// The early returns also guard the later lines, which use ship and module without a null test.
// Since the first failure ends the check, moving a test changes which reason is given when several
// apply.
bool LogicCommandActivateModule::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  if (ss.IsInPreparationMode()) return Refuse("TIC_CMD_CANT_USE_MODULE_IN_PREPARATION");
  LogicCapitalShip* ship = GetOwnShip(ss, m_fleetId, playerId);
  if (!ship || ship->PendingJump) return Refuse();
  LogicModule* module = ship->FindModule(m_moduleId);
  if (!module || module->IsUnderInstallation()) return Refuse();

  const LogicModuleData& data = *module->m_data;
  if (!data.IsAllowedOnStarType(ss.GetStarType())) return Refuse("TID_CAN_USE_MODULE_ON_STAR");
  if (data.SlotType == ModuleSlotType::Shield)
    for (const LogicModule& other : ship->GetModules())
      if (other.m_data->PreventShieldDuringActivation && other.ActivationPrepTicksRemaining > 0)
        return Refuse("TID_MODULE_CANT_ACTIVATE_SHIELD_WITH_VENG");
  if (ss.IsPublicRedStar() && ss.SolarSystemGenLevel < data.MinPublicRSLevel)
    return Refuse("TID_CANT_USE_MODULE_ON_THIS_RS_LEVEL", Text(data.MinPublicRSLevel));
  // The first level's entry serves as the switch for the whole feature: above 0 there, the module
  // counts as a dispatch at each level. The other tests on index 0 below work the same way.
  const bool isDispatch = data.ActivationPrepTicksPerItemOnTeleportTargetPlanet[0] > 0;
  const bool hasPreparation = isDispatch || data.GetSimpleActivationPrepInSeconds(&ss, 0) > 0;
  // A module that starts at once may run beside one in preparation, unless its data forbids it.
  // One that needs preparation itself has to wait.
  if (ship->GetModuleInPrep(true) && (data.DisableActivationDuringPrep || hasPreparation))
    return Refuse("TID_HUD_MSG_MODULE_OTHER_ACTIVATING");
  if (data.ActivationType == ModuleActivationType::Passive) return Refuse("TID_PASSIVE_MODULE_CANNOT_BE_ACTIVATED");
  std::string reason;
  if (!ValidateTarget(ss.GetGameObjectById(m_targetObjectId), *module, *ship, reason)) return Refuse(reason);

  if (data.TeleportShipments[0] >= 1 && !HasFreeTransportSlots(*ship))
    return Refuse("TID_HUD_MSG_MODULE_INVALID_SHIPMENTBEAM_NO_CAPACITY");
  if (isDispatch) {
    // A dispatch takes its target from the module and not from m_targetObjectId, and
    // ExecuteForSolarSystem does the same. The planet where the ship is docked will not do.
    const LogicPlanet* planet = module->GetDispatchTarget();
    if (!planet || planet->ObjectID == ship->DockedObjectID()) return Refuse("TID_HUD_MSG_DISPATCH_NO_TARGET");
  }
  const LogicSector* sector = ship->m_sector;
  // True only when the sector exists, so the tests that follow isSectorVisible or hasAsteroids may
  // use the sector without a null test of their own. A ship in no sector, or in one the player
  // cannot see, counts as having no asteroids.
  const bool isSectorVisible = sector && sector->IsVisibleByPlayer(playerId);
  const bool hasAsteroids = isSectorVisible && sector->SortedAsteroidFields.size() != 0;
  if (data.MaxNewAsteroids[0] > 0) {
    if (!isSectorVisible) return Refuse();
    if (sector->GenesisTicksRemaining >= 1) return Refuse("TID_HUD_MSG_MODULE_WAIT_FOR_SECTOR");
    if (sector->q == 0 && sector->r == 0) return Refuse("TID_GENESIS_INVALID_SECTOR");
    if (int(sector->SortedAsteroidFields.size()) >= Globals().MaxAsteroidsInSector)
      return Refuse("TID_ASTEROID_SPAWN_LIMIT");
  }
  if (data.IsEMP && Globals().PubRSEMPReqEnemies && ss.IsPublicRedStar() && !HasEnemyInEMPRange(*ship, *module))
    return Refuse("TID_MODULE_NEEDS_ENEMY_SHIPS_IN_RANGE");
  if (data.ReqEnemyShipsInSector && !HasEnemyInSector(*ship)) return Refuse("TID_MODULE_NEEDS_ENEMY_SHIPS_IN_SECTOR");
  if (data.PreventUseOnWsJumpgate && ss.IsWhiteStar() && HasStargate(sector))
    return Refuse("TID_CANT_USE_MODULE_JUMPGATE_SECTOR");

  if (module->IsActive()) return Refuse("TID_MODULE_ALREADY_ACTIVATED");
  if (module->ActivateCooldownTimer >= 1) return Refuse("TID_MODULE_ON_COOLDOWN");
  // The cost must match exactly: a command made at 10 fuel is refused once the module costs 12,
  // and also when it costs 8. TakeCurrentPrice brings the command up to date. The preview mode of
  // the client skips the test.
  if (m_fuelCost != GetActivationFuelCost(*module) && !ss.client_FuturePreviewMode) return Refuse();
  const auto* mining = ship->GetLogicComponent<LogicMiningComponent>();
  if (data.HydroUploadPct[0] >= 1 && (!mining || mining->CarriedHydrogenFP < 100000))
    return Refuse("TID_HUD_MSG_MODULE_INVALID_NOT_ENOUGH_HYDROGEN");
  if (data.TeleportToClosestCombat && !LogicModule::GetLeapShipTarget(*ship)) return Refuse("TID_CMD_LEAP_NO_TARGET");
  if (data.IncreaseSectorHydroPct[0] >= 1) {
    if (!hasAsteroids) return Refuse("TID_HUD_MSG_MODULE_NEEDS_ASTEROIDS");
    if (sector->EnrichTicksRemaining >= 1) return Refuse("TID_HUD_MSG_MODULE_WAIT_FOR_SECTOR");
  }
  if (data.InstantHydrogenCollected[0] >= 1 && !hasAsteroids) return Refuse("TID_HUD_MSG_MODULE_NEEDS_ASTEROIDS");
  // The left side runs first and can fill the reason that Refuse then passes on. Until then the
  // reason is empty, since ValidateTarget writes it only when it refuses.
  return module->CanBeActivated(&reason) || Refuse(reason);
}

// Targets. Each check gives the reason why the target will not do, "" when there is none to tell, or none.

using Reason = const char*;
static constexpr Reason c_valid = nullptr, c_invalidTarget = "TID_HUD_MSG_MODULE_INVALID_TARGET";

// Beams of shipments and jumps to a trade station have no range limit here. Modules that launch a
// projectile or a ship have one only if their first level has a radius; for the rest the range
// counts, even a radius of 0.
static bool MustBeInRange(const LogicModuleData& data) {
  if (data.TeleportShipments[0] > 0 || data.TeleportToTradeStation) return false;
  return (!data.Projectile && data.SpawnedShip == -1) || data.EffectRadius[0] != 0;
}

/// Where shipments wait that the drone can deliver, or a hub has a lane that still runs.
bool LogicCommandActivateModule::IsValidSectorForShipmentDrone(const LogicSector& sector) {
  const auto isRunningHub = [](const LogicSpaceBuilding* building) {
    const auto* lane = building->GetLogicComponent<LogicWarpLaneComponent>();
    return building->m_data == LogicDataTables::Instance->GetWarpLaneHub() && lane &&
           lane->m_activationTicksRemaining > 0;
  };
  if (std::ranges::any_of(sector.SortedBuildings.All(), isRunningHub)) return true;
  std::vector<const LogicStaticObject*> stops;
  const auto addStops = [&](const auto& objects) {
    for (const LogicStaticObject& object : objects)
      if (!object.m_lstTradeJobs.empty()) stops.push_back(&object);
  };
  addStops(sector.SortedPlanetsAndMoons);
  addStops(sector.SortedBuildings);
  // A lone stop is refused before any search. The size test must come first, because stops[0] is
  // read just to reach the solar system.
  return stops.size() > 1 && LogicTransportAutomation::HasWorkFrom(*stops[0]->m_solarSystem, sector);
}

static Reason CheckSpawnTarget(const LogicModuleData& data, const LogicStaticObject* target) {
  if (!target) return c_invalidTarget;
  const LogicSolarSystem& system = *target->m_solarSystem;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData* drone = tables.GetShipByIndex(data.SpawnedShip);
  // Counts the ships of this type in the whole system, whoever owns them. With a limit of 2, the
  // third launch is refused; a limit of 0 means no limit.
  const auto count = std::ranges::count_if(system.SortedShips.All(), [&](auto* s) { return s->m_data == drone; });
  if (drone && drone->MaxPerStarSystem > 0 && count >= drone->MaxPerStarSystem)
    return "TID_HUDMSG_ERROR_CANT_LAUNCH_MORE_SHIPS";
  if (drone == tables.GetShipmentDrone()) {
    const LogicSector* sector = system.HexGrid.GetSectorAtPosition(target->GetDockPosition(0));
    if (!sector || !LogicCommandActivateModule::IsValidSectorForShipmentDrone(*sector))
      return "TID_HUD_MSG_INVALID_DRONE_LOCATION";
  }
  return drone == tables.GetMiningDrone() && !dynamic_cast<const LogicAsteroidField*>(target) ? c_invalidTarget
                                                                                              : c_valid;
}

/// A ship may pull one that pulls others, but no ring may close, and no line may grow too long.
static bool IsPullChainFull(const LogicCapitalShip& ship, const LogicCapitalShip& target) {
  // Climbs from the ship to its puller, then to that one's puller, until an id names no ship. With
  // BondMaxPullListSize at 3, two pullers above the ship are allowed and the third makes the chain
  // full. The ring test looks one link beyond the puller just found, so it does not cover a ship
  // pulled directly by the target; CheckPullTarget settles that case before it calls here.
  const LogicCapitalShip* puller = &ship;
  for (int length = 0;; ++length) {
    const int next = puller->GetWaypointTravelComponent()->PulledByObjectId;
    puller = ship.m_solarSystem->GetCapitalShipByObjectId(next);
    if (!puller) return false;
    if (length + 1 >= Globals().BondMaxPullListSize ||
        puller->GetWaypointTravelComponent()->PulledByObjectId == target.ObjectID)
      return true;
  }
}

static Reason CheckPullTarget(const LogicCapitalShip& ship, const LogicCapitalShip* target) {
  const LogicGlobals& g = Globals();
  if (!target || !IsHostile(ship, *target)) return c_invalidTarget;
  // The target already pulls this ship, so pulling back would close a ring of two. It is allowed
  // only while BondBreaksBond is on, and this answer skips the remaining tests.
  if (ship.GetWaypointTravelComponent()->PulledByObjectId == target->ObjectID)
    return g.BondBreaksBond ? c_valid : c_invalidTarget;
  if (!g.BondWorksOnLoadingTransport && target->IsLoadingShipment()) return c_invalidTarget;
  if (!target->GetWaypointTravelComponent()->CanBePulled()) return c_invalidTarget;
  if (g.TeleportBreaksBond && target->IsPreparingToTeleport()) return "TID_HUD_MSG_CANT_BOND_TELEPORTING_SHIP";
  return IsPullChainFull(ship, *target) ? c_invalidTarget : c_valid;
}

static Reason CheckTeleportTarget(LogicCapitalShip& ship, const LogicStaticObject* target) {
  const LogicSolarSystem& system = *ship.m_solarSystem;
  if (Globals().NoKorvBondTeleportPRS && system.IsPublicRedStar())
    for (const LogicModule& module : ship.GetModules())
      if (module.GetActivePullTarget()) return "TID_HUD_MSG_CANT_BOND_TELEPORT_KORV_PRS";
  if (!target || target == system.m_star || target->ObjectID == ship.DockedObjectID()) return c_invalidTarget;
  for (const LogicModule* barrier : system.m_lstActiveBarriers)
    if (IsHostile(barrier->m_fleet, ship) && barrier->IsWithinEffectDistance(target->m_position))
      return "TID_CMD_ERROR_CANT_TELEPORT_IN_BARRIER";
  if (system.IsBlueStar()) {
    const int radius = system.BlueStarStats->CurrentKillRadius;
    if (target->IsDockPointOutsideBlueStarKillzone(radius * radius)) return "TID_HUD_MSG_CANT_TELEPORT_OUTSIDE_BLS";
  }
  return c_valid;
}

static Reason CheckCargoTarget(const LogicCapitalShip& ship, const LogicCapitalShip* target) {
  if (ship.m_lstCarriedJobs.empty()) return "TID_ENTRUST_NO_CARGO";
  if (!target || target == &ship || IsHostile(ship, *target) || !target->IsTransportFleet()) return c_invalidTarget;
  // One loaded item that fits is enough. INT_MAX remains when all items are still loading. If the
  // target has 6 slots with 5 used and the smallest loaded item needs 2, then 1 < 2 refuses; an
  // item of 1 slot would pass.
  int smallest = INT_MAX;
  for (const auto& item : ship.m_lstCarriedJobs)
    if (item->LoadingTimerTicks < 1) smallest = LogicMath::Min(smallest, item->GetSlotsUsed());
  if (smallest == INT_MAX) return "TID_ENTRUST_SHIPMENT_LOADING";
  int used, total;
  target->GetTradeJobCapacity(used, total);
  return total - used < smallest ? "TID_ENTRUST_NO_CAPACITY_ON_TARGET" : c_valid;
}

static bool HasShipmentToBeam(const LogicCapitalShip& ship, const LogicStaticObject* target) {
  return target && std::ranges::any_of(target->m_lstTradeJobs, [&](const auto& item) {
           return LogicModule::IsValidShipmentBeamTarget(*item, *target, ship.OwnerPlayerId);
         });
}

static Reason CheckTarget(LogicGameObject* target, const LogicModule& module, LogicCapitalShip& ship) {
  const LogicModuleData& data = *module.m_data;
  if (data.GetAim() == ModuleAim::None) return c_valid;
  if (!target) return "";
  const int radius = data.GetEffectRadius(module.FixedUpgradeLevel, target->m_solarSystem);
  if (MustBeInRange(data) && LogicVector2::distance(ship.m_position, target->m_position) > radius)
    return "TID_HUD_MSG_MODULE_INVALID_TARGET_OUT_OF_RANGE";

  const auto* object = dynamic_cast<LogicStaticObject*>(target);
  const auto* other = dynamic_cast<LogicCapitalShip*>(target);
  // The spawn and pull checks return only a refusal, so a module that passes them still meets the
  // later ones. From IsTeleport on, the first matching property gives the final answer.
  if (data.SpawnedShip != -1)
    if (const Reason reason = CheckSpawnTarget(data, object)) return reason;
  if (data.PullShips)
    if (const Reason reason = CheckPullTarget(ship, other)) return reason;
  if (data.IsTeleport) return CheckTeleportTarget(ship, object);
  if (data.IsSupress) return other && IsHostile(ship, *other) ? c_valid : "TID_HUD_MSG_MODULE_INVALID_SUPRESS_TARGET";
  if (data.TeleportShipments[0] > 0)
    return HasShipmentToBeam(ship, object) ? c_valid : "TID_HUD_MSG_MODULE_INVALID_SHIPMENTBEAM_TARGET";
  if (data.TeleportToTradeStation)
    return object && object->m_data == LogicDataTables::Instance->GetTradeStationBuilding()
               ? c_valid
               : "TID_HUD_MSG_MODULE_TELEPORT_MUST_SELECT_TRADE_STATION";
  if (data.Projectile)
    return object && object->ObjectID != ship.DockedObjectID() && object != ship.m_solarSystem->m_star
               ? c_valid
               : c_invalidTarget;
  return data.SwapLoadWithOtherTransport ? CheckCargoTarget(ship, other) : c_valid;
}

bool LogicCommandActivateModule::ValidateTarget(LogicGameObject* target, LogicModule& module, LogicCapitalShip& ship,
                                                std::string& errorTid) {
  // The pointer decides, not the text: "" is a refusal that leaves errorTid empty.
  const Reason reason = CheckTarget(target, module, ship);
  if (reason) errorTid = reason;
  return !reason;
}

void LogicCommandActivateModule::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicModule& module = *ss.GetCapitalShipByObjectId(m_fleetId)->FindModule(m_moduleId);
  const bool isDispatch = module.m_data->ActivationPrepTicksPerItemOnTeleportTargetPlanet[0] > 0;
  module.StartModuleActivation(isDispatch ? module.GetDispatchTarget() : ss.GetGameObjectById(m_targetObjectId));
}

// A missing ship gives false and leaves errorTid as it was; only the time machine case names a
// reason.
bool LogicCommandActivateModule::CanScheduleNow(std::string& errorTid, LogicSolarSystem& ss) const {
  const LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(m_fleetId);
  if (ship && ship->client_InUnpredictableTimeMachineMode) errorTid = "TID_TM_OBJECT_UNPREDICTABLE";
  return ship && !ship->client_InUnpredictableTimeMachineMode;
}

LogicCommand::ScheduledCommandDisplayInfo LogicCommandActivateModule::client_GetScheduledCommandDisplayInfo(
    LogicSolarSystem& ss) const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const bool isKnown = m_moduleId >= 0 && m_moduleId < int(tables.m_lstModuleData.size());
  const std::string name = isKnown ? tables.GetLocString(tables.m_lstModuleData[size_t(m_moduleId)].TID) : "???";
  return {GetShipName(ss.GetCapitalShipByObjectId(m_fleetId)), tables.GetLocString("TID_FCMD_ACTIVATE_MODULE", {name})};
}

std::string LogicCommandActivateModule::debug_GetDescr() const {
  const auto& rows = LogicDataTables::Instance->m_lstModuleData;
  return Text(" [", m_fleetId,
              "]: ", m_moduleId >= 0 && m_moduleId < int(rows.size()) ? rows[size_t(m_moduleId)].m_name : "", " ");
}
