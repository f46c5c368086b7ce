/*
 * Tests the clockwork of LogicSolarSystem and what hangs on it: ticks, fast-forwards, slowed or
 * modulated time, checksums, notifications, the log and access to missions. Small objects defined
 * in the tests, such as Counter and Egg, are added to a system and record when it calls them, so
 * time can be checked by comparing plain lists. A second is ten ticks, and some cases advance by
 * single subticks below that. Where state is compared, both systems must have run equally far.
 */
#include "logic/world/solarsystem.h"

#include <doctest/doctest.h>

#include "logic/commands/commands.h"
#include "logic/core/state.h"
#include "logic/ships/capitalship.h"
#include "logic/world/moon.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/stardata.h"
#include "tests/logic/role.h"
#include "tests/logic/world/systems.h"

// Makes a moon that circles the origin once in 100 seconds, which is 1000 ticks. It is not tied to
// a planet, so only the radius matters.
static LogicMoon& AddMoon(LogicSolarSystem& system, int radius) {
  LogicMoon& moon = system.AddStaticObject(std::make_unique<LogicMoon>(true));
  moon.SetMoonSize(100);
  moon.GetOrbitComponent()->m_distanceFromOrbitCenter = radius;
  moon.GetOrbitComponent()->m_periodInSeconds = 100;
  return moon;
}

TEST_CASE("a moon circles its planet, also while nobody watches") {
  LogicSolarSystem system;
  const LogicMoon& moon = AddMoon(system, 1000);
  // The moon moves once a second: it rests for ten ticks and takes its first step in the eleventh.
  // After 251 ticks it has done a quarter of its circle, after 1001 all of it. Positions are
  // approximate, so the quarter ends at {16, 999} and not at {0, 1000}.
  const std::pair<int, LogicVector2> places[] = {{10, {1000, 0}}, {1, {998, 51}}, {240, {16, 999}}, {750, {1000, 0}}};
  for (auto [ticks, place] : places) {
    RunTicks(system, ticks);
    CHECK(moon.m_position == place);
  }
  // 25 seconds are another quarter, so the moon has to be where it was after tick 251. The tick
  // that follows puts it there.
  system.FastForwardSystem(25);
  RunTicks(system, 1);
  CHECK(moon.m_position == LogicVector2{16, 999});
}

TEST_CASE("a loaded system is equal and stays equal, and a damaged save is refused") {
  LogicSolarSystem system, copy;
  for (int radius : {1000, 2000, 3000}) AddMoon(system, radius);
  system.SystemLog.emplace_back().ObjectID = 12;
  RunTicks(system, 123);
  std::vector<uint8_t> bytes = system.SaveToFB();
  // A FlatBuffer begins with a four-byte offset, and its file identifier comes right after that.
  CHECK(std::string(bytes.begin() + 4, bytes.begin() + 8) == "QSSV");
  copy.LoadFromFB(bytes);
  CHECK(copy.SystemLog[0].ObjectID == 12);
  // Both systems must stand at the same subtick before they are run side by side.
  copy.CurrentSubtick = system.CurrentSubtick;
  // 0 ticks compares the state as it was loaded, and the longer runs show whether something that
  // was not saved matters later.
  for (int ticks : {0, 1, 1000}) {
    RunTicks(system, ticks);
    RunTicks(copy, ticks);
    CHECK(system.FirstDifference(copy) == "");
    CHECK(system.CalculateChecksum() == copy.CalculateChecksum());
  }

  bytes.resize(bytes.size() / 2);
  CHECK_THROWS_AS(LogicSolarSystem().LoadFromFB(bytes), DataError);
}

