#pragma once

#include "logic/world/serverfields.h"
#include "logic/world/solarsystemlistener.h"

class GameServer;
class HostedSystem;

/// Grants a star system what it asks for: pays its players, sends ships to other systems, and keeps what only the
/// server knows.
class SystemListener final : public LogicSolarSystemListener {
 public:
  SystemListener(GameServer& server, HostedSystem& system) : m_server(server), m_host(system) {}

  void PostProcessCommand(LogicCommand& cmd, bool succeeded) override;
  void OnTickCompleted() override;
  void OnCustomTickComplete() override;

  // Ships that leave and arrive (jumps.cpp)
  void JumpShipsToOtherSystem(const std::vector<LogicCapitalShip*>& fleets, int64_t targetSystemId,
                              int64_t allianceId) override;
  void StartJumpNow(const std::vector<LogicCapitalShip*>& listOfShipsJumping) override;
  void OnIncomingShipJumpCompleted(LogicCapitalShip& fleet) override;

  // Fleets and their records
  void OnShipDestroyed(LogicCapitalShip& ship, bool addToOfflineReport) override;
  void DeregisterShipFromSolarSystem(LogicSolarSystem& ss, int shipDataIndex, int64_t playerId, int cost) override;
  void SetPlayerFleetSize(int64_t playerId, int fleetsize) override;
  void DeleteExtraShips(LogicShipProductionComponent& shipyard, LogicSolarSystem& ss) override;
  void AddShipToInventory(LogicCapitalShip& ship) override;
  void RemoveShipFromInventory(LogicCapitalShip& ship) override;
  void RefreshShipUpgradesForPlayer(int64_t playerId) override;

  // Rewards and prices
  void AddXPForPlayer(int64_t playerId, int amount) override;
  void AddResourceFromShipmentForPlayer(int resourceType, int64_t playerId, int amount, bool respectMax) override;
  void AddHydrogenFromMiningToPlayer(int64_t playerId, int amount, int64_t solarSystemId) override;
  void RemoveHydrogenFromPlayer(int64_t playerId, int amount) override;
  void AddResourceFromTaxForPlayer(int resourceType, int64_t playerToAddBCTo, int64_t playerWhoPayedTheTax,
                                   int amount) override;
  void GiveArtifactRewardsToPlayer(LogicTransportItem& artifact, int64_t playerId) override;
  void FillRelayWithPlayerFragments(int64_t playerId) override;

  // Progress
  void UpdatePlayerGoal(int64_t playerId, PlayerGoalType type, const LogicData* progressData, int i1, int i2) override;
  void RefreshAchievementProgressForPlayer(int64_t playerId, UnlockType achievementType, int refreshAmount) override;
  void OnPlanetUpgradeComplete(int64_t ownerPlayerId, const std::string& planetCustomName, int planetNameIdx,
                               int newLevel, int planetObjectId, LogicSolarSystem& ss) override;
  void RefreshSolarSystemDependentPlayerParameters(int64_t playerId, int64_t solarSystemId, int bcChangePerHr,
                                                   int maxBCStorage, int fuelPerHr, int fuelStorage, int diplomacySlots,
                                                   int planetsColonized, int numShipsSupported, int sectorsUnlocked,
                                                   bool hasBuiltWhiteStarScanner,
                                                   bool hasBuiltBlueStarScanner) override;
  void RefreshPlayerRedStarLevel(int64_t playerId, int redStarLevel) override;

  // Missions
  void RemovePlayer(int64_t playerToRemoveId) override;
  void AbandonTutorialStarForPlayer(int64_t solarSystemID, int64_t ownerPlayerId) override;
  void OnRedStarLifeExtended(LogicSolarSystem& system, int seconds) override;
  void OnStarWentSupernova(LogicSolarSystem& system) override;
  void OnJoinExistingRedStarSucceeded(int64_t playerId, int64_t allianceId, LogicStar& star) override;
  void OnJoinExistingRedStarFailed(int64_t playerId) override;
  void AddRelicToAlliance(int64_t allianceId, LogicSolarSystem& ss) override;
  void RefreshShipInfoOnWSLeaderboards(LogicCapitalShip& ship) override;
  void RemoveShipFromWSLeaderboards(const Guid& uid) override;

  // What only the server keeps with the system
  LogicSolarSystemServerFields* GetServerFields() override { return &m_serverFields; }
  void LoadServerFields(const LogicSolarSystemServerFieldsSaveDataT& sd) override;
  void SaveServerFields(LogicSolarSystemServerFieldsSaveDataT& sd) override;

  struct Jump {
    int64_t Target = 0;        // star system
    bool LeavesCargo = false;  // which no save remembers
    void Io(Wire& a) { a(Target); }
  };
  /// Of the ships that are about to leave, in the order of their commands.
  std::vector<Jump> Jumps;
  std::shared_ptr<LogicReplay> Recording;  // of a mission

 private:
  struct Loss {
    int64_t PlayerId;
    int ShipId;
    std::string Ship, Star;
  };

  GameServer& m_server;
  HostedSystem& m_host;
  LogicSolarSystemServerFields m_serverFields;
  std::vector<CommandRef> m_planned;  // those that are due and have yet to run
  std::vector<Loss> m_losses;         // since the last tick, of those who play
};
