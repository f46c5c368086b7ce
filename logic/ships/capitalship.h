#pragma once

#include <memory>
#include <ranges>
#include <span>
#include <string>
#include <vector>

#include "logic/core/guid.h"
#include "logic/fwd.h"
#include "logic/ships/modules/moduleslot.h"
#include "logic/ships/travel/travelobject.h"
#include "logic/world/gameobject.h"

/// Every ship of a star system: transports, miners, battleships and drones of the players, and the ships of the
/// Korvath. It carries cargo and modules, docks, fights and heals. Its components move it, mine and aim.
class LogicCapitalShip final : public LogicGameObject, public ITravelObject {
 public:
  enum class AutomationState { NotAutomated, AutomationActive, AutomationBlocked };

  /// Without components it is empty, and waits to be loaded.
  explicit LogicCapitalShip(const LogicCapitalShipData* shipData = nullptr, bool addComponents = false);
  ~LogicCapitalShip() override;

  std::string FleetName;
  int ShipUpgradeLevel = 0;
  int DisableTimer = -1;                      // disabled while it is 0 or more
  int SupressTicks = -1;                      // the same for its weapons
  std::unique_ptr<LogicAIHandler> AIHandler;  // of ships that no player steers
  std::vector<LogicModuleSlot> ModuleSlots;
  std::vector<std::unique_ptr<LogicTransportItem>> m_lstCarriedJobs;  // in loading order
  int64_t m_allianceId = 0;
  LogicSector* m_sector = nullptr;  // the one that lists it

  // Its place among the ships docked at one point, given by the object
  uint8_t DockColumnIndex = 0, DockRowIndex = 0;

  // Jumps to other systems
  bool PendingJump = false;  // it is leaving: nobody may touch it any more
  bool JumpFailed = false;   // and the price is to be given back
  Guid server_JumpID;
  int HomeSystemReturnObjectID = -1;
  int64_t HomeSystemID = 0;  // 0 = none

  // Drones
  int m_droneLifetimeTicks = 0, m_droneMaxLifeInTicks = 0;
  uint8_t m_customShipmentCapacity = 0;  // 0 = as the row says
  uint8_t m_droneShipmentBonus = 0;      // percent

  std::unique_ptr<LogicShipWSEventStats> m_wsEventStats;
  int64_t server_LastDamagerPlayerId = 0;
  uint8_t server_KeyboardShortcut = 255;  // 255 = none
  AutomationState client_CurrentAutomationState = AutomationState::NotAutomated;
  bool client_InUnpredictableTimeMachineMode = false;  // the client cannot foresee it any more, and freezes it

  // What it is
  const LogicCapitalShipData* GetCapitalShipData() const;
  bool IsTransportFleet() const;
  bool IsMiningFleet() const;
  bool IsMiningDrone() const;
  bool IsCombatShip() const;
  bool IsBlueStarBot() const;
  bool IsPlayerShip() const { return OwnerPlayerId != 0 || IsBlueStarBot(); }
  bool CanChangeName() const;
  void SetOwnerPlayer(int64_t playerId) { OwnerPlayerId = playerId; }
  int64_t GetAllianceId() const override { return m_allianceId; }
  int GetBlueStarMatchmakingScore() const;
  int GetShipCRValueForBlueStar(bool applyStarterPack) const;

  // Levels
  bool IsAtMaxLevel() const;
  void UpgradeToNextLevel();
  void UpgradeToLevel(int level);
  void AddExtraTradeSlotAtLv3PlusTransport();

