/*
 * Looks up tutorial steps by index and finds the rows that mark a turning point by scanning the
 * table for a flag or a mission type.
 */
#include "logic/tutorial/tutorialstepdata.h"

#include "logic/core/datatables.h"

const LogicTutorialStepData* LogicTutorialStepData::GetTutorialStepData(int index) {
  const auto& steps = LogicDataTables::Instance->m_lstTutorialData;
  return 0 <= index && index < int(steps.size()) ? &steps[index] : nullptr;
}

/// The first step of a kind, or else the last of all.
static int FindStep(auto isOfKind) {
  const auto& steps = LogicDataTables::Instance->m_lstTutorialData;
  // Without a match find_if returns the end, and min turns that into the last row, index 19 of 20.
  // The table must not be empty.
  return int(std::min(std::ranges::find_if(steps, isOfKind), steps.end() - 1) - steps.begin());
}

int LogicTutorialStepData::GetTutorialStepToEnterNameAt() {
  // The flag sits on the step to be completed first, so a flag on row 4 gives 5.
  return FindStep(&LogicTutorialStepData::EnterNameAfterStepIsComplete) + 1;
}
int LogicTutorialStepData::GetTutorialStepToAskForNotifications() {
  return FindStep(&LogicTutorialStepData::AskForNotificationsAfterStepIsComplete) + 1;
}
int LogicTutorialStepData::GetTutorialStepWhereRedStarMissionFinishes() {
  return FindStep([](const LogicTutorialStepData& step) { return step.MissionType == MissionType::BringArtifactHome; });
}
int LogicTutorialStepData::GetTutorialStepForShowingModulesButton() {
  return FindStep(&LogicTutorialStepData::ShowModulesButtonAfterThisStep);
}
int LogicTutorialStepData::GetTutorialStepForConsumingFuel() {
  return FindStep(&LogicTutorialStepData::ConsumeFuelAfterThisStep);
}
