/*
 * Doctest cases that hold what the player sees, meaning sizes, positions, status lines, info rows
 * and effects, against the state of the game logic behind it. Nearly all of them build a
 * SampleStar, change logic objects directly, move things on with Run or a bare Update, then read
 * the result from the view that ViewOf finds for a logic object. The order matters: a view shows a
 * change to size or place only after an update, while names and status texts are asked for
 * straight after the logic is changed. Cases share no scene, so each sets up its own star.
 * Expected numbers are written out by hand, so a change to the formulas or to the game data tables
 * they rest on shows up here.
 */
#include <doctest/doctest.h>

#include "base/clock.h"
#include "client/dialogs/modules/modulestats.h"
#include "client/gallery/samplestar.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/info/inforows.h"
#include "client/view/planet.h"
#include "client/view/ship.h"
#include "client/view/star.h"
#include "logic/core/datatables.h"
#include "logic/missions/bluestar.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/solarsystem.h"
#include "logic/world/spacebuildingdata.h"

// Takes the first ship of that kind belonging to player 1, the player these cases look through. It
// throws instead of returning null, so a sample star without such a ship fails the case at once.
// The reference points into the star's system and must not outlive the star.
static LogicCapitalShip& FindShip(const SampleStar& star, const LogicData* kind) {
  for (LogicCapitalShip& ship : star.System().SortedShips)
    if (ship.m_data == kind && ship.OwnerPlayerId == 1) return ship;
  throw std::logic_error("no such ship");
}
static LogicCapitalShip& FindBattleship(const SampleStar& star) {
  return FindShip(star, LogicDataTables::Instance->GetBattleship());
}

TEST_CASE("ships shrink and planets keep their size as the camera comes near") {
  SampleStar home(SampleStar::RichHome);
  const auto* const ship = ViewOf<ClientCapitalShip>(&FindBattleship(home));
  const auto* const planet = ViewOf<ClientPlanet>(home.System().GetHomePlanet());
  const float shipSize = float(ship->Ship.GetCapitalShipData()->ModelScale) / 100;
  const float planetSize = float(planet->Planet.GetPlanetSize()) / 100;
  const struct {
    float Zoom, Ship, Planet;
  } cases[] = {{0.1f, 0.135f, 1}, {0.2f, 0.135f, 1}, {0.5f, 1.0675f, 1.575f}, {0.8f, 2, 3.03f}, {1, 2, 4}};
  for (const auto& c : cases) {
    CAPTURE(c.Zoom);
    home.SetZoom(c.Zoom);
    // One frame has to pass, since the scale is worked out during an update and not when the zoom
    // is set.
    home.Run(1);
    CHECK(ship->ScaleRoot.at.Scale() == doctest::Approx(c.Ship * shipSize));
    CHECK(planet->ScaleRoot.at.Scale() == doctest::Approx(c.Planet * planetSize));
  }
}

TEST_CASE("a selected ship pops up and settles") {
  SampleStar home(SampleStar::RichHome);
  auto* const ship = ViewOf<ClientCapitalShip>(&FindBattleship(home));
  home.SetZoom(0.6f);
  home.Run(1);
  const float size = ship->ScaleRoot.at.Scale();
  // Selecting twice in a row must give the same pop as selecting once; the second call neither
  // restarts nor doubles it.
  ship->SetSelected(true);
  ship->SetSelected(true);
  // Updated without letting time pass, so the very start of the pop is measured, where the ship is
  // almost four times its size.
  ship->Update();
  CHECK(ship->ScaleRoot.at.Scale() / size == doctest::Approx(3.99f).epsilon(0.001));
  home.Run(30);
  CHECK(ship->ScaleRoot.at.Scale() > size);
  home.Run(33);
  // Compared exactly, without Approx: once the pop is over, no trace of it may be left in the
  // scale. It is still running after 30 frames and done by 63.
  CHECK(ship->ScaleRoot.at.Scale() == size);
}

