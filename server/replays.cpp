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
  std::vector<std::string> names = m_files.List();
  std::ranges::sort(names, {}, [](const std::string& name) { return std::pair(name.size(), name); });
  for (size_t i = 0; i + MaxKept < names.size(); ++i) m_files.Delete(names[i]);
}
