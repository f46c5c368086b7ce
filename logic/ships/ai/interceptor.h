#pragma once

#include <span>

#include "logic/ships/ai/aihandler.h"

/// Waits until a player provokes it, and from then on hunts through the whole system.
class LogicInterceptorAIHandler : public LogicTimedAIHandler {
 public:
  explicit LogicInterceptorAIHandler(LogicCapitalShip& fleet) : LogicTimedAIHandler(fleet, "LIA_TRU_") {}

  int Triggered = 0;               // 1 for good, once provoked
  int64_t InterceptingPlayer = 0;  // who did it

  void OnOtherShipTeleportedOnSector(LogicCapitalShip& other) override;
  void OnOwnerDamaged(int64_t damagerPlayer) override;
  void OnDamageAppliedToTarget(LogicGameObject& target) override;
  bool IsValidTarget(const LogicCapitalShip& target) const override;
  std::string GetDebugInfo() const override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) override;

 protected:
  void Update() override;

 private:
  LogicCapitalShip* GetClosestEnemy(std::span<LogicCapitalShip* const> candidates, const LogicSolarSystem& ss,
                                    LogicVector2 myPos) const;
  LogicStaticObject* GetInterceptLocationForFleet(const LogicCapitalShip& closestEnemy) const;
};
