#include "server/progress.h"

#include "logic/commands/command.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "server/gameserver.h"

// Goals

namespace {

/// Planets are called here as they are in reports of orders.
struct Names : LogicCommand {
  using LogicCommand::GetStaticObjectName;
};

}  // namespace

/// Those of the tutorial come first, in their order.
static const LogicPlayerGoalData* FindTutorialGoal(const LogicHumanPlayer& player) {
  const LogicPlayerGoalData* next = nullptr;
  for (const LogicPlayerGoalData& row : LogicDataTables::Instance->m_lstPlayerGoals)
    if (row.Weight > 0 && row.TutorialIdx > player.TutorialManager.m_lastTutorialObjectiveCompleted &&
        (!next || row.TutorialIdx < next->TutorialIdx))
      next = &row;
  return next;
}

/// By chance, weighted, among those that make sense for him now. None comes twice in a row.
static const LogicPlayerGoalData* DrawGoal(const LogicHumanPlayer& player, const LogicSolarSystem& home, int lastRow) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto isFit = [&](const LogicPlayerGoalData& row) {
    return row.Weight > 0 && row.m_dataIndex != lastRow && row.CheckPrerequisites(player) &&
           row.GetValidGoalLevelForPlayer(player, home) >= 0;
  };
  for (const LogicPlayerGoalData* row : tables.m_lstServerHighPriorityGoals)
    if (isFit(*row)) return row;
  std::vector<const LogicPlayerGoalData*> fit;
  int total = 0;
  for (const LogicPlayerGoalData& row : tables.m_lstPlayerGoals)
    if (isFit(row)) fit.push_back(&row), total += row.Weight;
  int draw = GameServer::Draw(1, total);
  for (const LogicPlayerGoalData* row : fit)
    if ((draw -= row->Weight) <= 0) return row;
  return nullptr;
}

static int GetIndex(const LogicData* row) { return row ? row->m_dataIndex : -1; }

/// One that the player finds in the best red stars he can reach.
static int DrawArtifact(const LogicHumanPlayer& player) {
  std::vector<int> found{0};
  int best = -1;
  for (const LogicArtifactData& artifact : LogicDataTables::Instance->m_lstArtifactData) {
    if (artifact.RSLevelRequired >= player.RedStarManager.GetMaxRedStarMissionLevel()) continue;
    if (artifact.RSLevelRequired > best) best = artifact.RSLevelRequired, found.clear();
    if (artifact.RSLevelRequired == best) found.push_back(artifact.m_dataIndex);
  }
  return found[size_t(GameServer::Draw(0, int(found.size()) - 1))];
}

/// Says which building, ship, planet and so on the goal is about.
static void ChooseObject(LogicPlayerGoal& goal, const LogicHumanPlayer& player, const LogicSolarSystem& home) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicPlayerGoalData& row = goal.GetData();
  goal.IntParam = row.IntParam[goal.GoalLevel];
  switch (row.GoalType) {
    case PlayerGoalType::UpgradeBuilding:
      goal.IntParam = GetIndex(tables.GetSpaceBuildingByName(goal.StringParam));
      return;
    case PlayerGoalType::UpgradeShip: goal.IntParam = GetIndex(tables.GetShipByName(goal.StringParam)); return;
    case PlayerGoalType::DestroyKorvathShips:
      if (!goal.StringParam.empty()) goal.IntParam = GetIndex(tables.GetShipByName(goal.StringParam));
      return;
    case PlayerGoalType::Tut_DoInstallModule:
      if (row.ModuleReq >= 0) goal.IntParam = row.ModuleReq;
      return;
    case PlayerGoalType::ResearchArtifacts:
    case PlayerGoalType::SalvageArtifacts: goal.IntParam = DrawArtifact(player); return;
    case PlayerGoalType::UpgradePlanetToLevel: {
      const auto [min, max] = row.GetStringParamInts(goal.GoalLevel);
      const auto planets = LogicPlayerGoalData::GetEligiblePlanets(home, min, max);
      goal.IntParam = planets[size_t(GameServer::Draw(0, int(planets.size()) - 1))]->ObjectID;
      return;
    }
    case PlayerGoalType::UnlockSector: goal.IntParam = goal.GoalTarget; return;  // the row's is the most to begin with
    case PlayerGoalType::DestroyKorvathInHomeStar: goal.IntParam = home.GetTotalNumKorvathShips(); return;
    default: return;
  }
}

