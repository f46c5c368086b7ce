#pragma once

#include "logic/players/humanplayer.h"

class GameServer;
class HostedSystem;
class Player;
struct LogicMessageSearchForRedStar;

/// Its time is up, or its beginning lies ahead: then the clock was set back.
bool IsSearchOver(const LogicStarManager& search);
int GetRedStarSearchCost(int level);  // hydrogen

/// Finds players for missions, makes their stars, and settles what these were worth when they are over.
class Missions {
 public:
  explicit Missions(GameServer& server) : m_server(server) {}

  /// Alone or with allies, or for a place in a match that is under way.
  void SearchRedStar(Player& player, const LogicMessageSearchForRedStar& wish);
  /// His ships come home, without what they have found.
  void LeaveRedStar(Player& player);
  /// He is about to leave his alliance, and so its search.
  void LeaveAllies(Player& player);
  void SearchBlueStar(Player& player, int shipId);
  /// Starts what has found its players, or waited long enough for them.
  void Update();

  // What the stars report
  void OnShipCommitted(Player& player, int shipId, int matchmakingScore, int crReward);
  void OnShipLost(HostedSystem& host, const LogicCapitalShip& ship);
  void OnJoinedRedStar(int64_t playerId, HostedSystem& star);
  void OnJoinFailed(Player& player);
  void OnRedStarLifeExtended(const LogicSolarSystem& star, int seconds);
  void OnStarWentSupernova(HostedSystem& host, LogicSolarSystem& star);

 private:
  using Players = std::vector<Player*>;

  Players GetSearchers(LogicStarManager LogicHumanPlayer::*manager) const;
  void MatchRedStars();
  void MatchBlueStars();
  void CreateRedStar(const Players& players, int level);
  void EndDesertedStars();
  void CreateBlueStar(const Players& players);
  /// Lets the star begin, and its players know.
  void Open(HostedSystem& host, const Players& players, int lifetime, LogicStarManager LogicHumanPlayer::*manager);
  void SettleRedStar(Player& player, LogicSolarSystem& star);
  void SettleBlueStar(Player& player, LogicSolarSystem& star);

  GameServer& m_server;
  int64_t m_nextLookAt = 0;  // for deserted stars; milliseconds
};
