/*
 * Names each constant once, in one macro for each type, and LogicGlobals makes members of a macro
 * by putting it behind that type. The rest of the struct holds constants of other types and the
 * tables from which prices in crystals are worked out, and declares the look-ups for prices and
 * for planets by level. The numbers and flags have no initial values, so Load has to fill them
 * before anything reads them. A name moved to another list changes the type of its member.
 */
#pragma once

#include <array>

#include "logic/core/datarow.h"
#include "logic/core/logicmath.h"
#include "logic/fwd.h"

// The constants of the game: each name is a row of globals.csv, which tells what it is for, and a member of
// LogicGlobals.
// clang-format off
#define GLOBAL_NUMBERS \
  TicksPerSecond, SubticksPerTick, SubTicksPerTurn, SubticksPerCheckpoint, StartingPlayerPremiumCurrency, \
  StartingPlayerBCAmount, StartingPlayerFuelAmount, FleetDepartTimeInSeconds, FleetDepartTimeInSeconds_WS, \
  MaxPlayerNameLength, ColonizePlanetXP, MaxRecentPlayerNotifications, MaxPlayerNameChangesAllowed, \
  MinAllianceNameLength, MaxAllianceNameLength, MaxAllianceDescriptionLength, NumRecommendedAlliances, \
  MaxChatMessages, MaxChatLineLength, MaxShareViewMessageLength, MaxHUDNotifications, DeliverTradeJobXPPer100BC, \
  MinTradeJobXP, MaxTradeJobXP, PlanetCaptureTime, ClosestAllowedDistanceBetweenPlanets, \
  ClosestAllowedDistanceBetweenAsteroids, ClosestAllowedDistanceBetweenKorvathBases, MinDistanceBetweenBuildings, \
  MinDistanceBetweenBuildingAndPlanets, MinDistanceBetweenBuildingsAndAsteroids, \
  MinDistanceBetweenPlanetsAndAsteroids, MinDistanceBetweenAsteroids, MinDistanceBetweenStarAndBuildings, \
  AlliancesUnlockLevel, MaxRarePlanetsInAnyStarSystem, MaxLegendaryPlanetsInAnyStarSystem, \
  ClosestAllowedDistanceBetweenRandomSites, MissileBaseHP, MissileBaseDPM, DestroyerMoonDestroyTime, \
  DestroyerPlanetDestroyTime, RetentionNotificationTimeInterval, DistanceToClickConversionFactor, \
  DisbandFleetUnlockLevel, ShipmentsPeriod, ManualShipmentRefreshPeriods, ShipmentRefreshRefPct, \
  PlanetUpgradeShipmentRefreshPeriods, ShipmentRefreshMinCrystals, ShipmentRefreshCrystalDiscountPct, \
  MaxNumTradeJobsForSpaceStation, ShipmentRewardFlunctuationPercent, MaxWaypoints, MaxWaypointsWS, \
  TutorialSectorCRCost, TutorialSectorUnlockTime, MaxStarSystemLogEntries, MaxBlueprintsOfOneTypeAwardedEachTime, \
  RedStarFullScreenWarningSeconds, PlacementModeCameraMinZoomPct, CreditsComissionRatePct, HydrogenComissionRatePct, \
  InactivityDisconnectTimeSec, ShipHealRateOnPlanetPerTick, RedStarHintsCount, BlueStarHintsCount, RedStarHintTimer, \
  NumSecondsBeforeSupernovaToSendNotification, DebugChecksumMode, HUDNotificationMessageLifetime, \
  CorporationCreationCost, TimeToTravelActiveWarpLaneSegmentSeconds, DistanceToWarpGatePriceFactor, \
  WarpLaneActivationTimeHrs, MinShipLevelThatSupportsRename, MaxTutorialHintDisplayTime, \
  MaxShipmentsToShowOnTransport, StarterPackShipUpgradeDiscountPct, DockAngleIncrement, DragToMoveAreaTolerance, \
  ShipDockOffsetX, ShipDockOffsetY, MaxAllianceMessageLength, ReplayVersion, BarrageEmissionRatePerEnemyInRange, \
  XPMultiplierForDiplomacyShipments, TutorialPanelReopenTimeSeconds, TutorialPanelActionTimeoutMs, BeamMinSize, \
  BeamMaxSize, ShipmentAllowOverloadFactor, MaxDestroyerSpawnTime, MinDestroyerSpawnTime, MoonDockOffset, \
  WhiteStarParticleSlowdown, WarnOnSRSPlacementMinNumNeighbors, RelicSize, RelicLoadTicks, CorpMaxMinInfluence, \
  CorpMinInfluenceDiv, MaxAllianceSearchResults, BrowsingLatestChatMsgThreshold, CorpSearchInfluenceMax, \
  CorpSearchInfluenceIncrement, CorpSearchInfluenceDefault, WhiteStarHintCount, WhiteStarHintTimer, \
  SectorEnrichCooldownSeconds, SectorGenesisCooldownSeconds, WSMaxBSPerPlayer, WSMaxOtherPerPlayer, \
  WSLostBSTimeCooldown, WSLostOtherTimeCooldown, WSJumpBSTimeCooldown, WSJumpOtherTimeCooldown, WSRewardsMinLevel, \
  WSRewardsMaxLevel, WSRewardExcessCrystalFactor, WSMinInfluenceGain, WSMaxInfluenceGain, WSMaxInfluenceDiff, \
  UnityMaxDamageIncreasePct, MaxScheduledOrders, MaxTimeMachineFutureSeconds, TimeMachineRewindIntervalSeconds, \
  MaxAsteroidsInSector, CUnitShipmentScaleY, CUnitShipmentSpacingY, WSShipMinXP, WSShipXPEventClientDisplayMode, \
  WSShipXPEventVersion, HardTouchEnablePressure, HardTouchZoomFactor, LeaderboardDlgChuckItems, \
  PhoenixAIShipDirPositiveBonusPct, PhoenixAIShipDirNegativePenaltyPct, OutpostMaxShipmentDestinations, \
  WarpLaneAutoAbortMs, WarpLaneMaxSearchDepth, GoalRushCostMultiplier, BackgroundReloadSec, \
  AutoWarpLaneMinActivationTimeMin, SmoothBarTimeSec, NewAutoShipmentSameOutpostWeightFactor, \
  TimeModulationFxSpeedup, BondMaxPullListSize, PrivateRSEventClientDisplayMode, SanctuaryDisableTime, \
  SeparationMaxZoom, SeparationClampSize, SeparationMinDistance, SeparationMaxDistance, SeparationModifier, \
  MinMultiSelectDistance, StoreArtifactBonusYield, BlueStar_CRRewardRate, BlueStar_CRRewardWinLimitPeriod, \
  BlueStar_HydroPctPerMatch, BlueStar_MaxHydroPerDayPct, BSAI_MinContrDistance, BSAI_EndGameSOCount, \
  BSAI_MaxMoveWeight, BSAI_EG_StarPenalty, BSAI_EG_KZPenalty, STPeriodTicks, MaxBSShipDesigns, BlueStar_SPFactor

