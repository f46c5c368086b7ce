#include "tests/play/orders.h"

#include "logic/commands/cargo/artifacts.h"
#include "logic/commands/cargo/shipments.h"
#include "logic/commands/modules/modules.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/server/server.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/names.h"
#include "logic/commands/world/planets.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/lanes/warplanepathfinding.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/projectile.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

namespace {

using Order = std::unique_ptr<LogicCommand>;

/// Where and for whom an order is sought.
struct Search {
  LogicSolarSystem& System;
  LogicHumanPlayer& Player;
  std::mt19937& Chance;

  int Draw(size_t count) const { return int(Chance() % std::max<size_t>(count, 1)); }
  const auto& DrawFrom(const auto& list) const { return list[size_t(Draw(list.size()))]; }

  LogicCapitalShip* Ship(bool (*condition)(const LogicCapitalShip&) = nullptr) const {
    std::vector<LogicCapitalShip*> ships;
    for (LogicCapitalShip& ship : System.SortedShips)
      if (ship.OwnerPlayerId == Player.Id && (!condition || condition(ship))) ships.push_back(&ship);
    return ships.empty() ? nullptr : DrawFrom(ships);
  }
  /// One of a class, of the player or of anyone.
  template <class Object> Object* Find(bool own = true) const {
    std::vector<Object*> found;
    for (LogicStaticObject& object : System.SortedStaticObjects)
      if (auto* candidate = dynamic_cast<Object*>(&object); candidate && (!own || object.OwnerPlayerId == Player.Id))
        found.push_back(candidate);
    return found.empty() ? nullptr : DrawFrom(found);
  }
  LogicSpaceBuilding* Building(const LogicSpaceBuildingData* row) const {
    std::vector<LogicSpaceBuilding*> found;
    for (LogicStaticObject& object : System.SortedStaticObjects)
      if (object.m_data == row && object.OwnerPlayerId == Player.Id)
        found.push_back(static_cast<LogicSpaceBuilding*>(&object));
    return found.empty() ? nullptr : DrawFrom(found);
  }
  LogicVector2 Place() const {
    const LogicSector& sector = DrawFrom(System.HexGrid.Sectors);
    const int reach = System.HexGrid.EdgeSize;
    return sector.GetCenterPosition(System.HexGrid) +
           LogicVector2{Draw(size_t(reach)) - reach / 2, Draw(size_t(reach)) - reach / 2};
  }
};

template <class Command, class... Args> Order Make(Args&&... args) {
  return std::make_unique<Command>(std::forward<Args>(args)...);
}

Order Move(const Search& s) {
  LogicCapitalShip* ship = s.Ship();
  LogicStaticObject* target = s.Find<LogicStaticObject>(false);
  if (s.Draw(2) == 0) target = s.Find<LogicPlanet>(false);  // where there is something to do
  if (!ship || !target) return nullptr;
  int price = 0;
  LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(*ship, *target, 0, price);
  auto order = std::make_unique<LogicSetStaticObjectWaypointCommand>(*ship, *target, price);
  if (s.Draw(4) == 0) {  // by way of another object
    LogicStaticObject* stop = s.Find<LogicStaticObject>(false);
    order->compositeWaypoints = {stop->ObjectID, target->ObjectID};
    order->m_fuelCost = LogicWarpLanePathfinding::CalculateFuelUseForPath(*ship, {stop, target});
  }
  return order;
}

Order ProduceShip(const Search& s) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  LogicSpaceBuilding* shipyard = s.Building(tables.GetShipyard());
  const LogicCapitalShipData* rows[] = {tables.GetTransportShip(), tables.GetMinerShip(), tables.GetBattleship()};
  const LogicCapitalShipData& row = *s.DrawFrom(std::vector(std::begin(rows), std::end(rows)));
  return shipyard ? Make<LogicCommandProduceShip>(*shipyard, row, LogicCommandProduceShip::GetShipCost(row, s.Player),
                                                  s.Player.TechManager.GetShipUnlockedLevel(row))
                  : nullptr;
}

Order BuyBuilding(const Search& s) {
  const LogicPlanet* builder = s.Find<LogicPlanet>();
  const LogicSpaceBuildingData& row = s.DrawFrom(LogicDataTables::Instance->m_lstSpaceBuildingData);
  if (!builder || !row.CanBeBuilt) return nullptr;
  const LogicVector2 place = s.Place(), second = s.Place();
  auto order = std::make_unique<LogicBuySpaceBuildingCommand>(*builder, place.x, place.y, row);
  if (row.BuyInPairs) order->m_secondX = second.x, order->m_secondY = second.y;
  return order;
}

Order MoveBuilding(const Search& s) {
  const LogicSpaceBuilding* building = s.Find<LogicSpaceBuilding>();
  return building ? Make<LogicCommandMoveBuilding>(*building, s.Place()) : nullptr;
}

