/*
 * Holds what commands share: finding a player's own ships and objects, naming things for texts and
 * logs, and paying. The three cost classes charge in IsValidCommandForPlayer and note in fields
 * what was really taken. PostProcessForPlayer later reads those fields, either to record the
 * crystals spent or to give everything back. The fields are therefore reset at the start of each
 * check, so that a refused command returns nothing it never took.
 */
#include "logic/commands/command.h"

#include <typeinfo>

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/solarsystem.h"
#include "logic/world/staticobjectnamesdata.h"

LogicCapitalShip* LogicCommand::GetOwnShip(const LogicSolarSystem& ss, int objectId, int64_t playerId) {
  LogicCapitalShip* ship = ss.GetCapitalShipByObjectId(objectId);
  // A missing ship and one that belongs to somebody else both give null, so callers need a single
  // test.
  return ship && ship->OwnerPlayerId == playerId ? ship : nullptr;
}

LogicStaticObject* LogicCommand::GetOwnObject(const LogicSolarSystem& ss, int objectId, int64_t playerId) {
  LogicStaticObject* object = ss.GetStaticObjectByObjectId(objectId);
  return object && object->OwnerPlayerId == playerId ? object : nullptr;
}

std::string LogicCommand::GetClassName() const {
  // GCC and Clang put the length before the name of a class outside any namespace, as in
  // "23LogicCommandBuyArtifact". Dropping the leading digits gives
  // "Logic.LogicCommandBuyArtifact". Purchase records use this text too, so renaming a class
  // changes them.
  const std::string_view name = typeid(*this).name();  // its length goes first
  return Text("Logic.", name.substr(name.find_first_not_of("0123456789")));
}

std::string LogicCommand::DumpCommandInfo() const {
  return Text(GetClassName(), ", subtick/tick=", ScheduledSubtickOrTick);
}

std::string LogicCommand::debug_GetWSCommandDescription(const std::string& prefix) const {
  // Cuts off the six characters of "Logic." that GetClassName has put in front.
  return Text(prefix, ": ", ScheduledSubtickOrTick, ": ", GetClassName().substr(6), " ", debug_GetDescr());
}

std::string LogicCommand::GetShipName(const LogicCapitalShip* ship) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  if (!ship) return tables.GetLocString("TID_FCMD_UNKNOWN_SHIP");
  // A name given to the ship wins over the general name of its type.
  return ship->FleetName.empty() ? tables.GetLocString(ship->m_data->TID) : ship->FleetName;
}

// Goes from the most specific name to the most general: a custom name, then the name picked from
// the table, then the type's text. Asteroid fields are settled before that, so a custom name on
// one is not shown.
std::string LogicCommand::GetStaticObjectName(const LogicStaticObject* obj) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  if (!obj) return tables.GetLocString("TID_OBJ_EMPTY_SPACE");
  if (dynamic_cast<const LogicAsteroidField*>(obj)) return tables.GetLocString("TID_ASTEROID_FIELD");
  if (!obj->m_customName.empty()) return obj->m_customName;
  // An index of -1 means that no name was picked from the table. Any other index outside the table
  // makes at() throw.
  if (obj->m_originalNameDataIdx != -1) return tables.m_lstStaticObjectNamesData.at(obj->m_originalNameDataIdx).m_name;
  if (obj->m_data && !obj->m_data->TID.empty()) return tables.GetLocString(obj->m_data->TID);
  return tables.GetLocString("TID_OBJ_EMPTY_SPACE");
}

static void RecordPurchase(const LogicHumanPlayer& player, int numCrystals, const std::string& description) {
  if (player.Listener) player.Listener->RecordPremiumCurrencyPurchase(numCrystals, description);
}

