#include <doctest/doctest.h>

#include <random>

#include "client/dialogs/players/playerinfo.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/selectionbar.h"
#include "client/hud/topbar.h"
#include "client/player/objectives.h"
#include "client/player/purchases.h"
#include "client/player/queries.h"
#include "client/tutorial/guides/guides.h"
#include "client/tutorial/manager.h"
#include "client/ui/layer.h"
#include "client/ui/texts.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "logic/players/goals/goaldata.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/combat/combatcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/progress.h"
#include "tests/client/traveller.h"
#include "tests/soak/seed.h"

/// What he has been told to find a place for.
static const LogicSpaceBuildingData* FindKindToPlace(const PlayedClient& client) {
  for (const LogicSpaceBuildingData& kind : LogicDataTables::Instance->m_lstSpaceBuildingData)
    if (client.Shows(Loc("TID_TUT_PLACE_BUILDING_PROMPT", Loc(kind.TID)))) return &kind;
  return nullptr;
}

static void ChoosePlace(PlayedClient& client) {
  const LogicSpaceBuildingData* const kind = FindKindToPlace(client);
  const auto room = kind ? FindPlaceFor(*kind, *client.System().GetHomePlanet()) : std::nullopt;
  if (!room) return client.Press(Key::Escape);
  const vec2 place = ToWorld(*room);
  SolarSystemCamera::Instance->SetCameraPosition(place, false);
  client.Run(0.2);
  client.TapWorld(place);
}

/// What he is told never hides what he is told to touch.
static void TapMarked(PlayedClient& client, const Widget& control) {
  const Rect panel = TutorialSection::Instance->Root.GetRect(), marked = control.GetRect();
  const Rect screen{{}, Stage::The().Size()};
  CAPTURE(TutorialSection::Instance->GetAction());
  CHECK(!Overlap(panel, marked));
  CHECK(screen.Contains(marked.Centre()));
  client.Tap(control);
}

/// What another window covers cannot be pressed.
static bool IsOnTop(const Widget& control) {
  const Widget pressed = control ? Stage::The().Hit(control.GetRect().Centre()) : Widget();
  const Node* node = control.Get();
  while (node && node != pressed.Get()) node = node->Parent;
  return node;
}

/// Does what is marked. He answers questions with yes, but buys nothing. When the game moves on under his finger, he
/// takes back what he has begun.
static void Follow(PlayedClient& client) {
  const TutorialTarget target = ClientTutorialManager::Instance->GetTarget();
  if (client.Shows(Loc("TID_CHANGE_NAME_PROMPT"))) {
    CHECK(!target);
    return IsLandscape() ? client.Press(Key::Escape) : client.Tap("confirm");  // the back key, too, leaves him a name
  }
  if (client.Shows("buy")) return client.Press(Key::Escape);
  for (const std::string& answer : {std::string("yes"), Loc("TID_UI_CONTINUE")})
    if (IsOnTop(client.FindShown(answer))) return client.Tap(answer);
  if (target.Control) return TapMarked(client, target.Control);
  if (client.Shows("lead-there")) return client.Tap("lead-there");
  if (const ClientObject* const view = target.View.Get()) return client.TapWorld(view->GetSelectionPosition());
  if (PickMode::Instance->IsInPlacementOrMovementMode()) ChoosePlace(client);
}

/// Looks around, opens this and that, and begins what nobody has asked for.
static void Wander(PlayedClient& client, std::mt19937& random) {
  const int what = int(random() % 24);
  const vec2 middle = ToPixels(Stage::The().Size()) * 0.5f;
  const vec2 step{float(random() % 400) - 200, float(random() % 400) - 200};
  if (UILayers::Instance->IsShowingModalContent()) {
    if (what < 4) client.Press(Key::Escape);
  } else if (what == 0) {
    client.Scroll(middle, float(random() % 7) - 3);
  } else if (what == 1) {
    client.Drag(middle, middle + step);
  } else if (what < 4) {
    client.Press(middle + step);
    client.RunFrame();
    client.Release();
  } else if (what < 7) {
    const RadialSelectionBar& bar = *RadialSelectionBar::Instance.Get();
    const Widget button = what == 4 ? bar.ButtonLeft() : what == 5 ? bar.ButtonRight() : bar.ButtonBottom();
    if (bar.IsOpen() && button.Get()->IsActive()) Stage::The().Tap(button);  // he does not look at it first
  }
  client.Run(0.5);
}

