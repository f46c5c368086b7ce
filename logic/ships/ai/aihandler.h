#pragma once

#include <climits>
#include <memory>
#include <string>

#include "logic/core/logicmath.h"
#include "logic/fwd.h"

/// The mind of a ship that no player steers. The ship tells it what happens; it answers with waypoints.
class LogicAIHandler {
 public:
  explicit LogicAIHandler(LogicCapitalShip& fleet) : m_fleet(fleet) {}
  virtual ~LogicAIHandler() = default;

  /// By the number in the ship's row. None for a number that stands for nothing.
  static std::unique_ptr<LogicAIHandler> CreateShipAIHandler(int handler, LogicCapitalShip& f);

  LogicCapitalShip& m_fleet;
  int64_t OwnerSector = 0;  // the sector it is bound to, both coordinates; 0 = none
  bool IsKorvathBomber = false;
  bool IsBlueStarBot = false;

  LogicVector2 GetBoundSectorCoords() const { return LogicVector2::FromLong(OwnerSector); }
  void SetBoundSectorCoords(int q, int r) { OwnerSector = LogicVector2{q, r}.ToLong(); }
  void UpdateBindSector();
  void ReturnToBoundSector();
  void MoveTo(const LogicStaticObject* destination);

  virtual bool BindToSector() const { return false; }
  virtual void PickNextDestination() {}
  virtual void OnArrivedToStaticObject(LogicStaticObject& /*dockedObject*/) {}
  virtual void OnDockedObjectDestroyed(LogicStaticObject& /*dockedObject*/) {}
  virtual void OnOtherShipTeleportedOnSector(LogicCapitalShip& /*other*/) {}
  virtual void OnObjectIDAssigned(int /*objectId*/) {}
  virtual void OnOwnerDamaged(int64_t /*damagerPlayer*/) {}
  virtual void OnDamageAppliedToTarget(LogicGameObject& /*target*/) {}
  virtual void SupressWeapon(int /*ticks*/) {}
  virtual bool IsValidTarget(const LogicCapitalShip& /*target*/) const { return true; }
  virtual int GetDepartTimeInTicks() const;
  virtual std::string GetDebugInfo() const { return ""; }
  virtual bool client_CanLaunchRocketAgainstShipAtPosition(const LogicCapitalShip& /*ship*/,
                                                           const LogicStaticObject& /*targetObject*/) const {
    return false;
  }

  virtual void Tick() {}
  virtual void FastForwardTime(int /*seconds*/) {}
  virtual int GetMaxFastForwardTime() const { return INT_MAX; }
  virtual void AddState(StateSink& s) const;
  virtual void Fields(SaveFields& f, struct LogicShipAIHandlerSaveDataT& data) = 0;
};

/// A mind that decides at intervals. Ships made together start at different times, so that they do not all think at
/// once.
class LogicTimedAIHandler : public LogicAIHandler {
 public:
  LogicTimedAIHandler(LogicCapitalShip& fleet, const char* debugKey) : LogicAIHandler(fleet), m_debugKey(debugKey) {}

  void OnObjectIDAssigned(int objectId) override;
  void Tick() override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) override;

  int m_ticksRemainingForNextUpdate = -1;

 protected:
  /// The decision. The countdown has started anew.
  virtual void Update() = 0;
  virtual int GetSecondsToFirstUpdate(int objectId) const;
  int GetUpdateInterval() const;  // seconds, at least 1
  void StartNextInterval();

 private:
  const char* m_debugKey;
};
