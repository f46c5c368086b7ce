#include "client/dialogs/replays/timemachine.h"

#include <doctest/doctest.h>

#include "client/devtools/menu.h"
#include "client/dialogs/alliances/alliances.h"
#include "client/dialogs/objectinfo.h"
#include "client/dialogs/replays/star.h"
#include "client/hud/selectionbar.h"
#include "client/player/queries.h"
#include "client/ui/screen.h"
#include "client/ui/texts.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/transitions.h"
#include "engine/ui/stage.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/stars.h"
#include "tests/client/traveller.h"

namespace {

/// A player's battleship in a white star against natives. There a tick takes 5 seconds.
struct War {
  const std::string LifetimeInSeconds;
  const TestFolder Folder;
  const std::string Data =
      CopyData(Folder.Path / "data", {{"solar_system_gen_data.csv", "432000", LifetimeInSeconds},
                                      {"stars.csv", "600,                  12", "50,0"},
                                      {"globals.csv", "5!10!15", "1!10!15"},
                                      {"globals.csv", "MaxScheduledOrders,20", "MaxScheduledOrders,1"},
                                      {"globals.csv", "Seconds_WS,600", "Seconds_WS,5"},
                                      {"globals.csv", "CorporationCreationCost,2000", "CorporationCreationCost,0"}});
  ServerProcess Server{Folder.Path, {"--rich-homes", "--seed", "7", "--data", Data}};
  PlayedClient Client{Folder.Path / "client", Server};

  explicit War(const std::string& lifetime = "432000") : LifetimeInSeconds(lifetime) {
    Client.Start();
    const auto* const scanner = LogicDataTables::Instance->GetWhiteStarScanner();
    for (LogicStaticObject& object : Client.System().SortedStaticObjects)
      if (object.m_data == scanner) View().m_moveHelper->AddWaypoint(object);
    PlayUntil([&] { return Gate() && Gate()->m_data == scanner; });

    ClientApplication& app = Client.TheGame().App;
    LogicMessageCreateAlliance founding;
    founding.AllianceToCreate.m_allianceName = "Time travellers";
    app.SendMessageToServer(founding);
    PlayUntil([] { return LocalPlayer()->AllianceId != 0; });
    LogicMessageSearchForWhiteStar search;
    search.MatchSize = 1;
    app.SendMessageToServer(search);
    PlayUntil([] { return LocalPlayer()->WhiteStarInfo && LocalPlayer()->WhiteStarInfo->StarID; });

    const int64_t star = LocalPlayer()->WhiteStarInfo->StarID;
    auto& gate = static_cast<LogicSpaceBuilding&>(*Gate());
    REQUIRE(app.SendClientCommand(std::make_shared<LogicCommandActivateStargate>(
        std::vector{Ship()}, false, star, LogicCommandActivateStargate::IsHeadingToRedStar(gate), false, gate)));
    PlayUntil([&] { return !Ship(); });
    StartTransitionToSolarSystem(star);
    PlayUntil([&] { return CurrentSolarSystem()->SolarSystemID == star && Client.IsInPlay() && Ship(); });
  }

