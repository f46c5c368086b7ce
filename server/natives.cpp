#include "server/natives.h"

#include "logic/core/datatables.h"
#include "logic/missions/gendata.h"
#include "server/gameserver.h"
#include "server/handlers.h"
#include "server/steadytime.h"

void Natives::Update() {
  if (GetSteadyTime() < m_nextTurnAt) return;
  m_nextTurnAt = GetSteadyTime() + MillisecondsBetweenTurns;
  for (Player* player : m_server.GetPlayers()) {
    if (Contains(player->Data.Id)) {
      Answer(*player);
      Fight(*player);
      Escort(*player);
    }
    if (!player->Line) continue;
    OfferMembership(*player);
    OfferLink(*player);
    OfferCompany(*player);
  }
}

static const LogicStreamEntry* FindWaitingRequest(const Alliance& alliance) {
  return alliance.FindRequest([](const auto&) { return true; });
}

// Answers

static void AnswerLink(Player& native) {
  const LogicDiplomacyManager& diplomacy = native.Data.DiplomacyManager;
  if (diplomacy.m_incomingRequests.empty()) return;
  LogicMessageRespondToDiplomacyRequest answer;
  answer.requestingPlayerId = diplomacy.m_incomingRequests.front();
  answer.response = diplomacy.HasFreeDiplomacySlots();
  answer.buildingIndex = 0;
  HandleRequest(native, answer);
}

/// Whoever has found another partner can no longer answer: a letter would send him to a centre that shows no request.
static void TakeBackWish(Player& native) {
  for (const int64_t id : native.Data.DiplomacyManager.m_outgoingRequests) {
    const Player* const asked = native.Server.FindPlayer(id);
    if (!asked || asked->Data.DiplomacyManager.HasFreeDiplomacySlots()) continue;
    LogicMessageRespondToDiplomacyRequest withdrawal;
    withdrawal.requestingPlayerId = id;
    return HandleRequest(native, withdrawal);
  }
}

static void AnswerInvitation(Player& native) {
  for (const Alliance* alliance : native.Server.GetAlliances()) {
    if (!std::ranges::count(alliance->Data.Server_PendingInvites, native.Data.Id)) continue;
    LogicMessageAcceptAllianceInvite answer;
    answer.AllianceID = alliance->Data.m_header.m_allianceId;
    return HandleRequest(native, answer);
  }
}

/// Leaders among them let everybody in who asks.
static void AnswerApplicant(Player& native) {
  const LogicStreamEntry* request = FindWaitingRequest(*native.Server.FindAlliance(native.Data.AllianceId));
  if (!request) return;
  LogicMessageRespondToAllianceJoinRequest answer;
  answer.RequestID = request->ID;
  answer.Response = true;
  HandleRequest(native, answer);
}

void Natives::Answer(Player& native) {
  AnswerLink(native);
  TakeBackWish(native);
  if (native.Data.AllianceId == 0) return AnswerInvitation(native);
  if (native.Data.AllianceRole != AllianceMemberRole::Leader) return;
  if (!IsWanderer(native.Data.Id)) return AnswerApplicant(native);
  LogicMessageLeaveAlliance goodbye;
  HandleRequest(native, goodbye);
}

// Proposals

/// Some of those who are free come one by one. Who was there before, was refused or still fights elsewhere keeps away.
void Natives::OfferMembership(const Player& player) {
  constexpr int most = 6;
  const Alliance* alliance = m_server.FindAlliance(player.Data.AllianceId);
  if (!alliance || player.Data.AllianceRole != AllianceMemberRole::Leader || !alliance->HasRoom() ||
      alliance->Data.JoinType == LogicAlliance::AllianceJoinType::InviteOnly || FindWaitingRequest(*alliance))
    return;
  if (std::ranges::count_if(alliance->GetPlayers(), [](auto* member) { return Contains(member->Data.Id); }) >= most)
    return;
  for (Player* native : m_server.GetPlayers()) {
    const LogicHumanPlayer& data = native->Data;
    const auto isAbout = [&](const LogicStreamEntry& entry) {
      return entry.sender && entry.sender->PlayerID == data.Id;
    };
    if (!Contains(data.Id) || data.AllianceId != 0 || data.InfluencePoints < alliance->Data.MinInfluenceToJoin ||
        alliance->FindEntry(isAbout) || m_server.m_whiteStars.FindWar(*native) != 0)
      continue;
    LogicMessageJoinAlliance wish;
    wish.AllianceId = player.Data.AllianceId;
    return HandleRequest(*native, wish);
  }
}

/// The first of them who is free asks everybody who has built for it, and has nobody yet.
void Natives::OfferLink(Player& player) {
  const LogicDiplomacyManager& diplomacy = player.Data.DiplomacyManager;
  if (player.WasOfferedLink || !diplomacy.HasFreeDiplomacySlots() || !diplomacy.m_diplomacyContacts.empty() ||
      !diplomacy.m_incomingRequests.empty() || !diplomacy.m_outgoingRequests.empty())
    return;
  for (Player* native : m_server.GetPlayers()) {
    const LogicDiplomacyManager& own = native->Data.DiplomacyManager;
    if (!Contains(native->Data.Id) || !own.HasFreeDiplomacySlots() || !own.m_outgoingRequests.empty()) continue;
    player.WasOfferedLink = true;
    LogicMessageRequestDiplomacyContact wish;
    wish.targetPlayerId = player.Data.Id;
    return HandleRequest(*native, wish);
  }
}

/// While somebody searches for a red star, up to two of them do the same: in a private search, those of his alliance.
/// There they leave the places to allies who play just now.
void Natives::OfferCompany(const Player& player) {
  constexpr int most = 2;
  const LogicStarManager& search = player.Data.RedStarManager;
  if (!search.Searching || search.CurrentStarLevel == 0 || player.AwaitsRunningStar) return;
  const int64_t allianceId = player.SearchesWithAlliance ? player.Data.AllianceId : 0;
  const auto searchesThis = [&](const Player& other) {
    return other.Data.RedStarManager.Searching &&
           other.Data.RedStarManager.CurrentStarLevel == search.CurrentStarLevel &&
           (other.SearchesWithAlliance ? other.Data.AllianceId : 0) == allianceId;
  };
  const std::vector<Player*> players = m_server.GetPlayers();
  const int places = LogicDataTables::Instance->GetRedStarGenData()->NumPlayersWithAccess[search.CurrentStarLevel];
  const auto numSearching = std::ranges::count_if(players, [&](const Player* other) { return searchesThis(*other); });
  if (numSearching >= std::min(places, 1 + most)) return;
  const auto canJoin = [&](const Player* other) {
    const LogicStarManager& mission = other->Data.RedStarManager;
    return !mission.Searching && !mission.CurrentStarId &&
           mission.GetMaxRedStarMissionLevel() >= search.CurrentStarLevel &&
           (!allianceId || other->Data.AllianceId == allianceId);
  };
  if (allianceId && std::ranges::any_of(players, [&](const Player* other) { return other->Line && canJoin(other); }))
    return;
  for (Player* native : players) {
    if (!Contains(native->Data.Id) || !canJoin(native)) continue;
    m_server.FindHome(*native)->TryToWake();  // whoever has no stores can pay for nothing
    LogicMessageSearchForRedStar wish;
    wish.RedStarLevel = search.CurrentStarLevel;
    wish.IsPrivateAllianceSearch = wish.JoinExistingAllianceSearch = allianceId != 0;
    return HandleRequest(*native, wish);
  }
}
