#include "logic/core/time.h"

#include <doctest/doctest.h>

#include "client/dialogs/replays/timemachine.h"
#include "client/gallery/samplestar.h"
#include "client/hud/preparation.h"
#include "client/hud/replaybar.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/ship.h"
#include "client/view/shownstar.h"
#include "engine/platform/screen.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/ships/capitalship.h"
#include "logic/tutorial/tutorialstepdata.h"
#include "logic/world/replay.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/star.h"
#include "tests/screens/interface.h"

// Past, future and what is seen again

namespace {

/// A white star in its 500th minute, recorded from the 100th on, with a battleship of the player.
struct RecordedWar {
  SampleStar Star{SampleStar::WhiteStar};
  LogicReplay Recording;

  RecordedWar() {
    LogicSolarSystem& star = Star.System();
    auto made = std::make_unique<LogicCapitalShip>(LogicDataTables::Instance->GetBattleship(), true);
    made->SetOwnerPlayer(LocalPlayer()->Id);
    const LogicCapitalShip& ship = star.AddFleet(std::move(made), false, FindPeacefulPlace(star));
    LocalPlayer()->ShipInventory.AllShips = {{star.SolarSystemID, ship.ObjectID, uint8_t(ship.m_data->m_dataIndex)}};
    star.CatchUpToTick(100, {});
    Recording = LogicReplay(star.SaveToFB());
    Recording.SolarSystemId = star.SolarSystemID;
    Recording.FirstSimulationTick = 100;
    Recording.EndSubtickOrTick = 500;
    star.CatchUpToTick(500, {});
    star.m_nextTickSubtick = star.CurrentSubtick + 600 * LogicTime::SubTicksPerSecond;
  }

  static LogicStaticObject* FindPeacefulPlace(const LogicSolarSystem& star) {
    for (LogicStaticObject& object : star.SortedStaticObjects)
      if (dynamic_cast<LogicSpaceBuilding*>(&object) &&
          star.HexGrid.GetSectorAtPosition(object.GetPosition())->SortedShips.size() == 0)
        return &object;
    throw std::logic_error("there is war everywhere");
  }

  CommandRef MakeOrder(int tick) const {
    const LogicSolarSystem& star = *CurrentSolarSystem();
    for (LogicCapitalShip& ship : star.SortedShips)
      if (ship.OwnerPlayerId == LocalPlayer()->Id) {
        const auto order =
            std::make_shared<LogicSetStaticObjectWaypointCommand>(ship, *star.SortedStaticObjects.All().back(), 0);
        order->m_playerId = LocalPlayer()->Id;
        order->ScheduledSubtickOrTick = tick;
        return order;
      }
    throw std::logic_error("the ship is gone");
  }
};

/// As a part of a screen.
class ShownWar : public Panel {
 public:
  ShownWar() { m_shown.BuildScene(); }
  RecordedWar War;
  N View() override { return N().off(); }

 private:
  ShownStar m_shown;
};

}  // namespace

static const Screen s_timeMachine{"timemachine", [](Widget at) {
                                    const RecordedWar& war = Make<ShownWar>(at)->War;
                                    auto* const machine = Make<TimeMachineHUD>(at);
                                    CommandsByTick orders;
                                    for (const int tick : {560, 700, 800, 1100, 1500, 2000})
                                      orders[tick] = {war.MakeOrder(tick)};
                                    machine->SetFutureCommands(orders);
                                    Find(machine->Root, "ahead").Tell(Event::Down);
                                  }};
static void ShowReplay(Widget at) {
  const RecordedWar& war = Make<ShownWar>(at)->War;
  ClientApplication::Instance->CurrentReplay = std::make_shared<LogicReplay>(war.Recording);
  ClientApplication::Instance->CurrentReplay->EndSubtickOrTick = 520;
  Make<ReplayControls>(at);
}
static const Screen s_replay{"replay", ShowReplay};

