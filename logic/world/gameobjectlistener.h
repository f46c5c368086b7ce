#pragma once

#include <string>

#include "logic/core/logicmath.h"
#include "logic/fwd.h"

/// Tells the view of one object what happens to it. The simulation is the same without a view.
class ILogicGameObjectListener {
 public:
  virtual ~ILogicGameObjectListener() = default;

  // Fights
  virtual void OnTakenDamage(int /*amount*/, LogicGameObject* /*damageDealer*/) {}
  virtual void PlaySunDamageFx() {}
  virtual void OnTargetsChanged() {}
  virtual void OnRepairedThisTick() {}
  virtual void OnDestroyedOtherShip(LogicGameObject& /*destroyedTarget*/) {}
  virtual void PlayEffect(const std::string& /*effectPath*/) {}

  // Rewards and cargo
  virtual void BCAwarded(int64_t /*playerId*/, int /*amount*/, int /*bonusAmount*/) {}
  virtual void FuelAwarded(int64_t /*playerId*/, int /*amount*/, bool /*showForAllPlayers*/) {}
  virtual void CrystalsRewarded(int64_t /*playerId*/, int /*amount*/) {}
  virtual void HydrogenAwardedTowardsRelic(int /*newRelics*/, int /*percentTowardNextRelic*/) {}
  virtual void ShipmentsAutoPickedUp(int64_t /*playerId*/, int /*amount*/) {}
  virtual void OnShipmentsTeleportedFromThisOutpost() {}
  virtual void RefreshCrystalShipmentCount() {}
  virtual void OnAsteroidFieldAmountChanged() {}

  // Ways
  virtual void OnStaticObjectPositionChanged() {}
  virtual void OnArrivedToStaticObject(LogicStaticObject& /*p*/, bool /*isFinalDestination*/) {}
  virtual void OnStartedTravellingOnWarpLane() {}
  virtual void OnTeleportedTo(LogicVector2 /*targetPos*/) {}
  virtual void OnJumpedIntoNewSystem(bool /*playLongEffect*/) {}
  virtual void ForceJumpOutAnimationOnDestroy() {}
  virtual void SetRushEffectLevel(int /*level*/) {}

  // Ships and their modules
  virtual void OnNewShipProduced() {}
  virtual void OnShipModuleSlotLevelUpgraded() {}
  virtual void OnModuleAdded(LogicModule& /*md*/) {}
  virtual void OnModuleComplete() {}
  virtual void NotifyModuleInPrep(LogicModule& /*md*/) {}
  virtual void NotifyModuleFinishedPrep(LogicModule& /*md*/) {}
  virtual void OnModuleActivated(LogicModule& /*md*/) {}
  virtual void OnModuleDeactivated(LogicModule& /*md*/) {}
  virtual void OnEnteredTimeMachineUnpredictableMode() {}
};
