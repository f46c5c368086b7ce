/*
 * Exercises a player's stores of credits and hydrogen, the daily reports that record their flow,
 * and the orders that spend them. SetStorage comes before income is added, because income needs
 * room to go to. IsValidCommandForPlayer checks an order and, under a ServerRole, also takes its
 * price; PostProcessForPlayer with false then gives back what was taken. Without that role the
 * check leaves the balance as it was.
 */
#include "logic/players/economy.h"

#include <doctest/doctest.h>

#include "logic/commands/command.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "tests/logic/role.h"

static void SetStorage(LogicHumanPlayer& player, int credits, int hydrogen) {
  player.EconomyManager.SetBCIncomeForSolarSystem(player.HomeSolarSystemId, 0, credits, 0, hydrogen, 0, 0);
}

TEST_CASE("income stops at the storage and takes nothing that lies above, refunds do not stop, and no sum turns round") {
  LogicHumanPlayer player;
  LogicEconomyManager& economy = player.EconomyManager;
  economy.LoadDefault();
  economy.m_StoredBC = 900;
  economy.AddBC(100, true, true, false);
  CHECK(
      (economy.m_StoredBC == 900 && economy.CreditIncomePerDayReport.GetNumberAtSlot(0) == 0));  // there is no storage
  SetStorage(player, 1000, 1000);
  // 900 + 500 is cut to 1000, yet the report books the full 500.
  economy.AddBC(500, true, true, false);
  CHECK((economy.m_StoredBC == 1000 && economy.CreditIncomePerDayReport.GetNumberAtSlot(0) == 500));
  // A refund is booked as negative spending, hence -70, and it may pass the storage limit.
  economy.AddBC(70, false, false, true);
  CHECK((economy.m_StoredBC == 1070 && economy.CreditSpendPerDayReport.GetNumberAtSlot(0) == -70));
  economy.AddBC(20, true, true, false);
  CHECK(economy.m_StoredBC == 1070);  // what lies above the storage stays
  // 1070 + INT_MAX does not fit in an int, so the sum has to be held at INT_MAX.
  economy.AddBC(INT_MAX, false, false, false);
  CHECK(economy.m_StoredBC == INT_MAX);
  economy.m_StoredBC = 30;
  economy.AddBC(-50, false, false, false);
  CHECK(economy.m_StoredBC == 0);
}

TEST_CASE("a report moves on with the days") {
  TestClock clock(1000000);
  LogicDailyNumbersReport report;
  report.Initialize(100, 4);
  report.AddNumber(7);
  // The age picks the slot: 250 / 100 = 2.
  report.AddNumber(5, TestClock::Seconds - 250);
  report.AddNumber(9, TestClock::Seconds + 250);  // in a period that is still to come
  CHECK(report.StoredNumbersPerPeriod == std::vector{7, 0, 5, 0});
  // The period's end moves on three times, from 1000100 to 1000400, so the 7 goes from slot 0 to
  // slot 3 and the 5 drops out.
  TestClock::Seconds += 350;  // the period has ended two and a half periods ago
  CHECK(report.GetNumberAtSlot(3) == 7);
  CHECK((report.GetNumberAtSlot(0) == 0 && report.CurrentPeriodEndTimestamp == 1000400));
}

namespace {
/// An order that does nothing but cost.
template <class Cost> struct Purchase : CommandOfType<1, Cost> {};
}  // namespace

TEST_CASE("the server buys with crystals what is missing, and a failed order gives all of it back") {
  ServerRole server;
  LogicHumanPlayer player;
  LogicEconomyManager& economy = player.EconomyManager;
  economy.LoadDefault();
  SetStorage(player, 5000, 5000);
  player.AddPremiumCurrency(50);
  // Orders are free in the tutorial, so the player must be past it for a price to be taken.
  player.TutorialManager.TutorialStep = 1000;
  const int crystalsForCredits = Globals().GetNumPremiumCurrencyForBC(600);
  const int crystalsForHydrogen = Globals().GetNumPremiumCurrencyForFuel(600);

  // With 400 in store and a price of 1000, the missing 600 are paid in crystals. The failed order
  // must restore both parts.
  const auto check = [&](auto& order, int& cost, int& stored, LogicDailyNumbersReport& spent, int crystals) {
    stored = 400;
    cost = 1000;
    REQUIRE(order.IsValidCommandForPlayer(player));
    CHECK((stored == 0 && player.GetPremiumCurrency() == 50 - crystals && spent.GetNumberAtSlot(0) == 400));
    order.PostProcessForPlayer(player, false);
    CHECK((stored == 400 && player.GetPremiumCurrency() == 50));

    // 5001 is one above the storage. The same order has already been refunded once, so a refused
    // check must leave nothing in it to be paid out again.
    for (int refused : {5001, -1, INT_MIN}) {
      cost = refused;
      CHECK(!order.IsValidCommandForPlayer(player));
      order.PostProcessForPlayer(player, false);
      CHECK((stored == 400 && player.GetPremiumCurrency() == 50));
    }
  };
  Purchase<LogicCreditsCostCommand> credits;
  check(credits, credits.m_creditCost, economy.m_StoredBC, economy.CreditSpendPerDayReport, crystalsForCredits);
  Purchase<LogicFuelCostCommand> hydrogen;
  check(hydrogen, hydrogen.m_fuelCost, economy.m_storedFuel, economy.HydrogenSpendPerDayReport, crystalsForHydrogen);
}

TEST_CASE("nobody gets back what a client claims to have paid") {
  ServerRole server;
  LogicHumanPlayer player;
  player.EconomyManager.LoadDefault();
  SetStorage(player, 5000, 5000);
  const int hydrogen = player.EconomyManager.m_storedFuel;
  Purchase<LogicFuelCostCommand> order;
  // These amounts are set before the check, and the refund must rest on what the check itself
  // took, here nothing.
  order.m_crystalsConsumed = order.m_resourceActuallySpent = 5000;
  CHECK(order.IsValidCommandForPlayer(player));  // free in the tutorial
  order.PostProcessForPlayer(player, false);
  CHECK((player.GetPremiumCurrency() == 0 && player.EconomyManager.m_storedFuel == hydrogen));
}

TEST_CASE("a client checks the price and leaves the balance to the server") {
  LogicHumanPlayer player;
  player.EconomyManager.LoadDefault();
  SetStorage(player, 1000, 1000);
  player.EconomyManager.m_StoredBC = 5;
  Purchase<LogicCreditsCostCommand> order;
  // The price is measured against the storage of 1000 and not the balance of 5, so 1000 passes and
  // 1001 does not.
  order.m_creditCost = 1000;
  CHECK((order.IsValidCommandForPlayer(player) && player.EconomyManager.m_StoredBC == 5));
  order.m_creditCost = 1001;
  CHECK((!order.IsValidCommandForPlayer(player) && order.ErrorTID == "TID_CMD_FAILED_RESOURCE_LIMIT"));
}
