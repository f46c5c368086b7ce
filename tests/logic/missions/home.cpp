/*
 * Creates homes from fixed seeds and lets time pass in them. The cases look at the layout and the
 * first transport, at crystals held back until the planet has an owner, and at the survival of
 * ships in a rich home. Each case turns to ticks only after the home is complete.
 */
#include "logic/missions/home.h"

#include "logic/players/records.h"
#include "tests/logic/ships/homestar.h"

TEST_CASE("a new home has a free planet, a transport on its way, and all neighbours to discover") {
  for (int seed = 1; seed <= 30; ++seed) {
    LogicSolarSystem home(seed), copy(seed);
    LogicPlayerInfo owner;
    owner.PlayerID = 5;
    HomeSystem::Create(home, owner, 100, seed);
    // The same arguments must give the same home, down to the last compared value.
    HomeSystem::Create(copy, owner, 100, seed);
    CHECK(home.FirstDifference(copy) == "");

    const LogicPlanet& planet = *home.GetHomePlanet();
    const LogicSector& start = *home.HexGrid.GetSector(home.StartingCellQ, home.StartingCellR);
    CHECK((planet.OwnerPlayerId == 0 && home.HexGrid.GetSectorAtPosition(planet.m_position) == &start));
    CHECK((start.DistanceFrom(0, 0) == 2 && !start.HasKorvath()));
    CHECK(std::ranges::count_if(home.HexGrid.Sectors, [](auto& s) { return s.IsVisibleByPlayer(5); }) == 2);
    CHECK((!home.IsSimulating && home.SortedShips.size() == 1 && home.PlayersWithAccess.empty()));

    // A home is made with its simulation switched off, as checked above, so it is switched on
    // before the ticks.
    home.IsSimulating = true;
    LogicCapitalShip& ship = *home.SortedShips.All()[0];
    // DockedObjectID is -1 while the ship is under way; it has 1200 ticks to arrive.
    for (int second = 0; second < 120 && ship.DockedObjectID() == -1; ++second) RunTicks(home, 10);
    CHECK(ship.DockedObjectID() == planet.ObjectID);
  }
}

TEST_CASE("crystals that a player gets before he has a planet wait for it") {
  LogicSolarSystem home(1);
  LogicPlayerInfo owner;
  owner.PlayerID = 5;
  HomeSystem::Create(home, owner, 100, 1);
  home.IsSimulating = true;
  home.SetCrystalPackShipments(30);
  RunTicks(home, 2);
  // Three days without an owner must not use up one of the 30.
  home.FastForwardSystem(3 * 86400);
  CHECK(home.m_crystalPackShipmentsRemaining == 30);

  LogicPlanet& planet = *home.GetHomePlanet();
  planet.ColonizePlanet(owner.PlayerID);
  // Ends the colonization at once, so that two ticks are enough to send the first pack.
  planet.FinishColonize();
  RunTicks(home, 2);
  CHECK(home.m_crystalPackShipmentsRemaining == 29);
  const auto isCrystals = [](const auto& shipment) { return shipment->ShipmentResourceType == 2; };
  CHECK(std::ranges::count_if(planet.m_lstTradeJobs, isCrystals) == 1);
}

TEST_CASE("in a rich home no ship is lost while its player looks round") {
  for (int seed = 1; seed <= 10; ++seed) {
    LogicSolarSystem home(seed);
    LogicPlayerInfo owner;
    owner.PlayerID = 5;
    HomeSystem::CreateRich(home, owner, 100, seed);
    const size_t numShips = home.SortedShips.size();
    RunTicks(home, 1200);
    CHECK(home.SortedShips.size() == numShips);
  }
}
