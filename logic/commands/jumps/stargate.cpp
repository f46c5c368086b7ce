/*
 * Sends ships docked at a gate or scanner to another star system, and counts a player's ships in
 * his red and white stars. The constructor fills the order and Io carries it. The player check
 * judges destination, limits and fuel, then on the server moves the counters; the solar system
 * check compares the order's claims with the real ships and gate. ExecuteForSolarSystem relies on
 * that second check and looks up ships and gate without testing for null. The server_ fields keep
 * how far each counter moved, so that PostProcessForPlayer can take back exactly that much.
 */
#include "logic/commands/jumps/stargate.h"

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/gendata.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

// The most ships one order may name. Scheduling and the solar system check both refuse a longer
// list before they walk it.
static constexpr size_t c_maxShips = 100;

static bool IsBattleship(const LogicCapitalShip& ship) {
  return ship.m_data == LogicDataTables::Instance->GetBattleship();
}

static bool IsWhiteStarScanner(const LogicStaticObject* object) {
  // The test of m_data itself keeps an object without data from matching a table entry that is
  // null as well.
  return object && object->m_data && object->m_data == LogicDataTables::Instance->GetWhiteStarScanner();
}

LogicCommandActivateStargate::LogicCommandActivateStargate(const std::vector<LogicCapitalShip*>& ships, bool follow,
                                                           int64_t targetSystemId, bool isBSGoingForRedStar,
                                                           bool isBSReturningFromRedStar,
                                                           const LogicStaticObject& stargate)
    : m_stargate(stargate.ObjectID),
      m_follow(follow),
      m_sourceSolarSystemId(stargate.m_solarSystem->SolarSystemID),
      m_targetSolarSystemId(targetSystemId),
      m_isBSGoingToRedStar(isBSGoingForRedStar),
      m_isBSReturningFromRedStar(isBSReturningFromRedStar),
      m_goingToRS(IsHeadingToRedStar(stargate)),
      m_returningFromRS(stargate.m_solarSystem->IsRedStar()) {
  // The price is fixed here and travels with the order. The solar system check works it out again
  // from the real ships and refuses a different sum.
  m_fuelCost = GetFuelCost(ships);
  for (const LogicCapitalShip* ship : ships) {
    m_ships.push_back(ship->ObjectID);
    m_numBattleships += IsBattleship(*ship);
    m_numTransports += ship->m_data == LogicDataTables::Instance->GetTransportShip();
  }
  // The result is ignored: for an empty list, or several ships at a white star gate, the four
  // flags stay false and the solar system check refuses the order later.
  PopulateWSParams(ships, m_isBSGoingToWhiteStar, m_isOtherGoingToWhiteStar, m_isBSReturningFromWhiteStar,
                   m_isOtherReturningFromWhiteStar);
}

int LogicCommandActivateStargate::GetFuelCost(const LogicCapitalShip& ship) {
  return ship.GetCapitalShipData()->JumpFuelCosts[ship.ShipUpgradeLevel];
}

int LogicCommandActivateStargate::GetFuelCost(const std::vector<LogicCapitalShip*>& ships) {
  int cost = 0;
  for (const LogicCapitalShip* ship : ships) cost += GetFuelCost(*ship);
  return cost;
}

int LogicCommandActivateStargate::GetRedStarBSLimit(int missionLevel) {
  const LogicSolarSystemGenData* row = LogicDataTables::Instance->GetRedStarGenData();
  // A missing row or a level outside 0 to m_levels - 1 gives a limit of 0, so no battleship may
  // go.
  return row && missionLevel >= 0 && missionLevel < row->m_levels ? row->MaxBattleshipsPerPlayer[missionLevel] : 0;
}

int LogicCommandActivateStargate::GetNumBattleshipsWanted(const LogicStarManager& redStar) {
  // Held at 0 because the counter can stand above the limit: with a limit of 2 and 3 sent, the
  // answer is 0 and not -1.
  return std::max(GetRedStarBSLimit(redStar.CurrentStarLevel) - redStar.NumBattleshipsSent, 0);
}

bool LogicCommandActivateStargate::IsHeadingToRedStar(const LogicStaticObject& stargate) {
  return stargate.m_data && stargate.m_data == LogicDataTables::Instance->GetRedStarScanner();
}

