#pragma once

#include "net/messages/message.h"

struct LogicMessageGlobalChat : Request<10008> {
  std::string m_chatLine;
  void Io(Wire& a) override { a.Line(m_chatLine); }
  bool ValidateParameters(const LogicHumanPlayer&) override;
};

/// For all who look at the system that the sender looks at.
struct LogicMessageSendSolarSystemChatLine : Request<10011> {
  std::string m_chatLine;
  void Io(Wire& a) override { a.Line(m_chatLine); }
  bool ValidateParameters(const LogicHumanPlayer&) override;
};

struct LogicMessageAskForLeaderboards : Request<10018> {
  bool IsAllianceLeaderboards = false;
  int Mode = 0;  // players: 0 all, 2 ships of white stars, 3 blue stars; alliances: 0 to 2 as their dialog counts
  void Io(Wire& a) override { a(IsAllianceLeaderboards, Mode); }
};

/// The whole inbox was seen.
struct LogicMessageMarkEventsAsRead : Request<10020> {};

struct LogicMessageRespondToDiplomacyRequest : Request<10021> {
  int64_t requestingPlayerId = 0;  // or the asked one, whose request the player takes back
  bool response = false;
  uint8_t buildingIndex = 255;  // of the diplomacy building that answers
  void Io(Wire& a) override { a(requestingPlayerId, response, buildingIndex); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageRequestDiplomacyContact : Request<10022> {
  int64_t targetPlayerId = 0;
  uint8_t buildingIndex = 0;  // of the diplomacy building that asks
  void Io(Wire& a) override { a(targetPlayerId, buildingIndex); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageSendAllianceChatLine : Request<10030> {
  std::string m_chatLine;
  void Io(Wire& a) override { a.Line(m_chatLine); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

/// Deletes the message of the inbox that these three name.
struct LogicMessageDeleteEvent : Request<10032> {
  int eventType = 0, objectId = 0, timestamp = 0;
  void Io(Wire& a) override { a(eventType, objectId, timestamp); }
};

struct LogicMessageRemoveDiplomacyContact : Request<10035> {
  int64_t targetPlayerId = 0;
  void Io(Wire& a) override { a(targetPlayerId); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageAskForPlayerInfo : Request<10039> {
  int64_t PlayerId = 0;
  void Io(Wire& a) override { a(PlayerId); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return PlayerId != 0; }
};

struct LogicMessageConfirmOfflineReportSeen : Request<10050> {};

struct LogicMessageAskForRecommendedDiplomacyPlayers : Request<10053> {
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicReportPlayerMessage : Request<10056> {
  int64_t PlayerToReport = 0;
  std::string Description;
  void Io(Wire& a) override { a(PlayerToReport, Description); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return PlayerToReport != 0; }
};

struct LogicMessageConnectToGlobalChat : Request<10061> {};
