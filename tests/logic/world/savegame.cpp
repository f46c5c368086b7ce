/*
 * Tests that the state of a star system survives being saved, loaded, fast-forwarded, replayed and
 * previewed. Most cases build a system, take it along two paths, such as lived and reloaded or
 * played and played again, and compare checksums, logs or levels. The others feed the loader
 * damaged or old data, which it must refuse with a DataError or upgrade. Comparisons hold only if
 * both paths get the same orders at the same ticks, so random choices come from fixed seeds.
 */
#include <doctest/doctest.h>

#include "logic/commands/commandmanager.h"
#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/home.h"
#include "logic/missions/redstar.h"
#include "logic/missions/redstargenerator.h"
#include "logic/players/records.h"
#include "logic/savedata/savebuffer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/projectile.h"
#include "logic/world/projectiledata.h"
#include "logic/world/replay.h"
#include "logic/world/sectordata.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"
#include "logic/world/stardata.h"
#include "logic/world/timemachine.h"
#include "savedata.h"
#include "tests/logic/role.h"
#include "tests/logic/world/systems.h"

// The seed alone tells one home from another: system id, owner and time are fixed. Two calls with
// the same seed can therefore serve as twins.
static std::unique_ptr<LogicSolarSystem> MakeHome(int seed) {
  auto system = std::make_unique<LogicSolarSystem>(77);
  LogicPlayerInfo owner;
  owner.PlayerID = 5;
  HomeSystem::CreateRich(*system, owner, 1000, seed);
  return system;
}

/// A red star with armed ships of two players in it.
static std::unique_ptr<LogicSolarSystem> MakeRedStar(int level) {
  // Players 5 and 6 take turns as owners, five ships each. The ships are placed at the static
  // objects 1 to 10 of the sorted list, so the generated system must have at least eleven.
  const std::vector<int64_t> players = {5, 6};
  auto system = std::make_unique<LogicSolarSystem>(78);
  system->InitializeRandom(level);
  LogicRedStarSystemGenerator::GenerateSolarSystem(*system, *LogicDataTables::Instance->GetRedStarGenData(), level,
                                                   players, players, 0, 0);
  for (int i = 0; i < 10; ++i) {
    auto ship = std::make_unique<LogicCapitalShip>(LogicDataTables::Instance->GetBattleship(), true);
    ship->SetOwnerPlayer(players[i % 2]);
    ship->UpgradeToLevel(5);
    system->AddFleet(std::move(ship), false, system->SortedStaticObjects.All()[1 + i]);
  }
  return system;
}

/// Sends a ship of the owner somewhere, and now and then fires a rocket at where it was.
static void GiveOrder(LogicSolarSystem& system, int seed) {
  // The generator is seeded by the caller, so two systems in the same state draw the same ship,
  // target and rocket. If their lists differed, the orders would drift apart as well, and the
  // checksums with them.
  LogicRandom rng(seed);
  LogicCapitalShip& ship = *system.SortedShips.All()[rng.Next(int(system.SortedShips.size()))];
  LogicStaticObject& target = *system.SortedStaticObjects.All()[rng.Next(int(system.SortedStaticObjects.size()))];
  if (ship.OwnerPlayerId != 0) ship.TravelTo(target);
  // Next(4) gives 0 to 3, so about one order in four goes on to fire.
  if (rng.Next(4) != 0) return;
  auto rocket = std::make_unique<LogicProjectile>(nullptr, true);
  rocket->Initialize(LogicDataTables::Instance->m_lstProjectiles[0], 0, system.OwnerPlayerId);
  // The position has to be set before the move below, which hands the rocket over to the system.
  // Its waypoint is the target that the ship was given, and it can be added only through the
  // reference that AddProjectile returns.
  rocket->m_position = ship.m_position;
  system.AddProjectile(std::move(rocket)).GetWaypointTravelComponent()->AddWaypoint(&target);
}

