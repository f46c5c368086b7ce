/*
 * Makes sure that an order which is refused, by the player's means, by the star or by what has
 * happened since, takes nothing from the player and leaves no mark on the star. Fails plays the
 * server: it saves the player, transmits the order, asks the player's check, runs the order in a
 * star and compares the save and the star's checksum if it was refused. The star reports to a
 * Cashier, which settles with the player, so that one has to be the listener before the order
 * runs. Generated homes supply ordinary orders, and the later cases try jumps, rockets and routes
 * by hand.
 */
#include <doctest/doctest.h>

#include "logic/commands/commandmanager.h"
#include "logic/commands/commands.h"
#include "logic/commands/server/debug.h"
#include "logic/missions/gendata.h"
#include "logic/missions/home.h"
#include "logic/missions/redstargenerator.h"
#include "logic/missions/whitestargenerator.h"
#include "logic/players/humanplayer.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/projectile.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/role.h"
#include "tests/logic/ships/homestar.h"
#include "tests/play/orders.h"

// Jumps are aimed at these ids. No star is built for HomeOfOthers, and the player knows it neither
// as his home nor as his red or white star.
static constexpr int64_t Home = 77, RedStar = 1001, WhiteStar = 1002, HomeOfOthers = 1003;

namespace {
/// Settles accounts when an order has run or has failed.
struct Cashier : LogicSolarSystemListener {
  explicit Cashier(LogicHumanPlayer& player) : Player(player) {}
  LogicHumanPlayer& Player;

  // The star hands over the outcome here, so a command that it refuses is settled too, with
  // succeeded being false.
  void PostProcessCommand(LogicCommand& cmd, bool succeeded) override {
    if (cmd.NeedsPlayerPostProcess()) cmd.PostProcessForPlayer(Player, succeeded);
  }
};
}  // namespace

// Clears away the usual obstacles of money, level, tutorial and unknown modules, so that an order
// of this player is refused for some other reason.
static void MakeRich(LogicHumanPlayer& player) {
  player.Id = 5;
  player.HomeSolarSystemId = Home;
  player.EconomyManager.LoadDefault();
  player.EconomyManager.SetBCIncomeForSolarSystem(Home, 0, 100000000, 0, 1000000, 0, 0);
  player.EconomyManager.m_StoredBC = player.EconomyManager.m_storedFuel = 1000000;
  // The number of rows is one past the last index, so the tutorial stands behind its last step.
  player.TutorialManager.TutorialStep = int(LogicDataTables::Instance->m_lstTutorialData.size());
  player.XPManager.AddXP(1000000);
  player.AddPremiumCurrency(1000000);
  for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
    player.TechManager.m_moduleInfos[module.m_dataIndex] = {};
}

/// The same player, who can pay for next to nothing.
static void MakePoor(LogicHumanPlayer& poor, LogicHumanPlayer& player) {
  // Saving and loading below both happen in the server's role, which lasts to the end of the
  // function.
  const ServerRole server;
  poor.Id = player.Id;
  // Going through the save gives both players the same kept state, so only the means that are cut
  // below tell them apart.
  poor.LoadFromFB(player.SaveToFB(true));
  poor.EconomyManager.m_StoredBC = poor.EconomyManager.m_storedFuel = 1;
  // Leaves exactly one: of 500 crystals, 499 are spent.
  poor.SpendPremiumCurrencyAmount(poor.GetPremiumCurrency() - 1);
}

/// All that is kept of a player, but for the hydrogen that he has spent today: refunds do not count there.
static std::vector<uint8_t> Save(LogicHumanPlayer& player) {
  std::vector<int>& spent = player.EconomyManager.HydrogenSpendPerDayReport.StoredNumbersPerPeriod;
  // The report is empty only while the save is written and is put back afterwards, so a player can
  // be saved in the middle of a test without losing it.
  const std::vector<int> before = std::exchange(spent, {});
  const std::vector<uint8_t> save = player.SaveToFB(true);
  spent = before;
  return save;
}

