#pragma once

#include <map>
#include <memory>

#include "logic/core/logicmath.h"
#include "logic/core/text.h"

class ChecksumDebugger;
class LogicCapitalShip;
class LogicGameObject;
class LogicProjectile;
class LogicReplay;
class LogicSolarSystem;
class LogicStaticObject;
struct LogicAllianceHeader;
struct LogicAllianceLeaderboardEntry;
struct LogicMessageArtifactRewards;
struct LogicMessageFutureCommandsForAllianceResponse;
struct LogicMessagePlayerInfoResponse;
struct LogicMessageWhiteStarStatusUpdate;
struct LogicPlayerInfo;
struct LogicPlayerLeaderboardEntry;
struct LogicShipInfo;
struct LogicStarSystemLogEntry;
struct LogicStreamEntry;
struct PrivateRSEventData;

/// Tells the host what happened: the game client shows it, a server may ignore it. Nothing here decides anything, so
/// the simulation is the same whoever listens. All come from the thread of the simulation, and the two that log from
/// any.
class LogicCallbacks {
 public:
  virtual ~LogicCallbacks() = default;

  /// Never empty: a host puts its own here before it starts.
  static std::unique_ptr<LogicCallbacks> Instance;

  // The star system on show
  virtual void OnShipJumping(LogicCapitalShip&) {}
  virtual void OnShipJumpFailed(LogicCapitalShip&) {}
  virtual void onFleetAddedToSolarSystem(LogicCapitalShip&) {}
  virtual void onProjectileAddedToSolarSystem(LogicProjectile&) {}
  virtual void OnStaticObjectAddedToSolarSystem(LogicStaticObject&) {}
  virtual void onGameObjectDestroyed(LogicGameObject&) {}
  virtual void OnObjectNameUpdated(LogicGameObject&) {}
  virtual void onSolarSystemExploded(LogicSolarSystem&) {}
  virtual void OnTradeJobsChanged(int /*ownerObjectId: -1 = any*/) {}
  virtual void OnLogEntryAdded(const LogicStarSystemLogEntry&) {}
  virtual void PlayEffectAtPosition(LogicVector2, const std::string& /*effect*/) {}
  virtual void OnNewPlayerJoinedRedStar(const std::string& /*playerName*/) {}
  virtual void OnCommandFailed(const std::string& /*TID*/, const std::string& /*stringParams*/) {}

  // Star systems and replays from the server
  virtual void OnSolarSystemDataReceived(std::shared_ptr<LogicSolarSystem>) {}
  virtual void OnReplayDataReceived(std::shared_ptr<LogicReplay>, bool /*error*/) {}
  virtual void OnReplayChecksumsReceived(const std::map<int, ChecksumDebugger>& /*by tick*/) {}
  virtual void HandleFutureCommandsList(const LogicMessageFutureCommandsForAllianceResponse&) {}
  virtual void onCheckpointReceived() {}

  // The program and its connection
  virtual void OnStartup() {}
  virtual void ReloadGame() {}
  virtual void SaveCSVFile(const std::string& /*fileName*/, const std::string& /*data*/) {}
  virtual void onServerConnectionLost(int /*reason*/) {}
  virtual void OnDeviceLinkCodeReceived(const std::string& /*code*/, int /*seconds*/) {}
  virtual void OnSimpleInfoReceived(int /*simpleInfoType*/, const std::string& /*param*/, bool /*error*/,
                                    const std::string& /*tid*/) {}

  // The local player
  virtual void OnPlayerLoggedIn() {}
  virtual void OnLocalPlayerRefreshed(bool /*oldPlayerExisted*/) {}
  virtual void OnPlayerLevelUp(int /*newLevel*/) {}
  virtual void OnArtifactAwardsReceived(const LogicMessageArtifactRewards&) {}
  virtual void ShowOfflineReportFromCurrentPlayerData() {}
  virtual void OnWhiteStarSearchStatusRetrieved(const LogicMessageWhiteStarStatusUpdate&) {}

  // Other players
  virtual void RefreshPlayerInfo() {}
  virtual void HandlePlayerInfoResponse(const LogicMessagePlayerInfoResponse&) {}
  virtual void OnRecommendedDiplomacyPlayersReceived(const std::vector<LogicPlayerInfo>&) {}
  virtual void OnAllianceInfoRetrieved(int64_t /*allianceId*/, const std::vector<uint8_t>& /*allianceData*/) {}
  virtual void OnRecommendedAlliancesReceived(const std::vector<LogicAllianceHeader>&) {}
  virtual void OnAllianceSearchResultsRetrieved(const std::vector<LogicAllianceHeader>&) {}
  virtual void ResetSolarSystemChatMessages(LogicSolarSystem&) {}
  virtual void onGlobalChatMessagesReceived(const std::vector<LogicStreamEntry>&) {}
  virtual void onSolarSystemChatMessageReceived(const LogicStreamEntry&, bool /*showPing*/) {}
  virtual void OnAllianceChatReceived(const LogicStreamEntry&) {}
  virtual void ReceivePlayerLeaderboards(const std::vector<LogicPlayerLeaderboardEntry>&, int /*mode*/,
                                         int /*bsSeason*/, int /*bsEndTS*/, const std::vector<int>& /*bsEventVals*/) {}
  virtual void ReceiveAllianceLeaderboards(const std::vector<LogicAllianceLeaderboardEntry>&, int /*mode*/,
                                           int /*timeUntilEventEnd*/, const PrivateRSEventData* /*if any*/) {}
  virtual void ReceiveShipLeaderboards(const std::vector<LogicShipInfo>&, int /*timeTillEventOver*/) {}

  // The log
  virtual void debug_logMessage(const std::string&) {}
  /// Something is wrong that the simulation can go on with.
  virtual void debug_error(const std::string&) {}

  /// Texts with {0}, {1} and so on in the places of the values.
  template <class... Values> void LogErrorFormat(std::string_view msg, Values... p) {
    debug_error(Format(msg, {ToText(p)...}));
  }
  template <class... Values> void LogDebugFormat(std::string_view msg, Values... p) {
    debug_logMessage(Format(msg, {ToText(p)...}));
  }
};

inline std::unique_ptr<LogicCallbacks> LogicCallbacks::Instance = std::make_unique<LogicCallbacks>();
