#include "logic/ships/ai/aihandler.h"
#include "logic/ships/capitalship.h"
#include "tests/logic/ships/homestar.h"

TEST_CASE("guards decide every five seconds, and not all at once") {
  HomeStar star;
  LogicStaticObject& dock = star.AddDock({0, 3000});
  std::vector<int> countdowns;
  const LogicTimedAIHandler* guard = nullptr;
  for (int id = 1; id <= 8; ++id) {
    auto ship = std::make_unique<LogicCapitalShip>(star.Tables().GetShipByName("KorvathSentinel"), true);
    ship->ObjectID = id + 100;
    ship->AIHandler->OnObjectIDAssigned(id);
    guard = static_cast<LogicTimedAIHandler*>(star.AddFleet(std::move(ship), false, &dock).AIHandler.get());
    countdowns.push_back(guard->m_ticksRemainingForNextUpdate);
  }
  CHECK(countdowns == std::vector{20, 20, 20, 40, 10, 40, 0, 40});

  std::vector<int> decisions;
  for (int tick = 1; tick <= 150; ++tick) {
    const int before = guard->m_ticksRemainingForNextUpdate;
    RunTicks(star, 1);
    if (guard->m_ticksRemainingForNextUpdate > before) decisions.push_back(tick);
  }
  CHECK(decisions == std::vector{41, 92, 143});
}

TEST_CASE("a destroyer removes its planet when it has been there long enough, but none of a home") {
  const Changed time(HomeStar::Tables().GetKorvathDestroyer()->DockedObjectDestroyTime, 30);
  for (const int64_t owner : {int64_t(0), HomeStar::Owner}) {
    HomeStar star;
    star.OwnerPlayerId = owner;
    const int planet = star.AddPlanet({0, 3000}, 0).ObjectID;
    star.AddShip("KorvathDestroyer", *star.GetStaticObjectByObjectId(planet), 0);
    RunTicks(star, 299);
    CHECK(star.GetStaticObjectByObjectId(planet));
    RunTicks(star, 1);
    CHECK(!star.GetStaticObjectByObjectId(planet) == (owner == 0));
  }
}
