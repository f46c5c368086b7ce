#include "client/dialogs/modules/modulestats.h"

#include "client/ui/texts.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/ships/shipdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/stardata.h"
#include "net/client/clientutils.h"

namespace {
/// The lines of one module. In a white star time runs slowly: what lasts, lasts longer there, and damage is told by the
/// hour.
class ModuleStats {
 public:
  ModuleStats(const LogicModuleData& module, int level, LogicModuleData::StarType star, InfoRows& rows)
      : m_module(module), m_star(star), m_now(level), m_next(level + rows.ShowsUpgrade), m_rows(rows) {}

  void AddUse() const;
  void AddDrone() const;
  void AddProjectile() const;
  void AddPreparation() const;
  void AddTradeAndMining() const;
  void AddWeapon() const;
  void AddShield() const;
  void AddReach() const;
  void AddDuration() const;
  void AddBoosts() const;
  void AddPrices() const;

 private:
  using Values = PerLevel<int>;
  bool IsWhiteStar() const { return m_star.Type == 2; }
  int Slowed(int seconds) const {
    return IsWhiteStar() ? seconds * LogicDataTables::Instance->GetWhiteStar()->TimeSlowdownFactor : seconds;
  }

  // Values, with what the next level changes
  std::string Number(const Values& values, std::string_view wrapTID = "") const {
    return m_rows.Change(values[m_now], values[m_next], wrapTID);
  }
  std::string Number(auto valueOf) const { return m_rows.Change(valueOf(m_now), valueOf(m_next)); }
  std::string Time(auto valueOf) const { return m_rows.ChangeTime(Slowed(valueOf(m_now)), Slowed(valueOf(m_next))); }
  std::string Distance(auto valueOf) const {
    return m_rows.Change(ClientUtils::GetClientDisplayedRange(valueOf(m_now)),
                         ClientUtils::GetClientDisplayedRange(valueOf(m_next)), "TID_DISTANCE");
  }
  std::string Damage(auto valueOf) const {
    const auto convert = [&](int damage) { return IsWhiteStar() ? GetValuePerHourInWhiteStar(damage) : damage; };
    return m_rows.Change(convert(valueOf(m_now)), convert(valueOf(m_next)));
  }

  /// When the module has any of it.
  void Add(const std::string& title, const Values& values, const std::string& unit = "") const {
    if (values[0] > 0) m_rows.Add(title, Number(values) + unit);
  }
  void AddPercent(const std::string& title, const Values& values) const {
    if (values[0] > 0) m_rows.Add(title, m_rows.ChangePercent(values[m_now], values[m_next]));
  }

  const LogicModuleData& m_module;
  const LogicModuleData::StarType m_star;
  const int m_now, m_next;
  InfoRows& m_rows;
};
}  // namespace

void ModuleStats::AddUse() const {
  m_rows.Add("TID_MODULE_TYPE",
             Loc(m_module.ActivationType == ModuleActivationType::Activated ? "TID_MODULE_TYPE_ACTIVATED"
                                                                            : "TID_MODULE_TYPE_PASSIVE"));
  if (m_module.MaxNewAsteroids[0] > 0)
    m_rows.Add("TID_MODULE_SECTOR_COOLDOWN", Duration(Slowed(Globals().SectorGenesisCooldownSeconds)));
  else if (m_module.IncreaseSectorHydroPct[0] > 0)
    m_rows.Add("TID_MODULE_SECTOR_COOLDOWN", Duration(Globals().SectorEnrichCooldownSeconds));
}

void ModuleStats::AddDrone() const {
  Add("TID_TRANSPORT_CAPACITY_TOTAL", m_module.SpawnCapacity);
  Add(Globals().SDBonusIsPerAddShipment ? "TID_MODULE_BONUS_PER_SHIPMENT" : "TID_MODULE_TRADEBURST_BONUS",
      m_module.DroneShipmentBonus, "%");
  const LogicCapitalShipData* const drone = LogicDataTables::Instance->GetShipByIndex(m_module.SpawnedShip);
  if (!drone) return;
  if (!drone->InitialModules.empty() && drone->InitialModules[0]->SlotType == ModuleSlotType::Weapon) {
    const int damage = drone->InitialModules[0]->BaseDPS[drone->InitialModuleLevels[0]];
    m_rows.Add(IsWhiteStar() ? "TID_MODULE_DESCR_DPS_PER_HR" : "TID_FLEET_DPM",
               std::to_string(IsWhiteStar() ? GetValuePerHourInWhiteStar(damage) : damage));
  }
  if (drone->HP[0] > 1) Add("TID_FLEET_HULL_STRENGTH", drone->HP);
  if (drone->MiningPeriod[0] > 0) {
    const auto speed = [&](int level) { return 100 / float(drone->MiningPeriod[level]) * 60; };
    m_rows.Add("TID_MINER_MINE_SPEED", m_rows.Change(speed(m_now), speed(m_next), 1, "TID_MINER_MINE_SPEED_VALUE"));
  }
  Add("TID_HYDRO_CAPACITY_TOTAL", drone->HydrogenCapacity);
  m_rows.Add("TID_FLEET_SPEED", SpeedText(drone->m_speed, IsWhiteStar()));
  m_rows.Add("TID_DRONE_LIFETIME", Time([&](int level) { return m_module.GetSpawnLifetime(IsWhiteStar(), level); }));
}

