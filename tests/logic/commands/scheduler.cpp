#include <doctest/doctest.h>

#include "logic/commands/commandmanager.h"
#include "logic/core/callbacks.h"
#include "logic/world/replay.h"
#include "logic/world/solarsystem.h"
#include "tests/logic/role.h"

namespace {
/// Writes its name when it runs.
struct Note : CommandOfType<1> {
  Note(std::string& log, char name, bool isValid = true) : Log(log), Name(name), IsValid(isValid) {}
  std::string& Log;
  char Name;
  bool IsValid;
  std::function<void(LogicSolarSystem&)> Also;

  bool IsValidCommandForSolarSystem(LogicSolarSystem&, int64_t) override { return IsValid; }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override {
    Log += Name;
    if (Also) Also(ss);
  }
};

struct OrderListener : LogicSolarSystemListener {
  explicit OrderListener(std::string& log) : Log(log) {}
  std::string& Log;
  void PostProcessCommand(LogicCommand&, bool succeeded) override { Log += succeeded ? '+' : '-'; }
};
}  // namespace

TEST_CASE("orders run in their subtick, in the order in which they came") {
  std::string log;
  OrderListener host(log);
  LogicSolarSystem system;
  system.Listener = &host;
  LogicCommandManager& manager = *system.m_commandManager;
  const auto runSubtick = [&](int subtick) {
    log.clear();
    system.CurrentSubtick = subtick;
    manager.ProcessScheduledCommands();
    return log;
  };
  const auto first = std::make_shared<Note>(log, 'a');
  first->Also = [&](LogicSolarSystem&) { manager.ScheduleCommand(std::make_shared<Note>(log, 'd'), 5); };
  manager.ScheduleCommand(std::make_shared<Note>(log, 'z'), 7);
  manager.ScheduleCommand(first, 5);
  manager.ScheduleCommand(std::make_shared<Note>(log, 'b', false), 5);
  manager.ScheduleCommand(std::make_shared<Note>(log, 'c'), 5);
  CHECK(runSubtick(4) == "");
  CHECK(runSubtick(5) == "a+-c+d+");
  CHECK(runSubtick(6) == "");
  CHECK(runSubtick(7) == "z+");
  CHECK(manager.m_latestScheduledCommandSubtick == 7);

  SUBCASE("one that comes too late is dropped, and the server gives its price back") {
    manager.ScheduleCommand(std::make_shared<Note>(log, 'a'), 3);
    CHECK(runSubtick(8) == "");
    ServerRole server;
    manager.ScheduleCommand(std::make_shared<Note>(log, 'a'), 3);
    CHECK(runSubtick(9) == "-");
    CHECK(runSubtick(10) == "");
  }
  SUBCASE("one that ends in an error has failed, and those behind it still wait") {
    const auto broken = std::make_shared<Note>(log, 'b');
    broken->Also = [](LogicSolarSystem&) { throw std::runtime_error("broken"); };
    manager.ScheduleCommand(std::make_shared<Note>(log, 'a'), 8);
    manager.ScheduleCommand(broken, 8);
    manager.ScheduleCommand(std::make_shared<Note>(log, 'c'), 8);
    CHECK_THROWS(runSubtick(8));
    CHECK(log == "a+b-");
    CHECK(runSubtick(8) == "c+");
  }
  SUBCASE("who runs history again hears of a failure in place of the host") {
    manager.CommandFailedCallback = [&](LogicCommand&) { log += '!'; };
    manager.ScheduleCommand(std::make_shared<Note>(log, 'a', false), 8);
    CHECK(runSubtick(8) == "!");
  }
  SUBCASE("a recording keeps what ran, and when") {
    system.RecordedReplay = std::make_shared<LogicReplay>();
    manager.ScheduleCommand(std::make_shared<Note>(log, 'a'), 8);
    manager.ScheduleCommand(std::make_shared<Note>(log, 'b', false), 8);
    runSubtick(8);
    REQUIRE(system.RecordedReplay->Commands.size() == 1);
    CHECK(system.RecordedReplay->Commands[0]->ScheduledSubtickOrTick == 8);
  }
  SUBCASE("nobody is told of a system that does not live yet") {
    system.IsSimulating = false;
    manager.ScheduleCommand(std::make_shared<Note>(log, 'a'), 8);
    CHECK(runSubtick(8) == "a");
  }
}
