#include <doctest/doctest.h>

#include "logic/core/datatables.h"
#include "logic/missions/home.h"
#include "logic/players/humanplayer.h"
#include "logic/tutorial/tutorialstep.h"
#include "logic/world/solarsystem.h"

TEST_CASE("the tutorial sees what a player has done in his home") {
  LogicHumanPlayer player;
  player.Id = 5;
  LogicSolarSystem home(77);
  HomeSystem::CreateRich(home, player.CreateNewPlayerInfo(), 1000, 1, 12);
  struct Case {
    MissionType Mission;
    const char* Name;
    int Param;
    bool Done;
  };
  const Case cases[] = {{MissionType::ConstructBuilding, "Shipyard", 0, true},
                        {MissionType::ConstructBuilding, "Castle", 0, false},
                        {MissionType::UpgradeBuilding, "Shipyard", 9, false},
                        {MissionType::ConstructFleet, "transport", 2, true},
                        {MissionType::ConstructFleet, "transport", 3, false},
                        {MissionType::ColonizePlanet, "", 0, true},
                        {MissionType::ColonizePlanet, "", 100, false},
                        {MissionType::UpgradePlanet, "", 2, true},
                        {MissionType::UpgradePlanet, "", 30, false},
                        {MissionType::RevealSector, "", 12, true},
                        {MissionType::RevealSector, "", 20, false},
                        {MissionType::DefeatAINearStartingPlanet, "", 0, false},
                        {MissionType::InstallModule, "", 999, false},
                        {MissionType::BringArtifactHome, "", 0, false},
                        {MissionType::JumpScout, "", 0, false}};
  for (const Case& c : cases) {
    LogicTutorialStepData row;
    row.MissionType = c.Mission;
    row.NameParam = c.Name;
    row.IntParam = c.Param;
    const LogicTutorialStep step = row.ConstructMissionFromStep();
    CAPTURE(int(c.Mission));
    CAPTURE(c.Param);
    CHECK(step.CheckComplete(home, player.Id) == c.Done);
    CHECK(!step.CheckComplete(home, player.Id + 2));
    CHECK(!step.TestCompletionOnPlayer);
  }
}

TEST_CASE("the tutorial knows when it is over, and what it leads to") {
  LogicHumanPlayer player;
  LogicTutorialManager& tutorial = player.TutorialManager;
  const int numSteps = int(LogicDataTables::Instance->m_lstTutorialData.size());
  for (auto [step, isActive, hasObjective] :
       {std::tuple(-1, false, false), {0, true, false}, {numSteps - 1, true, true}, {numSteps, false, true}}) {
    tutorial.TutorialStep = step;
    CHECK((tutorial.IsHardTutorialActive() == isActive && tutorial.CanCreateFirstObjective() == hasObjective));
  }
  tutorial.TutorialStep = LogicTutorialStepData::GetTutorialStepToEnterNameAt() - 1;
  CHECK(!tutorial.ShouldShowNameChangeDialog());
  ++tutorial.TutorialStep;
  CHECK(tutorial.ShouldShowNameChangeDialog());
  player.NumberOfTimesNameHasChanged = 1;
  CHECK(!tutorial.ShouldShowNameChangeDialog());
}