TEST_CASE("a saved system goes on like the one that was never saved") {
  // The clock is set for the whole test, so that real time passing between two steps cannot make
  // the systems differ.
  const TestClock clock(1000);
  LogicSolarSystemListener silentHost;
  for (int seed = 1; seed <= 13; ++seed) {
    // Seeds 1 to 3 give homes, and 4 to 13 give red stars of level 1 to 10.
    const auto system = seed <= 3 ? MakeHome(seed) : MakeRedStar(seed - 3);
    auto copy = Reload(*system);
    // A red star may end in a supernova, which leaves m_star null. The run stops there, before
    // 10000 ticks are over.
    for (int tick = 0; tick < 10000 && system->m_star; ++tick) {
      // The copy is made from the copy, not from the original, so whatever a save loses adds up
      // over the reloads. As 777 is no multiple of 50, the reloads fall at varying distances from
      // the last order. Tick 0 reloads at once, which covers saving a system that has just been
      // loaded.
      if (tick % 777 == 0) copy = Reload(*copy);
      copy->Listener = &silentHost;  // changes nothing
      if (tick % 50 == 0)
        for (LogicSolarSystem* each : {system.get(), copy.get()}) GiveOrder(*each, tick);
      RunTicks(*system, 1);
      RunTicks(*copy, 1);
      // Comparing after each tick names the first tick that went wrong. FAIL ends the test there,
      // since later differences would only follow from this one.
      if (system->CalculateChecksum() == copy->CalculateChecksum()) continue;
      FAIL("seed ", seed, ", tick ", tick, ": ", system->FirstDifference(*copy));
    }
    CHECK(system->SaveToFB() == copy->SaveToFB());  // also what does not count in the checksum
  }
}

// Puts the levels of all planets and buildings into one string, in the order of the sorted list.
// Two systems with the same objects can then be compared at once, and a failed check prints both
// texts.
static std::string GetLevels(const LogicSolarSystem& system) {
  std::string levels;
  for (const LogicStaticObject& object : system.SortedStaticObjects) {
    if (auto* planet = dynamic_cast<const LogicPlanet*>(&object)) levels += Text(" planet ", planet->m_upgradeLevel);
    if (auto* b = dynamic_cast<const LogicSpaceBuilding*>(&object))
      levels += Text(" ", b->m_data->m_name, b->m_upgradeLevel);
  }
  return levels;
}

namespace {
/// What miners bring to the owner.
struct Tank : LogicSolarSystemListener {
  int Hydrogen = 0, LastDelivery = 0;
  bool IsAsked = false;  // whether there is room for more

  // Remembers the latest delivery as well as the sum, because the test uses the size of one
  // delivery as its tolerance. The flag is only raised here, and the loop that runs the ticks
  // answers it later.
  void AddHydrogenFromMiningToPlayer(int64_t, int amount, int64_t) override {
    Hydrogen += LastDelivery = amount;
    IsAsked = true;
  }
};
}  // namespace

