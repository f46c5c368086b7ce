#include "client/player/gamesservice.h"

#include "engine/platform/outside.h"
#include "logic/core/datatables.h"
#include "logic/players/achievementdata.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/login.h"

static GamesService& Service() { return *TheOnly<GamesService>(); }

void GooglePlayServicesManager::StartAuthenticate(bool wasTriggeredByPlayer) {
  if (!wasTriggeredByPlayer && m_settings.Values.IsSignedOutOfGameCenter) return;
  if (m_signIn || Service().IsSignedIn()) return;
  m_signIn = std::make_shared<std::atomic<bool>>(false);
  Service().SignIn([hasEnded = m_signIn] { *hasEnded = true; });
}

void GooglePlayServicesManager::LogOut() {
  if (!Service().IsSignedIn()) return;
  Service().SignOut();
  m_settings.Values.IsSignedOutOfGameCenter = true;
  m_accountInfoSentToServer = false;
}

void GooglePlayServicesManager::Update() {
  if (m_app.m_localPlayer && !std::exchange(m_googlePlayLoginStarted, true)) StartAuthenticate(false);
  if (m_signIn && *m_signIn) OnSignInEnded();
  if (Service().IsSignedIn() && m_app.m_loggedInAccount && !std::exchange(m_accountInfoSentToServer, true))
    BindAccount();
}

void GooglePlayServicesManager::OnSignInEnded() {
  m_signIn = nullptr;
  if (!Service().IsSignedIn()) return;
  ClientApplication::SetGooglePlayInfo(Service().GetId(), Service().GetName());
  m_settings.Values.IsSignedOutOfGameCenter = false;
}

void GooglePlayServicesManager::BindAccount() {
  LogicMessageBindGooglePlayId request;
  request.GooglePlayId = Service().GetId();
  request.GooglePlayName = Service().GetName();
  if (m_app.m_loggedInAccount->GooglePlayId != request.GooglePlayId) m_app.SendMessageToServer(request);
}

void GooglePlayServicesManager::ShowGoogleAchievementsPage() const {
  if (Service().IsSignedIn()) Service().ShowAchievements();
}

/// Only levels that the player has claimed count.
void GooglePlayServicesManager::RefreshLocalPlayerAchievements() const {
  const auto& account = m_app.m_loggedInAccount;
  if (!Service().IsSignedIn() || !account || account->GooglePlayId != Service().GetId() || !m_app.m_localPlayer) return;
  const LogicAchievementManager& manager = m_app.m_localPlayer->AchievementManager;
  for (const LogicAchievementData& achievement : LogicDataTables::Instance->m_lstAchievementData) {
    const auto claimed = manager.m_lstClaimedAchievementLevels.find(achievement.m_dataIndex);
    if (claimed == manager.m_lstClaimedAchievementLevels.end()) continue;
    const int level = std::min(claimed->second, manager.GetUnlockedLevelForAchievement(achievement.m_dataIndex));
    const auto numLevels = std::ranges::distance(achievement.UnlockAmounts);
    if (level >= 0) Service().ReportAchievement(achievement.GoogleID, (level + 1) * 100. / double(numLevels));
  }
}