TEST_CASE("a ship glides from tick to tick, and stands while the server's next word is awaited") {
  SampleStar home(SampleStar::NewHome);
  LogicCapitalShip& ship = *home.System().SortedShips.All()[0];
  const auto* const view = ViewOf<ClientCapitalShip>(&ship);
  home.System().IsSimulating = true;
  while (!ship.GetWaypointTravelComponent()->IsTravelling()) home.Run(1);
  home.Run(30);
  // Measures how far the drawn ship moves in each of 60 frames. The logic moves in ticks, so a
  // view that merely copied its position would stand still in some frames and jump in others; the
  // smallest way would then be 0.
  vec2 before = view->GetWorldPosition();
  float least = 1e9f, most = 0;
  for (int frame = 0; frame < 60; ++frame) {
    home.Run(1);
    const float way = Length(view->GetWorldPosition() - before);
    before = view->GetWorldPosition();
    least = std::min(least, way), most = std::max(most, way);
  }
  CHECK(least > 0);
  CHECK(most < least * 1.6f);  // the simulation's steps are whole logic units
  // The drawn ship may differ from the logic's position, but by less than twelve of its longest
  // frame steps.
  CHECK(Length(before - ToWorld(ship.GetPosition())) < 2 * most * 6);

  // With the current subtick as the last one acknowledged, the simulation has nothing further to
  // go on. The first update brings the view to where it must wait; the clock then moves on by 0.05
  // seconds, and the view must not run ahead on its own.
  home.App.AcknowledgeCheckpointSubtick(home.System().CurrentSubtick);
  home.Scene->Update();
  before = view->GetWorldPosition();
  Clock::The().Step(0.05);
  home.Scene->Update();
  CHECK(view->GetWorldPosition() == before);
}

/// Into the void.
static LogicCapitalShip& SendShip(SampleStar& home) {
  // The first ship is sent to a bare static object 20000 units away, far enough that it is still
  // on its way when the longest case here ends. Its earlier route is cleared first so that this is
  // the only goal. A fleet waits before it departs, hence the loop: callers get a ship that is
  // already moving.
  LogicCapitalShip& ship = *home.System().SortedShips.All()[0];
  home.System().IsSimulating = true;
  ship.GetWaypointTravelComponent()->Reset();
  auto goal = std::make_unique<LogicStaticObject>();
  goal->m_position = {0, -20000};
  ship.TravelTo(home.System().AddStaticObject(std::move(goal)));
  while (!ship.GetWaypointTravelComponent()->IsTravelling()) home.Run(1);
  return ship;
}

TEST_CASE("a ship glides as evenly where a module speeds up time") {
  SampleStar home(SampleStar::NewHome);
  const LogicCapitalShip& ship = SendShip(home);
  const auto* const view = ViewOf<ClientCapitalShip>(&ship);
  // The second battleship is added only after the travelling one has been picked and sent, because
  // SendShip takes whichever ship comes first. It stands where the traveller is now, so the
  // traveller starts out within its reach.
  SampleStar::AddBattleship(home.System(), ship.GetPosition(), 1, {"TimeWarp"});
  home.Run(30);
  float least = 1e9f, most = 0;
  for (int frame = 0; frame < 60; ++frame) {
    const vec2 before = view->GetWorldPosition();
    home.Run(1);
    const float way = Length(view->GetWorldPosition() - before);
    least = std::min(least, way), most = std::max(most, way);
  }
  // The bound is looser than the 1.6 asked for in ordinary flight, but a frame of standing still
  // would fail it just the same, as the least way would be 0.
  CHECK(most < least * 2);
}

TEST_CASE("a ship in an impulse does not step back") {
  SampleStar home(SampleStar::NewHome);
  LogicCapitalShip& ship = SendShip(home);
  const auto* const view = ViewOf<ClientCapitalShip>(&ship);
  const LogicModuleData& impulse = *LogicDataTables::Instance->GetModuleByName("Impulse");
  // The level is raised before the module is fitted, and the module is started by hand without a
  // target.
  ship.UpgradeToLevel(2);
  ship.AddModule(impulse, 0, 2, true);
  ship.GetModule(&impulse)->StartModuleActivation(nullptr);
  const vec2 start = view->GetWorldPosition();
  float way = 0;
  // The distance from the start is compared with that of the frame before, through 660 frames,
  // about eleven seconds, so that the change of speed is covered as well as the steady flight.
  for (int frame = 0; frame < 660; ++frame) {
    home.Run(1);
    const float now = Length(view->GetWorldPosition() - start);
    CHECK(now > way - 0.01f);  // the simulation's places are whole logic units
    way = now;
  }
  // Guards the case itself: a ship that had arrived would keep its distance and pass the checks
  // above without proving anything.
  CHECK(ship.GetWaypointTravelComponent()->IsTravelling());
}

