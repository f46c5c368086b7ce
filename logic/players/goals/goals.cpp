#include "logic/players/goals/goals.h"

#include "logic/core/amount.h"
#include "logic/core/callbacks.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savefields.h"
#include "logic/ships/shipdata.h"

const LogicPlayerGoalData& LogicPlayerGoal::GetData() const {
  return LogicDataTables::Instance->m_lstPlayerGoals.at(DataIdx);
}

bool LogicPlayerGoal::Advance(bool isConcerned, int by) {
  if (isConcerned) Progress = LogicMath::AddUpToMax(Progress, by);
  return isConcerned;
}

bool LogicPlayerGoal::SetProgress(bool isConcerned, int progress) {
  if (isConcerned) Progress = progress;
  return isConcerned;
}

bool LogicPlayerGoal::UpdateGoalProgress(const LogicData* progressInfo, int intParam1, int intParam2) {
  const LogicPlayerGoalData& data = GetData();
  switch (data.GoalType) {
    case PlayerGoalType::Tut_DoResearch:
    case PlayerGoalType::JoinCorp: return false;

    case PlayerGoalType::ResearchArtifacts:
    case PlayerGoalType::SalvageArtifacts:
    case PlayerGoalType::DestroyKorvathShips: return Advance(progressInfo && progressInfo->m_dataIndex == IntParam);
    case PlayerGoalType::EntrustInRS: {
      const auto* artifact = dynamic_cast<const LogicArtifactData*>(progressInfo);
      return Advance(artifact && artifact->RSLevelRequired + 1 >= data.IntParam[GoalLevel] &&
                     intParam1 == data.MinRSLevel[GoalLevel]);
    }
    case PlayerGoalType::WinBSWithModule: {
      const auto* match = dynamic_cast<const WinBSWithModuleParams*>(progressInfo);
      return Advance(
          match && std::ranges::find(match->modulesBSWasWonWith, data.ModuleReq) != match->modulesBSWasWonWith.end(),
          intParam1);
    }

    case PlayerGoalType::Tut_DoInstallModule: return Advance(intParam1 == IntParam);
    case PlayerGoalType::UseDestinyNoSanct: return Advance(intParam2 >= IntParam, intParam1);
    case PlayerGoalType::DeliverShipmentsBatch: return Advance(intParam1 >= data.IntParam[GoalLevel]);
    case PlayerGoalType::GainInfluence:
      return Advance(intParam1 > 0, intParam1);  // what is lost again was gained all the same
    case PlayerGoalType::ConstructSecondSRS:
      return SetProgress(true, std::max(Progress, 1) + 1);  // the first stands already
    case PlayerGoalType::ConstructTimeModulator: return Advance(true);

    case PlayerGoalType::UpgradeBuilding: return SetProgress(intParam1 == IntParam, intParam2 + 1);
    case PlayerGoalType::UpgradePlanetToLevel: return SetProgress(intParam1 == IntParam, intParam2);
    case PlayerGoalType::UpgradeShip: return SetProgress(intParam2 == IntParam, intParam1 + 1);
    case PlayerGoalType::UpgradeAllPlanets: return SetProgress(Progress < intParam1, intParam1);
    case PlayerGoalType::UpgradeToRSLevel:
    case PlayerGoalType::UnlockSector:
    case PlayerGoalType::ReachInfluence:
    case PlayerGoalType::FillResearchStation: return SetProgress(true, intParam1);

    case PlayerGoalType::DestroyKorvathInHomeStar: return std::exchange(IntParam, intParam1) != intParam1;

    default: return Advance(true, intParam1);
  }
}

bool LogicPlayerGoal::IsGoalComplete(const LogicHumanPlayer& player) const {
  switch (GetData().GoalType) {
    case PlayerGoalType::Tut_DoRedStar: return player.HasCompletedRSTutorial;
    case PlayerGoalType::Tut_ExpandToNewSector: return Progress > 0 || player.EconomyManager.TotalPlanetsColonized > 2;
    case PlayerGoalType::Tut_DoResearch: return player.TechManager.GetModuleUnlockLevel(0) >= 0;
    case PlayerGoalType::Tut_DoInstallModule: return GoalTarget != 0 ? Progress >= GoalTarget : Progress > 0;
    case PlayerGoalType::JoinCorp: return player.AllianceId != 0;
    case PlayerGoalType::UpgradeToRSLevel:
      return player.RedStarManager.MaxStarLevel + 1 >= GetData().GoalTarget[GoalLevel];
    case PlayerGoalType::UnlockSector: return Progress >= IntParam;
    case PlayerGoalType::DestroyKorvathInHomeStar: return IntParam == 0;
    case PlayerGoalType::ReachInfluence: return player.InfluencePoints >= GoalTarget;
    case PlayerGoalType::UpgradeAllPlanets:
    case PlayerGoalType::ConstructTimeModulator: return Progress > 0;
    case PlayerGoalType::FillResearchStation: return Progress == 1;
    case PlayerGoalType::ConstructSecondSRS: return Progress > 1;
    default: return Progress >= GoalTarget;
  }
}

std::string LogicPlayerGoal::GetTitle() const { return LogicDataTables::Instance->GetLocString(GetData().TID); }

