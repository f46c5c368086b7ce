/*
 * Checks how a star hands out shipments between its planets and how a shipment drone carries them
 * off. TradingStar sets up a planet with moons and trading partners, and each Refresh plays one
 * period of the job manager for it. The jobs then lie in the lists of the planet and its moons,
 * and the tests take them out or leave them to pile up. The drone tests fill such lists by hand
 * and run the star itself.
 */
#include "logic/commands/modules/modules.h"
#include "logic/core/random.h"
#include "logic/players/trade/tradejobmanager.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/world/moon.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/ships/homestar.h"

namespace {
/// A planet with moons, among others to trade with.
struct TradingStar : HomeStar {
  // The members are set up after the HomeStar base, so AddPlanet already has a complete star to
  // work on.
  LogicPlanet& Planet = AddPlanet({0, 3000});
  // A fixed seed, so that each run draws the same numbers.
  LogicRandom Rng{1};

  explicit TradingStar(int numMoons = 0, int numOthers = 3) {
    // Level 0 has a rule of its own, the ring tested below, so the other tests start at level 1.
    Planet.m_upgradeLevel = 1;
    for (int i = 0; i < numMoons; ++i) {
      auto moon = std::make_unique<LogicMoon>(true);
      moon->m_orbitingPlanetId = Planet.ObjectID;
      moon->OwnerPlayerId = Owner;
      // The moons stand 500, 800 and so on beside the planet, so their distances to a destination
      // differ and with them their shares.
      AddStaticObject(std::move(moon)).m_position = Planet.m_position + LogicVector2{500 + 300 * i, 0};
    }
    for (int i = 0; i < numOthers; ++i) AddPlanet({3000 + 1000 * i, 3000});
  }
  // The planet comes first and the moons follow in the star's order. The test of the ring relies
  // on this.
  std::vector<LogicStaticObject*> GetSources() {
    std::vector<LogicStaticObject*> sources{&Planet};
    for (LogicStaticObject& object : SortedStaticObjects)
      if (dynamic_cast<LogicMoon*>(&object)) sources.push_back(&object);
    return sources;
  }
  void Refresh(bool addCrystals = false) { m_tradeJobManager->RefreshPlanetJobs(Rng, Planet, addCrystals, 1); }
};
}  // namespace

// 1440 is the number of minutes in a day. Multiplying first keeps the precision: 1000 a day over
// 60 minutes gives 60000 / 1440 = 41, whereas 60 / 1440 alone would be 0.
static int GetBudget(const LogicPlanet& planet) {
  return planet.GetShipmentCRValuePerDay() * Globals().ShipmentsPeriod / 1440;
}

TEST_CASE("a planet and its moons share out the credits of a period by distance, and owe what chance has left") {
  for (const int chance : {0, 20}) {
    const Changed fluctuation(Globals().ShipmentRewardFlunctuationPercent, chance);
    TradingStar star(2);
    int given = 0;
    for (int period = 1; period <= 50; ++period) {
      // Read before Refresh, which uses up the old remainder and leaves a new one.
      const int budget = GetBudget(star.Planet) + star.Planet.m_rewardRemainders[0];
      star.Refresh();
      std::vector<std::pair<int, int>> shipments;  // distances and rewards
      int totalDistance = 0;
      for (LogicStaticObject* source : star.GetSources()) {
        REQUIRE(source->m_lstTradeJobs.size() == 1);
        // The move leaves a null pointer in the list, so the list is cleared before the next
        // period.
        const auto item = std::move(source->m_lstTradeJobs[0]);
        source->m_lstTradeJobs.clear();
        const auto* destination = star.GetStaticObjectByObjectId(item->ShipmentDestinationObjectId);
        CHECK((destination && destination != source));
        shipments.emplace_back(LogicVector2::distance(source->m_position, destination->m_position),
                               item->ShipmentReward);
        totalDistance += shipments.back().first;
        given += item->ShipmentReward;
      }
      for (const auto& [distance, reward] : shipments) {
        // With a budget of 100 and distances of 3000 and 1000, the shares are 75 and 25.
        const int share = distance * budget / totalDistance;
        // Without chance the reward must be exact. At 20 percent, a share of 100 may come out
        // between 80 and 120.
        CHECK(std::abs(reward - share) <= share * chance / 100);
      }
      // Nothing is lost or made by rounding or chance: what has been paid plus what is still owed
      // equals the budgets of all periods so far.
      CHECK(given + star.Planet.m_rewardRemainders[0] == period * GetBudget(star.Planet));
    }
  }
}