TEST_CASE("from near, ships on one spot stand apart") {
  ClientApplication app("LogicData", LinkSettings());
  LogicGlobals& globals = LogicDataTables::Instance->Globals;
  // The separation values are fixed here instead of taken from the data tables, so the expected
  // offsets below depend on this case alone.
  globals.SeparationMaxZoom = 50, globals.SeparationClampSize = 100, globals.SeparationModifier = 100;
  globals.SeparationMinDistance = 30, globals.SeparationMaxDistance = 60;
  const auto system = std::make_shared<LogicSolarSystem>();
  system->OwnerPlayerId = 1;
  system->GenerateHexGrid(3, 3, 3, 4000);
  // Ships 7 and 12 share the spot at x = 0, while the others stand 1000 units apart: ship 0 at
  // 1000, ship 3 at 4000. The lookups below rely on ids being given from 0 in the order in which
  // the ships are added.
  for (int id = 0; id <= 12; ++id) {
    auto ship = std::make_unique<LogicCapitalShip>(LogicDataTables::Instance->GetBattleship(), true);
    ship->m_position = {id == 7 || id == 12 ? 0 : 1000 + id * 1000, 0};
    system->AddFleet(std::move(ship));
  }
  StarScene scene(system);
  const auto getOffset = [&](int id) {
    return ViewOf<ClientCapitalShip>(system->GetCapitalShipByObjectId(id))->SeparationVector.x;
  };
  scene.Zoom = 0.35f;
  scene.Update();
  // The pair is pushed to opposite sides, 0.2205 one way and 0.228 the other, while ship 3, which
  // has no neighbour on its spot, is not moved at all.
  CHECK(getOffset(7) == doctest::Approx(0.2205f));
  CHECK(getOffset(12) == doctest::Approx(-0.228f));
  CHECK(getOffset(3) == 0);
  scene.Zoom = 0.5f;
  scene.Update();
  // From farther away the offset is gone entirely, not just smaller, so both ships are drawn where
  // they really are.
  CHECK(getOffset(7) == 0);
}

TEST_CASE("views and objects may go in any order") {
  SampleStar home(SampleStar::RichHome);
  LogicCapitalShip& ship = FindBattleship(home);
  // Held as a Ref and not a plain pointer because the view dies before the case ends, and the Ref
  // must then turn empty.
  const Ref<ClientCapitalShip> view = ViewOf<ClientCapitalShip>(&ship);
  view->SetSelected(true);
  home.Run(1);
  home.Scene->Remove(ship);
  // The link has to be cut from both sides: the Ref is empty and the ship no longer has a
  // listener. The extra parentheses are needed because doctest cannot take apart an expression
  // with && in it.
  CHECK((!view && !ship.Listener));
  // Frames without the view let anything still left over from the selection run on, and the ship
  // must then accept a change with nobody listening.
  home.Run(10);
  CHECK_NOTHROW(ship.DisableFor(1));

  // This copy keeps the system alive after the application lets go of it, so the star can still be
  // asked for its listener on the last line.
  const std::shared_ptr<LogicSolarSystem> system = home.App.CurrentSolarSystem;
  auto second = std::make_unique<StarScene>(system);  // takes over
  // The older scene goes after the newer one has taken the objects over. It must not unhook views
  // that are no longer its own, so the star has to keep the view from the second scene.
  home.Scene = nullptr;
  CHECK(ViewOf<ClientStar>(system->m_star));
  home.App.CurrentSolarSystem = nullptr;
  second->Explode();
  CHECK(!system->m_star->Listener);
}

// The choice depends only on its arguments and stays below the number of models. It is not a plain
// remainder: 36900 divides evenly by 3, yet model 1 is expected. With a single model the index can
// only be 0.
TEST_CASE("each system has its own star, always the same") {
  CHECK(ClientStar::ChooseModel(36899, 3) == 2);
  CHECK(ClientStar::ChooseModel(36900, 3) == 1);
  CHECK(ClientStar::ChooseModel(7, 1) == 0);
}

