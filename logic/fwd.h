#pragma once

// Every class of the simulation by name: headers need no more of each other.

// Stars, sectors and what stands or flies there

// Ships, modules, fights and minds
class LogicAIHandler;
class LogicBlueStarModuleAIBase;
class LogicCapitalShip;
class LogicCombatComponent;
class LogicCombatManager;
class LogicDestroyerComponent;
class LogicKorvathStation;
class LogicMiningComponent;
class LogicModule;
class LogicWarpLaneComponent;
class LogicWaypointTravelComponent;
struct ITravelObject;
struct LogicCapitalShipData;
struct LogicKorvathGroupData;
struct LogicKorvathStationData;
struct LogicModuleData;
struct LogicModuleSlot;
struct LogicWaypoint;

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
