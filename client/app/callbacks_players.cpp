#include "client/app/callbacks.h"
#include "client/dialogs/inbox/offlinereport.h"
#include "client/dialogs/players/diplomacy.h"
#include "client/dialogs/research/rewards.h"
#include "client/hud/topbar.h"
#include "client/player/analytics.h"
#include "client/player/otherplayers.h"
#include "client/player/spending.h"

void EngineCallbacks::OnLocalPlayerRefreshed(bool) { OnBalancesTold(); }

void EngineCallbacks::OnPlayerLevelUp(int newLevel) {
  if (TopBar::Instance) TopBar::Instance->OnPlayerLevelUp();
  GameAnalytics::OnPlayerLeveledUp(newLevel);
}

void EngineCallbacks::OnArtifactAwardsReceived(const LogicMessageArtifactRewards& msg) { ShowResearchRewards(msg); }

void EngineCallbacks::ShowOfflineReportFromCurrentPlayerData() { OfflineReportDialog::IsPending = true; }

void EngineCallbacks::OnRecommendedDiplomacyPlayersReceived(const std::vector<LogicPlayerInfo>& players) {
  if (DiplomacyLinkDialog::Instance) DiplomacyLinkDialog::Instance->ReceiveRecommendedPlayersList(players);
}

void EngineCallbacks::HandlePlayerInfoResponse(const LogicMessagePlayerInfoResponse& msg) {
  OnPlayerInfoRetrieved(msg);
}
