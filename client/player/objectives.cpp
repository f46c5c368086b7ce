#include "client/player/objectives.h"

#include "logic/players/goals/goaldata.h"

static constexpr struct {
  std::string_view Name, DetailsTID;
} c_guided[] = {
    {"TUT_ExpandSector", "TID_OBJECTIVE_EXPLORE_SECTOR"},
    {"TUT_DoShipments", "TID_OBJECTIVE_DELIVER_SHIPMENTS"},
};

std::optional<LogicTutorialStepData> MakeTutorialStep(const LogicPlayerGoal& objective) {
  const LogicPlayerGoalData& row = objective.GetData();
  for (const auto& guided : c_guided) {
    if (guided.Name != row.m_name) continue;
    LogicTutorialStepData step;
    step.m_name = row.m_name;
    step.TID = row.TID;
    step.TID_Description = guided.DetailsTID;
    step.BCReward = objective.CreditsReward;
    step.FuelReward = objective.FuelReward;
    return step;
  }
  return {};
}
