#include "server/whitestars.h"

#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/gendata.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/players/alliancedata.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/star.h"
#include "net/messages/answers/stars.h"
#include "server/gameserver.h"
#include "server/inbox.h"

static constexpr int SecondsOfSearch = 30;

int64_t WhiteStars::FindWar(const Player& player) const {
  const auto& info = player.Data.WhiteStarInfo;
  const HostedSystem* const star = info && info->ParticipationStatus == 0 ? m_server.FindSystem(info->StarID) : nullptr;
  return star && !star->IsOver() ? star->Id : 0;
}

/// The first ones fight, so natives come behind those who play.
std::vector<LogicAllianceMember> WhiteStars::GetEligibleMembers(const Alliance& alliance) const {
  std::vector<LogicAllianceMember> members = alliance.Data.m_lstMembers;
  std::erase_if(members, [this](const LogicAllianceMember& member) {
    const LogicPlayerInfo& info = member.PlayerInfo;
    return !info.HasAccessToWhiteStars || !info.OptInToWhiteStars || FindWar(*m_server.FindPlayer(info.PlayerID)) != 0;
  });
  std::ranges::stable_partition(members, [](const auto& m) { return !Natives::Contains(m.PlayerInfo.PlayerID); });
  return members;
}

static size_t GetSizeBucket(int numMembers) {
  const std::vector<int>& sizes = Globals().WSBucketSizes;
  return size_t(std::ranges::find(sizes, LogicAlliance::GetNumWhiteStarParticipants(numMembers)) - sizes.begin());
}

// The search

void WhiteStars::Search(const Player& officer, int matchSize, const std::vector<int64_t>& excluded) {
  Alliance& alliance = *m_server.FindAlliance(officer.Data.AllianceId);
  LogicStarManager& war = alliance.Data.CurrentWhiteStar;
  alliance.Refresh();
  std::vector<LogicAllianceMember> members = GetEligibleMembers(alliance);
  std::erase_if(members, [&](const auto& member) { return std::ranges::count(excluded, member.PlayerInfo.PlayerID); });
  if (war.Searching || war.CurrentStarId || !std::ranges::count(Globals().WSBucketSizes, matchSize) ||
      std::ssize(members) < matchSize)
    return;
  members.resize(size_t(matchSize));
  alliance.Data.Server_MembersParticipatingInWSSearch = members;
  war.Searching = true;
  war.SearchStartedTimestamp = LogicTime::GetCurrentTimestamp();
  war.MaxSearchTimestamp = LogicTime::GetFutureTimestamp(SecondsOfSearch);
  alliance.Tell(LogicStreamEntry::AlliancePvPMatchEnteredQueue, officer);
  TellAll(alliance);
}

void WhiteStars::Cancel(const Player& officer) {
  Alliance& alliance = *m_server.FindAlliance(officer.Data.AllianceId);
  if (!std::exchange(alliance.Data.CurrentWhiteStar.Searching, false)) return;
  alliance.Tell(LogicStreamEntry::AlliancePvPMatchCancelled, officer);
  TellAll(alliance);
}

void WhiteStars::CancelWithout(const Player& member, const Player& officer) {
  const Alliance* const alliance = m_server.FindAlliance(member.Data.AllianceId);
  const auto getId = [](const LogicAllianceMember& chosen) { return chosen.PlayerInfo.PlayerID; };
  if (alliance && std::ranges::count(alliance->Data.Server_MembersParticipatingInWSSearch, member.Data.Id, getId))
    Cancel(officer);
}

void WhiteStars::SendStatus(Player& player, bool withEligibleMembers) const {
  Alliance& alliance = *m_server.FindAlliance(player.Data.AllianceId);
  const LogicStarManager& war = alliance.Data.CurrentWhiteStar;
  LogicMessageWhiteStarStatusUpdate status;
  if (war.Searching) status.MaxSearchEndTime = war.MaxSearchTimestamp;
  if (HostedSystem* host = m_server.FindSystem(war.CurrentStarId); host && !host->IsOver()) {
    status.MatchedStarId = host->Id;
    status.MatchedStarName = host->Wake().m_star->m_customName;
    status.MatchedStarSupernova = war.CurrentStarSupernovaTimestamp;
  }
  if (withEligibleMembers) {
    alliance.Refresh();
    status.EligibleMembers =
        war.Searching ? alliance.Data.Server_MembersParticipatingInWSSearch : GetEligibleMembers(alliance);
  }
  player.Send(std::move(status));
}

void WhiteStars::TellAll(const Alliance& alliance) const {
  for (Player* player : alliance.GetPlayers()) SendStatus(*player, true);
}

