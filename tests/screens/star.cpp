/*
 * Exercises the camera and several dialogs against ready-made sample stars. A case builds a
 * SampleStar, then an Interface, changes the logic objects or the local player directly, lets the
 * interface run and checks what the camera or the widgets show. The star comes first, since the
 * interface and the dialogs read its system and its player. In several cases the dialog is not
 * told of a change: the check relies on its picking it up from the shared objects while the
 * interface runs.
 */
#include <doctest/doctest.h>

#include "client/dialogs/modules/technology.h"
#include "client/dialogs/research/research.h"
#include "client/dialogs/store/store.h"
#include "client/dialogs/trade/jump.h"
#include "client/dialogs/trade/relay.h"
#include "client/dialogs/trade/trade.h"
#include "client/gallery/samplestar.h"
#include "client/player/queries.h"
#include "client/ui/dialog.h"
#include "client/ui/texts.h"
#include "client/view/arrival.h"
#include "client/view/highlighter.h"
#include "client/view/touch/camera.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/whitestar.h"
#include "logic/players/humanplayer.h"
#include "logic/players/storedata.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/screens/interface.h"

TEST_CASE("the camera begins where the player does, and a home comes back as he left it") {
  SampleStar star(SampleStar::NewHome);
  Interface ui;
  GoToDefaultPositionAndZoomForCurrentSystem();
  ui.Run(120);
  const vec2 start = ToWorld(star.System().GetHomePlanet()->GetPosition());
  CHECK(Length(ui.Camera.GetCameraPosition() - start) < 5);
  CHECK(ui.Camera.GetZoomFactor() == doctest::Approx(0.1));

  // The saved place must come back unchanged through the camera's own encoding, so this checks
  // reading and writing at once.
  SolarSystemCamera::HomeEncodedZoomPos = "5000!-1125!60";
  GoToDefaultPositionAndZoomForCurrentSystem();
  ui.Run(120);
  CHECK(ui.Camera.GetEncodedPositionAndZoom() == "5000!-1125!60");
  // The saved place is a static member and would outlive this case, so later cases would begin at
  // it. A failed CHECK does not end the case, so this line is reached either way.
  SolarSystemCamera::HomeEncodedZoomPos = "";
}

TEST_CASE("in another star the camera swoops in on all ships of the player, or on his gate and the star") {
  SampleStar star(SampleStar::RedStar);
  Interface ui;
  LogicSolarSystem& system = star.System();
  // Projects a place in the world to the screen and asks whether it falls into the rectangle from
  // the origin to the screen's size.
  const auto sees = [&](vec2 place) {
    const Camera& camera = ui.Camera.GetCamera();
    return Rect{{}, camera.Screen}.Contains(camera.ToScreen(place));
  };
  GoToDefaultPositionAndZoomForCurrentSystem();
  CHECK(ui.Camera.GetZoomFactor() == 1);
  ui.Run(120);
  CHECK(ui.Camera.GetZoomFactor() < 0.5);
  for (const LogicCapitalShip& ship : system.SortedShips)
    if (ship.OwnerPlayerId == 1) CHECK(sees(ToWorld(ship.GetPosition())));

  // With his ships given to player 2, the player has none left here, which leads the camera to the
  // other choice: gate and star.
  for (LogicCapitalShip& ship : system.SortedShips)
    if (ship.OwnerPlayerId == 1) ship.OwnerPlayerId = 2;
  LogicGameObject* gate = nullptr;
  for (LogicStaticObject& object : system.SortedStaticObjects)
    if (!gate && object.m_data == LogicDataTables::Instance->GetStargate()) gate = &object;
  // Ends the case here if the star has no gate, since the next line dereferences the pointer.
  REQUIRE(gate);
  gate->OwnerPlayerId = 1;
  GoToDefaultPositionAndZoomForCurrentSystem();
  ui.Run(120);
  CHECK(sees(ToWorld(gate->GetPosition())));
  CHECK(sees({}));
}

TEST_CASE("a ship that is chosen from the fleet's list stands in the middle, also when one looked from afar") {
  SampleStar star(SampleStar::RichHome);
  Interface ui;
  // Looks from afar first, so that focusing has to change the zoom as well as the position.
  star.SetZoom(SolarSystemCamera::MaxZoomFactor);
  star.Run(60);
  const LogicCapitalShip* docked = nullptr;
  for (const LogicCapitalShip& ship : star.System().SortedShips)
    if (ship.OwnerPlayerId == 1 && ship.DockedObjectID() != -1) docked = &ship;
  REQUIRE(docked);
  // FocusObject takes no argument and finds its target by this id, so the id must be set before.
  ui.Camera.FocusObjectId = docked->ObjectID;
  FocusObject();
  ui.Run(120);
  // The position is compared with the view that the camera itself computes for this zoom, as the
  // camera need not stand right at the ship's coordinates.
  const vec2 view = ui.Camera.FindViewOf(ToWorld(docked->GetPosition()), 0.07f);
  CHECK(Length(ui.Camera.GetCameraPosition() - view) < 0.1f);
}

