#include "logic/world/components/shipproductioncomponent.h"

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/state.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"

// Players build transports, miners and battleships, the first rows.
static constexpr int NumBuildableTypes = 3;

LogicCapitalShip& LogicShipProductionComponent::ProduceShip(const LogicCapitalShipData& ShipBeingBuilt, int level,
                                                            LogicStaticObject* overrideInitialDockedObj) {
  auto made = std::make_unique<LogicCapitalShip>(&ShipBeingBuilt, true);
  made->SetOwnerPlayer(m_owner.OwnerPlayerId);
  made->UpgradeToLevel(level);
  LogicStaticObject* dock = overrideInitialDockedObj;
  if (!dock) dock = dynamic_cast<LogicStaticObject*>(&m_owner);
  LogicCapitalShip& ship = m_owner.m_solarSystem->AddFleet(std::move(made), false, dock, 0);
  if (ship.Listener) ship.Listener->OnNewShipProduced();
  return ship;
}

void LogicShipProductionComponent::RegisterShip(int dataidx) {
  if (dataidx >= NumBuildableTypes)
    return LogicCallbacks::Instance->debug_error(Text("Attempting to register non buildable ship type ", dataidx));
  auto count = FindCount(dataidx);
  if (count == ShipsBuilt.end()) count = ShipsBuilt.insert(count, {dataidx, 0});
  ++count->second;
  ReportCounts("RegisterShip", dataidx);
}

void LogicShipProductionComponent::UnregisterShip(int dataidx) {
  LogicCallbacks& callbacks = *LogicCallbacks::Instance;
  if (dataidx >= NumBuildableTypes)
    return callbacks.debug_error(Text("Attempting to deregister non buildable ship type ", dataidx));
  const auto count = FindCount(dataidx);
  if (count == ShipsBuilt.end())
    return callbacks.debug_error("LogicShipProductionComponent.RemoveShipBuilt: Index not found");
  if (count->second < 1) callbacks.debug_error("LogicShipProductionComponent.RemoveShipBuilt: count was <= 0");
  --count->second;
  ReportCounts("UnregisterShip", dataidx);
}

void LogicShipProductionComponent::ReportCounts(std::string_view operation, int dataidx) {
  if (LogicSolarSystemListener* listener = m_owner.m_solarSystem->Listener)
    listener->SetPlayerFleetSize(m_owner.OwnerPlayerId, GetTotalNumShipsBuilt());
  if (!LogicConfig::IsServer) return;
  LogicCallbacks::Instance->LogDebugFormat(
      "LogicShipProductionComponent.{6}, ship_ssid {0}, ship_player {1}, type={2}, AllTransports={3}, AllMiners={4}, "
      "AllBattleships={5}",
      m_owner.m_solarSystem->SolarSystemID, m_owner.m_solarSystem->OwnerPlayerId, dataidx, GetNumShipsBuilt(0),
      GetNumShipsBuilt(1), GetNumShipsBuilt(2), operation);
}

std::vector<std::pair<int, int>>::iterator LogicShipProductionComponent::FindCount(int shipDataIndex) {
  return std::ranges::find(ShipsBuilt, shipDataIndex, &std::pair<int, int>::first);
}

int LogicShipProductionComponent::GetNumShipsBuilt(int shipDataIndex) {
  const auto count = FindCount(shipDataIndex);
  return count == ShipsBuilt.end() ? 0 : count->second;
}

int LogicShipProductionComponent::GetTotalNumShipsBuilt() const {
  int sum = 0;
  for (const auto& [type, count] : ShipsBuilt) sum += count;
  return sum;
}

void LogicShipProductionComponent::CalculateInitialShipsBuiltBasedOnCurrentScene() {
  ShipsBuilt.clear();
  for (const LogicCapitalShip& ship : m_owner.m_solarSystem->SortedShips)
    if (ship.OwnerPlayerId == m_owner.OwnerPlayerId) RegisterShip(ship.m_data->m_dataIndex);
}

static std::vector<int> GetModuleIndices(const LogicCapitalShip& ship) {
  std::vector<int> indices;
  for (const auto& module : ship.GetModules()) indices.push_back(module.m_data->m_dataIndex);
  return indices;
}

