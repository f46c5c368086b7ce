/*
 * Adds experience and raises the level by walking up the XP table. Fields stores the experience
 * but not the level, so loading derives the level again through the same RefreshCurrentLevel that
 * AddXP uses.
 */
#include "logic/players/xp.h"

#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savefields.h"

void LogicXPManager::AddXP(int amount) {
  const int oldLevel = m_currentLevel;
  XP = LogicMath::AddUpToMax(XP, amount);
  RefreshCurrentLevel();
  // Several levels gained in one call are announced once.
  if (m_currentLevel <= oldLevel || !m_player.Listener) return;
  m_player.Listener->OnGainedLevel();
  m_player.GoalManager.CreateNewGoalSlotsIfNeeded();
}

void LogicXPManager::RefreshCurrentLevel() {
  const int lastLevel = int(LogicDataTables::Instance->m_xpTable.size()) - 1;
  while (m_currentLevel != lastLevel && XP >= GetXPForLevel(m_currentLevel + 1))
    m_currentLevel = std::min(m_currentLevel + 1, lastLevel);
}

int LogicXPManager::GetXPForLevel(int level) {
  const auto& levels = LogicDataTables::Instance->m_xpTable;
  return levels.at(std::min(level, int(levels.size()) - 1)).XpRequired;
}

int LogicXPManager::CalculateLevelFromXP(int xp) {
  const auto& levels = LogicDataTables::Instance->m_xpTable;
  // With rows that require 0, 100 and 300, an xp of 150 passes 100 but not 300 and gives 2, where
  // m_currentLevel would be 1.
  int level = 1;
  while (level < int(levels.size()) && xp >= levels[level].XpRequired) ++level;
  return level;
}

void LogicXPManager::Fields(SaveFields& f, LogicXPManagerSaveDataT& data) {
  f(XP, data.Xp);
  if (f.IsLoading() && LogicDataTables::Instance) RefreshCurrentLevel();
}

void LogicDistinctionManager::Fields(SaveFields& f, LogicDistinctionManagerSaveDataT& data) {
  f(UnlockedDistinctions, data.UnlockedDistinctions);
  f(m_topPositionHeldSeconds, data.TopPositionHeldSeconds);
}