std::string LogicPlayerGoal::GetDescription() const {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicPlayerGoalData& data = GetData();
  const std::string target = Amount(GoalTarget), level = ToText(data.IntParam[GoalLevel]);
  const auto say = [&](std::vector<std::string> replacements) {
    return tables.GetLocString(data.TID_Description, replacements);
  };
  const auto nameRow = [&](const auto& rows, int index) {
    return index >= 0 && index < int(rows.size()) ? tables.GetLocString(rows[index].TID) : "";
  };
  switch (data.GoalType) {
    case PlayerGoalType::DeliverShipmentsBatch: return say({level, target});
    case PlayerGoalType::DestroyKorvathShips: return say({target, nameRow(tables.m_lstShipData, IntParam)});
    case PlayerGoalType::ResearchArtifacts:
    case PlayerGoalType::SalvageArtifacts: return say({target, nameRow(tables.m_lstArtifactData, IntParam)});
    case PlayerGoalType::EntrustInRS: return say({target, level, ToText(data.MinRSLevel[GoalLevel])});
    case PlayerGoalType::UpgradePlanetToLevel: return say({StringParam, target});
    case PlayerGoalType::UseDestinyNoSanct: return say({target, ToText(IntParam)});
    case PlayerGoalType::WinBSWithModule: return say({nameRow(tables.m_lstModuleData, data.ModuleReq)});
    default: return say({target});
  }
}

void LogicPlayerGoal::Fields(SaveFields& f, LogicPlayerGoalSaveDataT& data) {
  const int numRows = int(LogicDataTables::Instance->m_lstPlayerGoals.size());
  f.Demand(data.DataIdx >= 0 && data.DataIdx < numRows, "a save names goal ", data.DataIdx, " of ", numRows);
  f(DataIdx, data.DataIdx);
  f(Progress, data.Progress);
  f(GoalTarget, data.Goal);
  f(CreditsReward, data.CreditsReward);
  f(FuelReward, data.FuelReward);
  f(CrystalsReward, data.CrystalsReward);
  f(Completed, data.Completed);
  f(Claimed, data.Claimed);
  f(GoalLevel, data.GoalLevel);
  f(IntParam, data.IntParam);
  f(StringParam, data.StringParam);
  if (f.IsLoading()) GoalLevel = std::min(GoalLevel, GetData().m_levels - 1);
}

int LogicPlayerGoalSlot::GetPremiumCurrencyCostToReplaceGoal() const {
  const int seconds = LogicTime::GetSecondsUntilFutureTimestamp(TimeForNextGoal);
  return Globals().GetNumPremiumCurrencyForTime(seconds) * Globals().GoalRushCostMultiplier / 100;
}

void LogicPlayerGoalSlot::Fields(SaveFields& f, LogicPlayerGoalSlotSaveDataT& data) {
  f.Table(Goal, data.Goal);
  f(TimeForNextGoal, data.TimeForNextGoal);
}

void LogicPlayerGoalManager::UpdateGoal(PlayerGoalType goalType, const LogicData* progressData, int p1, int p2) {
  if (goalType == PlayerGoalType::Tut_DoRedStar) {
    m_player.HasCompletedRSTutorial = true;
    m_player.SetDirty();
  }
  for (LogicPlayerGoalSlot& slot : Slots) {
    if (!slot.Goal || slot.Goal->GetData().GoalType != goalType) continue;
    if (!slot.Goal->UpdateGoalProgress(progressData, p1, p2)) continue;
    if (slot.Goal->IsGoalComplete(m_player)) slot.Goal->Completed = true;
    m_player.SetDirty();
  }
}

int LogicPlayerGoalManager::GetNumGoalSlots() const {
  return m_player.TutorialManager.CanCreateFirstObjective() ? 1 : 0;
}

void LogicPlayerGoalManager::CreateNewGoalSlotsIfNeeded() {
  const int wanted = GetNumGoalSlots();
  LogicCallbacks& host = *LogicCallbacks::Instance;
  host.LogDebugFormat("PlayerGoalManager.CreateNewSlots for player {0}, current slots = {1}, new slots {2}",
                      m_player.Id, Slots.size(), wanted);
  while (int(Slots.size()) < wanted) {
    Slots.emplace_back();
    m_secondsTillServerUpdateInterval = -1;
    host.LogDebugFormat("PlayerGoalManager.CreateNewSlots created new slot for player {0}", m_player.Id);
  }
}

bool LogicPlayerGoalManager::CanClaimGoal(int slotIndex) const {
  if (slotIndex < 0 || slotIndex >= int(Slots.size())) return false;
  const auto& goal = Slots[slotIndex].Goal;
  return goal && goal->Completed && !goal->Claimed;
}

void LogicPlayerGoalManager::Fields(SaveFields& f, LogicPlayerGoalManagerSaveDataT& data) {
  uint8_t version = GOALS_VERSION;
  f(version, data.Version);
  if (LogicConfig::IsServer && version != GOALS_VERSION) {  // the goals of old are gone
    Slots.clear();
    CompletedGoalLevels.clear();
    return;
  }
  f.List(Slots, data.Slots);
  if (f.IsLoading()) {
    CompletedGoalLevels.clear();
    if (data.CompletedGoals.size() != data.CompletedGoalLevels.size()) return;
    for (size_t i = 0; i < data.CompletedGoals.size(); ++i)
      CompletedGoalLevels[data.CompletedGoals[i]] = data.CompletedGoalLevels[i];
  } else {
    for (const auto& [goal, level] : CompletedGoalLevels) {
      data.CompletedGoals.push_back(int16_t(goal));
      data.CompletedGoalLevels.push_back(uint8_t(level));
    }
  }
}

void GoalSequenceList::GoalSequenceItem::Fields(SaveFields& f, GoalSequenceItemSaveDataT& data) {
  f(GroupID, data.GroupId);
  f(DataIdx, data.DataIdx);
  f(Completed, data.Completed);
}

void GoalSequenceList::Fields(SaveFields& f, GoalSequenceListSaveDataT& data) { f.List(Items, data.Items); }
