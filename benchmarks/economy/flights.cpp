#include "benchmarks/economy/robot.h"
#include "logic/commands/cargo/shipments.h"
#include "logic/commands/modules/modules.h"
#include "logic/core/datatables.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/ships/korvathstation.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/stationdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/planet.h"
#include "tests/play/ways.h"

static bool IsSafe(const LogicSolarSystem& system, LogicVector2 from, LogicVector2 to) {
  return !system.HexGrid.HasSectorOnWay(from, to, [](const LogicSector& sector) { return sector.HasKorvath(); });
}

/// Only battleships fly where the Korvath are.
void Robot::Send(const LogicCapitalShip& ship, const LogicStaticObject& target, int reserve) {
  using Move = LogicSetStaticObjectWaypointCommand;
  const LogicStaticObject& stop = FindNextStop(ship, target);
  if (!ship.IsCombatShip() && !IsSafe(GetHome(), ship.GetBasePosition(), stop.m_position)) return;
  int price = 0;
  Move::GetFuelCost_FromEndOfRouteToNewWaypoint(ship, stop, 0, price);
  if (HasHydrogen(price + reserve)) m_home.TakeOrder(m_player, std::make_shared<Move>(ship, stop, price));
}

// Trade

/// What a reward is worth that lies so far away: a start and a landing take as long as some way.
static double GetWorth(double reward, const LogicStaticObject& from, const LogicStaticObject& to) {
  if (!IsSafe(*from.m_solarSystem, from.m_position, to.m_position)) return 0;
  return reward / (3000 + LogicVector2::distance(from.m_position, to.m_position));
}

/// Where most can be earned, or nothing.
static const LogicStaticObject* FindBest(const std::map<int, int>& rewards, const LogicStaticObject& from) {
  const LogicStaticObject* best = nullptr;
  double most = 0;
  for (const auto& [id, reward] : rewards)
    if (const LogicStaticObject* object = from.m_solarSystem->GetStaticObjectByObjectId(id))
      if (const double worth = GetWorth(reward, from, *object); worth > most) most = worth, best = object;
  return best;
}

/// Each takes what pays best, and flies where most of it goes. An empty one fetches shipments that nobody else does.
/// Trade leaves some hydrogen for everything else.
void Robot::SendTransports() {
  const LogicCapitalShipData* kind = LogicDataTables::Instance->GetTransportShip();
  std::set<int> destinations = GetDestinations(kind);
  for (const LogicCapitalShip* ship : GetIdleShips(kind)) {
    if (!ship->GetDockedObject()) {  // the asteroids that it stopped at are gone
      Send(*ship, *GetHome().GetHomePlanet());
      continue;
    }
    const LogicStaticObject& dock = *ship->GetDockedObject();
    const LogicStaticObject* target = FindBest(Load(*ship), dock);
    if (!target) target = FindBest(CountWaitingRewards(dock, destinations), dock);
    if (!target) continue;
    destinations.insert(target->ObjectID);
    Send(*ship, *target, GetEconomy().MaxFuelStorage / 10);
  }
}

/// Of the shipments at all other places, but for some.
std::map<int, int> Robot::CountWaitingRewards(const LogicStaticObject& dock, const std::set<int>& exceptions) const {
  std::map<int, int> rewards;
  for (const LogicStaticObject* object : GetObjects<LogicStaticObject>())
    if (IsOwn(*object) && object != &dock && !exceptions.contains(object->ObjectID))
      for (const auto& item : object->m_lstTradeJobs) rewards[object->ObjectID] += item->ShipmentReward;
  return rewards;
}

/// Gives what is then aboard, by its destination.
std::map<int, int> Robot::Load(const LogicCapitalShip& ship) {
  const LogicStaticObject& dock = *ship.GetDockedObject();
  std::map<int, int> rewards;
  for (const auto& item : ship.m_lstCarriedJobs) rewards[item->ShipmentDestinationObjectId] += item->ShipmentReward;
  std::multimap<double, const LogicTransportItem*, std::greater<>> shipments;
  for (const auto& item : dock.m_lstTradeJobs)
    if (const auto* target = GetHome().GetStaticObjectByObjectId(item->ShipmentDestinationObjectId))
      shipments.emplace(GetWorth(item->ShipmentReward, dock, *target), item.get());
  int room = ship.GetFreeCapacity();
  for (const auto& [worth, item] : shipments) {
    if (--room < 0 || worth <= 0) break;
    rewards[item->ShipmentDestinationObjectId] += item->ShipmentReward;
    m_home.TakeOrder(m_player, std::make_shared<LogicLoadJobOnFleetCommand>(ship, dock, *item));
  }
  return rewards;
}

// Mining

static int CountHydrogen(const LogicSector& sector) {
  int hydrogen = 0;
  for (const LogicAsteroidField& field : sector.SortedAsteroidFields)
    hydrogen += field.GetMineralQuantityRemainingInteger();
  return hydrogen;
}

static const LogicSector* FindRichestSector(const LogicHexGridMap& grid, const std::set<const LogicSector*>& taken) {
  const LogicSector* richest = nullptr;
  int most = 250;  // less is not worth the way
  for (const LogicSector& sector : grid.Sectors)
    if (const int hydrogen = CountHydrogen(sector); hydrogen > most && !sector.HasKorvath() && !taken.contains(&sector))
      most = hydrogen, richest = &sector;
  return richest;
}