TEST_CASE("a relay lists first what ends first, and offers another sector when it has the fragments") {
  SampleStar star(SampleStar::RichHome);
  Interface ui;
  LogicSolarSystem& system = star.System();
  const LogicSpaceBuildingData& kind = *LogicDataTables::Instance->GetShipmentRelay();
  LogicSpaceBuilding& relay = *system.GetOwnerPlayerBuilding(kind);
  auto& store = *relay.GetLogicComponent<LogicShipmentTeleportComponent>();
  std::string expected[3];
  for (size_t i = 0; i < 3; ++i) {
    LogicSector& sector = system.HexGrid.Sectors[i];
    sector.ShipmentTeleportTicksRemaining = i == 0 ? 700 : 600;
    // Sector 0 ends last with 700 and belongs at index 2. Sectors 1 and 2 tie with 600 and go to 0
    // and 1, so a tie must keep the order of the sectors.
    expected[(i + 2) % 3] = sector.CalculateDisplayName();
  }
  auto* const dialog = Make<ShipmentRelayDialog>(ui.Modal().Root);
  const auto offersSector = [&](int level, int fragments) {
    relay.m_upgradeLevel = level;
    store.NumFragmentsStored = fragments;
    dialog->Show(relay);
    return Find(dialog->Root, "relay-sector").Shown();
  };
  const int price = kind.TeleportShipmentActivationFragments[5];
  // The price at index 5 is met exactly, then missed by one. Levels 0 and -1 are refused even with
  // 1000 fragments. The inner parentheses are needed because doctest cannot take an expression
  // with && apart.
  CHECK((offersSector(5, price) && !offersSector(5, price - 1) && !offersSector(0, 1000) && !offersSector(-1, 1000)));
  std::vector<float> heights;
  for (const std::string& name : expected) heights.push_back(Find(dialog->Root, name).GetRect().lo.y);
  CHECK((heights[0] > heights[1] && heights[1] > heights[2]));
}

TEST_CASE("of all ships at the gate, as many battleships jump along as the red star takes") {
  SampleStar home(SampleStar::BusyHome);
  Interface ui;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const int gate = home.System().GetOwnerPlayerBuilding(*tables.GetRedStarScanner())->ObjectID;
  int numOthers = 0;
  const LogicCapitalShip* battleship = nullptr;  // the last of many
  for (LogicCapitalShip& ship : home.System().SortedShips) {
    if (ship.OwnerPlayerId != LocalPlayer()->Id) continue;
    // Docked at the scanner, the ships count as being at the gate; ships of other players stay
    // where they are and are not counted.
    ship.SetDockedObjectID(gate);
    if (ship.m_data == tables.GetBattleship()) battleship = &ship;
    else ++numOthers;
  }
  LogicStarManager& redStar = LocalPlayer()->RedStarManager;
  redStar.CurrentStarId = 2;
  redStar.CurrentStarLevel = 5;
  const int limit = LogicCommandActivateStargate::GetRedStarBSLimit(5);
  REQUIRE(limit > 1);
  auto* const dialog = ui.Modal().AddObject<JumpDialog>();
  dialog->Show(*battleship);
  for (int numSent = 0; numSent <= limit; ++numSent) {
    redStar.NumBattleshipsSent = uint8_t(numSent);
    ui.Run();
    // With a limit of 3, the battleships expected after 0, 1, 2 and 3 sent are 3, 2, 1 and 1. The
    // dialog is shown just once, so it must follow the changed number by itself.
    const int numJumping =
        numOthers + std::max(limit - numSent, 1);  // the one that he has chosen is refused with a word
    CHECK(Find(dialog->Root, Loc("TID_JUMP_DLG_INFO_ALL", numJumping)));
  }
}

