#include "client/dialogs/shipdesign.h"

#include "client/player/orders.h"
#include "client/player/queries.h"
#include "client/ui/hints.h"
#include "client/ui/messages.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/moduledata.h"
#include "logic/ships/shipdata.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/progress.h"

std::string GetShipIcon(const LogicCapitalShipData& ship, int level) {
  return "ships/" + ship.m_name + "_lv" + std::to_string(level + 1);
}

N FittedModule(const LogicModuleData& module, int level, float size) {
  constexpr vec2 corner{1, 0};
  N chip = txt(std::to_string(level + 1), "number").size(size * 0.3f).pad(size * 0.08f, 0).frame("frame/chip");
  return stack(img("modules/" + module.Icon, size), chip.place({corner, corner, corner, {size * 0.1f, 0}, {}}));
}

N UpgradeShipDesignArea::View() {
  N head =
      row(WithTooltip(IconButton("icons/previous", "edge", m_back), Loc("TID_UI_BACK")).name("back").as(BackButton),
          col(txt("", "strong").as(m_title), txt("", "small").wrap().as(m_prompt)).gap(4).grow());
  N pictures = row(gap(), img("icons/cargo", 120).alpha(0.6f).as(m_previousPicture), img("icons/next", 56).tint("mist"),
                   img("icons/cargo", 145).as(m_nextPicture), gap());
  return col(head.gap(20), pictures.gap(40).h(224), List(m_stats).grow(), MakeUpgradeFoot(m_foot, OnFinishNowClicked))
      .gap(16);
}

void UpgradeShipDesignArea::SetShipDesign(const LogicCapitalShipData& ship, const Ref<InfoPopupWithDim>& hints) {
  m_ship = &ship;
  m_hints = hints;
  m_foot->Start->IsSpendValidCallback = [&ship] { return CanUpgrade(ship); };
  m_stats->ScrollTo(0, 0);
  ShowNextLevel();
  OnUpdate();
}

/// How many slots of a kind a ship has.
static int CountSlots(const LogicCapitalShipData& ship, int type, int level) {
  int count = 0;
  for (int i = 0; i <= level; ++i) count += int(std::ranges::count(ship.NewModuleSlots[i], ModuleSlotType(type)));
  return count;
}

static void AddDesignStats(const LogicCapitalShipData& ship, int now, int next, InfoRows& rows) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (int type = 0; type < 5; ++type)
    if (const int after = CountSlots(ship, type, next); after > 0)
      rows.AddWithHint("TID_FLEET_SLOTS_" + std::to_string(type), rows.Change(CountSlots(ship, type, now), after));
  if (ship.HP[0] >= 2)
    rows.Add("TID_FLEET_HULL_STRENGTH_MAX", rows.Change(ship.HP[now], ship.HP[next]))
        .Hint("TID_FLEET_HULL_STRENGTH_INFO_MAX");
  if (&ship == tables.GetMinerShip()) {
    const auto speed = [&](int level) { return 100 / float(ship.MiningPeriod[level]) * 60; };
    if (ship.GetFurtherSectorsToMine(next) >= 1)
      rows.AddWithHint("TID_MINER_AUTO_SECTORS",
                       rows.Change(ship.GetFurtherSectorsToMine(now), ship.GetFurtherSectorsToMine(next)));
    rows.AddWithHint("TID_MINER_MINE_SPEED", rows.Change(speed(now), speed(next), 1, "TID_MINER_MINE_SPEED_VALUE"));
    rows.AddWithHint("TID_HYDRO_CAPACITY", rows.Change(ship.HydrogenCapacity[now], ship.HydrogenCapacity[next]));
  }
  if (&ship == tables.GetTransportShip())
    rows.AddWithHint("TID_TRANSPORT_CAPACITY", rows.Change(ship._JobCapacity[now], ship._JobCapacity[next]));
  const auto use = [&](int level) { return std::max(1.f, float(ship.FuelUsePer5000Distance[level]) / 5); };
  if (ship.FuelUsePer5000Distance[now] >= 1)
    rows.AddWithHint("TID_FLEET_HYDRO_USAGE", rows.Change(use(now), use(next), 1, "TID_FLEET_HYDRO_USAGE_VALUE"))
        .Icon(1);
  rows.AddWithHint("TID_FLEET_JUMP_HYDRO_USAGE", rows.Change(ship.JumpFuelCosts[now], ship.JumpFuelCosts[next]))
      .Icon(1);
  rows.AddWithHint("TID_STAT_SHIP_DESIGN_BUILD_COST", rows.Change(ship.BuildCost[now], ship.BuildCost[next])).Icon(0);
}

