#include <doctest/doctest.h>

#include "base/files.h"
#include "client/devtools/menu.h"
#include "client/devtools/options.h"
#include "client/dialogs/chat/window.h"
#include "client/hud/hud.h"
#include "client/ui/texts.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/selection.h"
#include "engine/ui/field.h"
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

  client.TapWorld(planet->GetWorldPosition());
  CHECK(!Selected().GetSingle());  // the world hears what lies beside the buttons
  client.TapWorld(planet->GetWorldPosition());
  CHECK(Selected().GetSingle() == planet);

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

TEST_CASE("developers: they circle around the star and fly through it, and select what they see") {
  struct Mouse : Display {
    void LockCursor(bool isLocked) override { IsLocked = isLocked; }
    bool IsCursorLocked() const override { return IsLocked; }
    bool IsLocked = false;
  } mouse;
  DevelopersHome home;
  PlayedClient& client = home.Client;
  Display* const none = std::exchange(TheOnly<Display>(), &mouse);
  const auto move = [&](vec2 way) {
    mouse.CursorMoved = way;
    client.RunFrame();
    mouse.CursorMoved = {};
    client.RunFrame();
  };
  const auto camera = [] { return SolarSystemCamera::Instance->GetCamera(); };
  const auto toggle = [&](const char* button) {
    home.PressCorner();
    client.Tap(button);
    home.PressCorner();
  };
  toggle("Free Camera: OFF");
  client.Run(1);
  CHECK((camera().Tilt && client.Shows("60 fps")));
  client.Scroll({540, 960}, -20);
  Stage::The().Press(-1, {540, 700});
  move({0, 500});
  Stage::The().Release(-1);
  const vec2 middle = camera().ToScreen({}), north = camera().ToScreen({0, 10}), south = camera().ToScreen({0, -10});
  CHECK(Length(middle - vec2{540, 960}) < 1);
  CHECK(Length(north - middle) < 0.8f * Length(south - middle));
  ClientObject* const planet = ViewOf<ClientObject>(client.System().GetHomePlanet());
  client.TapWorld(planet->GetWorldPosition());
  CHECK(Selected().GetSingle() == planet);

  client.Press(Key::Space);
  CHECK((mouse.IsLocked && client.Shows("'Space' - switch orbit camera.")));
  const auto fly = [&](Key key) {
    const float before = camera().ToScreen({0, -10}).y;
    Stage::The().Press(key);
    client.Run(0.5);
    Stage::The().Release(key);
    return camera().ToScreen({0, -10}).y - before;
  };
  CHECK((fly(Key::Up) < -1 && fly(Key::Down) > 1 && fly(Key::Q) < -1 && fly(Key::E) > 1));
  const vec2 before = camera().ToScreen({});
  move({0, -100});
  CHECK(camera().ToScreen({}).y > before.y + 100);
  move({0, -5000});  // down to his feet
  move({0, 1400});
  CHECK(Length(camera().ToScreen({}) - before) < 2);
  client.Press(Key::Space);
  toggle("Free Camera: ON");
  client.Run(0.5);
  CHECK((!camera().Tilt && !client.Shows("60 fps")));
  TheOnly<Display>() = none;
}

namespace {
/// The developers' program without a server. What it saves goes into a folder of its own.
struct OfflineClient {
  OfflineClient() {
    setenv("HOME", Folder.Path.c_str(), 1);
    SetOptions(true);
    DebugMenu::Open();
    Client.RunFrame();
  }
  ~OfflineClient() { SetOptions(false); }
  static void SetOptions(bool areOn) {
    LogicDebugCommand::ENABLE_DEBUG_COMMANDS = DebugOptions::OfflineMode = DebugOptions::AutoplayMode =
        DebugOptions::SolarSystemGeneratorTest = areOn;
  }

  /// A star that is shown, and lives.
  void WaitFor(int64_t id) {
    Client.RunUntil([&] { return Client.TheGame().App.CurrentSolarSystem && Client.System().SolarSystemID != 0; });
    Client.RunUntil([&] { return Client.IsInPlay(); });
    CHECK(Client.System().SolarSystemID == id);
    const int before = Client.System().CurrentSubtick;
    Client.Run(1);
    CHECK(Client.System().CurrentSubtick > before + 10);
    Client.System().SolarSystemID = 0;  // so that the next one is told from it
  }
  Widget FieldBeside(std::string_view text) { return Widget(Client.FindShown(text).Get()->Parent->Parent).Item(1); }

  const TestFolder Folder;
  ServerProcess Server{Folder.Path / "server", {}};
  PlayedClient Client{Folder.Path / "client", Server.Settings, {1080, 1920}};
};
}  // namespace

TEST_CASE("developers: without a server, stars of every kind are made, run, and are kept under a name") {
  OfflineClient offline;
  PlayedClient& client = offline.Client;
  client.Tap("Generate Star");
  offline.WaitFor(-1);
  ShowGeneratedRedStar(100);  // no such level
  ShowGeneratedRedStar(5);
  offline.WaitFor(2000);
  CHECK(client.System().IsRedStar());
  ShowGeneratedWhiteStar(0);
  offline.WaitFor(2000);
  CHECK(client.System().IsWhiteStar());
  ShowGeneratedBlueStar(5);
  offline.WaitFor(2000);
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
  client.Tap(Widget(client.FindShown("Save").Get()->Parent->Parent).Item(0));
  client.Type("/../");
  client.Tap("Save");
  CHECK(client.Shows("This is no name for a file"));
}

TEST_CASE("developers: a star is made of one's own numbers, which are saved, or refused with the reason") {
  OfflineClient offline;
  PlayedClient& client = offline.Client;
  const auto type = [&](std::string_view description, std::string_view number) {
    const Widget field = offline.FieldBeside(description);
    client.Tap(field);
    field.As<Field>()->SelectAll();
    client.Type(number);
  };
  client.Tap("Toggle Progression System");
  client.Tap("Toggle Custom System Gen");
  client.RunFrame();
  type("HexGridMaxRadius", "2");
  type("HexCellEdgeSize", "0");
  client.Tap("Generate");
  offline.WaitFor(-1);
  CHECK(client.System().HexGrid.Sectors.size() == 19);
  type("HexCellEdgeSize", "3000");
  type("NumPlayersWithAccess", "100");
  client.Tap("Generate");
  CHECK(client.Shows("column HexGridMaxRadius: leaves too few sectors"));
  client.Tap("Save");
  const std::string file = Files(GetDocumentsFolder()).Read("Vellmoor/solar_system_gen_params.csv").value_or("");
  CHECK(file.starts_with("MissionType,HexGridSizeX,HexGridSizeY,HexGridMaxRadius,HexCellEdgeSize,NumPlayers"));
  CHECK(file.find("\nNone,3,3,2,3000,100,0,0,YellowStar,True,0,") != file.npos);
  CHECK(std::ranges::count(file, ',') == 84);
}
