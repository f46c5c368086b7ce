#include "logic/core/datatables.h"
#include "server/gameserver.h"
#include "server/handlers.h"
#include "server/inbox.h"

// Alliances: who founds, finds, joins and leaves them, and what a rank allows. Messages about a member have passed a
// check that their sender has an alliance and a rank, but not whom they are about.

using Info = LogicMessageSimpleInfo;

static Alliance& GetOwn(Player& player) { return *player.Server.FindAlliance(player.Data.AllianceId); }

static LogicInboxMessage MakeLetter(LogicInboxMessage::InboxMessageType type, const std::string& text) {
  LogicInboxMessage letter;
  letter.MessageType = type;
  letter.StringParam = text;
  return letter;
}

/// Letters part two names by a mark. One that stands in a name itself is written in full width.
static std::string Widen(std::string name, char mark, std::string_view wideMark) {
  for (size_t at; (at = name.find(mark)) != name.npos;) name.replace(at, 1, wideMark);
  return name;
}

// Name, badge and rules

static void SetUp(Alliance& alliance, const LogicAllianceHeader& header, int joinType, int region, int minInfluence) {
  LogicAlliance& data = alliance.Data;
  data.m_header.m_allianceName = header.m_allianceName;
  data.m_header.m_badge = header.m_badge;
  data.JoinType = LogicAlliance::AllianceJoinType(std::clamp(joinType, 0, 2));
  data.AllianceRegion = region;
  data.MinInfluenceToJoin = minInfluence;
}

/// Crystals buy what is missing. Unlike an order it may cost more than his storage holds.
static bool PayForAlliance(LogicHumanPlayer& player) {
  LogicEconomyManager& economy = player.EconomyManager;
  const int price = Globals().CorporationCreationCost, credits = std::min(price, economy.GetStoredBC());
  return player.SpendPremiumCurrencyAmount(Globals().GetNumPremiumCurrencyForBC(price - credits)) &&
         economy.SpendBC(credits);
}

static void Handle(Player& player, LogicMessageCreateAlliance& m) {
  if (!PayForAlliance(player.Data)) return;
  Alliance& alliance = player.Server.AddAlliance();
  SetUp(alliance, m.AllianceToCreate, m.JoinType, m.Region, m.MinInfluence);
  alliance.Data.m_description = m.Description;
  alliance.Add(player, AllianceMemberRole::Leader);
}

static void Handle(Player& player, LogicMessageEditAlliance& m) {
  Alliance& alliance = GetOwn(player);
  SetUp(alliance, m.AllianceEditInfo, m.NewJoinType, m.Region, m.MinInfluence);
  if (m.NewDescription) alliance.Data.m_description = *m.NewDescription;
  alliance.Refresh();
  alliance.Tell(LogicStreamEntry::AllianceSettingsChanged, player);
}

static void Handle(Player& player, LogicMessageAskForAllianceInfo& m) {
  if (Alliance* alliance = player.Server.FindAlliance(m.AllianceId)) return alliance->ShowTo({&player});
  LogicMessageAllianceInfo nothing;
  nothing.AllianceId = m.AllianceId;
  nothing.AllianceData = LogicAlliance().SaveToFB();
  player.Send(std::move(nothing));
}

// Search

/// The strongest of those that pass a test.
static std::vector<LogicAllianceHeader> FindAlliances(GameServer& server, int region, int maxResults, auto&& isWanted) {
  std::vector<LogicAllianceHeader> found;
  for (Alliance* alliance : server.GetAlliances()) {
    alliance->Refresh();
    if ((region < 0 || alliance->Data.AllianceRegion == region) && isWanted(*alliance))
      found.push_back(alliance->Data.m_header);
  }
  std::ranges::stable_sort(found, std::greater(), &LogicAllianceHeader::m_alliancePoints);
  found.resize(std::min(found.size(), size_t(maxResults)));
  return found;
}

/// Those that he could join today.
static void Handle(Player& player, LogicMessageAskForRecommendedAlliances& m) {
  LogicMessageRecommendedAlliances answer;
  answer.RecommendedAlliances =
      FindAlliances(player.Server, m.Region, Globals().NumRecommendedAlliances, [&](const Alliance& alliance) {
        return alliance.HasRoomFor(player) && alliance.Data.JoinType != LogicAlliance::AllianceJoinType::InviteOnly &&
               alliance.Data.MinInfluenceToJoin <= player.Data.InfluencePoints &&
               alliance.Data.m_header.m_allianceId != player.Data.AllianceId;
      });
  player.Send(std::move(answer));
}

