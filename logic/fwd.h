#pragma once

// Every class of the simulation by name: headers need no more of each other.

// What all are made of
class LogicRandom;
class SaveFields;
class StateSink;
class Wire;
struct Guid;
struct LogicData;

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
class LogicAlliance;
class LogicCommand;
class LogicCommandManager;
class LogicDailyNumbersReport;
class LogicDiplomacyManager;
class LogicDistinctionManager;
class LogicEconomyManager;
class LogicHumanPlayer;
class LogicHumanPlayerListener;
class LogicInboxMessageManager;
class LogicModuleBlueprintAwardManager;
class LogicPlanet;
class LogicPlayerGoal;
class LogicPlayerGoalManager;
class LogicPlayerShipInventory;
class LogicSolarSystem;
class LogicSpaceBuilding;
class LogicStarManager;
class LogicStaticObject;
class LogicTechManager;
class LogicTradeJobManager;
class LogicTutorialManager;
class LogicTutorialStep;
class LogicXPManager;
struct LogicAccount;
struct LogicAchievementData;
struct LogicAllianceHeader;
struct LogicAllianceLeaderboardEntry;
struct LogicAllianceMember;
struct LogicArtifactData;
struct LogicBadge;
struct LogicBlueStarMissionStats;
struct LogicHumanPlayerServerFields;
struct LogicInboxMessage;
struct LogicOfflinePlayerReport;
struct LogicPlayerGoalData;
struct LogicPlayerInfo;
struct LogicPlayerLeaderboardEntry;
struct LogicPlayerWhiteStarInfo;
struct LogicRedStarMissionStats;
struct LogicShipInfo;
struct LogicShipWSEventStats;
struct LogicSolarSystemGenData;
struct LogicTransportAutomation;
struct LogicTransportItem;
struct LogicTutorialStepData;
struct LogicWhiteStarHistoricResult;
struct LogicWhiteStarMissionStats;
enum class MissionType;
enum class ModuleSlotType;
enum class PlayerGoalType;
enum class UnlockType;