TEST_CASE("a young planet and its two moons trade in a ring") {
  TradingStar star(2);
  star.Planet.m_upgradeLevel = 0;
  star.Refresh();
  const auto sources = star.GetSources();
  for (size_t i = 0; i < 3; ++i) {
    REQUIRE(sources[i]->m_lstTradeJobs.size() == 1);
    // The remainder closes the ring: planet to first moon, first to second, second back to the
    // planet.
    CHECK(sources[i]->m_lstTradeJobs[0]->ShipmentDestinationObjectId == sources[(i + 1) % 3]->ObjectID);
  }
}

TEST_CASE("shipments come at their rate, to few places at a time, and the oldest make room") {
  const LogicPlanetData& row = HomeStar::Tables().m_lstPlanetData[0];
  // The rate is in hundredths per refresh and fractions carry over: 50 gives 4 * 50 / 100 = 2 and
  // 225 gives 9.
  for (auto [rate, numAfterFour] : {std::pair(50, 2), {100, 4}, {225, 9}}) {
    const Changed perHour(row.ShipmentsPerHour, rate);
    TradingStar star;
    for (int period = 0; period < 4; ++period) star.Refresh();
    CHECK(int(star.Planet.m_lstTradeJobs.size()) == numAfterFour);
  }

  const Changed most(row.MaxShipments, 10), places(Globals().OutpostMaxShipmentDestinations, 4),
      overload(Globals().ShipmentAllowOverloadFactor, 150);
  TradingStar star(0, 12);
  auto& items = star.Planet.m_lstTradeJobs;
  std::set<int> everywhere;
  // Many more periods than it takes to fill the list, so both limits are tested while old
  // shipments are being replaced.
  for (int period = 0; period < 100; ++period) {
    star.Refresh();
    std::set<int> destinations;
    for (const auto& item : items) destinations.insert(item->ShipmentDestinationObjectId);
    CHECK((destinations.size() <= 4 && items.size() <= 10));
    everywhere.merge(destinations);
  }
  CHECK(items.size() == 10);

  // This one must not make room for others. It starts second, so it moves to the front once the
  // one before it has gone.
  items[1]->ShipmentResourceType = 2;  // crystals that have been paid for
  items[1]->ShipmentReward = 50;
  const int paid = items[1]->ShipmentUID;
  // Brings the list to 12, above the limit of 10 but within the 150 percent that overloading
  // allows, which is 15.
  for (int i = 0; i < 2; ++i) items.push_back(std::make_unique<LogicTransportItem>(*items[9]));  // brought by ships
  // New shipments still replace old ones, but the list is not cut back to 10.
  for (int period = 0; period < 30; ++period) star.Refresh();
  CHECK((items.size() == 12 && items[0]->ShipmentUID == paid));
}

TEST_CASE("now and then a planet sends crystals, in a fixed cycle") {
  const Changed weight(HomeStar::Tables().m_planetLevelsTable[1].CrystalsWeight, 500);
  TradingStar star;
  // Sets where the cycle begins, so that the amounts below can be foretold.
  star.m_tradeJobManager->StartCrystalCycle(28);
  std::vector<int> crystals;
  for (int period = 0; period < 10; ++period) {
    star.Refresh(true);
    for (const auto& item : star.Planet.m_lstTradeJobs)
      if (item->ShipmentResourceType == 2) crystals.push_back(item->ShipmentReward);
    // Emptied each period, or crystals still waiting would be counted again.
    star.Planet.m_lstTradeJobs.clear();
  }
  // Ten periods bring five loads of crystals, so not every refresh sends some.
  CHECK(crystals == std::vector{3, 4, 1, 2, 1});
}

