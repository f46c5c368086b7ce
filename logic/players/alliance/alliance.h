/*
 * Describes an alliance, its members and its line on the leaderboard. The permission checks are
 * static and take only roles, so they can be asked without a member at hand; they rely on a
 * smaller role value being a higher rank. An alliance holds its members, its current white star
 * and the results of past ones, and goes to and from bytes as a whole.
 */
#pragma once

#include <span>

#include "logic/missions/starmanager.h"
#include "logic/missions/whitestar.h"
#include "logic/players/records.h"

/// A player in an alliance, and what his rank allows.
struct LogicAllianceMember {
  LogicPlayerInfo PlayerInfo;
  // Starts at the highest rank, so code that adds an ordinary member must set the role.
  AllianceMemberRole Role = AllianceMemberRole::Leader;
  bool ParticipatesInCurrentWhiteStar = false;
  // Goes into the save but not over the wire, so a member read through Io keeps the score it had.
  int WSScore = 0;

  static bool CanPromote(AllianceMemberRole promoter, AllianceMemberRole target);
  static bool CanDemote(AllianceMemberRole demoter, AllianceMemberRole target);
  // Needs a strictly higher rank, so nobody can kick an equal or himself.
  static bool CanKick(AllianceMemberRole kicker, AllianceMemberRole target) { return kicker < target; }
  static bool CanEditAllianceSettings(AllianceMemberRole role) { return role <= AllianceMemberRole::CoLeader; }
  static bool CanSendAllianceMessages(AllianceMemberRole role) { return role <= AllianceMemberRole::CoLeader; }
  static bool CanStartWhiteStarSearch(AllianceMemberRole role) { return role <= AllianceMemberRole::CoLeader; }
  static bool CanRespondToJoinRequests(AllianceMemberRole role) { return role <= AllianceMemberRole::Elder; }
  static bool CanInvite(AllianceMemberRole role) { return role <= AllianceMemberRole::Elder; }

  // Compares the player alone. Entries with different roles or scores still match, so a search
  // finds a member after a promotion.
  friend bool operator==(const LogicAllianceMember& a, const LogicAllianceMember& b) {
    return a.PlayerInfo == b.PlayerInfo;
  }
  void Io(Wire& a);
  void Fields(SaveFields& f, struct LogicAllianceMemberSaveDataT& data);
};

/// A line of the alliances' leaderboard.
struct LogicAllianceLeaderboardEntry {
  LogicAllianceHeader AllianceInfo;

  void Io(auto& a) { a(AllianceInfo); }
};

/// An alliance as its members see it.
class LogicAlliance {
 public:
  enum class AllianceJoinType : int8_t { OpenToAll, ApplyToJoin, InviteOnly };

  static constexpr int ALLIANCE_MAX_SAVE_SIZE = 4096;
  static constexpr int MaxWhiteStarHistoricEntries = 10;

  LogicAllianceHeader m_header;
  std::string m_description;
  std::vector<LogicAllianceMember> m_lstMembers;
  int AllianceRegion = 0;

  // Who may join
  AllianceJoinType JoinType = AllianceJoinType::OpenToAll;
  int MinInfluenceToJoin = 0;
  std::vector<int64_t> Server_PendingInvites;

  // White stars
  LogicStarManager CurrentWhiteStar{nullptr};
  // Whole copies of members, so a later change in m_lstMembers does not show here.
  std::vector<LogicAllianceMember> Server_MembersParticipatingInWSSearch;
  std::vector<LogicWhiteStarHistoricResult> WhiteStarHistoricResults;
  int WSWins = 0, WSLosses = 0, WSDraws = 0;

  static int GetNumWhiteStarParticipants(int numEligibleMembers);
  static int ModifyPassiveIncomeAmount(int hourlyCreditIncome, int allianceLevel);

  void LoadFromFB(std::span<const uint8_t> bytes);
  std::vector<uint8_t> SaveToFB();
  void Fields(SaveFields& f, struct LogicAllianceSaveDataT& data);
};
