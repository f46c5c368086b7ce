#pragma once

#include "logic/core/text.h"

/// What a step of the tutorial asks for. Tutorial rows call it by name.
NAMED_ENUM(MissionType, None, ConstructBuilding, ConstructFleet, DevelopMoonInfrastructure, ExploreMoons,
           DefeatAINearStartingPlanet, ResearchTechnology, TransferPopulation, UNUSED_TradeFirstItem, UpgradePlanet,
           ColonizePlanet, EstablishDiplomaticRelations, DiscoverNewPlanet, DoMining, DoScout, WaitForResources,
           JumpScout, RevealSector, SearchForRedStar, BringArtifactHome, ResearchArtifact, UpgradeBuilding,
           InstallModule, ViewObjectives);
