/*
 * Answers what a player has found and researched, what may be upgraded next and what matchmaking
 * score that gives, and passes this state and the blueprint award records through the save. Module
 * and ship levels live in maps keyed by table row. A module without an entry counts as not found,
 * level -1, while a ship without one counts as level 0. The upgrade, slot and score queries build
 * on these two lookups.
 */
#include "logic/players/tech.h"

#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/shipdata.h"

int LogicTechManager::GetModuleUnlockLevel(int moduleId) const {
  const auto status = m_moduleInfos.find(moduleId);
  return status == m_moduleInfos.end() ? -1 : status->second.UpgradeLevelUnlocked;
}

int LogicTechManager::GetBlueprintsForModule(int moduleId) const {
  const auto status = m_moduleInfos.find(moduleId);
  return status == m_moduleInfos.end() ? 0 : status->second.BlueprintsCollected;
}

int LogicTechManager::NumModulesFound() const {
  return int(std::ranges::count_if(LogicDataTables::Instance->m_lstModuleData, [&](const LogicModuleData& module) {
    return !module.Hide && m_moduleInfos.contains(module.m_dataIndex);
  }));
}

bool LogicTechManager::CanStartModuleUpgrade(const LogicModuleData& md, int& costToUpgrade) const {
  const int nextLevel = GetModuleUnlockLevel(md.m_dataIndex) + 1;
  // A module without an entry would give nextLevel 0 and look upgradable, so the map is checked
  // too.
  if (ModuleUnderResearch || md.Hide || !m_moduleInfos.contains(md.m_dataIndex)) return false;
  // The range check comes first because nextLevel indexes the arrays: with 10 levels the last
  // index is 9, and a module at level 9 stops here.
  if (nextLevel >= md.m_levels || GetBlueprintsForModule(md.m_dataIndex) < md.UnlockBlueprints[nextLevel]) return false;
  // Set even if the next line then gives false; after the earlier returns the caller's value is
  // unchanged.
  costToUpgrade = md.UnlockPrice[nextLevel];
  return m_player.EconomyManager.MaxBCStorage >= costToUpgrade;  // crystals can buy what is missing
}

bool LogicTechManager::CanInstallModuleForSlot(ModuleSlotType slotType, int moduleToIgnore) const {
  return std::ranges::any_of(LogicDataTables::Instance->m_lstModuleData, [&](const LogicModuleData& module) {
    return module.m_dataIndex != moduleToIgnore && !module.Hide && module.SlotType == slotType &&
           GetModuleUnlockLevel(module.m_dataIndex) >= 0;
  });
}

int LogicTechManager::Client_GetSecondsRemainingForResearch() const {
  return m_player.Client_GetSecondsLeft(m_secondsRemainingForUpgrade);
}

int LogicTechManager::GetShipUnlockedLevel(const LogicCapitalShipData& ship) const {
  const auto level = m_unlockededShipLevels.find(ship.m_dataIndex);
  return level == m_unlockededShipLevels.end() ? 0 : level->second;
}

bool LogicTechManager::CanUpgradeShipLevel(const LogicCapitalShipData& ship) const {
  // Levels count from 0, so a ship with 5 levels can be upgraded from 0 to 3 and is finished at 4.
  return GetShipUnlockedLevel(ship) < ship.m_levels - 1;
}

int LogicTechManager::client_getSecondsLeftForCurrentDesignUpgrade() const {
  return m_player.Client_GetSecondsLeft(SecondsLeftForCurrentDesignUpgrade);
}

int LogicTechManager::GetCrystalCostToFinishShipDesignUpgradeNow() const {
  return Globals().GetNumPremiumCurrencyForTime(client_getSecondsLeftForCurrentDesignUpgrade());
}

int LogicTechManager::CalculateWhiteStarMatchmakingScore() const {
  int score = 0;
  // Only the score of the current level counts, not the sum of those below. A buildable ship that
  // was never upgraded still adds its entry for level 0, while a module that was not found adds
  // nothing.
  for (const LogicCapitalShipData& ship : LogicDataTables::Instance->m_lstShipData)
    if (const int level = GetShipUnlockedLevel(ship); ship.CanBeBuilt && level >= 0)
      score += ship.WhiteStarScore[level];
  for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
    if (const int level = GetModuleUnlockLevel(module.m_dataIndex); !module.Hide && level >= 0)
      score += module.WhiteStarScore[level];
  return score;
}

void LogicTechManager::Fields(SaveFields& f, LogicTechManagerSaveDataT& data) {
  f.Map(m_moduleInfos, data.ModuleStatuses, [&](int& moduleId, ModuleStatus& status, auto& row) {
    f(moduleId, row.Key);
    f(status.BlueprintsCollected, row.BlueprintsCollected);
    f(status.UpgradeLevelUnlocked, row.UpgradeLevelUnlocked);
  });
  f(m_secondsRemainingForUpgrade, data.SecondsRemainingForUpgrade);
  f(m_unlockededShipLevels, data.ShipUnlockLevels);
  f(CurrentShipBeingUpgraded, data.CurrentShipBeingUpgraded);
  f(CurrentUpgradeLevelTarget, data.CurrentUpgradeLevelTarget);
  f(SecondsLeftForCurrentDesignUpgrade, data.SecondsLeftForCurrentDesignUpgrade);

  int moduleUnderResearch = ModuleUnderResearch ? ModuleUnderResearch->m_dataIndex : -1;
  // The index goes through f in place of the pointer, -1 for none, and the loop below turns it
  // back into a pointer into the loaded tables.
  f(moduleUnderResearch, data.ModuleCurrentlyUnderUpgrade);
  ModuleUnderResearch = nullptr;  // also when the tables do not know the module any more
  if (!LogicDataTables::Instance) return;
  for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
    if (module.m_dataIndex == moduleUnderResearch) ModuleUnderResearch = &module;
}

void LogicModuleBlueprintAwardManager::Fields(SaveFields& f, LogicModuleBlueprintAwardManagerSaveDataT& data) {
  f.Map(ArtifactToAwardedModulesMap, data.ArtifactToAwardedModulesList, [&](int& artifact, auto& modules, auto& row) {
    f(artifact, row.ArtifactId);
    f(modules, row.ModuleIndices);
  });
  f.Map(ModuleBlueprintsDiffFromMeanValue, data.ModuleBlueprintsDiffValues, [&](int& module, int& diff, auto& row) {
    f(module, row.ModuleId);
    f(diff, row.Diff);
  });
}
