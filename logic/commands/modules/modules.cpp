/*
 * Fits modules into the slots of a ship for credits, empties slots, and prices an installation to
 * be finished at once. For an install, IsValidCommandForPlayer tests what the player has unlocked
 * and can pay, IsValidCommandForSolarSystem tests the ship and slot, and ExecuteForSolarSystem
 * then changes the slot without testing again. All three look the module up by its index through
 * GetRow, where -1 stands for emptying the slot.
 */
#include "logic/commands/modules/modules.h"

#include "logic/core/datatables.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/gameobjectlistener.h"
#include "logic/world/solarsystem.h"

LogicInstallModuleCommand::LogicInstallModuleCommand(const LogicCapitalShip& ship, const LogicModuleData* module,
                                                     int slotIndex, int upgradeLevel)
    : m_fleetId(ship.ObjectID),
      m_moduleId(module ? module->m_dataIndex : -1),
      m_upgradeLevel(upgradeLevel),
      m_slotIndex(slotIndex) {
  m_creditCost = module ? module->BCCost[upgradeLevel] : 0;
}

// A weapon slot can be given another weapon but never emptied.
bool LogicInstallModuleCommand::CanUninstallModuleSlot(ModuleSlotType slotType) {
  return slotType != ModuleSlotType::Weapon;
}

/// The row to install. None empties the slot, or is no row at all.
static const LogicModuleData* GetRow(int moduleId) {
  const auto& rows = LogicDataTables::Instance->m_lstModuleData;
  return moduleId >= 0 && moduleId < int(rows.size()) ? &rows[size_t(moduleId)] : nullptr;
}

bool LogicInstallModuleCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  const LogicModuleData* row = GetRow(m_moduleId);
  // GetRow gives null both for -1 and for an unknown index; only -1 may go on.
  if (!row && m_moduleId != -1) return Refuse();
  if (row && player.TechManager.GetModuleUnlockLevel(m_moduleId) != m_upgradeLevel)
    return Refuse("TID_SHIP_UPGRADE_DLG_CANNOT_UPGRADE_MODULE_LEVEL_LOCKED");
  // Keeps the level inside the row's table, as IsValidCommandForSolarSystem indexes BCCost with
  // it.
  if (row && (m_upgradeLevel < 0 || m_upgradeLevel >= row->m_levels)) return Refuse();
  return LogicCreditsCostCommand::IsValidCommandForPlayer(player);
}

bool LogicInstallModuleCommand::IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) {
  if (ss.OwnerPlayerId != playerId) return Refuse("TID_CANNOT_EDIT_MODULES_ON_STAR");
  const LogicCapitalShip* ship = GetOwnShip(ss, m_fleetId, playerId);
  if (!ship || ship->PendingJump || ship->GetCapitalShipData()->IsDrone) return Refuse();
  const LogicWaypointTravelComponent& travel = *ship->GetWaypointTravelComponent();
  if (travel.IsTravelling() || travel.IsPreparingToDepart())
    return Refuse("TID_SHIP_UPGRADE_DLG_CANT_UPGRADE_WHILE_MOVING");
  if (m_slotIndex < 0 || m_slotIndex >= int(ship->ModuleSlots.size())) return Refuse();

  const LogicModuleSlot& slot = ship->ModuleSlots[size_t(m_slotIndex)];
  if (m_moduleId == -1) return (slot.Module && CanUninstallModuleSlot(slot.SlotType)) || Refuse();
  const LogicModuleData* row = GetRow(m_moduleId);
  if (!row || row->DoNotAward) return Refuse();
  if (row->BSOnly && !ship->IsCombatShip()) return Refuse("TID_MODULE_ONLY_FOR_BS");
  // The slot itself is left out, so that a module can be replaced by a higher level of the same
  // one. With level 3 fitted, the next test refuses 3 and below and lets 4 through.
  for (const LogicModuleSlot& other : ship->ModuleSlots)
    if (&other != &slot && other.Module && other.Module->m_data == row)
      return Refuse("TID_SHIP_UPGRADE_CANT_INSTALL_SAME_MODULE_TWICE");
  if (slot.Module && slot.Module->m_data == row && slot.Module->FixedUpgradeLevel >= m_upgradeLevel)
    return Refuse("TID_SHIP_UPGRADE_MODULE_ALREADY_INSTALLED");
  return (row->SlotType == slot.SlotType && m_creditCost == row->BCCost[m_upgradeLevel]) || Refuse();
}

void LogicInstallModuleCommand::ExecuteForSolarSystem(LogicSolarSystem& ss) {
  LogicCapitalShip& ship = *ss.GetCapitalShipByObjectId(m_fleetId);
  LogicModuleSlot& slot = ship.ModuleSlots[size_t(m_slotIndex)];
  const LogicModuleData* row = GetRow(m_moduleId);
  if (!row) {
    // The module must hear of its end while it still exists, so OnDestroy comes before reset.
    if (slot.Module) slot.Module->OnDestroy();
    slot.Module.reset();
  } else if (slot.Module) {
    ship.ReplaceModule(*row, m_upgradeLevel, m_slotIndex);
  } else {
    ship.AddModule(*row, m_upgradeLevel, m_slotIndex, true);
  }
  // Also runs for an emptied slot, with -1 as the module, and does not depend on a listener.
  ship.UpdatePlayerGoal(ship.OwnerPlayerId, PlayerGoalType::Tut_DoInstallModule, m_moduleId);
  if (!ship.Listener) return;
  ship.Listener->OnModuleComplete();
  // An emptied slot needs no such call, because a weapon slot cannot be emptied.
  if (row && row->SlotType == ModuleSlotType::Weapon) ship.Listener->OnTargetsChanged();
}

LogicCommandFinishModuleNow::LogicCommandFinishModuleNow(const LogicCapitalShip& ship, int slot)
    : m_fleetId(ship.ObjectID), m_slotId(slot) {
  m_premiumCurrencyCost = Globals().GetNumPremiumCurrencyForTime(ship.GetRemainingSecondsForInstall(slot));
}