void LogicShipProductionComponent::AddPredeterminedShipDesignFromShip(const LogicCapitalShip& ship) {
  if (std::ranges::any_of(PredeterminedShips, [&](const auto& design) { return design.IsSameAsShip(ship); })) return;
  std::erase_if(PredeterminedShips, [&](const auto& design) { return design.ShipLevel != ship.ShipUpgradeLevel; });
  if (!PredeterminedShips.empty() && int(PredeterminedShips.size()) >= Globals().MaxBSShipDesigns)
    PredeterminedShips.erase(PredeterminedShips.begin());
  PredeterminedShips.push_back({ship.m_data->m_dataIndex, ship.ShipUpgradeLevel, GetModuleIndices(ship)});
}

void LogicShipProductionComponent::AddState(StateSink& s) const {
  const int id = m_owner.ObjectID;
  s.Add(TicksLeft, "cSPC_TL_", id);
  int n = 0;
  for (const auto& [type, count] : ShipsBuilt) {
    s.Add({type, 87}, "cSPC_SB_KEY_", id, "_", ++n);
    s.Add({count, 333}, "cSPC_SB_VAL_", id, "_", n);
  }
}

void LogicShipProductionComponent::Fields(SaveFields& f, LogicShipProductionComponentSaveDataT& data) {
  f(TicksLeft, data.TicksLeft);
  f.List(PredeterminedShips, data.Designs);
  f.Pairs(ShipsBuilt, data.ShipsBuiltArray);
}

// A design

using LogicPredeterminedShipType = LogicShipProductionComponent::LogicPredeterminedShipType;

bool LogicPredeterminedShipType::IsSameAsShip(const LogicCapitalShip& ship) const {
  return ship.m_data->m_dataIndex == ShipDataIdx && ship.ShipUpgradeLevel == ShipLevel &&
         GetModuleIndices(ship) == Modules;
}

/// The rows of a design that comes from a player may be missing.
template <class Row> static const Row* FindRow(const std::vector<Row>& rows, int index) {
  return index >= 0 && index < int(rows.size()) ? &rows[index] : nullptr;
}

bool LogicPredeterminedShipType::CanBeConstructedForPlayer(const LogicHumanPlayer& p,
                                                           const std::vector<int>& moduleLevels) const {
  const LogicCapitalShipData* ship = FindRow(LogicDataTables::Instance->m_lstShipData, ShipDataIdx);
  if (!ship || p.TechManager.GetShipUnlockedLevel(*ship) != ShipLevel || moduleLevels.size() < Modules.size())
    return false;
  for (size_t i = 0; i < Modules.size(); ++i) {
    const LogicModuleData* module = FindRow(LogicDataTables::Instance->m_lstModuleData, Modules[i]);
    if (!module) return false;
    const int unlocked = p.TechManager.GetModuleUnlockLevel(Modules[i]);
    if (unlocked < 0 || unlocked >= module->m_levels || unlocked != moduleLevels[i]) return false;
  }
  return true;
}

int LogicPredeterminedShipType::GetConstructionCRCostForPlayer(const LogicHumanPlayer& p) const {
  const LogicCapitalShipData* ship = FindRow(LogicDataTables::Instance->m_lstShipData, ShipDataIdx);
  if (!ship) return 0;
  int cost = ship->BuildCost[ShipLevel];
  if (p.HasPurchasedStarterPack) cost -= cost * Globals().StarterPackShipUpgradeDiscountPct / 100;
  for (const int index : Modules) {
    const LogicModuleData* module = FindRow(LogicDataTables::Instance->m_lstModuleData, index);
    const int unlocked = p.TechManager.GetModuleUnlockLevel(index);
    if (module && unlocked >= 0) cost += module->BCCost[unlocked];
  }
  return cost;
}

void LogicPredeterminedShipType::AddModulesToShip(LogicCapitalShip& ship, const std::vector<int>& moduleLevels) const {
  for (LogicModuleSlot& slot : ship.ModuleSlots) slot.Module = nullptr;
  for (size_t i = 0; i < Modules.size(); ++i)
    ship.AddModule(LogicDataTables::Instance->m_lstModuleData.at(Modules[i]), moduleLevels.at(i),
                   ship.GetModuleInstallSlot(Modules[i]), true);
}

void LogicPredeterminedShipType::Fields(SaveFields& f, LogicPredeterminedShipDesignSaveDataT& data) {
  f(ShipDataIdx, data.ShipType);
  f(ShipLevel, data.ShipLevel);
  f(Modules, data.Modules);
}
