#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "logic/fwd.h"
#include "logic/players/goals/goaltypes.h"

/// Something a player works on, for a reward. Its row tells what to do; each kind advances and ends by its own rule.
class LogicPlayerGoal {
 public:
  int DataIdx = 0;
  int GoalLevel = 0;  // the row's level at which it was given
  int Progress = 0, GoalTarget = 0;
  int IntParam = 0;
  std::string StringParam;
  int CreditsReward = 0, FuelReward = 0, CrystalsReward = 0;
  bool Completed = false, Claimed = false;

  const LogicPlayerGoalData& GetData() const;

  /// Takes a report of progress and tells whether it concerned this goal.
  bool UpdateGoalProgress(const LogicData* progressInfo, int intParam1, int intParam2);
  bool IsGoalComplete(const LogicHumanPlayer& player) const;
  std::string GetTitle() const;
  std::string GetDescription() const;

  void Fields(SaveFields& f, struct LogicPlayerGoalSaveDataT& data);

 private:
  bool Advance(bool isConcerned, int by = 1);
  bool SetProgress(bool isConcerned, int progress);
};

/// A place for one goal.
class LogicPlayerGoalSlot {
 public:
  std::optional<LogicPlayerGoal> Goal;
  int TimeForNextGoal = 0;  // timestamp; a new goal before it costs crystals

  int GetPremiumCurrencyCostToReplaceGoal() const;
  void Fields(SaveFields& f, struct LogicPlayerGoalSlotSaveDataT& data);
};

/// A player's goals. The server chooses them.
class LogicPlayerGoalManager {
 public:
  explicit LogicPlayerGoalManager(LogicHumanPlayer& player) : m_player(player) {}

  static constexpr uint8_t GOALS_VERSION = 10;
  static constexpr int SERVER_UPDATE_INTERVAL = 10;

  std::vector<LogicPlayerGoalSlot> Slots;
  std::map<int, int> CompletedGoalLevels;  // the highest level by the goal's row
  int m_secondsTillServerUpdateInterval = SERVER_UPDATE_INTERVAL;

  void UpdateGoal(PlayerGoalType goalType, const LogicData* progressData, int p1, int p2);
  void CreateNewGoalSlotsIfNeeded();
  int GetNumGoalSlots() const;
  bool CanClaimGoal(int slotIndex) const;
  void Fields(SaveFields& f, struct LogicPlayerGoalManagerSaveDataT& data);

 private:
  LogicHumanPlayer& m_player;
};

/// The goals that the server has in store for a player.
struct GoalSequenceList {
  struct GoalSequenceItem {
    int GroupID = 0;
    int DataIdx = 0;
    bool Completed = false;

    void Fields(SaveFields& f, struct GoalSequenceItemSaveDataT& data);
  };

  std::vector<GoalSequenceItem> Items;

  void Fields(SaveFields& f, struct GoalSequenceListSaveDataT& data);
};
