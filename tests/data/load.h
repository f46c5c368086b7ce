#pragma once

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "logic/core/config.h"
#include "logic/core/datatables.h"

/// Tests run with the game's own data. One bad cell ends them all with the sentence that names it. The build, which
/// asks for their names, gets these whatever the data hold.
inline void LoadGameData(int count, char** arguments) {
  try {
    LogicConfig::DataFolder = "LogicData";
    LogicDataTables::LoadAll();
  } catch (const DataError& error) {
    std::fprintf(stderr, "%s\n", error.what());
    const auto asksForNames = [](std::string_view argument) { return argument.starts_with("--list-"); };
    if (std::none_of(arguments, arguments + count, asksForNames)) std::exit(1);
  }
}