TEST_CASE("state counts with its weights and shows without them") {
  LogicGameObject object;
  object.ObjectID = 3;
  object.m_position = {10, -4};
  // One more than the largest 32-bit int. It is expected to count as 1.
  object.OwnerPlayerId = 2147483648;
  ChecksumDebugger values, expected;
  StateSink state(&values);
  object.AddState(state);
  // The id counts 3, x counts 3 * 10, y counts 3 * -4 and the owner 1, which makes 22. The list
  // below has the same values without the factor 3.
  CHECK(state.GetChecksum() == 3 + 3 * 10 - 3 * 4 + 1);
  const std::pair<const char*, int> names[] = {{"LGO_OID_3", 3},  {"OBJ_IDX_IN_SS_LIST_3", 0},
                                               {"OID3_owner", 1}, {"OID_3_x", 10},
                                               {"OID_3_y", -4},   {"OID_3_twrm", 0}};
  for (auto [name, value] : names) expected.addParam(name, value);
  CHECK(values.FirstDifference(expected) == "");
}

TEST_CASE("a walk meets every object once, whatever happens to the list") {
  LogicGameObject objects[6];
  SortedList<LogicGameObject*> list;
  for (int i = 0; i < 6; ++i) objects[i].ObjectID = i;
  // Added out of order on purpose, as the list sorts by id.
  for (int i : {4, 1, 2, 3}) list.Add(&objects[i]);
  std::vector<int> met;
  for (const LogicGameObject& object : list) {
    met.push_back(object.ObjectID);
    if (object.ObjectID != 2) continue;
    // The walk stands at 2 when the list changes under it. 3 is gone before its turn, 0 sorts
    // before the current place and is not visited any more, and 5 sorts after it and still is.
    // That leaves 1, 2, 4, 5.
    for (int gone : {1, 2, 3}) list.Remove(gone);
    for (int added : {0, 5}) list.Add(&objects[added]);
  }
  CHECK(met == std::vector{1, 2, 4, 5});
}

TEST_CASE("what is born or dies in a tick does so at its end") {
  struct Egg : LogicStaticObject {
    explicit Egg(std::vector<int>& log) : m_log(log) {}
    ~Egg() override { m_log.push_back(-ObjectID); }
    void Tick() override {
      m_log.push_back(ObjectID);
      m_solarSystem->AddStaticObject(std::make_unique<Egg>(m_log));
      DestroyObject();
    }
    std::vector<int>& m_log;
  };
  // Declared before the system, so that eggs which die with the system can still write to it.
  std::vector<int> log;
  LogicSolarSystem system;
  // Takes id 0, so that the egg gets 1. The destructor logs the negative id, and for 0 that could
  // not be told from a tick.
  system.AddStaticObject(std::make_unique<LogicStaticObject>());
  system.AddStaticObject(std::make_unique<Egg>(log));
  RunTicks(system, 2);
  // Egg 1 ticks once and is destructed before egg 2, which it laid, has its first tick. No -2 is
  // there yet, so egg 2 still exists in memory when the second tick returns.
  CHECK(log == std::vector{1, -1, 2});
}

TEST_CASE("a countdown ends once, in a tick or in a fast-forward") {
  // One counter rests at 0, the other at -1. Going from 1 to 0 does not end the second one, a step
  // of 10 stops at the resting value, and a counter that already rests does not report its end
  // again.
  int upgrade = 2, disabled = 1;
  CHECK(!CountDown(upgrade));
  CHECK(!CountDown(disabled, 1, -1));
  CHECK((CountDown(upgrade, 10) && upgrade == 0));
  CHECK((CountDown(disabled, 10, -1) && disabled == -1));
  CHECK(!CountDown(upgrade, 10));
  CHECK(GetSecondsToEnd(20) == 3);
}

