#include "client/player/orders.h"

#include <doctest/doctest.h>

#include "client/dialogs/players/playerinfo.h"
#include "client/dialogs/production.h"
#include "client/dialogs/store/store.h"
#include "client/dialogs/trade/trade.h"
#include "client/hud/hud.h"
#include "client/player/queries.h"
#include "client/ui/texts.h"
#include "client/view/find.h"
#include "client/view/planet.h"
#include "client/view/sector.h"
#include "client/view/ship.h"
#include "client/view/touch/camera.h"
#include "client/view/touch/pickmode.h"
#include "client/view/touch/selection.h"
#include "logic/commands/cargo/shipments.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/planets.h"
#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/shipdata.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/client/playedclient.h"

static ClientCapitalShip* FindIdleShip() {
  for (const LogicCapitalShip& ship : CurrentSolarSystem()->SortedShips)
    if (ship.OwnerPlayerId == LocalPlayer()->Id && ship.DockedObjectID() != -1 && ship.IsTransportFleet())
      return ViewOf<ClientCapitalShip>(&ship);
  return nullptr;
}

TEST_CASE("a player sends a ship away, and takes the order back") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const ClientCapitalShip* const ship = FindIdleShip();
  REQUIRE(ship);
  LookAt(client, *ship, 0.25f);
  Selected().SetSingle(const_cast<ClientCapitalShip*>(ship));
  client.Run(0.5);
  const int hydrogen = LocalPlayer()->EconomyManager.GetStoredFuel();

  client.Tap(Loc("TID_OBJECT_ACTION_MOVE"));
  const Rect dock = ViewOf<ClientObject>(ship->Ship.GetDockedObject())->GetUnscaledBounds();
  for (int i = 0; i < 2; ++i) client.TapWorld({dock.hi.x * 1.1f - dock.lo.x * 0.1f, dock.Centre().y});
  client.Run(0.5);  // a double tap on nothing still shows more, and leaves the choice to him
  CHECK((PickMode::Instance->IsPicking(PickMode::StaticObject) && !ship->IsPreparingToDepart()));
  CHECK(SolarSystemCamera::Instance->GetZoomFactor() > 0.4f);
  const ClientPlanet* const target = FindClosestObject<ClientPlanet>(
      {}, false, [&](ClientPlanet& planet) { return planet.Object->ObjectID != ship->Ship.DockedObjectID(); });
  LookAt(client, *target, 0.5f);
  client.TapWorld(target->GetWorldPosition());
  client.RunUntil([&] { return LocalPlayer()->EconomyManager.GetStoredFuel() < hydrogen; });
  client.Tap(Loc("TID_OBJECT_ACTION_CANCEL_DEPARTURE"));
  client.RunUntil([&] { return LocalPlayer()->EconomyManager.GetStoredFuel() >= hydrogen; });
  CHECK(!ship->IsPreparingToDepart());
  CHECK(client.Shows(Loc("TID_OBJECT_ACTION_MOVE")));
}

TEST_CASE(
    "who is asked for a place chooses it himself: a second click counts for the button, and the map holds still") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const ClientCapitalShip* const ship = FindIdleShip();
  REQUIRE(ship);
  SolarSystemCamera& camera = *SolarSystemCamera::Instance.Get();
  LookAt(client, *ship, 0.5f);
  Selected().SetSingle(const_cast<ClientCapitalShip*>(ship));
  client.Run(0.5);

  camera.ShowEvent({20, 20}, 0.3f, 0.6f);
  client.Run(0.1);
  const vec2 button = ToPixels(client.FindShown(Loc("TID_OBJECT_ACTION_MOVE")).GetRect().Centre());
  client.Tap(Loc("TID_OBJECT_ACTION_MOVE"));
  const vec2 view = camera.GetCameraPosition();
  const float zoom = camera.GetZoomFactor();
  client.Run(0.15);
  client.Press(button);
  client.RunFrame();
  client.Release();
  client.Run(0.1);
  CHECK((PickMode::Instance->IsPicking(PickMode::StaticObject) && !ship->IsPreparingToDepart()));
  CHECK(!camera.ShowEvent({}, 0.3f, 0.6f));
  client.Run(0.6);
  CHECK((camera.GetCameraPosition() == view && camera.GetZoomFactor() == zoom));

  client.Press(button);  // now he has seen what lies there
  client.RunFrame();
  client.Release();
  client.Run(0.1);
  CHECK(!PickMode::Instance->IsInPlacementOrMovementMode());
}

