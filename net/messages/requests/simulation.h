#pragma once

#include "logic/commands/commands.h"
#include "logic/core/logicmath.h"
#include "logic/core/state.h"
#include "net/messages/message.h"

/// The checksum after a turn, by which the server finds out that the two simulations have parted.
struct LogicMessageValidateClientTurn : Request<10007> {
  int m_lastSubtick = 0, m_checksum = 0;
  int64_t SolarSystemID = 0;
  std::optional<ChecksumDebugger> m_debugInfo;
  void Io(Wire& a) override;
};

struct LogicMessageReturnHome : Request<10009> {};

struct LogicMessageVisitSolarSystem : Request<10012> {
  int64_t id = 0;
  bool isSolarSystemId = false;  // else the home of the player with this id
  void Io(Wire& a) override { a(id, isSolarSystemId); }
};

/// An order for the shown system.
struct LogicMessageAddCommand : Request<10052> {
  CommandRef RequestedCommand;
  void Io(Wire& a) override { IoCommand(a, RequestedCommand); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return RequestedCommand != nullptr; }
};

/// Shows the alliance what the sender looks at.
struct LogicMessageShareStarSystemView : Request<10057> {
  int64_t SolarSystemId = 0;
  std::string EncodedCameraPosZoom, ShareMessage;
  void Io(Wire& a) override {
    a(SolarSystemId, EncodedCameraPosZoom);
    a.Line(ShareMessage);
  }
  bool ValidateParameters(const LogicHumanPlayer&) override;
};

struct LogicMessageAskForReplayData : Request<10063> {
  int64_t SolarSystemId = 0;
  bool IsOngoingWhiteStar = false;  // its mission still runs
  void Io(Wire& a) override { a(SolarSystemId, IsOngoingWhiteStar); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return SolarSystemId != 0; }
};

struct LogicMessageShareReplay : Request<10064> {
  int64_t SSID = 0;
  void Io(Wire& a) override { a(SSID); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

/// Points out a place on the map.
struct LogicMessageSendPing : Request<10073> {
  int64_t StarID = 0;
  LogicVector2 Position;
  std::string Message;
  void Io(Wire& a) override {
    a(StarID, Position);
    a.Line(Message);
  }
  bool ValidateParameters(const LogicHumanPlayer&) override;
};

/// Takes back an order given for the future.
struct LogicMessageRemoveFutureCommand : Request<10078> {
  CommandRef FutureCommand;
  int64_t SolarSystemId = 0;
  void Io(Wire& a) override;
  bool ValidateParameters(const LogicHumanPlayer&) override { return FutureCommand && SolarSystemId != 0; }
};

/// An order for a later tick of a white star.
struct LogicMessageAddFutureCommand : Request<10079> {
  CommandRef FutureCommand;
  int64_t SolarSystemId = 0;
  void Io(Wire& a) override;
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageFutureCommandsForAllianceRequest : Request<10080> {
  int64_t StarSystemId = 0;
  void Io(Wire& a) override { a(StarSystemId); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageSetShipHotkey : Request<10087> {
  int64_t SSID = 0;
  int ObjectId = 0;
  uint8_t Hotkey = 0;
  void Io(Wire& a) override { a(SSID, ObjectId, Hotkey); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return Hotkey < 10; }
};
