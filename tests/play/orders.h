#pragma once

#include <map>
#include <random>
#include <string>

#include "logic/commands/command.h"

/// Thinks of orders that a player could give at this moment, the rarest kind first, so that a long game tries them all.
/// Equal seeds think alike.
class OrderGiver {
 public:
  explicit OrderGiver(uint32_t seed) : m_chance(seed) {}

  /// None when a few tries have found nothing to do.
  CommandRef Next(LogicSolarSystem& system, LogicHumanPlayer& player);

  /// The types that no home has allowed yet, but for those that take luck. What one day lacks another one has: tests
  /// play one home after the other until nothing is missing, and give up after as many.
  std::string GetMissing() const;
  static constexpr int MostHomes = 20;

  std::map<int, int> Given;  // how many orders of each type

 private:
  std::mt19937 m_chance;
};

/// The order as another machine receives it.
CommandRef Transmit(CommandRef order);