bool LogicCreditsCostCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  LogicEconomyManager& economy = player.EconomyManager;
  m_crystalsConsumed = m_bcActuallySpent = 0;
  // A cost above the storage limit is refused even if the player has crystals enough to cover it.
  if (m_creditCost > economy.MaxBCStorage) return Refuse("TID_CMD_FAILED_RESOURCE_LIMIT");
  // The client stops here without charging; only the server takes anything.
  if (!LogicConfig::IsServer) return true;
  if (m_creditCost < 0) return Refuse();
  // Crystals cover only what is missing. With a cost of 1000 and 700 credits stored, the missing
  // 300 are turned into crystals and 700 credits are spent. With 1500 stored nothing is missing,
  // and the whole 1000 is paid in credits.
  const int crystals = Globals().GetNumPremiumCurrencyForBC(m_creditCost - economy.m_StoredBC);
  if (crystals > 0 && !player.SpendPremiumCurrencyAmount(crystals)) return Refuse();
  m_crystalsConsumed = crystals;
  m_bcActuallySpent = std::min(m_creditCost, economy.m_StoredBC);
  return economy.SpendBC(m_bcActuallySpent);
}

void LogicCreditsCostCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (commandSucceeded) {
    if (m_crystalsConsumed > 0) RecordPurchase(player, m_crystalsConsumed, "cr_" + GetClassName());
    return;
  }
  // A failed command returns crystals as crystals and credits as credits, in the amounts noted
  // when they were taken.
  if (m_crystalsConsumed > 0) player.ReturnSpentPremiumCurrencyAmount(m_crystalsConsumed);
  player.EconomyManager.AddBC(m_bcActuallySpent, false, false, true);
}

bool LogicFuelCostCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  LogicEconomyManager& economy = player.EconomyManager;
  m_crystalsConsumed = m_resourceActuallySpent = 0;
  if (m_fuelCost > economy.MaxFuelStorage) return Refuse("TID_CMD_FAILED_RESOURCE_LIMIT");
  if (!LogicConfig::IsServer) return true;
  // Up to and including this tutorial step fuel is free. Both amounts are still 0 then, so a later
  // failure gives nothing back.
  if (player.TutorialManager.TutorialStep <= LogicTutorialStepData::GetTutorialStepForConsumingFuel()) return true;
  if (m_fuelCost < 0) return Refuse();
  // Works like the credit cost: stored fuel goes first and crystals pay for the rest.
  const int crystals = Globals().GetNumPremiumCurrencyForFuel(m_fuelCost - economy.m_storedFuel);
  if (crystals > 0 && !player.SpendPremiumCurrencyAmount(crystals)) return Refuse();
  m_crystalsConsumed = crystals;
  m_resourceActuallySpent = std::min(m_fuelCost, economy.m_storedFuel);
  return economy.SpendFuel(m_resourceActuallySpent);
}

void LogicFuelCostCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (commandSucceeded) {
    if (m_crystalsConsumed > 0) RecordPurchase(player, m_crystalsConsumed, "hydro_" + GetClassName());
    return;
  }
  if (m_crystalsConsumed > 0) player.ReturnSpentPremiumCurrencyAmount(m_crystalsConsumed);
  player.EconomyManager.GiveBackSpentFuel(m_resourceActuallySpent);
}

bool LogicPremiumCurrencyCostCommand::IsValidCommandForPlayer(LogicHumanPlayer& player) {
  // Cleared first, so that a refusal below leaves nothing for PostProcessForPlayer to return.
  m_crystalsSpent = 0;
  // A cost that was never set is 0 and is refused, so such a command cannot run for free.
  if (m_premiumCurrencyCost <= 0) return Refuse();
  // Unlike the credit and fuel costs, this is charged without asking whether it runs on the
  // server.
  if (!player.SpendPremiumCurrencyAmount(m_premiumCurrencyCost))
    return Refuse("TID_NOT_ENOUGH_CRYSTALS", ToText(m_premiumCurrencyCost));
  m_crystalsSpent = m_premiumCurrencyCost;
  return true;
}

void LogicPremiumCurrencyCostCommand::PostProcessForPlayer(LogicHumanPlayer& player, bool commandSucceeded) {
  if (commandSucceeded) RecordPurchase(player, m_crystalsSpent, GetClassName());
  else if (m_crystalsSpent > 0) player.ReturnSpentPremiumCurrencyAmount(m_crystalsSpent);
}
