#include <doctest/doctest.h>

#include "client/devtools/menu.h"
#include "client/devtools/options.h"
#include "client/dialogs/chat/window.h"
#include "client/hud/hud.h"
#include "client/ui/texts.h"
#include "client/view/touch/selection.h"
#include "logic/core/datatables.h"
#include "logic/players/goals/goaldata.h"
#include "logic/ships/moduledata.h"
#include "logic/world/planet.h"
#include "tests/client/playedclient.h"

namespace {
/// A home with the developers' menu, which no other test has.
struct DevelopersHome : PlayedHome {
  DevelopersHome() {
    LogicDebugCommand::ENABLE_DEBUG_COMMANDS = true;
    DebugMenu::Open();
  }
  ~DevelopersHome() { LogicDebugCommand::ENABLE_DEBUG_COMMANDS = false; }

  void PressCorner() {
    Client.Press({1079, 1});
    Client.Run(0.1);
    Client.Release();
    Client.RunFrame();
  }
  size_t CountButtons() const {
    size_t count = 0;
    const std::function<void(Node&)> visit = [&](Node& node) {
      count += node.Name == "button";
      for (const auto& child : node.Children) visit(*child);
    };
    visit(*DebugMenu::Instance->Root.Get());
    return count;
  }
  /// The red toast of a command that the player may not give; it is gone afterwards.
  bool TakeRefusal() {
    const bool isRefused = Client.Shows(Loc("TID_CMD_FAILED_PLAYER"));
    Client.RunUntil([&] { return !Client.Shows(Loc("TID_CMD_FAILED_PLAYER")); });
    return isRefused;
  }
};
}  // namespace

TEST_CASE("developers: a normal game has neither their menu nor their keys") {
  PlayedHome home;
  DebugMenu::Open();
  CHECK(!DebugMenu::Instance);
  home.Client.Press(Key::F11);
  home.Client.Run(0.5);
  CHECK(!home.Client.Shows("HELLO"));
}

TEST_CASE("developers: every category opens in place, and its commands are refused with a word") {
  DevelopersHome home;
  PlayedClient& client = home.Client;
  CHECK(home.CountButtons() == 0);
  ClientObject* const planet = ViewOf<ClientObject>(client.System().GetHomePlanet());
  Selected().SetSingle(planet);
  home.PressCorner();
  CHECK(Selected().GetSingle() == planet);  // the menu tells its facts
  const size_t head = home.CountButtons();
  client.Tap("Commands");
  client.RunFrame();
  CHECK(home.CountButtons() == head + 11);

  const LogicDataTables& tables = *LogicDataTables::Instance;
  const std::pair<const char*, size_t> categories[] = {{"GAME", 3},
                                                       {"RESOURCES", 27},
                                                       {"TUTORIAL", 3},
                                                       {"TIME", 9},
                                                       {"MAP", 24},
                                                       {"SHIPS", 25},
                                                       {"MISSION", 4},
                                                       {"LOC_TESTING", 2},
                                                       {"OBJECTIVES", tables.m_lstPlayerGoals.size()},
                                                       {"ACTIVATE MODULE", 0},
                                                       {"INSTALL MODULE", tables.m_lstModuleData.size()}};
  for (const auto& [name, numCommands] : categories) {
    CAPTURE(name);
    client.Tap(name);
    client.RunFrame();
    CHECK(home.CountButtons() == head + 11 + numCommands);
    client.Tap(name);
  }

  client.Tap("SHIPS");
  client.RunFrame();
  client.Tap("Add Battleship");
  CHECK(home.TakeRefusal());
  home.PressCorner();
  CHECK(home.CountButtons() == 0);
}

TEST_CASE("developers: keys send commands, but not while one types or chats") {
  DevelopersHome home;
  PlayedClient& client = home.Client;
  client.Press(Key::K);
  CHECK(home.TakeRefusal());
  ChatWindow::Instance->ToggleChatVisibility();
  client.Run(0.5);
  client.Press(Key::K);
  CHECK(!home.TakeRefusal());
  ChatWindow::Instance->Close();
  client.Run(0.5);

  client.Press(Key::F10);
  CHECK(HUD::Instance->GetHUDAlpha() == 0);
  client.Press(Key::F10);
  CHECK(HUD::Instance->GetHUDAlpha() == 1);

  client.Press(Key::F11);
  client.Run(0.5);
  CHECK(client.Shows("HELLO"));
  client.Press(Key::K);  // a dialog keeps what could harm
  CHECK(!home.TakeRefusal());
  client.Press(Key::F1);
  CHECK(home.TakeRefusal());
}

TEST_CASE("developers: without a server, stars of every kind are made, run, and are kept under a name") {
  const TestFolder folder;
  setenv("HOME", folder.Path.c_str(), 1);
  ServerProcess server(folder.Path / "server", {});
  PlayedClient client(folder.Path / "client", server.Settings, {1080, 1920});
  LogicDebugCommand::ENABLE_DEBUG_COMMANDS = DebugOptions::OfflineMode = DebugOptions::AutoplayMode =
      DebugOptions::SolarSystemGeneratorTest = true;
  DebugMenu::Open();
  const auto waitFor = [&](int64_t id) {
    client.RunUntil([&] { return client.TheGame().App.CurrentSolarSystem && client.IsInPlay(); });
    CHECK(client.System().SolarSystemID == id);
    const int before = client.System().CurrentSubtick;
    client.Run(1);
    CHECK(client.System().CurrentSubtick > before + 10);
    client.System().SolarSystemID = 0;  // so that the next one is told from it
  };
  const auto waitForNext = [&](int64_t id) {
    client.RunUntil([&] { return client.System().SolarSystemID != 0; });
    waitFor(id);
  };

  client.RunFrame();
  client.Tap("Generate Star");
  waitFor(-1);
  ShowGeneratedRedStar(100);  // no such level
  ShowGeneratedRedStar(5);
  waitForNext(2000);
  CHECK(client.System().IsRedStar());
  ShowGeneratedWhiteStar(0);
  waitForNext(2000);
  CHECK(client.System().IsWhiteStar());
  ShowGeneratedBlueStar(5);
  waitForNext(2000);
  CHECK(client.System().IsBlueStar());

  client.Press({1079, 1});
  client.Run(0.1);
  client.Release();
  client.Run(0.1);
  client.Tap("Save");
  CHECK(client.Shows("Solar system saved"));
  const LogicSolarSystem* const saved = &client.System();
  client.Tap("Load");
  client.RunUntil([&] { return &client.System() != saved && client.IsInPlay(); });
  CHECK(client.System().IsBlueStar());
  client.Tap(Widget(client.FindShown("Save").Get()->Parent).Item(0));
  client.Type("/../");
  client.Tap("Save");
  CHECK(client.Shows("This is no name for a file"));
  LogicDebugCommand::ENABLE_DEBUG_COMMANDS = DebugOptions::OfflineMode = DebugOptions::AutoplayMode =
      DebugOptions::SolarSystemGeneratorTest = false;
}
