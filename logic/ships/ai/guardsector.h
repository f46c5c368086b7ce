#pragma once

#include <map>

#include "logic/ships/ai/aihandler.h"

/// Defends one sector: it moves to where the players' ships are, and returns when it has left.
class LogicAIHandlerGuardSector : public LogicTimedAIHandler {
 public:
  explicit LogicAIHandlerGuardSector(LogicCapitalShip& fleet) : LogicTimedAIHandler(fleet, "LIA_TRU_") {}

  // Shared with other minds
  static void GuardSectorAI_Update(LogicCapitalShip& fleet, LogicAIHandler& h);
  static bool IsEnemyShipInSector(const LogicSector& sector);
  static LogicStaticObject* GetTauntDestination(const LogicSector& sector);
  /// How many other guards hold each object, by object id.
  static std::map<int, int> GetOtherGuardianStations(const LogicCapitalShip& fleet, const LogicSector& myCell);
  static uint8_t GetDockPoint(const LogicStaticObject& destination, bool aggressive);

  bool BindToSector() const override { return true; }
  void FastForwardTime(int seconds) override;
  void Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) override;

 protected:
  void Update() override;
};
