#pragma once

#include "logic/core/datarow.h"

/// An honour that a player may show beside the name.
struct LogicDistinctionData : LogicData {
  std::string Icon, GroupName;
  int GroupPriority = 0;  // the lowest of a group is shown
  bool ShowDurationInTopSpot = false;

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    COLUMNS(row, Icon, GroupName, GroupPriority, ShowDurationInTopSpot);
  }
};
