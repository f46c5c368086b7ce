/*
 * Runs short fights and checks who shoots at whom, what shields and modules hold off, and what
 * happens to the dead. Ships are placed near each other, a few ticks are run, and hull points are
 * compared. Ten ticks make a second, in which a battleship fires once, so many tests run ten at a
 * time. What may be destroyed is looked up by id afterwards, as its reference ends with it.
 */
#include "logic/ships/combat/combatcomponent.h"
#include "logic/ships/combat/combatmanager.h"
#include "logic/ships/korvathstation.h"
#include "tests/logic/ships/homestar.h"

static LogicKorvathStation& AddStation(HomeStar& star, LogicVector2 position) {
  auto station = std::make_unique<LogicKorvathStation>(star.Tables().m_lstKorvathStationData[0]);
  station->m_position = position;
  return star.AddStaticObject(std::move(station));
}

TEST_CASE("who fires at whom depends on owners, alliances and the star") {
  // HomeStar lights its star from this row, so a rating changed here holds for it, one case at a
  // time.
  const LogicStarData& row = *HomeStar::Tables().GetStarByName("YellowStar");
  LogicCapitalShip one, two;
  const std::tuple<int, int64_t, int64_t, int64_t, int64_t, bool> cases[] = {
      // rating, owners, alliances
      {0, 1, 2, 0, 0, false}, {0, 1, 0, 0, 0, true}, {2, 0, 0, 0, 0, false}, {2, 1, 2, 5, 5, true},
      {1, 1, 2, 5, 5, false}, {1, 1, 2, 5, 6, true}, {1, 1, 2, 0, 0, false}, {2, 1, 1, 5, 6, false}};
  HomeStar star;
  // The cases expect rating 0 to spare players among themselves, 1 to let different alliances
  // fight, and 2 to let different owners fight even within one alliance. Two players with alliance
  // 0 stay at peace under 1. Both directions must agree.
  for (auto [rating, owner1, owner2, alliance1, alliance2, isHostile] : cases) {
    const Changed securityRating(row.SecurityRating, rating);
    one.OwnerPlayerId = owner1, two.OwnerPlayerId = owner2;
    one.m_allianceId = alliance1, two.m_allianceId = alliance2;
    CHECK(LogicCombatManager::CheckCombatHostility(star, one, two) == isHostile);
    CHECK(LogicCombatManager::CheckCombatHostility(star, two, one) == isHostile);
  }
  CHECK(!LogicCombatManager::CheckCombatHostility(star, one, one));
}

TEST_CASE("a ship fires at the nearest once a second, stays with it, and turns only to one that taunts") {
  HomeStar star;
  LogicCapitalShip& ship = star.AddShip("Battleship", star.AddDock({0, 3000}));
  LogicCapitalShip& far = star.AddShip("Transport", star.AddDock({0, 4200}), 0);
  RunTicks(star, 10);
  // Measured from the first shot, so the later checks can count shots.
  const int damage = far.MaxHP() - far.CurrentHP();
  CHECK(damage > 0);
  CHECK(ship.IsTargetingShip(far.ObjectID));

  // Half as far away, 600 against 1200, yet the second shot still goes to far.
  LogicCapitalShip& near = star.AddShip("Transport", star.AddDock({0, 3600}), 0);
  RunTicks(star, 10);
  CHECK(near.CurrentHP() == near.MaxHP());
  CHECK(far.CurrentHP() == far.MaxHP() - 2 * damage);

  near.ModuleSlots.emplace_back(near, 1, ModuleSlotType::Support);
  near.AddModule(*star.Tables().GetModuleByName("Taunt"), 0, 1, true);
  near.GetModuleAtSlot(1)->ActiveEffectTimer = 1000;
  RunTicks(star, 10);
  CHECK(near.CurrentHP() == near.MaxHP() - damage);

  // Suppressed for 25 ticks, the ship is silent for the first 20 and has fired once more by the
  // 30th.
  ship.SupressTicks = 25;
  RunTicks(star, 20);
  CHECK(near.CurrentHP() == near.MaxHP() - damage);
  RunTicks(star, 10);
  CHECK(near.CurrentHP() == near.MaxHP() - 2 * damage);
}

TEST_CASE("two ships can destroy each other: the dead go when all have fired") {
  HomeStar star;
  LogicStaticObject& dock = star.AddDock({0, 3000});
  // With one hull point each, a single shot is enough. Were the first one hit removed at once, it
  // could not fire back.
  const int mine = star.AddShip("Battleship", dock).ObjectID, theirs = star.AddShip("Battleship", dock, 0).ObjectID;
  for (int id : {mine, theirs}) star.GetCapitalShipByObjectId(id)->SetHP(1);
  RunTicks(star, 10);
  CHECK(!star.GetCapitalShipByObjectId(mine));
  CHECK(!star.GetCapitalShipByObjectId(theirs));
  CHECK(star.SystemLog.size() == 2);
  // The log has both losses, but only one of them counts for the achievement.
  CHECK(star.Paid.Achievements[UnlockType::KorvathFleetsDestroyed] == 1);
}

