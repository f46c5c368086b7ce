#pragma once

#include <map>

#include "logic/core/wire.h"
#include "logic/players/humanplayer.h"

class Alliance;
class GameServer;
class Player;

/// Who is best, of players, alliances, and ships that have fought in white stars. A season ends with rewards and medals
/// for the first places, and all begin anew.
class Boards {
 public:
  explicit Boards(GameServer& server) : m_server(server) {}

  /// By the numbers that clients have for the boards.
  void Send(Player& player, bool isOfAlliances, int mode) const;
  void Update();
  /// By the places of now. Those of the last season go.
  void GiveMedals() const;

  // Ships, as their stars report them
  void ShowShip(const LogicShipInfo& ship);
  void RemoveShip(const Guid& uid);

  void Io(Wire& a);

 private:
  std::vector<Player*> GetPlayersBy(int LogicHumanPlayer::*merit) const;
  std::vector<LogicShipInfo> GetShips() const;
  std::vector<Alliance*> GetAlliancesBy(int LogicAllianceHeader::*merit) const;

  void SendPlayers(Player& player, bool isOfBlueStars) const;
  void SendShips(Player& player) const;
  void SendAlliances(Player& player, int mode) const;

  void CountLead();
  void GiveRewards() const;
  void ResetMerits();

  GameServer& m_server;
  int m_season = 0;
  int m_seasonEndsAt = 0;   // timestamp
  int m_leadCountedAt = 0;  // timestamp
  std::map<Guid, LogicShipInfo> m_ships;
  std::map<Guid, int> m_experienceBefore;  // of ships, when the season began
};
