#pragma once

#include "logic/world/staticobject.h"

/// Holds hydrogen that miners draw from, and vanishes when it is empty.
class LogicAsteroidField : public LogicStaticObject {
 public:
  LogicAsteroidField();

  int MineralQuantityRemainingFP = 0;               // 10000 = one unit of hydrogen
  int16_t deprecated_MineralQuantityRemaining = 0;  // whole units, from old saves

  int GetMineralQuantityRemainingInteger() const { return MineralQuantityRemainingFP / 10000; }
  void SetIntegerHydrogenAmount(int amount) { MineralQuantityRemainingFP = amount * 10000; }
  void ConvertDeprecatedCapacityToFixedPoint();
  void AwardPartialMineralsToFleet(LogicMiningComponent& f, int partialAmount, bool& mineralFieldDepleted);

  int GetMinDistanceForBuildingPlacement() const override;
  void OnSolarSystemLoaded() override;
  void DestroyObject() override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicAsteroidFieldSaveDataT& data);
};