TEST_CASE("of several orders that lack hydrogen, each pays for its own share in crystals") {
  struct Flight : LogicFuelCostCommand {
    int GetCommandType() const override { return 0; }
  } flight;
  PlayedHome home;
  PlayedClient& client = home.Client;
  const int stored = LocalPlayer()->EconomyManager.GetStoredFuel(), crystals = LocalPlayer()->GetPremiumCurrency();
  const auto getPrice = [](int hydrogen) { return Globals().GetNumPremiumCurrencyForFuel(hydrogen); };
  flight.m_fuelCost = stored + 100;
  for (int i = 0; i < 2; ++i)
    ConfirmFuelSpend(
        flight.m_fuelCost, [&] { CountOrder(flight); }, "");
  client.Run(0.5);
  CHECK(client.Shows(Amount(getPrice(100))));
  client.Tap("buy");
  client.Run(0.5);
  CHECK(client.Shows(Amount(getPrice(stored + 100))));  // the first one has used up what there was
  const int left = crystals - getPrice(100);
  CHECK(CheckForPremiumCurrencySpend(left));
  CHECK(!CheckForPremiumCurrencySpend(left + 1));
  OnBalancesTold();
}

TEST_CASE("who is asked for 10 crystals does not pay 11") {
  struct Wish : LogicPremiumCurrencyCostCommand {
    int GetCommandType() const override { return 0; }
  };
  PlayedHome home;
  PlayedClient& client = home.Client;
  int price = 10;
  const auto make = [&] {
    const auto wish = std::make_shared<Wish>();
    wish->m_premiumCurrencyCost = price;
    return wish;
  };
  PlaceOrder({.Make = make, .Question = "Now?", .AsksAlways = true});
  client.Run(0.5);
  REQUIRE(client.Shows("10"));
  price = 11;
  client.Tap("yes");
  client.Run(1);
  CHECK((client.Shows("Now?") && client.Shows("11")));
}

static ClientSector* FindSectorToExplore() {
  for (LogicSector& sector : CurrentSolarSystem()->HexGrid.Sectors)
    if (!sector.IsVisibleByPlayer(LocalPlayer()->Id) && sector.CanBeUnlocked(*CurrentSolarSystem(), LocalPlayer()->Id))
      return ViewOf<ClientSector>(&sector);
  return nullptr;
}

TEST_CASE("a player explores a sector, and has the scan finished for crystals") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  ClientSector* const sector = FindSectorToExplore();
  REQUIRE(sector);
  LookAt(client, *sector, 0.6f);
  Selected().SetSingle(sector);
  client.Run(0.5);
  const int credits = LocalPlayer()->EconomyManager.GetStoredBC(), crystals = LocalPlayer()->GetPremiumCurrency();
  client.Tap(Loc("TID_OBJ_ACTION_EXPLORE_SECTOR"));
  client.Run(0.5);
  if (client.Shows("yes")) client.Tap("yes");
  client.RunUntil([&] { return sector->GetScanner(); });
  client.Run(1);
  CHECK(LocalPlayer()->EconomyManager.GetStoredBC() < credits);
  client.Tap(Loc("TID_OBJ_ACTION_FINISH_NOW"));
  client.Run(0.5);
  if (client.Shows("yes")) client.Tap("yes");
  client.RunUntil([&] { return sector->Sector.IsVisibleByPlayer(LocalPlayer()->Id); });
  client.Run(1);
  CHECK(LocalPlayer()->GetPremiumCurrency() < crystals);
}

