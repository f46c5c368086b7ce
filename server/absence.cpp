#include "server/absence.h"

#include "logic/core/time.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/solarsystem.h"
#include "logic/world/star.h"
#include "server/player.h"

using Report = LogicOfflinePlayerReport;

/// Of the last ones, so that who never reads has no endless list.
template <class Item> static void Note(const Player& player, std::vector<Item>& list, Item item) {
  constexpr size_t maxItems = 20;
  if (player.Line) return;
  if (list.size() == maxItems) list.erase(list.begin());
  list.push_back(std::move(item));
}

void Absence::OnEarned(Player& player, int Report::*line, int amount) {
  if (!player.Line) player.Data.OfflineReport.*line += amount;
}

void Absence::OnPlanetUpgraded(Player& player, const std::string& customName, int nameIdx, int level) {
  Note(player, player.Data.OfflineReport.PlanetUpgradeInfos, {customName, nameIdx, level});
}

void Absence::OnShipLost(Player& player, const LogicCapitalShip& ship) {
  const LogicSolarSystem& system = *ship.m_solarSystem;
  Note(player, player.Data.OfflineReport.ShipLostInfos,
       {ship.GetCapitalShipData()->m_dataIndex, ship.ShipUpgradeLevel, ship.FleetName,
        system.m_star ? system.m_star->m_customName : "", system.GetStarType()});
}

void Absence::OnSupernova(Player& player, const LogicSolarSystem& star, int score) {
  if (player.Line) return;
  Report& report = player.Data.OfflineReport;
  report.SupernovaStarId = star.SolarSystemID;
  report.SupernovaStarName = star.m_star->m_customName;
  report.SupernovaStarScore = score;
  report.SupernovaIsBlueStar = star.IsBlueStar();
}

bool Absence::IsWorthTelling(const Report& report) {
  return report.TotalCREarnedFromDeliveries || report.TotalCREarnedFromTax || report.TotalFuelEarnedFromDeliveries ||
         report.MineralsCollected || report.SupernovaStarId || !report.PlanetUpgradeInfos.empty() ||
         !report.ShipLostInfos.empty();
}

void Absence::End(Player& player) {
  Report& report = player.Data.OfflineReport;
  if (report.LastLogInTimestamp)
    report.SecondsSinceLastLogin += LogicTime::GetSecondsSinceTimestamp(report.LastLogInTimestamp);
  if (!IsWorthTelling(report)) Forget(player);
}

void Absence::Forget(Player& player) {
  const int lastLogIn = std::exchange(player.Data.OfflineReport, {}).LastLogInTimestamp;
  player.Data.OfflineReport.LastLogInTimestamp = lastLogIn;
  player.Push();
}
