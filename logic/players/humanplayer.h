#pragma once

#include <span>

#include "logic/missions/starmanager.h"
#include "logic/missions/whitestar.h"
#include "logic/players/achievements.h"
#include "logic/players/diplomacy.h"
#include "logic/players/inbox.h"
#include "logic/players/offlinereport.h"
#include "logic/players/tech.h"
#include "logic/players/xp.h"
#include "logic/tutorial/tutorialmanager.h"

/// What a player's host wants to know.
class LogicHumanPlayerListener {
 public:
  virtual ~LogicHumanPlayerListener() = default;

  virtual void RecordPremiumCurrencyPurchase(int numCrystals, const std::string& purchaseDescription) = 0;
  virtual void OnGainedLevel() = 0;
  virtual void StartBlueStarSearch(int committedShipId, int matchmakingScore, int crReward) = 0;
};

/// A player with all that belongs to him, one manager for each concern. The server keeps him; a client has a copy that
/// each update from the server loads anew.
class LogicHumanPlayer {
 public:
  LogicHumanPlayer();
  LogicHumanPlayer(const LogicHumanPlayer&) = delete;

  static constexpr int PLAYER_BINARY_SAVE_MAX_SIZE = 8192;

  int64_t Id = 0;  // 0 = nobody
  std::string Name;
  bool HasDefaultName = true;
  int NumberOfTimesNameHasChanged = 0;
  int64_t HomeSolarSystemId = 0, StartSolarSystemId = 0;

  // The alliance, if any
  int64_t AllianceId = 0;
  std::string AllianceName;
  AllianceMemberRole AllianceRole = AllianceMemberRole::Leader;
  int AllianceLevel = -1;
  LogicBadge AllianceBadge;
  int64_t LastAllianceStreamEntrySeen = 0;
  bool HasEverJoinedAlliance = false;

  // Missions
  int InfluencePoints = 0, MaxInfluenceReached = 0;
  int BlueStarFragments = 0;
  int CurrentBSEventSeason = 0;
  bool HasCompletedRSTutorial = false;
  bool HasAccessToWhiteStars = false, HasAccessToBlueStars = false;
  bool OptInToWhiteStars = true;

  // The shop, and the rules of the chat
  bool HasPurchasedStarterPack = false;
  bool ClaimedDec18CrystalShipmentPack = false;
  int BoosterPackExpireTime = 0;
  int PCBought = 0;
  int ShadowBanEndTime = 0;
  uint8_t ChatBanLevel = 0;
  bool IsModerator = false;

  bool m_dirty = false;  // the server has something to save
  int m_lastUpdatedTimestamp = 0;
  int client_lastUpdateTimestamp = 0;  // all countdowns of the client start here
  LogicHumanPlayerListener* Listener = nullptr;

  LogicTutorialManager TutorialManager{*this};
  LogicStarManager RedStarManager{this}, BlueStarManager{this};
  LogicDistinctionManager DistinctionManager;
  LogicModuleBlueprintAwardManager ModuleAwardManager;
  LogicPlayerShipInventory ShipInventory;
  LogicTechManager TechManager{*this};
  LogicXPManager XPManager{*this};
  LogicEconomyManager EconomyManager{*this};
  LogicInboxMessageManager InboxManager;
  LogicDiplomacyManager DiplomacyManager;
  LogicAchievementManager AchievementManager{*this};
  LogicOfflinePlayerReport OfflineReport;
  LogicPlayerGoalManager GoalManager{*this};
  std::optional<LogicPlayerWhiteStarInfo> WhiteStarInfo;
  std::optional<LogicHumanPlayerServerFields> ServerFields;  // only on the server

  void SetDirty() { m_dirty = true; }
  /// Of a countdown as the last update had it.
  int Client_GetSecondsLeft(int secondsWhenUpdated) const;

  // Crystals. On the client, spending succeeds without a change
  int GetPremiumCurrency() const { return m_premiumCurrency; }
  bool SpendPremiumCurrencyAmount(int amount);
  void ReturnSpentPremiumCurrencyAmount(int amount);
  void AddPremiumCurrency(int amount);

  LogicPlayerInfo CreateNewPlayerInfo() const;
  int64_t GetAllianceIdForCurrentWhiteStar() const;

  void LoadFromFB(std::span<const uint8_t> bytes);
  std::vector<uint8_t> SaveToFB(bool includeServerFields);

 private:
  int m_premiumCurrency = 0;

  void Fields(SaveFields& f, struct LogicHumanPlayerSaveDataT& data);
};