/// Of several windows, each is there for three seconds.
static void FollowUntil(PlayedClient& client, const std::function<bool()>& isSo, std::mt19937* distraction = nullptr,
                        std::span<const vec2> windows = {}) {
  for (size_t seconds = 0; seconds < 1500 && !isSo(); ++seconds) {
    if (!windows.empty()) client.Resize(windows[seconds / 3 % windows.size()]);
    client.Run(1);
    if (distraction && !isSo()) Wander(client, *distraction);
    if (!isSo()) Follow(client);
  }
}

/// Through the tutorial, then through each objective for which he asks for help. He loses no ship, but who is
/// distracted may build one more.
static void PlayTutorial(int seed, std::span<const vec2> windows, std::mt19937* distraction = nullptr) {
  CAPTURE(seed);
  CAPTURE(windows[0].x);
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--seed", std::to_string(seed)});
  PlayedClient client(folder.Path / "client", server, windows[0]);
  client.Start();
  const LogicTutorialManager& tutorial = LocalPlayer()->TutorialManager;
  const auto& ships = LocalPlayer()->ShipInventory.AllShips;
  FollowUntil(
      client, [&] { return !tutorial.IsHardTutorialActive(); }, distraction, windows);
  CAPTURE(tutorial.TutorialStep);
  REQUIRE(!tutorial.IsHardTutorialActive());
  CHECK(LocalPlayer()->NumberOfTimesNameHasChanged == 1);
  const size_t numShips = ships.size();

  for (int objective = 1; objective <= 5; ++objective) {
    CAPTURE(objective);
    while (distraction && UILayers::Instance->GetDialogLayer().HasOpenChildren()) {
      client.Press(Key::Escape);
      client.Run(1);
    }
    if (!client.Shows("show-me-how")) client.Tap("player-info");
    client.RunUntil([&] { return client.Shows(Loc("TID_UI_SHOW_ME_HOW_HINT")); });
    client.Tap("show-me-how");
    FollowUntil(
        client, [&] { return tutorial.m_lastTutorialObjectiveCompleted == objective; }, distraction, windows);
    REQUIRE(tutorial.m_lastTutorialObjectiveCompleted == objective);
    CHECK((distraction ? ships.size() >= numShips : ships.size() == numShips));
  }
}

static constexpr vec2 c_windows[] = {{540, 960}, {1366, 768}, {683, 768}, {1024, 768}, {1080, 1920}, {1920, 1080}};

TEST_CASE("a new player who does what is marked gets through the tutorial and its objectives, and loses no ship") {
  PlayTutorial(7, c_windows);
  PlayTutorial(8, {c_windows, 1});
}

TEST_CASE("a new player who loses his transport to the Korvath gets another, and goes on") {
  PlayedHome home(PlayedHome::New);
  const Traveller traveller{home.Client};
  const LogicCapitalShipData* const transport = LogicDataTables::Instance->GetTransportShip();
  const auto getMission = [] { return LocalPlayer()->TutorialManager.GetTutorialStepData()->MissionType; };
  FollowUntil(home.Client, [&] { return getMission() == MissionType::ConstructFleet; });
  const auto& sectors = home.Client.System().HexGrid.Sectors;
  const auto hostile = std::ranges::find_if(sectors, &LogicSector::HasKorvath);
  REQUIRE(hostile != sectors.end());
  traveller.OrderTo(transport, *hostile->SortedPlanetsAndMoons.All()[0]);
  FollowUntil(home.Client, [&] { return getMission() == MissionType::DefeatAINearStartingPlanet; });
  traveller.PlayUntil([&] {
    for (const LogicCapitalShip& ship : home.Client.System().SortedShips)
      if (ship.OwnerPlayerId == 0 && ship.IsMoving()) return true;
    return false;
  });
  home.Client.Run(1);
  CHECK(ClientTutorialManager::Instance->GetTarget());  // his battleship can set out meanwhile
  traveller.PlayUntil([&] { return !FindShip(transport); });
  home.Client.Resize({1228, 690});
  SolarSystemCamera::Instance->SetZoomFactor(0.3f);  // the camera comes back to it from the fight
  FollowUntil(home.Client, [&] { return getMission() != MissionType::DefeatAINearStartingPlanet; });
  home.Client.Run(6);
  CHECK((ClientTutorialManager::Instance->GetTarget().View && !home.Client.Shows("lead-there")));  // his shipyard
  FollowUntil(home.Client, [&] { return getMission() == MissionType::DoMining; });
  CHECK(getMission() == MissionType::DoMining);
}

