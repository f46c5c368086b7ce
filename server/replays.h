#pragma once

#include "base/files.h"
#include "logic/world/replay.h"

class LogicSolarSystem;

/// What has happened in the stars of missions, for those who want to see it again. The newest ones are kept.
class Replays {
 public:
  explicit Replays(const std::filesystem::path& folder) : m_files(folder) {}

  /// The recording until now, packed as clients read it.
  static std::vector<uint8_t> Pack(const LogicSolarSystem& system);

  void Keep(const LogicSolarSystem& system) const;
  std::optional<std::string> Read(int64_t systemId) const { return m_files.Read(std::to_string(systemId)); }

 private:
  static constexpr size_t MaxKept = 50;

  const Files m_files;
};
