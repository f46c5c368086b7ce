#pragma once

#include "logic/core/datarow.h"

/// A picture for badges.
struct LogicBadgeIconData : LogicData {
  std::string IconFile, OutlineFile;
  int Layer = 0;  // 0 symbol, 1 border

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    COLUMNS(row, IconFile, OutlineFile, Layer);
  }
};

/// A colour for badges.
struct LogicBadgeColorData : LogicData {
  int ValueR = 0, ValueG = 0, ValueB = 0;
  int Layer = 0;  // 0 symbol, 1 border

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    COLUMNS(row, ValueR, ValueG, ValueB, Layer);
  }
};

/// What an alliance of a level has; the row's index is the level.
struct LogicAllianceLevelData : LogicData {
  int RelicsRequired = 0, MaxMembers = 0;
  int PassiveIncomeModifier = 0;  // percent: 100 changes nothing
  int ArtifactYieldBonus = 0;     // percent

  void Load(const CsvRow& row) override {
    m_name = row.Name;
    m_levels = row.NumLevels;
    COLUMNS(row, RelicsRequired, MaxMembers, PassiveIncomeModifier, ArtifactYieldBonus);
  }
};

/// A part of the world by which alliances are found; its name is shown.
struct LogicRegionData : LogicData {
  void Load(const CsvRow& row) override { m_name = row.Name; }
};
