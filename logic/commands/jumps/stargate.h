#pragma once

#include "logic/commands/command.h"

/// Sends ships that are docked at a stargate or a scanner to another star system. The server counts who is where.
class LogicCommandActivateStargate : public CommandOfType<48, AllowedInTutorial<LogicFuelCostCommand>> {
 public:
  LogicCommandActivateStargate() = default;
  LogicCommandActivateStargate(const std::vector<LogicCapitalShip*>& ships, bool follow, int64_t targetSystemId,
                               bool isBSGoingForRedStar, bool isBSReturningFromRedStar,
                               const LogicStaticObject& stargate);

  std::vector<int> m_ships;
  int m_stargate = 0;
  bool m_follow = false;  // the player wants to see them arrive
  int64_t m_sourceSolarSystemId = 0, m_targetSolarSystemId = 0;
  uint8_t m_numBattleships = 0, m_numTransports = 0;

  // Red stars
  bool m_isBSGoingToRedStar = false, m_isBSReturningFromRedStar = false;
  bool m_goingToRS = false, m_returningFromRS = false;  // the latter does not travel: the server finds it out

  // White stars, which take one ship at a time
  bool m_isBSGoingToWhiteStar = false, m_isOtherGoingToWhiteStar = false;
  bool m_isBSReturningFromWhiteStar = false, m_isOtherReturningFromWhiteStar = false;

  void Io(Wire& a) override;
  bool IsValidCommandForPlayer(LogicHumanPlayer& player) override;
  bool IsValidCommandForSolarSystem(LogicSolarSystem& ss, int64_t playerId) override;
  void ExecuteForSolarSystem(LogicSolarSystem& ss) override;
  void PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) override;
  bool CanBeScheduledAsFutureCommand() const override { return true; }
  bool CanScheduleNow(std::string& errorTid, LogicSolarSystem& ss) const override;
  void TakeCurrentPrice(LogicSolarSystem& ss) override;
  ScheduledCommandDisplayInfo client_GetScheduledCommandDisplayInfo(LogicSolarSystem& ss) const override;
  std::string debug_GetDescr() const override;

  static int GetFuelCost(const LogicCapitalShip& ship);
  static int GetFuelCost(const std::vector<LogicCapitalShip*>& ships);
  static int GetRedStarBSLimit(int missionLevel);
  /// How many more battleships the player may send to his red star.
  static int GetNumBattleshipsWanted(const LogicStarManager& redStar);
  static bool IsHeadingToRedStar(const LogicStaticObject& stargate);
  static bool PopulateWSParams(const std::vector<LogicCapitalShip*>& ships, bool& isBSGoingToWhiteStar,
                               bool& isOtherGoingToWhiteStar, bool& isBSReturningFromWhiteStar,
                               bool& isOtherReturningFromWhiteStar);

 private:
  void CountShips(LogicHumanPlayer& player);
  int* GetWhiteStarCounter(LogicHumanPlayer& player) const;

  int64_t server_allianceId = 0;
  // What the server has counted, to take it back when the order fails
  int server_battleshipsCounted = 0, server_transportsCounted = 0;  // in the red star
  int server_whiteStarShipsCounted = 0;
};
