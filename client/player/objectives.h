#pragma once

#include <optional>

#include "logic/players/goals/goals.h"
#include "logic/tutorial/tutorialstepdata.h"

/// The player has asked to be led through his objective.
inline bool ShowObjectiveTutorial = false;

/// An objective as a step of the tutorial, when that can lead through it.
std::optional<LogicTutorialStepData> MakeTutorialStep(const LogicPlayerGoal& objective);
