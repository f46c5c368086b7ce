#pragma once

#include <optional>

#include "client/tutorial/guides/helper.h"

/// Leads through a step of the tutorial, or through one of the objectives that follow: tells what is to be done now. It
/// looks anew in each frame, and the first rule that fits counts.
struct Guide {
  std::string_view Name;        // as the rows of steps and objectives have it
  std::string_view DetailsTID;  // of an objective. A step has them in its row
  std::string (*GetAction)(ClientTutorialHelper&);
};
const Guide* FindGuide(std::string_view name);
/// An objective that is reached has to be claimed, too.
std::string Lead(ClientTutorialHelper& helper, const Guide& guide);

/// An objective as a step of the tutorial, if there is a guide to it.
std::optional<LogicTutorialStepData> MakeTutorialStep(const LogicPlayerGoal& objective);

// Planets
std::string FirstColonize(ClientTutorialHelper& guide);
std::string SecondColonize(ClientTutorialHelper& guide);
std::string ThirdColonize(ClientTutorialHelper& guide);
std::string UpgradeHome(ClientTutorialHelper& guide);
std::string RevealSector(ClientTutorialHelper& guide);
std::string ExpandToNewSector(ClientTutorialHelper& guide);

// Buildings and ships
std::string ConstructBuilding(ClientTutorialHelper& guide);
std::string UpgradeBuilding(ClientTutorialHelper& guide);
std::string ConstructFleet(ClientTutorialHelper& guide);
std::string DefeatKorvath(ClientTutorialHelper& guide);
std::string DoMining(ClientTutorialHelper& guide);

// Shipments
std::string TradeFirstItem(ClientTutorialHelper& guide);
std::string DeliverShipments(ClientTutorialHelper& guide);

// Red stars
std::string SearchForMission(ClientTutorialHelper& guide);
std::string JumpTransport(ClientTutorialHelper& guide);
std::string BringArtifact(ClientTutorialHelper& guide);
std::string ExploreRedStar(ClientTutorialHelper& guide);

// Technology
std::string ResearchArtifact(ClientTutorialHelper& guide);
std::string ResearchFirstModule(ClientTutorialHelper& guide);
std::string InstallModule(ClientTutorialHelper& guide);
