#pragma once

#include "logic/players/alliance/allianceheader.h"
#include "logic/players/records.h"
#include "net/messages/message.h"

/// One line of a chat, or an event that an alliance reads there.
struct LogicStreamEntry {
  enum StreamEntryType {
    ChatLine = 0,
    AllianceJoin = 100,
    AllianceLeft,
    AllianceRequestJoin,  // IntParam: 0 waits, 1 accepted, 2 refused, 3 was full, 4 joined another
    AllianceMemberPromoted,
    AllianceMemberDemoted,
    AllianceMemberKicked,
    AllianceRequestHelp,
    AllianceSettingsChanged,
    AllianceRequestCitadel,
    AlliancePvPMatchEnteredQueue,
    AlliancePvPMatchingComplete,
    StarSystemViewShare,  // LongParam: system, StringParam: view
    RedStarSearch,        // IntParam: level and players, StringParam: state and its end or score, LongParam: star
    ShareRedStarReplay,   // LongParam: system
    Ping,                 // LongParam: position
    AlliancePvPMatchCancelled,
    AllianceLevelUp,  // IntParam: the new level, from 0
  };
  std::optional<LogicPlayerInfo> sender = LogicPlayerInfo();
  std::string entryLine;
  DateTime dateSent;
  int EntryType = ChatLine;
  int IntParam = -1;
  std::string StringParam;
  int64_t LongParam = -1;
  int64_t ID = 0;  // rises within a stream
  uint8_t Channel = 0;
  void Io(Wire& a);
};

struct LogicMessageSolarSystemChatEntries : MessageOfType<20002> {
  int64_t m_solarSystemId = 0;
  std::vector<LogicStreamEntry> m_lstChatEntries;
  bool ShowPing = false;  // pings among them are new and flash on the map
  void Io(Wire& a) override { a(m_solarSystemId, m_lstChatEntries, ShowPing); }
};

struct LogicMessageGlobalChatEntries : MessageOfType<20006> {
  std::vector<LogicStreamEntry> m_lstChatEntries;
  void Io(Wire& a) override { a(m_lstChatEntries); }
};

struct LogicMessageAllianceChatEntries : MessageOfType<20016> {
  std::vector<LogicStreamEntry> m_lstChatEntries;
  void Io(Wire& a) override { a(m_lstChatEntries); }
};

/// What is known of the players with whom there is or may be a link.
struct LogicMessageUpdateDiplomacyPlayerInfos : MessageOfType<20012> {
  std::map<int64_t, LogicPlayerInfo> m_lstPlayerInfos;
  void Io(Wire& a) override { a(m_lstPlayerInfos); }
};

struct LogicMessageAllianceInfo : MessageOfType<20014> {
  int64_t AllianceId = 0;
  std::vector<uint8_t> AllianceData;  // a save buffer
  void Io(Wire& a) override { a(AllianceId, AllianceData); }
};

struct LogicMessageRecommendedAlliances : MessageOfType<20015> {
  std::vector<LogicAllianceHeader> RecommendedAlliances;
  void Io(Wire& a) override { IoShortList(a, RecommendedAlliances); }
};

struct LogicMessageAlliancesSearchResponse : MessageOfType<20034> {
  std::vector<LogicAllianceHeader> SearchResults;
  void Io(Wire& a) override { IoShortList(a, SearchResults); }
};

struct LogicMessagePlayerInfoResponse : MessageOfType<20022> {
  LogicPlayerInfo PlayerInfoResponse;
  std::map<int, int> AchievementStatus;  // row -> unlocked level
  void Io(Wire& a) override { a(PlayerInfoResponse, AchievementStatus); }
};

struct LogicMessageRecommendedPlayersForDiplomacyList : MessageOfType<20029> {
  std::vector<LogicPlayerInfo> RecommendedDiplomacyPlayerList;
  void Io(Wire& a) override { a(RecommendedDiplomacyPlayerList); }
};
