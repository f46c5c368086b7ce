#include "benchmarks/economy/robot.h"
#include "logic/commands/cargo/artifacts.h"
#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/gendata.h"
#include "logic/missions/redstar.h"
#include "logic/players/achievementdata.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"
#include "net/messages/requests/progress.h"
#include "net/messages/requests/stars.h"

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

/// The highest level that he can win: benchmarks/fights.cpp flies each with such a design.
static int ChooseLevel(const LogicHumanPlayer& player) {
  constexpr int designs[] = {0, 1, 1, 1, 2, 3, 3, 4, 5, 6, 6};
  const int design = player.TechManager.GetShipUnlockedLevel(*Tables().GetBattleship());
  int level = player.RedStarManager.GetMaxRedStarMissionLevel();
  while (level > 1 && designs[level] > design) --level;
  return level;
}

/// Of a transport and a battleship: there, from sector to sector, and back.
static int GetPriceOfWays(const LogicHumanPlayer& player) {
  int price = 0;
  for (const LogicCapitalShipData* ship : {Tables().GetTransportShip(), Tables().GetBattleship()})
    price += 2 * ship->JumpFuelCosts[player.TechManager.GetShipUnlockedLevel(*ship)];
  return price;
}

/// A mission as it ends on average: half of the influence is won, and a transport comes home full. Nobody has to see
/// the fight for that, so the star explodes at once.
void Robot::FlyRedStar() {
  LogicHumanPlayer& data = GetData();
  if (!GetBuilding(Tables().GetRedStarScanner()) || !GetBuilding(Tables().GetResearchStation()) ||
      GetIdleShips(Tables().GetTransportShip()).empty() || GetIdleShips(Tables().GetBattleship()).empty())
    return;
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = uint8_t(ChooseLevel(data));
  const int ways = GetPriceOfWays(data);
  const int price = ways + Tables().GetRedStarGenData()->HydrogenSearchCost[search.RedStarLevel];
  const int reserve = GetEconomy().MaxFuelStorage / 5;  // for his other ships
  if (price + reserve > GetEconomy().GetStoredFuel() || !Ask(std::move(search))) return;
  m_player.PayHydrogen(ways);
  Wait(LogicTime::GetSecondsUntilFutureTimestamp(data.RedStarManager.MaxSearchTimestamp));
  m_server.m_missions.Update();

  HostedSystem& star = *m_server.FindSystem(data.RedStarManager.CurrentStarId);
  BringHome(star.Wake());
  End(star);
  if (!data.HasCompletedRSTutorial) data.GoalManager.UpdateGoal(PlayerGoalType::Tut_DoRedStar, nullptr, 1, 0);
}

void Robot::End(HostedSystem& star) {
  LogicRedStarMissionStats& stats = *star.Wake().RedStarStats;
  stats.AddPlayerWhoContributed(GetData().Id);
  stats.ScoreFromKorvathKilled = (stats.ScoreThreshold + stats.MaxScore) / 2;
  star.Wake().m_star->m_supernovaTimer->SetRemainingSeconds(0);
  while (!star.IsOver()) star.Subtick();
}

/// What the research station has no room for is salvaged.
void Robot::BringHome(const LogicSolarSystem& star) {
  LogicEconomyManager& economy = GetData().EconomyManager;
  auto& research = *GetBuilding(Tables().GetResearchStation())->GetLogicComponent<LogicResearchComponent>();
  int room = GetIdleShips(Tables().GetTransportShip())[0]->GetTotalCapacity();
  for (const LogicStaticObject& planet : star.SortedStaticObjects)
    for (const auto& item : planet.m_lstTradeJobs) {
      if (!item->Artifact || (room -= item->GetSlotsUsed()) < 0) continue;
      if (research.AddResearchItem(*item)) continue;
      economy.AddBC(item->Artifact->SalvageCRReward, true, true, false);
      economy.AddFuel(item->Artifact->SalvageHydroReward, true, true, false);
    }
}

void Robot::ClaimRewards() {
  if (const LogicSpaceBuilding* station = GetBuilding(Tables().GetResearchStation()))
    for (int slot = 0; slot < station->GetBuildingData().ResearchSlots; ++slot)
      Give(std::make_shared<LogicCommandClaimResearchedArtifactRewards>(*station, slot));
  Give(std::make_shared<LogicCommandFinishViewObjectivesTutorialStep>());
  Ask(LogicMessageClaimGoal());
  for (const LogicAchievementData& row : Tables().m_lstAchievementData) {
    LogicMessageClaimAchievement claim;
    claim.m_achievementId = row.m_dataIndex;
    Ask(std::move(claim));
  }
}