TEST_CASE("a day away is like a day at home") {
  Tank lived, skipped;
  std::vector<std::unique_ptr<LogicSolarSystem>> systems;
  for (Tank* tank : {&lived, &skipped}) {
    // Both systems come from seed 4 and get the same orders below, so only the way their day
    // passes differs.
    LogicSolarSystem& system = *systems.emplace_back(MakeHome(4));
    system.Listener = tank;
    for (LogicCapitalShip& ship : system.SortedShips) {
      // Ships without an owner are taken out of the list while it is being walked, so the loop
      // relies on iterators that survive a removal.
      if (ship.OwnerPlayerId == 0) system.RemoveFleet(ship, false);
      else if (ship.IsMiningFleet()) ship.TravelTo(*system.GetClosestStaticObject<LogicAsteroidField>(ship.m_position));
    }
    for (LogicStaticObject& object : system.SortedStaticObjects) {
      if (auto* planet = dynamic_cast<LogicPlanet*>(&object)) planet->UpgradePlanet();
      if (auto* building = dynamic_cast<LogicSpaceBuilding*>(&object); building && building->CanBeUpgraded())
        building->StartConstructionOrUpgradeToNextLevel();
      // An index of -1 marks a sector that is not explored yet. The scout is asked for each of
      // them, so exploration goes on during the day.
      if (auto* scout = object.GetLogicComponent<LogicScoutComponent>())
        for (const LogicSector& sector : system.HexGrid.Sectors)
          if (sector.SectorDataIndex == -1) scout->StartScoutingSector(sector);
    }
  }
  for (int tick = 0; tick < LogicTime::TicksPerDay; ++tick) {
    RunTicks(*systems[0], 1);
    // The answer is given after the tick, not from within the callback. std::exchange reads and
    // clears the flag in one step, so a tick with deliveries is answered once, however many there
    // were.
    if (std::exchange(lived.IsAsked, false)) systems[0]->SetOwnerPlayerHydrogenStatus(false);
  }
  // 86400 seconds are the same day that the loop above lives through tick by tick. The skipped
  // system never gets a hydrogen status from here.
  systems[1]->FastForwardSystem(86400);
  RunTicks(*systems[1], 1);
  // Without a second delivery the next check would prove little, as its tolerance would be as
  // large as the whole sum.
  CHECK(lived.Hydrogen > lived.LastDelivery);
  // A miner may be just before or just after unloading when the day ends, so the sums may differ
  // by one delivery but not by more.
  CHECK(std::abs(lived.Hydrogen - skipped.Hydrogen) <= lived.LastDelivery);
  CHECK(systems[0]->HexGrid.GetNumExploredSectors() == systems[1]->HexGrid.GetNumExploredSectors());
  CHECK(GetLevels(*systems[0]) == GetLevels(*systems[1]));
}

TEST_CASE("a save that nothing could play on with is refused") {
  using Save = LogicSolarSystemSaveDataT;
  // Each entry pairs a name for the failure message with a function that spoils one thing in an
  // unpacked save. The lambdas capture nothing, which is what lets them turn into plain function
  // pointers.
  const std::pair<const char*, void (*)(Save&)> faults[] = {
      {"a ship travels before it departs",
       [](Save& s) {
         for (auto& ship : s.Fleets)
           if (ship->WaypointTravelComponent->Travelling) ship->WaypointTravelComponent->PrepTicks = 5;
       }},
      {"a planet owes a million shipments", [](Save& s) { s.Planets[0]->ShipmentAmountRemainder = 100000000; }},
      {"time runs too fast", [](Save& s) { s.TimeModulationFactor = INT_MAX; }},
      {"a tick takes no time", [](Save& s) { s.TickConfig = std::make_unique<CustomTickConfigSaveDataT>(); }},
      {"a sector has no row", [](Save& s) { s.HexMap->Cells[0]->SectorDataIndex = 9999; }},
      {"sectors have no size", [](Save& s) { s.HexMap->EdgeSize = 0; }},
      {"a moon stands still", [](Save& s) { s.Moons[0]->OrbitComponent->Period = 0; }},
      {"two objects share an id",
       [](Save& s) { s.Moons[0]->Baseclass->Baseclass->ObjectId = s.Planets[0]->Baseclass->Baseclass->ObjectId; }},
  };
  const auto system = MakeHome(1);
  LogicCapitalShip& ship = *system->SortedShips.All()[0];
  // The first fault touches only ships that are travelling and would change nothing without one.
  // So a ship is sent off, and ticks run until it has really departed, before the save is made.
  ship.TravelTo(*system->SortedStaticObjects.All().back());
  while (!ship.GetWaypointTravelComponent()->IsTravelling()) RunTicks(*system, 1);
  const std::vector<uint8_t> sound = system->SaveToFB();
  for (const auto& [name, damage] : faults) {
    CAPTURE(name);
    // The intact bytes are unpacked anew for each fault, so every save has just one thing wrong
    // with it.
    const auto save = UnpackSave<Save>(sound);
    damage(*save);
    // The damaged save is packed properly again. It is the content that has to be refused here,
    // not unreadable bytes.
    CHECK_THROWS_AS(LogicSolarSystem().LoadFromFB(PackSave(*save)), DataError);
  }
}

