#pragma once

#include "logic/core/callbacks.h"

/// Brings what happens in the simulation and on the line to the screens that are open at that moment. Each subject has
/// a file of its own.
class EngineCallbacks final : public LogicCallbacks {
 public:
  // The program and its connection
  void OnStartup() override;
  void ReloadGame() override;
  void SaveCSVFile(const std::string& fileName, const std::string& data) override;
  void onServerConnectionLost(int reason) override;
  void OnDeviceLinkCodeReceived(const std::string& code, int seconds) override;
  void OnSimpleInfoReceived(int simpleInfoType, const std::string& param, bool error, const std::string& tid) override;

  // The log
  void debug_logMessage(const std::string& msg) override;
  void debug_error(const std::string& msg) override;

  // The star system on show
  void OnShipJumping(LogicCapitalShip& ship) override;
  void OnShipJumpFailed(LogicCapitalShip& ship) override;
  void onFleetAddedToSolarSystem(LogicCapitalShip& ship) override;
  void onProjectileAddedToSolarSystem(LogicProjectile& projectile) override;
  void OnStaticObjectAddedToSolarSystem(LogicStaticObject& object) override;
  void onGameObjectDestroyed(LogicGameObject& object) override;
  void OnObjectNameUpdated(LogicGameObject& object) override;
  void onSolarSystemExploded(LogicSolarSystem& system) override;
  void PlayEffectAtPosition(LogicVector2 position, const std::string& effect) override;
  void OnNewPlayerJoinedRedStar(const std::string& playerName) override;
  void OnLogEntryAdded(const LogicStarSystemLogEntry& entry) override;
  void OnCommandFailed(const std::string& TID, const std::string& stringParams) override;

  // Star systems and replays from the server
  void OnSolarSystemDataReceived(std::shared_ptr<LogicSolarSystem> system) override;
  void OnReplayDataReceived(std::shared_ptr<LogicReplay> replay, bool error) override;
  void HandleFutureCommandsList(const LogicMessageFutureCommandsForAllianceResponse& answer) override;

  // The chat
  void ResetSolarSystemChatMessages(LogicSolarSystem& system) override;
  void onSolarSystemChatMessageReceived(const LogicStreamEntry& entry, bool showPing) override;
  void OnAllianceChatReceived(const LogicStreamEntry& entry) override;
  void onGlobalChatMessagesReceived(const std::vector<LogicStreamEntry>& entries) override;

  // Players
  void OnLocalPlayerRefreshed(bool oldPlayerExisted) override;
  void OnPlayerLevelUp(int newLevel) override;
  void OnArtifactAwardsReceived(const LogicMessageArtifactRewards& msg) override;
  void ShowOfflineReportFromCurrentPlayerData() override;
  void OnRecommendedDiplomacyPlayersReceived(const std::vector<LogicPlayerInfo>& players) override;
  void HandlePlayerInfoResponse(const LogicMessagePlayerInfoResponse& msg) override;

  // Alliances and boards
  void OnPlayerLoggedIn() override;
  void OnAllianceInfoRetrieved(int64_t allianceId, const std::vector<uint8_t>& allianceData) override;
  void OnRecommendedAlliancesReceived(const std::vector<LogicAllianceHeader>& alliances) override;
  void OnAllianceSearchResultsRetrieved(const std::vector<LogicAllianceHeader>& alliances) override;
  void OnWhiteStarSearchStatusRetrieved(const LogicMessageWhiteStarStatusUpdate& status) override;
  void ReceivePlayerLeaderboards(const std::vector<LogicPlayerLeaderboardEntry>& entries, int mode, int bsSeason,
                                 int bsEndTS, const std::vector<int>& bsEventVals) override;
  void ReceiveAllianceLeaderboards(const std::vector<LogicAllianceLeaderboardEntry>& entries, int mode,
                                   int timeUntilEventEnd, const PrivateRSEventData* event) override;
  void ReceiveShipLeaderboards(const std::vector<LogicShipInfo>& ships, int timeTillEventOver) override;
};
