/*
 * Carries out the moves of ships and players between star systems: departures, arrivals, joining a
 * red star, leaving a system and the trip to a blue star. A ship is first marked with PendingJump,
 * then LogicCommandStartJumpingShip takes it out, and LogicAddIncomingJumpFleetCommand builds it
 * again from bytes where it arrives. The listener is the link to the world outside the star system
 * and is tested before each use, as it may be absent. For a blue star, the search reserves the
 * ship and a later command sends it off.
 */
#include "logic/commands/jumps/serverjumps.h"

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/redstar.h"
#include "logic/missions/redstargenerator.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/moon.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

// Departure

void LogicCommandStartJumpingShip::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCallbacks& callbacks = *LogicCallbacks::Instance;
  // Only ships that were found and were pending a jump are gathered. The others are logged and
  // left as they are, without stopping the rest.
  std::vector<LogicCapitalShip*> jumping;
  for (const int id : ShipIDs) {
    LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(id);
    if (!ship) {
      callbacks.debug_logMessage(Text("Cannot find ship id ", id, " to jump in SS ", ss.SolarSystemID));
    } else if (!ship->PendingJump) {
      callbacks.debug_error(Text("ship id ", id, " was not pending jump. in SS ", ss.SolarSystemID));
    } else {
      ship->PendingJump = false;
      // The ship is still changed and handed to the listener after this, so RemoveFleet must leave
      // the object alive.
      ss.RemoveFleet(*ship, false);
      // The id and the dock belong to the star system being left, so both are set to -1, meaning
      // none.
      ship->ObjectID = -1;
      ship->m_allianceId = m_allianceId;
      ship->SetDockedObjectID(-1);
      jumping.push_back(ship);
    }
  }
  // Called even if no ship could be gathered, so the list may be empty.
  if (ss.Listener) ss.Listener->StartJumpNow(jumping);
}

std::string LogicCommandStartJumpingShip::debug_GetDescr() const {
  // Names only the first ship, however many the command holds.
  return ShipIDs.empty() ? "" : Text(" [", ShipIDs[0], "] ");
}

// Arrival

/// Artifacts that are brought in do not count as retrieved. A new player's first one ends a part of the tutorial.
static void CountArtifacts(const LogicCapitalShip& ship, LogicSolarSystem& ss) {
  bool hasTutorialArtifact = false;
  for (const auto& item : ship.m_lstCarriedJobs) {
    if (!item->IsArtifactButNotRelic()) continue;
    // Lowers the score by what the ship brings along: two artifacts worth 10 and 15 points take
    // off 25.
    if (ss.RedStarStats) ss.RedStarStats->ScoreFromArtifactsRetrieved -= item->Artifact->InfluencePoints;
    // Index 0 in the artifact data marks the tutorial's artifact. One among the cargo is enough,
    // wherever it stands in the list.
    hasTutorialArtifact |= item->Artifact->m_dataIndex == 0;
  }
  if (hasTutorialArtifact && ship.OwnerPlayerId == ss.OwnerPlayerId && ss.Listener)
    ss.Listener->UpdatePlayerGoal(ship.OwnerPlayerId, PlayerGoalType::Tut_DoRedStar, nullptr, 1, 0);
}

