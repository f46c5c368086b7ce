#pragma once

#include <cstdint>

#include "logic/fwd.h"

/// Where a player stands in the tutorial: first a fixed row of steps, then goals of its own.
class LogicTutorialManager {
 public:
  explicit LogicTutorialManager(LogicHumanPlayer& player) : m_player(player) {}

  static constexpr uint8_t LATEST_VERSION = 1;

  int TutorialStep = 0;  // index of its row; behind the last row, the steps are over
  uint8_t MyVersion = 0;
  uint8_t m_lastTutorialObjectiveCompleted = 0;

  const LogicTutorialStepData* GetTutorialStepData() const;  // none outside the steps
  bool IsHardTutorialActive() const;
  bool IsAnyTutorialActive() const;
  bool CanCreateFirstObjective() const;
  bool CanCancelRedStar() const;
  bool ShouldShowNameChangeDialog() const;
  void Fields(SaveFields& f, struct LogicTutorialManagerSaveDataT& data);

 private:
  LogicHumanPlayer& m_player;
};