TEST_CASE("a rename is checked, with a reason for the player") {
  struct Outpost : LogicStaticObject {
    bool CanChangeName() const override { return true; }
  };
  LogicSolarSystem system;
  LogicChangeStaticObjectNameCommand command;
  command.m_objectId = system.AddStaticObject(std::make_unique<Outpost>()).ObjectID;
  // The first name has two characters but takes three bytes in UTF-8, and the second has exactly
  // 17 characters.
  for (auto [name, error] :
       {std::pair("Ñu", "TID_ERROR_NAME_TOO_SHORT"), {"17 characters old", "TID_ERROR_NAME_TOO_LONG"}}) {
    command.m_newName = name;
    CHECK(!command.IsValidCommandForSolarSystem(system, 0));
    CHECK(command.ErrorTID == error);
  }
  command.m_newName = "Ñandú";
  // The outpost was never given an owner, so player 0 may rename it and player 1 may not.
  CHECK(!command.IsValidCommandForSolarSystem(system, 1));
  CHECK(command.IsValidCommandForSolarSystem(system, 0));
}

TEST_CASE("a value that only the other step has is a difference") {
  ChecksumDebugger one, two;
  one.addParam("a", 1);
  two.addParam("a", 1);
  two.addParam("b", 2);
  CHECK(one.FirstDifference(two) == "nothing against b = 2");
  CHECK(two.FirstDifference(one) == "b = 2 against nothing");
}

TEST_CASE("a system counts as it always did, value by value") {
  LogicSolarSystem system;
  system.GenerateHexGrid(2, 2, 2, 4000);
  // One sector in the middle, with rings of 6 and 12 around it.
  CHECK(system.HexGrid.Sectors.size() == 19);
  // These are recorded numbers. A change to what is counted, to its weight or to its order of
  // events in a tick can alter them, and checksums stored earlier would no longer match.
  CHECK(system.CalculateChecksum() == 826611);
  RunTicks(system, 1);
  CHECK(system.CalculateChecksum() == 826573);

  ChecksumDebugger values;
  StateSink state(&values);
  system.AddState(state);
  // Each key may be added once per sink, so that two values cannot hide behind one name.
  CHECK_THROWS_WITH(system.AddState(state), "Key NEXTOBJID already added to checksum");

  LogicSolarSystem other;
  other.GenerateHexGrid(2, 2, 2, 4000);
  // One tick is two subticks. Setting them here removes that difference, and the first one left is
  // the countdown that the tick has lowered.
  other.CurrentSubtick = 2;
  CHECK(system.FirstDifference(other) == "SSTRJREF = 35999 against SSTRJREF = 36000");
}

namespace {
/// Counts its own ticks, and the seconds it was fast-forwarded at once. Notes when that was.
struct Counter : LogicGameObject {
  int Ticks = 0, Limit = INT_MAX;
  std::vector<int> Steps, Times;
  void Tick() override { ++Ticks; }
  // Tells the system how many seconds it may skip at once, which is how a test forces a
  // fast-forward to be split.
  int GetMaxFastForwardTime() const override { return Limit; }
  void FastForwardTime(int numSeconds) override {
    Steps.push_back(numSeconds);
    Times.push_back(m_solarSystem->GetFastForwardAwareTimestamp());
  }
};
}  // namespace

static Counter& AddCounter(LogicSolarSystem& system) {
  auto counter = std::make_unique<Counter>();
  // The reference is taken before the pointer is moved away. The object itself stays where it is,
  // now owned by the system.
  Counter& added = *counter;
  system.AddGameObject(std::move(counter));
  return added;
}

TEST_CASE("modulated time runs whole ticks and keeps the rest") {
  // 10000 is normal speed. At 25000 each tick is worth 2.5, so 2 run and the half is kept, and the
  // next time 3 run. At 7500 the sums are 0.75, 1.5, 2.25 and 3, which gives 0, 1, 1, 1.
  for (auto [factor, expected] :
       {std::pair(10000, std::vector{1, 1, 1, 1}), {25000, {2, 3, 2, 3}}, {7500, {0, 1, 1, 1}}}) {
    LogicSolarSystem system;
    const Counter& counter = AddCounter(system);
    system.TimeModulatorFactor = factor;
    std::vector<int> ticks;
    for (int i = 0; i < 4; ++i) {
      const int before = counter.Ticks;
      RunTicks(system, 1);
      ticks.push_back(counter.Ticks - before);
    }
    CHECK(ticks == expected);
  }
}

