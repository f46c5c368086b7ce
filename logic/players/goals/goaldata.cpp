#include "logic/players/goals/goaldata.h"

#include <cstdio>

void LogicPlayerGoalData::Load(const CsvRow& row) {
  LogicData::Load(row);
  COLUMNS(row, GoalType, TID_HINT, GoalTarget, IntParam, TimeLimitDays, TimeLimitHr, TimeLimitMin, CRRewardPerDay,
          FuelRewardPerDay, CrystalReward, XPReward, PreventRush, MinRSLevel, MaxRSLevel, MinInfluence, MaxInfluence,
          MinPlayerLevel, MaxPlayerLevel, ModuleReq, GroupId, Weight, AppearsOnceOnly, TutorialIdx);
  for (int level = 0; level < row.NumLevels; ++level)
    if (std::string param = row.GetText("StringParam", level); !param.empty()) StringParam.push_back(param);
    else if (level == 0) return;
}

std::string LogicPlayerGoalData::GetStringParam(int level) const {
  if (StringParam.empty()) return {};
  return StringParam.size() == 1 ? StringParam[0] : StringParam.at(level);
}

std::pair<int, int> LogicPlayerGoalData::GetStringParamInts(int level) const {
  std::pair<int, int> numbers;
  std::sscanf(GetStringParam(level).c_str(), "%d!%d", &numbers.first, &numbers.second);
  return numbers;
}
