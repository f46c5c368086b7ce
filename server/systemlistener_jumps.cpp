#include "logic/commands/jumps/serverjumps.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/missions/whitestar.h"
#include "logic/players/trade/transportitem.h"
#include "logic/savedata/savebuffer.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "server/gameserver.h"

// How ships get from one star system to another: a command takes them out of the first, and another one, which carries
// them, puts them into the second. No ship is ever outside both a system and a command.

void SystemListener::JumpShipsToOtherSystem(const std::vector<LogicCapitalShip*>& fleets, int64_t targetSystemId,
                                            int64_t allianceId) {
  auto departure = std::make_shared<LogicCommandStartJumpingShip>();
  departure->m_playerId = fleets.front()->OwnerPlayerId;
  departure->m_allianceId = allianceId;
  for (const LogicCapitalShip* ship : fleets) departure->ShipIDs.push_back(ship->ObjectID);
  Jumps.push_back({targetSystemId});
  m_host.Schedule(departure);
}

/// The player's own gate in a red star, that of his alliance in a white one, at home where the ship has left, and with
/// others the building that links them.
static int FindDock(const LogicSolarSystem& system, const LogicCapitalShip& ship) {
  if (system.IsBlueStar()) return -1;
  if (system.IsWhiteStar()) {
    const LogicWhiteStarMissionStats& stats = *system.WhiteStarStats;
    return ship.m_allianceId == stats.Alliance1.m_allianceId ? stats.Alliance1JumpGate : stats.Alliance2JumpGate;
  }
  if (system.IsRedStar()) {
    for (const LogicStaticObject& object : system.SortedStaticObjects)
      if (object.OwnerPlayerId == ship.OwnerPlayerId && object.m_data == LogicDataTables::Instance->GetStargate())
        return object.ObjectID;
    return -1;
  }
  const bool isHome = ship.HomeSystemID == system.SolarSystemID;
  if (isHome && system.GetStaticObjectByObjectId(ship.HomeSystemReturnObjectID)) return ship.HomeSystemReturnObjectID;
  for (const LogicStaticObject& object : system.SortedStaticObjects)
    if (const auto* building = dynamic_cast<const LogicSpaceBuilding*>(&object);
        building && building->LinkedDiplomacyPlayerId == ship.OwnerPlayerId)
      return building->ObjectID;
  const LogicStaticObject* sanctuary = system.GetSanctuaryTarget();
  return sanctuary ? sanctuary->ObjectID : -1;
}

static LogicVector2 FindStartingPosition(const LogicSolarSystem& system, int64_t playerId) {
  const auto slot = std::ranges::find(system.PlayersWithAccess, playerId) - system.PlayersWithAccess.begin();
  return slot < std::ssize(system.PlayerDefaultStartingPositions) ? system.PlayerDefaultStartingPositions[slot]
                                                                  : LogicVector2();
}

static std::vector<uint8_t> Save(LogicCapitalShip& ship) {
  SaveFields f(false);
  LogicCapitalShipSaveDataT data;
  ship.Fields(f, data);
  return PackSave(data);
}

/// Without a gate of its owner there, no ship would come back from a red star.
static bool HasLeft(const LogicHumanPlayer& player, const LogicSolarSystem& star) {
  return star.IsRedStar() && player.RedStarManager.CurrentStarId != star.SolarSystemID;
}

/// Its star is gone: the ship comes back, and with it what its owner has paid and counted.
static void ReturnJump(LogicHumanPlayer& owner, LogicCapitalShip& ship, int64_t targetId) {
  ship.JumpFailed = true;
  owner.EconomyManager.GiveBackSpentFuel(LogicCommandActivateStargate::GetFuelCost(ship));
  LogicStarManager& mission = owner.RedStarManager;
  uint8_t& sent = ship.IsTransportFleet() ? mission.NumTransportsSent : mission.NumBattleshipsSent;
  if (mission.CurrentStarId == targetId && sent > 0) --sent;  // else they are counted anew already
}

void SystemListener::StartJumpNow(const std::vector<LogicCapitalShip*>& listOfShipsJumping) {
  const auto [targetId, leavesCargo] = Jumps.empty() ? Jump() : Jumps.front();
  if (!Jumps.empty()) Jumps.erase(Jumps.begin());
  if (listOfShipsJumping.empty()) return;
  Player* owner = m_server.FindPlayer(listOfShipsJumping.front()->OwnerPlayerId);
  if (!owner) return;
  HostedSystem* target = m_server.FindSystem(targetId);
  const bool isGone = !target || target->IsOver() || !target->TryToWake() || HasLeft(owner->Data, target->Wake());
  HostedSystem& destination = isGone ? m_host : *target;
  const LogicSolarSystem& system = destination.Wake();

  auto arrival = std::make_shared<LogicAddIncomingJumpFleetCommand>();
  arrival->m_playerId = owner->Data.Id;
  for (LogicCapitalShip* ship : listOfShipsJumping) {
    if (isGone) ReturnJump(owner->Data, *ship, targetId);
    if (leavesCargo) ship->m_lstCarriedJobs.clear();
    ship->SetDockedObjectID(FindDock(system, *ship));
    if (system.IsBlueStar()) ship->SetPosition(FindStartingPosition(system, owner->Data.Id));
    arrival->m_fleetData.push_back(Save(*ship));
    if (m_host.Wake().IsWhiteStar()) m_server.m_whiteStars.OnShipGone(m_host, *ship, false);
  }
  destination.Introduce(*owner);
  destination.Schedule(arrival);
  owner->Push();
}

void SystemListener::OnIncomingShipJumpCompleted(LogicCapitalShip& fleet) {
  auto news = std::make_shared<LogicCommandAddLogEntry>();
  news->m_playerId = fleet.OwnerPlayerId;
  news->m_entry = {LogicStarSystemLogEntry::FleetJumpedIn, fleet.OwnerPlayerId, fleet.GetDockedObjectId(),
                   fleet.GetCapitalShipData()->m_dataIndex};
  m_host.Schedule(news);
  // Between two stars it has not heard of a design that was finished.
  const Player* owner = m_server.FindPlayer(fleet.OwnerPlayerId);
  if (owner && fleet.ShipUpgradeLevel < owner->Data.TechManager.GetShipUnlockedLevel(*fleet.GetCapitalShipData()))
    m_host.RaiseShips(*owner);
}