TEST_CASE("a time warp makes what it covers tick more often, or less") {
  LogicModuleData data;
  data.EffectRadius = 1000;
  LogicCapitalShip ship;
  // The module gets the address of the data, so the factor set in each round below reaches it. The
  // ship has to be moved to the new system each time as well.
  LogicModule module(&data, ship);
  // This factor is in percent: 30 makes 3 ticks out of 10, and 250 makes 10 out of 4. Both lists
  // end where the sum is whole, so the remainder must be back at 0.
  for (auto [factor, expected] : {std::pair(30, std::vector{1, 0, 0, 1, 0, 0, 1, 0, 0, 0}), {250, {2, 3, 2, 3}}}) {
    LogicSolarSystem system;
    ship.m_solarSystem = &system;
    data.TimeWarpFactor = factor;
    system.AddActiveTimeWarp(module);
    Counter& covered = AddCounter(system);
    Counter& outside = AddCounter(system);
    outside.m_position = {2000, 0};
    std::vector<int> ticks;
    for (size_t i = 0; i < expected.size(); ++i) {
      const int before = covered.Ticks;
      RunTicks(system, 1);
      ticks.push_back(covered.Ticks - before);
    }
    CHECK(ticks == expected);
    CHECK(outside.Ticks == int(expected.size()));
    CHECK(covered.m_timeWarpRemainder == 0);
  }
}

TEST_CASE("a fast-forward stops wherever something may happen") {
  LogicSolarSystem system;
  Counter& counter = AddCounter(system);
  counter.Limit = 30;
  system.FastForwardSystem(100);
  CHECK(counter.Steps == std::vector{30, 30, 30, 10});
  // A system that is not simulating ignores both ways of passing time.
  system.IsSimulating = false;
  system.FastForwardSystem(100);
  RunTicks(system, 1);
  CHECK(counter.Steps.size() == 4);
  CHECK(counter.Ticks == 0);
}

TEST_CASE("modulated time is longer in a fast-forward too, and its events keep the time on the wall") {
  const TestClock clock(1000);
  LogicSolarSystem system;
  Counter& counter = AddCounter(system);
  counter.Limit = 30;
  system.TimeModulatorFactor = 25000;
  // 41 seconds at 2.5 times the speed are 102 whole seconds, in steps of 30, 30, 30 and 12. On the
  // wall they begin at 959, and 30 modulated seconds take 12 real ones, hence 971, 983 and 995.
  // The last step ends at the present, 1000.
  system.FastForwardSystem(41);
  CHECK(counter.Steps == std::vector{30, 30, 30, 12});
  CHECK(counter.Times == std::vector{971, 983, 995, 1000});
}

TEST_CASE("slowed time ticks by the minute, prepares first, and catches up") {
  LogicStarData row = *LogicDataTables::Instance->GetWhiteStar();
  row.TimeSlowdownFactor = 600;
  row.PreparationTimeHours = 1;
  LogicSolarSystem system;
  system.GenerateHexGrid(1, 1, 1, 4000);
  system.CreateStar(row);
  const Counter& counter = AddCounter(system);
  REQUIRE(system.m_tickConfig);
  CHECK(system.ConvertSecondsToTicks(119) == 1);
  // 2400 subticks are two minutes. The first tick comes at once and one more follows after each
  // minute, which makes three.
  for (int i = 0; i < 2400; ++i) system.Subtick();
  CHECK(counter.Ticks == 3);
  // An hour of preparation is 60 ticks of a minute each, so it still lasts at tick 59 and is over
  // at 60.
  system.CatchUpToTick(59);
  CHECK(system.IsInPreparationMode());
  system.CatchUpToTick(60);
  CHECK(!system.IsInPreparationMode());
  // A tick that has already passed changes nothing, so the counter stays at 60.
  system.CatchUpToTick(10);
  CHECK(counter.Ticks == 60);
  CHECK(!system.IsInFastForward());
}

