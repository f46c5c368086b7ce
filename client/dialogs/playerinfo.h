#pragma once

#include "client/core/ui/dialog.h"
#include "client/core/ui/lists.h"
#include "logic/players/goals/goals.h"

/// The player's objectives: how far he is, and what he gets.
class PlayerInfoDialog : public Dialog<PlayerInfoDialog> {
 public:
  N View() override;
  void OnUpdate() override;

 private:
  Ref<ScrollArea2> m_goals;
};

/// A line of it: an open goal, or one that is over and waits for the next.
class GoalItem : public Panel {
 public:
  void SetGoal(const LogicPlayerGoalSlot& slot, int index);

  N View() override;

 private:
  void ShowGoal(const LogicPlayerGoal& goal) const;
  void Claim() const;
  void ReplaceGoal() const;

  int m_index = 0;
  Widget m_title, m_description, m_progressArea, m_progress, m_progressText, m_time;
  Widget m_credits, m_hydrogen, m_crystals, m_claim, m_replace, m_replacePrice;
};
