/*
 * Answers questions about a player's tutorial progress by comparing TutorialStep, an index into
 * the tutorial table, with the table's size or with marked rows.
 */
#include "logic/tutorial/tutorialmanager.h"

#include "logic/core/datatables.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/savedata/savefields.h"
#include "logic/tutorial/tutorialstepdata.h"

static int GetNumSteps() { return int(LogicDataTables::Instance->m_lstTutorialData.size()); }

const LogicTutorialStepData* LogicTutorialManager::GetTutorialStepData() const {
  return LogicTutorialStepData::GetTutorialStepData(TutorialStep);
}

bool LogicTutorialManager::IsHardTutorialActive() const { return GetTutorialStepData(); }

bool LogicTutorialManager::IsAnyTutorialActive() const {
  // The goals that follow the fixed steps count as tutorial too, until the last of them is
  // completed.
  return IsHardTutorialActive() || m_lastTutorialObjectiveCompleted < LogicPlayerGoalData::MaxTutorialIdx;
}

// True from the last row on, not only behind it: with 20 rows, from step 19.
bool LogicTutorialManager::CanCreateFirstObjective() const { return TutorialStep >= GetNumSteps() - 1; }

bool LogicTutorialManager::CanCancelRedStar() const {
  // Strictly greater, so the step that finishes the mission must itself be over.
  return TutorialStep > LogicTutorialStepData::GetTutorialStepWhereRedStarMissionFinishes();
}

bool LogicTutorialManager::ShouldShowNameChangeDialog() const {
  return TutorialStep >= LogicTutorialStepData::GetTutorialStepToEnterNameAt() &&
         m_player.NumberOfTimesNameHasChanged == 0;
}

void LogicTutorialManager::Fields(SaveFields& f, LogicTutorialManagerSaveDataT& data) {
  f(TutorialStep, data.TutorialStep);
  f(MyVersion, data.Version);
  f(m_lastTutorialObjectiveCompleted, data.LastTutorialObjectiveCompleted);
}
