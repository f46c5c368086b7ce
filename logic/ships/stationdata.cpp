/*
 * Reads a hostile station's row and finds the ship it sends by name, which the ship table must
 * already hold.
 */
#include "logic/ships/stationdata.h"

#include "logic/core/datatables.h"

void LogicKorvathStationData::Load(const CsvRow& row) {
  LogicData::Load(row);
  COLUMNS(row, MaxHP, MaxShield, ShieldRegenPerMinute, ShieldRegenTimeAfterDamage, DPS, AttackRange,
          SpawnFleetIntervalSeconds, MaxShips, AwardXP, ShipLevel, Model, WeaponFx);
  ShipToSpawn = LogicDataTables::Instance->GetShipByName(row.GetText("ShipToSpawn"));
}
