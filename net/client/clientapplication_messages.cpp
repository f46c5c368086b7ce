#include "base/log.h"
#include "logic/commands/commandmanager.h"
#include "logic/core/callbacks.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "net/client/clientapplication.h"
#include "net/messages/messages.h"
#include "net/wire/compression.h"

// What the client does with each message of the server. Most only tell the host.

static LogicCallbacks& Host() { return *LogicCallbacks::Instance; }

// Login

static void Handle(ClientApplication& app, LogicMessageLoginResult& m) {
  if (!m.m_account) return app.OnLoginFailed(m);
  app.IsNewAccount = m.m_newAccount;
  app.OnLoggedIn(*m.m_account);
  if (m.SteamCountry.empty()) return;
  app.SteamCountry = m.SteamCountry;
  app.SteamCurrency = m.SteamCurrency;
}

static void Handle(ClientApplication&, LogicMessageDisconnectForReason& m) {
  Host().onServerConnectionLost(m.reason + 100);
}

static void Handle(ClientApplication& app, LogicMessageCsvFile& m) {
  // Whether files are packed is told by the server's data, which may be what is arriving here.
  if (Compression::IsArchive(m.data)) m.data = Compression::Decompress(m.data);
  if (m.codepage != LogicMessageCsvFile::Utf8) throw DataError(m.filename, " is not in UTF-8");
  Host().SaveCSVFile(m.filename, {m.data.begin(), m.data.end()});
  app.OnCsvDownloaded();
}

static void Handle(ClientApplication& app, LogicMessageGameCenterIdBoundSuccessfully& m) {
  if (app.m_loggedInAccount) app.m_loggedInAccount->GameCenterId = m.GameCenterId;
}

static void Handle(ClientApplication& app, LogicMessageGooglePlayIdBoundSuccessfully& m) {
  if (app.m_loggedInAccount) app.m_loggedInAccount->GooglePlayId = m.GooglePlayId;
}

static void Handle(ClientApplication& app, LogicMessageFoundOtherBoundAccount& m) {
  app.PendingAccount = m.OtherAccountInfo;
  app.PendingAccountXP = m.OtherAccountXP;
  app.PendingAccountName = m.OtherAccountName;
}

static void Handle(ClientApplication&, LogicMessageNotifyClientOfLinkCode& m) {
  Host().OnDeviceLinkCodeReceived(m.Code, m.NumSecondsRemaining);
}

// The star system. It is whole before it takes the place of the old one.

static void Handle(ClientApplication& app, LogicMessageSolarSystemData& m) {
  const auto system = std::make_shared<LogicSolarSystem>(m.m_solarSystemId);
  const std::vector<uint8_t> save = Compression::Decompress(m.m_solarSystemBinaryCompressed);
  system->LoadFromFB(save);
  system->VisitSolarSystem(m.m_startingSubtick);
  if (m.CallInitFunction) system->OnInitialized();
  if (m.OverrideInitialHydrogenAmount != -1) system->CurrentOwnerPlayerHydrogenAmount = m.OverrideInitialHydrogenAmount;
  if (m.m_numSecondsToFastForward > 0) system->FastForwardSystem(m.m_numSecondsToFastForward);
  if (system->m_tickConfig)
    system->CatchUpToTick(m.StartingTickForConfig, m.ScheduledFutureCommands.value_or(CommandsByTick()));
  system->m_nextTickSubtick = m.FirstTickSubtick;

  app.SetLoadedSolarSystem(system);
  const int checkpoint = LogicTime::SubticksPerCheckpoint;
  app.AcknowledgeCheckpointSubtick(m.m_startingSubtick + checkpoint - m.m_startingSubtick % checkpoint);
  Host().ResetSolarSystemChatMessages(*system);
  if (m.m_lstInitialCommandsToSchedule)
    for (const PendingCommand& pending : *m.m_lstInitialCommandsToSchedule)
      system->m_commandManager->ScheduleCommand(pending.cmd, pending.subtick);
  WriteLog(Severity::Information, Text("Received solar system data [system id=", m.m_solarSystemId,
                                       ", compressed size=", m.m_solarSystemBinaryCompressed.size(),
                                       " bytes, decompressed size=", save.size(), " bytes]"));
  Host().OnSolarSystemDataReceived(system);
}

