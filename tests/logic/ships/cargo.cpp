/*
 * Checks what becomes of a ship's cargo: what a delivery pays and to whom, how items load, what is
 * picked up on the way and what a jump leaves on board. AddItem puts items straight on the ship,
 * the method under test moves them, and then the lists of ship and planet or the star's Account
 * are read.
 */
#include "logic/missions/artifactdata.h"
#include "logic/missions/whitestar.h"
#include "tests/logic/ships/homestar.h"

static LogicTransportItem& AddItem(LogicCapitalShip& ship, int reward, int destination, int64_t origin,
                                   int resourceType = 0) {
  auto item = std::make_unique<LogicTransportItem>();
  item->ShipmentReward = reward;
  item->ShipmentDestinationObjectId = destination;
  item->ShipmentOriginPlayerId = origin;
  item->ShipmentResourceType = resourceType;
  // The ship owns the item from here, so the reference given back is taken from the end of its
  // list.
  ship.AddTradeJob(std::move(item));
  return *ship.m_lstCarriedJobs.back();
}

TEST_CASE("a delivery pays with its boost, and brings experience, goals and achievements") {
  const Changed xpPer100(Globals().DeliverTradeJobXPPer100BC, 5), minXP(Globals().MinTradeJobXP, 1),
      maxXP(Globals().MaxTradeJobXP, 1000);
  HomeStar star;
  LogicPlanet& planet = star.AddPlanet({0, 3000});
  LogicCapitalShip& ship = star.AddShip("Transport", planet);
  ship.AddModule(*star.Tables().GetModuleByName("TradeBoost"), 3, 0, true);  // 25 %
  ship.GetModuleAtSlot(0)->ActiveEffectTimer = 100;
  // The boost turns 400 into 500, and 5 experience per 100 makes 25. The goal counts the 100 that
  // the boost added. The item of 1000 is bound elsewhere and stays on board.
  for (int reward : {120, 80, 200}) AddItem(ship, reward, planet.ObjectID, star.Owner);
  AddItem(ship, 1000, planet.ObjectID + 1, star.Owner);
  ship.DeliverJobs(planet);
  CHECK(star.Paid.Credits[star.Owner] == 500);
  CHECK(star.Paid.XP[star.Owner] == 25);
  CHECK(star.Paid.Goals[PlayerGoalType::UseTradeBoost] == 100);
  CHECK(star.Paid.Achievements[UnlockType::Shipments] == 3);
  CHECK(ship.m_lstCarriedJobs.size() == 1);
}

TEST_CASE("foreign shipments pay their origin: all its hydrogen, but credits to one origin only") {
  const Changed credits(Globals().CreditsComissionRatePct, 50), hydrogen(Globals().HydrogenComissionRatePct, 10);
  HomeStar star;
  LogicPlanet& planet = star.AddPlanet({0, 3000});
  LogicCapitalShip& ship = star.AddShip("Transport", planet);
  // Player 1 delivers and gets 50 for each 100, so 150. Origin 2 gets its two rewards in full;
  // origin 3 gets no credits, but all 40 hydrogen, for which the carrier gets 4. Whole maps are
  // compared, so even an entry of 0 would fail.
  for (int64_t origin : {2, 3, 2}) AddItem(ship, 100, planet.ObjectID, origin);
  AddItem(ship, 40, planet.ObjectID, 3, 1);
  ship.DeliverJobs(planet);
  CHECK(star.Paid.Credits == std::map<int64_t, int>{{1, 150}, {2, 200}});
  CHECK(star.Paid.Hydrogen == std::map<int64_t, int>{{1, 4}, {3, 40}});
}

