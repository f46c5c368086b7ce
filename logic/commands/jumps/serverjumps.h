#pragma once

#include "logic/commands/command.h"
#include "logic/players/records.h"

/// Ships arrive from another star system.
class LogicAddIncomingJumpFleetCommand : public CommandOfType<2> {
 public:
  std::vector<std::vector<uint8_t>> m_fleetData;  // a saved ship each
  Guid JumpID;                                    // known to the server alone

  void Io(Wire& a) override { Carry(a, m_fleetData); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Carries its fields, and does nothing.
class LogicSetJumpgateTargetSolarSystemId : public CommandOfType<47> {
 public:
  int64_t m_jumpgateOwnerPlayerId = 0;
  int64_t m_targetSolarSystemId = 0;

  void Io(Wire& a) override { Carry(a, m_jumpgateOwnerPlayerId, m_targetSolarSystemId); }
};

/// Lets a player into a mission's star.
class LogicSetPlayerAccessToSolarSystemCommand : public CommandOfType<49> {
 public:
  int64_t m_playerToAddAccessTo = 0;
  int64_t m_originSolarSystemId = 0;

  void Io(Wire& a) override { Carry(a, m_playerToAddAccessTo, m_originSolarSystemId); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Takes away all that a player has in the system, and sends his ships home.
class LogicClearPlayerPresenceCommand : public CommandOfType<51> {
 public:
  int64_t playerToRemoveId = 0;

  void Io(Wire& a) override { Carry(a, playerToRemoveId); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};

/// Ships that wait for their jump leave the system.
class LogicCommandStartJumpingShip : public CommandOfType<81> {
 public:
  std::vector<int> ShipIDs;
  int64_t m_allianceId = 0;

  void Io(Wire& a) override { Carry(a, ShipIDs, m_allianceId); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  std::string debug_GetDescr() const override;
};

/// Another player joins a running red star, if it has room for him.
class LogicAddNewRedStarPlayerCommand : public CommandOfType<85> {
 public:
  LogicPlayerInfo m_incomingPlayer;
  int64_t m_playerHomeSystemId = 0;
  int64_t m_allianceId = 0;
  int m_redStarLevel = 0;

  void Io(Wire& a) override { Carry(a, m_incomingPlayer, m_playerHomeSystemId, m_allianceId, m_redStarLevel); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;

 private:
  bool Join(LogicSolarSystem& ss);
};

/// Commits a battleship to the search for a blue star.
class LogicCommandStartBlueStarSearch : public CommandOfType<89> {
 public:
  int m_committedShipId = 0;
  bool server_hasStarterPack = false;

  void Io(Wire& a) override { Carry(a, m_committedShipId); }
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  bool NeedsPlayerPostProcess() const override { return true; }
  void PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) override;

 private:
  int server_blueStarMatchmakingScore = 0;
  int server_creditsReward = 0;
};

/// Sends the committed battleship to its blue star.
class LogicCommandJumpBlueStarCommittedShip : public CommandOfType<90> {
 public:
  int m_committedShipId = 0;
  int64_t m_targetSolarSystemId = 0;

  void Io(Wire& a) override { Carry(a, m_committedShipId, m_targetSolarSystemId); }
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
};
