#include "client/player/queries.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/asteroidfield.h"
#include "client/view/info/inforows.h"
#include "client/view/planet.h"
#include "client/view/projectile.h"
#include "client/view/scene.h"
#include "client/view/sector.h"
#include "client/view/star.h"
#include "client/view/station.h"
#include "logic/commands/world/planets.h"
#include "logic/core/datatables.h"
#include "logic/missions/gendata.h"
#include "logic/players/humanplayer.h"
#include "logic/world/planetdata.h"
#include "logic/world/projectiledata.h"
#include "logic/world/stardata.h"
#include "net/client/clientutils.h"

// Of a white star, only what it gives in relics counts.
static void AddRelics(const LogicPlanetData& data, InfoRows& rows) {
  const int tick = CurrentSolarSystem()->m_tickConfig ? CurrentSolarSystem()->m_tickConfig->TickPeriodInSec : 1;
  rows.AddWithHint("TID_PLANET_INFO_RELIC_GENERATION_RATE",
                   Decimal(86400 / float(tick) / float(std::max(1, data.TicksPerRelic)), 1));
  rows.AddWithHint("TID_PLANET_INFO_HYDRO_PER_RELIC", std::to_string(data.HydrogenForRelic)).Icon(1);
}

void ClientPlanet::FillInfoItems(InfoRows& rows) const {
  const LogicPlanetData& data = *Planet.getPlanetData();
  const int level = Planet.m_upgradeLevel;
  if (Scene.System->WhiteStarStats) return AddRelics(data, rows);
  if (level < 0 || Planet.OwnerPlayerId == 0) return;
  const LogicGlobals& globals = Globals();
  const auto change = [&](int (LogicGlobals::*read)(int, const LogicPlanetData&) const, int share = 1,
                          std::string_view wrap = "") {
    return rows.Change((globals.*read)(level, data) / share, (globals.*read)(level + 1, data) / share, wrap);
  };
  rows.Add("TID_PLANET_LEVEL_DESCR", rows.Change(level + 1, level + 2) + " / " + std::to_string(data.MaxUpgradeLevel))
      .Hint("TID_PLANET_LEVEL_INFO");
  rows.AddWithHint("TID_PLANET_UPG_SHIPMENT_YIELD",
                   change(&LogicGlobals::GetShipmentCRValuePerDay, 24, "TID_INFO_VALUE_PER_HR"))
      .Icon(0);
  rows.AddWithHint("TID_NUM_SHIPMENTS_PER_HR", Decimal(float(data.ShipmentsPerHour) / 100, 1));
  rows.AddWithHint("TID_NUM_SHIPMENTS_MAX", std::to_string(data.MaxShipments));
  rows.AddWithHint("TID_PLANET_UPG_CREDIT_YIELD",
                   change(&LogicGlobals::GetBCIncomePerHrForPlanet, 1, "TID_INFO_VALUE_PER_HR"))
      .Icon(0);
  rows.AddWithHint("TID_PLANET_UPG_CREDIT_STORE", change(&LogicGlobals::GetBCStorageForPlanet));
  rows.AddWithHint("TID_PLANET_UPG_HYDROGEN_YIELD",
                   change(&LogicGlobals::GetFuelIncomePerHrForPlanet, 1, "TID_INFO_VALUE_PER_HR"))
      .Icon(1);
  rows.AddWithHint("TID_PLANET_UPG_HYDROGEN_STORE", change(&LogicGlobals::GetFuelStorageForPlanet));
}

void ClientProjectile::FillInfoItems(InfoRows& rows) const {
  const LogicProjectileData& data = Projectile.GetProjectileData();
  const int level = Projectile.m_projectileLevel;
  rows.Add("TID_FLEET_SPEED", SpeedText(data.Speed, Scene.System->IsWhiteStar()));
  rows.Add("TID_FLEET_HULL_STRENGTH", AmountOf(Projectile.m_health, data.HP[level]));
  AddProjectileDamage(data, level, rows);
}