TEST_CASE("a new player who sends his transport on its way is not taken from it to his first fight") {
  PlayedHome home(PlayedHome::New);
  PlayedClient& client = home.Client;
  const LogicCapitalShipData* const battleship = LogicDataTables::Instance->GetBattleship();
  FollowUntil(client, [&] { return FindShip(battleship) && FindShip(battleship)->IsMoving(); });
  const ClientObject& transport = *ViewOf<ClientObject>(FindShip(LogicDataTables::Instance->GetTransportShip()));
  LookAt(client, transport, 0.2f);
  Selected().SetSingle(&const_cast<ClientObject&>(transport));
  client.Run(1);
  const vec2 view = SolarSystemCamera::Instance->GetCameraPosition();
  Traveller{client}.PlayUntil(
      [&] { return FindShip(battleship)->GetLogicComponent<LogicCombatComponent>()->GetTarget(0); });
  client.Run(2);
  CHECK(SolarSystemCamera::Instance->GetCameraPosition() == view);
}

TEST_CASE("a new player no longer reads that his ship is arriving when it is there") {
  PlayedHome home(PlayedHome::New);
  const auto isAskedToColonize = [] { return bool(ClientTutorialManager::Instance->GetTarget().View); };
  home.Client.RunUntil([&] { return home.Client.Shows(Loc("TID_ROW_TUT_COLONIZEHOME_HINT")); });
  home.Client.RunUntil(isAskedToColonize);
  home.Client.Run(1);
  CHECK(!home.Client.Shows(Loc("TID_ROW_TUT_COLONIZEHOME_HINT")));
}

TEST_CASE("while the tutorial leads from step to step, credits buy nothing else") {
  PlayedHome home(PlayedHome::New);
  LogicMessageUpgradeShipDesign request;
  request.LevelToUpgradeTo = 1;
  request.Cost =
      LogicMessageUpgradeShipDesign::GetCost(*LogicDataTables::Instance->GetTransportShip(), 1, *LocalPlayer());
  const auto buy = [&] { Buy(request, {LogicCommand::Price::Credits, request.Cost}); };
  buy();
  home.Client.Run(0.5);
  CHECK((!IsAnythingUnderWay() && home.Client.Shows(Loc("TID_CMD_FAILED_TUTORIAL"))));
  LocalPlayer()->TutorialManager.TutorialStep = int(LogicDataTables::Instance->m_lstTutorialData.size());
  buy();
  CHECK(IsAnythingUnderWay());
}

TEST_CASE("whoever opens the credits over what he is to touch is shown how to close them") {
  PlayedHome home(PlayedHome::New);
  home.Client.Resize({1920, 1080});
  home.Client.RunUntil([] { return bool(ClientTutorialManager::Instance->GetTarget().View); });
  home.Client.Tap("settings");
  home.Client.Run(1);
  home.Client.Tap(Loc("TID_SETTINGS_DLG_CREDITS"));
  home.Client.Run(1);
  const Widget marked = ClientTutorialManager::Instance->GetTarget().Control;
  REQUIRE(marked);
  TapMarked(home.Client, marked);
  home.Client.Run(1);
  CHECK(ClientTutorialManager::Instance->GetTarget().View);
}

TEST_CASE("a player who asks how an objective is reached is shown the way to it") {
  PlayedHome home(PlayedHome::WithObjectives);
  PlayedClient& client = home.Client;
  client.Tap("player-info");
  client.Run(0.5);
  client.Tap(Loc("TID_UI_CLAIM"));
  client.RunUntil([&] { return client.Shows("0 / 10"); });
  client.Run(0.5);
  client.Tap("show-me-how");
  const auto getProgress = [] { return LocalPlayer()->GoalManager.Slots.at(0).Goal->Progress; };
  FollowUntil(client, [&] { return getProgress() > 0; });
  CHECK(getProgress() > 0);
}

