#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "logic/fwd.h"

struct Guid;

struct LogicNotification {
  enum NotificationType {
    DevTest,
    DiplomacyRequestReceived,
    DiplomacyRequestAccepted,
    DiplomacyEnded,
    MinerNeedsOrders,
    ShipmentsFull,
    SectorRevealed,
    RedStarFound,
    RedStarDestructionImminent,
    ArtifactResearchComplete,
    PlanetUpgradeComplete,
    ModuleResearchComplete,
    BuildingConstructionComplete,
    BuildingUpgradeComplete,
    HydrogenFull,
    OrangeStarFound,
    NewCrystalShipment,
    RedStarJoined,
    WhiteStarJoined,
    WhiteStarPrepOver,
    WhiteStarEnding,
    NewObjectiveAvailable,
    RetentionDay1,
    BlueStarFound
  };
};

/// What a star system asks of its host: whatever lies outside the system, such as players' accounts and other systems.
/// A host overrides what it needs; the simulation is the same whoever listens.
class LogicSolarSystemListener {
 public:
  virtual ~LogicSolarSystemListener() = default;

  bool PendingBlueStarJump = false;  // for the host

  // Time
  virtual void OnTickCompleted() {}
  virtual void OnCustomTickComplete() {}
  virtual void OnTimeModulationChanged() {}
  virtual void PostProcessCommand(LogicCommand& /*cmd*/, bool /*succeeded*/) {}

  // Ships that leave and arrive
  virtual void JumpShipsToOtherSystem(const std::vector<LogicCapitalShip*>& /*fleets*/, int64_t /*targetSystemId*/,
                                      int64_t /*allianceId*/) {}
  virtual void StartJumpNow(const std::vector<LogicCapitalShip*>& /*listOfShipsJumping*/) {}
  virtual void OnJumpCompleted(const Guid& /*jumpId*/) {}
  virtual void OnIncomingShipJumpCompleted(LogicCapitalShip& /*fleet*/) {}
  virtual void RemovePlayer(int64_t /*playerToRemoveId*/) {}
  virtual void AbandonTutorialStarForPlayer(int64_t /*solarSystemID*/, int64_t /*ownerPlayerId*/) {}

  // Fleets and their records
  virtual void OnShipDestroyed(LogicCapitalShip& /*ship*/, bool /*addToOfflineReport*/) {}
  virtual void DeregisterShipFromSolarSystem(LogicSolarSystem& /*ss*/, int /*shipDataIndex*/, int64_t /*playerId*/,
                                             int /*cost*/) {}
  virtual void SetPlayerFleetSize(int64_t /*playerId*/, int /*fleetsize*/) {}
  virtual void SetPlayerShipDesignLevelsFromShipsInCurrentSystem(LogicSolarSystem& /*ss*/) {}
  virtual void DeleteExtraShips(LogicShipProductionComponent& /*shipyard*/, LogicSolarSystem& /*ss*/) {}
  virtual void AddShipToInventory(LogicCapitalShip& /*ship*/) {}
  virtual void RemoveShipFromInventory(LogicCapitalShip& /*ship*/) {}
  virtual void RefreshShipUpgradesForPlayer(int64_t /*playerId*/) {}
  virtual void RefreshShipInfoOnWSLeaderboards(LogicCapitalShip& /*ship*/) {}
  virtual void RemoveShipFromWSLeaderboards(const Guid& /*uid*/) {}

  // Rewards and prices
  virtual void AddXPForPlayer(int64_t /*playerId*/, int /*amount*/) {}
  virtual void AddResourceFromShipmentForPlayer(int /*resourceType*/, int64_t /*playerId*/, int /*amount*/,
                                                bool /*respectMax*/) {}
  virtual void AddHydrogenFromMiningToPlayer(int64_t /*playerId*/, int /*amount*/, int64_t /*solarSystemId*/) {}
  virtual void RemoveHydrogenFromPlayer(int64_t /*playerId*/, int /*amount*/) {}
  virtual void AddResourceFromTaxForPlayer(int /*resourceType*/, int64_t /*playerToAddBCTo*/,
                                           int64_t /*playerWhoPayedTheTax*/, int /*amount*/) {}
  virtual void GiveArtifactRewardsToPlayer(LogicTransportItem& /*artifact*/, int64_t /*playerId*/) {}
  virtual void FillRelayWithPlayerFragments(int64_t /*playerId*/) {}
  virtual void AddRelicToAlliance(int64_t /*allianceId*/, LogicSolarSystem& /*ss*/) {}

  // Progress
  /// The data is the row of what it was done with or to, where the goal asks for that.
  virtual void UpdatePlayerGoal(int64_t /*playerId*/, PlayerGoalType /*type*/, const LogicData* /*progressData*/,
                                int /*i1*/, int /*i2*/) {}
  virtual void RefreshAchievementProgressForPlayer(int64_t /*playerId*/, UnlockType /*achievementType*/,
                                                   int /*refreshAmount*/) {}
  virtual void OnPlanetUpgradeComplete(int64_t /*ownerPlayerId*/, const std::string& /*planetCustomName*/,
                                       int /*planetNameIdx*/, int /*newLevel*/, int /*planetObjectId*/,
                                       LogicSolarSystem& /*ss*/) {}
  virtual void RefreshSolarSystemDependentPlayerParameters(
      int64_t /*playerId*/, int64_t /*solarSystemId*/, int /*bcChangePerHr*/, int /*maxBCStorage*/, int /*fuelPerHr*/,
      int /*fuelStorage*/, int /*diplomacySlots*/, int /*planetsColonized*/, int /*numShipsSupported*/,
      int /*sectorsUnlocked*/, bool /*hasBuiltWhiteStarScanner*/, bool /*hasBuiltBlueStarScanner*/) {}
  virtual void RefreshPlayerRedStarLevel(int64_t /*playerId*/, int /*redStarLevel*/) {}

  // Notifications
  virtual void SendNotificationToPlayer(int64_t /*pId*/, LogicNotification::NotificationType,
                                        const std::string& /*replacement1*/, const std::string& /*replacement2*/) {}
  /// For a system that runs ahead of time: in so many seconds, or -1 outside of a fast-forward.
  virtual void ScheduleFutureNotificationToPlayer(int64_t /*solarSystemID*/, int64_t /*pId*/,
                                                  LogicNotification::NotificationType, const std::string& /*param*/,
                                                  const std::string& /*param2*/, int /*secondsInFastForward*/) {}

  // Missions
  virtual void OnRedStarLifeExtended(LogicSolarSystem& /*system*/, int /*seconds*/) {}
  virtual void OnStarWentSupernova(LogicSolarSystem& /*system*/) {}  // its m_star is still there
  virtual void OnJoinExistingRedStarSucceeded(int64_t /*playerId*/, int64_t /*allianceId*/, LogicStar& /*star*/) {}
  virtual void OnJoinExistingRedStarFailed(int64_t /*playerId*/) {}
  virtual void OnBSAnomalyUpdated(LogicSolarSystem& /*ss*/) {}
  virtual void OnBlueStarMatchEnded() {}
  virtual void OnShipmentTeleportSectorsChanged(LogicSolarSystem& /*ss*/) {}

  // What only a server keeps with a system
  virtual LogicSolarSystemServerFields* GetServerFields() { return nullptr; }
  virtual void LoadServerFields(const struct LogicSolarSystemServerFieldsSaveDataT& /*sd*/) {}
  virtual void SaveServerFields(LogicSolarSystemServerFieldsSaveDataT& /*sd*/) {
    throw std::logic_error("this host keeps no server fields");
  }
};
