#pragma once

#include "logic/commands/commands.h"
#include "logic/players/records.h"
#include "net/messages/message.h"

/// The client may simulate up to here: all commands until then have been sent.
struct LogicMessageCheckpoint : MessageOfType<20000> {
  int m_subtick = 0;
  void Io(Wire& a) override { a(m_subtick); }
};

struct LogicMessageScheduleCommands : MessageOfType<20001> {
  int64_t SolarSystemId = 0;
  std::vector<PendingCommand> m_lstCommandsToSchedule;
  void Io(Wire& a) override { a(SolarSystemId, m_lstCommandsToSchedule); }
};

/// A star system to load and show.
struct LogicMessageSolarSystemData : MessageOfType<20003> {
  int64_t m_solarSystemId = 0;
  bool CallInitFunction = false;
  std::vector<uint8_t> m_solarSystemBinaryCompressed;
  int m_startingSubtick = 0;
  DateTime m_serverTime;
  int OverrideInitialHydrogenAmount = -1;  // -1 = as saved
  int m_numSecondsToFastForward = 0;
  std::optional<std::vector<PendingCommand>> m_lstInitialCommandsToSchedule;
  std::optional<CommandsByTick> ScheduledFutureCommands;
  int StartingTickForConfig = 0;  // up to which a slowed system is caught up
  int FirstTickSubtick = 0;       // when the next tick runs
  void Io(Wire& a) override;
};

/// Some mission has changed. Nobody listens to it.
struct LogicMessageUpdateMissionState : MessageOfType<20004> {
  int m_missionIndex = 0, m_newState = 0;
  std::optional<std::vector<uint8_t>> m_missionData;
  void Io(Wire& a) override { a(m_missionIndex, m_newState, m_missionData); }
};

struct LogicMessageLoginResult : MessageOfType<20005> {
  enum ResultCode : uint8_t {
    Accepted,
    UnknownAccount,
    ClientTooOld,
    ServerError,
    Banned,
    CsvMismatch,
    Maintenance,
    ClientTooNew
  };
  uint8_t m_resultCode = Accepted;
  std::optional<LogicAccount> m_account;  // when accepted
  bool m_newAccount = false;
  std::map<int, std::array<uint8_t, 16>> FilenameHashToMD5Map;  // of the server's data files
  std::string SteamCountry, SteamCurrency;
  void Io(Wire& a) override;

  static std::string_view DEBUG_GetErrorReason(int resultCode);
};

/// All that the local player is and has.
struct LogicMessageFullPlayerUpdate : MessageOfType<20008> {
  int64_t m_playerId = 0;
  int Timestamp = 0;  // the server's clock
  std::vector<uint8_t> m_playerBinary;
  void Io(Wire& a) override { a(m_playerId, Timestamp, m_playerBinary); }
};

/// The server closes the connection.
struct LogicMessageDisconnectForReason : MessageOfType<20009> {
  enum Reason { Inactivity = 2, LoggedInElsewhere = 3, OutOfSync = 4, Maintenance = 7, HeavyLoad = 9 };
  int reason = 0;
  void Io(Wire& a) override { a(reason); }
};

/// A newer copy of a data file.
struct LogicMessageCsvFile : MessageOfType<20020> {
  static constexpr int Utf8 = 65001;
  int codepage = Utf8;
  std::string filename;
  std::vector<uint8_t> data;
  void Io(Wire& a) override { a(codepage, filename, data); }
};

/// A short notice.
struct LogicMessageSimpleInfo : MessageOfType<20023> {
  enum InfoType {
    AllianceJoined,
    AllianceLeft,
    CannotJoinAlliance_Full,
    CannotJoinAlliance_AlreadyInTheAlliance,
    CannotJoinAlliance_AllianceIsInviteOnly,
    CannotJoinAlliance_InternalServerError,
    AllianceJoinRequestSent,
    DiplomacyRequest_SentSuccessfully,
    DiplomacyRequest_OtherPlayersSlotsFull,
    DiplomacyRequest_OtherPlayerInboxFull,
    DiplomacyRequest_AlreadyWaitingForResponse,
    ServerShuttingDownForMaintenance,  // Param: seconds until then, or -1 when there is none any more
    SolarSystemFailedToLoad,
    CannotStartRedStarSearchDuringMaintenance,
    PushNotification,  // TID with Param in its places: one text, or two joined by !!!. Each may be an id
    DeviceLinkCodeNotFound,
    AccountAlreadyLinked,
    MustLoginBeforeAccountLink,
    ErrorGeneratingDeviceCode,
    ShipDesignUpgradeCompleted,
    CustomTID,
    CannotJoinAlliance_InfluenceTooLow,
    BlockingDialog,  // Param: the text, or title and text joined by !!!
  };
  int SimpleInfoType = AllianceJoined;
  std::string Param, TID;
  bool IsError = false;
  void Io(Wire& a) override { a(SimpleInfoType, Param, TID, IsError); }
};

struct LogicMessageShowOfflineReport : MessageOfType<20026> {};