bool LogicCommandActivateStargate::PopulateWSParams(const std::vector<LogicCapitalShip*>& ships,
                                                    bool& isBSGoingToWhiteStar, bool& isOtherGoingToWhiteStar,
                                                    bool& isBSReturningFromWhiteStar,
                                                    bool& isOtherReturningFromWhiteStar) {
  // On false the four outputs are left untouched, so callers set them to false beforehand.
  if (ships.empty()) return false;
  const LogicCapitalShip& ship = *ships[0];
  // Returning is judged by the system the ship is in, going by the object it is docked at. Only
  // the first ship is looked at, which is enough because a white star jump with more than one ship
  // is turned down next.
  const bool isReturning = ship.m_solarSystem->IsWhiteStar(), isGoing = IsWhiteStarScanner(ship.GetDockedObject());
  if ((isReturning || isGoing) && ships.size() > 1) return false;
  isBSGoingToWhiteStar = isGoing && IsBattleship(ship);
  isOtherGoingToWhiteStar = isGoing && !IsBattleship(ship);
  isBSReturningFromWhiteStar = isReturning && IsBattleship(ship);
  isOtherReturningFromWhiteStar = isReturning && !IsBattleship(ship);
  return true;
}

// What the server counts

/// Moves a counter as far as it goes, and tells how far that was.
static int Count(auto& counter, int change) {
  // The return value is the change that really took place, which may be smaller than the one asked
  // for. A counter at 1 with a change of -3 stops at 0 and returns -2; adding 2 back later
  // restores it exactly.
  const int before = counter;
  counter = static_cast<std::remove_reference_t<decltype(counter)>>(std::clamp(before + change, 0, 255));
  return counter - before;
}

/// No more than so many at a time, and after a loss or a return not at once.
static const char* CheckWhiteStarLimit(int numSent, int most, int nextAllowedTimestamp) {
  // The limit comes before the waiting time, so a player to whom both apply is told about the
  // limit. A timestamp of 0 means that there is no wait.
  if (numSent >= most) return "TID_WS_CANNOT_JUMP_MORE";
  if (nextAllowedTimestamp > 0 && LogicTime::GetSecondsUntilFutureTimestamp(nextAllowedTimestamp) > 0)
    return "TID_WS_CANNOT_JUMP_COOLDOWN";
  return nullptr;
}

/// Homes count nobody: the player's own is open to his ships, and those of the players he is linked with.
static bool IsOpenHome(const LogicHumanPlayer& player, int64_t systemId) {
  const auto& contacts = player.DiplomacyManager.m_diplomacyContacts;
  return systemId == player.HomeSolarSystemId ||
         std::ranges::find(contacts, systemId, &DiplomacyContact::HomeSolarSystemId) != contacts.end();
}

bool LogicCommandActivateStargate::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  // Cleared first, so that an order checked a second time and refused early does not still hold
  // counts from the first check.
  server_battleshipsCounted = server_transportsCounted = server_whiteStarShipsCounted = 0;
  if (m_targetSolarSystemId == 0) return Refuse();
  LogicStarManager& redStar = player.RedStarManager;
  if (m_isBSGoingToRedStar && m_targetSolarSystemId != redStar.CurrentStarId) return Refuse();
  const bool isGoingToWhiteStar = m_isBSGoingToWhiteStar || m_isOtherGoingToWhiteStar;
  // Whatever is not bound for a red or white star has to end at an open home. This covers the way
  // back from those stars too.
  if (!m_isBSGoingToRedStar && !isGoingToWhiteStar && !IsOpenHome(player, m_targetSolarSystemId)) return Refuse();
  const LogicGlobals& g = Globals();
  if (isGoingToWhiteStar) {
    if (!player.WhiteStarInfo) return Refuse();
    const LogicPlayerWhiteStarInfo& info = *player.WhiteStarInfo;
    if (info.AllianceID != player.AllianceId) return Refuse("TID_JUMP_FAIL_NOT_IN_CORP");
    if (info.StarID != m_targetSolarSystemId || info.ParticipationStatus != 0) return Refuse();
    // Battleships and other ships have separate limits and separate waiting times, so a full set
    // of one kind does not hold up the other.
    const char* reason =
        m_isBSGoingToWhiteStar
            ? CheckWhiteStarLimit(info.BattleshipsSent, g.WSMaxBSPerPlayer, info.NextBsAllowedTimestamp)
            : CheckWhiteStarLimit(info.OthershipsSent, g.WSMaxOtherPerPlayer, info.NextOtherAllowedTimestamp);
    if (reason) return Refuse(reason);
  }
  // The number comes from the order itself; the solar system check compares it with the real
  // ships. With a limit of 2 and 1 already sent, an order with 2 battleships is refused and one
  // with 1 passes.
  if (m_isBSGoingToRedStar && m_numBattleships > GetNumBattleshipsWanted(redStar))
    return Refuse("TID_JUMP_CMD_ERROR_BATTLESHIP_LIMIT_REACHED");
  if (!LogicFuelCostCommand::IsValidCommandForPlayer(player)) return false;
  // Counting comes after the last refusal in this method, so an order turned down here leaves the
  // counters as they were.
  if (LogicConfig::IsServer) CountShips(player);
  // Kept for ExecuteForSolarSystem, which gets no player object and hands this id to the listener.
  server_allianceId = player.AllianceId;
  return true;
}

