#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/info/inforows.h"
#include "client/view/spacebuilding.h"
#include "logic/core/datatables.h"
#include "logic/missions/gendata.h"
#include "logic/players/humanplayer.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/timemodulatorcomponent.h"
#include "logic/world/spacebuildingdata.h"

namespace {
/// What a list of its row gives now and on the next level. The last one brings nothing.
struct BuildingLevels {
  explicit BuildingLevels(const LogicSpaceBuilding& building)
      : Now(building.m_upgradeLevel), Next(Now < building.GetBuildingData().m_levels - 1 ? Now + 1 : Now) {}
  const int Now, Next;

  std::string Change(const InfoRows& rows, const PerLevel<int>& list) const {
    return rows.Change(list[Now], list[Next]);
  }
  std::string ChangeTime(const InfoRows& rows, const PerLevel<int>& list, int unit) const {
    return rows.ChangeTime(list[Now] * unit, list[Next] * unit);
  }
};
}  // namespace

static void AddRelay(const LogicSpaceBuilding& building, const BuildingLevels& level, InfoRows& rows) {
  const LogicSpaceBuildingData& data = building.GetBuildingData();
  const auto* const relay = building.GetLogicComponent<LogicShipmentTeleportComponent>();
  if (!relay || data.TeleportShipmentsDurationHr[0] < 1) return;
  rows.AddWithHint("TID_RELAY_DURATION", level.ChangeTime(rows, data.TeleportShipmentsDurationHr, 3600));
  rows.AddWithHint("TID_RELAY_SHIPMENTS_PER_HOUR", level.Change(rows, data.TeleportShipmentsPerHr));
  rows.AddWithHint("TID_RELAY_MAX_SECTORS", level.Change(rows, data.TeleportShipmentMaxSectors));
  rows.AddWithHint("TID_RELAY_ACTIVATE_PRICE", level.Change(rows, data.TeleportShipmentActivationFragments)).Icon(3);
  rows.Add("TID_RELAY_ACTIVATE_PRICE", level.Change(rows, data.TSHydroCost)).Icon(1);
  rows.AddWithHint("TID_RELAY_FRAGMENTS_STORED", std::to_string(relay->NumFragmentsStored));
  rows.AddWithHint("TID_RELAY_FRAGMENTS_MAX", level.Change(rows, data.FragmentCapacity));
}

static void AddTimeModulator(const LogicSpaceBuilding& building, const BuildingLevels& level, InfoRows& rows) {
  const LogicSpaceBuildingData& data = building.GetBuildingData();
  if (!building.GetLogicComponent<LogicTimeModulatorComponent>() || data.TimeSpeedupMaxSeconds[0] < 1) return;
  const auto factor = [&](int at) { return float(data.TimeSpeedupFactor[at]) / 10000; };
  rows.AddWithHint("TID_TIME_MODULATOR_SPEEDUP_FACTOR", rows.Change(factor(level.Now), factor(level.Next), 2));
  rows.AddWithHint("TID_TIME_MODULATOR_MAX_TIME", level.ChangeTime(rows, data.TimeSpeedupMaxSeconds, 1));
  rows.AddWithHint("TID_TIME_MODULATOR_REGEN", level.ChangeTime(rows, data.TimeSpeedupRegenPerDay, 1));
}

static std::string DescribeLimit(int influence) {
  return influence == LogicSolarSystemGenData::NoInfluenceLimit ? Loc("TID_REDSCANNER_NO_LIMIT") : Amount(influence);
}

/// What the red stars that it finds are like.
static void AddRedStars(InfoRows& rows) {
  const LogicSolarSystemGenData& stars = *LogicDataTables::Instance->GetRedStarGenData();
  const int now = LocalPlayer()->RedStarManager.GetMaxRedStarMissionLevel();
  const int next = now < stars.m_levels - 1 ? now + 1 : now;
  rows.Add("TID_REDSCANNER_MAX_STAR_LEVEL", rows.Change(now, next)).Hint("TID_REDSCANNER_MAX_STAR_LEVEL_HINT");
  rows.Add("TID_REDSCANNER_MAX_BATTLESHIPS",
           rows.Change(stars.MaxBattleshipsPerPlayer[now], stars.MaxBattleshipsPerPlayer[next]))
      .Hint("TID_REDSCANNER_MAX_BATTLESHIPS_HINT");
  rows.AddWithHint("TID_REDSCANNER_MIN_INFLUENCE", rows.Change(stars.Influence_Min[now], stars.Influence_Min[next]));
  rows.AddWithHint("TID_REDSCANNER_MAX_INFLUENCE",
                   rows.Change(DescribeLimit(stars.Influence_Max[now]), DescribeLimit(stars.Influence_Max[next])));
}

void ClientSpaceBuilding::FillInfoItems(InfoRows& rows) const {
  const LogicSpaceBuildingData& data = Building.GetBuildingData();
  const BuildingLevels level(Building);
  if (level.Now < 0) return;
  if (!data.SeparateBuildingPerLevel)
    rows.Add("TID_BUILDING_LEVEL_DESCR",
             rows.Change(level.Now + 1, level.Next + 1) + " / " + std::to_string(data.m_levels));
  AddRelay(Building, level, rows);
  AddTimeModulator(Building, level, rows);
  if (data.ShipyardCapacity[0] >= 1)
    rows.AddWithHint("TID_SHIPYARD_CAPACITY", level.Change(rows, data.ShipyardCapacity));
  const auto& shipments = data.TotalShipmentCRPerDay;
  if (shipments[0] >= 1)
    rows.AddWithHint("TID_STATION_UPG_SHIPMENT_YIELD",
                     rows.Change(shipments[level.Now] / 24, shipments[level.Next] / 24, "TID_INFO_VALUE_PER_HR"))
        .Icon(0);
  if (&data == LogicDataTables::Instance->GetRedStarScanner()) AddRedStars(rows);
}