void UpgradeShipDesignArea::ShowNextLevel() {
  const LogicHumanPlayer& player = *LocalPlayer();
  const int now = player.TechManager.GetShipUnlockedLevel(*m_ship), next = std::min(now + 1, m_ship->m_levels - 1);
  m_lastLevelDisplayed = now;
  m_title.SetTextId(m_ship->TID);
  m_prompt.SetText(Loc(m_ship->TID_UPGRADE, next + 1));
  m_prompt.Show(next > now);
  m_foot->Root.Show(next > now);
  m_previousPicture.SetLook(GetShipIcon(*m_ship, now));
  m_nextPicture.SetLook(GetShipIcon(*m_ship, next));
  InfoRows rows(true);
  AddDesignStats(*m_ship, now, next, rows);
  ShowStats(m_stats, rows, m_hints);

  LogicMessageUpgradeShipDesign request;
  request.ShipDataIndex = m_ship->m_dataIndex;
  request.LevelToUpgradeTo = next;
  request.Cost = LogicMessageUpgradeShipDesign::GetCost(*m_ship, next, player);
  m_foot->Start->SetPrice(request.Cost, "upgrade_ship");
  m_foot->Start->SpendSuccessCallback = [request]() mutable {
    Buy(request, {LogicCommand::Price::Credits, request.Cost});
  };
  m_foot->ShowNext(m_ship->DesignUpgradeTime[next]);
  m_foot->SetProgress(0);
}

void UpgradeShipDesignArea::OnUpdate() {
  if (!m_ship || !LocalPlayer()) return;
  const LogicTechManager& tech = LocalPlayer()->TechManager;
  if (tech.CurrentShipBeingUpgraded == m_ship->m_dataIndex) {
    m_foot->ShowRunning(tech.client_getSecondsLeftForCurrentDesignUpgrade(),
                        m_ship->DesignUpgradeTime[tech.CurrentUpgradeLevelTarget],
                        tech.GetCrystalCostToFinishShipDesignUpgradeNow());
    m_lastLevelDisplayed = -1;
  } else if (tech.GetShipUnlockedLevel(*m_ship) != m_lastLevelDisplayed) {
    ShowNextLevel();
  }
}

bool UpgradeShipDesignArea::CanUpgrade(const LogicCapitalShipData& ship) {
  const LogicHumanPlayer& player = *LocalPlayer();
  const int next = player.TechManager.GetShipUnlockedLevel(ship) + 1;
  if (LogicMessageUpgradeShipDesign::GetCost(ship, std::min(next, ship.m_levels - 1), player) >
      player.EconomyManager.MaxBCStorage)
    return Fail("TID_CMD_FAILED_RESOURCE_LIMIT");
  if (player.TechManager.IsShipDesignUpgradeInProgress()) return Fail("TID_CANNOT_UPGRADE_SHIP_OTHER_IN_PROGRESS");
  return next < ship.m_levels;
}

void UpgradeShipDesignArea::OnFinishNowClicked() {
  const int price = LocalPlayer()->TechManager.GetCrystalCostToFinishShipDesignUpgradeNow();
  ShowConfirmCurrencySpendDialog(Crystals, price, 0, Loc("TID_FINISH_SHIP_UPG_CONFIRM"), [price](std::string_view) {
    LogicMessageFinishShipDesignNow request;
    if (CheckForPremiumCurrencySpend(price)) Buy(request, {LogicCommand::Price::Crystals, price});
  });
}
