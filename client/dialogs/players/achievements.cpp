#include "client/dialogs/players/achievements.h"

#include "client/player/gamesservice.h"
#include "client/player/queries.h"
#include "client/ui/pieces.h"
#include "engine/platform/outside.h"
#include "logic/core/datatables.h"
#include "logic/players/achievementdata.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/progress.h"

N AchievementInfoPage::View() {
  return col(List(m_achievements, 12).h(1200).grow(),
             Button("icons/achievements", "Google Play", "edge",
                    [] { GooglePlayServicesManager::Instance->ShowGoogleAchievementsPage(); })
                 .off()
                 .as(m_gamesService))
      .gap(16);
}

static void ReportToGamesService() {
  if (GooglePlayServicesManager::Instance) GooglePlayServicesManager::Instance->RefreshLocalPlayerAchievements();
}

void AchievementInfoPage::OnStart() {
  ReportToGamesService();
  m_gamesService.Show(TheOnly<GamesService>()->IsSignedIn());
  Sync<AchievementItem>(m_achievements->Container, LogicDataTables::Instance->m_lstAchievementData,
                        [this](AchievementItem& item, const LogicAchievementData& achievement) {
                          item.SetAchievement(achievement);
                          item.OnClaimed = [this, row = achievement.m_dataIndex] { Run(ShowNextToClaim(row)); };
                        });
  Run(ShowFirstToClaim());
}

/// The row of the first achievement from `row` on that can be claimed, or -1.
static int FindToClaim(int row) {
  const LogicAchievementManager& manager = LocalPlayer()->AchievementManager;
  const int count = int(LogicDataTables::Instance->m_lstAchievementData.size());
  while (row < count && !manager.CanAchievementBeClaimed(row)) ++row;
  return row < count ? row : -1;
}

/// The list is long: what can be claimed comes into view by itself.
Routine AchievementInfoPage::ShowFirstToClaim() const {
  co_await NextFrame{};
  if (const int first = FindToClaim(0); first >= 0) m_achievements->ScrollToItem(first, 0.25f);
}

/// It comes to where the thumb has just claimed, once that row has shrunk.
Routine AchievementInfoPage::ShowNextToClaim(int claimed) const {
  co_await NextFrame{};
  const int next = FindToClaim(claimed) >= 0 ? FindToClaim(claimed) : FindToClaim(0);
  if (next < 0 || next == claimed) co_return;
  const auto getTop = [this](int row) { return m_achievements->Container.Item(size_t(row)).GetRect().hi.y; };
  m_achievements->ScrollTo(std::max(0.f, m_achievements->GetScrollPosY() + getTop(claimed) - getTop(next)), 0.25f);
}

Widget AchievementInfoPage::GetFirstClaimButton() const {
  for (size_t i = 0; i < m_achievements->Container.ItemCount(); ++i)
    if (const Widget claim = m_achievements->Container.Item(i).As<AchievementItem>()->GetClaimButton(); claim.Shown())
      return claim;
  return {};
}

// One achievement

N AchievementItem::View() {
  const auto reward = [](std::string_view icon, Widget& amount) {
    return row(img(icon, 32), txt("", "number").size(28).as(amount)).gap(8);
  };
  N head = row(txt("", "strong").fit(28).as(m_title).grow(), row().gap(6).as(m_stars)).gap(16);
  N progress = row(N().h(14).frame("frame/bar").as(m_progress).grow(), txt("", "small").as(m_progressText)).gap(16);
  N rewards = row(reward("icons/experience", m_experience), reward("icons/crystals", m_crystals), gap(),
                  Button("TID_UI_CLAIM", "green", [this] { Claim(); })
                      .frame("frame/claim")
                      .w(240)
                      .series("claim")
                      .off()
                      .as(m_claim));
  return col(std::move(head), txt("", "small").wrap().as(m_description), progress.as(m_progressArea),
             rewards.gap(24).as(m_rewards))
      .gap(10)
      .pad(22, 16)
      .frame("frame/row")
      .tint("edge");
}

void AchievementItem::SetAchievement(const LogicAchievementData& achievement) {
  m_achievement = &achievement;
  m_title.SetTextId(achievement.TID);
  while (m_stars.ItemCount() < size_t(achievement.m_levels)) Add(m_stars, img("LevelStar", 36));
}

static int GetClaimedLevel(const LogicAchievementData& achievement) {
  const auto& levels = LocalPlayer()->AchievementManager.m_lstClaimedAchievementLevels;
  const auto level = levels.find(achievement.m_dataIndex);
  return level == levels.end() ? -1 : level->second;
}

void AchievementItem::OnUpdate() {
  static const Input s_on("on");
  const LogicAchievementManager& manager = LocalPlayer()->AchievementManager;
  const int claimed = GetClaimedLevel(*m_achievement);
  if (m_levelWhenClaimed != NoClaim && claimed > m_levelWhenClaimed) {
    m_levelWhenClaimed = NoClaim;
    ReportToGamesService();
    OnClaimed();
  }
  const int level = std::min(claimed, manager.GetUnlockedLevelForAchievement(m_achievement->m_dataIndex));
  const bool isComplete = level >= m_achievement->m_levels - 1,
             canClaim = manager.CanAchievementBeClaimed(m_achievement->m_dataIndex);
  for (int i = 0; i < m_achievement->m_levels; ++i) m_stars.Item(size_t(i)).Set(s_on, isComplete || level >= i);
  m_progressArea.Show(!isComplete);
  m_rewards.Show(!isComplete);
  m_claim.Show(canClaim);
  Root.SetTint(FindColour(canClaim ? "green" : isComplete ? "edge" : "own"));
  if (isComplete) m_description.SetTextId("TID_ACHIEVEMENT_COMPLETE");
  else ShowNextLevel(level + 1);
}

void AchievementItem::ShowNextLevel(int level) const {
  const int target = m_achievement->UnlockAmounts[level];
  const int progress = std::min(target, LocalPlayer()->AchievementManager.GetCurrentProgress(*m_achievement));
  m_description.SetText(Loc(m_achievement->TID_Description, Amount(target)));
  m_progress.SetFill(Fraction(float(progress), float(target)));
  m_progressText.SetText(AmountOf(progress, target));
  m_experience.SetText(std::to_string(m_achievement->XPReward[level]));
  m_crystals.SetText(std::to_string(m_achievement->PCReward[level]));
}

void AchievementItem::Claim() {
  m_levelWhenClaimed = GetClaimedLevel(*m_achievement);
  LogicMessageClaimAchievement request;
  request.m_achievementId = m_achievement->m_dataIndex;
  ClientApplication::Instance->SendMessageToServer(request);
}
