#pragma once

#include "logic/world/gameobject.h"

/// Of a white star's planet: makes relics from time and from the hydrogen that miners deliver.
class LogicRelicGenerationComponent : public LogicComponent {
 public:
  explicit LogicRelicGenerationComponent(LogicGameObject& owner);

  int m_ticksRemainingForNextRelic = 0;
  int m_partialHydrogenDeposited = 0;  // units that did not make a whole tick yet

  void ResetTicksRemaining();
  void DepositHydrogen(int amount, int& newRelics, int& percentTowardNextRelic);
  void CreateRelic();

  void Tick() override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicRelicGenerationComponentSaveDataT& data);
};
