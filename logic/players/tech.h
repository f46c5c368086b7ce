#pragma once

#include <map>
#include <set>

#include "logic/fwd.h"

/// What a player has found and researched: modules with their blueprints and levels, and ship designs.
class LogicTechManager {
 public:
  explicit LogicTechManager(LogicHumanPlayer& player) : m_player(player) {}

  struct ModuleStatus {
    int BlueprintsCollected = 0;
    int UpgradeLevelUnlocked = 0;
  };

  std::map<int, ModuleStatus> m_moduleInfos;  // by the index of the module's row
  std::map<int, int> m_unlockededShipLevels;  // by the index of the ship's row
  const LogicModuleData* ModuleUnderResearch = nullptr;
  int CurrentShipBeingUpgraded = -1;
  int CurrentUpgradeLevelTarget = -1;
  // When the server last sent the player
  int m_secondsRemainingForUpgrade = 0;         // of the module
  int SecondsLeftForCurrentDesignUpgrade = -1;  // of the ship's design, -1 = none

  // Modules
  int GetModuleUnlockLevel(int moduleId) const;  // -1 = not found yet
  int GetBlueprintsForModule(int moduleId) const;
  int NumModulesFound() const;
  bool CanStartModuleUpgrade(const LogicModuleData& md, int& costToUpgrade) const;
  bool CanInstallModuleForSlot(ModuleSlotType slotType, int moduleToIgnore) const;
  bool HasUnlockedShipmentComputer() const { return GetModuleUnlockLevel(1) >= 0; }
  int Client_GetSecondsRemainingForResearch() const;

  // Ship designs
  int GetShipUnlockedLevel(const LogicCapitalShipData& ship) const;
  bool CanUpgradeShipLevel(const LogicCapitalShipData& ship) const;
  bool IsShipDesignUpgradeInProgress() const { return SecondsLeftForCurrentDesignUpgrade >= 0; }
  int client_getSecondsLeftForCurrentDesignUpgrade() const;
  int GetCrystalCostToFinishShipDesignUpgradeNow() const;

  int CalculateWhiteStarMatchmakingScore() const;
  void Fields(SaveFields& f, struct LogicTechManagerSaveDataT& data);

 private:
  LogicHumanPlayer& m_player;
};

/// What the server remembers of the blueprints it has handed out.
class LogicModuleBlueprintAwardManager {
 public:
  std::map<int, std::set<int>> ArtifactToAwardedModulesMap;
  std::map<int, int> ModuleBlueprintsDiffFromMeanValue;

  void Fields(SaveFields& f, struct LogicModuleBlueprintAwardManagerSaveDataT& data);
};
