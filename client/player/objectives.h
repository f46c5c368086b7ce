#pragma once

/// The player has asked to be led through his objective.
inline bool ShowObjectiveTutorial = false;