void LogicCommandActivateStargate::CountShips(LogicHumanPlayer& player) {
  LogicStarManager& redStar = player.RedStarManager;
  // Worked out again from the player's own red star, replacing what the constructor set. A source
  // of 0 means that it is unknown, and then nothing is counted as returning.
  m_returningFromRS = m_sourceSolarSystemId != 0 && m_sourceSolarSystemId == redStar.CurrentStarId;
  if (m_isBSGoingToRedStar) server_battleshipsCounted = Count(redStar.NumBattleshipsSent, m_numBattleships);
  if (m_isBSGoingToRedStar && m_goingToRS) server_transportsCounted = Count(redStar.NumTransportsSent, m_numTransports);
  if (m_returningFromRS) {
    server_battleshipsCounted = Count(redStar.NumBattleshipsSent, -m_numBattleships);
    server_transportsCounted = Count(redStar.NumTransportsSent, -m_numTransports);
  }
  // The step is a plain 1 because a white star order holds a single ship. A null counter means
  // that no white star is involved or that the player has no white star info.
  if (int* ships = GetWhiteStarCounter(player))
    server_whiteStarShipsCounted = Count(*ships, m_isBSGoingToWhiteStar || m_isOtherGoingToWhiteStar ? 1 : -1);
  const bool isReturning = m_isBSReturningFromWhiteStar || m_isOtherReturningFromWhiteStar;
  // A ship that returns while its counter is already at 0, or has no counter, is logged but not
  // refused, so that the player can still bring it home.
  if (isReturning && server_whiteStarShipsCounted == 0)
    LogicCallbacks::Instance->LogErrorFormat(
        m_isBSReturningFromWhiteStar ? "Player {0} BattleshipsSent <= 0" : "Player {0} OtherShipsSent <= 0", player.Id);
  if (server_battleshipsCounted != 0 || server_transportsCounted != 0 || server_whiteStarShipsCounted != 0)
    player.SetDirty();
}

/// Of the ships like this one that are in the white star. None when the jump has nothing to do with it.
int* LogicCommandActivateStargate::GetWhiteStarCounter(LogicHumanPlayer& player) const {
  // The result points into the player's own data, so it is good only as long as that WhiteStarInfo
  // exists.
  if (!player.WhiteStarInfo) return nullptr;
  if (m_isBSGoingToWhiteStar || m_isBSReturningFromWhiteStar) return &player.WhiteStarInfo->BattleshipsSent;
  return m_isOtherGoingToWhiteStar || m_isOtherReturningFromWhiteStar ? &player.WhiteStarInfo->OthershipsSent : nullptr;
}

void LogicCommandActivateStargate::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  LogicFuelCostCommand::PostProcessForPlayer(player, commandSucceeded);
  int* whiteStarShips = GetWhiteStarCounter(player);
  if (!commandSucceeded) {
    // The exchange sets the remembered count to 0 as it is used, so a second call takes nothing
    // back twice. The sign is reversed: a return that counted -2 now adds 2.
    Count(player.RedStarManager.NumBattleshipsSent, -std::exchange(server_battleshipsCounted, 0));
    Count(player.RedStarManager.NumTransportsSent, -std::exchange(server_transportsCounted, 0));
    if (whiteStarShips) Count(*whiteStarShips, -std::exchange(server_whiteStarShipsCounted, 0));
    // Returning ships get here with no count if CountShips did not run or found the counter at 0.
    // The ship has now really left, so the decrease is tried once more; the test for 0 keeps it
    // from being taken off twice.
    player.SetDirty();
  } else if ((m_isBSReturningFromWhiteStar || m_isOtherReturningFromWhiteStar) && whiteStarShips &&
             server_whiteStarShipsCounted == 0 && Count(*whiteStarShips, -1) != 0) {
    player.SetDirty();
  }
}

// The jump

/// For one that the transport brings home. What it carries on its way there does not matter.
static bool HasRoomForRelic(const LogicCapitalShip& transport) {
  int used, total;
  transport.GetTradeJobCapacity(used, total);
  return total >= Globals().RelicSize;
}

