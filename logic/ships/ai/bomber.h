/*
 * Declares a timed AI handler whose work falls into movement and firing, each with a step of its
 * own beside the Update override. By their signatures the firing helpers narrow down in turn: a
 * sector to fire at, the ids of the players to fire at there, a target object for one player, and
 * a launch at an object.
 */
#pragma once

#include <vector>

#include "logic/ships/ai/aihandler.h"

/// Keeps away from the players' ships in its sector, and sends rockets to each player's nearest one.
class LogicBomberAIHandler : public LogicTimedAIHandler {
 public:
  explicit LogicBomberAIHandler(LogicCapitalShip& fleet) : LogicTimedAIHandler(fleet, "LIA_TRU_") {
    IsKorvathBomber = true;
  }

  LogicModule* m_weapon = nullptr;

  LogicSector* GetCenterSectorToFireAt() const;

  bool BindToSector() const override { return true; }
  void OnObjectIDAssigned(int objectId) override;
  void SupressWeapon(int ticks) override;
  bool client_CanLaunchRocketAgainstShipAtPosition(const LogicCapitalShip& ship,
                                                   const LogicStaticObject& targetObject) const override;
  void Fields(SaveFields& f, LogicShipAIHandlerSaveDataT& data) override;

 protected:
  void Update() override;

 private:
  void UpdateMovement();
  int GetMoveScore(const LogicStaticObject& dest, const LogicSector& sector) const;
  void UpdateFiring();
  std::vector<int64_t> GetPlayersToFireAt(const LogicSector& center) const;
  LogicStaticObject* GetTargetForPlayer(int64_t playerId, const LogicSector& firingCell) const;
  // The distance is squared and passed by reference, so a call can change the caller's limit,
  // while GetFireTargetForShip takes its own copy.
  LogicCapitalShip* GetClosestPlayerShipInSector(const LogicSector& sector, int64_t playerId, int& maxDistanceSq) const;
  static LogicStaticObject* GetFireTargetForShip(const LogicCapitalShip& firingShip, const LogicCapitalShip& targetShip,
                                                 const LogicSector& firingCell, int maxDistSq);
  void FireProjectileAt(const LogicStaticObject& destination, int launchIndex);
};