TEST_CASE("before the circle of a blue star shrinks, it warns whom it will burn, at last in a hurry") {
  SampleStar star(SampleStar::BlueStar);
  LogicBlueStarMissionStats& stats = *star.System().BlueStarStats;
  auto ship = std::make_unique<LogicCapitalShip>(LogicDataTables::Instance->GetBattleship(), true);
  LogicCapitalShip& added = star.System().AddFleet(std::move(ship));
  star.Scene->Add(added);
  const auto* const view = ViewOf<ClientCapitalShip>(&added);
  // Farther is counted from where the circle's edge will be after its next shrink. At 0 the ship
  // stands right on that edge and is spared; at 1 it is outside and is warned, but only when
  // little time is left: not at 25 seconds, at speed 4 with 15 left and at speed 16 with 8.
  const struct {
    int Seconds, Farther;
    bool IsWarned;
    float Speed;
  } cases[] = {{25, 1, false, 0}, {15, 0, false, 0}, {15, 1, true, 4}, {8, 1, true, 16}};
  for (const auto& c : cases) {
    CAPTURE(c.Seconds);
    stats.m_cycleTimer = c.Seconds * LogicTime::TicksPerSecond;
    added.m_position.x = stats.GetCurrentKillRadius() - stats.KillRadiusReductionPerCycle + c.Farther;
    // Only the scene is updated, so that the view takes on the ship's new place while the timer
    // stays as set.
    star.Scene->Update();
    float speed = 0;
    CHECK(star.Scene->GetKillCircle()->ShowWarningFor(*view, speed) == c.IsWarned);
    // The speed is filled in through the reference and means something only when there is a
    // warning.
    if (c.IsWarned) CHECK(speed == c.Speed);
  }
}

TEST_CASE("a ship tells what it does, the most pressing first") {
  SampleStar home(SampleStar::RichHome);
  LogicCapitalShip& ship = FindBattleship(home);
  auto* const view = ViewOf<ClientCapitalShip>(&ship);
  // Seconds of -1 stand for a status without a countdown, and a fill of 0 goes with those that
  // show no progress.
  const auto tell = [&](const char* text, int seconds, float fill) {
    const Status status = view->GetSelectionAreaDescription();
    CHECK(status.Text == text);
    CHECK(status.Seconds == seconds);
    CHECK(status.Fill == doctest::Approx(fill).epsilon(0.02));
  };
  home.System().GetHomePlanet()->m_customName = "<color=red>A";
  // An invisible word joiner after the "<" breaks up the tag, so a name a player has typed is
  // shown as text and not obeyed as markup. The game's own colour tag in the last check stays
  // whole.
  tell("Docked at <\u2060color=red>A", -1, 0);
  ship.SetHP(ship.MaxHP() / 2);
  tell("Repairing", ship.GetSecondsRemainingForFullHeal(), 0.5f);
  // Full health again, so that repairing does not stand in the way of the departure checked next.
  ship.SetHP(ship.MaxHP());

  // The loop keeps overwriting the target, so the last planet in the list is the one used.
  LogicPlanet* target = nullptr;
  for (LogicStaticObject& object : home.System().SortedStaticObjects)
    if (auto* const planet = dynamic_cast<LogicPlanet*>(&object)) target = planet;
  target->m_customName = "B";
  ship.GetWaypointTravelComponent()->AddWaypoint(target);
  const int wait = Globals().FleetDepartTimeInSeconds;
  // Countdowns show one second more than the whole seconds left, which is also why disabling for 5
  // reads as 6s below.
  tell("Departing for B", wait + 1, 0);
  // At 60 frames a second this ends half a second after the wait is over, when the ship has left
  // but not yet arrived.
  home.Run(60 * wait + 30);
  CHECK(view->GetSelectionAreaDescription().Text == "Moving to B");
  // The ship is still under way here, so this shows that being disabled outranks moving.
  ship.DisableFor(5);
  tell("<color=#FF8F86FF>Disabled for 6s</color>", -1, 0);
}

