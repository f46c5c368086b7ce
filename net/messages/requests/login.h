#pragma once

#include "logic/core/guid.h"
#include "logic/core/version.h"
#include "net/messages/message.h"

/// Sent when nothing else was for a while.
struct LogicMessageKeepAlive : Request<10000> {};

/// Logs in to an existing account.
struct LogicMessageRequestLogin : Request<10001> {
  int64_t Id = 0;
  Guid Password;
  int VersionMajor = LogicVersion::MAJOR, VersionMinor = LogicVersion::MINOR;
  std::array<uint8_t, 16> overallMD5{};  // of the data files
  std::string locale;
  int64_t SteamID = 0;
  std::vector<uint8_t> SteamTicket;  // of the PC store, in place of id and password
  std::string SteamName;

  void Io(Wire& a) override;
};

/// Makes an account, and a player of this name.
struct LogicMessageRequestNewAccount : Request<10002> {
  std::string requestedName;
  int VersionMajor = LogicVersion::MAJOR, VersionMinor = LogicVersion::MINOR;
  std::string GameCenterId, GooglePlayId;
  std::array<uint8_t, 16> overallMD5{};
  std::string locale;
  uint64_t SteamID = 0;

  void Io(Wire& a) override;
  /// Always true: it mends the name instead.
  bool ValidateParameters(const LogicHumanPlayer&) override;
};

struct LogicMessageClientRequestsDisconnect : Request<10014> {};

struct LogicMessageChangePlayerName : Request<10015> {
  std::string RequestedName;
  void Io(Wire& a) override { a.Line(RequestedName); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return !RequestedName.empty(); }
};

/// Where push messages reach this device.
struct LogicMessageUpdateDevicePushNotificationToken : Request<10025> {
  std::string token;
  void Io(Wire& a) override { a(token); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return !token.empty(); }
};

/// Asks for data files, which are named by the hashes of their names. It needs no player.
struct LogicMessageRequestCsv : MessageOfType<10036> {
  std::vector<int> FilenameHashes;
  void Io(Wire& a) override { a(FilenameHashes); }
};

struct LogicMessageBindGameCenterId : Request<10046> {
  std::string GameCenterId, GameCenterName;
  void Io(Wire& a) override { a(GameCenterId, GameCenterName); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return !GameCenterId.empty(); }
};

struct LogicMessageBindGooglePlayId : Request<10055> {
  std::string GooglePlayId, GooglePlayName, ServerAuthCode;
  void Io(Wire& a) override { a(GooglePlayId, GooglePlayName, ServerAuthCode); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return !GooglePlayId.empty(); }
};

/// Enters the code that another device shows, to play its account on this one.
struct LogicMessageLinkToDeviceWithCode : Request<10058> {
  std::string Code;
  void Io(Wire& a) override { a(Code); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return GetUtf16Length(Code) < 20; }
};

/// Asks for such a code.
struct LogicMessageRequestNewLinkCode : Request<10059> {
  int Platform = -1;  // kind of the device that is to be linked
  void Io(Wire& a) override { a(Platform); }
  bool ValidateParameters(const LogicHumanPlayer&) override { return Platform >= 0 && Platform < 3; }
};

struct LogicMessageUnbindSteam : Request<10085> {};