Order FinishConstruction(const Search& s) {
  const LogicSpaceBuilding* building = s.Find<LogicSpaceBuilding>();
  if (!building) return nullptr;
  const int seconds = building->GetRemainingConstructionOrUpgradeTimeInSeconds();
  return Make<LogicSpeedUpConstructionCommand>(*building, Globals().GetNumPremiumCurrencyForTime(seconds));
}

Order LinkHubs(const Search& s) {
  const LogicSpaceBuildingData* hub = LogicDataTables::Instance->GetWarpLaneHub();
  const LogicSpaceBuilding *source = s.Building(hub), *target = s.Building(hub);
  return source ? Make<LogicCommandLinkWarpGateHubs>(*source, *target) : nullptr;
}

Order Load(const Search& s) {
  const LogicCapitalShip* ship = s.Ship([](const LogicCapitalShip& transport) {
    const LogicStaticObject* dock = transport.GetDockedObject();
    return transport.IsTransportFleet() && dock && !dock->m_lstTradeJobs.empty();
  });
  return ship ? Make<LogicLoadJobOnFleetCommand>(*ship, *ship->GetDockedObject(),
                                                 *s.DrawFrom(ship->GetDockedObject()->m_lstTradeJobs))
              : nullptr;
}

Order Unload(const Search& s) {
  const LogicCapitalShip* ship = s.Ship();
  const LogicStaticObject* dock = ship ? ship->GetDockedObject() : nullptr;
  return dock && !ship->m_lstCarriedJobs.empty()
             ? Make<LogicUnloadJobFromFleetCommand>(*ship, *dock, *s.DrawFrom(ship->m_lstCarriedJobs))
             : nullptr;
}

Order InstallModule(const Search& s) {
  const LogicCapitalShip* ship = s.Ship();
  if (!ship || ship->ModuleSlots.empty()) return nullptr;
  const int slot = s.Draw(ship->ModuleSlots.size());
  if (s.Draw(10) == 0) return Make<LogicInstallModuleCommand>(*ship, nullptr, slot, 0);
  const LogicModuleData& row = s.DrawFrom(LogicDataTables::Instance->m_lstModuleData);
  const int level = s.Player.TechManager.GetModuleUnlockLevel(row.m_dataIndex);
  return level >= 0 ? Make<LogicInstallModuleCommand>(*ship, &row, slot, level) : nullptr;
}

Order ActivateModule(const Search& s) {
  LogicCapitalShip* ship = s.Ship();
  if (!ship) return nullptr;
  std::vector<LogicModule*> modules;
  for (LogicModule& module : ship->GetModules())
    if (module.CanBeActivated()) modules.push_back(&module);
  if (modules.empty()) return nullptr;
  const LogicGameObject* target = s.Find<LogicStaticObject>(false);
  if (s.Draw(3) == 0) target = s.DrawFrom(s.System.SortedShips.All());
  return Make<LogicCommandActivateModule>(*ship, *s.DrawFrom(modules), target);
}

Order RevealSector(const Search& s) {
  const LogicSector& sector = s.DrawFrom(s.System.HexGrid.Sectors);
  const LogicSpaceBuilding* scanner =
      LogicUnlockSectorCommand::GetAvailableScannerToRevealSector(s.System, s.Player.Id, sector);
  return scanner ? Make<LogicUnlockSectorCommand>(sector, *scanner) : nullptr;
}

Order RedirectRocket(const Search& s) {
  if (s.System.SortedProjectiles.size() == 0) return nullptr;
  return Make<LogicSetProjectileWaypointCommand>(*s.DrawFrom(s.System.SortedProjectiles.All()),
                                                 *s.Find<LogicStaticObject>(false));
}

Order SwitchModulator(const Search& s) {
  const LogicSpaceBuilding* modulator = s.Building(LogicDataTables::Instance->GetTimeModulator());
  return modulator ? Make<LogicCommandSetTimeModulatorActive>(*modulator, !s.System.IsTimeModulationActive()) : nullptr;
}

Order UseRelay(const Search& s) {
  const LogicSpaceBuilding* relay = s.Building(LogicDataTables::Instance->GetShipmentRelay());
  return relay ? Make<LogicCommandActivateShipmentTeleport>(*relay, s.DrawFrom(s.System.HexGrid.Sectors)) : nullptr;
}

// Orders for one object that need nothing else
template <class Command> Order ForShip(const Search& s) {
  const LogicCapitalShip* ship = s.Ship();
  return ship ? Make<Command>(*ship) : nullptr;
}
template <class Command> Order ForBuilding(const Search& s) {
  const LogicSpaceBuilding* building = s.Find<LogicSpaceBuilding>();
  return building ? Make<Command>(*building) : nullptr;
}
template <class Command> Order ForResearch(const Search& s) {
  const LogicSpaceBuilding* station = s.Building(LogicDataTables::Instance->GetResearchStation());
  return station ? Make<Command>(*station, s.Draw(4)) : nullptr;
}