/// Gives a sector that two scanners reach then.
static const ClientSector* BuildSecondScanner(PlayedClient& client) {
  const LogicHexGridMap& grid = client.System().HexGrid;
  const LogicSpaceBuildingData& row = *LogicDataTables::Instance->GetShortRangeScanner();
  for (const LogicSector& sector : grid.Sectors) {
    if (sector.IsVisibleByPlayer(LocalPlayer()->Id) || !sector.CanBeUnlocked(client.System(), LocalPlayer()->Id))
      continue;
    for (const LogicSector* neighbour : grid.GetNeighbours(sector)) {
      const LogicVector2 middle = neighbour->GetCenterPosition(grid);
      for (int i = 0; i < 81; ++i)
        if (SendOrder(std::make_shared<LogicBuySpaceBuildingCommand>(
                *client.System().GetHomePlanet(), middle.x + (i % 9 - 4) * 600, middle.y + (i / 9 - 4) * 600, row)))
          return ViewOf<ClientSector>(&sector);
    }
  }
  return nullptr;
}

TEST_CASE("nobody pays two scanners for one sector") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const ClientSector& sector = *BuildSecondScanner(client);
  client.Run(1);
  for (const LogicStaticObject& object : client.System().SortedStaticObjects)
    if (const auto* scanner = dynamic_cast<const LogicSpaceBuilding*>(&object);
        scanner && scanner->IsUnderConstruction())
      SendOrder(std::make_shared<LogicSpeedUpConstructionCommand>(*scanner, LocalPlayer()->GetPremiumCurrency()));
  client.Run(1);
  const auto findIdle = [&] {
    return LogicUnlockSectorCommand::GetAvailableScannerToRevealSector(client.System(), LocalPlayer()->Id,
                                                                       sector.Sector);
  };
  SendOrder(std::make_shared<LogicUnlockSectorCommand>(sector.Sector, *findIdle()));
  client.RunUntil([&] { return sector.GetScanner(); });
  REQUIRE(findIdle());
  Selected().SetSingle(ViewOf<ClientObject>(findIdle()));
  client.Run(0.5);
  client.Tap(Loc("TID_OBJ_ACTION_EXPLORE_SECTOR"));
  LookAt(client, sector, 0.6f);
  client.TapWorld(sector.GetWorldPosition());
  client.Run(0.5);
  CHECK(client.Shows(Loc("TID_SECTOR_BEING_EXPLORED")));
}

/// Taps where a control stands as fast as a finger can, whatever comes there, until something has happened and a while
/// longer.
static void TapOn(PlayedClient& client, const Widget& control, const std::function<bool()>& hasHappened) {
  REQUIRE(control);
  const vec2 place = ToPixels(control.GetRect().Centre());
  const auto tap = [&] {
    client.Press(place);
    client.RunFrame();
    client.Release();
    client.Run(0.15);
  };
  for (int taps = 0; !hasHappened(); ++taps) {
    REQUIRE(taps < 100);
    tap();
  }
  for (int i = 0; i < 2; ++i) tap();
  client.Run(2);
}

static bool HasRoomForNewShipments(const LogicStaticObject& object) {
  LogicRefreshTradeJobsNowCommand order(object, *LocalPlayer());
  return int(object.m_lstTradeJobs.size()) + Globals().ManualShipmentRefreshPeriods <= object.GetMaxShipments() &&
         order.m_premiumCurrencyCost > 0 &&
         order.IsValidCommandForSolarSystem(*CurrentSolarSystem(), LocalPlayer()->Id);
}

