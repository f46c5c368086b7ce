#pragma once

#include "net/messages/message.h"

// Requests of an administration tool and the server's answers. The game neither sends nor handles any.

struct AdminMessageRequestAuthenticate : MessageOfType<30000> {
  std::string username, password, ip;
  void Io(Wire& a) override { a(username, password, ip); }
};

struct AdminMessagePlayerCommand : MessageOfType<30001> {
  int64_t accountId = 0;
  std::string cmd;
  void Io(Wire& a) override { a(accountId, cmd); }
};

struct AdminMessageSetMaintenanceMode : MessageOfType<30002> {
  bool maintenanceMode = true;
  void Io(Wire& a) override { a(maintenanceMode); }
};

struct AdminMessageRequestServerStatus : MessageOfType<30003> {};

struct AdminMessageSetSolarSystemBinary : MessageOfType<30005> {
  int64_t SolarSystemId = 0;
  std::vector<uint8_t> NewBinaryData;
  void Io(Wire& a) override { a(SolarSystemId, NewBinaryData); }
};

struct AdminMessageSetPlayerBinary : MessageOfType<30006> {
  int64_t PlayerId = 0;
  std::vector<uint8_t> NewPlayerData;
  void Io(Wire& a) override { a(PlayerId, NewPlayerData); }
};

struct AdminMessageShadowBanPlayer : MessageOfType<30007> {
  int64_t PlayerId = 0;
  bool RemoveMessagesOnly = false;
  void Io(Wire& a) override { a(PlayerId, RemoveMessagesOnly); }
};

struct AdminMessageSendCustomInboxMessage : MessageOfType<30008> {
  int64_t PlayerId = 0;
  std::string MessageText;
  void Io(Wire& a) override { a(PlayerId, MessageText); }
};

struct AdminMessageStartGracefulShutdown : MessageOfType<30009> {};

struct AdminMessageSolarSystemCommand : MessageOfType<30010> {
  int64_t SolarSystemId = 0;
  std::string cmd;
  void Io(Wire& a) override { a(SolarSystemId, cmd); }
};

struct AdminMessagerAllianceCommand : MessageOfType<30011> {
  int64_t AllianceId = 0;
  std::string cmd;
  void Io(Wire& a) override { a(AllianceId, cmd); }
};

struct AdminMessageSetServerParam : MessageOfType<30012> {
  std::string cmd;
  void Io(Wire& a) override { a(cmd); }
};

struct AdminMessageSetLiveParamValue : MessageOfType<30013> {
  std::string ParamName, ParamValue;
  void Io(Wire& a) override { a(ParamName, ParamValue); }
};

struct AdminMessageRequestLiveParams : MessageOfType<30014> {};

struct AdminMessageTextResponse : MessageOfType<40000> {
  std::string response;
  int type = 0;
  void Io(Wire& a) override { a(response, type); }
};

struct AdminMessageAuthenticateSuccess : MessageOfType<40001> {
  std::string username;
  void Io(Wire& a) override { a(username); }
};

struct AdminMessageServerStatusResponse : MessageOfType<40002> {
  bool MaintenanceMode = false;
  void Io(Wire& a) override { a(MaintenanceMode); }
};

struct AdminMessageLiveParamsResponse : MessageOfType<40004> {
  std::vector<std::pair<std::string, std::string>> LiveParams;  // names and values
  void Io(Wire& a) override { a(LiveParams); }
};

struct AdminMessageLogicVersion : MessageOfType<40005> {
  int Major = 0, Minor = 0;
  void Io(Wire& a) override { a(Major, Minor); }
};
