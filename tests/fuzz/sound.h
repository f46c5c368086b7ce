#pragma once

#include "logic/core/datatables.h"
#include "logic/missions/bluestargenerator.h"
#include "logic/missions/gendata.h"
#include "logic/missions/home.h"
#include "logic/missions/redstargenerator.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/players/alliance/allianceheader.h"
#include "logic/players/records.h"
#include "savedata_generated.h"
#include "tests/fuzz/readers.h"

/// The save of a star with every field written out, also those at their defaults, so that damage can reach them all.
inline std::vector<uint8_t> SaveWhole(LogicSolarSystem& system) {
  const std::vector<uint8_t> bytes = system.SaveToFB();
  const std::unique_ptr<LogicSolarSystemSaveDataT> data(GetLogicSolarSystemSaveData(bytes.data())->UnPack());
  flatbuffers::FlatBufferBuilder builder;
  builder.ForceDefaults(true);
  builder.Finish(LogicSolarSystemSaveData::Pack(builder, data.get()));
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

/// What a reader reads without complaint, to be damaged.
struct Sound {
  void (*Read)(std::span<const uint8_t>);
  std::vector<uint8_t> Bytes;
};

/// A star of each colour.
inline void AddStars(std::vector<Sound>& sound) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const std::vector<int64_t> players = {5, 6};
  LogicPlayerInfo owner;
  owner.PlayerID = 5;
  const LogicAllianceHeader alliances[2];
  LogicSolarSystem yellow, red, white, blue;
  HomeSystem::CreateRich(yellow, owner, 1000, 1);
  LogicRedStarSystemGenerator::GenerateSolarSystem(red, *tables.GetRedStarGenData(), 3, players, players, 0, 0);
  LogicWhiteStarSystemGenerator::GenerateSolarSystem(white, *tables.GetSolarSystemGenDataByName("WhiteStar"), 0,
                                                     alliances[0], alliances[1], 5, 1, 0);
  LogicBlueStarSystemGenerator::GenerateSolarSystem(blue, *tables.GetBlueStarGenData(), 0, players, 3, {});
  for (LogicSolarSystem* star : {&yellow, &red, &white, &blue}) sound.push_back({ReadSave, SaveWhole(*star)});
}

/// Something for each reader.
inline std::vector<Sound> MakeSound() {
  std::vector<Sound> sound;
  AddStars(sound);
  LogicHumanPlayer player;
  player.EconomyManager.LoadDefault();
  player.GoalManager.Slots.emplace_back().Goal.emplace().GoalTarget = 7;
  player.TechManager.m_moduleInfos[3].UpgradeLevelUnlocked = 2;
  player.InboxManager.m_messagesList.resize(2);
  sound.push_back({ReadPlayer, player.SaveToFB(false)});

  const std::string_view file = "Name,Speed,HP,DamageRange\nRocket,100,5,7\n,,6,\nDrone,50,12,3\n";
  sound.push_back({ReadDataFile, {file.begin(), file.end()}});

  ChecksumDebugger values;
  StateSink state(&values);
  LogicSolarSystem().AddState(state);
  Writer stream, command;
  stream(values);
  sound.push_back({ReadStream, stream.m_bytes});

  LogicChangeStaticObjectNameCommand rename;
  rename.m_newName = "Nova";
  int type = rename.GetCommandType();
  command(type, rename);
  sound.push_back({ReadCommand, command.m_bytes});

  LogicSolarSystem home;
  LogicPlayerInfo owner;
  owner.PlayerID = 5;
  HomeSystem::CreateRich(home, owner, 1000, 1);
  LogicReplay replay(home.SaveToFB());
  replay.ReplayVersion = 16;
  replay.Commands.push_back(std::make_shared<LogicChangeStaticObjectNameCommand>(rename));
  Writer recording;
  recording(replay);
  sound.push_back({ReadReplay, recording.m_bytes});

  LogicAlliance alliance;
  alliance.m_lstMembers.resize(2);
  alliance.Server_PendingInvites = {5, 6};
  sound.push_back({ReadAlliance, alliance.SaveToFB()});
  return sound;
}
