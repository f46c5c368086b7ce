/*
 * Declares the brains that a blue star bot can carry: a base with the shared rules for single
 * modules, and three kinds that choose which of them to apply. The owner calls OnModulesAdded once
 * the modules are there, then OnTick and OnUpdate as time passes.
 */
#pragma once

#include "logic/core/logicmath.h"
#include "logic/fwd.h"

/// Decides when a bot uses its modules. Each kind knows three of them; one that is not fitted is none.
class LogicBlueStarModuleAIBase {
 public:
  explicit LogicBlueStarModuleAIBase(LogicCapitalShip& fleet) : m_fleet(fleet) {}
  // Virtual because the bot owns its brain through a pointer to this base and deletes it that way.
  virtual ~LogicBlueStarModuleAIBase() = default;

  virtual void OnModulesAdded() {}
  // The one hook that each kind must supply; the other two default to doing nothing.
  virtual void OnUpdate() = 0;
  virtual void OnTick() {}

 protected:
  void UpdateFortify(LogicModule* fortify);
  void UpdateDestiny(LogicModule* destiny);
  void UpdateTeleport(LogicModule* teleport);
  void UpdateEMP(LogicModule* emp);
  void UpdateStealth(LogicModule* stealth);

  // Held by reference, so the ship must outlive its brain.
  LogicCapitalShip& m_fleet;

 private:
  static int GetEMPThreatToShip(const LogicCapitalShip& enemy, LogicVector2 myPos, int empRangeSq);
  static int GetEMPThreat(const LogicCapitalShip& ship);
};

class LogicBlueStarModuleAI_VengeanceStealth : public LogicBlueStarModuleAIBase {
 public:
  using LogicBlueStarModuleAIBase::LogicBlueStarModuleAIBase;
  void OnModulesAdded() override;
  void OnUpdate() override;
  void OnTick() override;

 private:
  // Borrowed from the ship and null until OnModulesAdded, or for good if not fitted.
  LogicModule *m_vengeance = nullptr, *m_stealth = nullptr, *m_fortify = nullptr;
};

class LogicBlueStarModuleAI_TeleportBarrier : public LogicBlueStarModuleAIBase {
 public:
  using LogicBlueStarModuleAIBase::LogicBlueStarModuleAIBase;
  void OnModulesAdded() override;
  void OnUpdate() override;

 private:
  LogicModule *m_teleport = nullptr, *m_stealth = nullptr, *m_destiny = nullptr;
};

class LogicBlueStarModuleAI_EMP : public LogicBlueStarModuleAIBase {
 public:
  using LogicBlueStarModuleAIBase::LogicBlueStarModuleAIBase;
  void OnModulesAdded() override;
  void OnUpdate() override;

 private:
  LogicModule *m_fortify = nullptr, *m_destiny = nullptr, *m_emp = nullptr;
};