  // Modules
  /// The fitted ones in slot order.
  auto GetModules() const {
    return ModuleSlots | std::views::filter([](const LogicModuleSlot& slot) { return slot.Module != nullptr; }) |
           std::views::transform([](const LogicModuleSlot& slot) -> LogicModule& { return *slot.Module; });
  }
  void AddModule(const LogicModuleData& moduleData, int upgradeLevel, int slotIndex, bool finishImmediately);
  LogicModule* ReplaceModule(const LogicModuleData& moduleData, int upgradeLevel, int slotIndex);
  int GetModuleInstallSlot(int moduleDataIndex) const;  // -1 = none is free
  LogicModule* FindModule(int moduleId) const;          // by the data index of its row
  LogicModule* GetModule(const LogicModuleData* data) const;
  LogicModule* GetModuleAtSlot(int n) const;
  LogicModule* GetShieldModule() const;
  LogicModule* GetWeaponModule() const;
  LogicModule* GetSanctuary() const;
  LogicModule* GetModuleInPrep(bool onlyConsiderModsThatPreventMovement) const;
  int GetRemainingSecondsForInstall(int n) const;
  bool IsInstallingModule() const;
  bool IsPreparingToTeleport() const;
  bool IsStealthed() const;
  bool IsTauntTarget() const;
  int GetWaypointShipmentBonusReward() const;
  int GetJobPayoutIncreasePercent() const;
  void NotifyModulesOfDeliveredShipments(int count);
  void DeactivateActivePullModule();
  void ApplySalvageBonus();
  void ApplySalvageBonusToOtherShipsInSector();
  void DestroyModules();

  // Damage and healing
  int CurrentHP() const { return m_hitPoints; }
  int MaxHP() const;
  void SetHP(int newHP);
  int ApplyDamage(int amount, LogicGameObject* damageDealer, DamageType dmgType) override;
  bool IsValidMirrorShieldReciprocalDamageTarget() const override { return true; }
  bool IsDisabled() const override { return DisableTimer >= 0; }
  void DisableFor(int seconds);
  int GetTicksDisabledFor() const { return LogicMath::Max(DisableTimer, 0); }
  bool IsDockedOnHealingObject() const;
  int GetSecondsRemainingForFullHeal() const;
  void FinishHealingNow() { m_hitPoints = MaxHP(); }
  void DestroyFromCombat();
  void DestroyFleet();
  void ApplyOnDestroyAOEDamage();

  // Combat
  LogicCombatComponent* GetCombatComponent() const { return m_combatComponent; }
  bool IsTargetingShip(int shipId) const;
  bool HasAnyTargetId() const;
  bool IsValidLeapTarget() const;

  // Jumps and white stars
  bool TryOutgoingGateJump();
  void OnShipJumping(bool goingToWhiteStar);
  bool ShouldRecordWsEventXP() const;
  void AddWsEventXP(int xp);
  void RemoveFromWSLeaderboards();

  // Cargo
  int GetUsedCapacityFromTradeJobs() const;
  int GetTotalCapacity() const;
  void GetTradeJobCapacity(int& usedCapacity, int& totalCapacity) const;
  int GetFreeCapacity() const;
  bool HasTransportCapacity(int capacity) const { return GetFreeCapacity() >= capacity; }
  bool HasShipments() const;
  bool IsLoadingShipment() const { return GetItemBeingLoaded() != nullptr; }
  void AddTradeJob(std::unique_ptr<LogicTransportItem> job);
  void DumpShipmentsThatHaveNotFinishedLoading();
  void DeliverJobs(LogicStaticObject& p);
  void DeliverArtifacts(LogicStaticObject* p);
  void PickupJobsForNextWaypoints(LogicStaticObject& outpost, int bonus);