TEST_CASE("who has begun something that is in the way is led out of it first") {
  PlayedHome home(PlayedHome::WithObjectives);
  ShowObjectiveTutorial = true;
  home.Client.Run(1);
  REQUIRE(ClientTutorialManager::Instance->GetTarget());
  PickMode::Instance->EnterPlacementMode(*LogicDataTables::Instance->GetShipyard(),
                                         *home.Client.System().GetHomePlanet());
  home.Client.Run(0.5);
  CHECK(ClientTutorialManager::Instance->GetTarget().Control == PickMode::Instance->CancelButton);
  home.Client.Resize({1920, 1080});
  home.Client.Tap("player-info");
  home.Client.Run(1);
  const Widget marked = ClientTutorialManager::Instance->GetTarget().Control;
  CHECK((marked && marked != PickMode::Instance->CancelButton));  // its window can be used meanwhile
  home.Client.Tap(PlayerInfoDialog::Instance->CloseButton);
  home.Client.Run(1);

  LogicTutorialStepData step;
  step.ClientTutorialHelper = "BuildTradeOutpost";
  ClientTutorialHelper helper(step);
  helper.GetCurrentAction();
  CHECK(helper.HighlightObject);  // the place that he is asked for is not for this building

  PickMode::Instance->OnCancelPlacementButtonClicked();
  Selected().SetSingle(ViewOf<ClientObject>(
      home.Client.System().GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetShortRangeScanner())));
  home.Client.Run(1);
  home.Client.Tap(Loc("TID_OBJ_ACTION_EXPLORE_SECTOR"));
  step.ClientTutorialHelper = "RevealSector";
  helper.GetCurrentAction();
  CHECK((helper.HighlightObject.View && helper.HighlightObject.IsDestination));  // a sector is what he looks for
}

/// Up to the first shipment that is aboard, with its window still open.
static void LoadShipment(PlayedClient& client) {
  FollowUntil(client, [] { return TutorialSection::Instance->GetAction() == Loc("TID_TUT_CLOSE_SHIPMENTS"); });
}

TEST_CASE("who sends a ship while a window is open is shown its destination, and nothing when it gets another one") {
  PlayedHome home(PlayedHome::New);
  PlayedClient& client = home.Client;
  client.Resize({1920, 1080});
  LoadShipment(client);
  const auto getTarget = [] { return ClientTutorialManager::Instance->GetTarget(); };
  client.Tap("left");
  client.Run(1);
  const ClientObject* const destination = getTarget().View.Get();
  REQUIRE(destination);
  client.TapWorld(destination->GetSelectionPosition());
  const auto& ship = *Selected().GetSingle<ClientCapitalShip>();
  client.RunUntil([&] { return ship.IsTravelling(); });
  client.Run(1);
  client.Tap(Loc("TID_OBJECT_ACTION_ADD_WAYPOINT"));
  client.Run(1);
  CHECK((PickMode::Instance->IsPicking(PickMode::StaticObject) && !getTarget()));
}

TEST_CASE("upright, the panel of the tutorial stays when a window comes, and all below it while it folds") {
  PlayedHome home(PlayedHome::New);
  PlayedClient& client = home.Client;
  FollowUntil(client, [] { return TutorialSection::Instance->GetAction() == Loc("TID_TUT_SELECT_SHIPMENTS"); });
  client.Run(1);
  Follow(client);
  for (int frame = 0; frame < 10; ++frame, client.RunFrame()) CHECK(client.Shows("tutorial"));
  LoadShipment(client);
  const Widget close = TradeDialog::Instance->CloseButton, buttons = TopBar::Instance->HydrogenPanel;
  const vec2 closeAt = close.GetRect().Centre(), buttonsAt = buttons.GetRect().Centre();
  const auto isSame = [](const Widget& control, vec2 at) { return Length(control.GetRect().Centre() - at) < 1; };
  TutorialSection::Instance->CloseForActionComplete();
  for (int i = 0; i < 10; ++i) {
    client.Run(0.1);
    CHECK((isSame(close, closeAt) && isSame(buttons, buttonsAt)));
  }
  client.Tap(close);
  client.Run(1);
  CHECK(isSame(buttons, buttonsAt));
}

