#include <doctest/doctest.h>

#include <random>

#include "logic/missions/home.h"
#include "logic/players/records.h"
#include "tests/fuzz/readers.h"

TEST_CASE("damaged bytes are read or refused, whatever became of them") {
  LogicSolarSystem system;
  LogicPlayerInfo owner;
  owner.PlayerID = 5;
  HomeSystem::CreateRich(system, owner, 1000, 1);
  ChecksumDebugger values;
  StateSink state(&values);
  system.AddState(state);
  LogicChangeStaticObjectNameCommand rename;
  rename.m_newName = "Nova";
  Writer stream, command;
  int type = rename.GetCommandType();
  stream(values);
  command(type, rename);
  LogicHumanPlayer player;
  player.EconomyManager.LoadDefault();
  player.GoalManager.Slots.emplace_back().Goal.emplace().GoalTarget = 7;
  player.TechManager.m_moduleInfos[3].UpgradeLevelUnlocked = 2;
  player.InboxManager.m_messagesList.resize(2);
  const std::string_view file = "Name,Speed,HP,DamageRange\nRocket,100,5,7\n,,6,\nDrone,50,12,3\n";

  const std::pair<void (*)(std::span<const uint8_t>), std::vector<uint8_t>> sound[] = {
      {ReadSave, system.SaveToFB()},
      {ReadPlayer, player.SaveToFB(false)},
      {ReadDataFile, {file.begin(), file.end()}},
      {ReadStream, stream.m_bytes},
      {ReadCommand, command.m_bytes}};
  std::mt19937 random(1);
  for (const auto& [read, whole] : sound) {
    read(whole);
    for (int i = 0; i < 2000; ++i) {
      std::vector<uint8_t> bytes = whole;
      for (size_t changes = random() % 4; changes-- > 0;) bytes[random() % bytes.size()] = uint8_t(random());
      if (random() % 4 == 0) bytes.resize(random() % bytes.size());
      ReadDamaged(read, bytes);
    }
  }
}