/// Gives a player's order to a server, which has it run a while later, and tells whether it has failed. Then the player
/// has to be as he was before, and the star as if nobody had spoken.
static bool Fails(const CommandRef& order, LogicHumanPlayer& player, LogicSolarSystem& system, int subticksLater = 0) {
  const ServerRole server;
  Cashier cashier(player);
  system.Listener = &cashier;
  // Taken before the player's check, so that whatever the check changes has to be undone as well.
  const std::vector<uint8_t> before = Save(player);
  const CommandRef received = Transmit(order);
  bool hasRun = received->IsValidCommandForPlayer(player);
  // An order that the player's check turns down never reaches the star, so the Cashier does not
  // hear of it and the settling has to be done here.
  if (!hasRun && received->NeedsPlayerPostProcess()) received->PostProcessForPlayer(player, false);
  while (subticksLater-- > 0) system.Subtick();
  // The star changes by itself while it waits, so the checksum is taken after the subticks and
  // right before the order. The player is compared with his state before the wait.
  const int checksum = system.CalculateChecksum();
  if (hasRun) hasRun = system.m_commandManager->ExecuteCommand(received, system.CurrentSubtick);
  // The cashier lives on this stack frame, so the star has to let go of it before the function
  // returns, on success too.
  system.Listener = nullptr;
  if (hasRun) return false;
  CHECK(system.CalculateChecksum() == checksum);
  CHECK(Save(player) == before);
  return true;
}

// Lets a generated home run and tries one order in up to five ways per round: by a poor player, in
// the wrong star, in the right star at once or late, and then once more. The two certain refusals
// come first, as they leave player and home as they were for the real run.
static void FailInHome(OrderGiver& giver, int seed) {
  CAPTURE(seed);
  LogicHumanPlayer player;
  MakeRich(player);
  // Nothing is generated in the second star, so orders about things in the home find nothing
  // there.
  LogicSolarSystem home(Home), elsewhere(78);
  HomeSystem::CreateRich(home, player.CreateNewPlayerInfo(), 1000, seed);
  for (LogicCapitalShip& ship : home.SortedShips) {
    ship.UpgradeToLevel(3);
    ship.ApplyDamage(ship.MaxHP() / 2, nullptr, LogicGameObject::DirectWeapon);  // so that there is one to repair
  }

  for (int i = 0; i < 250; ++i) {
    for (int subtick = 0; subtick < 40; ++subtick) home.Subtick();
    const CommandRef order = giver.Next(home, player);
    if (!order) continue;
    CAPTURE(order->GetCommandType());
    // Crystals have to help now and then.
    player.EconomyManager.m_StoredBC = player.EconomyManager.m_storedFuel = i % 3 == 0 ? 10 : 1000000;
    // Copied anew in each round, after the stores were set, because the player changes with the
    // orders that succeed.
    LogicHumanPlayer poor;
    MakePoor(poor, player);
    CHECK(Fails(order, poor, elsewhere));
    CHECK(Fails(order, player, elsewhere));
    // Either outcome is right after 400 subticks, so the result is dropped; the checks within
    // Fails still count if the order is refused. This happens in rounds 0, 4, 8 and so on.
    if (i % 4 == 0) Fails(order, player, home, 400);  // much may happen meanwhile
    else CHECK(!Fails(order, player, home));
    Fails(order, player, home);  // where the first has overtaken it
  }
}

TEST_CASE("an order that fails leaves no trace, whoever refuses it and whenever") {
  const TestClock clock(1000000);
  OrderGiver giver(1);
  // A reference, so that the loop condition below sees the count grow as the homes are played.
  int& repairs = giver.Given[LogicCommandRepairShipNow::Type];
  // Further homes are played, with seeds 1, 2, 3 and so on, until no kind of order is missing and
  // a repair has been given, but at most MostHomes.
  for (int home = 1; home <= OrderGiver::MostHomes && (repairs == 0 || !giver.GetMissing().empty()); ++home)
    FailInHome(giver, home);
  CHECK(giver.GetMissing() == "");
  CHECK(repairs > 0);
}

