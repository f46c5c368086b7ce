#pragma once

#include "logic/fwd.h"
#include "logic/tutorial/tutorialstepdata.h"

/// Tells whether a player has done what a step of the tutorial asks. It only looks.
class LogicTutorialStep {
 public:
  explicit LogicTutorialStep(const LogicTutorialStepData& data);

  const LogicTutorialStepData* m_data;
  bool TestCompletionOnPlayer;  // ask with the player, else with the star system

  bool CheckComplete(const LogicSolarSystem& system, int64_t playerId) const;
  bool CheckComplete(const LogicHumanPlayer& player) const;
};