TEST_CASE("who jumps to a white star is told how many ships he can still send there") {
  SampleStar home(SampleStar::BusyHome);
  Interface ui;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  LogicCapitalShip& ship = *home.System().SortedShips.All()[0];
  ship.SetDockedObjectID(home.System().GetOwnerPlayerBuilding(*tables.GetWhiteStarScanner())->ObjectID);
  LogicPlayerWhiteStarInfo& war = LocalPlayer()->WhiteStarInfo.emplace();
  war.StarID = 2;
  war.NextBsAllowedTimestamp = LogicTime::GetFutureTimestamp(60);  // the last one is just home again
  auto* const dialog = ui.Modal().AddObject<JumpDialog>();
  dialog->Show(ship);
  ui.Run();
  // No battleship is allowed before the timestamp has passed, hence 0, while the number of other
  // ships is still the full allowance.
  CHECK(Find(dialog->Root, Loc("TID_JUMP_DLG_WHITE_STAR", 0, Globals().WSMaxOtherPerPlayer)));
}

TEST_CASE("an artifact tells how long it takes to load, what is left of it, and then no more") {
  SampleStar star(SampleStar::RedStar);
  Interface ui;
  LogicCapitalShip* transport = nullptr;
  for (LogicCapitalShip& found : star.System().SortedShips)
    if (found.IsTransportFleet() && found.OwnerPlayerId == 1) transport = &found;
  REQUIRE(transport);
  LogicCapitalShip& ship = *transport;
  LogicStaticObject& dock = *ship.GetDockedObject();
  auto artifact = std::make_unique<LogicTransportItem>();
  artifact->Artifact = &LogicDataTables::Instance->m_lstArtifactData[4];
  // The reference stays valid through the moves below, since moving a unique_ptr leaves the item
  // itself in its place.
  LogicTransportItem& item = *artifact;
  dock.m_lstTradeJobs.push_back(std::move(artifact));
  auto* const dialog = Make<TradeDialog>(ui.Modal().Root);
  dialog->Show(dock, &ship);
  const auto shows = [&](int seconds) {
    ui.Run(2);
    const Widget time = Find(dialog->Root, Duration(seconds));
    return time && time.Shown();
  };
  const int total = item.Artifact->TimeToLoad;
  CHECK(shows(total));
  // The pointer is moved on board before its slot is popped; the other way round the artifact
  // would be destroyed with the slot.
  ship.AddTradeJob(std::move(dock.m_lstTradeJobs.back()));
  dock.m_lstTradeJobs.pop_back();
  item.LoadingTimerTicks = 65;
  CHECK((shows(7) && !shows(total)));
  item.LoadingTimerTicks = 0;
  CHECK((!shows(7) && !shows(total)));
}

TEST_CASE("all that a transport has loaded is in view") {
  for (const vec2 screen : {vec2{540, 960}, {1024, 600}}) {
    SampleStar star(SampleStar::RichHome);
    Interface ui(screen);
    LogicCapitalShip* transport = nullptr;
    for (LogicCapitalShip& ship : star.System().SortedShips)
      if (ship.IsTransportFleet() && ship.OwnerPlayerId == 1) transport = &ship;
    REQUIRE(transport);
    int used = 0, total = 0;
    // Raises the level until at least five jobs fit; the capacity comes back through the two
    // references.
    for (int level = 1; total < 5; ++level)
      transport->UpgradeToLevel(level), transport->GetTradeJobCapacity(used, total);
    for (int i = 0; i < 5; ++i) {
      auto shipment = std::make_unique<LogicTransportItem>();
      shipment->ShipmentUID = 1000 + i;
      transport->AddTradeJob(std::move(shipment));
    }
    auto* const dialog = ui.Layers.GetDialogLayer().AddObject<TradeDialog>();
    dialog->Show(*transport->GetDockedObject(), transport);
    ui.Run(30);
    // Climbs from a found shipment to the rows that hold it and on to the list around them. If the
    // list is at least as high as its rows, nothing has to be scrolled.
    const Widget lastLoaded = Find(dialog->Root, "shipment");
    const Widget rows = lastLoaded.Get()->Parent, list = rows.Get()->Parent;
    CHECK(rows.ItemCount() == 5);
    CHECK(list.GetRect().Size().y >= rows.GetRect().Size().y);
  }
}