TEST_CASE("an order about nothing costs nothing, of whatever type it is") {
  LogicHumanPlayer player;
  MakeRich(player);
  LogicSolarSystem home(Home);
  HomeSystem::CreateRich(home, player.CreateNewPlayerInfo(), 1000, 1);
  // Numbers that belong to no command give null and are skipped.
  for (int type = 0; type < 100; ++type) {
    const CommandRef order = LogicCommands::Create<LogicCommand>(type);
    if (!order) continue;
    CAPTURE(type);
    order->m_playerId = player.Id;
    // A price of 50 is set wherever the command has one of that kind, so that a refusal which kept
    // it would show in the save.
    if (auto* cost = dynamic_cast<LogicCreditsCostCommand*>(order.get())) cost->m_creditCost = 50;
    if (auto* cost = dynamic_cast<LogicFuelCostCommand*>(order.get())) cost->m_fuelCost = 50;
    if (auto* cost = dynamic_cast<LogicPremiumCurrencyCostCommand*>(order.get())) cost->m_premiumCurrencyCost = 50;
    const bool needsNothing = type == LogicCommandFinishViewObjectivesTutorialStep::Type;
    // Fails stands first, so it runs for the excepted types too, and a refusal of theirs must
    // leave no trace either.
    CHECK((Fails(order, player, home) || needsNothing || !IsPlayerCommand(*order)));
  }
  CHECK(!LogicDebugCommand().IsValidCommandForPlayer(player));
}

TEST_CASE("a jump that fails counts no ship, wherever it would have led") {
  const TestClock clock(1000000);
  const LogicDataTables& tables = *LogicDataTables::Instance;
  LogicHumanPlayer player;
  MakeRich(player);
  player.AllianceId = 11;
  player.RedStarManager.CurrentStarId = RedStar;
  player.RedStarManager.CurrentStarLevel = 5;
  // With one of each already sent, a failed jump could raise a count or lower it, and either would
  // change the save.
  player.RedStarManager.NumBattleshipsSent = player.RedStarManager.NumTransportsSent = 1;
  player.WhiteStarInfo.emplace().StarID = WhiteStar;
  player.WhiteStarInfo->AllianceID = player.AllianceId;

  LogicSolarSystem home(Home), redStar(RedStar), whiteStar(WhiteStar), elsewhere(78);
  HomeSystem::CreateRich(home, player.CreateNewPlayerInfo(), 1000, 1);
  LogicRedStarSystemGenerator::GenerateSolarSystem(redStar, *tables.GetRedStarGenData(), 5, {Home}, {player.Id}, 0, 0);
  LogicAllianceHeader alliances[2];
  alliances[0].m_allianceId = player.AllianceId, alliances[1].m_allianceId = 12;
  LogicWhiteStarSystemGenerator::GenerateSolarSystem(whiteStar, *tables.GetSolarSystemGenDataByName("WhiteStar"), 0,
                                                     alliances[0], alliances[1], 10, 5, 1);
  struct Way {
    LogicSolarSystem& From;
    const LogicData* Gate;
    const char* Ship;
    int64_t To;
  };
  // The rows run in this order on one player and the same stars, so the jump that succeeds in one
  // row belongs to the past of the next.
  const Way ways[] = {{home, tables.GetRedStarScanner(), "Battleship", RedStar},
                      {home, tables.GetRedStarScanner(), "Transport", RedStar},
                      {redStar, tables.GetStargate(), "Battleship", Home},
                      {redStar, tables.GetStargate(), "Transport", Home},
                      {home, tables.GetWhiteStarScanner(), "Battleship", WhiteStar},
                      {home, tables.GetWhiteStarScanner(), "Transport", WhiteStar},
                      {whiteStar, tables.GetStargate(), "Battleship", Home},
                      {whiteStar, tables.GetStargate(), "Transport", Home}};
  for (const Way& way : ways) {
    CAPTURE(way.To);
    CAPTURE(way.Ship);
    // A star without an entry for the player refuses his jump, so the entry is renewed before each
    // way.
    way.From.m_lstAllPlayersInThisSystem[player.Id] = std::make_unique<LogicPlayerInfo>(player.CreateNewPlayerInfo());
    const auto objects = way.From.SortedStaticObjects.All();
    // The first star dereferences the iterator, the second the pointer in it; the gate must
    // therefore exist in the star.
    LogicStaticObject& gate = **std::ranges::find(objects, way.Gate, &LogicStaticObject::m_data);
    auto made = std::make_unique<LogicCapitalShip>(tables.GetShipByName(way.Ship), true);
    made->SetOwnerPlayer(player.Id);
    made->m_allianceId = player.AllianceId;
    made->UpgradeToLevel(3);
    LogicCapitalShip& ship = way.From.AddFleet(std::move(made), false, &gate);
    const auto makeOrder = [&](int64_t target) {
      auto order = std::make_shared<LogicCommandActivateStargate>(
          std::vector{&ship}, false, target, way.Gate == tables.GetRedStarScanner(), &way.From == &redStar, gate);
      order->m_playerId = player.Id;
      return order;
    };
    LogicHumanPlayer poor;
    MakePoor(poor, player);
    CHECK(Fails(makeOrder(way.To), poor, way.From));
    CHECK(Fails(makeOrder(way.To), player, elsewhere));
    CHECK(Fails(makeOrder(HomeOfOthers), player, way.From));
    // Comes after the three refusals because the ship leaves with it.
    CHECK(!Fails(makeOrder(way.To), player, way.From));
    CHECK(Fails(makeOrder(way.To), player, way.From));  // it has left
  }
}

