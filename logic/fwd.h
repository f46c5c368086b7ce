#pragma once

// Every class of the simulation by name: headers need no more of each other.

// Stars, sectors and what stands or flies there

// Ships, modules, fights and minds

// Players, alliances, orders and missions
class LogicAchievementManager;
struct LogicAccount;
class LogicAlliance;
struct LogicAllianceHeader;
struct LogicAllianceLeaderboardEntry;
struct LogicAllianceMember;
struct LogicBadge;
struct LogicBlueStarMissionStats;
class LogicCommand;
class LogicCommandManager;
class LogicDailyNumbersReport;
class LogicDiplomacyManager;
class LogicDistinctionManager;
class LogicEconomyManager;
class LogicHumanPlayer;
class LogicHumanPlayerListener;
struct LogicHumanPlayerServerFields;
class LogicInboxMessageManager;
struct LogicOfflinePlayerReport;
class LogicPlayerGoal;
class LogicPlayerGoalManager;
struct LogicPlayerInfo;
struct LogicPlayerLeaderboardEntry;
class LogicPlayerShipInventory;
struct LogicPlayerWhiteStarInfo;
struct LogicRedStarMissionStats;
struct LogicShipInfo;
struct LogicShipWSEventStats;
class LogicStarManager;
class LogicTechManager;
class LogicTradeJobManager;
struct LogicTransportItem;
class LogicTutorialManager;
struct LogicWhiteStarHistoricResult;
struct LogicWhiteStarMissionStats;
class LogicXPManager;
enum class MissionType;
enum class PlayerGoalType;
enum class UnlockType;
