#pragma once

#include "logic/core/datarow.h"

/// A kind of star.
struct LogicStarData : LogicData {
  std::vector<std::string> Models;
  int SecurityRating = 0;        // 0 players never fight, 1 alliances fight, 2 everybody fights
  int TimeSlowdownFactor = 0;    // 0 = normal time, else TicksPerSecond times the seconds of a tick
  int PreparationTimeHours = 0;  // before a slowed system starts
  std::string Icon, SupernovaFX;
  int SupernovaFXSpawnTimeSec = 0;  // before the end

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    COLUMNS(row, Models, SecurityRating, TimeSlowdownFactor, PreparationTimeHours, Icon, SupernovaFX,
            SupernovaFXSpawnTimeSec);
  }
};