void WhiteStars::Update() {
  std::vector<Alliance*> searching;
  for (Alliance* alliance : m_server.GetAlliances())
    if (alliance->Data.CurrentWhiteStar.Searching) searching.push_back(alliance);
  const auto getSize = [](const Alliance* a) { return a->Data.Server_MembersParticipatingInWSSearch.size(); };
  std::ranges::stable_sort(searching, {}, [&](const Alliance* a) {
    return std::pair(getSize(a), a->Data.CurrentWhiteStar.SearchStartedTimestamp);
  });
  while (searching.size() >= 2) {
    Alliance* first = searching[0];
    searching.erase(searching.begin());
    if (getSize(first) != getSize(searching[0])) continue;
    Start(*first, *searching[0]);
    searching.erase(searching.begin());
  }
  for (Alliance* alliance : m_server.GetAlliances()) {
    const LogicStarManager& war = alliance->Data.CurrentWhiteStar;
    if (!war.Searching || !IsSearchOver(war)) continue;
    Alliance* rival = FindRival(*alliance);
    if (!rival) continue;  // one will come home
    auto& fighters = rival->Data.Server_MembersParticipatingInWSSearch = GetEligibleMembers(*rival);
    fighters.resize(std::min(fighters.size(), alliance->Data.Server_MembersParticipatingInWSSearch.size()));
    Start(*alliance, *rival);
  }
}

/// Whoever finds no opponent who plays fights natives: of those that are free, the nearest in strength.
Alliance* WhiteStars::FindRival(const Alliance& alliance) const {
  Alliance* rival = nullptr;
  const auto getDistance = [&](const Alliance* other) {
    return std::abs(other->Data.m_header.m_alliancePoints - alliance.Data.m_header.m_alliancePoints);
  };
  for (Alliance* other : m_server.GetAlliances()) {
    if (other == &alliance || !other->IsOfNatives() || other->Data.CurrentWhiteStar.CurrentStarId) continue;
    if (!rival || getDistance(other) < getDistance(rival)) rival = other;
  }
  return rival;
}

// The war

void WhiteStars::Start(Alliance& first, Alliance& second) {
  const LogicSolarSystemGenData& rules = *LogicDataTables::Instance->GetWhiteStarGenData();
  const int numMembers = int(std::max(first.Data.m_lstMembers.size(), second.Data.m_lstMembers.size()));
  const size_t size = first.Data.Server_MembersParticipatingInWSSearch.size();
  HostedSystem& host = m_server.AddSystem();
  LogicSolarSystem& star = host.Wake();
  LogicWhiteStarSystemGenerator::GenerateSolarSystem(star, rules, 0, first.Data.m_header, second.Data.m_header,
                                                     numMembers, m_server.Draw(1, INT_MAX),
                                                     uint8_t(GetSizeBucket(int(size))));
  std::vector<Player*> players = first.GetPlayers();
  for (Player* player : second.GetPlayers()) players.push_back(player);
  host.StartMission(players, rules.Lifetime[0]);
  for (Alliance* alliance : {&first, &second}) Enlist(*alliance, host, star, rules.Lifetime[0]);
}

void WhiteStars::Enlist(Alliance& alliance, const HostedSystem& host, const LogicSolarSystem& star, int lifetime) {
  LogicStarManager& war = alliance.Data.CurrentWhiteStar;
  war.Searching = false;
  war.CurrentStarId = host.Id;
  war.CurrentStarSupernovaTimestamp = LogicTime::GetFutureTimestamp(lifetime);
  const auto& chosen = alliance.Data.Server_MembersParticipatingInWSSearch;
  for (const LogicAllianceMember& member : alliance.Data.m_lstMembers) {
    Player& player = *m_server.FindPlayer(member.PlayerInfo.PlayerID);
    if (FindWar(player) != 0) continue;  // since the search, another star has begun with him
    LogicPlayerWhiteStarInfo& info = player.Data.WhiteStarInfo.emplace();
    info.AllianceID = alliance.Data.m_header.m_allianceId;
    info.StarID = host.Id;
    info.StarName = star.m_star->m_customName;
    info.SupernovaTimestamp = war.CurrentStarSupernovaTimestamp;
    info.ParticipationStatus = !std::ranges::count(chosen, member);
    player.Push();
  }
  alliance.Refresh();
  LogicStreamEntry entry;
  entry.EntryType = LogicStreamEntry::AlliancePvPMatchingComplete;
  alliance.Tell(entry);
  TellAll(alliance);
}

void WhiteStars::OnShipGone(const HostedSystem& host, const LogicCapitalShip& ship, bool isLost) {
  Player* owner = m_server.FindPlayer(ship.OwnerPlayerId);
  if (!owner || !owner->Data.WhiteStarInfo || owner->Data.WhiteStarInfo->StarID != host.Id) return;
  LogicPlayerWhiteStarInfo& info = *owner->Data.WhiteStarInfo;
  const LogicGlobals& g = Globals();
  const bool isBattleship = ship.m_data == LogicDataTables::Instance->GetBattleship();
  const int wait = isBattleship ? (isLost ? g.WSLostBSTimeCooldown : g.WSJumpBSTimeCooldown)
                                : (isLost ? g.WSLostOtherTimeCooldown : g.WSJumpOtherTimeCooldown);
  (isBattleship ? info.NextBsAllowedTimestamp : info.NextOtherAllowedTimestamp) = LogicTime::GetFutureTimestamp(wait);
  int& sent = isBattleship ? info.BattleshipsSent : info.OthershipsSent;
  if (isLost && sent > 0) --sent;  // who jumps home has been counted by his order
  owner->Push();
}