bool LogicCommandActivateStargate::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  // The cast gives null both for an object that is gone and for one that is no space building, so
  // one test covers the two.
  const auto* stargate = dynamic_cast<LogicSpaceBuilding*>(ss.GetStaticObjectByObjectId(m_stargate));
  if (m_ships.size() > c_maxShips || ss.IsBlueStar() || !stargate || stargate->m_data == tables.GetBlueStarScanner())
    return Refuse();
  if (m_sourceSolarSystemId != 0 && m_sourceSolarSystemId != ss.SolarSystemID) return Refuse();  // old orders lack it

  std::vector<LogicCapitalShip*> ships;
  int numBattleships = 0;
  for (const int id : m_ships) {
    LogicCapitalShip* ship = GetOwnShip(ss, id, playerId);
    if (!ship || ship->GetCapitalShipData()->IsDrone) return Refuse();
    if (!ship->GetOwnerPlayer()) return Refuse("TID_JUMP_CMD_ERROR_NO_PLAYER_INFO_AVAILABLE");
    if (ship->IsDisabled() && ss.IsYellowStar()) return Refuse("TID_JUMP_FAIL_DISABLED");
    // Tested only for transports leaving through a white star scanner; other ships and other gates
    // have no such demand.
    if (IsWhiteStarScanner(stargate) && ship->IsTransportFleet() && !HasRoomForRelic(*ship))
      return Refuse("TID_JUMP_CMD_ERROR_TRANSPORT_TOO_SMALL_FOR_WS", Text(Globals().RelicSize));
    // Each ship must be docked at the very gate that the order names. PendingJump is set on
    // execution, so a second order for a ship already on its way out is refused here.
    if (ship->DockedObjectID() != m_stargate || ship->PendingJump) return Refuse();
    if (std::ranges::count(ships, ship)) return Refuse();  // its artifacts would count twice
    numBattleships += IsBattleship(*ship);
    ships.push_back(ship);
  }
  // The flags are derived afresh from the real ships and must all agree with the order, since the
  // player check chose its limits by them. An empty list fails here too, which makes ships.back()
  // further down valid.
  bool bsGoing = false, otherGoing = false, bsReturning = false, otherReturning = false;
  if (!PopulateWSParams(ships, bsGoing, otherGoing, bsReturning, otherReturning) || bsGoing != m_isBSGoingToWhiteStar ||
      otherGoing != m_isOtherGoingToWhiteStar || bsReturning != m_isBSReturningFromWhiteStar ||
      otherReturning != m_isOtherReturningFromWhiteStar)
    return Refuse();
  if (numBattleships != m_numBattleships) return Refuse();
  // A ship upgraded since the order was made can change the price, and the order is then refused.
  // Preview mode lets the difference pass.
  if (GetFuelCost(ships) != m_fuelCost && !ss.client_FuturePreviewMode) return Refuse();

  bool isForeignGate = false;
  // In a red star the gate has to be the player's own. Where there are white star stats and the
  // setting asks for it, it has to be the gate of the ship's alliance; elsewhere any owner will
  // do.
  if (ss.IsRedStar()) {
    isForeignGate = stargate->OwnerPlayerId != playerId;
  } else if (Globals().DontAllowUseOfEnemyWSGate && ss.WhiteStarStats) {
    const LogicWhiteStarMissionStats& stats = *ss.WhiteStarStats;
    const bool isOfAlliance1 = ships.back()->m_allianceId == stats.Alliance1.m_allianceId;
    isForeignGate = m_stargate != (isOfAlliance1 ? stats.Alliance1JumpGate : stats.Alliance2JumpGate);
  }
  if (isForeignGate) return Refuse("TID_JUMP_CMD_ERROR_CANT_USE_OTHER_PLAYERS_GATE");
  // The red star flag must match the kind of gate in both directions: a red star scanner without
  // the flag is refused, and so is the flag at another gate. A claimed return must also start in a
  // red star.
  return (IsHeadingToRedStar(*stargate) == m_isBSGoingToRedStar && (!m_isBSReturningFromRedStar || ss.IsRedStar())) ||
         Refuse();
}

/// A player who takes his last ship out of his first red star, when nothing is left to fetch there, has done with it.
static bool IsAbandoningTutorialStar(const LogicSolarSystem& ss, const LogicStaticObject& stargate, int64_t playerId,
                                     const std::vector<int>& ships) {
  if (!ss.IsRedStar() || ss.SolarSystemGenLevel != 0) return false;
  const auto* planet = ss.GetClosestStaticObject<LogicPlanet>(stargate.m_position);
  // Ships of other players do not matter. If he has ships 5 and 7 here and the order names only 5,
  // the answer is false; with both named it is true, provided that the planet nearest the gate has
  // no trade jobs left.
  return planet && planet->m_lstTradeJobs.empty() &&
         std::ranges::all_of(ss.SortedShips.All(), [&](const LogicCapitalShip* ship) {
           return ship->OwnerPlayerId != playerId || std::ranges::find(ships, ship->ObjectID) != ships.end();
         });
}