TEST_CASE("a docked ship heals by thousandths, and a dead one cannot be hit any more") {
  const Changed rate(Globals().ShipHealRateOnPlanetPerTick, 3);
  HomeStar star;
  LogicCapitalShip& ship = star.AddShip("Transport", star.AddPlanet({0, 3000}));
  ship.SetHP(100);
  // At 3 thousandths a tick, 333 ticks give 999, not yet a full point; the next one makes 1002.
  RunTicks(star, 333);
  CHECK(ship.CurrentHP() == 100);
  RunTicks(star, 1);
  CHECK(ship.CurrentHP() == 101);
  // The result is the hull that was left, 101, not the 150 of the hit, while the hull itself goes
  // below zero. No tick runs in between, so the dead ship is still there to be hit again.
  CHECK(ship.ApplyDamage(150, nullptr, LogicGameObject::AOE) == 101);
  CHECK(ship.CurrentHP() == -49);
  CHECK(ship.ApplyDamage(50, nullptr, LogicGameObject::AOE) == 0);
  CHECK(ship.CurrentHP() == -49);
}

TEST_CASE("area shields help in turn, or, by the older rule, only the strongest does") {
  // Of 3500, the ship's own 1500 and the others' 600 and 1000 leave 400; by the older rule only
  // the 1000 helps besides its own, which leaves 1000. A blast shield does nothing against direct
  // weapons, so 1900 or 2500 get through.
  const std::tuple<const char*, LogicGameObject::DamageType, int, int> cases[] = {
      // its own shield, the kind of hit, and what gets through by either rule
      {"PassiveShield", LogicGameObject::DirectWeapon, 400, 1000},
      {"AreaShield", LogicGameObject::DirectWeapon, 400, 1000},
      {"BlastShield", LogicGameObject::DirectWeapon, 1900, 2500},
      {"BlastShield", LogicGameObject::AOE, 400, 1000}};
  for (const auto& [own, type, left, leftByOlderRule] : cases)
    for (const bool inTurn : {true, false}) {
      const Changed rule(Globals().AOEShieldPriority, inTurn);
      HomeStar star;
      const auto addShip = [&](const char* module, int strength) -> LogicCapitalShip& {
        LogicCapitalShip& ship = star.AddShip("Battleship", star.AddDock({0, 3000}));
        ship.UpgradeToLevel(1);
        ship.AddModule(*star.Tables().GetModuleByName(module), 0, 1, true);
        LogicModule& shield = *ship.GetShieldModule();
        if (!shield.IsPassiveShield()) shield.StartModuleActivation(nullptr);
        // Set after the activation, so that the strength is the one given.
        shield.ShieldLifeRemaining = strength;
        return ship;
      };
      addShip("AreaShield", 600);
      addShip("AreaShield", 1000);
      LogicCapitalShip& ship = addShip(own, 1500);
      ship.ApplyDamage(3500, nullptr, type);
      CAPTURE(own);
      CHECK(ship.MaxHP() - ship.CurrentHP() == (inTurn ? left : leftByOlderRule));
    }
}

TEST_CASE("a sanctuary saves its ship from destruction, but not the cargo") {
  HomeStar star;
  LogicPlanet& planet = star.AddPlanet({0, 3000});
  LogicCapitalShip& ship = star.AddShip("Battleship", star.AddDock({2000, 0}));
  ship.ModuleSlots.emplace_back(ship, 1, ModuleSlotType::Support);
  ship.AddModule(*star.Tables().GetModuleByName("Sanctuary"), 0, 1, true);
  ship.AddTradeJob(std::make_unique<LogicTransportItem>());
  ship.SetHP(0);
  RunTicks(star, 10);
  CHECK(ship.CurrentHP() == 1);
  CHECK(ship.IsDisabled());
  CHECK(ship.m_lstCarriedJobs.empty());
  // The ship was docked elsewhere, so it has been moved to the planet.
  CHECK(ship.DockedObjectID() == planet.ObjectID);
}

TEST_CASE("a station's shield takes the hits, and its fleet grows up to a limit") {
  HomeStar star;
  star.OwnerPlayerId = 0;
  LogicKorvathStation& station = AddStation(star, {0, 3000});
  const LogicKorvathStationData& data = station.GetStationData();
  // The first hit leaves 10 of the shield; of the next 50, these 10 are absorbed and 40 reach the
  // hull.
  station.m_shield = 30;
  station.ApplyDamage(20, nullptr, LogicGameObject::DirectWeapon);
  CHECK(station.client_LastDamageAppliedToShield);
  station.ApplyDamage(50, nullptr, LogicGameObject::DirectWeapon);
  CHECK(station.m_hp == data.MaxHP - 40);
  CHECK(!station.client_LastDamageAppliedToShield);

  const Changed interval(data.SpawnFleetIntervalSeconds, 10), maxShips(data.MaxShips, 2);
  // Ten seconds are 100 ticks: a ship comes after 30, and 70 of the next 100 pass, which leaves
  // 30. The following 250 ticks would be enough for three more, but the limit of 2 holds.
  station.m_fleetCreationCounterTicks = 30;
  star.FastForwardSystem(10);
  CHECK(star.GetTotalNumKorvathShips() == 1);
  CHECK(station.m_fleetCreationCounterTicks == 30);
  RunTicks(star, 250);
  CHECK(star.GetTotalNumKorvathShips() == 2);

  LogicCapitalShip& ship = star.AddShip("Transport", star.AddDock({0, 3500}));
  RunTicks(star, 10);
  CHECK(ship.CurrentHP() < ship.MaxHP());
  CHECK(station.m_targetId == ship.ObjectID);
  const int id = station.ObjectID;
  // A hull of 0 alone does not remove the station; a hit does, without waiting for a tick. One
  // point more than a full shield makes sure that the hull is reached.
  station.m_hp = 0;
  RunTicks(star, 1);
  CHECK(star.GetStaticObjectByObjectId(id));
  station.ApplyDamage(data.MaxShield + 1, &ship, LogicGameObject::DirectWeapon);
  CHECK(!star.GetStaticObjectByObjectId(id));
}