void ModuleStats::AddProjectile() const {
  const LogicProjectileData* const projectile = m_module.Projectile;
  if (!projectile) return;
  m_rows.Add("TID_FLEET_SPEED", SpeedText(projectile->Speed, IsWhiteStar()));
  m_rows.Add("TID_FLEET_HULL_STRENGTH", Number(projectile->HP));
  m_rows.Add("TID_MODULE_PROJECTILE_DAMAGE", Number(projectile->Damage));
  m_rows.Add("TID_MODULE_PROJECTILE_DAMAGERANGE", Distance([&](int level) { return projectile->DamageRange[level]; }));
  if (projectile->DamageWhenNeutralized[m_now] < 1 || projectile->DamageRangeWhenNeutralized[m_now] < 1) return;
  m_rows.Add("TID_MODULE_SECONDARY_DAMAGE", Number(projectile->DamageWhenNeutralized));
  m_rows.Add("TID_MODULE_SECONDARY_RANGE",
             Distance([&](int level) { return projectile->DamageRangeWhenNeutralized[level]; }));
}

void ModuleStats::AddPreparation() const {
  if (m_module.AutoActivateHealth > 0)
    m_rows.Add("TID_MODULE_HULL_THRESHOLD_STAT", Amount(m_module.AutoActivateHealth));
  const auto seconds = [&](int level) { return m_module.GetSimpleActivationPrepInSeconds(m_star, level); };
  if (seconds(m_now) > 0) m_rows.Add("TID_MODULE_ACTIVATION_PREP_TIME", Time(seconds));
  const Values& ticks = m_module.ActivationPrepTicksPerItemOnTeleportTargetPlanet;
  if (ticks[0] < 1) return;
  const auto exact = [&](int level) { return float(ticks[level]) / float(LogicTime::TicksPerSecond); };
  m_rows.Add("TID_DISPATCH_PREP_TIME",
             IsWhiteStar() ? Time([&](int level) { return ticks[level] / LogicTime::TicksPerSecond; })
                           : m_rows.Change(exact(m_now), exact(m_next), 1) + Loc("TID_SECOND_ABBREVIATION"));
}

void ModuleStats::AddTradeAndMining() const {
  const LogicModuleData& m = m_module;
  Add("TID_MODULE_ENRICH_INCREASE", m.IncreaseSectorHydroPct, "%");
  if (m.IncreaseSectorHydroPct[0] > 0)
    m_rows.Add("TID_MODULE_ENRICH_MAX_CAPACITY_PER_ASTEROID", Amount(Globals().MaxHydroStoredInAsteroid));
  Add("TID_OFFLOAD_MODULE_PAYOFF", m.TradeStationDeliverReward, "%");
  const int disabled = Globals().DestinyDisableTimes[IsWhiteStar()];
  if (m.TeleportToRandomSector && disabled > 0) m_rows.Add("TID_DESTINY_DISABLE_DURATION", Duration(Slowed(disabled)));
  Add("TID_MODULE_GENESIS_MAX_ASTEROIDS", m.MaxNewAsteroids);
  if (m.MaxNewAsteroids[0] > 0)
    m_rows.Add("TID_MODULE_GENESIS_MAX_HYDRO",
               Number([&](int level) { return m.MaxNewAsteroids[level] * m.HydroPerNewAsteroid[level]; }));
  if (m.SpeedIncreasePerShipment[0] > 0)
    m_rows.Add("TID_MODULE_RUSH_SPEED_INCR",
               Number(m.SpeedIncreasePerShipment, "TID_MODULE_RUSH_SPEED_INCR_VAL_PER_SHIPMENT"));
  Add("TID_MODULE_CRUNCH_MAX_AMOUNT", m.InstantHydrogenCollected);
  if (m.TradeBurstShipmentBonus[0] > 0)
    m_rows.Add("TID_MODULE_TRADEBURST_THRESHOLD", Number(m.TradeBurstShipmentsStart));
  Add("TID_MODULE_TRADEBURST_BONUS", m.TradeBurstShipmentBonus, "%");
  Add("TID_MODULE_SHIPMENTBEAM_MAX_SHIPMENTS", m.TeleportShipments);
}

