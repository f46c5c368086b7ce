#include "logic/commands/server/server.h"

#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"

void LogicCommandAddPlayerInfosToSolarSystem::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  for (const LogicPlayerInfo& info : playerInfoList)
    ss.m_lstAllPlayersInThisSystem.insert_or_assign(info.PlayerID, std::make_unique<LogicPlayerInfo>(info));
}

bool LogicCommandAddPlayerInfosToSolarSystem::IsNeededForReplay(const LogicSolarSystem& ss) const {
  return std::ranges::any_of(playerInfoList, [&](const LogicPlayerInfo& info) {
    return !ss.m_lstAllPlayersInThisSystem.contains(info.PlayerID);
  });
}

void LogicCommandAddLogEntry::ExecuteForSolarSystem(LogicSolarSystem& ss) { ss.AddLogEntry(m_entry); }

void LogicCommandSetShipsUpgradeLevel::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  for (LogicCapitalShip& ship : ss.SortedShips) {
    if (ship.OwnerPlayerId != PlayerId) continue;
    const auto level = UpgradeLevels.find(ship.m_data->m_dataIndex);
    if (level != UpgradeLevels.end() && level->second > 0) ship.UpgradeToLevel(level->second);
  }
}

void LogicCommandSetPlayersInDiplomaticRelations::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  for (LogicStaticObject& object : ss.SortedStaticObjects) {
    if (object.m_data != LogicDataTables::Instance->GetDiplomacyCenter() || object.OwnerPlayerId != ss.OwnerPlayerId)
      continue;
    auto& building = static_cast<LogicSpaceBuilding&>(object);
    const auto contact = std::ranges::find(DiplomacyContacts, building.GetDiplomacyBuildingIndex(),
                                           &DiplomacyContact::diplomacyBuildingIndex);
    building.LinkedDiplomacyPlayerId = contact == DiplomacyContacts.end() ? 0 : contact->playerId;
  }
}

void LogicCommandRemovePlayerFromSolarSystem::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  ss.m_lstAllPlayersInThisSystem.erase(PlayerToRemoveID);
}

void LogicCommandSetPlayerModuleLevel::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  for (LogicCapitalShip& ship : ss.SortedShips) {
    if (ship.OwnerPlayerId != m_applyToPlayerId) continue;
    for (LogicModule& module : ship.GetModules())
      if (module.m_data->m_dataIndex == m_moduleId) module.FixedUpgradeLevel = m_moduleLevel;
  }
}

void LogicCommandUnregisterShip::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  if (const LogicCapitalShipData* ship = LogicDataTables::Instance->GetShipByIndex(shipDataIdx))
    ss.UnregisterShipForPlayer(ss.OwnerPlayerId, *ship, cost);
}

void LogicCommandSetHydrogenStatus::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  ss.SetOwnerPlayerHydrogenStatus(IsHydrogenFull);
}

void LogicCommandAdminAdjustShipCount::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCallbacks& host = *LogicCallbacks::Instance;
  if (!ss.IsYellowStar()) return host.debug_error("LogicCommandAdminAdjustShipCount sent for non yellow star");
  LogicShipProductionComponent* shipyard = ss.GetOwnerPlayerShipyard();
  if (!shipyard) return host.debug_error("LogicCommandAdminAdjustShipCount -  LogicShipProductionComponent not found");
  if (Adjustment > 0) shipyard->RegisterShip(ShipDataIdx);
  else shipyard->UnregisterShip(ShipDataIdx);
}

void LogicCommandSetCrystalShipments::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  client_planetToFocusOn = ss.SetCrystalPackShipments(NumDays);
}

void LogicCommandAddKorvathDestroyer::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  if (!ss.IsRedStar())
    return LogicCallbacks::Instance->debug_error(
        Text("Attempting to add Destroyer in non red star, ssid=", ss.SolarSystemID));
  const LogicSector* sector = ss.HexGrid.GetSector(0, 0);
  if (!sector) return;
  auto newDestroyer = std::make_unique<LogicCapitalShip>(LogicDataTables::Instance->GetKorvathDestroyer(), true);
  LogicRandom rng = ss.CreateNewRandom();
  newDestroyer->m_position = sector->GetRandomPositionInSector({}, ss.HexGrid, rng, 200);
  LogicCapitalShip& destroyer = ss.AddFleet(std::move(newDestroyer));
  if (destroyer.AIHandler) destroyer.AIHandler->PickNextDestination();
  if (destroyer.Listener) destroyer.Listener->OnJumpedIntoNewSystem(true);
}

void LogicCommandAddStarFragmentsToRelay::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  const LogicSpaceBuilding* relay = ss.GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetShipmentRelay());
  auto* teleport = relay ? relay->GetLogicComponent<LogicShipmentTeleportComponent>() : nullptr;
  if (teleport)
    teleport->NumFragmentsStored =
        std::min(teleport->NumFragmentsStored + m_fragmentsToAdd, teleport->GetMaxFragments());
}

bool LogicCommandStartSimulation::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t) {
  return !ss.IsSimulating || Refuse();
}

void LogicCommandStartSimulation::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  ss.IsSimulating = true;
  ss.RefreshSolarSystemDependentPlayerParameters();
}

bool LogicCommandFinishViewObjectivesTutorialStep::IsValidCommandForSolarSystem(LogicSolarSystem& ss,
                                                                                int64_t playerId) {
  return playerId == ss.OwnerPlayerId || Refuse();
}

void LogicCommandFinishViewObjectivesTutorialStep::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  ss.ViewObjectivesTutorialStepComplete = true;
}