TEST_CASE("who taps too often pays once, though until the fifth objective nobody asks him") {
  PlayedHome home(PlayedHome::WithObjectives);
  PlayedClient& client = home.Client;
  REQUIRE(LocalPlayer()->TutorialManager.IsAnyTutorialActive());
  const int crystals = LocalPlayer()->GetPremiumCurrency();
  const auto getPaid = [=] { return crystals - LocalPlayer()->GetPremiumCurrency(); };

  SUBCASE("for a scan, which then could be finished") {
    ClientSector* const sector = FindSectorToExplore();
    REQUIRE(sector);
    LookAt(client, *sector, 0.6f);
    Selected().SetSingle(sector);
    client.Run(0.2);  // he taps before he can have read it
    TapOn(client, client.FindShown(Loc("TID_OBJ_ACTION_EXPLORE_SECTOR")), [&] { return sector->GetScanner(); });
    CHECK((client.Shows(Loc("TID_OBJ_ACTION_FINISH_NOW")) && getPaid() == 0));
  }
  SUBCASE("for new shipments") {
    const LogicStaticObject* source = nullptr;
    for (const LogicStaticObject& object : client.System().SortedStaticObjects)
      if (HasRoomForNewShipments(object)) source = &object;
    REQUIRE(source);
    Open<TradeDialog>(*source, nullptr);
    client.Run(1);
    TapOn(client, client.FindShown("refresh"), [&] { return getPaid() > 0; });
    CHECK(getPaid() == LogicRefreshTradeJobsNowCommand(*source, *LocalPlayer()).m_premiumCurrencyCost);
  }
  SUBCASE("for what fills a storage") {
    client.Tap("store");
    client.Run(1);
    const Widget buy = Find(IAPDialog::Instance->Root, "buy");  // the first one: the next ones could come to its place
    const int price = std::stoi(std::string(buy.Item(2).GetText()));
    TapOn(client, buy, [&] { return getPaid() > 0; });
    CHECK(getPaid() == price);
  }
}

TEST_CASE("who lacks a credit is offered exactly one, for crystals") {
  PlayedHome home(PlayedHome::New);
  PlayedClient& client = home.Client;
  const int credits = LocalPlayer()->EconomyManager.GetStoredBC();
  int paid = 0;
  ConfirmBCSpend(
      credits, [&] { ++paid; }, "test");
  CHECK(paid == 1);
  ConfirmBCSpend(
      credits + 1, [&] { ++paid; }, "test");
  client.Run(0.5);
  CHECK(paid == 1);
  client.Tap("buy");
  CHECK(paid == 2);
}

TEST_CASE("a player reads what the next level of his planet brings, and orders it") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const LogicPlanet& planet = *client.System().GetHomePlanet();
  const int credits = LocalPlayer()->EconomyManager.GetStoredBC(), price = planet.GetNextUpgradeCost();
  Selected().SetSingle(ViewOf<ClientObject>(&planet));
  client.Run(0.5);
  client.Tap(Loc("TID_OBJECT_ACTION_UPGRADE"));
  client.Run(0.5);
  CHECK(client.Shows("7<color=#fee340ff> + 1</color> / 30"));
  client.Tap("spend");
  client.RunUntil([&] { return planet.m_ticksLeftToColonizeOrUpgrade > 0; });
  client.Run(1);
  CHECK(LocalPlayer()->EconomyManager.GetStoredBC() == credits - price);
  CHECK(client.Shows(Loc("TID_OBJ_ACTION_FINISH_NOW")));
}

TEST_CASE("a planet that is being colonised is not offered again, for the price of the next one") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const auto* const planet = FindClosestObject<ClientPlanet>(
      {}, false, [](ClientPlanet& candidate) { return candidate.Planet.OwnerPlayerId == 0; });
  REQUIRE(planet);
  Selected().SetSingle(const_cast<ClientPlanet*>(planet));
  client.Run(0.5);
  client.Tap(Loc("TID_OBJECT_ACTION_COLONIZE"));
  client.RunFrame();
  if (client.Shows("yes")) client.Tap("yes");
  bool isOffered = false;
  client.RunUntil([&] {
    isOffered |= client.Shows(Amount(LocalPlayer()->EconomyManager.GetNextPlanetColonizeCost()));
    return planet->Planet.m_ticksLeftToColonizeOrUpgrade >= 0;
  });
  CHECK(!isOffered);
}

