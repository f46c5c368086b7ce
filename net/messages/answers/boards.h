#pragma once

#include "logic/players/alliance/alliance.h"
#include "net/messages/message.h"

struct LogicMessagePlayerLeaderboardsList : MessageOfType<20010> {
  uint8_t LDBType = 0;  // 0 = by influence, else by blue stars, for which the last three count
  std::vector<LogicPlayerLeaderboardEntry> LeaderboardEntries;
  int BSSeason = 0, BSEndTime = 0;
  std::vector<int> BSRewardParams;
  void Io(Wire& a) override { a(LDBType, LeaderboardEntries, BSSeason, BSEndTime, BSRewardParams); }
};

/// The event of private red stars.
struct PrivateRSEventData {
  int timeUntilEventStarts = 0, timeUntilEventEnds = 0;
  int eventVersion = 0;
  std::vector<int> topBrackets, crRewards;  // ranks that end a bracket, credits for each
  void Io(Wire& a) { a(timeUntilEventStarts, timeUntilEventEnds, eventVersion, topBrackets, crRewards); }
};

struct LogicMessageAllianceLeaderboardsList : MessageOfType<20027> {
  std::vector<LogicAllianceLeaderboardEntry> LeaderboardEntries;
  int Mode = 0;  // 1 by relics, 2 by score of red stars, else by influence
  int TimeUntilEventEnd = 0;
  std::optional<PrivateRSEventData> prsData;
  void Io(Wire& a) override { a(LeaderboardEntries, Mode, TimeUntilEventEnd, prsData); }
};

struct LogicMessageShipLeaderboardsList : MessageOfType<20038> {
  std::vector<LogicShipInfo> LeaderboardEntries;
  int SecondsRemainingTillSeasonEnd = 0;
  void Io(Wire& a) override { a(LeaderboardEntries, SecondsRemainingTillSeasonEnd); }
};
