#include "benchmarks/economy/robot.h"
#include "logic/commands/modules/modules.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/planets.h"
#include "logic/core/datatables.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/progress.h"

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

/// Again and again the cheapest, until that costs more than he has.
void Robot::Spend() {
  const auto buy = [this](const Offer& offer) { return offer.Price <= GetEconomy().GetStoredBC() && offer.Buy(); };
  for (bool isBuying = true; isBuying;) {
    m_offers.clear();
    OfferPlanets();
    OfferBuildings();
    OfferSectors();
    OfferShips();
    OfferModules();
    std::ranges::stable_sort(m_offers, {}, &Offer::Price);
    isBuying = std::ranges::any_of(m_offers, buy);
    if (!isBuying) return;
    ++Notes.Purchases;
    m_minutesWaited = 0;
  }
}

void Robot::OfferOrder(const CommandRef& order) {
  m_offers.push_back({order->GetPrice().Amount, [=, this] { return Give(order); }});
}

// Planets

void Robot::OfferPlanets() {
  for (const LogicPlanet* planet : GetObjects<LogicPlanet>()) {
    const LogicSector& sector = *GetHome().HexGrid.GetSectorAtPosition(planet->m_position);
    if (IsOwn(*planet) && planet->m_ticksLeftToColonizeOrUpgrade < 0 && planet->CanUpgrade())
      OfferOrder(std::make_shared<LogicUpgradePlanetCommand>(*planet, planet->GetNextUpgradeCost()));
    if (planet->OwnerPlayerId == 0 && planet->m_colonizingPlayerId == 0 && sector.IsVisibleByPlayer(GetData().Id) &&
        !sector.HasKorvath())
      m_offers.push_back({GetEconomy().GetNextPlanetColonizeCost(), [=, this] { return Colonize(*planet); }});
  }
}

/// Takes a ship there.
bool Robot::Colonize(const LogicPlanet& planet) {
  if (Give(std::make_shared<LogicColonizePlanetCommand>(planet, GetData()))) return true;
  const LogicCapitalShipData* kind = Tables().GetTransportShip();
  const Ships ships = GetIdleShips(kind);
  if (!ships.empty() && !GetDestinations(kind).contains(planet.ObjectID)) Send(*ships[0], planet);
  return false;
}

// Buildings

void Robot::OfferBuildings() {
  std::string reason;
  for (const LogicSpaceBuildingData& row : Tables().m_lstSpaceBuildingData)
    if (row.CanBeBuilt && !row.BuyInPairs && GetHome().CanBuildBuildingForPlayer(row, GetData().Id, reason) &&
        LogicBuySpaceBuildingCommand::CanBuildAdditionalBuildings(row, GetHome(), GetData().Id))
      m_offers.push_back({LogicBuySpaceBuildingCommand::GetBuildingCost(row, GetHome(), GetData().Id),
                          [&row, this] { return Build(row); }});
  for (const LogicSpaceBuilding* building : GetObjects<LogicSpaceBuilding>())
    if (IsOwn(*building) && building->CanBeUpgraded() && !building->IsUnderConstruction())
      OfferOrder(std::make_shared<LogicUpgradeBuildingCommand>(*building, building->GetUpgradeCost()));
}

/// Anywhere that has room; a scanner only beside what it can reveal.
bool Robot::Build(const LogicSpaceBuildingData& row) {
  const LogicHexGridMap& grid = GetHome().HexGrid;
  const auto isUnknown = [this](const LogicSector* sector) {
    return !sector->IsVisibleByPlayer(GetData().Id) && !sector->HasAdjacentShortRangeScanner(GetHome());
  };
  std::string reason;
  for (const LogicSector& sector : grid.Sectors) {
    if (row.CanScanSectors && std::ranges::none_of(grid.GetAdjacentSectors(sector), isUnknown)) continue;
    for (const LogicPlanet* builder : GetObjects<LogicPlanet>()) {
      if (!IsOwn(*builder) || builder->m_upgradeLevel + 1 < row.RequiredPlanetLevel ||
          !LogicBuySpaceBuildingCommand::IsSectorValidForBuilding(sector, row, *builder, reason))
        continue;
      for (int angle = 0; angle < 360; angle += 30)
        for (int distance = 500; distance < grid.EdgeSize; distance += 500) {
          const LogicVector2 place = sector.GetCenterPosition(grid) + LogicMath::VectorFromPolarCoords(angle, distance);
          if (Give(std::make_shared<LogicBuySpaceBuildingCommand>(*builder, place.x, place.y, row))) return true;
        }
      break;  // what has no room for one has none for the others
    }
  }
  return false;
}

