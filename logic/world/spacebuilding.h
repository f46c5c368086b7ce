#pragma once

#include <optional>

#include "logic/core/time.h"
#include "logic/world/staticobject.h"

/// What players build in space. Its row decides what it can do: the components follow from the columns.
class LogicSpaceBuilding : public LogicStaticObject {
 public:
  static constexpr int DockOffsetDistance = 400;

  explicit LogicSpaceBuilding(const LogicSpaceBuildingData& data, bool withComponents = false);

  int m_upgradeLevel = -1;  // -1 until it is built
  std::optional<LogicCountdownTimer> m_constructionTimer;
  int64_t StargateSystemTarget = 0;
  bool IsStargateReturnPoint = false;  // does not count among a player's buildings
  int64_t OwningAllianceId = 0;
  int64_t LinkedDiplomacyPlayerId = 0;  // whom a diplomacy centre is linked to

  const LogicSpaceBuildingData& GetBuildingData() const;
  bool IsWarpLane() const;
  bool SupportsShipments() const;
  int GetCreditValueFromShipmentsPerDay() const;
  uint8_t GetDiplomacyBuildingIndex() const;  // 255 = no diplomacy centre
  void SetTradeStationName();                 // after its sector

  // Construction and upgrades. The commands check and charge.
  bool IsUnderConstruction() const { return m_constructionTimer.has_value(); }
  bool IsUnderUpgrade() const;  // false while it is first built
  bool CanBeUpgraded() const;
  int GetUpgradeCost() const;
  int GetUpgradeTime() const;  // seconds
  int GetRemainingConstructionOrUpgradeTimeInSeconds() const;
  int GetTotalTimeToConstructOrUpgradeToNextLevel() const;
  void StartConstructionOrUpgradeToNextLevel();
  void FinishConstructionNow();
  virtual void SetUpgradeLevel(int level);
  void OnConstructionComplete();
  void OnUpgradeComplete();

  bool CanChangeName() const override;
  int GetMinDistanceForBuildingPlacement() const override;
  int GetMaxShipments() const override;
  bool SupportsTimewarp() const override;
  void OnSolarSystemLoaded() override;
  void DestroyObject() override;
  void Tick() override;
  int GetMaxFastForwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicSpaceBuildingSaveDataT& data);

 private:
  void OnLevelReached();
  void UpdateOwnersGoal(PlayerGoalType type, int i1 = 0, int i2 = 0);
};