TEST_CASE("time is turned ahead and back, over what has been planned and recorded") {
  RecordedWar war;
  Interface ui;
  ShownStar shown;
  shown.BuildScene();
  TimeMachineHUD::Open();
  TimeMachineHUD& machine = *TimeMachineHUD::Instance.Get();
  machine.SetFutureCommands({});
  const auto hold = [&](const char* button, int frames, int framesUntilNext = 60) {
    ui.Screen.Press(0, Find(machine.Root, button).GetRect().Centre());
    ui.Run(frames);
    ui.Screen.Release(0);
    ui.Run(framesUntilNext);
  };
  const auto getTick = [] { return CurrentSolarSystem()->m_tickConfig->LastSimulatedTick; };
  const auto shows = [&](const char* id, const char* number) { return bool(Find(machine.Root, Loc(id, number))); };

  hold("ahead", 2);
  CHECK(getTick() == 501);
  CHECK(shows("TID_TIME_MACHINE_MINUTES_INTO_FUTURE", "1.0"));

  // What he has just ordered still shows when more becomes known.
  const auto getShip = [] {
    const auto isOwn = [](const LogicCapitalShip* ship) { return ship->OwnerPlayerId == LocalPlayer()->Id; };
    return ViewOf<ClientCapitalShip>(*std::ranges::find_if(CurrentSolarSystem()->SortedShips.All(), isOwn));
  };
  LocalPlayer()->EconomyManager.m_storedFuel = 1000;
  LocalPlayer()->TutorialManager.TutorialStep = int(LogicDataTables::Instance->m_lstTutorialData.size());
  getShip()->m_moveHelper->AddWaypoint(*CurrentSolarSystem()->SortedStaticObjects.All().back());
  CHECK(getShip()->GetWaypoints().size() == 1);
  const Ref<ClientObject> dragged = getShip();
  ui.Screen.Press(0, {0, 0});
  machine.SetFutureCommands({{501, {war.MakeOrder(501)}}});
  ui.Run(10);
  CHECK(dragged);
  ui.Screen.Release(0);
  ui.Run(10);
  CHECK(!dragged);
  CHECK(getShip()->GetWaypoints().size() == 1);
  const Ref<ClientObject> outdated = getShip();
  ui.Screen.Press(1, {0, 0});
  machine.SetFutureCommands({});
  hold("ahead", 2);
  CHECK(!outdated);
  ui.Screen.Release(1);

  hold("now", 2);
  CHECK(getTick() == 500);
  hold("ahead", 60);
  CHECK(getTick() == doctest::Approx(676).epsilon(0.01));
  CHECK(shows("TID_TIME_MACHINE_HOURS_INTO_FUTURE", "2.9"));

  // Without an order, the future is made anew from before it.
  const int tick = getTick() + 1;
  machine.SetFutureCommands({{tick, {war.MakeOrder(tick)}}});
  ui.Run(40);
  CHECK(Find(machine.Root, "+ 1.0m"));
  const auto isCancelled = [&] { return Find(machine.Root, "cancel-order").Get()->Parent->Alpha < 0.3f; };
  hold("cancel-order", 2);
  CHECK((getTick() == tick - 2 && isCancelled()));
  machine.SetFutureCommands({{tick, {war.MakeOrder(tick)}}});  // the next one has taken its row
  hold("cancel-order", 2);
  CHECK(!isCancelled());

  // The way into the past rests in the present, and ends where the recording begins.
  hold("now", 2);
  for (int i = 0; i < 5; ++i) hold("ahead", 2);
  CHECK(getTick() == 505);
  hold("back", 2);
  CHECK(getTick() == 500);
  hold("back", 2);
  machine.OnPastReplayDataReceived(&war.Recording);
  ui.Run(60);
  CHECK(IsBrowsingPast());
  CHECK(getTick() == 490);
  CHECK(shows("TID_TIME_MACHINE_MINUTES_INTO_PAST", "10.0"));
  for (int i = 0; i < 20; ++i) hold("back", 2, 10);  // five a second: each counts
  CHECK(getTick() == 290);
  for (int i = 0; i < 20; ++i) hold("back", 2, 10);
  CHECK(getTick() == 100);
  hold("now", 2);
  CHECK(!IsBrowsingPast());
  CHECK(getTick() == 500);
  hold("back", 60);
  CHECK(getTick() == doctest::Approx(369).epsilon(0.01));

  // Where the recording begins, it shows under the finger.
  ui.Screen.Press(0, Find(machine.Root, "back").GetRect().Centre());
  ui.Run(600);
  CHECK(getTick() == 100);
  ui.Screen.Release(0);
  ui.Run(60);
  CHECK(getTick() == 100);
}

TEST_CASE("who looks at the preparation of a white star is led to the time machine, but not from there or a replay") {
  RecordedWar war;
  Interface ui;
  war.Star.System().m_tickConfig->PreparationEndTick = 1000;
  auto* const indicator = ui.Layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<WSPreparationIndicator>();
  ui.Run();
  Find(indicator->Root, "preparation").Tell(Event::Click);
  const auto offersTimeMachine = [&] {
    ui.Run(30);
    return Find(ui.Layers.GetUILayer(UILayer::UILayer_Popups)->Root, "advice").Shown();
  };
  CHECK(offersTimeMachine());
  ClientApplication& app = war.Star.App;
  app.CurrentTimeMachine = std::make_shared<LogicTimeMachine>();
  CHECK(!offersTimeMachine());
  app.CurrentTimeMachine = nullptr;
  app.CurrentReplay = std::make_shared<LogicReplay>(war.Recording);
  CHECK(!offersTimeMachine());
}

TEST_CASE("a replay runs as fast as the player wants, and ends") {
  RecordedWar war;
  Interface ui;
  ClientApplication& app = war.Star.App;
  app.CurrentReplay = std::make_shared<LogicReplay>(war.Recording);
  app.CurrentReplay->EndSubtickOrTick = 503;
  auto* const controls = ui.Layers.GetUILayer(UILayer::UILayer_HUD)->AddObject<ReplayControls>();
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) ui.Run(), app.Update(Clock::The().GameDt);
  };
  const auto press = [&] { ui.Screen.Press(0, Find(controls->Root, "speed-up").GetRect().Centre()); };
  const auto shows = [&](const std::string& text) { return bool(Find(controls->Root, text)); };
  run(60);
  CHECK(shows(Duration(3 * 600 / 10)));
  press();
  run(2);
  ui.Release(0);
  run(30);
  CHECK(war.Star.System().m_tickConfig->LastSimulatedTick == 501);
  press();
  run(30);
  CHECK(Clock::The().Scale == doctest::Approx(19.4).epsilon(0.02));
  CHECK(shows("x19"));
  ui.Release(0);
  run(30);
  CHECK(Clock::The().Scale == 0);
  CHECK(war.Star.System().m_tickConfig->LastSimulatedTick == 503);
}
