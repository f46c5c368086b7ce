#pragma once

#include "logic/fwd.h"
#include "logic/ships/stationdata.h"
#include "logic/world/staticobject.h"

/// A base of the Korvath: it fires at one ship, sends out others and mends its shield.
class LogicKorvathStation : public LogicStaticObject {
 public:
  static constexpr int DockOffsetDistance = 500;

  explicit LogicKorvathStation(const LogicKorvathStationData& data);

  int m_fleetCreationCounterTicks;  // until the next ship
  int m_hp, m_shield;
  int m_ticksSinceLastDamage;
  int m_shieldRegenTimeTicks = 0;  // gathered towards the next step
  int DisableTimer = -1;           // disabled while it is 0 or more
  int m_targetId = -1;

  const LogicKorvathStationData& GetStationData() const;
  int TargetId() const { return m_targetId; }
  bool IsDisabled() const override { return DisableTimer >= 0; }
  void DisableFor(int secondsToDisable);
  int GetSecondsDisabledFor() const;
  bool IsValidTargetForStation(const LogicCapitalShip& test, int attackDistSquared, int& distSquared) const;
  int ApplyDamage(int amount, LogicGameObject* damageDealer, DamageType dmgType) override;

  void OnSolarSystemLoaded() override;
  void DestroyObject() override;
  void Tick() override;
  int GetMaxFastForwardTime() const override;
  void FastForwardTime(int numSeconds) override;
  void AddState(StateSink& s) const override;
  void Fields(SaveFields& f, struct LogicKorvathStationSaveDataT& data);

 private:
  bool CanRegenerateShield() const;
  void SpawnFleet();
};
