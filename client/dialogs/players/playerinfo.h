#pragma once

#include "client/dialogs/players/achievements.h"
#include "client/dialogs/players/graph.h"
#include "client/dialogs/players/otherplayer.h"
#include "client/ui/controls.h"
#include "client/ui/dialog.h"
#include "client/ui/hints.h"
#include "client/ui/lists.h"
#include "client/ui/tabs.h"
#include "logic/players/goals/goals.h"

/// Asks the player for his name. The first time he has to choose one.
void ShowOwnNameDialog(bool isFirstName);

/// Who the player is: his objectives and achievements, what he gets for them, and what he earns and spends.
class PlayerInfoDialog : public Dialog<PlayerInfoDialog> {
 public:
  N View() override;
  void InitializeDialog() override;
  void OnUpdate() override;

  Ref<TabContainer> m_Tabs;  // objectives come first
  Ref<AchievementInfoPage> Achievements;
  /// Of the first objective.
  Widget GetFirstClaimButton() const;

 private:
  void PointOutGuide();

  Ref<ScrollArea2> m_goals;
  Ref<InfoPopupWithDim> m_hints;
  Ref<SimplePopup> m_guideHint;
  bool m_hasPointedOutGuide = false;
  float m_guideSeen = 0;  // seconds
  Widget m_noObjectives, m_numClaimable;
};

/// The player as others see him, and what he has earned and spent each day.
class PlayerInfoPage : public Panel {
 public:
  Ref<InfoPopupWithDim> PopupContainer;

  N View() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  Ref<PlayerNameAndLevel> m_nameAndLevel;
  Ref<AllianceCard> m_alliance;
  Ref<DistinctionList> m_distinctions;
  Ref<Timegraph2> m_credits, m_hydrogen;
  Widget m_changeName, m_joinAlliance;
  std::vector<int> m_shownDistinctions;
};

/// An objective: an open one, or one that is over and waits for the next.
class GoalItem : public Panel {
 public:
  Ref<InfoPopupWithDim> PopupContainer;
  void SetGoal(const LogicPlayerGoalSlot& slot, int index);
  Widget GetClaimButton() const { return m_claim; }
  Widget GetGuideSwitch() const { return m_guide; }

  N View() override;

 private:
  void ShowGoal(const LogicPlayerGoal& goal);
  void ShowRewards(int credits, int hydrogen, int crystals) const;
  void ShowTime(const LogicPlayerGoalSlot& slot) const;
  void ShowGuide(const LogicPlayerGoal* goal) const;
  void ShowHint() const;
  void Claim();
  void ReplaceGoal() const;

  Ref<Checkbox> m_showMeHow;
  Widget m_guide;
  int m_index = 0;
  int m_claimedRow = -1;  // of the goal that he has asked to be paid for
  Widget m_title, m_description, m_hint, m_level, m_timeArea, m_time, m_progressArea, m_progress, m_progressText;
  Widget m_credits, m_hydrogen, m_crystals, m_claim, m_replace, m_replaceText, m_replaceCost, m_replacePrice;
};
