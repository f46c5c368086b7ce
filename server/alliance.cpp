#include "server/alliance.h"

#include <ranges>

#include "base/log.h"
#include "logic/core/datatables.h"
#include "logic/players/alliancedata.h"
#include "net/messages/answers/session.h"
#include "server/gameserver.h"
#include "server/inbox.h"
#include "server/steadytime.h"

Alliance::Alliance(GameServer& server, int64_t id) : m_server(server) { Data.m_header.m_allianceId = id; }

std::vector<Player*> Alliance::GetPlayers() const {
  std::vector<Player*> players;
  for (const LogicAllianceMember& member : Data.m_lstMembers)
    players.push_back(m_server.FindPlayer(member.PlayerInfo.PlayerID));
  return players;
}

// Members

LogicAllianceMember* Alliance::FindMember(int64_t playerId) {
  const auto member =
      std::ranges::find(Data.m_lstMembers, playerId, [](const auto& m) { return m.PlayerInfo.PlayerID; });
  return member == Data.m_lstMembers.end() ? nullptr : &*member;
}

bool Alliance::IsOfNatives() const {
  return std::ranges::all_of(Data.m_lstMembers, [](const auto& m) { return Natives::Contains(m.PlayerInfo.PlayerID); });
}

/// Where somebody plays, natives make room for others who do: the last to come goes first. In a white star, and while
/// the alliance searches for one, it counts on them.
Player* Alliance::FindSpareNative() const {
  if (IsOfNatives() || Data.CurrentWhiteStar.Searching) return nullptr;
  for (Player* const member : GetPlayers() | std::views::reverse)
    if (Natives::Contains(member->Data.Id) && m_server.m_whiteStars.FindWar(*member) == 0) return member;
  return nullptr;
}

bool Alliance::HasRoomFor(const Player& player) const {
  return HasRoom() || (!Natives::Contains(player.Data.Id) && FindSpareNative());
}

void Alliance::Enter(Player& player, AllianceMemberRole role) {
  LogicAllianceMember member;
  member.PlayerInfo = player.Data.CreateNewPlayerInfo();
  member.Role = role;
  Data.m_lstMembers.push_back(member);
  // An invitation is used up, however he came.
  std::erase(Data.Server_PendingInvites, player.Data.Id);
  std::erase_if(player.Data.InboxManager.m_messagesList, [this](const LogicInboxMessage& letter) {
    return Inbox::IsInvitation(letter, Data.m_header.m_allianceId);
  });
  player.Data.AllianceId = Data.m_header.m_allianceId;
  player.Data.HasEverJoinedAlliance = true;
  player.Data.LastAllianceStreamEntrySeen = m_stream.GetLastId();  // each alliance counts its own
}

void Alliance::Add(Player& player, AllianceMemberRole role) {
  if (Player* const native = HasRoom() ? nullptr : FindSpareNative()) {
    Remove(*native);
    Tell(LogicStreamEntry::AllianceLeft, *native);
  }
  // He may have asked for it before he came by another way.
  if (const auto* request = FindRequest([&](const auto& entry) { return entry.sender->PlayerID == player.Data.Id; }))
    AnswerRequest(*request, Accepted, Data.m_header.m_allianceName);
  player.CollectIncome();  // without the bonus: he may have applied weeks ago
  Enter(player, role);
  Refresh();
  player.SendUpdate();
  player.Notify(LogicMessageSimpleInfo::AllianceJoined, false, Data.m_header.m_allianceName);
  SendStream(player);
  m_server.m_whiteStars.TellAll(*this);
  Tell(LogicStreamEntry::AllianceJoin, player);
}

/// The highest in rank leads, whether he is there or not. A native only where nobody plays.
static LogicAllianceMember& FindLeader(std::vector<LogicAllianceMember>& members) {
  const auto getOrder = [](const LogicAllianceMember& member) {
    const bool isLeader = member.Role == AllianceMemberRole::Leader;
    return std::tuple(!isLeader, Natives::Contains(member.PlayerInfo.PlayerID), member.Role);
  };
  return *std::ranges::min_element(members, {}, getOrder);
}

void Alliance::Remove(Player& player) {
  player.CollectIncome();  // with the bonus of a member
  m_server.m_missions.LeaveAllies(player);
  std::erase_if(Data.m_lstMembers, [&](const auto& member) { return member.PlayerInfo.PlayerID == player.Data.Id; });
  LogicHumanPlayer& data = player.Data;
  data.AllianceId = 0;
  data.AllianceName.clear();
  data.AllianceRole = AllianceMemberRole::Leader;
  data.AllianceBadge = {};
  data.AllianceLevel = -1;
  // Who has only watched its white star has no side there any more.
  if (data.WhiteStarInfo && data.WhiteStarInfo->ParticipationStatus != 0) data.WhiteStarInfo.reset();
  m_server.RefreshPlayerInfo(player);
  player.SendUpdate();
  player.Notify(LogicMessageSimpleInfo::AllianceLeft);  // clears his page: he must hear no more of the alliance
  if (Data.m_lstMembers.empty()) return;
  LogicAllianceMember& leader = FindLeader(Data.m_lstMembers);
  if (std::exchange(leader.Role, AllianceMemberRole::Leader) != AllianceMemberRole::Leader)
    Tell(LogicStreamEntry::AllianceMemberPromoted, player, leader.PlayerInfo.PlayerName);
  Refresh();
  ShowTo({&player});
  m_server.m_whiteStars.TellAll(*this);
}