static void Handle(ClientApplication& app, LogicMessageCheckpoint& m) { app.AcknowledgeCheckpointSubtick(m.m_subtick); }

static void Handle(ClientApplication& app, LogicMessageScheduleCommands& m) {
  const auto& system = app.CurrentSolarSystem;
  if (!system || system->SolarSystemID != m.SolarSystemId) return;
  if (app.CurrentTimeMachine && app.OnLiveCommands) return app.OnLiveCommands(m.m_lstCommandsToSchedule);
  for (const PendingCommand& pending : m.m_lstCommandsToSchedule)
    system->m_commandManager->ScheduleCommand(pending.cmd, pending.subtick);
}

static void Handle(ClientApplication&, LogicMessageFutureCommandsForAllianceResponse& m) {
  Host().HandleFutureCommandsList(m);
}

// Replays

static void Handle(ClientApplication& app, LogicMessagePartialReplayResponse& m) {
  auto& pieces = app.ReplayData;
  pieces.insert(pieces.end(), m.CompressedReplayData.begin(), m.CompressedReplayData.end());
  if (!m.IsFinalChunk) return;
  const std::vector<uint8_t> compressed = std::exchange(pieces, {});
  if (compressed.empty()) return Host().OnReplayDataReceived(nullptr, false);
  auto replay = std::make_shared<LogicReplay>();
  try {
    const std::vector<uint8_t> stream = Compression::Decompress(compressed);
    Reader reader(stream);
    replay->Load(reader, false);
  } catch (const std::exception& error) {
    Warn("The replay cannot be read: ", error.what());
    return Host().OnReplayDataReceived(nullptr, true);
  }
  // Under today's rules another fight would come of it.
  if (replay->ReplayVersion != Globals().ReplayVersion) return Host().OnReplayDataReceived(nullptr, false);
  Host().OnReplayDataReceived(replay, false);
}

static void Handle(ClientApplication&, LogicMessageDebugReplayChecksumData& m) {
  Host().OnReplayChecksumsReceived(m.GetChecksums());
}

// The player

static void Handle(ClientApplication& app, LogicMessageFullPlayerUpdate& m) {
  const bool existed = app.m_localPlayer != nullptr;
  const int oldLevel = existed ? app.m_localPlayer->XPManager.GetLevel() : -1;
  LogicTime::Client_SetCurrentTimestamp(m.Timestamp);
  LogicHumanPlayer().LoadFromFB(m.m_playerBinary);  // a damaged one is refused before it has replaced anything
  if (!existed) {
    app.m_localPlayer = std::make_unique<LogicHumanPlayer>();
    app.m_localPlayer->Id = m.m_playerId;
  }
  app.m_localPlayer->LoadFromFB(m.m_playerBinary);
  if (!existed) {
    WriteLog(Severity::Information, Text("Received full player update for ", app.m_localPlayer->Name, " [",
                                         m.m_playerBinary.size(), " bytes]"));
    Host().OnPlayerLoggedIn();
  }
  Host().OnLocalPlayerRefreshed(existed);
  const int level = app.m_localPlayer->XPManager.GetLevel();
  if (existed && level != oldLevel) Host().OnPlayerLevelUp(level);
}

static void Handle(ClientApplication&, LogicMessageSimpleInfo& m) {
  Host().OnSimpleInfoReceived(m.SimpleInfoType, m.Param, m.IsError, m.TID);
}

static void Handle(ClientApplication&, LogicMessageShowOfflineReport&) {
  Host().ShowOfflineReportFromCurrentPlayerData();
}