// Settings that are true or false. The backslashes join these lines before comments are taken out,
// so a // comment inside a list would swallow the names after it. The last line has no backslash,
// and a name added behind it needs a comma and a backslash before it.
#define GLOBAL_FLAGS \
  DynamicCSVUpdates, CompressCSVUpdates, DisableIAP, ShipmentRefreshEnable, EnableTutorialCommandLimiter, \
  PlaceIncomingStargateInMiddleOfSector, EnableDec18CrystalShipmentPack, DisableRSSearchDuringTutorial, \
  ClearInputFocusOnPingUI, SupportViaWebPage, ClientMovePrediction, ClientCheckForDoubleArtifactLoad, \
  InterceptorPrioritizeTriggerer, DontAllowUseOfEnemyWSGate, WSShipXPCollectEnabled, ShowActiveStars, \
  HardTouchEnableIOS, HardTouchEnableAndroid, MarketingAnalyticsiOS, MarketingAnalyticsAndroid, WarpLaneAutoPath, \
  TimeMachineAffectFxSpeed, SanctuaryHydroCostPct, FadeLoadingShipments, ShipsHealOnAnyObject, \
  AutoWarpLaneCheckKorvath, AutoWarpLaneCheckKorvAdjSectors, AppleIAPCV, UseNewAutoShipmentLogic, \
  BondOverridesBarrier, LeapBreaksBond, DestinyBreaksBond, TeleportBreaksBond, BondBreaksBond, NoKeepAliveDuringLoad, \
  BondWorksOnLoadingTransport, SDBonusIsPerAddShipment, CValidateRouteES, FollowJumpShipImmediately, \
  UseSeparationInYS, SafeInterceptorInPublicRS, AOEShieldPriority, NoKorvBondTeleportPRS, AllShipmentInstaLoadYS, \
  PubRSEMPReqEnemies, KillShipOn0H, RefreshWeaponFxOnSelect

// Single texts. Each name becomes a std::string, so it has to be a valid identifier and must not
// stand in another list too.
#define GLOBAL_TEXTS \
  SupportURL, PrivacyPolicyURL, TermsOfServiceURL, CrystalShipmentName, GooglePlayDownloadURL, AppleDownloadURL, \
  FacebookURL, TwitterURL, DiscordURL, TwitchTVURL, InstagramURL, NewsURL, RelicModel, RelicTID, SupportWebURL, \
  SupportWebURLSteam