Order UpgradePlanet(const Search& s) {
  const LogicPlanet* planet = s.Find<LogicPlanet>();
  return planet ? Make<LogicUpgradePlanetCommand>(*planet, planet->GetNextUpgradeCost()) : nullptr;
}

Order FinishPlanet(const Search& s) {
  const LogicPlanet* planet = s.Find<LogicPlanet>();
  return planet ? Make<LogicSpeedUpPlanetUpgradeCommand>(*planet) : nullptr;
}

Order Colonize(const Search& s) {
  const LogicPlanet* planet = s.Find<LogicPlanet>(false);
  return planet ? Make<LogicColonizePlanetCommand>(*planet, s.Player) : nullptr;
}

Order UpgradeBuilding(const Search& s) {
  const LogicSpaceBuilding* building = s.Find<LogicSpaceBuilding>();
  return building ? Make<LogicUpgradeBuildingCommand>(*building, building->GetUpgradeCost()) : nullptr;
}

Order Disband(const Search& s) {  // not the last ones
  return s.System.SortedShips.size() > 6 ? ForShip<LogicDisbandFleetCommand>(s) : nullptr;
}

Order FetchShipments(const Search& s) {
  const LogicStaticObject* object = s.Find<LogicStaticObject>();
  return object ? Make<LogicRefreshTradeJobsNowCommand>(*object, s.Player) : nullptr;
}

Order NameObject(const Search& s) {
  const LogicStaticObject* object = s.Find<LogicStaticObject>();
  return object ? Make<LogicChangeStaticObjectNameCommand>(*object, Text("Port ", s.Draw(100))) : nullptr;
}

Order NameShip(const Search& s) {
  const LogicCapitalShip* ship = s.Ship();
  return ship ? Make<LogicChangeFleetNameCommand>(*ship, Text("Ship ", s.Draw(100))) : nullptr;
}

Order BuyArtifact(const Search& s) {
  return Make<LogicCommandBuyArtifact>(s.DrawFrom(LogicDataTables::Instance->m_lstArtifactData));
}

Order ViewObjectives(const Search&) { return Make<LogicCommandFinishViewObjectivesTutorialStep>(); }

struct Kind {
  int Type;
  Order (*Think)(const Search&);
  int Share = 1;
  bool TakesLuck = false;
};

const Kind c_kinds[] = {
    // First what needs the ships where they are at the beginning
    {18, Colonize},
    {32, FetchShipments},
    {31, Load},
    {55, Unload},
    {15, Move, 10},
    {8, ForShip<LogicCancelWaypointsCommand>},
    {21, ForShip<LogicCommandFleetCancelDepart>},
    {22, ForShip<LogicCommandFleetDepartNow>},
    {3, ProduceShip},
    {41, InstallModule},
    {66, ActivateModule},
    {88, RedirectRocket, 1, true},
    {73, ForShip<LogicCommandRepairShipNow>, 1, true},
    {42, NameShip},
    {26, Disband},
    {5, UpgradePlanet},
    {57, FinishPlanet},
    {24, BuyBuilding},
    {16, FinishConstruction},
    {20, UpgradeBuilding},
    {86, ForBuilding<LogicCancelBuildingConstructionCommand>},
    {76, MoveBuilding},
    {33, NameObject},
    {28, LinkHubs},
    {87, SwitchModulator},
    {91, UseRelay},
    {61, RevealSector},
    {65, ForBuilding<LogicCommandSpeedUpSectorUnlock>},
    {75, BuyArtifact},
    {63, ForResearch<LogicCommandFinishArtifactResearchNow>},
    {64, ForResearch<LogicCommandClaimResearchedArtifactRewards>},
    {78, ForResearch<LogicCommandSalvageArtifact>},
    {79, ViewObjectives},
};

}  // namespace

CommandRef OrderGiver::Next(LogicSolarSystem& system, LogicHumanPlayer& player) {
  const Search search{system, player, m_chance};
  std::vector<Kind> kinds(std::begin(c_kinds), std::end(c_kinds));
  std::ranges::stable_sort(kinds, {}, [this](const Kind& kind) { return Given[kind.Type] / kind.Share; });
  for (const Kind& kind : kinds)
    for (int tries = 0; tries < 30; ++tries) {
      Order order = kind.Think(search);
      if (!order) continue;
      order->m_playerId = player.Id;
      if (!order->IsValidCommandForPlayer(player) || !order->IsValidCommandForSolarSystem(system, player.Id)) continue;
      ++Given[kind.Type];
      return order;
    }
  return nullptr;
}

std::string OrderGiver::GetMissing() const {
  std::string missing;
  for (const Kind& kind : c_kinds) {
    const auto given = Given.find(kind.Type);
    if (!kind.TakesLuck && (given == Given.end() || given->second == 0)) missing += Text(kind.Type, " ");
  }
  return missing;
}

CommandRef Transmit(CommandRef order) {
  Writer writer;
  IoCommand(writer, order);
  Reader reader(writer.m_bytes);
  CommandRef received;
  IoCommand(reader, received);
  return received;
}
