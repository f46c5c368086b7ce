#pragma once

#include "logic/world/gameobject.h"

/// Reveals one sector after a countdown. What it scans is no part of the checksum.
class LogicScoutComponent : public LogicComponent {
 public:
  using LogicComponent::LogicComponent;

  int m_ticksRemainingForScout = -1;  // -1 = idle
  int m_sectorQ = 0, m_sectorR = 0;   // of the sector it scans, or has scanned

  void StartScoutingSector(const LogicSector& cell);
  void FinishSectorReveal();

  void Tick() override;
  int GetMaxFastforwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void Fields(SaveFields& f, struct LogicScoutComponentSaveDataT& data);

 private:
  void Advance(int ticks);
};
