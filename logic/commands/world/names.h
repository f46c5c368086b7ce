#pragma once

#include "logic/commands/command.h"

/// Names a ship.
class LogicChangeFleetNameCommand : public CommandOfType<42> {
 public:
  LogicChangeFleetNameCommand() = default;
  LogicChangeFleetNameCommand(const LogicCapitalShip& ship, std::string newName);

  int m_objectId = 0;
  std::string m_newName;

  void Io(Wire& a) override {
    Carry(a, m_objectId);
    a.Line(m_newName);
  }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool NeedsPlayerPostProcess() const override { return true; }
  void PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) override;

  /// Any text of 3 to 16 characters. Gives the reason when it is not.
  static bool IsNameValid(const std::string& name, std::string& errorTid);

 private:
  int64_t server_ssid = 0;
};

/// Names a planet or a building.
class LogicChangeStaticObjectNameCommand : public CommandOfType<33> {
 public:
  LogicChangeStaticObjectNameCommand() = default;
  LogicChangeStaticObjectNameCommand(const LogicStaticObject& so, std::string newName);

  int m_objectId = 0;
  std::string m_newName;

  void Io(Wire& a) override {
    Carry(a, m_objectId);
    a.Line(m_newName);
  }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

  static bool IsNameValid(const std::string& name, std::string& errorTid) {
    return LogicChangeFleetNameCommand::IsNameValid(name, errorTid);
  }
};