TEST_CASE("names that players have given show as they were typed") {
  SampleStar home(SampleStar::RichHome);
  // Every object is given a name with a tag in it, but only those whose view really uses the given
  // name are checked; the others show a name of their own. The raw tag must not reach the text
  // that is displayed.
  for (LogicStaticObject& object : home.System().SortedStaticObjects) {
    const auto* const view = ViewOf<ClientStaticObject>(&object);
    object.m_customName = "<size=400>A";
    if (view && view->GetObjectName().starts_with("<size"))
      CHECK(view->GetSelectionAreaDisplayName().find("<size") == std::string::npos);
  }
}

// Rows carry labels already translated, so the text key is translated before the search. A missing
// row gives an empty string, which then fails the comparison in the calling check.
static std::string FindValue(const InfoRows& rows, std::string_view label) {
  const auto row = std::ranges::find(rows.Items, Loc(label), &InfoDialogItem::Label);
  return row == rows.Items.end() ? "" : row->Value;
}

TEST_CASE("a station is called what it is until it has a name, and a star tells whose home it is") {
  SampleStar home(SampleStar::RichHome);
  for (LogicStaticObject& object : home.System().SortedStaticObjects) {
    if (object.m_data != LogicDataTables::Instance->GetTradeStationBuilding()) continue;
    const auto* const view = ViewOf<ClientObject>(&object);
    CHECK(view->GetSelectionAreaDisplayName() == "Trading station");
    object.m_customName = "A";
    CHECK(view->GetSelectionAreaDisplayName() == "Station A");
  }
  InfoRows rows(false);
  ViewOf<ClientStar>(home.System().m_star)->FillInfoItems(rows);
  CHECK(FindValue(rows, "TID_STAR_OWNER") == GetYourEmpireName());
}

TEST_CASE("a planet tells whose it is, and how far its growth has come") {
  SampleStar home(SampleStar::RichHome);
  LogicPlanet& planet = *home.System().GetHomePlanet();
  auto* const view = ViewOf<ClientPlanet>(&planet);
  planet.m_customName = "A";
  // Levels are counted from 0 in the logic and from 1 on screen, so 2 reads as level 3 and the
  // upgrade time of index 3 belongs to level 4.
  planet.m_upgradeLevel = 2;
  CHECK(view->GetSelectionAreaDisplayName() == "A (level 3)");
  CHECK(view->GetSelectionAreaDescription().Text == "Colony of Aria");
  // A quarter of the upgrade time is left, so the bar must be three quarters full: it shows what
  // is done, not what remains. Ticks left above zero are also what turns the text from the owner
  // to the upgrade.
  planet.m_ticksLeftToColonizeOrUpgrade = Globals().GetPlanetUpgradeTime(3) * LogicTime::TicksPerSecond / 4;
  const Status status = view->GetSelectionAreaDescription();
  CHECK(status.Text == "Upgrading to level 4");
  CHECK(status.Seconds == Globals().GetPlanetUpgradeTime(3) / 4 + 1);
  CHECK(status.Fill == doctest::Approx(0.75f).epsilon(0.02));
}

TEST_CASE("a planet glows as long as crystals wait there, whoever takes them") {
  SampleStar home(SampleStar::RichHome);
  LogicCapitalShip& transport = FindShip(home, LogicDataTables::Instance->GetTransportShip());
  LogicPlanet& planet = *home.System().GetHomePlanet();
  // Runs a frame before looking, because effects follow the state of the planet only when the
  // scene is updated.
  const auto glows = [&] {
    home.Run(1);
    return std::ranges::any_of(home.Scene->WorldEffects.All(),
                               [](const auto& effect) { return effect->Picture == FindLook("CrystalShipmentFx"); });
  };
  CHECK(!glows());
  planet.m_lstTradeJobs.push_back(std::make_unique<LogicTransportItem>());
  LogicTransportItem& crystals = *planet.m_lstTradeJobs.back();
  crystals.ShipmentResourceType = 2;
  crystals.ShipmentReward = 20;
  CHECK(glows());
  // The job itself stays the same object and only changes hands. Moving it out leaves a null
  // pointer in the planet's list, which is why the entry is removed before the next frame looks
  // through it.
  transport.m_lstCarriedJobs.push_back(std::move(planet.m_lstTradeJobs.back()));
  planet.m_lstTradeJobs.pop_back();
  CHECK(!glows());
}