// Each byte block becomes one ship, which is docked, given new cargo ids and added before the
// listeners hear of it. The steps after the loop deal with the group as a whole.
void LogicAddIncomingJumpFleetCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCapitalShip *last = nullptr, *failed = nullptr;
  LogicStaticObject* dock = nullptr;
  for (const std::vector<uint8_t>& bytes : m_fleetData) {
    auto loaded = std::make_unique<LogicCapitalShip>();
    loaded->LoadFromFB(bytes);
    loaded->server_JumpID = {};
    // The dock id stored in the ship is looked up in this star system. If nothing has that id, the
    // ship is added with a null dock.
    dock = ss.GetStaticObjectByObjectId(loaded->DockedObjectID());
    // Ids from another star system could clash with ids here, and loading or unloading, which find
    // an item by its id, might then take the wrong one. The cargo therefore gets numbers from this
    // system's own counter.
    if (ss.m_tradeJobManager)
      for (auto& item : loaded->m_lstCarriedJobs) item->ShipmentUID = ss.m_tradeJobManager->GetNextJobUID();
    // Ownership passes to the star system, so from here on the returned reference is used and
    // loaded is empty.
    LogicCapitalShip& ship = ss.AddFleet(std::move(loaded), false, dock);
    last = &ship;
    if (ss.Listener) ss.Listener->OnIncomingShipJumpCompleted(ship);
    // Reads the mark of a failed jump and clears it in one step, so it is not reported again
    // later. If several ships failed, only the last is reported after the loop.
    if (std::exchange(ship.JumpFailed, false)) failed = &ship;
    CountArtifacts(ship, ss);
    if (ship.Listener) ship.Listener->OnJumpedIntoNewSystem(false);
  }
  const LogicDataTables& tables = *LogicDataTables::Instance;
  // The dock is that of the last ship read. The check below asks for exactly one ship, so then it
  // is that ship's dock and last cannot be null.
  const bool isBackAtScanner =
      dock && dock->m_data &&
      (dock->m_data == tables.GetWhiteStarScanner() || dock->m_data == tables.GetBlueStarScanner());
  if (m_fleetData.size() == 1 && isBackAtScanner && ss.Listener)
    ss.Listener->RefreshShipUpgradesForPlayer(last->OwnerPlayerId);
  if (failed) LogicCallbacks::Instance->OnShipJumpFailed(*failed);
  if (ss.Listener) ss.Listener->OnJumpCompleted(JumpID);
}

// Players who come and go

void LogicSetPlayerAccessToSolarSystemCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  ss.AddAccessToPlayer(m_playerToAddAccessTo, m_originSolarSystemId);
}

// Marks the player's ships as jumping and sends them together to one home, the first that is not
// 0. If the ships have homes 0, 7 and 9, all three go to 7 and the 9 is logged.
static void SendShipsHome(LogicSolarSystem& ss, int64_t playerId) {
  LogicCallbacks& callbacks = *LogicCallbacks::Instance;
  std::vector<LogicCapitalShip*> ships;
  int64_t home = 0;
  for (LogicCapitalShip& ship : ss.SortedShips) {
    // Ships that already wait for a jump are left out so that they are not sent twice, and drones
    // do not travel home.
    if (ship.OwnerPlayerId != playerId || ship.PendingJump || ship.GetCapitalShipData()->IsDrone) continue;
    ship.PendingJump = true;
    ship.OnShipJumping(false);
    if (home == 0) home = ship.HomeSystemID;
    else if (ship.HomeSystemID != 0 && ship.HomeSystemID != home)
      callbacks.debug_error("Ship had different target system ID");
    if (ship.HomeSystemID != 0) callbacks.OnShipJumping(ship);
    ships.push_back(&ship);
  }
  if (ships.empty()) return;
  if (home == 0)
    callbacks.debug_error(Text("target system is 0 in LogicClearPlayerPresenceCommand, ship count = ", ships.size()));
  else if (ss.Listener) ss.Listener->JumpShipsToOtherSystem(ships, home, 0);
}

void LogicClearPlayerPresenceCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  // Ships leave first, before the player's buildings are destroyed and the player is removed.
  SendShipsHome(ss, playerToRemoveId);
  std::vector<LogicStaticObject*> lost;
  for (LogicStaticObject& object : ss.SortedStaticObjects) {
    auto* building = dynamic_cast<LogicSpaceBuilding*>(&object);
    // Applies to buildings of other owners too, as their link to the player who leaves would
    // otherwise remain.
    if (building && building->LinkedDiplomacyPlayerId == playerToRemoveId) building->LinkedDiplomacyPlayerId = 0;
    if (object.OwnerPlayerId != playerToRemoveId) continue;
    // Planets and moons stay in the star system and only lose their owner. Everything else the
    // player owned is destroyed.
    if (auto* planet = dynamic_cast<LogicPlanet*>(&object)) planet->OnOwnerAbandoned();
    else if (dynamic_cast<LogicMoon*>(&object)) object.OwnerPlayerId = 0;
    else lost.push_back(&object);
  }
  // Destroyed only after the loop, since removing objects while SortedStaticObjects is being
  // walked could upset the walk.
  for (LogicStaticObject* object : lost) object->DestroyObject();
  ss.AddLogEntry({LogicStarSystemLogEntry::PlayerAbandonedSystem, playerToRemoveId, -1});
  ss.RefreshSolarSystemDependentPlayerParameters();
  if (ss.Listener) ss.Listener->RemovePlayer(playerToRemoveId);
}

void LogicAddNewRedStarPlayerCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  // Join reports success itself, so only failure is left to report here.
  if (!Join(ss) && ss.Listener) ss.Listener->OnJoinExistingRedStarFailed(m_incomingPlayer.PlayerID);
}

// Makes every check before it changes the star system's players or gates, so a refused player
// leaves no half-made entry behind.
bool LogicAddNewRedStarPlayerCommand::Join(LogicSolarSystem& ss) {
  LogicCallbacks& callbacks = *LogicCallbacks::Instance;
  const int64_t player = m_incomingPlayer.PlayerID;
  if (!ss.m_star) return false;
  if (!ss.RedStarStats) {
    callbacks.LogErrorFormat(
        "LogicAddNewRedStarPlayerCommand.ExecuteForSolarSystem - red star stats is null, player {0}, ssid={1}.", player,
        ss.SolarSystemID);
    return false;
  }
  // The player's red star level must be at least that of the star: level 4 may join a star of
  // level 3 or 4, but not 5. The star must also belong to the same alliance.
  if (m_allianceId != ss.RedStarStats->PrivateAllianceId || m_redStarLevel < ss.SolarSystemGenLevel) return false;
  // An entry of 0 is a free place. It is only remembered here and filled once a sector has been
  // found as well.
  const auto slot = std::ranges::find(ss.PlayersWithAccess, 0);
  if (slot == ss.PlayersWithAccess.end()) {
    callbacks.LogDebugFormat(
        "LogicAddNewRedStarPlayerCommand.ExecuteForSolarSystem - cannot find available index for player {0}, ssid={1}.",
        player, ss.SolarSystemID);
    return false;
  }

  std::vector<LogicSector*> freeSectors;
  for (LogicSector& sector : ss.HexGrid.Sectors) {
    if (!sector.CanSpawnIncomingStargate) continue;
    const auto buildings = sector.SortedBuildings.All();
    const auto gate = std::ranges::find_if(
        buildings, [](auto* building) { return building->m_data == LogicDataTables::Instance->GetStargate(); });
    // A sector without a stargate is free. One with another player's gate is passed over, and the
    // player's own gate shows that they are already in the star.
    if (gate == buildings.end()) {
      freeSectors.push_back(&sector);
    } else if ((*gate)->OwnerPlayerId == player) {
      callbacks.LogDebugFormat(
          "LogicAddNewRedStarPlayerCommand.ExecuteForSolarSystem called for player {0}, ssid={1}. Player was already "
          "in the star.",
          player, ss.SolarSystemID);
      return false;
    }
  }
  LogicRandom rng = ss.CreateNewRandom();
  if (freeSectors.empty()) return false;
  // With one free sector no random number is drawn. With three, the drawn index must lie from 0 to
  // 2.
  LogicSector& sector = *freeSectors[freeSectors.size() > 1 ? size_t(rng.Next(int(freeSectors.size()))) : 0];

  *slot = player;
  LogicRedStarSystemGenerator::CreateStargate(sector, ss, rng, m_playerHomeSystemId, player);
  // Stores a copy of the player's data under their id and replaces an earlier entry, if there is
  // one.
  ss.m_lstAllPlayersInThisSystem[player] = std::make_unique<LogicPlayerInfo>(m_incomingPlayer);
  if (ss.Listener) ss.Listener->OnJoinExistingRedStarSucceeded(player, m_allianceId, *ss.m_star);
  callbacks.OnNewPlayerJoinedRedStar(m_incomingPlayer.PlayerName);
  // Comes last, when the player already has a place, a gate and an entry in the star system.
  LogicRedStarSystemGenerator::AddArtifactsForPlayer(ss, player);
  return true;
}

