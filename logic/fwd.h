/*
 * Declares types without defining them, so that headers can mention one another by pointer or
 * reference without including each other, which also keeps them from including in circles. Code
 * that reads a member, calls a method, derives from a type or holds it by value still needs the
 * header that defines it. A type has to be declared here with the same keyword, class or struct,
 * as its definition, since some compilers warn of a difference or build other link names from it.
 */
#pragma once

// Every class of the simulation by name: headers need no more of each other.

// What all are made of
class SaveFields;
class StateSink;
class Wire;
struct Guid;
// The base of the rows. Its name alone isn't enough for a row type, which derives from it and so
// includes datarow.h.
struct LogicData;
class LogicRandom;

// Stars, sectors and what stands or flies there
class ILogicGameObjectListener;
class LogicAsteroidField;
class LogicComponent;
class LogicGameObject;
class LogicHexGridMap;
class LogicMoon;
class LogicOrbitComponent;
class LogicPlanet;
// bluestar.cpp calls methods of projectiles and so includes projectile.h; this line would let it
// do no more than pass them on.
class LogicProjectile;
class LogicRelicGenerationComponent;
class LogicReplay;
class LogicResearchComponent;
class LogicScoutComponent;
class LogicSector;
class LogicSectorListener;
class LogicShipProductionComponent;
class LogicShipmentTeleportComponent;
class LogicSolarSystem;
class LogicSolarSystemListener;
class LogicSpaceBuilding;
class LogicStar;
class LogicStaticObject;
class LogicTimeMachine;
class LogicTimeModulatorComponent;
struct LogicSolarSystemServerFields;
struct LogicStarSystemLogEntry;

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
class LogicPlayerGoal;
class LogicPlayerGoalManager;
class LogicPlayerShipInventory;
class LogicStarManager;
class LogicTechManager;
class LogicTradeJobManager;
class LogicTutorialManager;
class LogicTutorialStep;
class LogicXPManager;
struct LogicAccount;
struct LogicAllianceHeader;
struct LogicAllianceLeaderboardEntry;
struct LogicAllianceMember;
struct LogicBadge;
struct LogicBlueStarMissionStats;
struct LogicHumanPlayerServerFields;
struct LogicInboxMessage;
struct LogicOfflinePlayerReport;
struct LogicPlayerInfo;
struct LogicPlayerLeaderboardEntry;
struct LogicPlayerWhiteStarInfo;
struct LogicRedStarMissionStats;
struct LogicShipInfo;
struct LogicShipWSEventStats;
struct LogicTransportAutomation;
struct LogicTransportItem;
struct LogicWhiteStarHistoricResult;
struct LogicWhiteStarMissionStats;
// A scoped enum declared without a type is an int, so it is complete here already and can be held
// and passed by value. Its values are known only where it is defined, and the definition can't
// choose another type.
enum class MissionType;
enum class ModuleSlotType;
enum class PlayerGoalType;
enum class UnlockType;

// Rows of data files
class LogicDataTables;
struct LogicAchievementData;
struct LogicAllianceLevelData;
struct LogicArtifactData;
struct LogicBadgeColorData;
struct LogicBadgeIconData;
struct LogicBlueStarSectorData;
struct LogicCapitalShipData;
struct LogicCreditsData;
struct LogicDistinctionData;
struct LogicGlobals;
struct LogicIAPData;
struct LogicKorvathGroupData;
struct LogicKorvathStationData;
struct LogicLanguageData;
struct LogicModuleData;
// Enough for globals.h, which takes planet rows by reference and never looks inside them.
struct LogicPlanetData;
struct LogicPlayerGoalData;
struct LogicProjectileData;
struct LogicRedStarSectorData;
struct LogicRegionData;
struct LogicSolarSystemGenData;
struct LogicSpaceBuildingData;
struct LogicStarData;
struct LogicStaticObjectNamesData;
struct LogicSteamPricesData;
struct LogicTutorialStepData;
struct LogicWhiteStarSectorData;
struct LogicYellowStarSectorData;
