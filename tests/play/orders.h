#pragma once

#include <map>
#include <random>

#include "logic/commands/command.h"

/// Thinks of orders that a player could give at this moment, the rarest kind first, so that a long game tries them all.
/// Equal seeds think alike.
class OrderGiver {
 public:
  explicit OrderGiver(uint32_t seed) : m_chance(seed) {}

  /// None when a few tries have found nothing to do.
  CommandRef Next(LogicSolarSystem& system, LogicHumanPlayer& player);

  /// How many orders of each type were given. What the home never allowed has 0.
  std::map<int, int> Given;

 private:
  std::mt19937 m_chance;
};

/// The order as another machine receives it.
CommandRef Transmit(CommandRef order);
