#pragma once

#include "logic/core/datarow.h"
#include "logic/players/goals/goaltypes.h"

/// A milestone of a player's life, level by level. The row's index is its id.
struct LogicAchievementData : LogicData {
  UnlockType AchievementType{};
  PerLevel<int> UnlockAmounts, PCReward, XPReward;
  std::string GoogleID;

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    COLUMNS(row, PCReward, XPReward, GoogleID);
    row.Get("UnlockType", AchievementType);
    row.Get("UnlockAmount", UnlockAmounts);
  }
};