static std::string ToLower(std::string text) {
  for (char& c : text)
    if ('A' <= c && c <= 'Z') c = char(c - 'A' + 'a');
  return text;
}

static void Handle(Player& player, LogicMessageSearchForAlliance& m) {
  const std::string term = ToLower(m.SearchTerm);
  const int maxInfluence = m.MaxInfluence < Globals().CorpSearchInfluenceMax ? m.MaxInfluence : INT_MAX;
  LogicMessageAlliancesSearchResponse answer;
  answer.SearchResults =
      FindAlliances(player.Server, m.Region, Globals().MaxAllianceSearchResults, [&](const Alliance& alliance) {
        const LogicAllianceHeader& header = alliance.Data.m_header;
        return ToLower(header.m_allianceName).find(term) != term.npos && header.m_numMembers >= m.MinMembers &&
               header.m_numMembers <= m.MaxMembers && header.m_alliancePoints >= m.MinInfluence &&
               header.m_alliancePoints <= maxInfluence;
      });
  player.Send(std::move(answer));
}

// Requests to join

static void Apply(Player& player, Alliance& alliance) {
  player.Notify(Info::AllianceJoinRequestSent);
  if (alliance.FindRequest([&](const auto& entry) { return entry.sender->PlayerID == player.Data.Id; })) return;
  LogicStreamEntry request;
  request.EntryType = LogicStreamEntry::AllianceRequestJoin;
  request.sender = player.Data.CreateNewPlayerInfo();
  request.IntParam = Alliance::Waiting;
  alliance.Tell(request);
}

static void Handle(Player& player, LogicMessageJoinAlliance& m) {
  using JoinType = LogicAlliance::AllianceJoinType;
  Alliance* alliance = player.Server.FindAlliance(m.AllianceId);
  const auto refuse = [&](int reason) { player.Notify(reason, true); };
  if (!alliance) return refuse(Info::CannotJoinAlliance_InternalServerError);
  if (!alliance->HasRoomFor(player)) return refuse(Info::CannotJoinAlliance_Full);
  if (alliance->Data.JoinType == JoinType::InviteOnly) return refuse(Info::CannotJoinAlliance_AllianceIsInviteOnly);
  if (player.Data.InfluencePoints < alliance->Data.MinInfluenceToJoin)
    return refuse(Info::CannotJoinAlliance_InfluenceTooLow);
  if (alliance->Data.JoinType == JoinType::ApplyToJoin) return Apply(player, *alliance);
  alliance->Add(player, AllianceMemberRole::Member);
}

static void Handle(Player& player, LogicMessageRespondToAllianceJoinRequest& m) {
  Alliance& alliance = GetOwn(player);
  const LogicStreamEntry* request = alliance.FindRequest([&](const auto& entry) { return entry.ID == m.RequestID; });
  Player* applicant = request ? player.Server.FindPlayer(request->sender->PlayerID) : nullptr;
  if (!applicant) return;
  const bool isMember = applicant->Data.AllianceId == player.Data.AllianceId;  // as in worlds of older servers
  const auto answer = isMember                           ? Alliance::Accepted
                      : !m.Response                      ? Alliance::Refused
                      : applicant->Data.AllianceId != 0  ? Alliance::JoinedAnother
                      : !alliance.HasRoomFor(*applicant) ? Alliance::WasFull
                                                         : Alliance::Accepted;
  alliance.AnswerRequest(*request, answer, player.Data.Name);
  if (answer == Alliance::Accepted && !isMember) alliance.Add(*applicant, AllianceMemberRole::Member);
}

// Invitations

static void Tell(Player& player, const char* textId, bool isError, const std::string& param = "") {
  LogicMessageSimpleInfo notice;
  notice.SimpleInfoType = Info::CustomTID;
  notice.TID = textId;
  notice.Param = param;
  notice.IsError = isError;
  player.Send(std::move(notice));
}

static bool HasInvitation(const Player& guest, const Alliance& alliance) {
  return std::ranges::any_of(guest.Data.InboxManager.m_messagesList, [&](const LogicInboxMessage& letter) {
    return Inbox::IsInvitation(letter, alliance.Data.m_header.m_allianceId);
  });
}

