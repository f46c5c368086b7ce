/*
 * Builds ships at a player's shipyard for credits, and heals docked ships at once for premium
 * currency. A build is either a plain ship or one with a design, and the presence of m_design
 * switches price, checks, dock and wire format. The player check compares levels, modules and
 * price with what the player has unlocked, and the system check tests the shipyard and its free
 * capacity. ExecuteForSolarSystem relies on both, since it uses the objects it looks up without
 * null tests.
 */
#include "logic/commands/modules/ships.h"

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

LogicCommandProduceShip::LogicCommandProduceShip(const LogicStaticObject& builder, const LogicCapitalShipData& ship,
                                                 int cost, int shipLevel)
    : m_builderId(builder.ObjectID), m_shipId(ship.m_dataIndex), m_shipLevel(shipLevel) {
  m_creditCost = cost;
}

LogicCommandProduceShip::LogicCommandProduceShip(const LogicSpaceBuilding& shipyard, const Design& design, int cost,
                                                 const LogicHumanPlayer& player)
    : m_builderId(shipyard.ObjectID), m_shipId(design.ShipDataIdx), m_shipLevel(design.ShipLevel), m_design(design) {
  m_creditCost = cost;
  // Entry i is the level of module i of the design, taken from what the player has unlocked now;
  // the two lists must stay equally long.
  for (const int module : design.Modules) m_moduleLevels.push_back(player.TechManager.GetModuleUnlockLevel(module));
}

int LogicCommandProduceShip::GetShipCost(const LogicCapitalShipData& ship, const LogicHumanPlayer& player) {
  const int cost = ship.BuildCost[player.TechManager.GetShipUnlockedLevel(ship)];
  // The discount is rounded down by whole division: at a cost of 999 and 15 percent, 14985 / 100
  // gives 149 and the price is 850.
  return player.HasPurchasedStarterPack ? cost - cost * Globals().StarterPackShipUpgradeDiscountPct / 100 : cost;
}

/// The ships of the earlier steps may always be built again, and the transport with which the player began.
bool LogicCommandProduceShip::IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) {
  const LogicCapitalShipData* row = LogicDataTables::Instance->GetShipByIndex(m_shipId);
  if (m_design || !row) return false;
  const auto wantsThisShip = [&](const LogicTutorialStepData& s) {
    return s.MissionType == MissionType::ConstructFleet && s.NameParam == row->m_name;
  };
  const auto numShips = std::ranges::count_if(ss.SortedShips.All(), [&](const LogicCapitalShip* ship) {
    return ship->m_data == row && ship->OwnerPlayerId == ss.OwnerPlayerId;
  });
  if (numShips == 0 && row == LogicDataTables::Instance->GetTransportShip()) return true;
  // An earlier step allows its ship only up to its number: with an IntParam of 2, a player left
  // with one ship may build another, and with two this loop no longer allows it. The current step
  // sets no such limit here.
  for (int i = 0; i < step.m_dataIndex; ++i)
    if (const auto* earlier = LogicTutorialStepData::GetTutorialStepData(i);
        earlier && wantsThisShip(*earlier) && numShips < earlier->IntParam)
      return true;
  return wantsThisShip(step);
}

bool LogicCommandProduceShip::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  const LogicCapitalShipData* row = LogicDataTables::Instance->GetShipByIndex(m_shipId);
  if (!row || m_shipLevel != player.TechManager.GetShipUnlockedLevel(*row)) return Refuse();
  if (!m_design) {
    if (m_creditCost != GetShipCost(*row, player)) return Refuse();
  } else {
    const size_t numModules = LogicDataTables::Instance->m_lstModuleData.size();
    // The ship and its level are carried twice, in the command and in the design, and must agree.
    // The index test comes before the cost and construction checks, which work on the design's
    // modules.
    const bool isDesignOfShip = m_design->ShipDataIdx == m_shipId && m_design->ShipLevel == m_shipLevel;
    const bool hasAllLevels = m_design->Modules.size() == m_moduleLevels.size();
    const bool hasKnownModules =
        std::ranges::all_of(m_design->Modules, [&](int module) { return module >= 0 && size_t(module) < numModules; });
    if (!isDesignOfShip || !hasAllLevels || !hasKnownModules) return Refuse();
    if (m_creditCost != m_design->GetConstructionCRCostForPlayer(player)) return Refuse();
    if (!m_design->CanBeConstructedForPlayer(player, m_moduleLevels)) return Refuse();
  }
  return LogicCreditsCostCommand::IsValidCommandForPlayer(player);
}

