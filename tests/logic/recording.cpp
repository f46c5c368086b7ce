/*
 * Plays a kept recording again and compares what its ships do with samples stored inside it, so
 * that a change of rules or data that alters old recordings fails. Look folds the ships into one
 * number, and Watch collects these along a replay. The same Watch fills the samples of a new
 * recording, so a replay is compared with a replay, not with the first run. With RECORD set, a
 * mismatch makes a new recording instead.
 */
#include <cstdlib>
#include <fstream>
#include <iterator>

#include "logic/commands/commandmanager.h"
#include "logic/missions/redstargenerator.h"
#include "logic/players/humanplayer.h"
#include "logic/world/replay.h"
#include "tests/logic/role.h"
#include "tests/logic/ships/homestar.h"
#include "tests/play/orders.h"

// Players may watch a recording for as long as ReplayVersion is what it was then. One is kept here, to tell when the
// rules or the data have changed too much for that.

static constexpr const char *c_recording = "tests/logic/recording", *c_globals = "LogicData/csv/globals.csv";

static std::string ReadFile(const char* name) {
  // A file that cannot be opened gives an empty string. Binary mode leaves line ends as they are.
  std::ifstream file(name, std::ios::binary);
  return {std::istreambuf_iterator(file), {}};
}

static void WriteFile(const char* name, const std::string& text) { std::ofstream(name, std::ios::binary) << text; }

/// What one sees of the ships: where they are, and how they fare.
static int Look(const LogicSolarSystem& star) {
  // Multiplying by 31 at each step makes the order count: the values 1, 2 give 33, but 2, 1 give
  // 63.
  int sum = 0;
  for (const LogicCapitalShip& ship : star.SortedShips)
    for (const int value : {ship.ObjectID, ship.GetPosition().x, ship.GetPosition().y, ship.CurrentHP()})
      sum = sum * 31 + value;
  return sum;
}

/// What is to be seen every ten seconds, by subtick.
static std::map<int, int> Watch(const LogicReplay& recording) {
  std::map<int, int> seen;
  const auto star = recording.Restart();
  while (star->CurrentSubtick < recording.EndSubtickOrTick) {
    star->Subtick();
    if (star->CurrentSubtick % (10 * LogicTime::SubTicksPerSecond) == 0) seen[star->CurrentSubtick] = Look(*star);
  }
  return seen;
}

/// Each with other modules.
static void AddShips(LogicSolarSystem& star, int64_t player) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData* rows[] = {tables.GetBattleship(), tables.GetBattleship(), tables.GetBattleship(),
                                        tables.GetTransportShip(), tables.GetMinerShip()};
  // Fifteen ships take the five rows in turn, three of each kind. The star needs at least 16
  // static objects, as the first one is passed over.
  for (size_t number = 0; number < 15; ++number) {
    auto made = std::make_unique<LogicCapitalShip>(rows[number % std::size(rows)], true);
    made->SetOwnerPlayer(player);
    made->UpgradeToLevel(3);
    LogicCapitalShip& ship = star.AddFleet(std::move(made), false, star.SortedStaticObjects.All()[1 + number]);
    for (const LogicModuleSlot& slot : ship.ModuleSlots) {
      std::vector<const LogicModuleData*> fitting;
      for (const LogicModuleData& module : tables.m_lstModuleData)
        if (module.SlotType == slot.SlotType && !module.DoNotAward) fitting.push_back(&module);
      // Among 7 fitting modules, ships 0, 5 and 10, all of one kind, get entries 0, 5 and 3 in
      // slot 0. At least one module must fit each slot, as the remainder is taken by their count.
      ship.ReplaceModule(*fitting[(number + size_t(slot.SlotIndex)) % fitting.size()], 0, slot.SlotIndex);
    }
  }
}

/// Ten minutes in a red star, under a stream of orders.
static LogicReplay Record() {
  const TestClock clock(1000000);
  LogicHumanPlayer player;
  player.Id = 5;
  player.EconomyManager.LoadDefault();
  constexpr int enough = 1000000;
  player.EconomyManager.SetBCIncomeForSolarSystem(player.HomeSolarSystemId, 0, 0, 0, enough, 0, 0);
  LogicSolarSystem star(7);
  star.InitializeRandom(1);
  LogicRedStarSystemGenerator::GenerateSolarSystem(star, *LogicDataTables::Instance->GetRedStarGenData(), 3, {1},
                                                   {player.Id}, 0, 0);
  star.HexGrid.ForceEverythingVisible();
  AddShips(star, player.Id);
  // Saved once the ships are in place and before the first order, so a replay starts with this
  // fleet.
  star.RecordedReplay = std::make_shared<LogicReplay>(star.SaveToFB(false));

  OrderGiver giver(1);
  while (star.CurrentSubtick < 600 * LogicTime::SubTicksPerSecond) {
    player.EconomyManager.m_storedFuel = enough;
    if (star.CurrentSubtick % 60 == 0)
      if (const CommandRef order = giver.Next(star, player))
        star.m_commandManager->ScheduleCommand(Transmit(order), star.CurrentSubtick + 1);
    star.Subtick();
  }
  LogicReplay recording = *star.RecordedReplay;
  // Watch runs up to this end, so it must be set before the samples are taken.
  recording.EndSubtickOrTick = star.CurrentSubtick;
  recording.TickChecksums = Watch(recording);
  return recording;
}

/// Under a version that no player has recordings of.
static void RecordAnew(int lastVersion) {
  LogicReplay recording = Record();
  recording.ReplayVersion = Globals().ReplayVersion;
  // Raised only if that has not been done since the last recording: with 7 in both, the table gets
  // 8; with 7 in the recording and 9 in the table, 9 stays.
  if (recording.ReplayVersion == lastVersion) {
    std::string globals = ReadFile(c_globals);
    // The leading line break ties the match to the start of a row, so a longer name with the same
    // ending is not hit.
    const std::string name = "\nReplayVersion,";
    const size_t value = globals.find(name) + name.size();
    globals.replace(value, globals.find(',', value) - value, Text(++recording.ReplayVersion));
    WriteFile(c_globals, globals);
  }
  Writer writer;
  recording.Io(writer);
  WriteFile(c_recording, {writer.m_bytes.begin(), writer.m_bytes.end()});
}

TEST_CASE("players' recordings still show what has happened") {
  const std::string file = ReadFile(c_recording);
  const std::vector<uint8_t> bytes(file.begin(), file.end());
  LogicReplay recording;
  Reader reader(bytes);
  recording.Load(reader, false);
  if (Watch(recording) == recording.TickChecksums) return;
  if (std::getenv("RECORD")) return RecordAnew(recording.ReplayVersion);
  FAIL(
      "Players would see other flights and fights in their recordings. If you mean to change these, call "
      "RECORD=1 ./test recordings: it raises ReplayVersion, so that old recordings are no longer offered, and records "
      "anew. Commit both files with your change.");
}