TEST_CASE("a shipment drone begins only where it finds something to do") {
  HomeStar star;
  star.HexGrid.ForceEverythingVisible();
  LogicPlanet &planet = star.AddPlanet({0, 3000}), &other = star.AddPlanet({2000, 3500}),
              &farAway = star.AddPlanet({0, -20000});
  const LogicSector& sector = *star.HexGrid.GetSectorAtPosition(planet.m_position);
  const auto addBuilding = [&](const LogicSpaceBuildingData* row) -> LogicSpaceBuilding& {
    auto building = std::make_unique<LogicSpaceBuilding>(*row, true);
    // Placed on the planet, so that the building lies in the sector under test.
    building->m_position = planet.m_position;
    return star.AddStaticObject(std::move(building));
  };
  // Gives both near planets one shipment each to the same destination and then asks whether the
  // drone may start in their sector.
  const auto isFitWithShipmentsTo = [&](const LogicPlanet& destination) {
    for (LogicPlanet* from : {&planet, &other}) {
      from->m_lstTradeJobs.clear();
      from->m_lstTradeJobs.push_back(std::make_unique<LogicTransportItem>());
      from->m_lstTradeJobs[0]->ShipmentDestinationObjectId = destination.ObjectID;
    }
    return LogicCommandActivateModule::IsValidSectorForShipmentDrone(sector);
  };
  addBuilding(HomeStar::Tables().GetShipyard());
  LogicSpaceBuilding& hub = addBuilding(HomeStar::Tables().GetWarpLaneHub());
  // The buildings alone are not enough while no shipment waits.
  CHECK(!LogicCommandActivateModule::IsValidSectorForShipmentDrone(sector));
  CHECK(isFitWithShipmentsTo(planet));
  CHECK(!isFitWithShipmentsTo(farAway));
  // The hub was there before, but only while it is active does the far planet come within reach.
  hub.GetLogicComponent<LogicWarpLaneComponent>()->m_activationTicksRemaining = 5;
  CHECK(isFitWithShipmentsTo(farAway));
}

TEST_CASE("a shipment drone clears the outposts that it can reach, by the old rules and by the new") {
  for (const bool areNew : {false, true}) {
    const Changed rules(Globals().UseNewAutoShipmentLogic, areNew);
    HomeStar star;
    star.HexGrid.ForceEverythingVisible();
    LogicPlanet* planets[] = {&star.AddPlanet({0, 3000}), &star.AddPlanet({2000, 3500}),
                              &star.AddPlanet({-2000, 4000})};
    // Each planet gets four shipments, all for the next one in the ring, so the drone has to visit
    // all three to clear them.
    for (int i = 0; i < 12; ++i) {
      auto item = std::make_unique<LogicTransportItem>();
      item->ShipmentUID = i + 1;
      item->ShipmentReward = 100;
      item->ShipmentOriginPlayerId = HomeStar::Owner;
      item->ShipmentDestinationObjectId = planets[(i + 1) % 3]->ObjectID;
      planets[i % 3]->m_lstTradeJobs.push_back(std::move(item));
    }
    LogicCapitalShip& drone = star.AddShip("ShipmentDrone", *planets[0]);
    // Longer than the 120 * 600 = 72000 ticks that the loop can run, so the drone does not expire
    // first.
    drone.m_droneLifetimeTicks = 1000000;
    // Stops as soon as all 12 are delivered, and the limit on rounds turns a stuck drone into a
    // failed check instead of an endless loop.
    for (int minute = 0; minute < 120 && star.Paid.Achievements[UnlockType::Shipments] < 12; ++minute)
      RunTicks(star, 600);
    CAPTURE(areNew);
    CHECK(star.Paid.Achievements[UnlockType::Shipments] == 12);
  }
}