void ModuleStats::AddWeapon() const {
  const LogicModuleData& m = m_module;
  const std::string most = IsWhiteStar() ? "TID_MODULE_DESCR_MAX_DPS_HR" : "TID_MODULE_DESCR_MAX_DPS";
  Add(m.SlotType == ModuleSlotType::Mining ? "TID_MODULE_DESCR_ENGINE_MINER" : "TID_MODULE_DESCR_ENGINE",
      m.UnityBoostPercent, "%");
  if (m.UnityBoostPercent[0] > 0 && m.SlotType == ModuleSlotType::Support)
    m_rows.Add("TID_MODULE_ENGINE_MAX_INCREASE", std::to_string(Globals().UnityMaxDamageIncreasePct) + "%");
  Add("TID_MODULE_DAMAGE_REDUCTION_PCT", m.DamageReductionPct, "%");
  if (m.BaseDPS[0] > 0) {
    m_rows.Add(IsWhiteStar() ? "TID_MODULE_DESCR_DPS_PER_HR" : "TID_MODULE_DESCR_DPS",
               Damage([&](int level) { return m.BaseDPS[level]; }));
    if (m.MaxDPS[0] > 0) {
      m_rows.Add(most, Damage([&](int level) { return m.MaxDPS[level]; }));
      m_rows.Add("TID_MODULE_DESCR_MAX_DPS_TIME", Time([&](int) { return m.GetMaxDPSTime(m_star); }));
    }
  }
  if (m.AdditionalDPSPerTargetInRange[0] > 0) {
    const auto further = [&](int level) { return m.AdditionalDPSPerTargetInRange[level]; };
    const int enemies = Globals().BarrageMaxAdditionalEnemies[IsWhiteStar()];
    m_rows.Add("TID_MODULE_DESCR_DPADT", Loc("TID_MODULE_DESCR_DPADT_VALUE", Tagged{Damage(further)}));
    m_rows.Add(most, Damage([&](int level) { return m.BaseDPS[level] + enemies * further(level); }));
  }
  const auto salvage = [&](int level) { return m.GetSalvageHullPercent(level, m_star); };
  if (salvage(0) > 0) m_rows.Add("TID_MODULE_SALVAGE_HULL_DESCR", Number(salvage) + "%");
}

void ModuleStats::AddShield() const {
  Add("TID_MODULE_SHIELD_STRENGTH_STAT", m_module.ShieldStrength);
  Add("TID_MODULE_MIRROR_DAMAGE_STAT", m_module.MirrorDamagePct, "%");
  if (m_module.ShieldRegenDelay > 0)
    m_rows.Add("TID_MODULE_SHIELD_REGEN_DELAY", Duration(Slowed(m_module.ShieldRegenDelay)));
  if (m_module.TimeToFullyRegen > 0)
    m_rows.Add("TID_MODULE_SHIELD_FULL_REGEN_TIME", Duration(Slowed(m_module.TimeToFullyRegen)));
}

void ModuleStats::AddReach() const {
  if (m_module.GetEffectRadius(0, 0) > 0)
    m_rows.Add(m_module.BaseDPS[0] > 0 ? "TID_MODULE_ATTACK_RANGE_DESCR" : "TID_MODULE_EFFECT_RANGE_DESCR",
               Distance([&](int level) { return m_module.GetEffectRadius(level, m_star); }));
  if (m_module.MaxTargets[0] > 1) Add("TID_MODULE_MAX_TARGETS", m_module.MaxTargets);
  Add("TID_MODULE_HYDRO_UPLOAD_PERCENT", m_module.HydroUploadPct, "%");
}

void ModuleStats::AddDuration() const {
  const int disabled = Globals().SanctuaryDisableTime;
  if (m_module.JumpToSafety && disabled > 0) m_rows.Add("TID_MODULE_LEAP_DISABLE_STAT", Duration(disabled));
  if (m_module.GetEffectDurationx10(0, 0) < 1) return;
  const auto tenths = [&](int level) { return Slowed(m_module.GetEffectDurationx10(level, m_star)); };
  const int now = tenths(m_now), next = tenths(m_next);
  m_rows.Add(m_module.TeleportToClosestCombat ? "TID_MODULE_LEAP_DISABLE_STAT" : "TID_MODULE_EFFECT_DURATION_DESCR",
             now % 10 || next % 10
                 ? m_rows.Change(float(now) / 10, float(next) / 10, 1) + " " + Loc("TID_SECOND_ABBREVIATION")
                 : m_rows.ChangeTime(now / 10, next / 10));
}