TEST_CASE("items load one after the other, and what is not on board at departure stays behind") {
  HomeStar star;
  LogicPlanet& planet = star.AddPlanet({0, 3000});
  LogicCapitalShip& ship = star.AddShip("Transport", planet);
  // After 15 ticks the first is done, the second has 5 left and the third has not begun. Departure
  // sends the last two back to the planet, with the timer at 0.
  for (int reward : {1, 2, 3}) AddItem(ship, reward, -1, star.Owner).LoadingTimerTicks = 10;
  RunTicks(star, 15);
  CHECK(ship.m_lstCarriedJobs[1]->LoadingTimerTicks == 5);
  CHECK(ship.m_lstCarriedJobs[2]->LoadingTimerTicks == 10);
  ship.OnTravelStarted();
  CHECK(ship.m_lstCarriedJobs.size() == 1);
  CHECK(planet.m_lstTradeJobs.size() == 2);
  CHECK(planet.m_lstTradeJobs[0]->ShipmentReward == 2);
  CHECK(planet.m_lstTradeJobs[0]->LoadingTimerTicks == 0);
}

TEST_CASE("passing an outpost, a ship takes along what its next stops wait for, and raises the reward once") {
  HomeStar star;
  LogicPlanet &outpost = star.AddPlanet({0, 3000}), &near = star.AddPlanet({3000, 0}), &far = star.AddPlanet({6000, 0});
  LogicCapitalShip& ship = star.AddShip("Transport", outpost);  // room for 2
  const std::pair<int, int> items[] = {{far.ObjectID, 100}, {-5, 100}, {near.ObjectID, 10}, {near.ObjectID, 200}};
  for (auto [destination, reward] : items) AddItem(ship, reward, destination, star.Owner);
  // AddItem has put four items on a ship with room for 2; here the whole list moves to the outpost
  // and leaves the ship empty.
  outpost.m_lstTradeJobs = std::exchange(ship.m_lstCarriedJobs, {});
  outpost.m_lstTradeJobs[3]->RewardPriceIncreased = true;
  ship.GetWaypointTravelComponent()->AddWaypoint(&near);
  ship.GetWaypointTravelComponent()->AddWaypoint(&far);
  // The next stop goes first: both items for near fill the ship, though the one for far heads the
  // list. The 200 is marked as raised already, so it must stay 200.
  ship.PickupJobsForNextWaypoints(outpost, 50);
  REQUIRE(ship.m_lstCarriedJobs.size() == 2);
  CHECK(ship.m_lstCarriedJobs[0]->ShipmentReward == 10);
  CHECK(ship.m_lstCarriedJobs[1]->ShipmentReward == 200);
  CHECK(outpost.m_lstTradeJobs.size() == 2);
}

TEST_CASE("a jump drops shipments and keeps artifacts, and a white star's relics count for the alliance") {
  const LogicArtifactData& artifact = HomeStar::Tables().m_lstArtifactData[0];
  for (bool isWhiteStar : {false, true}) {
    HomeStar star;
    LogicCapitalShip& ship = star.AddShip("Transport", star.AddPlanet({0, 3000}));
    ship.m_allianceId = 6;
    star.OwnerPlayerId = 0;
    // The stats are there in both rounds, so the type of the star decides whether relics count.
    star.CustomStarType = isWhiteStar ? 2 : 0;
    star.WhiteStarStats = std::make_unique<LogicWhiteStarMissionStats>();
    star.WhiteStarStats->Alliance1.m_allianceId = 5;
    star.WhiteStarStats->Alliance2.m_allianceId = 6;
    AddItem(ship, 100, -1, star.Owner);
    for (int i = 0; i < 2; ++i) AddItem(ship, 0, -1, 0).IsRelic = true;
    LogicTransportItem& carried = AddItem(ship, 0, -1, 0);
    carried.Artifact = &artifact;
    carried.RestrictPickupToPlayerId = star.Owner;
    // Elsewhere two relics and the artifact stay, and the artifact loses its restriction to one
    // player. In a white star the hold ends empty, and the relics go to Score2, as the ship is of
    // alliance 6.
    ship.OnShipJumping(false);
    CHECK(star.WhiteStarStats->Score1 == 0);
    CHECK(star.WhiteStarStats->Score2 == (isWhiteStar ? 2 : 0));
    CHECK(star.Paid.Achievements[UnlockType::WSRelics] == star.WhiteStarStats->Score2);
    REQUIRE(ship.m_lstCarriedJobs.size() == (isWhiteStar ? 0 : 3));
    if (!isWhiteStar) CHECK(ship.m_lstCarriedJobs[2]->RestrictPickupToPlayerId == 0);
  }
}