TEST_CASE("a notification is sent, waits or is dropped") {
  const auto type = LogicNotification::SectorRevealed;
  SystemHost host;
  LogicSolarSystem system;
  system.Listener = &host;
  // Player 0 stands for nobody, so nothing is sent.
  system.SendSolarSystemNotification(0, type);
  CHECK(host.Notifications.empty());
  system.SendSolarSystemNotification(7, type);
  CHECK(host.Notifications == "6 ");
  struct Notifier : LogicGameObject {
    void FastForwardTime(int) override {
      m_solarSystem->SendSolarSystemNotification(7, LogicNotification::HydrogenFull);
    }
  };
  system.AddGameObject(std::make_unique<Notifier>());
  system.FastForwardSystem(60);
  CHECK(host.Notifications == "6 ");
  // In this mode a notification from within a fast-forward is kept with its delay, here the 60
  // seconds that were skipped. Outside of one the delay is -1.
  system.m_inFakeSimMode = true;
  system.FastForwardSystem(60);
  system.SendSolarSystemNotification(7, type);
  CHECK(host.Delays == std::vector{60, -1});
}

TEST_CASE("the log keeps the newest entries, and the time in which they fell") {
  LogicSolarSystem system;
  const int limit = Globals().MaxStarSystemLogEntries;
  // Adds one entry more than fits, so the oldest, with id 0, is dropped and 1 becomes the first.
  for (int i = 0; i <= limit; ++i) system.AddLogEntry({LogicStarSystemLogEntry::PlanetColonized, 5, i});
  CHECK(int(system.SystemLog.size()) == limit);
  CHECK(system.SystemLog[0].ObjectID == 1);
  CHECK(std::abs(system.SystemLog[0].Timestamp - LogicTime::GetCurrentTimestamp()) <= 1);
  system.IsSimulating = false;
  system.AddLogEntry({LogicStarSystemLogEntry::PlanetColonized, 5, 99});
  CHECK(system.SystemLog.back().ObjectID == limit);

  LogicStarSystemLogEntry entry{LogicStarSystemLogEntry::KorvathBaseDestroyed, 5, 12};
  Writer writer;
  writer(entry);
  // The bytes are little-endian: the kind comes first, the player starts at byte 12 and the object
  // at byte 24. Reordering or resizing a field would break this layout.
  const std::vector<uint8_t> bytes = {4, 0, 0, 0, 0, 0, 0, 0, 0,  0, 0, 0, 5, 0, 0, 0,
                                      0, 0, 0, 0, 0, 0, 0, 0, 12, 0, 0, 0, 0, 0, 0, 0};
  CHECK(writer.m_bytes == bytes);
}

TEST_CASE("a mission's first player has a gate, and each other one gets the next") {
  LogicSolarSystem system;
  // Three free places, so the fourth player finds none and is left out.
  system.PlayersWithAccess = {0, 0, 0};
  std::vector<LogicSpaceBuilding*> gates;
  for (int i = 0; i < 2; ++i)
    gates.push_back(
        &system.AddStaticObject(std::make_unique<LogicSpaceBuilding>(*LogicDataTables::Instance->GetStargate())));
  for (int64_t player : {7, 8, 9, 10}) system.AddAccessToPlayer(player, player * 100);
  CHECK(system.PlayersWithAccess == std::vector<int64_t>{7, 8, 9});
  CHECK(gates[0]->OwnerPlayerId == 0);
  // Player 8 takes the second place and with it the second gate, which leads to the system given
  // with the player, 8 * 100. The first gate is left without an owner, and for player 9 there is
  // no third.
  CHECK(gates[1]->OwnerPlayerId == 8);
  CHECK(gates[1]->StargateSystemTarget == 800);
}
