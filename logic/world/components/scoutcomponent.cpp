#include "logic/world/components/scoutcomponent.h"

#include "logic/commands/world/planets.h"
#include "logic/core/time.h"
#include "logic/players/goals/goaltypes.h"
#include "logic/savedata/savefields.h"
#include "logic/world/solarsystem.h"

void LogicScoutComponent::StartScoutingSector(const LogicSector& cell) {
  const int seconds = LogicUnlockSectorCommand::GetUnlockTime(cell, *m_owner.m_solarSystem);
  m_ticksRemainingForScout = seconds * LogicTime::TicksPerSecond;
  m_sectorQ = cell.q;
  m_sectorR = cell.r;
}

void LogicScoutComponent::FinishSectorReveal() {
  m_ticksRemainingForScout = -1;
  LogicSolarSystem& system = *m_owner.m_solarSystem;
  LogicSector* sector = system.HexGrid.GetSector(m_sectorQ, m_sectorR);
  if (!sector) return;
  if (system.IsYellowStar()) {
    sector->ForceVisibleForAllPlayers();
    sector->ExpandYellowStarSectorWithLowestAvailableSectorData(system);
  } else {
    sector->SetVisibleForPlayer(m_owner.OwnerPlayerId);
  }
  system.SendSolarSystemNotification(m_owner.OwnerPlayerId, LogicNotification::SectorRevealed);
  if (system.Listener)
    system.Listener->UpdatePlayerGoal(system.OwnerPlayerId, PlayerGoalType::UnlockSector, nullptr,
                                      system.HexGrid.GetNumberOfUnlockedSectors(), 0);
}

/// A scan that starts with no time left ends with the next tick.
void LogicScoutComponent::Advance(int ticks) {
  if (m_ticksRemainingForScout < 0) return;
  m_ticksRemainingForScout -= ticks;
  if (m_ticksRemainingForScout <= 0) FinishSectorReveal();
}

void LogicScoutComponent::Tick() { Advance(1); }
void LogicScoutComponent::FastForwardTime(int numSeconds) { Advance(numSeconds * LogicTime::TicksPerSecond); }

int LogicScoutComponent::GetMaxFastforwardTime() const {
  return m_ticksRemainingForScout < 0 ? INT_MAX : GetSecondsToEnd(m_ticksRemainingForScout);
}

void LogicScoutComponent::Fields(SaveFields& f, LogicScoutComponentSaveDataT& data) {
  f(m_ticksRemainingForScout, data.TicksRemainingForScout);
  f(m_sectorQ, data.SectorQ);
  f(m_sectorR, data.SectorR);
}
