#pragma once

#include "logic/ships/ai/aihandler.h"

/// Stands in a sector of the tutorial and goes when the last of the Korvath there is gone.
class LogicTutorialBattleshipAIHandler : public LogicTimedAIHandler {
 public:
  explicit LogicTutorialBattleshipAIHandler(LogicCapitalShip& fleet) : LogicTimedAIHandler(fleet, "LTA_TRU_") {}

 protected:
  void Update() override;
  int GetSecondsToFirstUpdate(int) const override { return GetUpdateInterval(); }
};