void LogicCommandActivateStargate::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const LogicStaticObject& stargate = *ss.GetStaticObjectByObjectId(m_stargate);
  std::vector<LogicCapitalShip*> ships;
  for (const int id : m_ships) {
    LogicCapitalShip& ship = *ships.emplace_back(ss.GetCapitalShipByObjectId(id));
    // Marked before the callbacks run, and from now on the solar system check refuses this ship.
    ship.PendingJump = true;
    ship.OnShipJumping(IsWhiteStarScanner(&stargate));
    // Only a ship that leaves its owner's own system notes the gate and the system to come back
    // to. A jump out of any other system keeps the home noted earlier.
    if (ship.OwnerPlayerId == ss.OwnerPlayerId) {
      if (ship.IsTransportFleet()) ss.HasJumpedTransportShip = true;
      ship.HomeSystemReturnObjectID = ship.DockedObjectID();
      ship.HomeSystemID = ss.SolarSystemID;
    }
    LogicCallbacks::Instance->OnShipJumping(ship);
  }
  // Without a listener the ships are marked as jumping, but nothing here moves them to the other
  // system.
  if (!ss.Listener) return;
  if (IsAbandoningTutorialStar(ss, stargate, m_playerId, m_ships))
    ss.Listener->AbandonTutorialStarForPlayer(ss.SolarSystemID, m_playerId);
  ss.Listener->JumpShipsToOtherSystem(ships, m_targetSolarSystemId, server_allianceId);
}

// The caller gets a text only for a ship whose future cannot be predicted. A list that is too long
// or a missing ship gives false and leaves errorTid as it was.
bool LogicCommandActivateStargate::CanScheduleNow(std::string& errorTid, LogicSolarSystem& ss) const {
  if (m_ships.size() > c_maxShips) return false;
  for (const int id : m_ships) {
    const LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(id);
    if (!ship) return false;
    if (!ship->client_InUnpredictableTimeMachineMode) continue;
    errorTid = "TID_TM_OBJECT_UNPREDICTABLE";
    return false;
  }
  return true;
}

void LogicCommandActivateStargate::TakeCurrentPrice(LogicSolarSystem& ss) {
  // Brings a scheduled order up to the present cost, so that an upgrade made in the meantime does
  // not fail the price comparison. Ships that no longer exist add nothing.
  m_fuelCost = 0;
  for (const int id : m_ships)
    if (const LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(id)) m_fuelCost += GetFuelCost(*ship);
}

LogicCommand::ScheduledCommandDisplayInfo LogicCommandActivateStargate::client_GetScheduledCommandDisplayInfo(
    LogicSolarSystem& ss) const {
  // The first ship stands for the whole order. If the list is empty or that ship is gone, the name
  // stays blank.
  const LogicCapitalShip* ship = m_ships.empty() ? nullptr : ss.GetCapitalShipByObjectId(m_ships[0]);
  return {ship ? GetShipName(ship) : "", LogicDataTables::Instance->GetLocString("TID_FCMD_JUMP_OUT")};
}

std::string LogicCommandActivateStargate::debug_GetDescr() const {
  return m_ships.empty() ? "" : Text(" [", m_ships[0], "] ");
}

void LogicCommandActivateStargate::Io(Wire& a) {
  LogicFuelCostCommand::Io(a);
  // Written as 2 and replaced by the stored number when reading. The order of the fields is the
  // format, so a new field belongs at the end behind a higher version.
  int version = 2;
  a(version, m_follow, m_targetSolarSystemId, m_isBSGoingToRedStar, m_isBSReturningFromRedStar, m_numBattleships,
    m_stargate, m_ships, m_isBSGoingToWhiteStar, m_isOtherGoingToWhiteStar, m_isBSReturningFromWhiteStar,
    m_isOtherReturningFromWhiteStar);
  if (version >= 1) {
    // The flag goes through a local copy, so reading it sets m_goingToRS and leaves
    // m_isBSGoingToRedStar alone. An order of version 0 keeps no transports and m_goingToRS at its
    // default of false.
    bool goingToRedStar = m_isBSGoingToRedStar;
    a(m_numTransports, goingToRedStar);
    if (a.IsReading()) m_goingToRS = goingToRedStar;
  }
  // An order below version 2 leaves the source at its default of 0, which the checks take as
  // unknown.
  if (version >= 2) a(m_sourceSolarSystemId);
}
