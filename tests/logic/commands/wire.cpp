#include <doctest/doctest.h>

#include "logic/commands/commands.h"
#include "logic/commands/server/debug.h"

static std::vector<uint8_t> Write(const CommandRef& command) {
  Writer writer;
  CommandRef written = command;
  IoCommand(writer, written);
  return writer.m_bytes;
}

static std::string Hex(const std::vector<uint8_t>& bytes) {
  std::string text;
  for (const uint8_t byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  return text;
}

template <class Command> static std::shared_ptr<Command> Make() {
  auto command = std::make_shared<Command>();
  command->m_playerId = 42;
  return command;
}

TEST_CASE("commands have their exact form on the wire") {
  CHECK(Hex(Write(Make<LogicCommandStartSimulation>())) ==
        "43000000"
        "00000000"
        "2a00000000000000");

  const auto move = Make<LogicSetStaticObjectWaypointCommand>();
  move->m_fuelCost = 100;
  move->m_fleetId = 7;
  move->m_staticObjectId = 9;
  move->m_passedPlayerValidation = true;
  const std::string start =
      "0f000000"
      "00000000"
      "2a00000000000000"
      "64000000"
      "00000000"
      "00000000"
      "01000000"
      "07000000"
      "09000000"
      "01";
  CHECK(Hex(Write(move)) == start + "00");
  move->compositeWaypoints = {20, 21, 9};
  CHECK(Hex(Write(move)) == start +
                                "01"
                                "03000000"
                                "14000000"
                                "15000000"
                                "09000000");

  const auto jump = Make<LogicCommandActivateStargate>();
  jump->m_ships = {7, 8};
  CHECK(Write(jump).size() == 74);
  CHECK(Write(Make<LogicCommandActivateModule>()).size() == 44);
  const auto name = Make<LogicChangeFleetNameCommand>();
  name->m_newName = "Nova";
  CHECK(Write(name).size() == 25);
}

TEST_CASE("a route that is too long travels as none, and what follows it stays readable") {
  const auto move = Make<LogicSetStaticObjectWaypointCommand>();
  move->compositeWaypoints.emplace(100);
  std::vector<PendingCommand> commands{{move, 5}, {Make<LogicCommandStartSimulation>(), 6}}, copies;
  Writer writer;
  writer(commands);
  Reader reader(writer.m_bytes);
  reader(copies);
  CHECK(!static_cast<LogicSetStaticObjectWaypointCommand&>(*copies[0].cmd).compositeWaypoints);
  CHECK(copies[1].cmd->GetCommandType() == 67);
}

TEST_CASE("a client may send its own orders, and no others") {
  CHECK(!LogicCommands::Contains(LogicDebugCommand::Type));
  CHECK(IsPlayerCommand(LogicSetStaticObjectWaypointCommand()));
  CHECK(IsPlayerCommand(LogicCommandStartSimulation()));
  CHECK(!IsPlayerCommand(LogicCommandSetCrystalShipments()));
  CHECK(!IsPlayerCommand(LogicCommandSetPlayerModuleLevel()));
}
