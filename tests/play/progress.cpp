#include "net/messages/requests/progress.h"

#include "logic/commands/modules/modules.h"
#include "logic/players/achievementdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/storedata.h"
#include "net/messages/requests/stars.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

static LogicMessageClaimAchievement ClaimAchievement(int row) {
  LogicMessageClaimAchievement request;
  request.m_achievementId = row;
  return request;
}

/// Says one thing more, and waits until the server has heard it.
static void Finish(const Pilot& pilot) {
  LogicMessageSetOptInToWhiteStar last;
  last.OptIn = !pilot.Player().OptInToWhiteStars;
  pilot.Say(LogicMessageSetOptInToWhiteStar(last));
  pilot.PlayUntil([&] { return pilot.Player().OptInToWhiteStars == last.OptIn; }, 60);
}

TEST_CASE("a goal and an achievement pay once, however often they are claimed") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--objectives", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  const auto goal = [&]() -> const LogicPlayerGoal& { return *pilot.Player().GoalManager.Slots.at(0).Goal; };
  pilot.PlayUntil([&] { return pilot.Player().GoalManager.CanClaimGoal(0); }, 10);
  const LogicPlayerGoal first = goal();
  const int credits = pilot.Player().EconomyManager.GetStoredBC();
  int crystals = pilot.Player().GetPremiumCurrency();
  CHECK(first.GetData().TutorialIdx == 1);
  CHECK(first.CreditsReward > 0);
  for (int i = 0; i < 3; ++i) pilot.Say(LogicMessageClaimGoal());
  Finish(pilot);
  CHECK(pilot.Player().EconomyManager.GetStoredBC() == credits + first.CreditsReward);
  CHECK(pilot.Player().GetPremiumCurrency() == crystals + first.CrystalsReward);
  CHECK(goal().GetData().TutorialIdx == 2);

  const auto& rows = LogicDataTables::Instance->m_lstAchievementData;
  const int settler = std::ranges::find(rows, "Settler", &LogicAchievementData::m_name)->m_dataIndex;
  const int unlocked = pilot.Player().AchievementManager.GetUnlockedLevelForAchievement(settler);
  REQUIRE(unlocked >= 0);
  crystals = pilot.Player().GetPremiumCurrency();
  for (int level = 0; level <= unlocked; ++level) crystals += rows[size_t(settler)].PCReward[level];
  for (int i = 0; i < 9; ++i) pilot.Say(ClaimAchievement(settler));
  Finish(pilot);
  CHECK(pilot.Player().GetPremiumCurrency() == crystals);

  server.Stop();
  server.Restart();
  client.Link = server.Settings;
  client.Start();
  pilot.Say(LogicMessageClaimGoal());
  pilot.Say(ClaimAchievement(settler));
  Finish(pilot);
  CHECK(pilot.Player().GetPremiumCurrency() == crystals);
  CHECK(goal().GetData().TutorialIdx == 2);
}

TEST_CASE("a module that a ship carries already counts for the goal to install it") {
  const TestFolder folder;
  std::vector<std::array<std::string, 3>> changes;
  for (const char* place : {"2", "3", "4"})  // between the first goal and this one
    changes.push_back({"player_goals.csv", Text("9999999,", place, ",0,100,"), Text("9999999,", place, ",0,0,")});
  const std::string data = CopyData(folder.Path / "data", changes);
  ServerProcess server(folder.Path, {"--rich-homes", "--objectives", "--seed", "5", "--data", data});
  HeadlessClient client(folder.Path / "client", server);
  client.DataFolder = data;
  client.Start();
  const Pilot pilot{client};
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicModuleData& module = tables.m_lstModuleData[0];
  const auto findTransport = [&]() -> const LogicCapitalShip& { return *pilot.FindShip(tables.GetTransportShip()); };
  pilot.Order(std::make_shared<LogicInstallModuleCommand>(findTransport(), &module, 0,
                                                          pilot.Player().TechManager.GetModuleUnlockLevel(0)));
  pilot.PlayUntil([&] { return findTransport().GetModule(&module); }, 10);
  const auto canClaim = [&](PlayerGoalType kind) {
    const LogicPlayerGoalManager& goals = pilot.Player().GoalManager;
    return goals.CanClaimGoal(0) && goals.Slots[0].Goal->GetData().GoalType == kind;
  };
  pilot.PlayUntil([&] { return canClaim(PlayerGoalType::Tut_ExpandToNewSector); }, 10);
  pilot.Say(LogicMessageClaimGoal());
  pilot.PlayUntil([&] { return canClaim(PlayerGoalType::Tut_DoInstallModule); }, 10);
}

