/*
 * Defines the requests that claim rewards, start or finish upgrades, and buy things. What travels
 * is mainly row and slot numbers, in the order Io gives; ValidateParameters takes the rest from
 * the tables and the player. The helpers for prices and amounts are public, so code that shows an
 * offer can use the same sums as the check.
 */
#pragma once

#include "net/messages/message.h"

struct LogicAchievementData;
// A reference is all this header needs, so the ship data header stays out.
struct LogicCapitalShipData;

struct LogicMessageClaimAchievement : Request<10031> {
  int m_achievementId = 0;  // row
  void Io(Wire& a) override { a(m_achievementId); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

/// Fills a storage for crystals.
struct LogicMessageBuyStoreItem : Request<10044> {
  int PurchaseIndex = 0;  // row
  void Io(Wire& a) override { a(PurchaseIndex); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;

  // The amounts depend on what the player has stored at the moment of the call, so they shrink to
  // 0 as a storage fills up.
  int GetNumCreditsToPurchase(const LogicHumanPlayer& player) const;
  int GetNumFuelToPurchase(const LogicHumanPlayer& player) const;
  int GetNumPremiumCurrencyRequiredForPurchase(const LogicHumanPlayer& player) const;
};

struct LogicMessageStartModuleUpgrade : Request<10054> {
  int ModuleIndex = 0;  // row
  void Io(Wire& a) override { a(ModuleIndex); }
  bool ValidateParameters(const LogicHumanPlayer&) override;
};

struct LogicMessageFinishModuleUpgradeNow : Request<10060> {
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageBuyFreeCrystalShipmentsPack : Request<10066> {
  bool ValidateParameters(const LogicHumanPlayer& player) override { return CanClaimFreeCrystalShipmentPack(player); }
  // Static, so the offer can be tested without a request at hand.
  static bool CanClaimFreeCrystalShipmentPack(const LogicHumanPlayer& player);
};

struct LogicMessageUpgradeShipDesign : Request<10067> {
  int ShipDataIndex = 0, LevelToUpgradeTo = 0;
  int Cost = 0;  // as the player saw it
  void Io(Wire& a) override { a(ShipDataIndex, LevelToUpgradeTo, Cost); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
  // The sender should fill Cost from this, for ValidateParameters computes the price the same way
  // and demands an equal value.
  static int GetCost(const LogicCapitalShipData& ship, int level, const LogicHumanPlayer& player);
};

struct LogicMessageFinishShipDesignNow : Request<10068> {
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageClaimGoal : Request<10082> {
  int GoalIndex = 0;  // slot
  void Io(Wire& a) override { a(GoalIndex); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};

struct LogicMessageReplaceGoal : Request<10083> {
  int SlotIndex = 0;
  void Io(Wire& a) override { a(SlotIndex); }
  bool ValidateParameters(const LogicHumanPlayer& player) override;
};
