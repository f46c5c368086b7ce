#include "logic/commands/jumps/stargate.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/core/raisedmap.h"
#include "logic/core/time.h"
#include "logic/missions/whitestar.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"
#include "server/gameserver.h"
#include "server/natives.h"

// How natives play red and white stars: with the ships of their homes, by the orders that a player gives.

namespace {

const LogicSpaceBuilding* FindBuilding(const LogicSolarSystem& system, const Player& owner,
                                       const LogicSpaceBuildingData* row) {
  return system.GetClosestStaticObject<LogicSpaceBuilding>({0, 0}, owner.Data.Id, -1, false, row);
}

LogicCapitalShip* FindShip(LogicSolarSystem& system, const Player& owner, const LogicCapitalShipData* kind) {
  for (LogicCapitalShip& ship : system.SortedShips)
    if (ship.m_data == kind && ship.OwnerPlayerId == owner.Data.Id) return &ship;
  return nullptr;
}

bool IsBusy(const LogicCapitalShip& ship) {
  const LogicWaypointTravelComponent& travel = *ship.GetWaypointTravelComponent();
  return ship.PendingJump || ship.IsLoadingShipment() || travel.IsTravelling() || travel.IsPreparingToDepart();
}

void Send(Player& native, HostedSystem& host, const LogicCapitalShip& ship, const LogicStaticObject& target) {
  if (ship.DockedObjectID() == target.ObjectID) return;
  int price = 0;
  LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(ship, target, 0, price);
  host.TakeOrder(native, std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, target, price));
}

void Jump(Player& native, HostedSystem& host, LogicCapitalShip& ship, const LogicStaticObject& gate, int64_t target) {
  const bool isForRedStar = LogicCommandActivateStargate::IsHeadingToRedStar(gate);
  host.TakeOrder(native, std::make_shared<LogicCommandActivateStargate>(std::vector{&ship}, false, target, isForRedStar,
                                                                        false, gate));
}

const LogicStaticObject& FindGate(const LogicSolarSystem& star, const Player& native, const LogicCapitalShip& ship) {
  if (!star.WhiteStarStats) return *FindBuilding(star, native, LogicDataTables::Instance->GetStargate());
  const LogicWhiteStarMissionStats& stats = *star.WhiteStarStats;
  return *star.GetStaticObjectByObjectId(ship.m_allianceId == stats.Alliance1.m_allianceId ? stats.Alliance1JumpGate
                                                                                           : stats.Alliance2JumpGate);
}

/// A planet where relics or artifacts lie: the nearest to the gate for the first ship of a kind, the next one for the
/// second. So allies share them, and each transport has a battleship at its side.
const LogicStaticObject* FindLoot(const LogicSolarSystem& star, const LogicCapitalShip& ship,
                                  const LogicStaticObject& gate) {
  RaisedMap<const LogicStaticObject*> places;
  for (const LogicStaticObject& object : star.SortedStaticObjects)
    if (!object.m_lstTradeJobs.empty())
      places.Add(LogicVector2::distance(gate.GetPosition(), object.GetPosition()), &object);
  if (places.empty()) return nullptr;
  const auto number = std::ranges::count_if(star.SortedShips.All(), [&](const LogicCapitalShip* other) {
    return other->m_data == ship.m_data && other->m_allianceId == ship.m_allianceId && other->ObjectID < ship.ObjectID;
  });
  return (places.begin() + number % std::ssize(places))->second;
}

/// Whether a ship can still fly there and back, and load. One that is there returns in time.
bool IsTimeFor(const LogicSolarSystem& star, const LogicCapitalShip& ship, const LogicStaticObject& gate,
               const LogicStaticObject& place) {
  const int distance = LogicVector2::distance(gate.GetPosition(), place.GetPosition());
  const int way = ship.client_GetTimeToTravelDistance(distance, place.ObjectID) * LogicTime::TicksPerSecond;
  return star.m_star->GetTicksUntilStarExplosion() > 3 * way;
}

/// In the star: a transport brings home what lies at one planet, and a battleship fights for it. Whoever has nothing to
/// do waits at the gate, where the explosion harms nobody.
void Steer(Player& native, HostedSystem& host, LogicCapitalShip& ship) {
  if (IsBusy(ship)) return;
  const LogicSolarSystem& star = host.Wake();
  const LogicStaticObject& gate = FindGate(star, native, ship);
  if (!ship.m_lstCarriedJobs.empty()) {
    if (ship.DockedObjectID() != gate.ObjectID) return Send(native, host, ship, gate);
    return Jump(native, host, ship, gate, native.Data.HomeSolarSystemId);
  }
  const LogicStaticObject* const loot = FindLoot(star, ship, gate);
  Send(native, host, ship, loot && IsTimeFor(star, ship, gate, *loot) ? *loot : gate);
}

/// At home: it flies to the scanner, and from there to the star. A lost one is built anew.
void Join(Player& native, const LogicSpaceBuildingData* scannerRow, const LogicCapitalShipData* kind, int64_t starId) {
  HostedSystem& home = *native.Server.FindHome(native);
  if (!home.TryToWake()) return;
  const LogicSpaceBuilding* scanner = FindBuilding(home.Wake(), native, scannerRow);
  if (!scanner) return;
  LogicCapitalShip* ship = FindShip(home.Wake(), native, kind);
  if (!ship) {
    const LogicSpaceBuilding* shipyard = FindBuilding(home.Wake(), native, LogicDataTables::Instance->GetShipyard());
    if (shipyard)
      home.TakeOrder(native, std::make_shared<LogicCommandProduceShip>(
                                 *shipyard, *kind, LogicCommandProduceShip::GetShipCost(*kind, native.Data),
                                 native.Data.TechManager.GetShipUnlockedLevel(*kind)));
  } else if (!IsBusy(*ship)) {
    if (ship->DockedObjectID() == scanner->ObjectID) Jump(native, home, *ship, *scanner, starId);
    else Send(native, home, *ship, *scanner);
  }
}

}  // namespace

void Natives::Fight(Player& native) {
  const auto& info = native.Data.WhiteStarInfo;
  if (!info || info->ParticipationStatus != 0) return;
  HostedSystem* const star = m_server.FindSystem(info->StarID);
  if (!star || !star->IsRunning() || star->IsOver()) return;
  const int tick = star->Wake().m_tickConfig->LastSimulatedTick;
  if (std::exchange(m_lastTicks[native.Data.Id], tick) == tick) return;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (const LogicCapitalShipData* kind : {tables.GetTransportShip(), tables.GetBattleship()}) {
    if (LogicCapitalShip* ship = FindShip(star->Wake(), native, kind)) Steer(native, *star, *ship);
    else Join(native, tables.GetWhiteStarScanner(), kind, star->Id);
  }
}

/// One battleship clears the way. What lies there is for those who play.
void Natives::Escort(Player& native) {
  const LogicStarManager& mission = native.Data.RedStarManager;
  HostedSystem* const star = m_server.FindSystem(mission.CurrentStarId);
  if (!star || !star->IsRunning() || star->IsOver()) return;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  if (LogicCapitalShip* ship = FindShip(star->Wake(), native, tables.GetBattleship())) Steer(native, *star, *ship);
  else if (mission.NumBattleshipsSent == 0) Join(native, tables.GetRedStarScanner(), tables.GetBattleship(), star->Id);
}
