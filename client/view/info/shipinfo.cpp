#include "client/ui/texts.h"
#include "client/view/info/inforows.h"
#include "client/view/scene.h"
#include "client/view/ship.h"
#include "client/view/staticobject.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/missions/whitestar.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/ai/aihandler.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/ships/modules/module.h"
#include "logic/ships/modules/moduleslot.h"
#include "logic/ships/shipdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/stardata.h"

namespace {
/// What a ship has now, and what its next level brings. The last one brings nothing.
struct ShipLevels {
  explicit ShipLevels(const LogicCapitalShip& ship)
      : Data(*ship.GetCapitalShipData()), Now(ship.ShipUpgradeLevel), Next(ship.IsAtMaxLevel() ? Now : Now + 1) {}
  const LogicCapitalShipData& Data;
  const int Now, Next;
};
}  // namespace

static void AddHull(const LogicCapitalShip& ship, InfoRows& rows) {
  const ShipLevels level(ship);
  if (ship.MaxHP() < 2) return;
  if (rows.ShowsUpgrade) {
    rows.Add("TID_FLEET_HULL_STRENGTH_MAX", rows.Change(ship.MaxHP(), level.Data.HP[level.Next]))
        .Hint("TID_FLEET_HULL_STRENGTH_INFO_MAX");
    return;
  }
  rows.Add("TID_FLEET_HULL_STRENGTH", AmountOf(std::max(0, ship.CurrentHP()), ship.MaxHP()))
      .Hint("TID_FLEET_HULL_STRENGTH_INFO");
}

static void AddShield(const LogicCapitalShip& ship, InfoRows& rows) {
  const LogicModule* const shield = ship.GetShieldModule();
  if (!shield || !(shield->IsPassiveShield() || shield->ActiveEffectTimer > 0 || ship.OwnerPlayerId == 0)) return;
  rows.Add("TID_FLEET_SHIELD_STRENGTH",
           AmountOf(shield->ShieldLifeRemaining, shield->m_data->ShieldStrength[shield->FixedUpgradeLevel]))
      .Hint("TID_FLEET_SHIELD_STRENGTH_INFO");
}

/// What happens when it dies.
static void AddEnd(const LogicCapitalShip& ship, InfoRows& rows) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData& data = *ship.GetCapitalShipData();
  if (&data == tables.GetKorvathDestroyer())
    for (const LogicModule& module : ship.GetModules())
      if (module.m_data->ApplyAOEDamageOnDestroy) {
        const LogicModuleData& bomb = *module.m_data;
        const int level = module.FixedUpgradeLevel;
        rows.Add("TID_DESTROYER_AREADAMAGE", Amount(bomb.GetAOEDamage(level, ship.m_solarSystem)));
        rows.Add("TID_DESTROYER_AREADAMAGERANGE", DistanceText(bomb.GetEffectRadius(level, ship.m_solarSystem)));
        break;
      }
  if (data.OnDestroySpawn && data.OnDestroySpawn == tables.GetKorvathSentinel())
    rows.AddWithHint("TID_FLEET_SENTINELS_SPAWNED", std::to_string(data.OnDestroySpawnCount));
}

static void AddHold(const LogicCapitalShip& ship, InfoRows& rows) {
  const int capacity = ship.GetTotalCapacity();
  if (capacity < 1) return;
  rows.AddWithHint("TID_TRANSPORT_CAPACITY", std::to_string(capacity));
  int used = 0, total = 0;
  ship.GetTradeJobCapacity(used, total);
  if (total != capacity) rows.AddWithHint("TID_TRANSPORT_CAPACITY_TOTAL", std::to_string(total));
}

void AddProjectileDamage(const LogicProjectileData& projectile, int level, InfoRows& rows) {
  rows.Add("TID_MODULE_PROJECTILE_DAMAGE", std::to_string(projectile.Damage[level]));
  rows.Add("TID_MODULE_PROJECTILE_DAMAGERANGE", DistanceText(projectile.DamageRange[level]));
  if (projectile.DamageWhenNeutralized[level] < 1) return;
  rows.Add("TID_MODULE_SECONDARY_DAMAGE", std::to_string(projectile.DamageWhenNeutralized[level]));
  rows.Add("TID_MODULE_SECONDARY_RANGE", DistanceText(projectile.DamageRangeWhenNeutralized[level]));
}

static void AddWeapon(const LogicCapitalShip& ship, InfoRows& rows) {
  const LogicModule* const weapon = ship.GetWeaponModule();
  if (!weapon) return;
  const LogicModuleData& data = *weapon->m_data;
  const int level = weapon->FixedUpgradeLevel;
  const bool isWhiteStar = ship.m_solarSystem->IsWhiteStar();
  const auto convert = [&](int damage) { return isWhiteStar ? GetValuePerHourInWhiteStar(damage) : damage; };
  if (data.BaseDPS[level] >= 1) {
    const int least = convert(data.BaseDPS[level]), most = convert(data.MaxDPS[level]);
    const std::string damage = std::to_string(least) + (most >= 1 ? "-" + std::to_string(most) : "");
    if (isWhiteStar) rows.Add("TID_MODULE_DESCR_DPS_PER_HR", damage);
    else rows.Add("TID_FLEET_DPM", damage).Hint("TID_FLEET_DPM_INFO");
  }
  if (const int range = data.GetEffectRadius(level, ship.m_solarSystem); range >= 1)
    rows.Add("TID_ATTACK_RANGE", DistanceText(range));

  if (!ship.AIHandler || !ship.AIHandler->IsKorvathBomber) return;
  if (data.Projectile) AddProjectileDamage(*data.Projectile, level, rows);
  const int slowdown = isWhiteStar ? LogicDataTables::Instance->GetWhiteStar()->TimeSlowdownFactor : 1;
  rows.Add("TID_MODULE_COOLDOWN_STAT", Duration(data.ActivationDelay[level] * slowdown));
}

