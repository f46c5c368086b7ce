#include "logic/commands/command.h"

#include <typeinfo>

#include "logic/players/humanplayer.h"

std::string LogicCommand::GetClassName() const {
  const std::string_view name = typeid(*this).name();  // its length goes first
  return Text("Logic.", name.substr(name.find_first_not_of("0123456789")));
}

std::string LogicCommand::DumpCommandInfo() const {
  return Text(GetClassName(), ", subtick/tick=", ScheduledSubtickOrTick);
}

std::string LogicCommand::debug_GetWSCommandDescription(const std::string& prefix) const {
  return Text(prefix, ": ", ScheduledSubtickOrTick, ": ", GetClassName().substr(6), " ", debug_GetDescr());
}

static void RecordPurchase(const LogicHumanPlayer& player, int numCrystals, const std::string& description) {
  if (player.Listener) player.Listener->RecordPremiumCurrencyPurchase(numCrystals, description);
}

void LogicCreditsCostCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (commandSucceeded) {
    if (m_crystalsConsumed > 0) RecordPurchase(player, m_crystalsConsumed, "cr_" + GetClassName());
    return;
  }
  if (m_crystalsConsumed > 0) player.ReturnSpentPremiumCurrencyAmount(m_crystalsConsumed);
  player.EconomyManager.AddBC(m_bcActuallySpent, false, false, true);
}

void LogicFuelCostCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (commandSucceeded) {
    if (m_crystalsConsumed > 0) RecordPurchase(player, m_crystalsConsumed, "hydro_" + GetClassName());
    return;
  }
  if (m_crystalsConsumed > 0) player.ReturnSpentPremiumCurrencyAmount(m_crystalsConsumed);
  player.EconomyManager.GiveBackSpentFuel(m_resourceActuallySpent);
}

void LogicPremiumCurrencyCostCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (commandSucceeded) RecordPurchase(player, m_crystalsSpent, GetClassName());
  else if (m_crystalsSpent > 0) player.ReturnSpentPremiumCurrencyAmount(m_crystalsSpent);
}
