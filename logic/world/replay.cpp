#include "logic/world/replay.h"

void LogicReplay::Io(Wire& a) {
  a(SolarSystemId, ReplayVersion, EndSubtickOrTick, NumSecondsForInitialFastforward, SolarSystemInitialStatus, Commands,
    ReplayChecksums);
  if (ReplayVersion >= 10) a(FirstSimulationTick);
  if (ReplayVersion >= 16) a(TickChecksums);
}

void LogicReplay::Load(Reader& reader, bool includeChecksums) {
  *this = LogicReplay();
  Io(reader);
  if (!includeChecksums) ReplayChecksums.clear();
}