TEST_CASE("old saves are brought up to date, step by step") {
  SystemHost host;
  LogicSolarSystem system;
  system.OwnerPlayerId = 5;
  system.Listener = &host;
  system.GenerateHexGrid(2, 2, 2, 4000);
  LogicSector& sector = *system.HexGrid.GetSector(1, 0);
  // This kind of sector calls for an anomaly, but the system has none yet, as in a save from
  // before it existed.
  sector.SectorDataIndex = LogicYellowStarSectorData::SectorWithBSAnomaly->m_dataIndex;
  auto& field = system.AddStaticObject(std::make_unique<LogicAsteroidField>());
  field.deprecated_MineralQuantityRemaining = 3;

  // From version 9 the anomaly is created in its sector, but the minerals are left alone: their
  // step belongs to older versions, so the new field stays 0 although the old one holds 3.
  system.Version = 9;
  system.PerformSystemUpgradeIfNeeded();
  CHECK(system.Version == LogicSolarSystem::MaxSolarSystemVersion);
  CHECK(field.MineralQuantityRemainingFP == 0);
  REQUIRE(system.BSAnomaly);
  CHECK(system.HexGrid.GetSectorAtPosition(system.BSAnomaly->m_position) == &sector);

  // Going back to version 6 makes the mineral step run too. It turns 3 whole units into 30000,
  // which is a fixed-point number with a factor of 10000.
  system.Version = 6;
  system.PerformSystemUpgradeIfNeeded();
  CHECK(field.MineralQuantityRemainingFP == 30000);
}

TEST_CASE("asteroids that an old save gets anew are not empty") {
  const auto system = MakeHome(1);
  auto& sectors = system->HexGrid.Sectors;
  // The result is used without comparing it to the end, so the home must have at least one
  // unexplored sector.
  LogicSector& empty = *std::ranges::find(sectors, -1, &LogicSector::SectorDataIndex);
  // The sector is now visible but has no row. The upgrade from version 0 has to choose one for it.
  empty.SetVisibleForPlayer(0);
  system->Version = 0;
  system->PerformSystemUpgradeIfNeeded();
  CHECK(empty.SectorDataIndex != -1);
  int numFields = 0;
  for (const LogicStaticObject& object : system->SortedStaticObjects) {
    const auto* field = dynamic_cast<const LogicAsteroidField*>(&object);
    if (!field) continue;
    ++numFields;
    CHECK(field->MineralQuantityRemainingFP > 0);
  }
  // Makes sure that the loop above has checked at least one field.
  CHECK(numFields > 0);
}

TEST_CASE("an odd system can be saved, and is refused when it is loaded") {
  const auto system = MakeHome(1);
  // A remainder of 100 is out of the range that loading accepts. Saving does not test it, so the
  // error comes from the loading half of Reload, as the second check shows.
  system->GetHomePlanet()->ShipmentAmtRemainder = 100;
  CHECK_THROWS_AS(Reload(*system), DataError);
  CHECK_NOTHROW(system->SaveToFB());
}

TEST_CASE("a time machine shows the same future again and again") {
  const auto system = std::make_shared<LogicSolarSystem>(3);
  system->CustomStarType = 2;
  system->GenerateHexGrid(1, 1, 1, 4000);
  system->CreateStar(*LogicDataTables::Instance->GetWhiteStar());
  system->CatchUpToTick(100);
  auto entry = std::make_shared<LogicCommandAddLogEntry>();
  LogicTimeMachine machine;
  // The orders are for ticks 110 and 130, and the machine starts at 100 and goes to 120. Just one
  // of them may therefore show up in the log.
  machine.Initialize(system, {{110, {entry}}, {130, {entry}}}, true);
  CHECK(machine.m_initialTick == 100);
  std::vector<int> checksums;
  for (int i = 0; i < 2; ++i) {
    // Goes back to tick 100 before each round. Without it the second round would begin at tick 120
    // and prove nothing about repeating.
    machine.ReloadInitialState();
    CHECK(machine.SS0->client_FuturePreviewMode);
    machine.AdvanceToFutureTick(120);
    CHECK(machine.SS0->SystemLog.size() == 1);
    checksums.push_back(machine.SS0->CalculateChecksum());
  }
  CHECK(checksums[0] == checksums[1]);
  CHECK(machine.SS0->m_tickConfig->LastSimulatedTick == 120);
}