TEST_CASE("a rocket is redirected once") {
  LogicHumanPlayer player;
  MakeRich(player);
  HomeStar star;
  const LogicPlanet &near = star.AddPlanet({3000, 3000}), &far = star.AddPlanet({9000, 3000});
  auto made = std::make_unique<LogicProjectile>(nullptr, true);
  made->Initialize(*LogicDataTables::Instance->GetModuleByName("DeltaRocket")->Projectile, 0, player.Id);
  made->OwnerShipId = 4;
  const LogicProjectile& rocket = star.AddProjectile(std::move(made));
  const auto redirect = [&](const LogicStaticObject& target) {
    const auto order = std::make_shared<LogicSetProjectileWaypointCommand>(rocket, target);
    order->m_playerId = player.Id;
    return !Fails(order, player, star);
  };
  // Evaluated from left to right: the refused try at the star does not use up the one redirection,
  // the far planet does, and then the near one comes too late.
  CHECK((!redirect(*star.m_star) && redirect(far) && !redirect(near)));
}

/// Orders a route and takes it back, and gives the player's hydrogen before each step and at the end.
static std::vector<int> TakeRouteBack(int tutorialStep) {
  const ServerRole server;
  LogicHumanPlayer player;
  MakeRich(player);
  player.TutorialManager.TutorialStep = tutorialStep;
  Cashier cashier(player);
  HomeStar star;
  star.Listener = &cashier;
  star.HexGrid.ForceEverythingVisible();
  LogicCapitalShip& ship = star.AddShip("Transport", star.AddPlanet({0, 3000}));
  ship.OwnerPlayerId = player.Id;
  const LogicPlanet &near = star.AddPlanet({3000, 3000}), &far = star.AddPlanet({9000, 3000});
  std::vector<int> hydrogen;
  // Notes the hydrogen before the order is checked and run. A refusal ends the test here, so the
  // list that is returned has six entries.
  const auto give = [&](CommandRef order) {
    hydrogen.push_back(player.EconomyManager.m_storedFuel);
    order->m_playerId = player.Id;
    REQUIRE(order->IsValidCommandForPlayer(player));
    REQUIRE(star.m_commandManager->ExecuteCommand(order, 0));
  };
  int price = 0;
  for (const LogicPlanet* stop : {&near, &far}) {
    // Reckoned from the end of the route, so the first leg has to be ordered before the second is
    // priced.
    LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(ship, *stop, 0, price);
    give(std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, *stop, price));
  }
  give(std::make_shared<LogicCancelWaypointsCommand>(ship));
  // The price is still that of the leg from near to far, which fits because the cancelling has
  // taken back only that leg.
  give(std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, far, price));
  give(std::make_shared<LogicCommandFleetCancelDepart>(ship));
  CHECK((!ship.IsMoving() && ship.GetWaypointTravelComponent()->m_waypoints.empty()));
  hydrogen.push_back(player.EconomyManager.m_storedFuel);
  return hydrogen;
}

TEST_CASE("a route that is taken back is paid back, leg by leg, if it was paid") {
  const std::vector<int> hydrogen = TakeRouteBack(1000);
  // If the legs cost 30 and 60 and he starts with 1000, the list reads 1000, 970, 910, 970, 910,
  // 1000: two legs paid, the last one returned, paid again, and then both returned.
  CHECK((hydrogen[0] > hydrogen[1] && hydrogen[1] > hydrogen[2]));
  CHECK((hydrogen[3] == hydrogen[1] && hydrogen[4] == hydrogen[2] && hydrogen[5] == hydrogen[0]));
  // At tutorial step 0 the legs are free, so nothing may be paid back either; round brackets make
  // six equal entries.
  CHECK(TakeRouteBack(0) == std::vector(6, hydrogen[0]));
}