TEST_CASE("the store fills what has room for its price, and gives crystals for a month once") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  using Balances = std::array<int, 3>;
  const auto getBalances = [&]() -> Balances {
    const LogicEconomyManager& economy = pilot.Player().EconomyManager;
    return {economy.GetStoredBC(), economy.GetStoredFuel(), pilot.Player().GetPremiumCurrency()};
  };
  pilot.PlayUntil([&] { return pilot.Player().EconomyManager.MaxFuelStorage > 0; }, 10);
  int numBought = 0;
  for (const LogicIAPData& row : LogicDataTables::Instance->m_lstInAppPurchases) {
    CAPTURE(row.m_name);
    LogicMessageBuyStoreItem purchase;
    purchase.PurchaseIndex = row.m_dataIndex;
    Balances balances = getBalances();
    const int price = purchase.GetNumPremiumCurrencyRequiredForPurchase(pilot.Player());
    balances[0] += purchase.GetNumCreditsToPurchase(pilot.Player());
    balances[1] += purchase.GetNumFuelToPurchase(pilot.Player());
    balances[2] -= price;
    numBought += price > 0;
    pilot.Say(std::move(purchase));
    Finish(pilot);
    CHECK(getBalances() == balances);
  }
  CHECK(numBought > 1);

  for (int i = 0; i < 2; ++i) pilot.Say(LogicMessageBuyFreeCrystalShipmentsPack());
  Finish(pilot);
  pilot.PlayUntil([&] { return pilot.System().m_crystalPackShipmentsRemaining > 0; }, 5);
  CHECK(pilot.System().m_crystalPackShipmentsRemaining == 29);  // and one that is there
  CHECK(LogicTime::GetSecondsUntilFutureTimestamp(pilot.Player().BoosterPackExpireTime) / 86400 == 29);
}

TEST_CASE("behind the tutorial, a goal goes for crystals or with its time") {
  const TestFolder folder;
  std::vector<std::array<std::string, 3>> changes;
  for (const char* place : {"1", "2", "3", "4", "5"})
    changes.push_back({"player_goals.csv", Text("9999999,", place, ",0,100,"), Text("9999999,", place, ",0,0,")});
  // The first is to explore one sector more than he has.
  changes.push_back(
      {"player_goals.csv", "100,20,-1,-1,9999999,0,0,,UnlockSector", "10000,20,-1,-1,9999999,0,0,,UnlockSector"});
  changes.push_back({"player_goals.csv", "11,10,", "13,12,"});
  const std::string data = CopyData(folder.Path / "data", changes);
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5", "--data", data});
  HeadlessClient client(folder.Path / "client", server);
  client.DataFolder = data;
  client.Start();
  const Pilot pilot{client};
  const auto slot = [&]() -> const LogicPlayerGoalSlot& { return pilot.Player().GoalManager.Slots.at(0); };
  pilot.PlayUntil([&] { return slot().Goal.has_value(); }, 10);
  const auto waitForOther = [&](int row) { pilot.PlayUntil([&] { return slot().Goal->DataIdx != row; }, 60); };
  CHECK(slot().Goal->GoalTarget == pilot.System().HexGrid.GetNumExploredSectors() + 1);
  for (int i = 0; i < 5; ++i) {
    const int row = slot().Goal->DataIdx, crystals = pilot.Player().GetPremiumCurrency();
    const int price = slot().GetPremiumCurrencyCostToReplaceGoal();
    CHECK((slot().Goal->CreditsReward > 0 && !slot().Goal->Completed && price > 0));
    pilot.Say(LogicMessageReplaceGoal());
    waitForOther(row);
    CHECK(crystals - pilot.Player().GetPremiumCurrency() == price);
  }

  const int row = slot().Goal->DataIdx, crystals = pilot.Player().GetPremiumCurrency();
  constexpr int day = 24 * 60 * 60 * 1000;
  server.Stop();
  server.Restart(8 * day);
  client.Link = server.Settings;
  client.Start();
  waitForOther(row);
  CHECK(pilot.Player().GetPremiumCurrency() == crystals);
}
