/*
 * Turns a recording back into a live system. Load fills the object through Io; Restart then loads
 * the save, jumps over the initial seconds and hands the commands to the system's command manager.
 * Slowed and normal time part ways there, as each has its own way to set the clock and queue
 * commands.
 */
#include "logic/world/replay.h"

#include "logic/commands/commandmanager.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/world/solarsystem.h"

static constexpr int c_maxFastForward = 366 * 86400;  // seconds: more would keep its player waiting for ever

LogicReplay::LogicReplay(std::vector<uint8_t> initialData)
    : ReplayVersion(Globals().ReplayVersion), SolarSystemInitialStatus(std::move(initialData)) {}

std::shared_ptr<LogicSolarSystem> LogicReplay::Restart() const {
  if (NumSecondsForInitialFastforward > c_maxFastForward)
    throw DataError("a replay begins ", NumSecondsForInitialFastforward, " seconds after its save");
  auto system = std::make_shared<LogicSolarSystem>(SolarSystemId);
  system->LoadFromFB(SolarSystemInitialStatus);
  if (NumSecondsForInitialFastforward > 0) system->FastForwardSystem(NumSecondsForInitialFastforward);
  LogicCommandManager& manager = *system->m_commandManager;
  if (!system->m_tickConfig) {
    system->VisitSolarSystem(FirstSimulationTick);
    for (const CommandRef& command : Commands) manager.ScheduleCommand(command, command->ScheduledSubtickOrTick);
    return system;
  }
  // The first tick counts as already simulated here, so the commands due at that very tick are run
  // by hand, once all of them are in the preview list.
  system->m_tickConfig->LastSimulatedTick = FirstSimulationTick;
  system->m_nextTickSubtick = system->m_tickConfig->TickPeriodInSec * LogicTime::SubTicksPerSecond;
  for (const CommandRef& command : Commands) manager.ScheduleFutureCommandForClientPreview(command);
  system->ExecuteScheduledFutureCommandsAtTick(manager.ClientPreviewCommands, FirstSimulationTick);
  return system;
}

void LogicReplay::Io(Wire& a) {
  a(SolarSystemId, ReplayVersion, EndSubtickOrTick, NumSecondsForInitialFastforward, SolarSystemInitialStatus, Commands,
    ReplayChecksums);
  // ReplayVersion has passed through above, so these checks also work while reading. A recording
  // of version 12 brings FirstSimulationTick but no TickChecksums, which stay empty after Load.
  if (ReplayVersion >= 10) a(FirstSimulationTick);
  if (ReplayVersion >= 16) a(TickChecksums);
}

void LogicReplay::Load(Reader& reader, bool includeChecksums) {
  *this = LogicReplay();
  Io(reader);
  if (!includeChecksums) ReplayChecksums.clear();
}