// Lists whose entries are texts. They have no fixed length, so an index has to be checked against
// size().
#define GLOBAL_LISTS_OF_TEXTS \
  CreditShipmentNames, HydroShipmentNames, OldTutorialRemapArray

// Lists whose entries are whole numbers, also without a fixed length. Where two of them are read
// by the same index, such as a minimum and a maximum, nothing in their type keeps them equally
// long.
#define GLOBAL_LISTS_OF_NUMBERS \
  CorporationScoreIntervals, CorporationScoreDividers, AsteroidDisplaySizes, ConnectionPortOrders, \
  ConnectionTimeouts, CorpMinInfuenceIncrements, WSCRRewardsMin, WSCRRewardsMax, WSHYRewardsMin, WSHYRewardsMax, \
  WSRewardFactorPerBucket, WSBucketSizes, DestinyDisableTimes, CUnitShipmentMinMax, BarrageMaxAdditionalEnemies, \
  WSShipEventTopBrackets, WSShipEventCRRewards, BondMinPullVector, BlueStar_HydroPctPerPos, BlueStar_Fragments
// clang-format on

/// The constants of the game, and what follows from them and from the tables of levels. Prices are in crystals.
struct LogicGlobals {
  // This becomes one declaration, int TicksPerSecond, SubticksPerTick and so on, with the members
  // in the order of the list. The first four names are also those of the parameters of
  // LogicTime::Initialize, in the same order.
  int GLOBAL_NUMBERS;
  // Like the numbers above, a flag in a LogicGlobals that is merely declared holds no defined
  // value. The texts and lists below start out empty by themselves.
  bool GLOBAL_FLAGS;
  std::string GLOBAL_TEXTS;
  std::vector<std::string> GLOBAL_LISTS_OF_TEXTS;
  std::vector<int> GLOBAL_LISTS_OF_NUMBERS;
  // It stands outside the lists because its type is not int. It can hold 32767 at most.
  int16_t MaxHydroStoredInAsteroid;
  LogicVector2 BomberLaunchOffsetV;
  // Three entries, fixed by the type, so an index from 0 to 2 fits, unlike the lists above, which
  // may have any length.
  std::array<int, 3> FleetAutomateInterval;
  int MaxDockAngleIndex;  // how many dock points an object has

  // Prices at these amounts; between them they rise evenly
  static constexpr std::array baseBCAmounts = {100, 1000, 10000, 100000, 1000000, 10000000};
  // As many steps as for credits, each ten times the one before, and each a tenth of the credits
  // at the same index. By the rule above, 550 hydrogen, halfway between 100 and 1000, costs the
  // mean of the prices at index 1 and 2, before rounding.
  static constexpr std::array baseHydroAmounts = {10, 100, 1000, 10000, 100000, 1000000};
  // The price at an index belongs to the base amount at the same index. The length 6 is written
  // out here while the base arrays take theirs from their values, so a new step has to be added in
  // both places.
  std::array<int, 6> CrystalCostForCredits, CrystalCostForHydrogen;
  // Times and what they cost, with one length so that a time and its cost share an index. Unlike
  // the base amounts above, the times are filled in at run time as well.
  std::array<int, 4> m_timeToPremiumCurrencyTimeValues, m_timeToPremiumCurrencyCosts;

  // Takes the whole table, not one row as the loaders of LogicData do, because here a row holds
  // one constant and the table makes up one object.
  void Load(const CsvTable& table);

  int MaxRedStarLevel() const;
  // The three prices are whole crystals. They read the price tables of this object, so they mean
  // something only after Load.
  int GetNumPremiumCurrencyForTime(int timeInSeconds) const;
  int GetNumPremiumCurrencyForBC(int bcAmount) const;
  int GetNumPremiumCurrencyForFuel(int hydrogenAmount) const;

  // Planets by level: from 0 on, and the last level of the table serves all above
  int GetCostForPlanetUpgrade(int level) const;
  // The methods without pData know nothing of the planet but its level, so two planets of the same
  // level get the same answer whatever their kind.
  int GetXPAwardForPlanetLevel(int level) const;
  int GetPlanetUpgradeTime(int level) const;
  int GetCrystalsWeight(int level) const;
  // From here on the answer depends on the kind of planet too. The caller passes its row by
  // reference, so there has to be one: a planet without data can't be asked about.
  int GetBCStorageForPlanet(int level, const LogicPlanetData& pData) const;
  int GetBCIncomePerHrForPlanet(int level, const LogicPlanetData& pData) const;
  int GetFuelStorageForPlanet(int level, const LogicPlanetData& pData) const;
  int GetFuelIncomePerHrForPlanet(int level, const LogicPlanetData& pData) const;
  int GetShipmentCRValuePerDay(int level, const LogicPlanetData& pData) const;
  int GetShipmentHydroValuePerDay(int level, const LogicPlanetData& pData) const;
};
