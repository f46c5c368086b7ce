#pragma once

#include "logic/players/offlinereport.h"

class Player;

/// What a player reads when he comes back: what has come in, what was built and what was lost. Nothing is noted while
/// he plays, and what he has not yet closed stays.
struct Absence {
  static void OnEarned(Player& player, int LogicOfflinePlayerReport::*line, int amount);
  static void OnPlanetUpgraded(Player& player, const std::string& customName, int nameIdx, int level);
  static void OnShipLost(Player& player, const LogicCapitalShip& ship);
  static void OnSupernova(Player& player, const LogicSolarSystem& star, int score);

  /// When he logs in, after all that has happened meanwhile.
  static void End(Player& player);
  static bool IsWorthTelling(const LogicOfflinePlayerReport& report);
  static void Forget(Player& player);
};
