#include "client/app/callbacks.h"
#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/leaderboards/leaderboards.h"
#include "client/dialogs/missions/whitestar.h"
#include "client/player/queries.h"
#include "client/player/whitestarsearch.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"
#include "net/client/clientapplication.h"
#include "net/messages/requests/stars.h"

void EngineCallbacks::OnPlayerLoggedIn() {
  IsSearchingForWhiteStar = false;
  if (LocalPlayer()->AllianceId == 0) return;
  LogicMessageAskForWhiteStarStatus request;
  request.SkipEligibleMembers = true;
  ClientApplication::Instance->SendMessageToServer(request);
}

void EngineCallbacks::OnAllianceInfoRetrieved(int64_t allianceId, const std::vector<uint8_t>& allianceData) {
  auto* const open = AlliancesDialog::Instance.Get();
  if (!open) return;
  LogicAlliance alliance;
  alliance.LoadFromFB(allianceData);
  open->OnAllianceDataReceived(allianceId, alliance);
}

void EngineCallbacks::OnRecommendedAlliancesReceived(const std::vector<LogicAllianceHeader>& alliances) {
  if (auto* const open = AlliancesDialog::Instance.Get()) open->OnRecommendedAlliancesReceived(alliances);
}

void EngineCallbacks::OnAllianceSearchResultsRetrieved(const std::vector<LogicAllianceHeader>& alliances) {
  if (auto* const open = AlliancesDialog::Instance.Get()) open->OnSearchResultsRetrieved(alliances);
}

void EngineCallbacks::OnWhiteStarSearchStatusRetrieved(const LogicMessageWhiteStarStatusUpdate& status) {
  IsSearchingForWhiteStar = status.MaxSearchEndTime != -1;
  if (auto* const open = WhiteStarDialog::Instance.Get()) open->OnWhiteStarSearchStatusRetrieved(status);
}

void EngineCallbacks::ReceivePlayerLeaderboards(const std::vector<LogicPlayerLeaderboardEntry>& entries, int mode,
                                                int bsSeason, int bsEndTS, const std::vector<int>& bsEventVals) {
  if (auto* const open = LeaderboardsDialog::Instance.Get())
    open->ReceiveLeaderboards(entries, mode, bsSeason, bsEndTS, bsEventVals);
}

void EngineCallbacks::ReceiveAllianceLeaderboards(const std::vector<LogicAllianceLeaderboardEntry>& entries, int mode,
                                                  int /*timeUntilEventEnd*/, const PrivateRSEventData* event) {
  if (auto* const open = LeaderboardsDialog::Instance.Get()) open->ReceiveAllianceLeaderboards(entries, mode, event);
}

void EngineCallbacks::ReceiveShipLeaderboards(const std::vector<LogicShipInfo>& ships, int timeTillEventOver) {
  if (auto* const open = LeaderboardsDialog::Instance.Get()) open->ReceiveShipLeaderboards(ships, timeTillEventOver);
}
