#pragma once

#include "logic/ships/ai/aihandler.h"

/// Travels from planet to planet. Its component destroys them.
class LogicDestroyerAIHandler : public LogicAIHandler {
 public:
  using LogicAIHandler::LogicAIHandler;

  void PickNextDestination() override;
  void OnDockedObjectDestroyed(LogicStaticObject&) override { PickNextDestination(); }
  void Fields(SaveFields&, LogicShipAIHandlerSaveDataT&) override {}

 private:
  bool IsOtherDestroyerTargetingSector(const LogicSector& sector) const;
};
