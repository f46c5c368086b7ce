#pragma once

#include "logic/ships/ai/aihandler.h"

/// Covers its friends with its shield, where that weighs most, and guards its sector when players come.
class LogicPhoenixAIHandler : public LogicTimedAIHandler {
 public:
  explicit LogicPhoenixAIHandler(LogicCapitalShip& fleet) : LogicTimedAIHandler(fleet, "LAIPHN_TRU_") {}

  int m_doneFirstUpdate = 0;  // which raises the shield

  bool BindToSector() const override { return true; }
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) override;

 protected:
  void Update() override;
  int GetSecondsToFirstUpdate(int objectId) const override;

 private:
  void MoveToOptimalPosition();
  int GetMoveTargetScore(const LogicStaticObject& target, int coverageRangeSq, const LogicCapitalShip* closestEnemy,
                         LogicVector2 refCenter, int refUnitLength, int64_t refUnitLenSq) const;
};
