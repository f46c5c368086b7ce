#pragma once

#include "logic/core/raisedmap.h"
#include "logic/fwd.h"
#include "logic/world/gameobject.h"

/// The weapon's eye of a ship: once a second it finds who is in range, keeps a target for each slot and fires.
class LogicCombatComponent : public LogicComponent {
 public:
  explicit LogicCombatComponent(LogicGameObject& owner);

  std::vector<int> TargetIds;                                // one for each target slot of the weapon, -1 = none
  RaisedMap<LogicGameObject*> ValidTargetsSortedByPriority;  // of this update only

  LogicGameObject* GetTarget(int targetIndex) const;
  void SetTargetID(int targetIndex, int objectId, int max);
  void ClearAllTargets();
  bool HasAnyTargetId() const;
  bool IsAlreadyTargeted(int targetId) const;

  bool CanFire() const;
  bool IsValidTarget(const LogicGameObject& target, int attackDistSq, int& distSquared) const;
  bool IsInWeaponRange(const LogicGameObject& target) const;
  void ProcessFleet();
  int GetDamageToDealToTarget(const LogicGameObject& target, LogicModule& weaponModule, int numValidTargetsInRange);
  void ApplyDamageToTarget(LogicGameObject& target, int damage, LogicGameObject::DamageType dmgType);

  void client_AddAllValidTargets(std::vector<LogicGameObject*>& targets) const;

  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicCombatComponentSaveDataT& data);

 private:
  static constexpr int TauntPriority = -100;  // before all distances

  bool IsValidTarget(const LogicGameObject& target, const LogicCapitalShip* ship, int attackDistSq,
                     int& distSquared) const;
  void UpdateValidTargetsList(const LogicModule& weapon);
  void AddValidTargets(const LogicSector& sector, int attackDistSq, bool includeKorvathStations,
                       bool includeProjectiles);
  bool IsValidNow(const LogicGameObject& target) const;
  bool ForceTargetRepick(const LogicGameObject& target) const;
  LogicGameObject* PickTarget() const;
  void FireAt(LogicGameObject& target, LogicModule& weapon);

  LogicCapitalShip& m_ship;
};
