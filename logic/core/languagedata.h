#pragma once

#include "logic/core/datarow.h"

/// A language that the game speaks. Its row's name is what it calls itself.
struct LogicLanguageData : LogicData {
  std::string Code;          // part of the name of its file of texts
  std::string EngineLocale;  // the device's language that chooses it
  std::string SteamLocale, SteamCode;
  bool OverrideBestFit = false;  // its texts need their own rule for fitting

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    COLUMNS(row, Code, EngineLocale, SteamLocale, SteamCode, OverrideBestFit);
  }
};