void ModuleStats::AddBoosts() const {
  const LogicModuleData& m = m_module;
  if (m.JobPayoutIncreasePercent[0] > 0)
    m_rows.Add("TID_SHIP_UPGRADE_EFFECT_JOB_PAYOUT_INCREASE", "+" + Number(m.JobPayoutIncreasePercent) + "%");
  Add("TID_SHIP_UPGRADE_EFFECT_TRADE_SLOTS", m.ExtraTradeSlots);
  Add("TID_MODULE_MINERAL_STORAGE_STAT", m.ExtraMineralStorage);
  AddPercent("TID_MODULE_MINING_SPEED_STAT", m.MiningSpeedModifierPct);
  Add("TID_SHIP_UPGRADE_EFFECT_BONUS_REWARD", m.WaypointShipmentRewardBonus, "%");
  Add("TID_MODULE_SPEED_INCR_ACTIVATION", m.SpeedIncrDuringActivation, "%");
  if (m.RepairHullPointsPerSecond[0] > 0)
    m_rows.Add("TID_MODULE_REPAIR_STAT",
               Loc(IsWhiteStar() ? "TID_INFO_VALUE_PER_HR" : "TID_INFO_VALUE_PER_SEC",
                   Tagged{Damage([&](int level) { return m.RepairHullPointsPerSecond[level]; })}));
  if (m.RedStarLifeExtention[0] > 0)
    m_rows.Add("TID_MODULE_RED_STAR_EXTENSION_STAT",
               m_rows.ChangeTime(m.RedStarLifeExtention[m_now], m.RedStarLifeExtention[m_next]));
  AddPercent("TID_MODULE_TIME_WARP_STAT", m.TimeWarpFactor);
  if (m.GetAOEDamage(0, 0) > 0)
    m_rows.Add("TID_MODULE_AOE_STAT", Number([&](int level) { return m.GetAOEDamage(level, m_star); }));
}

void ModuleStats::AddPrices() const {
  const LogicModuleData& m = m_module;
  if (m.ActivationDelay[0] > 0)
    m_rows.Add("TID_MODULE_COOLDOWN_STAT", Time([&](int level) { return m.ActivationDelay[level]; }));
  if (const Values& fuel = m.FuelUseIncrease; fuel[0] > 0)
    m_rows.Add("TID_SHIP_UPGRADE_EFFECT_FUEL_INCREASE",
               m.JumpToSafety && Globals().SanctuaryHydroCostPct
                   ? "+" + std::to_string(fuel[0]) + "%"
                   : m_rows.Change(float(fuel[m_now]) / 5, float(fuel[m_next]) / 5, 1, "TID_FLEET_HYDRO_USAGE_VALUE"));
  if (m.ActivationFuelCost[0] > 0) m_rows.Add("TID_MODULE_DESCR_ACTIVATION_COST", Number(m.ActivationFuelCost)).Icon(1);
  m_rows.Add("TID_MODULE_INSTALL_PRICE_STAT", Number(m.BCCost)).Icon(0);
}

static constexpr std::string_view c_paragraph = "\n\n";  // between what a module does and the rest

std::string DescribeModule(const LogicModuleData& module) {
  const std::string description = Loc(module.TID_Description);
  return description.substr(0, description.find(c_paragraph));
}

std::string AdviseOnModule(const LogicModuleData& module) {
  const std::string description = Loc(module.TID_Description);
  const size_t end = description.find(c_paragraph);
  std::string advice = end == std::string::npos ? "" : description.substr(end + c_paragraph.size());
  if (module.JumpToSafety && Globals().SanctuaryHydroCostPct)
    advice += Loc("TID_MODULE_FUELUSE_PCT", module.FuelUseIncrease[0]);
  return advice;
}

void AddModuleStats(const LogicModuleData& module, int level, LogicModuleData::StarType star, InfoRows& rows) {
  const ModuleStats stats(module, level, star, rows);
  stats.AddUse();
  stats.AddDrone();
  stats.AddProjectile();
  stats.AddPreparation();
  stats.AddTradeAndMining();
  stats.AddWeapon();
  stats.AddShield();
  stats.AddReach();
  stats.AddDuration();
  stats.AddBoosts();
  stats.AddPrices();
}
