#pragma once

#include "logic/fwd.h"

/// Makes the star systems that players call home. Equal seeds make equal homes. The system is new, and has its listener
/// already, so that the owner hears of his ships.
struct HomeSystem {
  /// For a new player: a free planet, two sectors in sight, and a transport on its way. It waits for the first order.
  static void Create(LogicSolarSystem& system, const LogicPlayerInfo& owner, int storedHydrogen, int seed);

  /// For a player past the tutorial: that many sectors revealed, planets, one building of each kind, ships of all
  /// kinds, a guest, and Korvath in the last sector. It runs.
  static void CreateRich(LogicSolarSystem& system, const LogicPlayerInfo& owner, int storedHydrogen, int seed,
                         int numSectors = 12);
};