/// How far he is with what no event reports, or none that came before the goal.
static void ReportStanding(LogicPlayerGoal& goal, const LogicHumanPlayer& player, const LogicSolarSystem& home) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  switch (goal.GetData().GoalType) {
    case PlayerGoalType::UpgradeBuilding: {
      const LogicSpaceBuildingData* kind = tables.GetSpaceBuildingByName(goal.StringParam);
      const LogicSpaceBuilding* building = kind ? home.GetOwnerPlayerBuilding(*kind) : nullptr;
      if (building) goal.UpdateGoalProgress(nullptr, goal.IntParam, building->m_upgradeLevel);
      return;
    }
    case PlayerGoalType::UpgradeShip:
      if (const LogicCapitalShipData* ship = tables.GetShipByName(goal.StringParam))
        goal.UpdateGoalProgress(nullptr, player.TechManager.GetShipUnlockedLevel(*ship), goal.IntParam);
      return;
    case PlayerGoalType::Tut_DoInstallModule:
      if (std::ranges::any_of(home.SortedShips.All(), [&](const LogicCapitalShip* ship) {
            return ship->OwnerPlayerId == player.Id && ship->FindModule(goal.IntParam);
          }))
        goal.UpdateGoalProgress(nullptr, goal.IntParam, 0);
      return;
    case PlayerGoalType::UpgradePlanetToLevel:
      if (const auto* planet = dynamic_cast<LogicPlanet*>(home.GetStaticObjectByObjectId(goal.IntParam))) {
        goal.StringParam = Names::GetStaticObjectName(planet);  // by now it may have another name
        goal.UpdateGoalProgress(nullptr, goal.IntParam, planet->m_upgradeLevel + 1);
      }
      return;
    case PlayerGoalType::UpgradeAllPlanets:
      if (LogicPlayerGoalData::GetEligiblePlanets(home, INT_MIN, goal.GoalTarget - 1).empty())
        goal.UpdateGoalProgress(nullptr, 1, 0);
      return;
    case PlayerGoalType::UpgradeToRSLevel:
      goal.UpdateGoalProgress(nullptr, player.RedStarManager.MaxStarLevel + 1, 0);
      return;
    case PlayerGoalType::UnlockSector:
      goal.UpdateGoalProgress(nullptr, home.HexGrid.GetNumExploredSectors(), 0);
      return;
    case PlayerGoalType::ReachInfluence: goal.UpdateGoalProgress(nullptr, player.InfluencePoints, 0); return;
    default: return;
  }
}

/// Puts the next goal in the place of the last one. When there is none for him, the last one stays.
static bool OfferGoal(Player& player, LogicPlayerGoalSlot& slot) {
  const LogicHumanPlayer& data = player.Data;
  const LogicSolarSystem& home = player.Server.FindHome(player)->Wake();
  const LogicPlayerGoalData* row = FindTutorialGoal(data);
  if (!row) row = DrawGoal(data, home, slot.Goal ? slot.Goal->DataIdx : -1);
  if (!row) return false;

  constexpr int hour = 3600, day = 24 * hour;
  LogicPlayerGoal goal;
  goal.DataIdx = row->m_dataIndex;
  const int level = goal.GoalLevel = row->IsTutorial() ? 0 : row->GetValidGoalLevelForPlayer(data, home);
  goal.GoalTarget = row->GoalTarget[level];
  goal.StringParam = row->GetStringParam(level);
  const int timeLimit =
      row->TimeLimitDays[level] * day + row->TimeLimitHr[level] * hour + row->TimeLimitMin[level] * 60;
  goal.CreditsReward = int(int64_t(row->CRRewardPerDay[level]) * timeLimit / day);
  goal.FuelReward = int(int64_t(row->FuelRewardPerDay[level]) * timeLimit / day);
  goal.CrystalsReward = row->CrystalReward[level];
  ChooseObject(goal, data, home);
  slot.Goal = std::move(goal);
  const bool isLimited = timeLimit > 0 && !row->IsTutorial();  // the tutorial waits for the player
  slot.TimeForNextGoal = isLimited ? LogicTime::GetFutureTimestamp(timeLimit) : 0;
  player.Push();
  return true;
}

