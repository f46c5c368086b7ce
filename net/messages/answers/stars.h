#pragma once

#include "logic/commands/commands.h"
#include "logic/core/state.h"
#include "logic/players/alliance/alliance.h"
#include "net/messages/message.h"

/// A piece of a replay. All pieces joined are one archive.
struct LogicMessagePartialReplayResponse : MessageOfType<20032> {
  std::vector<uint8_t> CompressedReplayData;
  bool IsFinalChunk = true;
  void Io(Wire& a) override { a(CompressedReplayData, IsFinalChunk); }
};

struct LogicMessageDebugReplayChecksumData : MessageOfType<20033> {
  std::vector<uint8_t> CompressedData;
  void Io(Wire& a) override { a(CompressedData); }
  std::map<int, ChecksumDebugger> GetChecksums() const;  // by tick
};

/// The search of the player's alliance for a white star, and what it has found.
struct LogicMessageWhiteStarStatusUpdate : MessageOfType<20035> {
  int MaxSearchEndTime = -1;  // timestamp, -1 = no search
  int64_t MatchedStarId = 0;
  std::string MatchedStarName;
  int MatchedStarSupernova = 0;  // timestamp
  std::vector<LogicAllianceMember> EligibleMembers;
  void Io(Wire& a) override {
    a(MaxSearchEndTime, MatchedStarId, MatchedStarName, MatchedStarSupernova, EligibleMembers);
  }
};

/// The orders that the player's alliance has given for the future.
struct LogicMessageFutureCommandsForAllianceResponse : MessageOfType<20037> {
  CommandsByTick FutureCommands;
  void Io(Wire& a) override { a(FutureCommands); }
};