TEST_CASE("the future knows what the live star is given meanwhile") {
  const auto system = std::make_shared<LogicSolarSystem>(3);
  system->CreateStar(*LogicDataTables::Instance->GetWhiteStar());
  // The length of a tick in subticks, which is the unit in which live commands are timed.
  const int period = system->m_tickConfig->TickPeriodInSec * LogicTime::SubTicksPerSecond;
  system->m_nextTickSubtick = 50;
  const auto live = std::make_shared<LogicCommandAddLogEntry>(), planned = std::make_shared<LogicCommandAddLogEntry>();
  planned->ScheduledSubtickOrTick = 10;
  system->m_commandManager->ScheduleCommand(live, 50);
  LogicTimeMachine machine;
  machine.Initialize(system, {{10, {planned}}}, true);
  CHECK(machine.SS0->SystemLog.size() == 1);
  // Ticks fall at subtick 50 and then once every period. Subtick 51 is just too late for the
  // first, so its entry appears at tick 1, and 51 + 9 * period is just too late for tick 9 and
  // appears at tick 10. The planned command is now known twice, from the plan and from the live
  // star, but must count once: tick 10 raises the log from 2 to 3, not to 4.
  machine.AddLiveCommands({{live, 51}, {planned, 51 + 9 * period}});
  machine.ReloadInitialState();
  for (const auto& [tick, numEntries] : {std::pair(0, 1), {1, 2}, {9, 2}, {10, 3}}) {
    machine.AdvanceToFutureTick(tick);
    CHECK(machine.SS0->SystemLog.size() == size_t(numEntries));
  }
}

TEST_CASE("a ship that jumps out is gone from the future, too") {
  const auto system = std::make_shared<LogicSolarSystem>(3);
  system->CreateStar(*LogicDataTables::Instance->GetWhiteStar());
  LogicCapitalShip& ship =
      system->AddFleet(std::make_unique<LogicCapitalShip>(LogicDataTables::Instance->GetBattleship(), true));
  LogicTimeMachine machine;
  machine.Initialize(system, {}, true);
  machine.AdvanceToFutureTick(1);
  CHECK(system->SortedShips.size() == 1);
  // Only the machine runs ticks here, and no state is reloaded, so its steps can be seen in the
  // system that it was given. The ship is still there after tick 1 and has to leave in tick 2.
  ship.PendingJump = true;
  machine.AdvanceToFutureTick(2);
  CHECK(system->SortedShips.size() == 0);
}

TEST_CASE("a time machine shows the past from the first tick of its recording, again and again") {
  LogicSolarSystem system(3);
  system.CustomStarType = 2;
  system.GenerateHexGrid(1, 1, 1, 4000);
  system.CreateStar(*LogicDataTables::Instance->GetWhiteStar());
  LogicReplay recording(system.SaveToFB());
  recording.SolarSystemId = 3;
  recording.FirstSimulationTick = 100;
  // The order for tick 100, the first of the recording, has to be carried out by InitializePast
  // itself, so the log starts with one entry. Advancing to 120 adds that of 110, and the one of
  // 130 stays out.
  for (int tick : {100, 110, 130}) {
    recording.Commands.push_back(std::make_shared<LogicCommandAddLogEntry>());
    recording.Commands.back()->ScheduledSubtickOrTick = tick;
  }
  LogicTimeMachine machine;
  machine.InitializePast(recording);
  for (int i = 0; i < 2; ++i) {
    CHECK((machine.m_initialTick == 100 && machine.SS0->SystemLog.size() == 1));
    machine.AdvanceToFutureTick(120);
    CHECK(machine.SS0->SystemLog.size() == 2);
    // Reloading must bring back the log with one entry, which the next round checks first.
    machine.ReloadInitialState();
  }
}

