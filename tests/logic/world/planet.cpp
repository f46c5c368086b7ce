/*
 * Tests what a LogicPlanet does over time on a HomeStar: being colonised together with its moons,
 * being upgraded, offering shipments, and turning hydrogen into relics. Each case builds its own
 * star, adds objects to it, and then drives it by RunTicks or FastForwardSystem or by a direct
 * call. Countdowns are checked one tick before their end and again at it, so an error of a single
 * tick shows up.
 */
#include "logic/world/planet.h"

#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/world/components/relicgenerationcomponent.h"
#include "logic/world/moon.h"
#include "tests/logic/ships/homestar.h"

static LogicMoon& AddMoon(HomeStar& home, const LogicPlanet& planet) {
  auto moon = std::make_unique<LogicMoon>(true);
  moon->m_orbitingPlanetId = planet.ObjectID;
  moon->m_position = planet.m_position;
  return home.AddStaticObject(std::move(moon));
}

TEST_CASE("a colonised planet takes its moons along, and counts down to the tick") {
  HomeStar home;
  LogicPlanet& planet = home.AddPlanet({0, 14000}, 0);
  const LogicMoon& moon = AddMoon(home, planet);
  CHECK(!planet.CanUpgrade());

  planet.ColonizePlanet(HomeStar::Owner);
  RunTicks(home, planet.m_ticksLeftToColonizeOrUpgrade - 1);
  CHECK((planet.OwnerPlayerId == 0 && planet.m_colonizingPlayerId == HomeStar::Owner));
  RunTicks(home, 1);
  CHECK((planet.OwnerPlayerId == HomeStar::Owner && moon.OwnerPlayerId == HomeStar::Owner));
  CHECK((planet.m_upgradeLevel == 0 && home.Paid.XP[HomeStar::Owner] == Globals().ColonizePlanetXP));
  CHECK((home.SystemLog.size() == 1 && home.SystemLog[0].ObjectID == planet.ObjectID));
  CHECK(planet.CanUpgrade());
}

TEST_CASE("an upgrade ends on time, in ticks or in a fast-forward, and the top level is the last") {
  HomeStar home;
  LogicPlanet& planet = home.AddPlanet({0, 14000});
  for (bool fastForward : {false, true}) {
    const int level = planet.m_upgradeLevel;
    CHECK(planet.UpgradePlanet());
    // The real duration is replaced by 600 ticks, one minute. A fast-forward of 3600 seconds
    // passes the end, so the level has already risen by then, while 599 ticks leave it as it was.
    // The bool adds 0 or 1 to the expected level, and the tick after a fast-forward must not raise
    // it twice.
    planet.m_ticksLeftToColonizeOrUpgrade = 600;
    if (fastForward) home.FastForwardSystem(3600);
    else RunTicks(home, 599);
    CHECK(planet.m_upgradeLevel == level + fastForward);
    RunTicks(home, 1);
    CHECK((planet.m_upgradeLevel == level + 1 && planet.m_ticksLeftToColonizeOrUpgrade == -1));
  }
  // Levels count from 0, so MaxUpgradeLevel - 1 is the highest one.
  planet.m_upgradeLevel = planet.getPlanetData()->MaxUpgradeLevel - 1;
  CHECK(!planet.UpgradePlanet());
}

TEST_CASE("an artifact on a moon keeps shipments away from its planet") {
  HomeStar home;
  const LogicPlanet& planet = home.AddPlanet({0, 14000});
  LogicMoon& moon = AddMoon(home, planet);
  CHECK((planet.CanGenerateShipmentsBecauseOfArtifacts() && moon.GetMaxShipments() == planet.GetMaxShipments()));
  moon.m_lstTradeJobs.push_back(std::make_unique<LogicTransportItem>());
  moon.m_lstTradeJobs[0]->Artifact = &HomeStar::Tables().m_lstArtifactData[0];
  CHECK((!planet.CanGenerateShipmentsBecauseOfArtifacts() && !moon.CanGenerateShipmentsBecauseOfArtifacts()));

  moon.m_lstTradeJobs.clear();
  // No object has this id, so the moon finds no planet to ask and must fall back to fixed answers.
  moon.m_orbitingPlanetId = 99;  // gone
  CHECK((!moon.CanGenerateShipmentsBecauseOfArtifacts() && moon.GetMaxShipments() == 20));
}

TEST_CASE("time and hydrogen make relics, and no unit is lost") {
  struct Case {
    int TicksPerRelic, HydrogenForRelic, Amount;
    int TicksLeft, Rest, Relics, Percent;
  };
  // In the third case 500 of 1000 hydrogen pays for 1.5 of 3 ticks. One whole tick is taken off,
  // which leaves 2, and it costs 333, so 167 stay as the rest. In the last case 9000 * 864000 does
  // not fit into 32 bits.
  for (const Case& c : {Case{600, 1000, 1000, 600, 0, 1, 100},
                        {600, 1000, 1, 600, 1, 0, 0},
                        {3, 1000, 500, 2, 167, 0, 50},
                        {600, 1000, 2500, 300, 0, 2, 250},
                        {864000, 10, 9000, 864000, 0, 900, 90000}}) {
    LogicPlanetData row;
    row.TicksPerRelic = c.TicksPerRelic;
    row.HydrogenForRelic = c.HydrogenForRelic;
    HomeStar star;
    LogicPlanet& planet = star.AddStaticObject(std::make_unique<LogicPlanet>(row));
    auto& relics = planet.AddComponent<LogicRelicGenerationComponent>();
    int newRelics, percent;
    relics.DepositHydrogen(c.Amount, newRelics, percent);
    CHECK((relics.m_ticksRemainingForNextRelic == c.TicksLeft && relics.m_partialHydrogenDeposited == c.Rest));
    CHECK((newRelics == c.Relics && percent == c.Percent && int(planet.m_lstTradeJobs.size()) == c.Relics));
  }
}
