#include "server/replays.h"

#include "logic/commands/commands.h"
#include "logic/world/solarsystem.h"
#include "net/wire/compression.h"

std::vector<uint8_t> Replays::Pack(const LogicSolarSystem& system, const std::map<int, ChecksumDebugger>& steps) {
  LogicReplay replay = *system.RecordedReplay;
  replay.EndSubtickOrTick = system.m_tickConfig ? system.m_tickConfig->LastSimulatedTick : system.CurrentSubtick;
  replay.ReplayChecksums = steps;
  Writer stream;
  stream(replay);
  return Compression::Compress(stream.m_bytes);
}

void Replays::Keep(const LogicSolarSystem& system, const std::map<int, ChecksumDebugger>& steps) const {
  const std::vector<uint8_t> bytes = Pack(system, steps);
  if (!m_files.Write(std::to_string(system.SolarSystemID), {reinterpret_cast<const char*>(bytes.data()), bytes.size()}))
    return;
  const auto endedAt = [this](const std::string& name) {
    std::error_code error;
    return std::filesystem::last_write_time(m_folder / name, error);
  };
  for (std::vector<std::string> names = m_files.List(); names.size() > m_maxKept;) {
    const auto oldest = std::ranges::min_element(names, {}, endedAt);
    m_files.Delete(*oldest);
    names.erase(oldest);
  }
}