// Blue stars

bool LogicCommandStartBlueStarSearch::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t /*playerId*/) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShip* ship = GetOwnShip(ss, m_committedShipId, ss.OwnerPlayerId);
  // The dock can only be set if the ship was found, so testing dock below also guards the reads
  // through ship.
  const LogicStaticObject* dock = ship ? ship->GetDockedObject() : nullptr;
  return (ss.IsYellowStar() && dock && ship->m_data == tables.GetBattleship() &&
          dock->m_data == tables.GetBlueStarScanner()) ||
         Refuse();
}

void LogicCommandStartBlueStarSearch::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCapitalShip& ship = *ss.GetCapitalShipByObjectId(m_committedShipId);
  ship.GetWaypointTravelComponent()->Reset();
  // Reserves the ship for the search. SendShipsHome, for one, passes over ships with this mark.
  ship.PendingJump = true;
  if (LogicShipProductionComponent* shipyard = ss.GetOwnerPlayerShipyard())
    shipyard->AddPredeterminedShipDesignFromShip(ship);
  // Stays set until LogicCommandJumpBlueStarCommittedShip clears it.
  if (ss.Listener) ss.Listener->PendingBlueStarJump = true;
  // The score and reward below are needed only by the server, which hands them on in
  // PostProcessForPlayer.
  if (!LogicConfig::IsServer) return;
  server_blueStarMatchmakingScore = ship.GetBlueStarMatchmakingScore();
  // A ship with a sanctuary earns no credits. Otherwise the rate is a percentage of the ship's
  // value: 5000 at a rate of 40 gives 2000. Multiplying before dividing keeps the fraction from
  // being lost too early.
  server_creditsReward = ship.GetSanctuary() ? 0
                                             : ship.GetShipCRValueForBlueStar(server_hasStarterPack) *
                                                   Globals().BlueStar_CRRewardRate / 100;
}

void LogicCommandStartBlueStarSearch::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  // The search begins only after the command has succeeded, with the values that
  // ExecuteForSolarSystem worked out.
  if (commandSucceeded && player.Listener)
    player.Listener->StartBlueStarSearch(m_committedShipId, server_blueStarMatchmakingScore, server_creditsReward);
}

void LogicCommandJumpBlueStarCommittedShip::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCallbacks& callbacks = *LogicCallbacks::Instance;
  // Cleared before the checks, so the wait ends even if the ship turns out to be unusable.
  if (ss.Listener) ss.Listener->PendingBlueStarJump = false;
  LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(m_committedShipId);
  // The ship may have changed or gone since the search began, so it is checked again. The null
  // test comes first because the others read the ship.
  const char* fault = nullptr;
  if (!ship) fault = "ship was null";
  else if (ship->OwnerPlayerId != ss.OwnerPlayerId) fault = "ship owner was invalid";
  else if (ship->m_data != LogicDataTables::Instance->GetBattleship()) fault = "ship was not battleship";
  if (fault)
    return callbacks.debug_error(Text("LogicCommandJumpBlueStarCommittedShip - ", fault, ", ssid=", ss.SolarSystemID));
  // A missing mark is only logged; the ship is marked again and still jumps.
  if (!ship->PendingJump)
    callbacks.LogDebugFormat("Ship {0} going to blue star was not pending jump, ssid={1}", ship->ObjectID,
                             ss.SolarSystemID);
  ship->PendingJump = true;
  ship->OnShipJumping(false);
  // Remembers the dock to return to while it is still known, because LogicCommandStartJumpingShip
  // sets it to -1.
  ship->HomeSystemReturnObjectID = ship->DockedObjectID();
  // Makes this star system the ship's home, the field that SendShipsHome reads to find where a
  // ship belongs.
  ship->HomeSystemID = ss.SolarSystemID;
  callbacks.OnShipJumping(*ship);
  if (ss.Listener) ss.Listener->JumpShipsToOtherSystem({ship}, m_targetSolarSystemId, 0);
}