/// Where miners are, or will be.
std::set<const LogicSector*> Robot::GetMinedSectors() const {
  std::set<const LogicSector*> sectors;
  for (const int id : GetDestinations(LogicDataTables::Instance->GetMinerShip()))
    if (const LogicStaticObject* object = GetHome().GetStaticObjectByObjectId(id))  // it may have been mined out
      sectors.insert(GetHome().HexGrid.GetSectorAtPosition(object->m_position));
  for (const LogicCapitalShip& ship : GetHome().SortedShips)
    if (ship.GetLogicComponent<LogicMiningComponent>()) sectors.insert(ship.m_sector);
  return sectors;
}

/// One to each of the richest sectors. There they come and go by themselves, until it is empty.
void Robot::SendMiners() {
  if (GetEconomy().GetStoredFuel() >= GetEconomy().MaxFuelStorage) return;
  std::set<const LogicSector*> taken = GetMinedSectors();
  for (const LogicCapitalShip* ship : GetIdleShips(LogicDataTables::Instance->GetMinerShip())) {
    const auto& mining = *ship->GetLogicComponent<LogicMiningComponent>();
    if (mining.m_mining || mining.m_waitingForHydrogenStatus) continue;
    const LogicSector* sector = FindRichestSector(GetHome().HexGrid, taken);
    if (!sector) return;
    taken.insert(sector);
    Send(*ship, *sector->SortedAsteroidFields.All().front());
  }
}

// Fights

namespace {
/// Of a fleet: who is twice as strong wins without great losses.
struct Strength {
  double Damage = 0, Health = 0;  // a second; hull and shield
  double Get() const { return Damage * Health; }

  void Add(const LogicCapitalShip& ship) {
    Health += ship.CurrentHP();
    for (const LogicModule& module : ship.GetModules()) {
      Damage += std::max(module.m_data->BaseDPS[module.FixedUpgradeLevel],
                         module.m_data->MaxDPS[module.FixedUpgradeLevel] / 2);
      Health += module.m_data->ShieldStrength[module.FixedUpgradeLevel];
    }
  }
};
}  // namespace

static double GetKorvathStrength(const LogicSector& sector) {
  Strength strength;
  for (const LogicCapitalShip& ship : sector.SortedShips)
    if (ship.OwnerPlayerId == 0) strength.Add(ship);
  for (const LogicKorvathStation& station : sector.SortedKorvathStations) {
    strength.Damage += station.GetStationData().DPS;
    strength.Health += station.GetStationData().MaxHP + station.GetStationData().MaxShield;
  }
  return strength.Get();
}

/// A base does not come to its enemies.
static const LogicStaticObject* FindPlaceToFight(const LogicSector& sector, const LogicHexGridMap& grid) {
  for (const LogicKorvathStation& station : sector.SortedKorvathStations) return &station;
  return sector.GetClosestMoveTarget(sector.GetCenterPosition(grid));
}

/// In the sector that is held most weakly, if that is weak enough.
static const LogicStaticObject* FindTarget(const LogicSolarSystem& home, double strength) {
  const LogicStaticObject* target = nullptr;
  for (const LogicSector& sector : home.HexGrid.Sectors)
    if (const LogicStaticObject* place = FindPlaceToFight(sector, home.HexGrid);
        place && sector.HasKorvath() && sector.IsVisibleByPlayer(home.OwnerPlayerId) &&
        GetKorvathStrength(sector) < strength)
      strength = GetKorvathStrength(sector), target = place;
  return target;
}

/// All together free the sector that is held most weakly, when they are sure to win, and go home to be repaired.
void Robot::SendBattleships() {
  Ships ships = GetIdleShips(LogicDataTables::Instance->GetBattleship());
  std::erase_if(ships, [](const LogicCapitalShip* ship) { return ship->GetCombatComponent()->HasAnyTargetId(); });
  const auto isHurt = [](const LogicCapitalShip* ship) { return ship->CurrentHP() < ship->MaxHP(); };
  if (std::ranges::any_of(ships, isHurt)) {
    for (const LogicCapitalShip* ship : ships)
      if (isHurt(ship) && !ship->IsDockedOnHealingObject()) Send(*ship, *GetHome().GetHomePlanet());
    return;
  }
  Strength strength;
  for (const LogicCapitalShip* ship : ships) strength.Add(*ship);
  if (const LogicStaticObject* target = FindTarget(GetHome(), strength.Get() / 2))
    for (const LogicCapitalShip* ship : ships) Send(*ship, *target);
}

/// Those that serve trade and mining, as soon as they can be used again.
void Robot::UseModules() {
  std::vector<CommandRef> orders;
  for (const LogicCapitalShip& ship : GetHome().SortedShips)
    for (const LogicModule& module : ship.GetModules())
      if (const auto slot = module.m_data->SlotType;
          IsOwn(ship) && (slot == ModuleSlotType::Trade || slot == ModuleSlotType::Mining))
        orders.push_back(std::make_shared<LogicCommandActivateModule>(ship, module, nullptr));
  for (const CommandRef& order : orders)
    if (HasHydrogen(order->GetPrice().Amount)) Give(order);
}
