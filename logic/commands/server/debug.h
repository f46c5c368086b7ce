#pragma once

#include "logic/commands/command.h"

/// What the developers' menu may ask for.
NAMED_ENUM(DebugCommandType, GAME_Reload_Game, GAME_AddObjectiveProgress, GAME_NewObjectiveSeq, RESOURCES_Add_1000_XP,
           RESOURCES_Add_30k_XP, RESOURCES_Add_1000_Of_Each, RESOURCES_Add_Crystals, RESOURCES_Clear_All,
           RESOURCES_Add_Module_Blueprints, RESOURCES_Clear_Module_Blueprints, RESOURCES_Add_47_Influence,
           RESOURCES_Remove_47_Influence, RESOURCES_Add_10_Fragments, RESOURCES_Reset_Daily_Resource_Stats,
           RESOURCES_Delete_All_Artifacts, RESOURCES_AddArtifact_1_lv1, RESOURCES_AddArtifact_1_lv2,
           RESOURCES_AddArtifact_1_lv3, RESOURCES_AddArtifact_1_lv4, RESOURCES_AddArtifact_1_lv5,
           RESOURCES_AddArtifact_2_lv1, RESOURCES_AddArtifact_2_lv2, RESOURCES_AddArtifact_2_lv3,
           RESOURCES_AddArtifact_2_lv4, RESOURCES_AddArtifact_2_lv5, RESOURCES_AddArtifact_3_lv1,
           RESOURCES_AddArtifact_3_lv2, RESOURCES_AddArtifact_3_lv3, RESOURCES_AddArtifact_3_lv4,
           RESOURCES_AddArtifact_3_lv5, TUTORIAL_Finish_Tutorial_Step, TUTORIAL_Finish_Tutorial, TUTORIAL_Set_Step_27,
           TIME_Fast_Forward_10_Sec, TIME_Fast_Forward_1_Min, TIME_Fast_Forward_10_Min, TIME_Fast_Forward_1_Hour,
           TIME_Fast_Forward_4_Hours, TIME_Fast_Forward_8_Hours, TIME_Fast_Forward_1Day, TIME_Fast_Forward_4Days,
           TIME_Fast_Forward_20Days, MAP_Kill_All_Korvath, MAP_Unlock_Selected_Sector, MAP_Lock_Sector,
           MAP_Unlock_All_Sectors, MAP_Colonize_All_Planets, MAP_Upgrade_All_Planets_To_15,
           MAP_Upgrade_All_Planets_To_20, MAP_Upgrade_All_Planets_To_25, MAP_Upgrade_All_Planets_To_30,
           MAP_Upgrade_All_Planets_To_35, MAP_Upgrade_All_Planets_To_40, MAP_Remove_All_Shipments,
           MAP_Remove_Sector_Asteroids, MAP_Remove_All_Asteroids, MAP_Spawn_Asteroids, MAP_Upgrade_Selection,
           MAP_Abandon_Selected, MAP_Create_Asteroid_Line, MAP_Delete_Selected, MAP_Delete_All_Ships_In_Sector,
           MAP_Delete_All_Stations_In_Sector, MAP_AOE_10000, MAP_SECTOR_TELEPORTSHIPMENTS, MAP_Double_Planet_Items,
           SHIPS_Toggle_Invincible, SHIPS_Add_Battleship, SHIPS_Add_Miner, SHIPS_Add_Transport,
           SHIPS_Add_Korvath_Guardian, SHIPS_Add_Korvath_Sentinel, SHIPS_Add_Korvath_Colossus, SHIPS_Add_Phoenix,
           SHIPS_Add_Korvath_Interceptor, SHIPS_Add_Korvath_Destroyer, SHIPS_Add_Korvath_Bomber,
           SHIPS_Add_Korvath_Base1, SHIPS_Add_Korvath_Base2, SHIPS_Add_Korvath_Base3, SHIPS_Add_Random_Player_Fleet,
           SHIPS_Add_Custom_1, SHIPS_Add_Custom_2, SHIPS_Add_Custom_3, SHIPS_Add_Custom_4, SHIPS_Add_Custom_5,
           SHIPS_Recreate_Group, SHIPS_Move_Away, SHIPS_Disable, SHIPS_AddRelic, SHIPS_Duplicate_Selected,
           MISSION_Force_End_Matchmaking, MISSION_Tutorial_Red_Star, MISSION_Cancel_White_Star, MISSION_Fill_All_Slots,
           LOC_TESTING_All_Push_Notifications, LOC_TESTING_Dialogs, OBJECTIVE_SET_AT_SLOT_0, ADD_MODULE,
           ACTIVATE_MODULE);

/// A developer's wish. Every check refuses it, and no machine reads it from the wire.
class LogicDebugCommand : public CommandOfType<13, AllowedInTutorial<>> {
 public:
  static inline bool ENABLE_DEBUG_COMMANDS = false;  // whether there is a menu for them

  DebugCommandType m_type{};
  int m_selectedObjectId = 0;
  int selectedSectorQ = 0, selectedSectorR = 0;
  int DataIndex = 0;
  int64_t LongParam = 0;

  bool IsValidCommandForPlayer(LogicHumanPlayer&) override { return Refuse(); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem&, int64_t /*playerId*/) override { return Refuse(); }
  void Io(Wire& a) override {
    LogicCommand::Io(a);
    a(m_type, m_selectedObjectId, selectedSectorQ, selectedSectorR, DataIndex, LongParam);
  }
};
