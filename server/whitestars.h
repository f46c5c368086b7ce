#pragma once

#include <cstdint>
#include <vector>

#include "logic/fwd.h"

class Alliance;
class GameServer;
class HostedSystem;
class Player;

/// Wars between two alliances: finds an opponent for each that searches, makes their star, and settles what it was
/// worth.
class WhiteStars {
 public:
  explicit WhiteStars(GameServer& server) : m_server(server) {}

  void Search(const Player& officer, int matchSize, const std::vector<int64_t>& excluded);
  void Cancel(const Player& officer);
  void SendStatus(Player& player, bool withEligibleMembers) const;
  void TellAll(const Alliance& alliance) const;
  /// Starts the wars that have their two sides, or for which the search has lasted long enough.
  void Update();

  // What the stars report
  void OnShipGone(const HostedSystem& host, const LogicCapitalShip& ship, bool isLost);
  void OnRelicWon(int64_t allianceId);
  void OnSupernova(HostedSystem& host, LogicSolarSystem& star);

 private:
  Alliance* FindRival(const Alliance& alliance) const;
  void Start(Alliance& first, Alliance& second);
  void Enlist(Alliance& alliance, const HostedSystem& host, const LogicSolarSystem& star, int lifetime);
  void Settle(Alliance& alliance, const LogicWhiteStarHistoricResult& result, int rivalsInfluence, int sizeBucket);

  GameServer& m_server;
};