/// What a member's influence adds to the alliance's: the more he has, the less of it counts.
static int GetPoints(int influence) {
  const std::vector<int>&from = Globals().CorporationScoreIntervals, &dividers = Globals().CorporationScoreDividers;
  int points = 0;
  for (size_t i = 0; i < from.size(); ++i) {
    const int end = i + 1 < from.size() ? std::min(influence, from[i + 1]) : influence;
    points += std::max(end - from[i], 0) / std::max(dividers[i], 1);
  }
  return points;
}

void Alliance::Refresh() {
  LogicAllianceHeader& header = Data.m_header;
  const int64_t war = Data.CurrentWhiteStar.CurrentStarId;
  header.m_numMembers = uint8_t(Data.m_lstMembers.size());
  header.m_alliancePoints = 0;
  for (LogicAllianceMember& member : Data.m_lstMembers) {
    Player& player = *m_server.FindPlayer(member.PlayerInfo.PlayerID);
    LogicHumanPlayer& data = player.Data;
    const bool isNews = data.AllianceName != header.m_allianceName || data.AllianceRole != member.Role ||
                        data.AllianceBadge != header.m_badge || data.AllianceLevel != header.AllianceLevel;
    data.AllianceName = header.m_allianceName;
    data.AllianceRole = member.Role;
    data.AllianceBadge = header.m_badge;
    data.AllianceLevel = header.AllianceLevel;
    member.PlayerInfo = data.CreateNewPlayerInfo();
    member.ParticipatesInCurrentWhiteStar =
        war != 0 && m_server.m_whiteStars.FindWar(player) == war &&
        data.WhiteStarInfo->AllianceID == header.m_allianceId;  // not for the rivals
    header.m_alliancePoints += GetPoints(data.InfluencePoints);
    if (!isNews) continue;
    player.Push();
    m_server.RefreshPlayerInfo(player);
  }
}

// Lines in the alliance's chat

void Alliance::Tell(LogicStreamEntry entry, int secondsAgo) {
  LogicMessageAllianceChatEntries news;
  news.m_lstChatEntries = {m_stream.Add(std::move(entry), secondsAgo)};
  for (Player* player : GetPlayers()) player->Send(news);
}

void Alliance::Tell(int entryType, const Player& who, const std::string& whom) {
  LogicStreamEntry entry;
  entry.EntryType = entryType;
  entry.sender = who.Data.CreateNewPlayerInfo();
  entry.StringParam = whom;
  Tell(entry);
  ShowSoon();
}

void Alliance::AnswerRequest(LogicStreamEntry request, Answers answer, const std::string& whose) {
  request.IntParam = answer;
  request.StringParam = whose;
  Tell(request);
}

void Alliance::SendStream(Player& player) const {
  LogicMessageAllianceChatEntries history;
  history.m_lstChatEntries = m_server.GetHistory(m_stream);
  player.Send(std::move(history));
}

void Alliance::ShowTo(const std::vector<Player*>& players) {
  if (std::ranges::none_of(players, &Player::Line)) return;
  LogicMessageAllianceInfo record;
  record.AllianceId = Data.m_header.m_allianceId;
  record.AllianceData = Pack();
  for (Player* player : players) player->Send(std::move(record));
}

void Alliance::Update() {
  if (!m_isPageDue || GetSteadyTime() < m_nextPageAt) return;
  m_isPageDue = false;
  m_nextPageAt = GetSteadyTime() + MillisecondsBetweenPages;
  ShowTo(GetPlayers());
}

/// The oldest wars are forgotten when it grows too large.
std::vector<uint8_t> Alliance::Pack() {
  Refresh();
  LogicAlliance shown = Data;
  shown.Server_PendingInvites.clear();
  shown.Server_MembersParticipatingInWSSearch.clear();
  std::vector<uint8_t> bytes = shown.SaveToFB();
  for (auto& wars = shown.WhiteStarHistoricResults;
       bytes.size() > LogicAlliance::ALLIANCE_MAX_SAVE_SIZE && !wars.empty(); bytes = shown.SaveToFB())
    wars.erase(wars.begin());
  if (bytes.size() > LogicAlliance::ALLIANCE_MAX_SAVE_SIZE)
    Warn("alliance ", Data.m_header.m_allianceId, " takes ", bytes.size(), " bytes");
  return bytes;
}

void Alliance::Io(Wire& a) {
  std::vector<uint8_t> save;
  if (!a.IsReading()) save = Data.SaveToFB();
  a(save, m_stream);
  if (a.IsReading()) Data.LoadFromFB(save);
}