TEST_CASE("a player is not asked for what he can't pay: he is led to earn it") {
  PlayedHome home;
  LogicTutorialStepData step;
  step.ClientTutorialHelper = "BuildTradeOutpost";
  ClientTutorialHelper helper(step);
  const auto isAtPlanet = [&] {
    helper.GetCurrentAction();
    return helper.HighlightObject.View.Get() == ViewOf<ClientObject>(home.Client.System().GetHomePlanet());
  };
  CHECK(isAtPlanet());
  LocalPlayer()->EconomyManager.m_StoredBC = 0;
  CHECK(!isAtPlanet());
  const auto* const ship = dynamic_cast<const ClientCapitalShip*>(helper.HighlightObject.View.Get());
  CHECK((ship && ship->Ship.IsTransportFleet()));
  LocalPlayer()->EconomyManager.m_storedFuel = 0;
  CHECK(helper.GetCurrentAction().find("hydrogen") != std::string::npos);
  CHECK(!helper.HighlightObject);
}

TEST_CASE("while a building is upgraded, its player is shown how to finish that now") {
  PlayedHome home;
  const LogicSpaceBuildingData* const kind = LogicDataTables::Instance->GetShipyard();
  LogicTutorialStepData step;
  step.ClientTutorialHelper = "UpgradeBuilding";
  step.NameParam = kind->m_name;
  ClientTutorialHelper helper(step);
  const auto& shipyard = *home.Client.System().GetOwnerPlayerBuilding(*kind);
  const int level = shipyard.m_upgradeLevel;
  const auto follow = [&] {
    helper.GetCurrentAction();
    const TutorialTarget& target = helper.HighlightObject;
    if (home.Client.Shows("yes")) home.Client.Tap("yes");
    else if (target.Control) home.Client.Tap(target.Control);
    else if (target.View) Selected().SetSingle(const_cast<ClientObject*>(target.View.Get()));
    home.Client.Run(1);
  };
  for (int i = 0; i < 10 && !shipyard.IsUnderUpgrade(); ++i) follow();
  PickMode::Instance->EnterPlacementMode(*kind, *home.Client.System().GetHomePlanet());
  helper.GetCurrentAction();
  CHECK(!helper.HighlightObject);  // he uses the time
  PickMode::Instance->OnCancelPlacementButtonClicked();
  for (int i = 0; i < 10 && shipyard.m_upgradeLevel == level; ++i) follow();
  CHECK(shipyard.m_upgradeLevel == level + 1);
}

TEST_CASE("a player who is to research an artifact but has none is led to one") {
  PlayedHome home(PlayedHome::WithObjectives);
  const LogicHumanPlayer& player = *LocalPlayer();
  ShowObjectiveTutorial = true;
  FollowUntil(home.Client, [&] { return player.TutorialManager.m_lastTutorialObjectiveCompleted == 1; });
  // His home has reached the objective of research already: its guide takes the place of the next one's.
  for (LogicPlayerGoalData& goal : LogicDataTables::Instance->m_lstPlayerGoals)
    if (goal.m_name == "TUT_DoShipments") goal.m_name = "TUT_DoResearch";
  const int before = player.AchievementManager.NumArtifactsResearched;
  ShowObjectiveTutorial = true;
  FollowUntil(home.Client, [&] { return player.AchievementManager.NumArtifactsResearched > before; });
  CHECK(player.AchievementManager.NumArtifactsResearched > before);
}

TEST_CASE("there is a guide to each step of the tutorial, and to each of its objectives") {
  LogicConfig::DataFolder = "LogicData";
  LogicDataTables::LoadAll();
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (const LogicTutorialStepData& step : tables.m_lstTutorialData)
    CHECK_MESSAGE(FindGuide(step.ClientTutorialHelper), step.m_name);
  for (const LogicPlayerGoalData& goal : tables.m_lstPlayerGoals)
    if (goal.IsTutorial()) CHECK_MESSAGE(FindGuide(goal.m_name), goal.m_name);
}

TEST_SUITE("soak" * doctest::skip()) {
  TEST_CASE("whatever his home is like, a new player who does what is marked gets through all of it") {
    for (int player = 0; player < 20; ++player)
      PlayTutorial(GetFirstSeed(1) + player, std::span(c_windows).subspan(size_t(player) % std::size(c_windows), 1));
  }

  TEST_CASE("so does one who is easily distracted") {
    for (int player = 0; player < 20; ++player) {
      const int seed = GetFirstSeed(1) + player;
      std::mt19937 distraction{uint32_t(seed)};
      PlayTutorial(seed, std::span(c_windows).subspan(size_t(player) % std::size(c_windows), 1), &distraction);
    }
  }
}