TEST_CASE("a player upgrades the design of his battleships, and the one he has is raised as well") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const LogicCapitalShipData& design = *LogicDataTables::Instance->GetBattleship();
  const LogicCapitalShip* battleship = nullptr;
  for (const LogicCapitalShip& ship : client.System().SortedShips)
    if (ship.m_data == &design) battleship = &ship;
  REQUIRE(battleship);
  const int level = battleship->ShipUpgradeLevel, credits = LocalPlayer()->EconomyManager.GetStoredBC();
  REQUIRE(LocalPlayer()->TechManager.GetShipUnlockedLevel(design) == level);
  const auto* const shipyard = client.System().GetOwnerPlayerBuilding(*LogicDataTables::Instance->GetShipyard());
  Selected().SetSingle(ViewOf<ClientObject>(shipyard));
  client.Run(0.5);
  client.Tap(Loc("TID_OBJECT_ACTION_PRODUCTION"));
  client.Run(0.5);
  const Widget build = ProductionDialog::Instance->ScrollToAndReturnButton(design);
  client.Tap(Find(build.Get()->Parent, "upgrade"));
  client.Run(0.5);
  client.Tap("spend");
  client.RunUntil([] { return LocalPlayer()->TechManager.IsShipDesignUpgradeInProgress(); });
  client.Run(0.5);
  CHECK(LocalPlayer()->EconomyManager.GetStoredBC() == credits - design.DesignUpgradeCost[level + 1]);
  client.Tap("finish");
  client.Run(0.5);
  if (client.Shows("yes")) client.Tap("yes");
  client.RunUntil([&] { return battleship->ShipUpgradeLevel == level + 1; });
  client.Run(0.5);
  CHECK(!ProductionDialog::Instance);
}

TEST_CASE("a player builds a station where there is room for it") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  const LogicPlanet& planet = *client.System().GetHomePlanet();
  const auto& kinds = LogicDataTables::Instance->m_lstSpaceBuildingData;
  const LogicSpaceBuildingData& kind = *std::ranges::find(kinds, "TradingStation", &LogicSpaceBuildingData::m_name);
  const auto count = [&] { return client.System().GetNumBuildingsBuiltForPlayer(kind, LocalPlayer()->Id); };
  const int before = count();
  Selected().SetSingle(ViewOf<ClientObject>(&planet));
  client.Run(0.5);
  client.Tap(Loc("TID_OBJECT_ACTION_PRODUCTION"));
  client.Run(0.5);
  client.Tap("TradingStation");
  client.Run(0.5);

  client.TapWorld(ToWorld(planet.GetPosition()));
  client.Run(0.5);
  CHECK((PickMode::Instance->IsInPlacementOrMovementMode() && count() == before));  // on a planet there is no room

  const vec2 place = ToWorld(FindPlaceFor(kind, planet).value());
  SolarSystemCamera::Instance->SetCameraPosition(place, false);
  client.Run(0.5);
  client.TapWorld(place);
  client.RunUntil([&] { return count() == before + 1; });
  CHECK(!PickMode::Instance->IsInPlacementOrMovementMode());
}

