#pragma once

#include "logic/commands/command.h"
#include "logic/core/logicmath.h"

/// Builds a space building, or two at once when the kind comes in pairs.
class LogicBuySpaceBuildingCommand : public CommandOfType<24, LogicCreditsCostCommand> {
 public:
  LogicBuySpaceBuildingCommand() = default;
  LogicBuySpaceBuildingCommand(const LogicPlanet& builder, int posX, int posY, const LogicSpaceBuildingData& data);

  int m_x = 0, m_y = 0;
  int m_secondX = 0, m_secondY = 0;
  int m_buildingDataIndex = 0;
  int m_builderPlanetId = 0;

  void Io(Wire& a) override { Carry(a, m_x, m_y, m_secondX, m_secondY, m_buildingDataIndex, m_builderPlanetId); }
  bool IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  // Of some kinds each further building starts a level higher, and costs as much
  static int GetNumExistingBuildingsInSolarSystem(const LogicSpaceBuildingData& data, const LogicSolarSystem& ss,
                                                  int64_t playerId);
  static int GetBuildingCost(const LogicSpaceBuildingData& data, const LogicSolarSystem& ss, int64_t playerId);
  static int GetBuildingConstructionTime(const LogicSpaceBuildingData& data, const LogicSolarSystem& ss,
                                         int64_t playerId, bool alreadyAdded);
  static bool CanBuildAdditionalBuildings(const LogicSpaceBuildingData& data, const LogicSolarSystem& ss,
                                          int64_t playerId);

  // Where it may stand, with the reason when it may not
  static bool IsSectorValidForBuilding(const LogicSector& sector, const LogicSpaceBuildingData& building,
                                       const LogicPlanet& builder, std::string& errorTid);
  static bool IsValidBuildingLocation(const LogicSpaceBuildingData& building, const LogicPlanet& builder, int x, int y,
                                      const LogicSolarSystem& ss, int64_t playerId, std::string& errorTid);
};

/// Moves a space building.
class LogicCommandMoveBuilding : public CommandOfType<76, LogicFuelCostCommand> {
 public:
  LogicCommandMoveBuilding() = default;
  LogicCommandMoveBuilding(const LogicSpaceBuilding& bld, LogicVector2 newPosition);

  int m_buildingId = 0;
  int m_newPosX = 0, m_newPosY = 0;

  void Io(Wire& a) override { Carry(a, m_buildingId, m_newPosX, m_newPosY); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static int GetMovementCost(const LogicSpaceBuildingData& data, const LogicSector& currentSector,
                             const LogicSector& newSector);
  static bool IsSectorValidToMoveBuilding(const LogicSector& sector, const LogicSpaceBuilding& building,
                                          std::string& errorTid);
  static bool IsValidBuildingMoveLocation(const LogicSpaceBuilding& building, int x, int y, int64_t playerId,
                                          std::string& errorTid);
};

/// Gives up a space building that is under construction, and returns a part of its price.
class LogicCancelBuildingConstructionCommand : public CommandOfType<86> {
 public:
  LogicCancelBuildingConstructionCommand() = default;
  explicit LogicCancelBuildingConstructionCommand(const LogicSpaceBuilding& bld);

  int buildingId = 0;

  void Io(Wire& a) override { Carry(a, buildingId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool NeedsPlayerPostProcess() const override { return true; }
  void PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) override;

  static bool IsValidCommandForBuilding(const LogicSpaceBuilding* building, int64_t playerId);

 private:
  int m_costToRefund = 0;
  uint8_t m_diplomacyIndex = 255;
};

/// Raises a space building by a level.
class LogicUpgradeBuildingCommand : public CommandOfType<20, LogicCreditsCostCommand> {
 public:
  LogicUpgradeBuildingCommand() = default;
  LogicUpgradeBuildingCommand(const LogicSpaceBuilding& objectToUpgrade, int bcCost);

  int m_upgradeObjectId = 0;

  void Io(Wire& a) override { Carry(a, m_upgradeObjectId); }
  bool IsValidCommandForTutorialStep(const LogicTutorialStepData& step, LogicSolarSystem& ss) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Finishes a construction or an upgrade at once.
class LogicSpeedUpConstructionCommand : public CommandOfType<16, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicSpeedUpConstructionCommand() = default;
  LogicSpeedUpConstructionCommand(const LogicSpaceBuilding& buildingToSpeedUp, int premiumCurrencyCost);

  int m_buildingObjectId = 0;

  void Io(Wire& a) override { Carry(a, m_buildingObjectId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Of a time when ships took time to build: always refused.
class LogicSpeedUpProductionCommand : public CommandOfType<27, AllowedInTutorial<LogicPremiumCurrencyCostCommand>> {
 public:
  LogicSpeedUpProductionCommand() = default;
  LogicSpeedUpProductionCommand(const LogicGameObject& o, int premiumCurrencyCost);

  int m_planetObjectId = 0;

  void Io(Wire& a) override { Carry(a, m_planetObjectId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem&, int64_t /*playerId*/) override { return Refuse(); }
};

/// Switches a time modulator.
class LogicCommandSetTimeModulatorActive : public CommandOfType<87> {
 public:
  LogicCommandSetTimeModulatorActive() = default;
  LogicCommandSetTimeModulatorActive(const LogicSpaceBuilding& timeModulator, bool active);

  int m_buildingId = 0;
  bool m_active = false;

  void Io(Wire& a) override { Carry(a, m_buildingId, m_active); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Lets a relay bring in the shipments of a sector.
class LogicCommandActivateShipmentTeleport : public CommandOfType<91, LogicFuelCostCommand> {
 public:
  LogicCommandActivateShipmentTeleport() = default;
  LogicCommandActivateShipmentTeleport(const LogicSpaceBuilding& relay, const LogicSector& sector);

  int m_sectorQ = 0, m_sectorR = 0;
  int m_relayObjectID = 0;

  void Io(Wire& a) override { Carry(a, m_sectorQ, m_sectorR, m_relayObjectID); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static int GetActivationFuelCost(const LogicSpaceBuilding& relay);
  static int GetNumSectorsWithShipmentTeleport(const LogicSolarSystem& ss);
  static bool HasEnoughSectorCapacity(const LogicSolarSystem& ss, const LogicShipmentTeleportComponent& component);
};

/// Opens a warp lane between two hubs for a while.
class LogicCommandLinkWarpGateHubs : public CommandOfType<28, LogicFuelCostCommand> {
 public:
  LogicCommandLinkWarpGateHubs() = default;
  LogicCommandLinkWarpGateHubs(const LogicSpaceBuilding& source, const LogicSpaceBuilding& destination);

  int m_sourceObjectId = 0, m_targetObjectId = 0;

  void Io(Wire& a) override { Carry(a, m_sourceObjectId, m_targetObjectId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static int GetFuelCost(const LogicGameObject& a, const LogicGameObject& b);
  static LogicWarpLaneComponent* GetWarpLane(int objectId, const LogicSolarSystem& ss, LogicSpaceBuilding*& building);
};