TEST_CASE("an order for the future comes too late for ticks that the live star has run meanwhile") {
  const auto system = std::make_shared<LogicSolarSystem>(3);
  system->CreateStar(*LogicDataTables::Instance->GetWhiteStar());
  LogicTimeMachine machine;
  machine.Initialize(system, {}, true);
  // While the next tick is still ahead, an order can be in time for tick 1. Once it is due the
  // answer is 2, and each full 60 seconds of delay add one more: -59 still gives 2, -60 gives 3,
  // and -600 gives 2 + 10 = 12.
  for (auto [secondsToNextTick, tick] : {std::pair(1, 1), {0, 2}, {-59, 2}, {-60, 3}, {-600, 12}})
    CHECK(machine.GetFirstTickToCome(secondsToNextTick) == tick);
}

TEST_CASE("recordings of all versions can be played") {
  // The first tick is expected back from version 15 on and the tick checksums from version 16 on.
  // Older versions leave both at 0.
  for (auto [version, firstTick, checksum] : {std::tuple(9, 0, 0), {15, 7, 0}, {16, 7, 99}}) {
    LogicReplay replay, loaded;
    replay.ReplayVersion = version;
    replay.SolarSystemInitialStatus = {1, 2, 3};
    replay.Commands.push_back(std::make_shared<LogicCommandAddLogEntry>());
    // Filled before writing, but expected to be empty after loading in all three versions.
    replay.ReplayChecksums[5].addParam("a", 1);
    replay.FirstSimulationTick = 7;
    replay.TickChecksums[8] = 99;
    Writer writer;
    replay.Io(writer);
    Reader reader(writer.m_bytes);
    loaded.Load(reader, false);
    CHECK(loaded.Commands.size() == 1);
    CHECK(loaded.ReplayChecksums.empty());
    CHECK(loaded.FirstSimulationTick == firstTick);
    CHECK(loaded.TickChecksums[8] == checksum);
  }
}

TEST_CASE("a supernova spares only the ships that are leaving") {
  struct Witness : SystemHost {
    bool HasSeenStar = false;
    // The listener has to be told while the star still exists, so m_star is looked at during the
    // call and not afterwards.
    void OnStarWentSupernova(LogicSolarSystem& system) override { HasSeenStar = system.m_star != nullptr; }
  } witness;
  LogicSolarSystem system;
  system.Listener = &witness;
  system.RedStarStats = std::make_unique<LogicRedStarMissionStats>();
  system.GenerateHexGrid(2, 2, 2, 4000);
  LogicStarData row = *LogicDataTables::Instance->GetWhiteStar();
  // A factor of 0 keeps the star from slowing time, so that the ticks below are ordinary ones, ten
  // to a second.
  row.TimeSlowdownFactor = 0;
  system.CreateStar(row).m_supernovaTimer.emplace(60);
  system.AddStaticObject(std::make_unique<LogicAsteroidField>());
  for (bool isLeaving : {false, true}) {
    auto ship = std::make_unique<LogicCapitalShip>(LogicDataTables::Instance->GetBattleship(), true);
    ship->SetOwnerPlayer(7);
    ship->PendingJump = isLeaving;
    system.AddFleet(std::move(ship));
  }
  // The timer holds 60 seconds. After 590 ticks 59 of them are over, and tick 591, the first of
  // the sixtieth second, sets off the supernova.
  RunTicks(system, 590);
  CHECK(system.SortedShips.size() == 2);
  RunTicks(system, 1);
  CHECK(witness.HasSeenStar);
  CHECK(!system.m_star);
  CHECK(system.SortedStaticObjects.size() == 0);
  REQUIRE(system.AllObjects.size() == 1);
  CHECK(system.SortedShips.All()[0]->PendingJump);
  // The system must be able to go on ticking without a star.
  RunTicks(system, 10);
}