void Robot::OfferSectors() {
  for (const LogicSector& sector : GetHome().HexGrid.Sectors)
    if (const LogicSpaceBuilding* scanner =
            LogicUnlockSectorCommand::GetAvailableScannerToRevealSector(GetHome(), GetData().Id, sector);
        scanner && !sector.IsVisibleByPlayer(GetData().Id))
      OfferOrder(std::make_shared<LogicUnlockSectorCommand>(sector, *scanner));
}

// Ships and their modules

void Robot::OfferShips() {
  const LogicSpaceBuilding* shipyard = GetBuilding(Tables().GetShipyard());
  if (!shipyard) return;
  auto& production = *shipyard->GetLogicComponent<LogicShipProductionComponent>();
  const std::pair<const LogicCapitalShipData*, int> shares[] = {{Tables().GetTransportShip(), m_habits.Transports},
                                                                {Tables().GetMinerShip(), m_habits.Miners},
                                                                {Tables().GetBattleship(), m_habits.Battleships}};
  for (const auto& [kind, percent] : shares) {
    const int level = GetData().TechManager.GetShipUnlockedLevel(*kind);
    if (100 * production.GetNumShipsBuilt(kind->m_dataIndex) <= percent * production.GetTotalNumShipsBuilt())
      OfferOrder(std::make_shared<LogicCommandProduceShip>(
          *shipyard, *kind, LogicCommandProduceShip::GetShipCost(*kind, GetData()), level));
    // The tutorial waits for its own purchases.
    if (level + 1 >= kind->m_levels || GetData().TutorialManager.GetTutorialStepData()) continue;
    LogicMessageUpgradeShipDesign design;
    design.ShipDataIndex = kind->m_dataIndex;
    design.LevelToUpgradeTo = level + 1;
    design.Cost = LogicMessageUpgradeShipDesign::GetCost(*kind, level + 1, GetData());
    m_offers.push_back({design.Cost, [=, this] { return Ask(LogicMessageUpgradeShipDesign(design)); }});
  }
}

void Robot::OfferModules() {
  for (const LogicModuleData& module : Tables().m_lstModuleData) {
    LogicMessageStartModuleUpgrade research;
    research.ModuleIndex = module.m_dataIndex;
    if (int price = 0; GetData().TechManager.CanStartModuleUpgrade(module, price))
      m_offers.push_back({price, [=, this] { return Ask(LogicMessageStartModuleUpgrade(research)); }});
  }
  for (const LogicCapitalShip& ship : GetHome().SortedShips)
    for (const LogicModuleSlot& slot : ship.ModuleSlots)
      if (const LogicModuleData* module = IsOwn(ship) ? ChooseModule(ship, slot) : nullptr)
        OfferOrder(std::make_shared<LogicInstallModuleCommand>(
            ship, module, slot.SlotIndex, GetData().TechManager.GetModuleUnlockLevel(module->m_dataIndex)));
}

/// What a slot has is kept up to date. A free one gets the dearest module that the ship does not carry.
const LogicModuleData* Robot::ChooseModule(const LogicCapitalShip& ship, const LogicModuleSlot& slot) const {
  const auto getLevel = [this](const LogicModuleData& row) {
    return GetData().TechManager.GetModuleUnlockLevel(row.m_dataIndex);
  };
  if (slot.Module)
    return slot.Module->FixedUpgradeLevel < getLevel(*slot.Module->m_data) ? slot.Module->m_data : nullptr;
  const LogicModuleData* dearest = nullptr;
  for (const LogicModuleData& row : Tables().m_lstModuleData)
    if (row.SlotType == slot.SlotType && getLevel(row) >= 0 && !ship.GetModule(&row) &&
        (!dearest || row.BCCost[getLevel(row)] > dearest->BCCost[getLevel(*dearest)]))
      dearest = &row;
  return dearest;
}
