/*
 * Checks the requests by which a player claims rewards, upgrades modules and ships, and spends
 * crystals, against the data tables and the player's managers. The checks pass row numbers through
 * IsRow before they index a table with them. Prices and amounts are worked out from the player's
 * current state; where a request names a cost itself, it must equal the computed one.
 */
#include "net/messages/requests/progress.h"

#include "logic/core/datatables.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/players/storedata.h"
#include "logic/ships/moduledata.h"
#include "logic/ships/shipdata.h"

template <class Row> static bool IsRow(int index, const std::vector<Row>& rows) {
  return index >= 0 && index < int(rows.size());
}

bool LogicMessageClaimAchievement::ValidateParameters(const LogicHumanPlayer& player) {
  // The range test must come first, as && then keeps an invalid row from CanAchievementBeClaimed.
  return IsRow(m_achievementId, LogicDataTables::Instance->m_lstAchievementData) &&
         player.AchievementManager.CanAchievementBeClaimed(m_achievementId);
}

bool LogicMessageClaimGoal::ValidateParameters(const LogicHumanPlayer& player) {
  return player.GoalManager.CanClaimGoal(GoalIndex);
}

bool LogicMessageReplaceGoal::ValidateParameters(const LogicHumanPlayer& player) {
  const auto& slots = player.GoalManager.Slots;
  if (!IsRow(SlotIndex, slots)) return false;
  const LogicPlayerGoalSlot& slot = slots[SlotIndex];
  // An empty slot has no goal data to ask, so Goal is tested first; such a slot goes on to the
  // price test.
  if (slot.Goal && slot.Goal->GetData().IsTutorial()) return false;
  return player.GetPremiumCurrency() >= slot.GetPremiumCurrencyCostToReplaceGoal();
}

bool LogicMessageStartModuleUpgrade::ValidateParameters(const LogicHumanPlayer&) {
  return IsRow(ModuleIndex, LogicDataTables::Instance->m_lstModuleData);
}

bool LogicMessageFinishModuleUpgradeNow::ValidateParameters(const LogicHumanPlayer& player) {
  return player.TechManager.ModuleUnderResearch;
}

bool LogicMessageUpgradeShipDesign::ValidateParameters(const LogicHumanPlayer& player) {
  const auto& ships = LogicDataTables::Instance->m_lstShipData;
  // The row must be tested before the reference below is taken. Only one design upgrade can run at
  // a time.
  if (player.TechManager.IsShipDesignUpgradeInProgress() || !IsRow(ShipDataIndex, ships)) return false;
  const LogicCapitalShipData& ship = ships[ShipDataIndex];
  // With m_levels 10 the highest level that passes is 9. Only the next level is allowed: at
  // unlocked level 3 nothing but 4 passes. If the price or the discount has changed since the
  // player saw it, Cost no longer matches and the request is refused.
  return LevelToUpgradeTo > 0 && LevelToUpgradeTo < ship.m_levels &&
         LevelToUpgradeTo == player.TechManager.GetShipUnlockedLevel(ship) + 1 &&
         Cost == GetCost(ship, LevelToUpgradeTo, player);
}

int LogicMessageUpgradeShipDesign::GetCost(const LogicCapitalShipData& ship, int level,
                                           const LogicHumanPlayer& player) {
  const int cost = ship.DesignUpgradeCost[level];
  // The discount is rounded down: at 30 percent off 999, 29970 / 100 gives 299 and the price is
  // 700.
  return player.HasPurchasedStarterPack ? cost - cost * Globals().StarterPackShipUpgradeDiscountPct / 100 : cost;
}

bool LogicMessageFinishShipDesignNow::ValidateParameters(const LogicHumanPlayer& player) {
  return player.TechManager.IsShipDesignUpgradeInProgress() &&
         player.GetPremiumCurrency() >= player.TechManager.GetCrystalCostToFinishShipDesignUpgradeNow();
}

// The store

/// What a percentage of the storage amounts to, as far as there is room for it.
static int GetFill(int percent, int maximum, int stored) {
  // Multiplies in 64 bits, since a maximum of 50,000,000 times 100 would overflow an int.
  const int amount = int(int64_t(maximum) * percent / 100);
  // With a maximum of 1000, 50 percent and 700 stored, 500 is cut to the room of 300. A store
  // above its maximum has negative room, which becomes 0.
  return std::max(std::min(amount, maximum - stored), 0);
}

// PurchaseIndex must be a valid row by now; ValidateParameters tests it before it asks for the
// price.
int LogicMessageBuyStoreItem::GetNumCreditsToPurchase(const LogicHumanPlayer& player) const {
  const LogicEconomyManager& economy = player.EconomyManager;
  return GetFill(LogicDataTables::Instance->m_lstInAppPurchases[PurchaseIndex].CreditsFillPct, economy.MaxBCStorage,
                 economy.GetStoredBC());
}

int LogicMessageBuyStoreItem::GetNumFuelToPurchase(const LogicHumanPlayer& player) const {
  const LogicEconomyManager& economy = player.EconomyManager;
  return GetFill(LogicDataTables::Instance->m_lstInAppPurchases[PurchaseIndex].FuelFillPct, economy.MaxFuelStorage,
                 economy.GetStoredFuel());
}

int LogicMessageBuyStoreItem::GetNumPremiumCurrencyRequiredForPurchase(const LogicHumanPlayer& player) const {
  const int credits = GetNumCreditsToPurchase(player);
  // Credits come first: the fuel is priced only when no credits would be added.
  return credits > 0 ? Globals().GetNumPremiumCurrencyForBC(credits)
                     : Globals().GetNumPremiumCurrencyForFuel(GetNumFuelToPurchase(player));
}

bool LogicMessageBuyStoreItem::ValidateParameters(const LogicHumanPlayer& player) {
  const auto& items = LogicDataTables::Instance->m_lstInAppPurchases;
  if (!IsRow(PurchaseIndex, items)) return false;
  const LogicIAPData& item = items[PurchaseIndex];
  if (item.CreditsFillPct == 0 && item.FuelFillPct == 0) return false;
  const int price = GetNumPremiumCurrencyRequiredForPurchase(player);
  // Refuses a price of 0 as well as one the player cannot pay.
  return price > 0 && price <= player.GetPremiumCurrency();
}

bool LogicMessageBuyFreeCrystalShipmentsPack::CanClaimFreeCrystalShipmentPack(const LogicHumanPlayer& player) {
  return Globals().EnableDec18CrystalShipmentPack && !player.ClaimedDec18CrystalShipmentPack;
}
