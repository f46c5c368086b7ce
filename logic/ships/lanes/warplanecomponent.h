#pragma once

#include "logic/world/gameobject.h"

/// One end of a warp lane. The link stays when the lane has run out; it carries ships while ticks remain.
class LogicWarpLaneComponent : public LogicComponent {
 public:
  using LogicComponent::LogicComponent;

  int m_linkedObjectId = -1;
  int m_activationTicksRemaining = -1;  // -1 = not active

  void Tick() override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicWarpLaneComponentSaveDataT& data);
};
