#pragma once

#include "logic/core/datarow.h"
#include "logic/tutorial/missiontype.h"

class LogicTutorialStep;

/// A step of the scripted tutorial; the row's index is the step.
struct LogicTutorialStepData : LogicData {
  ::MissionType MissionType{};
  std::string NameParam;            // a kind of ship or building
  int IntParam = 0, IntParam2 = 0;  // what they count depends on the mission
  int XPReward = 0, BCReward = 0, FuelReward = 0;
  std::string ClientTutorialHelper, HintTID;
  bool EnterNameAfterStepIsComplete = false, AskForNotificationsAfterStepIsComplete = false;
  bool ShowModulesButtonAfterThisStep = false, ConsumeFuelAfterThisStep = false;
  bool DontHideTopHUD = false, DisableMovement = false;

  void Load(const CsvRow& row) override {
    LogicData::Load(row);
    if (row.GetText("MissionType").empty()) row.Refuse("MissionType", "is missing");
    COLUMNS(row, MissionType, NameParam, IntParam, IntParam2, XPReward, BCReward, FuelReward, ClientTutorialHelper,
            HintTID, EnterNameAfterStepIsComplete, AskForNotificationsAfterStepIsComplete,
            ShowModulesButtonAfterThisStep, ConsumeFuelAfterThisStep, DontHideTopHUD, DisableMovement);
  }

  /// None outside the tutorial.
  static const LogicTutorialStepData* GetTutorialStepData(int index);
  LogicTutorialStep ConstructMissionFromStep() const;

  // The step from which the player is asked for a name, or for notifications
  static int GetTutorialStepToEnterNameAt();
  static int GetTutorialStepToAskForNotifications();

  // The step after which a red star may be left, the modules' button shows, and orders cost hydrogen
  static int GetTutorialStepWhereRedStarMissionFinishes();
  static int GetTutorialStepForShowingModulesButton();
  static int GetTutorialStepForConsumingFuel();
};