static void Handle(ClientApplication&, LogicMessageArtifactRewards& m) { Host().OnArtifactAwardsReceived(m); }

static void Handle(ClientApplication&, LogicMessageWhiteStarStatusUpdate& m) {
  Host().OnWhiteStarSearchStatusRetrieved(m);
}

// Chats

static void Handle(ClientApplication& app, LogicMessageSolarSystemChatEntries& m) {
  if (!app.CurrentSolarSystem || app.CurrentSolarSystem->SolarSystemID != m.m_solarSystemId) return;
  for (const LogicStreamEntry& entry : m.m_lstChatEntries) Host().onSolarSystemChatMessageReceived(entry, m.ShowPing);
}

static void Handle(ClientApplication&, LogicMessageAllianceChatEntries& m) {
  for (const LogicStreamEntry& entry : m.m_lstChatEntries) Host().OnAllianceChatReceived(entry);
}

static void Handle(ClientApplication&, LogicMessageGlobalChatEntries& m) {
  Host().onGlobalChatMessagesReceived(m.m_lstChatEntries);
}

// Other players and alliances

static void Handle(ClientApplication& app, LogicMessageUpdateDiplomacyPlayerInfos& m) {
  if (!app.m_localPlayer) return;
  app.m_localPlayer->DiplomacyManager.MergePlayerInfos(m.m_lstPlayerInfos);
  Host().RefreshPlayerInfo();
}

static void Handle(ClientApplication&, LogicMessagePlayerInfoResponse& m) { Host().HandlePlayerInfoResponse(m); }

static void Handle(ClientApplication&, LogicMessageRecommendedPlayersForDiplomacyList& m) {
  Host().OnRecommendedDiplomacyPlayersReceived(m.RecommendedDiplomacyPlayerList);
}

static void Handle(ClientApplication&, LogicMessageAllianceInfo& m) {
  Host().OnAllianceInfoRetrieved(m.AllianceId, m.AllianceData);
}

static void Handle(ClientApplication&, LogicMessageRecommendedAlliances& m) {
  Host().OnRecommendedAlliancesReceived(m.RecommendedAlliances);
}

static void Handle(ClientApplication&, LogicMessageAlliancesSearchResponse& m) {
  Host().OnAllianceSearchResultsRetrieved(m.SearchResults);
}

// Leaderboards

static void Handle(ClientApplication&, LogicMessagePlayerLeaderboardsList& m) {
  Host().ReceivePlayerLeaderboards(m.LeaderboardEntries, m.LDBType, m.BSSeason, m.BSEndTime, m.BSRewardParams);
}

static void Handle(ClientApplication&, LogicMessageAllianceLeaderboardsList& m) {
  Host().ReceiveAllianceLeaderboards(m.LeaderboardEntries, m.Mode, m.TimeUntilEventEnd,
                                     m.prsData ? &*m.prsData : nullptr);
}

static void Handle(ClientApplication&, LogicMessageShipLeaderboardsList& m) {
  Host().ReceiveShipLeaderboards(m.LeaderboardEntries, m.SecondsRemainingTillSeasonEnd);
}

/// A message that cannot be handled is lost, and the game goes on. Only who waits for a system or for newer data must
/// hear of it.
void ClientApplication::ReceiveMessage(LogicMessage& message) {
  try {
    HandleMessage(*this, message);
  } catch (const std::exception& error) {
    Host().debug_error(Text("Message ", message.MessageType(), " failed: ", error.what()));
    if (m_inTransition && message.MessageType() == LogicMessageSolarSystemData::Type)
      Host().OnSimpleInfoReceived(LogicMessageSimpleInfo::SolarSystemFailedToLoad, "", true, "");
    if (message.MessageType() == LogicMessageCsvFile::Type)
      Host().onServerConnectionLost(LogicMessageLoginResult::CsvMismatch);
  }
}
