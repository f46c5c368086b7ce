#pragma once

#include <set>

#include "logic/fwd.h"

/// A player's experience and the level that it gives. A level once reached is kept.
class LogicXPManager {
 public:
  explicit LogicXPManager(LogicHumanPlayer& player) : m_player(player) {}

  int XP = 0;

  int GetLevel() const { return m_currentLevel; }  // 0 is shown as 1
  void AddXP(int amount);
  void RefreshCurrentLevel();
  static int GetXPForLevel(int level);
  /// As it is shown: from 1.
  static int CalculateLevelFromXP(int xp);
  void Fields(SaveFields& f, struct LogicXPManagerSaveDataT& data);

 private:
  LogicHumanPlayer& m_player;
  int m_currentLevel = 0;
};

/// The honours of a player. The server gives them.
class LogicDistinctionManager {
 public:
  std::set<int> UnlockedDistinctions;
  int m_topPositionHeldSeconds = 0;

  void Fields(SaveFields& f, struct LogicDistinctionManagerSaveDataT& data);
};