TEST_CASE("what a level brings stands beside what there is") {
  SampleStar home(SampleStar::RichHome);
  // The second part is the difference and not the new value: 1800 - 1500 gives + 300, and the
  // other way round - 300. Thousands are parted by a no-break space so that a number cannot wrap.
  // Without the flag only the present value is shown.
  CHECK(GetUpgradedValueDisplay(true, 1500, 1800) == "1\u00A0500<color=#fee340ff> + 300</color>");
  CHECK(GetUpgradedValueDisplay(true, 1800, 1500) == "1\u00A0800<color=#fee340ff> - 300</color>");
  CHECK(GetUpgradedValueDisplay(false, 1500, 1800) == "1\u00A0500");
  CHECK(GetUpgradedFloatValueDisplay(true, 2, 2.5f, 1) == "2.0<color=#fee340ff>+0.5</color>");
  // Times are subtracted in seconds before they are written out: 92 - 61 leaves 31s.
  CHECK(GetUpgradeTimeDisplay(true, 61, 92) == "1m 1s<color=#fee340ff>+31s</color>");
  CHECK(SpeedText(180, false) == "108 AU/min");
  // The flag changes more than the unit. 108 AU/min would be 6480 AU/h, so the same speed is told
  // here for a star where time runs hundreds of times slower.
  CHECK(SpeedText(180, true) == "10 AU/h");
}

TEST_CASE("every object tells of itself, now and on an upgrade screen") {
  for (const auto kind : {SampleStar::RichHome, SampleStar::RedStar, SampleStar::BlueStar, SampleStar::WhiteStar}) {
    SampleStar star(kind);
    // Covers every object that has a view, on both kinds of screen. A label that still begins with
    // TID_ is a text key for which no translation was found.
    for (const LogicGameObject& object : star.System().AllObjects)
      for (const bool isUpgradeScreen : {false, true}) {
        InfoRows rows(isUpgradeScreen);
        if (const auto* const view = ViewOf<ClientObject>(&object)) view->FillInfoItems(rows);
        for (const InfoDialogItem& row : rows.Items) {
          CAPTURE(row.Label);
          CHECK((!row.Label.empty() && !row.Value.empty() && !row.Label.starts_with("TID_")));
        }
      }
  }
}

TEST_CASE("every module tells what it does, in the time of each kind of star") {
  SampleStar home(SampleStar::NewHome);
  const auto& modules = LogicDataTables::Instance->m_lstModuleData;
  for (const LogicModuleData& module : modules)
    for (const int star : {0, 2, 3}) {
      CAPTURE(module.m_name);
      InfoRows rows(false);
      AddModuleStats(module, 0, star, rows);
      // The price has to close the list, so rows added for a new kind of module belong before it.
      CHECK(rows.Items.back().Label == Loc("TID_MODULE_INSTALL_PRICE_STAT"));
      for (const InfoDialogItem& row : rows.Items) {
        CAPTURE(row.Label);
        // These rows are not for an upgrade screen, so no value may contain the coloured
        // difference.
        CHECK((!row.Label.starts_with("TID_") && !row.Value.empty() && row.Value.find("<color") == row.Value.npos));
      }
    }
  const LogicModuleData& laser = *std::ranges::find(modules, "Laser", &LogicModuleData::m_name);
  // The same laser at its first level is told twice: with the upgrade difference in normal time,
  // and without it in the slow time of star kind 2, where its 40 per second is given per hour and
  // durations grow to hours.
  InfoRows now(true), slow(false);
  AddModuleStats(laser, 0, 0, now);
  AddModuleStats(laser, 0, 2, slow);
  CHECK(FindValue(now, "TID_MODULE_DESCR_DPS").starts_with("40<color=#fee340ff> + "));
  CHECK(FindValue(slow, "TID_MODULE_DESCR_DPS_PER_HR") == Amount(GetValuePerHourInWhiteStar(40)));
  CHECK(FindValue(slow, "TID_MODULE_DESCR_MAX_DPS_TIME") == "10h");
}