TEST_CASE("the store fills a storage as far as there is room, and what finds none is pale") {
  SampleStar star(SampleStar::RichHome);
  Interface ui;
  LogicEconomyManager& economy = LocalPlayer()->EconomyManager;
  economy.MaxFuelStorage = 1000;
  const auto& rows = LogicDataTables::Instance->m_lstInAppPurchases;
  auto* const half = Make<StoreItem>(ui.Modal().Root, *std::ranges::find(rows, 50, &LogicIAPData::FuelFillPct));
  const auto shows = [&](int stored, std::string_view text) {
    economy.m_storedFuel = stored;
    ui.Run();
    return bool(Find(half->Root, text));
  };
  // Half of 1000 is 500, which fits into an empty storage. With 700 stored there is room for just
  // 300, so the item offers 300, or 30 percent.
  CHECK((shows(0, "+ 500") && shows(700, "+ 300") && shows(700, "9") && shows(700, Loc("TID_IAP_DIALOG_FILL_BY", 30)) &&
         half->Root.Get()->Alpha == 1));
  CHECK((shows(1000, Loc("TID_IAP_RESOURCE_FULL")) && half->Root.Get()->Alpha == 0.5f));
}

namespace {
class DockedDialog : public ModalDialogBase {
 public:
  N View() override { return Window("Test"); }
};
}  // namespace

TEST_CASE("only an artifact that is worth something can be salvaged") {
  SampleStar star(SampleStar::RichHome);
  Interface ui;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  LogicSpaceBuilding& station = *star.System().GetOwnerPlayerBuilding(*tables.GetResearchStation());
  auto& research = *station.GetLogicComponent<LogicResearchComponent>();
  // The artifacts are added in this order, so row 0 lands in slot 0 and row 4 in slot 1; the
  // latter alone is to offer salvage.
  for (const size_t row : {0, 4}) {
    LogicTransportItem artifact;
    artifact.Artifact = &tables.m_lstArtifactData[row];
    research.AddResearchItem(artifact);
  }
  for (const int slot : {0, 1}) {
    auto* const actions = Make<ArtifactActionsPopup>(ui.Modal().Root);
    actions->SetSlot({station.ObjectID, slot});
    CHECK(Find(actions->Root, "TID_RESEARCH_ITEM_RUSH"));
    CHECK(bool(Find(actions->Root, "TID_MODULE_SALVAGE")) == (slot == 1));
  }
}

TEST_CASE("a new module shows that its blueprints are there before the credits are, a known one only with them") {
  SampleStar star(SampleStar::RichHome);
  Interface ui;
  LogicHumanPlayer& player = *LocalPlayer();
  const LogicModuleData& module =
      *std::ranges::find(LogicDataTables::Instance->m_lstModuleData, "Barrage", &LogicModuleData::m_name);
  player.TechManager.ModuleUnderResearch = nullptr;
  player.EconomyManager.MaxBCStorage = module.UnlockPrice[1];
  auto* const tile = Make<ModuleBlueprintsItem>(ui.Modal().Root);
  tile->SetModule(module);
  const auto glows = [&](int level, int credits) {
    // Level -1 stands for a module not known yet, and level + 1 is the index of the next step:
    // UnlockBlueprints[0] for -1, [1] for 0. The blueprints are there in each call, so the level
    // and the credits decide.
    player.TechManager.m_moduleInfos[module.m_dataIndex] = {module.UnlockBlueprints[level + 1], level};
    player.EconomyManager.m_StoredBC = credits;
    ui.Run();
    return tile->Root.Get()->Tint == FindColour("green");
  };
  CHECK((glows(-1, 0) && !glows(0, 0) && glows(0, module.UnlockPrice[1])));
}

TEST_CASE("a docked dialog points at what it is about, as long as that is there and beside it") {
  SampleStar star(SampleStar::NewHome);
  Interface ui({1920, 1080});
  auto* const planet = ViewOf<ClientObject>(star.System().GetHomePlanet());
  auto* const dialog = ui.Layers.GetDialogLayer().AddObject<DockedDialog>();
  CreateHighlighter(dialog->Root, planet);
  // The second call for the same dialog and target must not add another highlighter.
  CreateHighlighter(dialog->Root, planet);
  CHECK(dialog->Root.ItemCount() == 3);  // head, content and one highlighter
  const Widget wedge = dialog->Root.Item(2);
  const auto isSeen = [&](vec2 centre) {
    ui.Camera.SetCameraPosition(centre, true);
    ui.Run(30);
    return wedge.Get()->Alpha > 0;
  };
  CHECK(isSeen(planet->GetWorldPosition()));
  CHECK(!isSeen(planet->GetWorldPosition() + vec2{2.4f, 0}));  // it lies under the dialog
  CHECK(isSeen(planet->GetWorldPosition()));
  // Drops the scene and the planet's view with it. From here on the case asks the wedge, which
  // belongs to the dialog, and leaves the planet pointer alone.
  star.Scene = nullptr;
  ui.Run();
  CHECK(wedge.Get()->Alpha == 0);
}