  // Travel and docking
  LogicWaypointTravelComponent* GetWaypointTravelComponent() const { return m_travelComponent; }
  int DockedObjectID() const { return m_dockedObjectId; }
  int GetDockedObjectId() const override { return m_dockedObjectId; }
  LogicStaticObject* GetDockedObject() const;
  uint8_t DockAngleIdx() const { return m_dockAngleIdx; }
  void SetDockedObjectID(int objectId) { m_dockedObjectId = objectId; }
  void SetDockAngle(uint8_t angle) { m_dockAngleIdx = angle; }
  void SetDockOffset(LogicVector2 offset) { m_dockOffset = offset; }
  LogicVector2 GetBasePosition() const override {
    return m_dockedObjectId == -1 ? m_position : m_position - m_dockOffset;
  }
  bool UpdatePosition();
  void UpdateSector();
  bool TravelTo(LogicStaticObject& destination);
  bool IsMoving() const;
  /// The nearest one's id, or -1.
  int GetClosestStaticObject(int objectToIgnore = -1) const;
  void OnGivenMoveCommandByPlayer();
  void OnTravelStarted() override;
  void OnReachedStaticObject(LogicStaticObject* p, bool isFinalDestination, uint8_t dockAngle,
                             bool wasTeleportTarget) override;
  void OnStaticObjectMoving(const LogicStaticObject& obj);
  void OnDockedObjectDestroyed(LogicStaticObject& so);
  int GetDepartTimeInTicks() const override;
  int GetTimeToTravelDistance(int distance, int finalDestinationObjectID) override;
  int client_GetTimeToTravelDistance(int distance, int finalDestinationObjectID) const {  // changes nothing
    int rush;
    return CalculateTimeToTravel(distance, finalDestinationObjectID, rush);
  }
  void OnStartedTravellingOnWarpLane() override;
  int client_GetRushEffectLevel() const { return m_clientRushEffectLevel; }

  /// Progress of a player, with the row that the goal asks for.
  void UpdatePlayerGoal(int64_t playerId, PlayerGoalType type, int i1 = 0, int i2 = 0,
                        const LogicData* progressData = nullptr) const;

  // Life
  void OnObjectIDAssigned() override;
  void OnSolarSystemLoaded() override;
  void DestroyObject() override;
  void Tick() override;
  int GetMaxFastForwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void SetClientUnpredictableMode();
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicCapitalShipSaveDataT& data);
  // By itself, on its way to another system
  std::vector<uint8_t> SaveToFB();
  void LoadFromFB(std::span<const uint8_t> bytes);

 private:
  void CreateAIHandler();
  void EnterSector(LogicSector* sector);
  void AddModuleSlots(int level);
  LogicModuleSlot* GetFittingSlot(const LogicModuleData& moduleData, int slotIndex);
  std::unique_ptr<LogicModule> MakeModule(const LogicModuleData& moduleData, int upgradeLevel);
  void UpdateAdditionalMiningSectorsToClear();
  void UpdateDockedObjectHeal(int numTicks);
  void UpdateDroneLifetime(int numTicks);
  int CalculateTimeToTravel(int distance, int finalDestinationObjectID, int& rush) const;

  LogicTransportItem* GetItemBeingLoaded() const;
  void RefreshWhiteStarRelicLoad();
  int GetOffloadPercent(const LogicStaticObject& p) const;
  void TakeRewards(LogicStaticObject& p, int shipments, int credits, int hydrogen, int crystals);
  void PayDeliveryTaxToPlayer(int64_t playerToPayTaxTo, int resourceType, int resourceAmount,
                              LogicStaticObject& deliveryObject);

  int ApplyDamageToHull(int damage, LogicGameObject* damageDealer);
  int ApplyDamageToShield(int baseAmount, LogicGameObject* attacker, DamageType type);
  int ApplyDamageToAreaShieldsInRange(int damage, LogicGameObject* attacker, bool aoe);
  int ApplyDamageToOneAreaShield(int damage, LogicGameObject* attacker, DamageType type);
  int AbsorbDamage(LogicModule& shield, int damage, LogicGameObject* attacker);
  bool IsCoveredBy(const LogicModule& areaShield) const;
  void RewardAttacker(LogicGameObject* attacker, int damage);
  bool EscapeToSafety(LogicModule& sanctuary);
  void SpawnShipsOnDestroy();

  bool IsDockedAtOutgoingGate() const;
  void JumpHome();
  void ScoreRelics();

  int m_dockedObjectId = -1;
  uint8_t m_dockAngleIdx = 0;
  LogicVector2 m_dockOffset;                        // from the dock point
  int8_t m_lastSectorQ = 100, m_lastSectorR = 100;  // 100 = none
  int m_hitPoints = 0;
  int m_partialHealAmount = 0;  // thousandths of a hit point
  uint16_t m_clientRushEffectLevel = 0;
  LogicCombatComponent* m_combatComponent = nullptr;  // among its components, as the next
  LogicWaypointTravelComponent* m_travelComponent = nullptr;
};
