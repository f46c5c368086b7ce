#pragma once

#include <string_view>

/// Tells those who advertise the game how far players come. Only where the game data allow it.
struct GameAnalytics {
  static void Start();
  static void OnPlayerLeveledUp(int newLevel);
  static void OnTutorialStepComplete(std::string_view tutorialStepName);
  static void OnTutorialFinish();
  static void OnCrystalsSpent(std::string_view itemDescr, int numCrystalsSpent);
};
