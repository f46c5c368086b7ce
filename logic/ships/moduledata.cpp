/*
 * Turns a table row into a kind of module with its values kept per level, refuses rows that
 * contradict themselves, and tells which value holds under a given star. Load copies the columns,
 * then checks them, then looks up the projectile by name, so the projectile table must be filled
 * before modules are read. The getters only read what Load left behind. Most star-dependent values
 * go through Choose, where a 0 for a special star falls back to the normal value; salvage and
 * spawn lifetime bypass it, so there a 0 stays 0.
 */
#include "logic/ships/moduledata.h"

#include "logic/core/datatables.h"
#include "logic/world/projectiledata.h"
#include "logic/world/solarsystem.h"

void LogicModuleData::Load(const CsvRow& row) {
  LogicData::Load(row);
  // Checked before the enums are read: their fields start value-initialized, so an empty cell
  // could otherwise pass for a real slot or activation type.
  for (const char* column : {"ActivationType", "SlotType"})
    if (row.GetText(column).empty()) row.Refuse(column, "is missing");
  COLUMNS(row, SlotType, ActivationType, AwardLevel, DoNotAward, Hide, HideSelection, UnlockBlueprints, UnlockPrice,
          UnlockTime, BCCost, WhiteStarScore, BSScore, InitialBlueprints, ActivationFuelCost, ActivationDelay,
          EffectRadius, EffectRadiusWS, EffectRadiusBS, EffectDurationx10, EffectDurationx10WS, EffectDurationx10BS,
          ActivationPrep, ActivationPrepBS, AutoActivateHealth, AllowedStarTypes, MinPublicRSLevel, BSOnly,
          ReqEnemyShipsInSector, PreventUseOnWsJumpgate, DeactivateOnJump, StopCountdownOnDisable,
          DisableActivationDuringPrep, PreventShieldDuringActivation);
  COLUMNS(row, ExtraTradeSlots, JobPayoutIncreasePercent, WaypointShipmentRewardBonus, SpeedIncreasePerShipment,
          TradeBurstShipmentsStart, TradeBurstShipmentBonus, TeleportShipments, TradeStationDeliverReward,
          SwapLoadWithOtherTransport, TeleportToTradeStation, MiningSpeedModifierPct, ExtraMineralStorage,
          HydroUploadPct, InstantHydrogenCollected, IncreaseSectorHydroPct, MaxNewAsteroids, HydroPerNewAsteroid,
          MineAllInSector);
  COLUMNS(row, MaxDPS, AdditionalDPSPerTargetInRange, MaxTargets, MaxDPSTime, MaxDPSTime_BS, FireOnAllInRange,
          AOEDamage, AOEDamage_WS, AOEDamage_BS, ApplyAOEDamageOnDestroy, ShieldStrength, MirrorDamagePct,
          DamageReductionPct, RepairHullPointsPerSecond, IsAreaShield, IsAOEOnlyShield, ShieldRegenDelay,
          TimeToFullyRegen, SalvageHullPercent);
  COLUMNS(row, FuelUseIncrease, UnityBoostPercent, TimeWarpFactor, SpeedIncrDuringActivation, MaxImpulse,
          RedStarLifeExtention, IsStealth, IsTaunt, IsEMP, IsSupress, IsBarrier, PullShips, IsTeleport,
          TeleportToRandomSector, TeleportToClosestCombat, JumpToSafety, SpawnedShip, SpawnLifetime, SpawnLifetime_WS,
          SpawnCapacity, DroneShipmentBonus);
  COLUMNS(row, Icon, WeaponEffectType, WeaponFx, ClientActivationFx, ActivateFX, SustainedFX, ActivateFXStaysInPlace,
          ScaleEffectsWithZoom, ShowWSInfo, ShowBSInfo);
  row.Get("DPS", BaseDPS);
  row.Get("APTPIOTTP", ActivationPrepTicksPerItemOnTeleportTargetPlanet);
  // Its first line alone serves all levels.
  const int prepWS = row.GetNumber("ActivationPrepWS");
  // A level whose own number is 0 takes the first line's: 30, 0, 20 becomes 30, 30, 20. Once the
  // first line has a preparation time, a later level can't drop it by writing 0.
  row.Fill(ActivationPrepWS, [&](int level) {
    const int prep = row.GetNumber("ActivationPrepWS", level);
    return prep ? prep : prepWS;
  });

  WHOLE(row, EffectRadiusWS, EffectRadiusBS, EffectDurationx10WS, EffectDurationx10BS, AOEDamage_WS, AOEDamage_BS,
        TradeStationDeliverReward, MaxNewAsteroids, HydroPerNewAsteroid, SpawnLifetime, SpawnLifetime_WS, SpawnCapacity,
        DroneShipmentBonus);
  row.CheckWhole("APTPIOTTP", ActivationPrepTicksPerItemOnTeleportTargetPlanet);
  if (ShieldRegenDelay > 0) POSITIVE(row, TimeToFullyRegen);
  // GetDamage heats a weapon up over this time. With 0 it would skip the ramp and MaxDPS would
  // have no effect.
  if (MaxDPS[0] > 0) POSITIVE(row, MaxDPSTime);
  // GetSalvageHullPercent indexes up to 2 without a check of its own, so a level holds either
  // nothing or three numbers.
  for (const std::vector<int>& percent : SalvageHullPercent)
    if (!percent.empty() && percent.size() != 3)
      row.Refuse("SalvageHullPercent", "Invalid SalvageHullPercent array size");
  // For other weapon effects Projectile stays null, which GetAim and ActivateModuleNow take as
  // having nothing to launch.
  if (WeaponEffectType != "projectile") return;
  IsProjectileWeapon = SlotType == ModuleSlotType::Weapon;
  Projectile = LogicDataTables::Instance->GetProjectileByName(WeaponFx);
  // The next check dereferences Projectile, so this relies on Refuse not returning.
  if (!Projectile) row.Refuse("WeaponFx", "Invalid projectile specified");
  // LaunchProjectile hands the module's level on to the projectile, so both need the same number
  // of levels.
  if (Projectile->m_levels != m_levels)
    row.Refuse("WeaponFx", "Projectile levels must match number of levels from the referencing module");
}

