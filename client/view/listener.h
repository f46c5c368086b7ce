#pragma once

#include <functional>

#include "logic/world/solarsystemlistener.h"

/// Hears what happens to the shown star system as a whole: ticks carry the ships on, and orders that ran change what
/// the screens show. Every system that is loaded gets one.
class ClientSolarSystemListener : public LogicSolarSystemListener {
 public:
  void OnTickCompleted() override;
  void PostProcessCommand(LogicCommand& cmd, bool succeeded) override;
  void OnTimeModulationChanged() override;
  void OnBlueStarMatchEnded() override;
  void OnBSAnomalyUpdated(LogicSolarSystem& ss) override;
};

inline std::function<void(const LogicCommand&)> OnOwnOrderRan;  // screens hear what has become of the player's orders