static void Handle(Player& player, LogicMessageSendAllianceInvite& m) {
  constexpr size_t mostInvites = 50;
  Alliance& alliance = GetOwn(player);
  Player* guest = player.Server.FindPlayer(m.InvitedPlayerId);
  std::vector<int64_t>& invited = alliance.Data.Server_PendingInvites;
  if (!guest || guest->Data.AllianceId == player.Data.AllianceId) return;
  if (guest->Data.AllianceId != 0) return Tell(player, "TID_CHAT_REQUEST_FAIL_PLAYER_JOINED_ANOTHER", true);
  Tell(player, "TID_HUD_MSG_CORP_INVITED", false, guest->Data.Name);
  std::erase(invited, m.InvitedPlayerId);
  invited.push_back(m.InvitedPlayerId);
  if (invited.size() > mostInvites) invited.erase(invited.begin());
  if (HasInvitation(*guest, alliance)) return;
  LogicInboxMessage letter =
      MakeLetter(LogicInboxMessage::InboxMessageType::ALLIANCE_INVITE,
                 Text(Widen(player.Data.Name, '|', "｜"), "|&|", alliance.Data.m_header.m_allianceName));
  letter.LongParam = alliance.Data.m_header.m_allianceId;
  Inbox::Send(*guest, letter);
}

/// Who is invited may come whatever the others have to go through.
static void Handle(Player& player, LogicMessageAcceptAllianceInvite& m) {
  Alliance* alliance = player.Server.FindAlliance(m.AllianceID);
  if (!alliance) return Tell(player, "TID_CORP_ENDED", true);
  if (!std::ranges::count(alliance->Data.Server_PendingInvites, player.Data.Id))
    return player.Notify(Info::CannotJoinAlliance_InternalServerError, true);
  if (!alliance->HasRoomFor(player)) return player.Notify(Info::CannotJoinAlliance_Full, true);
  alliance->Add(player, AllianceMemberRole::Member);
}

// Who goes, and who rises

static void Handle(Player& player, LogicMessageLeaveAlliance&) {
  Alliance& alliance = GetOwn(player);
  player.Server.m_whiteStars.CancelWithout(player, player);
  alliance.Remove(player);
  if (alliance.Data.m_lstMembers.empty()) player.Server.EndAlliance(alliance);
  else alliance.Tell(LogicStreamEntry::AllianceLeft, player);
}

static void Handle(Player& player, LogicMessageKickAllianceMember& m) {
  Alliance& alliance = GetOwn(player);
  const LogicAllianceMember* member = alliance.FindMember(m.TargetPlayerId);
  if (!member || !LogicAllianceMember::CanKick(player.Data.AllianceRole, member->Role)) return;
  Player& target = *player.Server.FindPlayer(m.TargetPlayerId);
  player.Server.m_whiteStars.CancelWithout(target, player);
  alliance.Remove(target);
  alliance.Tell(LogicStreamEntry::AllianceMemberKicked, player, target.Data.Name);
  Inbox::Send(target, MakeLetter(LogicInboxMessage::InboxMessageType::KICKED_FROM_ALLIANCE,
                                 Text(Widen(alliance.Data.m_header.m_allianceName, '@', "＠"), "@",
                                      Widen(player.Data.Name, '@', "＠"))));
}

/// By one rank. A leader can only make another one by taking his place.
static void Handle(Player& player, LogicMessagePromoteOrDemoteAllianceMember& m) {
  const auto isAllowed = m.Promote ? LogicAllianceMember::CanPromote : LogicAllianceMember::CanDemote;
  Alliance& alliance = GetOwn(player);
  LogicAllianceMember* member = alliance.FindMember(m.TargetPlayerId);
  if (!member || !isAllowed(player.Data.AllianceRole, member->Role)) return;
  member->Role = AllianceMemberRole(int(member->Role) + (m.Promote ? -1 : 1));
  if (member->Role == AllianceMemberRole::Leader)
    alliance.FindMember(player.Data.Id)->Role = AllianceMemberRole::CoLeader;
  alliance.Refresh();
  alliance.Tell(m.Promote ? LogicStreamEntry::AllianceMemberPromoted : LogicStreamEntry::AllianceMemberDemoted, player,
                member->PlayerInfo.PlayerName);
}

static void Handle(Player& player, LogicMessageSendAllianceInboxMessage& m) {
  LogicInboxMessage letter = MakeLetter(LogicInboxMessage::InboxMessageType::INBOXMESSAGE_ALLIANCEMESSAGE, m.Message);
  letter.CustomPlayerInfo = player.Data.CreateNewPlayerInfo();
  for (Player* member : GetOwn(player).GetPlayers()) Inbox::Send(*member, letter);
}

static const Topic s_topic(HandleMessage<Player>);
