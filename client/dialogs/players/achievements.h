#pragma once

#include "client/ui/lists.h"

struct LogicAchievementData;

/// The milestones of the player's life.
class AchievementInfoPage : public Panel {
 public:
  /// None when nothing can be claimed.
  Widget GetFirstClaimButton() const;

  N View() override;
  void OnStart() override;

 private:
  Routine ShowFirstToClaim() const;
  Routine ShowNextToClaim(int claimed) const;

  Ref<ScrollArea2> m_achievements;
  Widget m_gamesService;
};

/// A line of it: how far he is, and what the next level brings.
class AchievementItem : public Panel {
 public:
  std::function<void()> OnClaimed;

  void SetAchievement(const LogicAchievementData& achievement);
  Widget GetClaimButton() const { return m_claim; }

  N View() override;
  void OnUpdate() override;

 private:
  void ShowNextLevel(int level) const;
  void Claim();

  const LogicAchievementData* m_achievement = nullptr;
  int m_levelWhenClaimed = NoClaim;
  static constexpr int NoClaim = -2;
  Widget m_title, m_description, m_stars, m_progressArea, m_progress, m_progressText;
  Widget m_rewards, m_experience, m_crystals, m_claim;
};
