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
  /// A member goes, or has had enough. When he was chosen, nobody takes his place: the search ends.
  void CancelWithout(const Player& member, const Player& officer);
  void SendStatus(Player& player, bool withEligibleMembers) const;
  void TellAll(const Alliance& alliance) const;
  /// The star that a player takes part in; 0 = none. He is bound to it until its end, whatever becomes of his alliance.
  int64_t FindWar(const Player& player) const;
  /// Starts the wars that have their two sides, or for which the search has lasted long enough.
  void Update();

  // What the stars report
  void OnShipGone(const HostedSystem& host, const LogicCapitalShip& ship, bool isLost);
  void OnRelicWon(int64_t allianceId);
  void OnSupernova(HostedSystem& host, LogicSolarSystem& star);

 private:
  std::vector<LogicAllianceMember> GetEligibleMembers(const Alliance& alliance) const;
  Alliance* FindRival(const Alliance& alliance) const;
  void Start(Alliance& first, Alliance& second);
  void Enlist(Alliance& alliance, const HostedSystem& host, const LogicSolarSystem& star, int lifetime);
  // What a star was worth for one side, whose result comes first
  void PayFighters(const LogicWhiteStarHistoricResult& result, int sizeBucket);
  void Remember(Alliance& alliance, const LogicWhiteStarHistoricResult& result);

  GameServer& m_server;
};
