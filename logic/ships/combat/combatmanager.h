#pragma once

#include "logic/core/time.h"
#include "logic/fwd.h"

/// The fights of a star system, one round a second: all ships fire, then the stations, and only then the dead go.
class LogicCombatManager {
 public:
  explicit LogicCombatManager(LogicSolarSystem& solarSystem) : m_solarSystem(solarSystem) {}

  /// Who may fire at whom, everywhere in the simulation.
  static bool CheckCombatHostility(const LogicSolarSystem& system, const LogicGameObject& o1,
                                   const LogicGameObject& o2);

  void Tick();
  void AddState(StateSink& s) const;
  void Fields(SaveFields& f, struct LogicCombatManagerSaveDataT& data);

 private:
  void CombatUpdate();
  void ProcessKorvathStations(LogicKorvathStation& station);
  LogicCapitalShip* GetTargetForKorvathStation(const LogicKorvathStation& station) const;
  void ApplySunDamage();
  void DestroyShips();

  LogicSolarSystem& m_solarSystem;
  int m_ticksForNextUpdate = LogicTime::TicksPerSecond;
};