static void AddCargo(const LogicCapitalShip& ship, InfoRows& rows) {
  for (const auto& job : ship.m_lstCarriedJobs) {
    const std::string name = Loc(job->GetTID());
    const auto* const destination = ship.m_solarSystem->GetStaticObjectByObjectId(job->ShipmentDestinationObjectId);
    rows.Add("TID_FLEET_SHIPMENT_TITLE",
             destination ? Loc("TID_FLEET_SHIPMENT_INFO", name, ClientStaticObject::GetObjectName(destination)) : name);
  }
}

static void AddMiner(const LogicCapitalShip& ship, InfoRows& rows) {
  const auto* const miner = ship.GetLogicComponent<LogicMiningComponent>();
  if (!miner) return;
  const ShipLevels level(ship);
  const auto speed = [&](int at) { return 100 / float(level.Data.MiningPeriod[at]) * 60; };
  const int tank = level.Data.HydrogenCapacity[level.Now], nextTank = level.Data.HydrogenCapacity[level.Next];
  const int total = miner->GetTotalMineralCapacityFP() / 10000;
  rows.AddWithHint("TID_MINER_MINE_SPEED",
                   rows.Change(speed(level.Now), speed(level.Next), 1, "TID_MINER_MINE_SPEED_VALUE"));
  rows.Add("TID_FLEET_MINERAL_CAPACITY",
           HydrogenAmount(miner->CarriedHydrogenFP) + "/" + HydrogenAmount(miner->GetTotalMineralCapacityFP()))
      .Hint("TID_FLEET_MINERAL_CAPACITY_INFO");
  rows.AddWithHint("TID_HYDRO_CAPACITY", rows.Change(tank, nextTank));
  if (total != tank) rows.AddWithHint("TID_HYDRO_CAPACITY_TOTAL", rows.Change(total, total + nextTank - tank));
}

static void AddFuelUse(const LogicCapitalShip& ship, InfoRows& rows) {
  using Move = LogicSetStaticObjectWaypointCommand;
  const auto use = [&](bool next) { return std::max(1.f, float(Move::GetFuelUsePer5000Distance(ship, next)) / 5); };
  const ShipLevels level(ship);
  rows.AddWithHint("TID_FLEET_HYDRO_USAGE", rows.Change(use(false), use(true), 1, "TID_FLEET_HYDRO_USAGE_VALUE"))
      .Icon(1);
  rows.AddWithHint("TID_FLEET_JUMP_HYDRO_USAGE",
                   rows.Change(level.Data.JumpFuelCosts[level.Now], level.Data.JumpFuelCosts[level.Next]))
      .Icon(1);
}

static void AddSlots(const LogicCapitalShip& ship, InfoRows& rows) {
  const ShipLevels level(ship);
  const auto& gained = level.Data.NewModuleSlots[level.Next];
  for (int type = 0; type < 5; ++type) {
    const auto isOfType = [&](const LogicModuleSlot& slot) { return int(slot.SlotType) == type; };
    const int count = int(std::ranges::count_if(ship.ModuleSlots, isOfType));
    const bool grows =
        rows.ShowsUpgrade && level.Next != level.Now && std::ranges::find(gained, ModuleSlotType(type)) != gained.end();
    if (count + grows > 0)
      rows.AddWithHint("TID_FLEET_SLOTS_" + std::to_string(type), rows.Change(count, count + grows));
  }
}

void ClientCapitalShip::FillInfoItems(InfoRows& rows) const {
  const ShipLevels level(Ship);
  if (Globals().WSShipXPCollectEnabled && &level.Data == LogicDataTables::Instance->GetBattleship())
    rows.Add("TID_SHIP_STAT_XP", std::to_string(Ship.m_wsEventStats ? Ship.m_wsEventStats->XP : 0))
        .Hint("TID_SHIP_STAT_XP_INFO");
  rows.Add("TID_FLEET_SPEED", SpeedText(level.Data.m_speed, Ship.m_solarSystem->IsWhiteStar()));
  const auto sectors = [&](int of) { return level.Data.GetFurtherSectorsToMine(of); };
  if (sectors(rows.ShowsUpgrade ? level.Next : level.Now) >= 1)
    rows.AddWithHint("TID_MINER_AUTO_SECTORS", rows.Change(sectors(level.Now), sectors(level.Next)));
  AddHull(Ship, rows);
  AddShield(Ship, rows);
  AddEnd(Ship, rows);
  AddHold(Ship, rows);
  AddWeapon(Ship, rows);
  AddCargo(Ship, rows);
  AddMiner(Ship, rows);
  if (level.Data.IsDrone) {
    const int seconds = Scene.System->client_ConvertTicksToRemainingTimeInSeconds(Ship.m_droneLifetimeTicks);
    rows.AddWithHint("TID_DRONE_LIFETIME", Duration(seconds));
  } else if (IsOwn()) {
    AddFuelUse(Ship, rows);
    AddSlots(Ship, rows);
  }
}
