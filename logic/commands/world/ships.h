#pragma once

#include "logic/commands/command.h"
#include "logic/core/logicmath.h"

/// Sends a ship to an object. In a home system the way may lead through warp lanes. The price is that of the leg which
/// the order adds to the ship's route.
class LogicSetStaticObjectWaypointCommand : public CommandOfType<15, LogicFuelCostCommand> {
 public:
  LogicSetStaticObjectWaypointCommand() = default;
  LogicSetStaticObjectWaypointCommand(const LogicCapitalShip& ship, const LogicStaticObject& so, int fuelCost);

  int m_fleetId = 0;
  int m_staticObjectId = 0;
  bool m_passedPlayerValidation = false;               // whether the server could charge it: travels with it
  std::optional<std::vector<int>> compositeWaypoints;  // the stops on the way; the last is the destination

  void Io(Wire& a) override;
  bool IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) override;
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool CanBeScheduledAsFutureCommand() const override { return true; }
  bool CanScheduleNow(std::string& errorTid, LogicSolarSystem& ss) const override;
  void TakeCurrentPrice(LogicSolarSystem& ss) override;
  ScheduledCommandDisplayInfo client_GetScheduledCommandDisplayInfo(LogicSolarSystem& ss) const override;
  std::string debug_GetDescr() const override;

  /// What does not depend on the ship's route.
  bool CheckValidity_WaypointIndependent(const LogicCapitalShip& ship, int64_t playerId);

  // Prices. A leg that has no length leaves the value alone, and gives false
  static int GetFuelUsePer5000Distance(const LogicCapitalShip& ship, bool forNextLevel);
  static bool GetFuelCostFromCustomOrigin(const LogicCapitalShip& ship, LogicVector2 origin,
                                          const LogicStaticObject* originObject, const LogicStaticObject& targetObject,
                                          uint8_t targetDockAngle, int& outValue, bool capLow);
  static bool GetFuelCost_FromEndOfRouteToNewWaypoint(const LogicCapitalShip& ship,
                                                      const LogicStaticObject& newWaypoint,
                                                      uint8_t newWaypointDockAngle, int& outValue);
  /// Whether the straight way leads through a sector that is not open to all.
  static bool PassesThroughEmptySector(const LogicSolarSystem& ss, LogicVector2 origin, LogicVector2 destination);

 private:
  static constexpr int MaxCompositeWaypoints = 99;
  void IoCompositeWaypoints(Wire& a);

  std::vector<LogicVector2> cached_compositeWaypointPositions;  // these two by the last check
  int m_cachedFuelCost = 0;
};

/// An order that says no more than which ship it is for.
class LogicShipCommand : public AllowedInTutorial<> {
 public:
  LogicShipCommand() = default;
  explicit LogicShipCommand(const LogicCapitalShip& ship);

  int m_fleetId = 0;

  void Io(Wire& a) override;
  std::string debug_GetDescr() const override;
};

/// Gives back the hydrogen for ways that the ship will not fly.
class LogicRouteRefundCommand : public LogicShipCommand {
 public:
  using LogicShipCommand::LogicShipCommand;
  bool NeedsPlayerPostProcess() const override { return true; }
  void PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) override;

 protected:
  int m_fuelRefund = 0;
};

/// Takes back the last leg of a ship's route.
class LogicCancelWaypointsCommand : public CommandOfType<8, LogicRouteRefundCommand> {
 public:
  using CommandOfType::CommandOfType;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Keeps a ship that is about to depart, and takes back its route.
class LogicCommandFleetCancelDepart : public CommandOfType<21, LogicRouteRefundCommand> {
 public:
  using CommandOfType::CommandOfType;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Lets a ship depart at once.
class LogicCommandFleetDepartNow : public CommandOfType<22, LogicShipCommand> {
 public:
  using CommandOfType::CommandOfType;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Gives a rocket the one other destination that it may have.
class LogicSetProjectileWaypointCommand : public CommandOfType<88> {
 public:
  LogicSetProjectileWaypointCommand() = default;
  LogicSetProjectileWaypointCommand(const LogicProjectile& projectile, const LogicStaticObject& so);

  int m_projectileParentShipId = 0;
  int m_staticObjectId = 0;

  void Io(Wire& a) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool CanBeScheduledAsFutureCommand() const override { return true; }
  ScheduledCommandDisplayInfo client_GetScheduledCommandDisplayInfo(LogicSolarSystem& ss) const override;
  std::string debug_GetDescr() const override;

 private:
  LogicProjectile* GetProjectileByOwnerShipId(LogicSolarSystem& ss) const;
};

/// Scraps a ship.
class LogicDisbandFleetCommand : public CommandOfType<26, LogicShipCommand> {
 public:
  using CommandOfType::CommandOfType;
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};
