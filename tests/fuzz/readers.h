#pragma once

#include "logic/commands/commands.h"
#include "logic/core/datarow.h"
#include "logic/core/state.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/humanplayer.h"
#include "logic/world/projectiledata.h"
#include "logic/world/replay.h"
#include "logic/world/solarsystem.h"
#include "tests/logic/namesastexts.h"

inline void ReadSave(std::span<const uint8_t> bytes) {
  LogicSolarSystem system;
  system.LoadFromFB(bytes);
  for (int i = 0; i < 20; ++i) system.Subtick();
  system.FastForwardSystem(3600);
  system.SaveToFB();
}

inline void ReadPlayer(std::span<const uint8_t> bytes) {
  LogicHumanPlayer player;
  player.LoadFromFB(bytes);
  for (const LogicPlayerGoalSlot& slot : player.GoalManager.Slots)
    if (slot.Goal) slot.Goal->GetDescription();
  player.TechManager.CalculateWhiteStarMatchmakingScore();
  player.EconomyManager.CreditIncomePerDayReport.AddNumber(1, 1);
  player.SaveToFB(true);
}

inline void ReadDataFile(std::span<const uint8_t> bytes) {
  const NamesAsTexts texts;
  for (const CsvRow& row : CsvTable::Load({bytes.begin(), bytes.end()}, true).Rows) LogicProjectileData().Load(row);
}

inline void ReadStream(std::span<const uint8_t> bytes) {
  ChecksumDebugger values;
  Reader reader(bytes);
  reader(values);
}

inline void ReadCommand(std::span<const uint8_t> bytes) {
  CommandRef command;
  Reader reader(bytes);
  IoCommand(reader, command);
}

inline void ReadReplay(std::span<const uint8_t> bytes) {
  LogicReplay replay;
  Reader reader(bytes);
  replay.Load(reader, true);
  const auto system = replay.Restart();
  for (int i = 0; i < 20; ++i) system->Subtick();
}

inline void ReadAlliance(std::span<const uint8_t> bytes) {
  LogicAlliance alliance;
  alliance.LoadFromFB(bytes);
  alliance.SaveToFB();
}

/// Damaged bytes may be read or refused. Anything else ends the program, or the test.
inline void ReadDamaged(void (*read)(std::span<const uint8_t>), std::span<const uint8_t> bytes) {
  try {
    read(bytes);
  } catch (const DataError&) {
  }
}
