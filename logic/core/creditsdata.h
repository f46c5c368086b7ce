#pragma once

#include "logic/core/datarow.h"

/// A line of the credits; its name is the line.
struct LogicCreditsData : LogicData {
  int CreditType = 0;  // 0 plain, 1 design, 2 thanks

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    COLUMNS(row, CreditType);
  }
};
