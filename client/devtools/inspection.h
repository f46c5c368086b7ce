#pragma once

#include "engine/ui/quick.h"

// What developers ask about the shown star system.

/// What the star earns in a day, and what lies in it; of a red star, its score.
std::string GetStatsText();
/// The simulation's clock, and what is selected.
void ShowFacts(Quick& quick);
/// A field for a number, and what can be found by it.
void ShowSearch(Quick& quick, std::string& number);
