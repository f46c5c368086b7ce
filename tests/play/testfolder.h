#pragma once

#include <unistd.h>

#include <array>
#include <filesystem>
#include <stdexcept>

#include "base/files.h"

/// A folder that goes with its test.
struct TestFolder {
  std::filesystem::path Path = std::filesystem::temp_directory_path() / ("play-" + std::to_string(getpid()));
  TestFolder() {
    std::filesystem::remove_all(Path);
    std::filesystem::create_directories(Path);
  }
  ~TestFolder() { std::filesystem::remove_all(Path); }
};

using DataChanges = std::vector<std::array<std::string, 3>>;  // file, text, other text

inline void ChangeData(const std::filesystem::path& folder, const DataChanges& changes) {
  const Files files(folder / "csv");
  for (const auto& [name, text, otherText] : changes) {
    std::string file = files.Read(name).value();
    file.replace(file.find(text), text.size(), otherText);
    if (!files.Write(name, file)) throw std::runtime_error("no room for " + name);
  }
}

/// The game's data with other values in some places.
inline std::string CopyData(const std::filesystem::path& folder, const DataChanges& changes) {
  std::filesystem::create_directories(folder);
  std::filesystem::copy("LogicData", folder, std::filesystem::copy_options::recursive);
  ChangeData(folder, changes);
  return folder;
}