/// A goal that is reached waits for its claim.
static bool IsNextDue(const LogicPlayerGoalSlot& slot) {
  const bool isTimeOver = LogicTime::GetSecondsUntilFutureTimestamp(slot.TimeForNextGoal) <= 0;
  if (!slot.Goal || slot.Goal->Claimed) return isTimeOver;
  return !slot.Goal->Completed && slot.TimeForNextGoal != 0 && isTimeOver;
}

static void UpdateStanding(Player& player, LogicPlayerGoalSlot& slot) {
  if (!slot.Goal || slot.Goal->Completed) return;
  const int progress = slot.Goal->Progress;
  ReportStanding(*slot.Goal, player.Data, player.Server.FindHome(player)->Wake());
  slot.Goal->Completed = slot.Goal->IsGoalComplete(player.Data);
  if (slot.Goal->Completed || slot.Goal->Progress != progress) player.Push();
}

/// What he has reached while he was away is his, though its time may be over.
static void UpdateGoal(Player& player, LogicPlayerGoalSlot& slot) {
  UpdateStanding(player, slot);
  if (IsNextDue(slot) && OfferGoal(player, slot)) UpdateStanding(player, slot);
}

void Progress::ClaimGoal(Player& player, int index) {
  LogicHumanPlayer& data = player.Data;
  LogicPlayerGoalSlot& slot = data.GoalManager.Slots[size_t(index)];
  LogicPlayerGoal& goal = *slot.Goal;
  const LogicPlayerGoalData& row = goal.GetData();
  goal.Claimed = true;
  data.GoalManager.CompletedGoalLevels[goal.DataIdx] = goal.GoalLevel;
  if (row.AppearsOnceOnly) data.ServerFields->OneTimeGoalsAlreadyOffered.insert(goal.DataIdx);
  if (row.IsTutorial()) data.TutorialManager.m_lastTutorialObjectiveCompleted = row.TutorialIdx;
  const bool isWarned = !row.IsTutorial();  // when his storage cannot hold all of it
  data.EconomyManager.AddBC(goal.CreditsReward, isWarned, true, false);
  data.EconomyManager.AddFuel(goal.FuelReward, true, true, false);
  data.AddPremiumCurrency(goal.CrystalsReward);
  data.XPManager.AddXP(row.XPReward);
  UpdateGoal(player, slot);
  player.Push();
}

/// A goal may have been reached while he was asked whether he wants another one: he keeps it.
void Progress::ReplaceGoal(Player& player, int index) {
  LogicPlayerGoalManager& goals = player.Data.GoalManager;
  LogicPlayerGoalSlot& slot = goals.Slots[size_t(index)];
  const int price = slot.GetPremiumCurrencyCostToReplaceGoal();
  if (goals.CanClaimGoal(index) || !OfferGoal(player, slot)) return player.Push();
  player.Data.SpendPremiumCurrencyAmount(price);
  UpdateGoal(player, slot);
}

// Achievements

static void UnlockAchievements(Player& player) {
  LogicAchievementManager& achievements = player.Data.AchievementManager;
  for (const LogicAchievementData& row : LogicDataTables::Instance->m_lstAchievementData) {
    const int unlocked = achievements.GetUnlockedLevelForAchievement(row.m_dataIndex);
    const int progress = achievements.GetCurrentProgress(row);
    int level = unlocked;
    while (level + 1 < row.m_levels && row.UnlockAmounts[level + 1] <= progress) ++level;
    if (level == unlocked) continue;
    achievements.m_lstUnlockedAchievementLevels[row.m_dataIndex] = level;
    player.Push();
  }
}

void Progress::ClaimAchievement(Player& player, int index) {
  const LogicAchievementData& row = LogicDataTables::Instance->m_lstAchievementData[size_t(index)];
  int& claimed = player.Data.AchievementManager.m_lstClaimedAchievementLevels.try_emplace(index, -1).first->second;
  ++claimed;
  player.Data.AddPremiumCurrency(row.PCReward[claimed]);
  player.Data.XPManager.AddXP(row.XPReward[claimed]);
  player.Push();
}

void Progress::Update(Player& player) {
  for (LogicPlayerGoalSlot& slot : player.Data.GoalManager.Slots) UpdateGoal(player, slot);
  UnlockAchievements(player);
}