void ClientSector::FillInfoItems(InfoRows& rows) const {
  LogicSolarSystem& system = *Scene.System;
  if (!LocalPlayer() || !Sector.CanBeUnlocked(system, LocalPlayer()->Id)) return;
  rows.Add("TID_SECTOR_UNLOCK_PRICE", Amount(LogicUnlockSectorCommand::GetCost(Sector, system)));
  rows.Add("TID_SECTOR_UNLOCK_TIME", Duration(LogicUnlockSectorCommand::GetUnlockTime(Sector, system)));
}

void ClientStar::FillInfoItems(InfoRows& rows) const {
  const int slowdown = Star.GetStarData().TimeSlowdownFactor;
  const auto& players = Scene.System->m_lstAllPlayersInThisSystem;
  if (const auto owner = players.find(Scene.System->OwnerPlayerId); owner != players.end())
    rows.AddWithHint("TID_STAR_OWNER",
                     IsInLocalPlayersHome() ? GetYourEmpireName() : Escape(owner->second->PlayerName));
  if (slowdown >= 2) {
    rows.Add("TID_STAR_TIME_SLOWDOWN", "x" + std::to_string(slowdown));
    rows.Items.back().Popup = Loc("TID_STAR_TIME_SLOWDOWN_DESCR", slowdown);
  }
  const bool willExplode = Star.GetTicksUntilStarExplosion() >= 0;
  if (willExplode || !Scene.System->IsRedStar()) {
    const std::string condition = willExplode ? "TID_STAR_CONDITION_SUPERNOVA" : "TID_STAR_CONDITION_STABLE";
    rows.Add("TID_STAR_CONDITION", Loc(condition)).Hint(condition + "_DESCR");
  }
  rows.AddWithHint("TID_STAR_SYSTEM_SIZE", Loc(slowdown < 1 ? "TID_STAR_SYSTEM_SIZE_0" : "TID_STAR_SYSTEM_SIZE_1"));
  const std::string rating = "TID_SECURITY_RATING_" + std::to_string(Star.GetSecurityRating());
  rows.Add("TID_SECURITY_RATING", Loc(rating)).Hint(rating + "_DESCR");
  if (Scene.System->IsBlueStar())
    rows.Add("TID_FLEET_DPM", std::to_string(LogicDataTables::Instance->GetBlueStarGenData()->StarSectorDPS));
}

void ClientKorvathStation::FillInfoItems(InfoRows& rows) const {
  const LogicKorvathStationData& data = Station.GetStationData();
  rows.Add("TID_KORVATH_STATION_SPAWN_LABEL", Duration(data.SpawnFleetIntervalSeconds));
  rows.Add("TID_KORVATH_STATION_ATTACK_RANGE", std::to_string(ClientUtils::GetClientDisplayedRange(data.AttackRange)));
  rows.Add("TID_KORVATH_STATION_ATTACK_DAMAGE", std::to_string(data.DPS));
  rows.Add("TID_KORVATH_STATION_HULL_LABEL", AmountOf(Station.m_hp, data.MaxHP));
  rows.Add("TID_KORVATH_STATION_SHIELD_LABEL", AmountOf(Station.m_shield, data.MaxShield));
  rows.Add("TID_KORVATH_STATION_SHIELD_REGEN_LABEL",
           std::to_string(data.ShieldRegenPerMinute) + "/" + Loc("TID_MINUTE_UNIT"));
  rows.Add("TID_KORVATH_STATION_SHIELD_REGEN_DELAY", Duration(data.ShieldRegenTimeAfterDamage))
      .Hint("TID_KORVATH_STATION_SHIELD_REGEN_DELAY_INFO");
}

void ClientAsteroidField::FillInfoItems(InfoRows& rows) const {
  if (!Scene.System->IsBlueStar())
    rows.Add("TID_ASTERID_FIELD_HYDROGEN_REMAINING", HydrogenAmount(Field.MineralQuantityRemainingFP));
}