bool LogicCommandProduceShip::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const auto* shipyard = dynamic_cast<LogicSpaceBuilding*>(GetOwnObject(ss, m_builderId, playerId));
  const LogicCapitalShipData* row = LogicDataTables::Instance->GetShipByIndex(m_shipId);
  if (!row || !row->CanBeBuilt || row->IsDrone || !shipyard || shipyard->m_upgradeLevel < 0) return Refuse();
  // A first entry of 0 marks a building that builds no ships. The refusal of a negative upgrade
  // level above keeps the later index into this table from falling below 0.
  const PerLevel<int>& capacity = shipyard->GetBuildingData().ShipyardCapacity;
  const auto* production = shipyard->GetLogicComponent<LogicShipProductionComponent>();
  if (capacity[0] == 0 || !production) return Refuse();
  // Only ships that were fitted by the rules become designs.
  if (m_design && !std::ranges::count(production->PredeterminedShips, *m_design)) return Refuse();
  // With a capacity of 4, a yard that has built 3 may build once more, and at 4 it is full.
  return production->GetTotalNumShipsBuilt() < capacity[shipyard->m_upgradeLevel] ||
         Refuse("TID_HUD_MSG_FLEET_CAPACITY_FULL");
}

void LogicCommandProduceShip::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  auto& production = *ss.GetStaticObjectByObjectId(m_builderId)->GetLogicComponent<LogicShipProductionComponent>();
  // A ship with a design is given the owner's blue star scanner as its dock; for a plain ship
  // ProduceShip gets null.
  LogicStaticObject* dock = m_design ? ss.GetOwnerPlayerBuilding(*tables.GetBlueStarScanner()) : nullptr;
  LogicCapitalShip& ship = production.ProduceShip(*tables.GetShipByIndex(m_shipId), m_shipLevel, dock);
  if (m_design) m_design->AddModulesToShip(ship, m_moduleLevels);
  if (LogicConfig::IsServer)
    LogicCallbacks::Instance->LogDebugFormat(
        "LogicAddShipToProductionQueueCommand.ExecuteForSolarSystem, ship_ssid {0}, ship_player {1}, type={2}",
        ss.SolarSystemID, m_playerId, m_shipId);
  production.RegisterShip(m_shipId);
}

LogicCommandRepairShipNow::LogicCommandRepairShipNow(const LogicCapitalShip& ship) : m_shipId(ship.ObjectID) {
  m_premiumCurrencyCost = GetCost(ship);
}

int LogicCommandRepairShipNow::GetCost(const LogicCapitalShip& ship) {
  return Globals().GetNumPremiumCurrencyForTime(ship.GetSecondsRemainingForFullHeal());
}

bool LogicCommandRepairShipNow::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  const LogicCapitalShip* ship = GetOwnShip(ss, m_shipId, playerId);
  // The price may have fallen since the command was made, for instance as healing shortens the
  // time left. Offering 12 when 11 is due is accepted, but not when 13 is due.
  return (ship && ship->IsDockedOnHealingObject() && ship->CurrentHP() < ship->MaxHP() &&
          m_premiumCurrencyCost >= GetCost(*ship) && !ship->GetCapitalShipData()->IsDrone) ||
         Refuse();
}

void LogicCommandRepairShipNow::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  ss.GetCapitalShipByObjectId(m_shipId)->FinishHealingNow();
}

void LogicCommandProduceShip::Io(Wire& a) {
  LogicCreditsCostCommand::Io(a);
  a(m_builderId, m_shipId, m_shipLevel, m_design);
  // The levels travel only with a design, so m_design has to be read first.
  if (m_design) a(m_moduleLevels);
}
