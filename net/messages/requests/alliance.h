/*
 * Defines the requests by which a player founds, joins, runs, searches and leaves alliances. Io
 * names the fields in the order in which they travel, and the same call serves reading and
 * writing, so a change to that order or to a field's type changes the format for both ends.
 * ValidateParameters then judges the filled fields, in part against the sending player's alliance
 * and role.
 */
#pragma once

#include "logic/players/alliance/allianceheader.h"
#include "net/messages/message.h"

struct LogicRegionData;

struct LogicMessageCreateAlliance : Request<10004> {
  LogicAllianceHeader AllianceToCreate;
  std::string Description;
  uint8_t JoinType = 0;
  int Region = 0;  // row
  int MinInfluence = 0;
  void Io(Wire& a) override { a(AllianceToCreate, Description, JoinType, Region, MinInfluence); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageJoinAlliance : Request<10005> {
  int64_t AllianceId = 0;
  void Io(Wire& a) override { a(AllianceId); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

// Needs no fields: the alliance to leave is the one the player is in.
struct LogicMessageLeaveAlliance : Request<10006> {
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageAskForAllianceInfo : Request<10028> {
  int64_t AllianceId = 0;
  void Io(Wire& a) override { a(AllianceId); }
  // Zero, the default, passes; only negative ids are refused.
  bool ValidateParameters(const LogicHumanPlayer&) override { return AllianceId >= 0; }
};

struct LogicMessageAskForRecommendedAlliances : Request<10029> {
  int Region = -1;  // row, -1 = any
  void Io(Wire& a) override { a(Region); }
  bool ValidateParameters(const LogicHumanPlayer&) override;
};

struct LogicMessagePromoteOrDemoteAllianceMember : Request<10040> {
  int64_t TargetPlayerId = 0;
  // False demotes, so one request serves both directions.
  bool Promote = false;
  void Io(Wire& a) override { a(TargetPlayerId, Promote); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageEditAlliance : Request<10041> {
  LogicAllianceHeader AllianceEditInfo;
  // Optional, so that a request without a new text can be told from one that sends an empty text.
  std::optional<std::string> NewDescription;
  uint8_t NewJoinType = 0;
  int Region = 0;  // row
  int MinInfluence = 0;
  void Io(Wire& a) override { a(AllianceEditInfo, NewDescription, NewJoinType, Region, MinInfluence); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageRespondToAllianceJoinRequest : Request<10045> {
  int64_t RequestID = 0;  // of the alliance stream's entry
  bool Response = false;
  void Io(Wire& a) override { a(RequestID, Response); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageKickAllianceMember : Request<10048> {
  int64_t TargetPlayerId = 0;
  void Io(Wire& a) override { a(TargetPlayerId); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageSetLastAllianceStreamEntrySeen : Request<10049> {
  int64_t LastStreamEntryId = 0;
  void Io(Wire& a) override { a(LastStreamEntryId); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return LastStreamEntryId >= 0; }
};

/// Writes into the inbox of every member.
struct LogicMessageSendAllianceInboxMessage : Request<10062> {
  // Must not be empty, and the sender's role must allow such messages.
  std::string Message;
  void Io(Wire& a) override { a(Message); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageSendAllianceInvite : Request<10071> {
  // The default 0 is refused, so the sender has to fill this in.
  int64_t InvitedPlayerId = 0;
  void Io(Wire& a) override { a(InvitedPlayerId); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageAcceptAllianceInvite : Request<10072> {
  int64_t AllianceID = 0;
  void Io(Wire& a) override { a(AllianceID); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageSearchForAlliance : Request<10074> {
  std::string SearchTerm;
  int Region = -1;  // row, -1 = any
  // The sender has to set these bounds: IsValid refuses the default MinMembers of 0, and each
  // maximum has an upper limit there.
  int MinMembers = 0, MaxMembers = 0, MinInfluence = 0, MaxInfluence = 0;
  void Io(Wire& a) override { a(SearchTerm, Region, MinMembers, MaxMembers, MinInfluence, MaxInfluence); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return IsValid(); }
  // Needs no player, so it can be called wherever only the search itself is at hand.
  bool IsValid() const;
};