void WhiteStars::OnRelicWon(int64_t allianceId) {
  Alliance* alliance = m_server.FindAlliance(allianceId);
  if (!alliance) return;
  LogicAllianceHeader& header = alliance->Data.m_header;
  ++header.m_numRelics;
  const auto& levels = LogicDataTables::Instance->m_lstAllianceLevels;
  const size_t next = size_t(header.AllianceLevel) + 1;
  if (next >= levels.size() || header.m_numRelics < levels[next].RelicsRequired) return;
  header.AllianceLevel = int(next);
  alliance->Refresh();
  LogicStreamEntry entry;
  entry.EntryType = LogicStreamEntry::AllianceLevelUp;
  entry.IntParam = header.AllianceLevel;
  alliance->Tell(entry);
}

// The end

void WhiteStars::OnSupernova(HostedSystem& host, LogicSolarSystem& star) {
  const LogicWhiteStarMissionStats& stats = *star.WhiteStarStats;
  LogicWhiteStarHistoricResult result;
  result.Alliance1 = stats.Alliance1;
  result.Alliance2 = stats.Alliance2;
  result.Score1 = stats.Score1;
  result.Score2 = stats.Score2;
  result.ReplayID = host.Id;
  result.ReplayVersion = star.RecordedReplay->ReplayVersion;
  result.Timestamp = LogicTime::GetCurrentTimestamp();
  for (int side = 0; side < 2; ++side) {
    PayFighters(result, stats.SizeBucket);
    if (Alliance* alliance = m_server.FindAlliance(result.Alliance1.m_allianceId)) Remember(*alliance, result);
    std::swap(result.Alliance1, result.Alliance2);
    std::swap(result.Score1, result.Score2);
  }
}

/// The influence that changes hands: more when the weaker side has won.
static int GetInfluenceAtStake(int winnersInfluence, int losersInfluence) {
  const LogicGlobals& g = Globals();
  const int range = std::max(g.WSMaxInfluenceDiff, 1);
  const int64_t upset = std::clamp(losersInfluence - winnersInfluence, -range, range) + range;
  return g.WSMinInfluenceGain + int((g.WSMaxInfluenceGain - g.WSMinInfluenceGain) * upset / (2 * range));
}

/// Once each, whether they are still in the alliance or not.
void WhiteStars::PayFighters(const LogicWhiteStarHistoricResult& result, int sizeBucket) {
  const LogicGlobals& g = Globals();
  const int ownInfluence = result.Alliance1.m_alliancePoints, rivalsInfluence = result.Alliance2.m_alliancePoints;
  const bool isWon = result.Score1 > result.Score2, isLost = result.Score1 < result.Score2;
  const int factor = g.WSRewardFactorPerBucket[size_t(sizeBucket)];
  const int credits = (isWon ? g.WSCRRewardsMax : g.WSCRRewardsMin)[0] * factor / 100;
  const int hydrogen = (isWon ? g.WSHYRewardsMax : g.WSHYRewardsMin)[0] * factor / 100;
  const int influence = isWon    ? GetInfluenceAtStake(ownInfluence, rivalsInfluence)
                        : isLost ? -GetInfluenceAtStake(rivalsInfluence, ownInfluence)
                                 : 0;
  for (Player* player : m_server.GetPlayers()) {
    LogicHumanPlayer& data = player->Data;
    auto& info = data.WhiteStarInfo;
    if (!info || info->StarID != result.ReplayID || info->AllianceID != result.Alliance1.m_allianceId) continue;
    info->StarID = 0;
    player->Push();
    if (info->ParticipationStatus != 0) continue;
    player->Reward(credits, hydrogen);
    Inbox::SendNumbers(*player,
                       isWon    ? "TID_INBOX_WHITE_STAR_WON"
                       : isLost ? "TID_INBOX_WHITE_STAR_LOST"
                                : "TID_INBOX_WHITE_STAR_DRAWN",
                       Text(result.Score1, "!", result.Score2, "!", credits, "!", hydrogen));
    data.AchievementManager.RefreshAchievementProgress(UnlockType::WSMatches, 1);
    data.AchievementManager.RefreshAchievementProgress(UnlockType::WSRewards, credits);
    player->ChangeInfluence(influence);
  }
}

void WhiteStars::Remember(Alliance& alliance, const LogicWhiteStarHistoricResult& result) {
  LogicAlliance& data = alliance.Data;
  ++(result.Score1 > result.Score2 ? data.WSWins : result.Score1 < result.Score2 ? data.WSLosses : data.WSDraws);
  auto& history = data.WhiteStarHistoricResults;  // the newest comes last
  history.push_back(result);
  if (history.size() > LogicAlliance::MaxWhiteStarHistoricEntries) history.erase(history.begin());
  data.CurrentWhiteStar.LastStarId = std::exchange(data.CurrentWhiteStar.CurrentStarId, 0);
  alliance.Refresh();
  TellAll(alliance);
}
