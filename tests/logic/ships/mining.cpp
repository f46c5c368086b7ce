#include "logic/ships/mining/miningcomponent.h"
#include "logic/world/asteroidfield.h"
#include "tests/logic/ships/homestar.h"

static LogicAsteroidField& AddField(HomeStar& star, LogicVector2 position, int hydrogen) {
  auto field = std::make_unique<LogicAsteroidField>();
  field->m_position = position;
  field->SetIntegerHydrogenAmount(hydrogen);
  return star.AddStaticObject(std::move(field));
}

TEST_CASE("a miner empties a field, carries it home, and goes on only when there is room for more") {
  const Changed period(HomeStar::Tables().GetMinerShip()->MiningPeriod, PerLevel<int>(50));
  for (bool isFull : {false, true}) {
    HomeStar star;
    star.AddPlanet({-6000, 0});
    LogicPlanet& home = star.AddPlanet({0, 3000});
    const int fieldId = AddField(star, {0, 1000}, 60).ObjectID;
    LogicAsteroidField& next = AddField(star, {500, 0}, 500);
    LogicCapitalShip& miner = star.AddShip("Miner", *star.GetStaticObjectByObjectId(fieldId));
    LogicMiningComponent& mining = *miner.GetLogicComponent<LogicMiningComponent>();
    RunTicks(star, 1);  // sees the field
    RunTicks(star, 299);
    CHECK(star.GetStaticObjectByObjectId(fieldId));
    RunTicks(star, 1);
    CHECK(!star.GetStaticObjectByObjectId(fieldId));
    CHECK(star.Paid.Hydrogen.empty());

    while (miner.IsMoving()) RunTicks(star, 1);
    CHECK(miner.DockedObjectID() == home.ObjectID);
    CHECK(star.Paid.Hydrogen[star.Owner] == 60);
    RunTicks(star, 100);
    CHECK(miner.DockedObjectID() == home.ObjectID);

    mining.NotifyPlayerHydrogenStatus(isFull);
    CHECK(miner.IsMoving() != isFull);
    RunTicks(star, 600);
    CHECK(miner.DockedObjectID() == (isFull ? home.ObjectID : next.ObjectID));
    CHECK(mining.m_mining != isFull);
  }
}

TEST_CASE("a miner clears more sectors by itself the higher its level is") {
  HomeStar star;
  LogicCapitalShip& miner = star.AddShip("Miner", star.AddPlanet({0, 3000}));
  for (int sectors : {0, 1, 1, 2, 2, 3, 3}) {
    miner.OnGivenMoveCommandByPlayer();
    CHECK(miner.GetLogicComponent<LogicMiningComponent>()->AdditionalSectorsToClear == sectors);
    miner.UpgradeToNextLevel();
  }
}

TEST_CASE("a drone ends once, and what it uploads counts once") {
  struct Witness : Account {
    int NumEnds = 0;
    void OnShipDestroyed(LogicCapitalShip&, bool) override { ++NumEnds; }
  } witness;
  HomeStar star(1);
  star.Listener = &witness;
  LogicPlanet& planet = star.AddPlanet({0, 3000}, 0);
  LogicCapitalShip &drone = star.AddShip("MiningDrone", planet), &other = star.AddShip("Battleship", planet);
  LogicMiningComponent& mining = *drone.GetLogicComponent<LogicMiningComponent>();
  mining.AddHydrogenFP(500000);
  mining.OnReachedStaticObject(planet, true);
  mining.UploadHydrogenPercentage(100, false);
  CHECK(witness.Goals[PlayerGoalType::UseMiningDrone] == 50);

  LogicModuleData warp;
  warp.EffectRadius = 1000;
  warp.TimeWarpFactor = 300;
  LogicModule module(&warp, other);
  star.AddActiveTimeWarp(module);
  drone.m_droneLifetimeTicks = 1;
  RunTicks(star, 1);
  CHECK(witness.NumEnds == 1);
}

TEST_CASE("a miner moves on to the richest sector around, as often as its order allows") {
  HomeStar star;
  LogicPlanet& home = star.AddPlanet({0, 3000});
  LogicCapitalShip& miner = star.AddShip("Miner", home);
  LogicMiningComponent& mining = *miner.GetLogicComponent<LogicMiningComponent>();
  const auto place = [&star](int q, int r) { return star.HexGrid.GetSector(q, r)->GetCenterPosition(star.HexGrid); };
  AddField(star, place(0, 1), 100);
  const LogicAsteroidField& rich = AddField(star, place(1, 0), 300);
  AddField(star, place(0, -1), 300);  // as rich, but later in the order
  mining.AdditionalSectorsToClear = 1;
  for (const LogicAsteroidField* expected : {&rich, (const LogicAsteroidField*)nullptr}) {
    miner.GetWaypointTravelComponent()->Reset();
    mining.m_miningSector = nullptr;
    mining.m_lastAsteroidFieldId = -1;
    mining.m_waitingForHydrogenStatus = true;
    mining.NotifyPlayerHydrogenStatus(false);
    CHECK(mining.m_lastAsteroidFieldId == (expected ? expected->ObjectID : -1));
  }
}

TEST_CASE("miners bring home as much while their owner is away as while he watches") {
  const auto mine = [](int numMiners, bool isWatched) {
    HomeStar star;
    LogicPlanet& home = star.AddPlanet({0, 3000});
    home.m_upgradeLevel = 20;  // stores all of it
    LogicAsteroidField& first = AddField(star, {-1500, 1500}, 400);
    for (int i = 1; i < 12; ++i) AddField(star, {-1500 + 250 * i, 1500}, 400);
    for (int i = 0; i < numMiners; ++i) {
      LogicCapitalShip& miner = star.AddShip("Miner", home);
      miner.UpgradeToLevel(6);  // carries four times what a field holds
      miner.TravelTo(first);
    }
    const int seconds = 7200 / numMiners;
    if (!isWatched) star.FastForwardSystem(seconds);
    for (int second = 0; isWatched && second < seconds; ++second) {
      RunTicks(star, LogicTime::TicksPerSecond);
      star.SetOwnerPlayerHydrogenStatus(false);
    }
    return star.Paid.Hydrogen[star.Owner];
  };
  for (int numMiners : {1, 3}) {
    CAPTURE(numMiners);
    CHECK(mine(numMiners, false) >= mine(numMiners, true));
  }
}
