/*
 * Puts computer-steered ships into small stars, runs ticks and checks what they decide: when they
 * think, where they fly, whom they shoot at and which modules they use. Ambush is the common
 * stage: a hunter without an owner among four planets, AddPrey for ships of player 1, and
 * GetChoice to read off where the hunter heads. Ten ticks make a second here, so five seconds are
 * about 50 ticks.
 */
#include "logic/ships/ai/bot/bluestarbot.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/projectile.h"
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
    // The star owns the ship and its handler. The pointer left after the loop is that of the last
    // guard, whose countdown starts at 40.
    guard = static_cast<LogicTimedAIHandler*>(star.AddFleet(std::move(ship), false, &dock).AIHandler.get());
    countdowns.push_back(guard->m_ticksRemainingForNextUpdate);
  }
  CHECK(countdowns == std::vector{20, 20, 20, 40, 10, 40, 0, 40});

  // A countdown that rises has been set anew, which marks a decision. From 40 it runs down for 40
  // ticks and rises in tick 41; the next rises follow 51 ticks apart.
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
    // Kept as an id, since a reference would dangle once the planet is removed.
    const int planet = star.AddPlanet({0, 3000}, 0).ObjectID;
    star.AddShip("KorvathDestroyer", *star.GetStaticObjectByObjectId(planet), 0);
    // 30 seconds are 300 ticks: after 299 the planet must still be there, and the next tick takes
    // it, unless the star has an owner.
    RunTicks(star, 299);
    CHECK(star.GetStaticObjectByObjectId(planet));
    RunTicks(star, 1);
    CHECK(!star.GetStaticObjectByObjectId(planet) == (owner == 0));
  }
}

namespace {
/// One of nobody's ships, docked between two free planets of its sector, and a planet far away.
struct Ambush : HomeStar {
  // Members are made in the order of their declaration: the base has built the grid by now, the
  // planets need Center, and Hunter comes last because it docks at Middle.
  LogicVector2 Center = HexGrid.GetSector(0, 1)->GetCenterPosition(HexGrid);
  // Middle lies off the centre, 3500 from West and 4500 from East, so West is the nearer one for
  // the hunter.
  LogicPlanet &West = AddPlanet(Center - LogicVector2{4000, 0}, 0),
              &Middle = AddPlanet(Center - LogicVector2{500, 0}, 0),
              &East = AddPlanet(Center + LogicVector2{4000, 0}, 0), &Away = AddPlanet({9000, 0}, 0);
  LogicCapitalShip& Hunter;

  Ambush(const char* kind, int starType = 1) : HomeStar(starType), Hunter(AddShip(kind, Middle, 0)) {
    Hunter.AIHandler->UpdateBindSector();
  }
  /// With a support module that works already, if one is named.
  LogicCapitalShip& AddPrey(LogicPlanet& dock, const char* module = nullptr) {
    LogicCapitalShip& ship = AddShip("Transport", dock);
    ship.UpgradeToLevel(2);
    if (!module) return ship;
    ship.AddModule(*Tables().GetModuleByName(module), 0, 2, true);
    // Set by hand to outlast the 300 ticks that GetChoice runs at most.
    ship.GetModuleAtSlot(2)->ActiveEffectTimer = 100000;
    return ship;
  }
  /// Where it wants to be.
  std::string GetChoice() {
    // A reference to the live route, which the loop watches while the ticks run. The wait ends
    // with the first waypoint, or after 300 ticks, enough for several decisions.
    const auto& route = Hunter.GetWaypointTravelComponent()->m_waypoints;
    for (int tick = 0; tick < 300 && route.empty(); ++tick) RunTicks(*this, 1);
    // Without a route the dock counts, so a hunter that has already arrived is placed too. Middle
    // is not among the places, so remaining there gives "stay".
    const int choice = route.empty() ? Hunter.DockedObjectID() : route[0].FinalWaypointObjectId();
    const std::pair<const LogicPlanet*, const char*> places[] = {{&West, "west"}, {&East, "east"}, {&Away, "away"}};
    for (const auto& [planet, name] : places)
      if (choice == planet->ObjectID) return name;
    return "stay";
  }
};
}  // namespace

