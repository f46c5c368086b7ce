#pragma once

#include <cstdint>
#include <vector>

#include "logic/fwd.h"

/// The match in a blue star: one battleship each, and a circle that shrinks and destroys what it leaves outside. The
/// last ship wins.
struct LogicBlueStarMissionStats {
  struct BlueStarPlayerStanding {
    int64_t PlayerId = 0;  // 0 = a bot
    int Standing = 0;      // 0 = the winner
  };

  // The circle. It shrinks once a cycle, and each stage has cycles of its own
  int CurrentKillRadius = 0;
  int KillRadiusReductionPerCycle = 0;
  int CycleTicks = 0, m_cycleTimer = 0;
  uint8_t m_currentStage = 0;
  int m_nextStageSubTick = -1;  // -1 = this stage is the last
  std::vector<int> m_killRadiusesPerStage, m_cycleTicksPerStage;
  std::vector<int> m_stageStartSeconds;  // from the second stage on

  // The players
  int NumParticipants = 0;
  uint8_t NumBots = 0;                       // among them
  std::vector<int64_t> PlayersWhoLostShips;  // in this order; 0 = a bot
  std::vector<int> TicksShipsLost;           // the subtick of each loss
  bool MatchEnded = false;
  int64_t WinningPlayerId = 0;  // 0 = no player

  void Initialize(int PlayingAreaSize, const std::vector<int>& killRadiusReductionPerCycle,
                  const std::vector<int>& cycleTicks, const std::vector<int>& stageStartSeconds);
  void EnterStage(int stage);
  void Tick(LogicSolarSystem& ss);
  int GetMaxFastforwardTime() const;
  void FastForwardTime(LogicSolarSystem& ss, int seconds);
  void OnBattleshipLost(const LogicCapitalShip& bs);

  int GetCurrentKillRadius() const { return CurrentKillRadius; }
  int GetEstimatedKillRadiusInTheFuture(int secondsFromNow) const;
  int GetNumBattleshipsAlive() const { return NumParticipants - int(PlayersWhoLostShips.size()); }
  bool HasLost(int64_t playerId) const;
  int GetStandingForPlayer(int64_t playerId) const;
  std::vector<BlueStarPlayerStanding> GetFinalStandings() const;

  void AddState(StateSink& s) const;
  void Fields(SaveFields& f, struct LogicBlueStarMissionStatsSaveDataT& data);

 private:
  void EndMatch(LogicSolarSystem& ss);
  void RewardWinner(LogicSolarSystem& ss) const;
  void ShrinkCircle(LogicSolarSystem& ss);
  void DestroyMovingObjectsOutside(LogicSolarSystem& ss);
};
