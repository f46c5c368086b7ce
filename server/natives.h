#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "logic/fwd.h"

class Alliance;
class GameServer;
class Player;

/// Players whom nobody plays. They were here before the first newcomer, so that no list is ever empty, and they answer:
/// they join the alliance that he founds, link with him and search for stars with him. What they want they ask for as a
/// client does, and get no more than others.
class Natives {
 public:
  explicit Natives(GameServer& server) : m_server(server) {}

  static bool Contains(int64_t playerId) { return 0 < playerId && playerId <= LastId; }
  /// Some belong to no alliance of the first ones, and lead none.
  static bool IsWanderer(int64_t playerId) { return Contains(playerId) && playerId / IdStep % 4 == 0; }

  /// Fills a new world: with them, their alliances, and what they have told each other.
  void Settle();
  /// Now and then each finds something to do.
  void Update();

 private:
  static constexpr int64_t IdStep = 10, LastId = 1000;  // accounts draw theirs from far more than these
  static constexpr int MillisecondsBetweenTurns = 10000;

  void FoundAlliances(const std::vector<Player*>& natives);
  void TellStories(const std::vector<Player*>& natives);

  /// Answers what others want of him.
  void Answer(Player& native);
  /// Once in each tick of the white star that he takes part in, he looks after his ships.
  void Fight(Player& native);
  /// He goes along into the red star that he has found with somebody who plays.
  void Escort(Player& native);
  // What one of them proposes to somebody who plays
  void OfferMembership(const Player& player);
  void OfferLink(Player& player);
  void OfferCompany(const Player& player);

  GameServer& m_server;
  int64_t m_nextTurnAt = 0;            // milliseconds
  std::map<int64_t, int> m_lastTicks;  // in which a native has looked after his ships
};
