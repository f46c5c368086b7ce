#pragma once

#include "base/files.h"
#include "logic/world/replay.h"

class LogicSolarSystem;

/// What has happened in star systems, for those who want to see it again. Those that ended last are kept.
class Replays {
 public:
  Replays(const std::filesystem::path& folder, size_t maxKept)
      : m_folder(folder), m_maxKept(maxKept), m_files(folder) {}

  /// The recording until now, packed as clients read it. Some steps may come with all their values, by subtick.
  static std::vector<uint8_t> Pack(const LogicSolarSystem& system, const std::map<int, ChecksumDebugger>& steps = {});

  void Keep(const LogicSolarSystem& system, const std::map<int, ChecksumDebugger>& steps = {}) const;
  std::optional<std::string> Read(int64_t systemId) const { return m_files.Read(std::to_string(systemId)); }

 private:
  const std::filesystem::path m_folder;
  const size_t m_maxKept;
  const Files m_files;
};
