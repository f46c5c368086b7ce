#pragma once

#include <string>
#include <vector>

#include "logic/core/logicmath.h"
#include "logic/fwd.h"

/// A module on a ship. What it does is all in its row; here is how far it is: installed, preparing, active, cooling
/// down. Times are in ticks.
class LogicModule {
 public:
  LogicModule(const LogicModuleData* data, LogicCapitalShip& fleet) : m_data(data), m_fleet(fleet) {}

  const LogicModuleData* m_data;
  int FixedUpgradeLevel = 0;
  int TimeToInstallTicks = -1;  // -1 = installed
  int ActivateCooldownTimer = 0;
  int ActiveEffectTimer = 0;
  int ShieldLifeRemaining = 0;
  int ShieldRegenDelayTimerTicks = 0;
  int m_customVariable = 0;  // leftover ticks of a repair, or shipments delivered in a trade burst
  int m_targetId = -1;       // whom a weapon heats up on, or whom a bond holds
  int m_rampUpTickCounter = 0;
  LogicCapitalShip& m_fleet;
  int ActivationPrepTicksRemaining = 0;
  int ActivationTargetId = -1;
  LogicVector2 ActivationPosition;  // where the target was when the preparation began
  int client_DisplayModuleLevel = 0;
  int client_resetDisplayModuleLevelTicks = 0;

  // Life
  void StartInstallation(int upgradeLevel);
  bool IsUnderInstallation() const { return TimeToInstallTicks >= 0; }
  bool IsActive() const { return ActiveEffectTimer > 0; }
  void FinishInstallNow();
  void OnAddedToSolarSystem(LogicSolarSystem& system);
  /// Commands and the interface pass a text, which takes the reason.
  bool CanBeActivated(std::string* errorTID = nullptr) const;
  bool IsVengeanceAndCanBeActivated() const;
  void StartModuleActivation(LogicGameObject* target);
  void DeactivateEffect();
  void ForceDeactivate();
  void OnDestroy();
  void Tick();
  int GetMaxFastForwardTime() const;
  void FastForwardTime(int numSeconds);
  void AddState(StateSink& s, int moduleIndex) const;
  void Fields(SaveFields& f, struct LogicModuleSaveDataT& data);

  // Effects in combat
  void ActivateModuleNow(LogicGameObject* target);
  int MaxRampUpTicks() const;
  void ResetRampUpDamage();
  int GetDamage(int targetId, int numValidTargetsInRange);
  void ApplyModifierToDamageCausedByOwner(int& damage);
  void ApplyModifierToDamageToOwner(int& incomingDamage) const;
  bool AffectsCombatUnity(const LogicCapitalShip& other) const;
  bool IsPassiveShield() const;
  int ApplyDamageToShield(int damage, LogicGameObject* attacker);  // gives what gets through
  void ApplyAreaDamage(int damage, int radius);
  void ApplySalvageBonus();
  LogicCapitalShip* GetActivePullTarget() const;
  bool IsWithinEffectDistance(LogicVector2 position) const;

  // Effects on time and speed
  bool IsTimeWarp() const;
  int GetTimeWarpFactor() const;
  bool IsRedStarExtention() const;
  int GetSpeedIncreasePercentFactor() const;

  // Jumps through space
  static LogicCapitalShip* GetLeapShipTarget(const LogicCapitalShip& ship);
  static LogicStaticObject* GetLeapStaticObjectTarget(const LogicCapitalShip& leapTarget);
  LogicPlanet* GetDispatchTarget() const;

  // Trade and mining
  int GetJobPayoutIncreasePercent() const;
  static bool IsValidShipmentBeamTarget(const LogicTransportItem& item, const LogicStaticObject& outpost,
                                        int64_t playerId);
  bool AffectsMiningSpeed() const;
  void ModifyMiningSpeed(int& collectionPerTick);

 private:
  int GetEffectRadius() const;
  int GetEffectDurationx10() const;
  bool IsTeleport() const;
  void FinishInstall();
  void RunDownCooldown(int numTicks);
  void AdvanceActivationPrep(int numTicks);
  void JoinSystem(LogicSolarSystem& system);
  void NotifySpeedOfMining();
  void BreakBondOfOwner(bool rule);

  int GetNumHostileShipsInSector() const;
  int GetNumOtherPlayersInSector() const;
  void UpdatePassiveShield(int numTicks);
  void UpdateRepair(int numTicks);
  std::vector<LogicCapitalShip*> GetRepairTargets(int range) const;
  void UpdateImpulse();
  void OnEMPActivated();
  void Supress(LogicCapitalShip& target);
  void Bond(LogicCapitalShip& target);
  LogicCapitalShip* GetPulledShip() const;

  void TeleportTo(LogicStaticObject* target);
  void Leap(LogicGameObject* target);
  void DoTeleportToRandomSector();
  void LaunchProjectile(LogicStaticObject& target);
  void SpawnDrone(LogicStaticObject* target);
  void DoSpawnNewAsteroids();

  void BeamShipments(LogicStaticObject& outpost);
  void HandOverCargo(LogicCapitalShip& transport);
  void client_UpdateActivatedModuleLevel();
};