TEST_CASE("the minds of the Korvath choose where to be") {
  const struct {
    std::string What;
    const char* Hunter;
    void (*Prepare)(Ambush&);
    std::string Choice;
  } cases[] = {
      {"a guard meets who comes", "KorvathSentinel", [](Ambush& s) { s.AddPrey(s.East); }, "east"},
      {"but not whom it cannot see", "KorvathSentinel", [](Ambush& s) { s.AddPrey(s.East, "Stealth"); }, "stay"},
      {"nor who stays outside", "KorvathSentinel", [](Ambush& s) { s.AddPrey(s.Away); }, "stay"},
      {"one that taunts goes before one that is nearer", "KorvathSentinel",
       [](Ambush& s) { s.AddPrey(s.West), s.AddPrey(s.East, "Taunt"); }, "east"},
      {"it returns to its sector", "KorvathSentinel",
       [](Ambush& s) { s.Hunter.GetWaypointTravelComponent()->TeleportTo(&s.Away); }, "east"},
      {"an interceptor waits", "KorvathInterceptor", [](Ambush& s) { s.AddPrey(s.Away); }, "stay"},
      {"until a player provokes it", "KorvathInterceptor",
       [](Ambush& s) { s.Hunter.ApplyDamage(1, &s.AddPrey(s.Away), LogicGameObject::AOE); }, "away"},
      {"a phoenix turns to the enemy when it has friends to cover", "KorvathPhoenix",
       [](Ambush& s) { s.AddShip("KorvathSentinel", s.Middle, 0), s.AddShip("Battleship", s.Away); }, "east"},
      {"a bomber keeps away", "KorvathBomber", [](Ambush& s) { s.AddPrey(s.East); }, "west"},
  };
  for (const auto& [what, hunter, prepare, choice] : cases) {
    CAPTURE(what);
    Ambush star(hunter);
    prepare(star);
    CHECK(star.GetChoice() == choice);
  }
}

TEST_CASE("a bomber sends each player a rocket, and a suppressed one waits longer") {
  for (bool isSuppressed : {false, true}) {
    Ambush star("KorvathBomber");
    star.PlayersWithAccess = {1, 2, 3, 4};
    // Player 1 has ships at both ends, player 2 one at East, player 3 only a hidden one and player
    // 4 none. So two rockets are due: to West for player 1 and to East for player 2.
    const std::pair<int, LogicPlanet*> ships[] = {{1, &star.East}, {1, &star.West}, {2, &star.East}};
    for (const auto& [player, dock] : ships) star.AddPrey(*dock).OwnerPlayerId = player;
    star.AddPrey(star.East, "Stealth").OwnerPlayerId = 3;
    // 200 ticks outlast the 100 that are run, so no rocket may be out by then.
    if (isSuppressed) star.Hunter.AIHandler->SupressWeapon(200);
    RunTicks(star, 100);
    std::vector<int> targets;
    for (const LogicProjectile& rocket : star.SortedProjectiles)
      targets.push_back(rocket.GetWaypointTravelComponent()->m_waypoints.at(0).FinalWaypointObjectId());
    CHECK(targets == (isSuppressed ? std::vector<int>{} : std::vector{star.West.ObjectID, star.East.ObjectID}));
  }
}

TEST_CASE("a bot in danger uses what its kind of mind knows") {
  const Changed lowHull(LogicModuleData::Cached_VengeanceActivateHealth, 800);
  const char* const modules[] = {"Vengeance", "Stealth", "Fortify", "Teleport", "Destiny", "EMP"};
  const std::tuple<int, int, std::string> cases[] = {{0, 1200, "Fortify "},
                                                     {0, 800, "Vengeance Stealth Fortify "},
                                                     {1, 1200, "Teleport Destiny "},
                                                     {1, 900, "Stealth Teleport Destiny "},
                                                     {2, 1200, "Fortify Destiny "}};
  for (const auto& [config, hitPoints, used] : cases) {
    Ambush star("BlueStarBot", 3);
    LogicCapitalShip& bot = star.Hunter;
    static_cast<LogicBlueStarBotAIHandler&>(*bot.AIHandler).SetModuleConfig(config);
    for (const char* name : modules) {
      const int slot = int(bot.ModuleSlots.size());
      bot.ModuleSlots.emplace_back(bot, slot, ModuleSlotType::Support);
      bot.AddModule(*star.Tables().GetModuleByName(name), 0, slot, true);
    }
    bot.AIHandler->OnObjectIDAssigned(bot.ObjectID);
    auto field = std::make_unique<LogicAsteroidField>();
    field->m_position = {9000, 3000};
    star.AddStaticObject(std::move(field));
    star.AddShip("Battleship", star.Middle);
    bot.SetHP(1201);
    RunTicks(star, 10);
    // The damage is reckoned from the hull of this moment: at 1201, 1 point leads to 1200 and 401
    // to 800.
    bot.ApplyDamage(bot.CurrentHP() - hitPoints, nullptr, LogicGameObject::AOE);
    RunTicks(star, 30);
    // Names are joined in the order of modules, as the expected strings have them. A running
    // cooldown is the sign of use, and EMP must stay unused in each case.
    std::string seen;
    for (const char* name : modules)
      if (bot.GetModule(star.Tables().GetModuleByName(name))->ActivateCooldownTimer > 0) seen += Text(name, " ");
    CAPTURE(config);
    CHECK(seen == used);
  }
}
