#pragma once

#include "logic/core/text.h"

/// What a goal asks for. Goal rows call it by name.
NAMED_ENUM(PlayerGoalType, Tut_DoRedStar, Tut_ExpandToNewSector, Tut_DoShipments, Tut_DoResearch, Tut_DoInstallModule,
           UpgradeBuilding, JoinCorp, ResearchArtifacts, SalvageArtifacts, DestroyKorvathShips, MineHydrogen,
           UseShipmentComputer, UseTradeBoost, EMPPEnemyShips, RepairOtherPlayerShips, UploadHydrogenFromRS,
           UpgradePlanetToLevel, UpgradeToRSLevel, GainInfluence, UpgradeShip, UnlockSector, DestroyKorvathInHomeStar,
           ReachInfluence, UseDestinyNoSanct, MineHydrogenInRS, DeliverShipmentsBatch, UseAlphaRocket, EntrustInRS,
           UpgradeAllPlanets, FillResearchStation, ConstructSecondSRS, ConstructTimeModulator, EarnShipmentCredits,
           UseShipmentDrone, UseCrunch, UseSalvage, UseShipmentBeam, UseTeleport, UseSupress, UseBlastShield,
           UseMiningDrone, UseDeltaRocket, UseGenesis, UseOffload, WinBSWithModule, WinBSFragments);

/// What an achievement measures.
NAMED_ENUM(UnlockType, UpgradeTransportShip, UpgradeMinerShip, UpgradeBattleship, Shipments, Tax, UpgradePlanet,
           FleetSize, CommonMinerals, NumberArtifacts, PlanetsColonized, KorvathFleetsDestroyed, Relationship,
           SectorsUnlocked, CRIncome, HydroIncome, WSMatches, WSHydro, WSRelics, WSRewards, BSWins);