// The first match wins, so the order matters for rows that combine effects: one that teleports and
// also spawns a drone aims as Teleport.
ModuleAim LogicModuleData::GetAim() const {
  if (IsTeleport) return ModuleAim::Teleport;
  if (IsSupress) return ModuleAim::Suppress;
  if (PullShips) return ModuleAim::Pull;
  if (SwapLoadWithOtherTransport) return ModuleAim::Entrust;
  if (TeleportShipments[0] > 0) return ModuleAim::ShipmentBeam;
  if (TeleportToTradeStation) return ModuleAim::TradeStation;
  if (Projectile) return ModuleAim::Rocket;
  return SpawnedShip != -1 ? ModuleAim::Drone : ModuleAim::None;
}

int LogicModuleData::GetCustomStarType(const LogicSolarSystem* system) { return system ? system->CustomStarType : 0; }

/// The value for white or blue stars where there is one.
static int Choose(LogicModuleData::StarType star, int normal, int white, int blue) {
  // With normal 100, white 0 and blue 40, a white star gives 100 and a blue one 40. A special
  // value of 0 can't be told from a missing one.
  const int special = star.Type == 2 ? white : star.Type == 3 ? blue : 0;
  return special ? special : normal;
}

int LogicModuleData::GetEffectRadius(int level, StarType star) const {
  return Choose(star, EffectRadius[level], EffectRadiusWS[level], EffectRadiusBS[level]);
}

int LogicModuleData::GetEffectDurationx10(int level, StarType star) const {
  return Choose(star, EffectDurationx10[level], EffectDurationx10WS[level], EffectDurationx10BS[level]);
}

int LogicModuleData::GetAOEDamage(int level, StarType star) const {
  return Choose(star, AOEDamage[level], AOEDamage_WS[level], AOEDamage_BS[level]);
}

// There is no white star column, and the 0 passed for it makes white stars use the normal time.
int LogicModuleData::GetMaxDPSTime(StarType star) const { return Choose(star, MaxDPSTime, 0, MaxDPSTime_BS); }

int LogicModuleData::GetSalvageHullPercent(int level, StarType star) const {
  const std::vector<int>& percent = SalvageHullPercent[level];
  return percent.empty() ? 0 : percent[star.Type == 2 ? 1 : star.Type == 3 ? 2 : 0];
}

int LogicModuleData::GetSimpleActivationPrepInSeconds(StarType star, int level) const {
  return Choose(star, ActivationPrep, ActivationPrepWS[level], ActivationPrepBS);
}

int LogicModuleData::GetSpawnLifetime(bool isWhiteStar, int level) const {
  // No fallback here: the white star column has to be filled even where it equals the normal one.
  return isWhiteStar ? SpawnLifetime_WS[level] : SpawnLifetime[level];
}

bool LogicModuleData::IsAllowedOnStarType(int star) const {
  return AllowedStarTypes.empty() || std::ranges::find(AllowedStarTypes, star) != AllowedStarTypes.end();
}