  void PlayUntil(const std::function<bool()>& isSo) {
    for (int second = 0; !isSo(); ++second) {
      REQUIRE(second < 900);
      Client.Run(1);
    }
  }
  static LogicCapitalShip* Ship() {
    for (LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
      if (ship.m_data == LogicDataTables::Instance->GetBattleship() && ship.OwnerPlayerId == LocalPlayer()->Id)
        return &ship;
    return nullptr;
  }
  static ClientCapitalShip& View() { return *ViewOf<ClientCapitalShip>(Ship()); }
  static LogicStaticObject* Gate() { return FindObject<LogicStaticObject>(Ship()->DockedObjectID()); }
  static int Tick() { return CurrentSolarSystem()->m_tickConfig->LastSimulatedTick; }

  /// At the beginning of a tick: an order for the next one can still be taken back.
  void OpenTimeMachine() {
    Client.RunUntil([tick = Tick()] { return Tick() > tick; });
    Toggle<StarDialog>();
    Client.Run(0.5);
    Client.Tap(Loc("TID_UI_TIME_MACHINE"));
    Client.Run(1);
    REQUIRE(TimeMachineHUD::Instance);
  }
  void GoTo(int tick) {
    while (Tick() < tick) {
      Client.Tap("ahead");
      Client.Run(0.1);
    }
  }
};

}  // namespace

TEST_CASE("what the time machine has shown happens, with the orders from just before and from there") {
  War war;
  PlayedClient& client = war.Client;
  const int gate = War::Ship()->DockedObjectID();
  war.PlayUntil([] { return War::Tick() > 1; });                                             // there is a past
  War::View().m_moveHelper->AddWaypoint(*client.System().SortedStaticObjects.All().back());  // no server knows it yet
  TimeMachineHUD::Open();
  const int start = War::Tick(), orderedAt = start + 6, end = start + 12;
  war.GoTo(orderedAt);
  War::View().m_moveHelper->AddWaypoint(*client.System().GetClosestStaticObject<LogicPlanet>({0, 0}));
  client.RunUntil([&] { return client.Shows("cancel-order"); });
  war.GoTo(end);
  CHECK((War::Ship()->DockedObjectID() != gate && client.Shows(Loc("TID_TIME_MACHINE_ORDER_DONE"))));
  LogicSolarSystem foreseen(client.System().SolarSystemID);
  foreseen.LoadFromFB(client.System().SaveToFB());

  Selected().SetSingle(&War::View());
  client.Run(1);
  client.Tap("back");  // to the present, which the server tells anew
  for (int frame = 0; frame < 120; ++frame, client.RunFrame())  // what is selected and its buttons stay
    CHECK(RadialSelectionBar::Instance->ButtonLeft().GetRect().lo.y > 0);
  CHECK(War::Tick() < orderedAt);
  client.Tap("back");
  client.RunUntil(IsBrowsingPast);
  client.Run(1);
  CHECK(War::Tick() <= start);
  war.PlayUntil([&] { return client.Shows(Loc("TID_TIME_MACHINE_OUT_OF_DATE")); });
  client.Tap("now");
  client.Run(1);
  client.Tap("back");
  client.RunUntil([] { return TimeMachineHUD::Instance->IsWaitingForPast(); });  // more has happened
  client.RunUntil(IsBrowsingPast);
  const std::string view = SolarSystemCamera::Instance->GetEncodedPositionAndZoom();
  client.Tap("close-time-machine");
  client.RunUntil([&] { return !TimeMachineHUD::Instance && client.IsInPlay(); });
  client.Run(2);  // in haste at first
  CHECK(SolarSystemCamera::Instance->GetEncodedPositionAndZoom() == view);

  const LogicSolarSystem* const live = &client.System();
  while (War::Tick() < end || live->CurrentSubtick < live->m_nextTickSubtick - 1) client.RunFrame();
  REQUIRE(War::Tick() == end);
  foreseen.VisitSolarSystem(live->CurrentSubtick);
  foreseen.m_nextTickSubtick = live->m_nextTickSubtick;
  CHECK(foreseen.CalculateChecksum() == live->CalculateChecksum());
  CHECK(war.Server.Stop() == 0);  // no checksum differed
}

TEST_CASE("the star ends while the player is in another time: he comes back to what is left of it, and sees it again") {
  War war("200");
  PlayedClient& client = war.Client;
  war.OpenTimeMachine();
  war.PlayUntil([] { return !LocalPlayer()->WhiteStarInfo || !LocalPlayer()->WhiteStarInfo->StarID; });
  client.Tap("close-time-machine");
  client.RunUntil([&] { return !TimeMachineHUD::Instance && client.IsInPlay(); });
  CHECK(!client.System().m_star);
  client.Run(10);

  Toggle<AlliancesDialog>();
  client.Run(1);
  client.Tap("history");
  client.Run(1);
  client.Tap("watch-replay");
  Traveller{client}.WatchToTheEnd();
  CHECK(war.Server.Stop() == 0);
}

TEST_CASE("in another time one order too many is refused, and when the line is cut the live star is as it was") {
  War war;
  PlayedClient& client = war.Client;
  const int64_t star = client.System().SolarSystemID;
  const int gate = War::Ship()->DockedObjectID();
  war.OpenTimeMachine();
  const int start = War::Tick();
  War::View().m_moveHelper->AddWaypoint(*client.System().GetClosestStaticObject<LogicPlanet>({0, 0}));
  client.RunUntil([&] { return client.Shows("cancel-order"); });
  client.Tap("cancel-order");
  client.RunUntil([&] { return !client.Shows("cancel-order"); });
  CHECK(War::View().GetWaypoints().empty());
  war.GoTo(start + 100);
  War::View().m_moveHelper->AddWaypoint(*client.System().GetClosestStaticObject<LogicPlanet>({0, 0}));
  client.RunUntil([&] { return client.Shows("cancel-order"); });
  CHECK(!client.Shows(Loc("TID_FCMD_ORDER_LIMIT_REACHED")));
  war.GoTo(start + 101);
  War::View().m_moveHelper->AddWaypoint(*client.System().GetClosestStaticObject<LogicPlanet>({20000, 0}));
  client.RunUntil([&] { return client.Shows(Loc("TID_FCMD_ORDER_LIMIT_REACHED")); });
  war.GoTo(start + 120);
  CHECK(War::Ship()->DockedObjectID() != gate);

  client.LoseServer();
  client.RunUntil([&] { return client.IsInPlay(); });
  CHECK(!TimeMachineHUD::Instance);
  CHECK(client.System().SolarSystemID == star);
  CHECK(War::Tick() < start + 100);
  CHECK(War::Ship()->DockedObjectID() == gate);
  client.Run(10);
  CHECK(war.Server.Stop() == 0);
}

TEST_CASE("an order that has run while the player is in another time is no longer listed") {
  War war;
  PlayedClient& client = war.Client;
  war.OpenTimeMachine();
  War::View().m_moveHelper->AddWaypoint(*client.System().GetClosestStaticObject<LogicPlanet>({0, 0}));
  client.RunUntil([&] { return client.Shows("cancel-order"); });
  client.RunUntil([&] { return !client.Shows("cancel-order"); });
  CHECK(war.Server.Stop() == 0);
}

TEST_CASE("who leaves another time before it has come is back in the live star, whatever lies beside the machine") {
  War war;
  PlayedClient& client = war.Client;
  client.Resize({1024, 768});
  war.PlayUntil([] { return War::Tick() > 1; });
  for (const char* const button : {"back", "now"}) {
    war.OpenTimeMachine();
    Toggle<StarDialog>();
    client.Run(6);  // the present is out of date
    CHECK(!Overlap(client.FindShown(button).GetRect(), StarDialog::Instance->Root.GetRect()));
    client.SetServer(nullptr);  // it takes its time
    client.Tap(button);
    client.Run(0.2);
    client.Tap("close-time-machine");
    client.SetServer(&war.Server);
    client.RunUntil([&] { return !TimeMachineHUD::Instance && client.IsInPlay(); });
    CHECK(!client.TheGame().App.CurrentReplay);
    const int tick = War::Tick();
    client.Run(10);
    CHECK(War::Tick() > tick);
  }
  CHECK(war.Server.Stop() == 0);
}

TEST_CASE("developers: a key turns the time machine, also while nothing of it shows") {
  War war;
  PlayedClient& client = war.Client;
  LogicDebugCommand::ENABLE_DEBUG_COMMANDS = true;
  DebugMenu::Open();
  LogicDebugCommand::ENABLE_DEBUG_COMMANDS = false;
  war.OpenTimeMachine();
  const int start = War::Tick();
  client.Press(Key::F8);
  CHECK(War::Tick() == start + 1);

  client.Press(Key::F10);
  CHECK(!client.Shows("ahead"));
  Stage::The().Press(Key::F8);
  client.Run(1);
  Stage::The().Release(Key::F8);
  client.Run(1);
  const int end = War::Tick();
  CHECK(end > start + 10);
  client.Run(1);
  CHECK(War::Tick() == end);
  client.Press(Key::F10);
  CHECK(client.Shows("ahead"));
}

TEST_CASE("what has happened in a star is seen again, and the way out leads home") {
  War war;
  PlayedClient& client = war.Client;
  client.Run(30);
  const int tick = War::Tick();
  RequestReplay(client.System().SolarSystemID, true);
  client.RunUntil([&] { return client.TheGame().App.CurrentReplay && !IsTransitioning; });
  client.Run(1);
  CHECK(War::Tick() < tick);
  client.Press(ToPixels(client.FindShown("speed-up").GetRect().Centre()));
  client.Run(0.8);
  client.Run(1);
  client.Release();
  CHECK(client.TheGame().App.GetReplayStepsLeft() == 0);
  Open<ClientObjectInfoDialog>(War::View(), false);
  client.Run(1);
  CHECK((client.Shows(Loc("TID_FLEET_SPEED")) && !client.Shows(Loc("TID_UI_ABANDON"))));
  client.Press(Key::Escape);
  client.Run(1);
  client.Press(Key::Escape);
  client.RunUntil([&] { return IsInLocalPlayersHome() && client.IsInPlay(); });
  client.Run(1);
  CHECK(!client.Shows("speed-up"));
  CHECK(war.Server.Stop() == 0);
}
