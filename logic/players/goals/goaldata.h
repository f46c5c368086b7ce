#pragma once

#include <memory>

#include "logic/core/datarow.h"
#include "logic/fwd.h"
#include "logic/players/goals/goaltypes.h"

/// A goal that players may be given, level by level. The server alone chooses goals and pays for them.
struct LogicPlayerGoalData : LogicData {
  PlayerGoalType GoalType{};
  std::string TID_HINT;
  PerLevel<int> GoalTarget, IntParam;
  std::vector<std::string> StringParam;  // one for each level, or one for all
  PerLevel<int> TimeLimitDays, TimeLimitHr, TimeLimitMin;
  PerLevel<int> CRRewardPerDay, FuelRewardPerDay, CrystalReward;
  int XPReward = 0;
  bool PreventRush = false;  // cannot be replaced for crystals

  // Who gets it
  PerLevel<int> MinRSLevel, MaxRSLevel = 1000, MinInfluence = -1, MaxInfluence = 9999999;
  int MinPlayerLevel = -1, MaxPlayerLevel = 9999999;
  int ModuleReq = -1;  // index of a module that has to be unlocked
  int GroupId = -1, Weight = 100;
  bool AppearsOnceOnly = false;

  uint8_t TutorialIdx = 0;  // its place among the objectives of the tutorial, or 0
  static inline uint8_t MaxTutorialIdx = 0;

  void Load(const CsvRow& row) override;
  bool IsTutorial() const { return TutorialIdx != 0; }
  bool RecordProgress() const { return m_levels > 1; }
  std::string GetStringParam(int level) const;
  std::pair<int, int> GetStringParamInts(int level) const;  // of "3!7"

  bool CheckPrerequisites(const LogicHumanPlayer& player) const;
  bool IsGoalValid(int level, const LogicHumanPlayer& player, const LogicSolarSystem& homeSystem) const;
  /// The owner's planets between two levels, as players count them.
  static std::vector<const LogicPlanet*> GetEligiblePlanets(const LogicSolarSystem& system, int min, int max);
  /// The level to offer, or -1.
  int GetValidGoalLevelForPlayer(const LogicHumanPlayer& player, const LogicSolarSystem& homeSystem) const;
};

/// What a blue star was won with: the progress that goals of this kind hear of.
struct WinBSWithModuleParams : LogicData {
  std::vector<int> modulesBSWasWonWith;  // indices of their rows
};
