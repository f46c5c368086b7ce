#pragma once

#include "logic/core/datarow.h"
#include "logic/fwd.h"

/// A kind of hostile station, which goes on sending ships until it is destroyed.
struct LogicKorvathStationData : LogicData {
  int MaxHP = 0, MaxShield = 0;
  int ShieldRegenPerMinute = 0, ShieldRegenTimeAfterDamage = 0;  // points, seconds
  int DPS = 0, AttackRange = 0;
  int SpawnFleetIntervalSeconds = 0;
  int MaxShips = 0;  // no more of nobody's ships in its sector; 0 = no limit
  const LogicCapitalShipData* ShipToSpawn = nullptr;
  int AwardXP = 0, ShipLevel = 0;
  std::string Model, WeaponFx;

  void Load(const CsvRow& row) override;
};