static void DeliverShipment(PlayedClient& client) {
  ClientCapitalShip* const transport = FindIdleShip();
  REQUIRE(transport);
  const LogicStaticObject& dock = *client.System().GetStaticObjectByObjectId(transport->Ship.DockedObjectID());
  REQUIRE(!dock.m_lstTradeJobs.empty());
  const LogicTransportItem job = *dock.m_lstTradeJobs[0];
  const ClientObject* const destination =
      ViewOf<ClientObject>(client.System().GetStaticObjectByObjectId(job.ShipmentDestinationObjectId));

  Selected().SetSingle(transport);
  client.Run(0.5);
  client.Tap(Loc("TID_OBJECT_ACTION_TRADE_JOBS"));
  client.Run(0.5);
  client.Tap(Amount(job.ShipmentReward));
  int used = 0, total = 0;
  transport->Ship.GetTradeJobCapacity(used, total);
  CHECK(client.Shows(Loc("TID_TRADE_DLG_USED_STORAGE", 1, total)));  // at once
  client.RunUntil([&] { return transport->Ship.m_lstCarriedJobs.size() == 1; });
  client.Press(Key::Escape);
  client.Run(0.5);

  const int credits = LocalPlayer()->EconomyManager.GetStoredBC();
  client.Tap(Loc("TID_OBJECT_ACTION_MOVE"));
  LookAt(client, *destination, 0.2f);
  client.TapWorld(destination->GetWorldPosition());
  client.Run(0.5);
  client.Tap(Loc("TID_OBJECT_ACTION_FORCE_DEPARTURE"));
  client.Tap("info");
  client.Run(0.5);
  CHECK(client.Shows(Loc("TID_FLEET_SHIPMENT_TITLE")));
  client.RunUntil([&] { return LocalPlayer()->EconomyManager.GetStoredBC() > credits; });
  client.RunUntil([&] { return transport->Ship.m_lstCarriedJobs.empty(); });
  client.Run(1);
  CHECK(!client.Shows(Loc("TID_FLEET_SHIPMENT_TITLE")));
  client.Press(Key::Escape);
  client.Run(0.5);
  CHECK(transport->Ship.DockedObjectID() == job.ShipmentDestinationObjectId);
}

TEST_CASE("the next achievement to claim comes to where the thumb has claimed the last one") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  LocalPlayer()->GoalManager.Slots.clear();
  client.Tap("player-info");  // a player without objectives comes for them
  client.Run(1);
  const auto findFirst = [] {
    return ToPixels(PlayerInfoDialog::Instance->Achievements->GetFirstClaimButton().GetRect().Centre());
  };
  client.Scroll(findFirst(), 1);
  const vec2 thumb = findFirst();
  for (int claim = 0; claim < 5; ++claim) {
    const int crystals = LocalPlayer()->GetPremiumCurrency();
    client.Press(thumb);
    client.RunFrame();
    client.Release();
    client.Run(1);
    CAPTURE(claim);
    CHECK(LocalPlayer()->GetPremiumCurrency() > crystals);
  }
}

TEST_CASE("a player is paid for an objective, and for a shipment, which counts for the next one") {
  PlayedHome home(PlayedHome::WithObjectives);
  PlayedClient& client = home.Client;
  const int credits = LocalPlayer()->EconomyManager.GetStoredBC();
  const LogicPlayerGoal goal = *LocalPlayer()->GoalManager.Slots.at(0).Goal;
  client.Tap("player-info");
  client.Run(0.5);
  client.Tap(Loc("TID_UI_CLAIM"));
  client.RunUntil([&] { return client.Shows("0 / 10"); });
  CHECK(!client.Shows(Loc("TID_UI_CLAIM")));
  CHECK(LocalPlayer()->EconomyManager.GetStoredBC() == credits + goal.CreditsReward);
  client.Press(Key::Escape);
  client.Run(0.5);

  DeliverShipment(client);
  client.Tap("player-info");
  client.Run(0.5);
  CHECK(client.Shows("1 / 10"));
}

TEST_CASE("the store gives crystals for a month, and fills a storage for some of them") {
  PlayedHome home;
  PlayedClient& client = home.Client;
  client.Tap("store");
  client.Run(0.5);
  client.Tap("take");
  client.RunUntil([] { return LocalPlayer()->BoosterPackExpireTime > 0; });
  client.Run(0.5);
  CHECK(!client.Shows("take"));

  client.Tap("store");
  client.Run(0.5);
  CHECK(!client.Shows("take"));
  const int before = LocalPlayer()->EconomyManager.GetStoredBC(), crystals = LocalPlayer()->GetPremiumCurrency();
  client.Tap("buy");  // the last one fills all
  client.RunUntil([&] { return LocalPlayer()->EconomyManager.GetStoredBC() > before; });
  CHECK(LocalPlayer()->GetPremiumCurrency() < crystals);
  client.Run(0.1);
  CHECK((client.Shows(Loc("TID_IAP_RESOURCE_FULL")) && !client.Shows("+ 0")));
}
