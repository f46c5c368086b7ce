/*
 * Checks the reason that an order gives when it may not be carried out. A case gets a fresh World,
 * spoils one thing in it and prepares one order, and Check asks first the player's side and then
 * the star's and compares the answer with the expected text. Building sites are tried more
 * directly, through the static location checks and a changed copy of the shipyard's row. Valid
 * cases stand beside the refusals, to show that the order would pass without the spoiled thing.
 * Preparations often depend on their order, since prices are reckoned and modules are looked up
 * when the order is made.
 */
#include "logic/commands/commands.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/lanes/warplanecomponent.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/ships/homestar.h"

using Order = std::unique_ptr<LogicCommand>;

namespace {
/// A home with room for everything, and orders with their true prices.
struct World : HomeStar {
  LogicHumanPlayer Player;
  // Members are set up in the order of their declaration: the grid of HomeStar exists already, and
  // the ships below need Base to be there. Base stands in the middle of sector (1, 0) and Far in
  // the middle of (2, 0).
  LogicPlanet &Base = AddPlanet(At(1, 0)), &Far = AddPlanet(At(2, 0));
  LogicCapitalShip &Transport = Fit("Transport"), &Battleship = Fit("Battleship"), &Miner = Fit("Miner");

  World() {
    Player.Id = Owner;
    Player.HomeSolarSystemId = SolarSystemID;
    Player.EconomyManager.LoadDefault();
    Player.EconomyManager.SetBCIncomeForSolarSystem(SolarSystemID, 0, 1000000000, 0, 1000000000, 0, 0);
    for (const LogicModuleData& module : Tables().m_lstModuleData)
      Player.TechManager.m_moduleInfos[module.m_dataIndex] = {};
    // Drawn from the player once his economy and modules are set. Jumps are refused when this
    // entry is missing.
    m_lstAllPlayersInThisSystem[Owner] = std::make_unique<LogicPlayerInfo>(Player.CreateNewPlayerInfo());
    // High enough for the buildings in these tests; with level 0 the shipyard is still locked.
    Base.m_upgradeLevel = 20;
    // Cases hide single sectors again by changing ExploredByPlayers, so this has to be done before
    // they start.
    HexGrid.ForceEverythingVisible();
  }
  // The sector has to exist in the grid. The offset counts from its middle, so At(1, 0, {3000, 0})
  // lies 3000 beside Base.
  LogicVector2 At(int q, int r, LogicVector2 offset = {}) const {
    return HexGrid.GetSector(q, r)->GetCenterPosition(HexGrid) + offset;
  }
  LogicCapitalShip& Fit(const char* kind) {
    LogicCapitalShip& ship = AddShip(kind, Base);
    // Levels count from 0, so a ship with 6 of them is raised to level 5.
    ship.UpgradeToLevel(ship.GetCapitalShipData()->m_levels - 1);
    return ship;
  }
  LogicSpaceBuilding& Build(const LogicSpaceBuildingData* row, LogicVector2 position, bool isFinished = true) {
    auto made = std::make_unique<LogicSpaceBuilding>(*row, true);
    made->m_position = position;
    made->OwnerPlayerId = Owner;
    LogicSpaceBuilding& building = AddStaticObject(std::move(made));
    // Construction runs through the usual start and finish, so that an unfinished building is in
    // the same state as one under construction in play.
    building.StartConstructionOrUpgradeToNextLevel();
    if (isFinished) building.FinishConstructionNow();
    return building;
  }
  // Puts an item at the end of a list of jobs, of a planet or a ship. Its id is the new length of
  // the list, so the first gets 1; ids are unique within one list as long as nothing is taken out,
  // but not between two lists. With -1 it is plain cargo without an artifact.
  LogicTransportItem& AddItem(auto& items, int artifact = -1) {
    auto item = std::make_unique<LogicTransportItem>();
    item->ShipmentUID = int(items.size()) + 1;
    if (artifact != -1) item->Artifact = &Tables().m_lstArtifactData[size_t(artifact)];
    return *items.emplace_back(std::move(item));
  }
  LogicModule& AddModule(LogicCapitalShip& ship, const char* name) const {
    const LogicModuleData& row = *Tables().GetModuleByName(name);
    ship.AddModule(row, 0, ship.GetModuleInstallSlot(row.m_dataIndex), true);
    // The module is looked up again after fitting, so the caller can set its timers; the ship must
    // have room for it.
    return *ship.FindModule(row.m_dataIndex);
  }
  // The price is reckoned for the Transport as it is now, from the end of its route. A case that
  // wants a wrong price has to change the ship after this call, one that wants a right price
  // before it.
  Order Move(const LogicStaticObject& target) const {
    int price = 0;
    LogicSetStaticObjectWaypointCommand::GetFuelCost_FromEndOfRouteToNewWaypoint(Transport, target, 0, price);
    return std::make_unique<LogicSetStaticObjectWaypointCommand>(Transport, target, price);
  }
  Order Activate(LogicCapitalShip& ship, const char* name, const LogicGameObject* target = nullptr) const {
    const LogicModule* module = ship.FindModule(Tables().GetModuleByName(name)->m_dataIndex);
    // A module that the case has fitted before is used as it is, with its timers; otherwise one is
    // fitted now.
    return std::make_unique<LogicCommandActivateModule>(ship, module ? *module : AddModule(ship, name), target);
  }
  // Names the first slot of the module's type, whether it is taken or not, so that a second
  // installation can be tried. The ship must have such a slot, as the search ends only there.
  Order Install(LogicCapitalShip& ship, const char* name) const {
    const LogicModuleData& row = *Tables().GetModuleByName(name);
    int slot = 0;
    while (ship.ModuleSlots[size_t(slot)].SlotType != row.SlotType) ++slot;
    return std::make_unique<LogicInstallModuleCommand>(ship, &row, slot, 0);
  }
  Order Load(const LogicTransportItem& item) const {
    return std::make_unique<LogicLoadJobOnFleetCommand>(Transport, Base, item);
  }
  Order Refresh() const { return std::make_unique<LogicRefreshTradeJobsNowCommand>(Base, Player); }
  Order Unload(const LogicTransportItem& item) const {
    return std::make_unique<LogicUnloadJobFromFleetCommand>(Transport, Base, item);
  }
};

struct Case {
  const char* Reason;
  // A plain function pointer, so the lambdas in the lists capture nothing, and the helpers they
  // share within a test are static.
  Order (*Prepare)(World&);
};
}  // namespace

// The first marks an order that passes and is no text of the game; the second stands for a refusal
// that gives no reason.
static constexpr const char *c_valid = "valid", *c_silent = "";

// Runs the cases one by one, each in a World of its own, so that what one spoils does not reach
// the next.
static void Check(std::initializer_list<Case> cases) {
  int number = 0;
  for (const Case& c : cases) {
    World world;
    const Order order = c.Prepare(world);
    order->m_playerId = HomeStar::Owner;
    // The star is asked only if the player's side agrees, so the reason comes from the first of
    // the two that refuses.
    const bool isValid =
        order->IsValidCommandForPlayer(world.Player) && order->IsValidCommandForSolarSystem(world, HomeStar::Owner);
    // Counts from 0, so a failure reported with number 3 is the fourth entry of the list.
    CAPTURE(number);
    // Compared as strings, because the two texts are different pointers even when they read the
    // same.
    CHECK((isValid ? c_valid : order->ErrorTID) == std::string(c.Reason));
    ++number;
  }
}

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

TEST_CASE("a ship that cannot go tells why") {
  Check({{c_valid, [](World& w) { return w.Move(w.Far); }},
         {c_silent, [](World& w) { return w.Move(w.Base); }},  // there it is
         {"TID_CMD_FAIL_CANNOT_MOVE_TO_STAR", [](World& w) { return w.Move(*w.m_star); }},
         {c_silent,
          [](World& w) {
            // The route already ends at Far when the order is made, so there is nothing to add.
            w.Transport.TravelTo(w.Far);
            return w.Move(w.Far);
          }},
         {c_silent,
          [](World& w) {
            // Made first, so that it keeps the price of the fully raised ship while the check
            // reckons with level 0.
            auto order = w.Move(w.Far);
            w.Transport.ShipUpgradeLevel = 0;  // has another price
            return order;
          }},
         {c_silent,
          [](World& w) {  // by a way that ends elsewhere
            auto order = w.Move(w.Far);
            static_cast<LogicSetStaticObjectWaypointCommand&>(*order).compositeWaypoints = {w.m_star->ObjectID};
            return order;
          }},
         {"TID_CMD_FAIL_CANTMOVE_BOND",
          [](World& w) {
            w.Transport.GetWaypointTravelComponent()->PulledByObjectId = w.Battleship.ObjectID;
            return w.Move(w.Far);
          }},
         {"TID_CANNOT_MOVE_SHIPS_UNDER_UPGRADE",
          [](World& w) {
            // A module with install time left counts as an upgrade in progress and holds the ship.
            w.AddModule(w.Transport, "Rush").TimeToInstallTicks = 5;
            return w.Move(w.Far);
          }},
         {"TID_CMD_CANT_SEND_SHIP_OUTSIDE_FOW",
          [](World& w) {
            // Only the sector of the target is hidden; the ship's own stays visible.
            w.HexGrid.GetSector(2, 0)->ExploredByPlayers.clear();
            return w.Move(w.Far);
          }},
         {"TID_CMD_ROUTE_EMPTY_SECTOR", [](World& w) {
            // The target stays visible here, and it is the way there that is refused. The changed
            // sector is the one where the ship sets out.
            w.HexGrid.GetSector(1, 0)->ExploredByPlayers = {HomeStar::Owner};
            return w.Move(w.AddPlanet(w.At(-1, 0)));
          }}});
}

// The order names two ships or three. Cut to two the list holds the Transport and the Miner and
// passes; with the third entry the Transport appears twice and the order is refused.
TEST_CASE("a ship jumps once, however often an order names it") {
  static const auto c_jump = [](World& w, size_t numNamed) -> Order {
    constexpr int64_t redStar = 1001;
    std::vector<LogicCapitalShip*> ships{&w.Transport, &w.Miner, &w.Transport};
    ships.resize(numNamed);
    const LogicSpaceBuilding& scanner = w.Build(Tables().GetRedStarScanner(), w.At(2, 0, {3000, 0}));
    // Ships have to be docked at the scanner to jump; docking the Transport a second time changes
    // nothing.
    for (LogicCapitalShip* ship : ships) ship->SetDockedObjectID(scanner.ObjectID);
    // The order's target has to be the star that the player has open, or the valid case would be
    // refused as well.
    w.Player.RedStarManager.CurrentStarId = redStar;
    return std::make_unique<LogicCommandActivateStargate>(ships, false, redStar, true, false, scanner);
  };
  Check({{c_valid, [](World& w) { return c_jump(w, 2); }}, {c_silent, [](World& w) { return c_jump(w, 3); }}});
}

TEST_CASE("a building that cannot stand somewhere tells why") {
  struct Site {
    const char* Reason;
    LogicVector2 Offset;  // from the middle of the sector
    // May change the world, the row or both, and runs before the place is tested; null leaves
    // everything as it is.
    void (*Prepare)(World&, LogicSpaceBuildingData&) = nullptr;
    // The sector of Base, unless a site names another.
    int Q = 1, R = 0;
  };
  const auto check = [](std::initializer_list<Site> sites, auto find) {
    int number = 0;
    for (const Site& site : sites) {
      // A copy, so that a site can change the rules without touching the tables that all tests
      // share. It is declared before the world and thus outlives it, which matters because
      // buildings in the world may point to it.
      LogicSpaceBuildingData row = *Tables().GetShipyard();
      World world;
      if (site.Prepare) site.Prepare(world, row);
      const LogicVector2 place = world.At(site.Q, site.R, site.Offset);
      std::string reason;
      const bool isValid = find(world, row, place, reason);
      CAPTURE(number);
      CHECK((isValid ? c_valid : reason) == std::string(site.Reason));
      ++number;
    }
  };
  using Row = LogicSpaceBuildingData;
  const LogicVector2 free{3000, 0};
  // Buying is tried from Base in sector (1, 0). The sector (2, 0) next to it is near enough, while
  // (-1, 0), two away, is too far; with RequiredSectorDistance 0 only the builder's own sector
  // will do, so (2, 0) is refused too. The star is in (0, 0): an ordinary building is refused
  // there, and one that requires the star's sector is refused anywhere else, or when it is only
  // 500 from the middle. Beside a planet 3000 is far enough and 900 is not.
  check({{c_valid, free},
         {"TID_HUD_PLACE_LOCATION_INVALID_TOO_FAR", {1000000, 0}},
         {"TID_HUD_PLACE_LOCATION_INVALID_NOT_VISIBLE", free,
          [](World& w, Row&) { w.HexGrid.GetSector(1, 0)->ExploredByPlayers.clear(); }},
         {"TID_HUD_PLACE_LOCATION_INVALID_SUN", free, nullptr, 0, 0},
         {"TID_HUD_PLACE_LOCATION_INVALID_NO_SUN", free, [](World&, Row& row) { row.RequiresStarSector = true; }},
         {"TID_HUD_PLACE_LOCATION_INVALID_TOO_CLOSE_STAR",
          {500, 0},
          [](World&, Row& row) { row.RequiresStarSector = true; },
          0,
          0},
         {"TID_HUD_PLACE_LOCATION_INVALID_SECTOR_ALREADY_HAS_BUILDING", free,
          [](World& w, Row& row) {
            // The standing yard is given the copied row as well, so that it counts as the same
            // kind of building as the one to be placed.
            w.Build(Tables().GetShipyard(), w.At(1, 0, {-3000, 0})).m_data = &row;
          }},
         {"TID_HUD_PLACE_LOCATION_INVALID_MUST_BE_EMPTY_SECTOR", free,
          [](World&, Row& row) { row.RequiresEmptySector = true; }},
         {"TID_HUD_PLACE_LOCATION_INVALID_MUST_BE_BUILDER_SECTOR", free,
          [](World&, Row& row) { row.RequiredSectorDistance = 0; }, 2, 0},
         {c_valid, free, nullptr, 2, 0},
         {"TID_HUD_PLACE_LOCATION_INVALID_MUST_BE_CLOSER_TO_BUILDER", free, nullptr, -1, 0},
         {"TID_HUD_PLACE_LOCATION_INVALID_KORVATH", free,
          [](World& w, Row&) { w.AddShip("KorvathSentinel", w.Base, 0); }},
         {"TID_HUD_PLACE_LOCATION_INVALID_NO_NEED_FOR_SRS", free, [](World&, Row& row) { row.SectorUnlockCost = 100; }},
         {"TID_HUD_PLACE_LOCATION_INVALID_TOO_CLOSE", {900, 0}},
         {"TID_HUD_PLACE_LOCATION_INVALID_SECTOR_EDGE", {0, 6700}}},
        [](World& w, const Row& row, LogicVector2 place, std::string& reason) {
          return LogicBuySpaceBuildingCommand::IsValidBuildingLocation(row, w.Base, place.x, place.y, w,
                                                                       HomeStar::Owner, reason);
        });
  // Moving has rules of its own: the place at 6700, which is refused as too near the edge when
  // buying, is allowed here, and the neighbouring sector is open unless the row ties the building
  // to its own.
  check(
      {{c_valid, free, nullptr, 2, 0},
       {c_valid, {0, 6700}},  // only one of its docks has to lie in the sector
       {"TID_HUD_PLACE_LOCATION_INVALID_TOO_CLOSE_STAR", {500, 0}, nullptr, 0, 0},
       {"TID_HUD_PLACE_LOCATION_INVALID_SUN", free, nullptr, 0, 0},
       {"TID_HUD_MOVE_LOCATION_INVALID_KORVATH", free, [](World& w, Row&) { w.AddShip("KorvathSentinel", w.Base, 0); }},
       {"TID_HUD_MUST_MOVE_TO_SAME_SECTOR", free, [](World&, Row& row) { row.AllowMoveInSameSectorOnly = true; }, 2, 0},
       {"TID_HUD_PLACE_LOCATION_INVALID_MUST_BE_EMPTY_SECTOR", free,
        [](World&, Row& row) { row.RequiresEmptySector = true; }, 2, 0},
       {"TID_HUD_PLACE_LOCATION_INVALID_TOO_CLOSE", {900, 0}}},
      [](World& w, const Row& row, LogicVector2 place, std::string& reason) {
        // The yard stands on the other side of Base, 6000 from the free place, so that it is not
        // in its own way.
        LogicSpaceBuilding& building = w.Build(Tables().GetShipyard(), w.At(1, 0, {-3000, 0}));
        // Exchanged only after the yard is built, so that the changed rules are applied to the
        // move and not to its construction.
        building.m_data = &row;
        return LogicCommandMoveBuilding::IsValidBuildingMoveLocation(building, place.x, place.y, HomeStar::Owner,
                                                                     reason);
      });
}

TEST_CASE("a building that cannot be bought, linked or raised tells why") {
  // Orders a building beside Base. The second place matters for warp lane hubs, which are bought
  // in pairs; for others it stays at zero.
  static const auto c_buy = [](World& w, const LogicSpaceBuildingData* row, LogicVector2 second = {}) {
    const LogicVector2 place = w.At(1, 0, {3000, 0});
    auto order = std::make_unique<LogicBuySpaceBuildingCommand>(w.Base, place.x, place.y, *row);
    order->m_secondX = second.x, order->m_secondY = second.y;
    return order;
  };
  // Sets up two hubs in neighbouring sectors and orders a lane between them. The flags spoil one
  // thing each: the hub is linked to itself, or the second hub is left under construction.
  static const auto c_link = [](World& w, bool toItself = false, bool isFinished = true) {
    const LogicSpaceBuilding& hub = w.Build(Tables().GetWarpLaneHub(), w.At(1, 0, {3000, 0}));
    const LogicSpaceBuilding& other = w.Build(Tables().GetWarpLaneHub(), w.At(2, 0, {3000, 0}), isFinished);
    return std::make_unique<LogicCommandLinkWarpGateHubs>(hub, toItself ? hub : other);
  };
  Check({{c_valid, [](World& w) -> Order { return c_buy(w, Tables().GetShipyard()); }},
         {"TID_CMD_BUILDING_LIMIT_REACHED",
          [](World& w) -> Order {
            // Stands in another sector, so that the limit on the number is met and not the rule
            // against two in one sector.
            w.Build(Tables().GetShipyard(), w.At(2, 0, {3000, 0}));
            return c_buy(w, Tables().GetShipyard());
          }},
         {"TID_PRODUCTION_BUILDING_LOCKED",
          [](World& w) -> Order {
            w.Base.m_upgradeLevel = 0;
            return c_buy(w, Tables().GetShipyard());
          }},
         {c_silent,
          [](World& w) -> Order {
            auto order = c_buy(w, Tables().GetShipyard());
            // One credit less than the true price is enough to have the order refused, without a
            // reason.
            --order->m_creditCost;
            return order;
          }},
         {"TID_HUD_PLACE_LOCATION_INVALID_SECOND_OBJECT_MUST_BE_FURTHER_FROM_FIRST",
          [](World& w) -> Order {
            // The first hub goes to {3000, 0} in this sector, so the two would be 999 apart, just
            // below the least distance.
            return c_buy(w, Tables().GetWarpLaneHub(), w.At(1, 0, {3000, 999}));
          }},
         {"TID_HUD_PLACE_LOCATION_INVALID_SECTOR_ALREADY_HAS_BUILDING",
          [](World& w) -> Order {
            // At 1000 the distance is enough, and the order gets as far as the next rule: both
            // hubs would lie in one sector.
            return c_buy(w, Tables().GetWarpLaneHub(), w.At(1, 0, {3000, 1000}));
          }},
         {c_valid,
          [](World& w) -> Order {
            return c_buy(w, Tables().GetWarpLaneHub(), w.At(2, 0, {3000, 0}));
          }},

         {c_valid, [](World& w) -> Order { return c_link(w); }},
         {"TID_HUD_CANNOT_LINK_WARP_LANE_TO_THIS_OBJECT", [](World& w) -> Order { return c_link(w, true); }},
         {"TID_CANNOT_LINK_WARP_LANE_UNTIL_CONSTRUCTION_IS_DONE",
          [](World& w) -> Order { return c_link(w, false, false); }},
         {"TID_CANNOT_LINK_WARP_LANE_ALREADY_ACTIVE",
          [](World& w) -> Order {
            auto order = c_link(w);
            // Run once for real, so that the lane is active when the same order is checked again.
            order->ExecuteForSolarSystem(w);
            return order;
          }},
         {"TID_CANNOT_MOVE_ACTIVE_WARP_HUB",
          [](World& w) -> Order {
            const auto lane = c_link(w);
            lane->ExecuteForSolarSystem(w);
            // The order knows its hubs by id only, so the hub is fetched back from the star.
            const auto* hub = static_cast<LogicSpaceBuilding*>(w.GetStaticObjectByObjectId(lane->m_sourceObjectId));
            return std::make_unique<LogicCommandMoveBuilding>(*hub, w.At(1, 0, {-3000, 0}));
          }},
         {"TID_CMD_ROUTE_EMPTY_SECTOR",
          [](World& w) -> Order {
            // Changes the sector of the second hub, so that the lane between the two is refused
            // for its route.
            w.HexGrid.GetSector(2, 0)->ExploredByPlayers = {HomeStar::Owner};
            return c_link(w);
          }},

         {c_valid,
          [](World& w) -> Order {
            const LogicSpaceBuilding& yard = w.Build(Tables().GetShipyard(), w.At(1, 0, {3000, 0}));
            return std::make_unique<LogicUpgradeBuildingCommand>(yard, yard.GetUpgradeCost());
          }},
         {c_silent, [](World& w) -> Order {
            // Left unfinished: a building under construction cannot be raised, even at the right
            // price.
            const LogicSpaceBuilding& yard = w.Build(Tables().GetShipyard(), w.At(1, 0, {3000, 0}), false);
            return std::make_unique<LogicUpgradeBuildingCommand>(yard, yard.GetUpgradeCost());
          }}});
}

TEST_CASE("a planet or sector that cannot be won or raised tells why") {
  // The planet and the order are the same in both cases; only a ship docked at the planet makes
  // the difference.
  static const auto c_colonize = [](World& w, bool withShip) -> Order {
    const LogicPlanet& planet = w.AddPlanet(w.At(2, 0, {3000, 0}), 0);
    if (withShip) w.AddShip("Transport", w.Far).SetDockedObjectID(planet.ObjectID);
    return std::make_unique<LogicColonizePlanetCommand>(planet, w.Player);
  };
  // Takes the price of the next level at the time of the call, so cases change the planet's level
  // before it.
  static const auto c_upgrade = [](const LogicPlanet& planet) {
    return std::make_unique<LogicUpgradePlanetCommand>(planet, planet.GetNextUpgradeCost());
  };
  // Hides sector (2, 0) and sets up two scanners, of level 2 in (1, 0) and of level 1 in (2, -1),
  // then orders the unlocking through the one with the named level. That has to be 1 or 2, as no
  // other is built.
  static const auto c_reveal = [](World& w, int namedLevel) -> Order {
    for (int q : {-2, -1, 0, 1}) w.HexGrid.GetSector(q, 0)->SectorDataIndex = 0;
    w.HexGrid.GetSector(2, 0)->ExploredByPlayers.clear();
    const LogicSpaceBuilding* named = nullptr;
    // Level 2 is built first, so the scanner that is accepted is not simply the first one in the
    // star.
    for (int level : {2, 1}) {
      LogicSpaceBuilding& scanner =
          w.Build(Tables().GetShortRangeScanner(), w.At(level == 2 ? 1 : 2, level == 2 ? 0 : -1, {3000, 0}));
      scanner.m_upgradeLevel = level;
      if (level == namedLevel) named = &scanner;
    }
    return std::make_unique<LogicUnlockSectorCommand>(*w.HexGrid.GetSector(2, 0), *named);
  };
  Check({{c_valid, [](World& w) { return c_colonize(w, true); }},
         {"TID_HUD_CANNOT_COLONIZE_NEED_SHIP", [](World& w) { return c_colonize(w, false); }},
         {c_valid, [](World& w) -> Order { return c_upgrade(w.Base); }},
         {"TIC_CMD_ALREADY_UPGRADING_PLANET",
          [](World& w) -> Order {
            // Starts the upgrade, so the order that follows meets a planet already at work.
            w.Base.UpgradePlanet();
            return c_upgrade(w.Base);
          }},
         {"TID_CMD_CANT_UPGRADE_PLANET",
          [](World& w) -> Order {
            // Levels count from 0, so with a MaxUpgradeLevel of 10 the last level is 9 and there
            // is none to go to.
            w.Base.m_upgradeLevel = w.Base.getPlanetData()->MaxUpgradeLevel - 1;
            return c_upgrade(w.Base);
          }},
         {c_valid, [](World& w) { return c_reveal(w, 1); }},  // the cheaper scanner
         {c_silent, [](World& w) { return c_reveal(w, 2); }},
         {c_silent, [](World& w) -> Order {  // nothing to hurry
            return std::make_unique<LogicCommandSpeedUpSectorUnlock>(
                w.Build(Tables().GetShortRangeScanner(), w.At(1, 0, {3000, 0})));
          }}});
}

TEST_CASE("a module that cannot be fitted or used tells why") {
  Check({{c_valid, [](World& w) { return w.Install(w.Transport, "Rush"); }},
         {"TID_CANNOT_EDIT_MODULES_ON_STAR",
          [](World& w) {
            // The star now belongs to somebody else, while the ship is still the player's own.
            w.OwnerPlayerId = 2;
            return w.Install(w.Transport, "Rush");
          }},
         {"TID_SHIP_UPGRADE_DLG_CANT_UPGRADE_WHILE_MOVING",
          [](World& w) {
            w.Transport.TravelTo(w.Far);
            return w.Install(w.Transport, "Rush");
          }},
         {"TID_MODULE_ONLY_FOR_BS", [](World& w) { return w.Install(w.Transport, "Unity"); }},
         {"TID_SHIP_UPGRADE_MODULE_ALREADY_INSTALLED",
          [](World& w) {
            auto order = w.Install(w.Transport, "Rush");
            // The module is fitted by the first run, so the second check finds the slot filled
            // with it.
            order->ExecuteForSolarSystem(w);
            return order;
          }},
         {"TID_SHIP_UPGRADE_CANT_INSTALL_SAME_MODULE_TWICE",
          [](World& w) {
            auto order = w.Install(w.Transport, "Rush");
            order->ExecuteForSolarSystem(w);
            // Names the next slot instead, which shows that the same module is refused there as
            // well, and for a different reason.
            ++static_cast<LogicInstallModuleCommand&>(*order).m_slotIndex;
            return order;
          }},

         {c_valid, [](World& w) { return w.Activate(w.Transport, "TradeBoost"); }},
         {"TID_CAN_USE_MODULE_ON_STAR", [](World& w) { return w.Activate(w.Battleship, "StarCalmer"); }},
         {"TID_PASSIVE_MODULE_CANNOT_BE_ACTIVATED", [](World& w) { return w.Activate(w.Transport, "Rush"); }},
         {"TID_MODULE_ALREADY_ACTIVATED",
          [](World& w) {
            auto order = w.Activate(w.Transport, "TradeBoost");
            // Activated once, so that the second check finds the module still at work.
            order->ExecuteForSolarSystem(w);
            return order;
          }},
         {"TID_MODULE_ON_COOLDOWN",
          [](World& w) {
            // Fitted here with its timer set; Activate finds this module and does not add another.
            w.AddModule(w.Transport, "TradeBoost").ActivateCooldownTimer = 5;
            return w.Activate(w.Transport, "TradeBoost");
          }},
         {"TID_MODULE_CANT_ACTIVATE_SHIELD_WITH_VENG",
          [](World& w) {
            // The Vengeance is still preparing, and that alone is enough to forbid the shield.
            w.AddModule(w.Battleship, "Vengeance").ActivationPrepTicksRemaining = 5;
            return w.Activate(w.Battleship, "Deflector");
          }},
         {"TID_HUD_MSG_MODULE_OTHER_ACTIVATING",
          [](World& w) {
            // One module in preparation blocks another that has nothing to do with it.
            w.AddModule(w.Battleship, "Teleport").ActivationPrepTicksRemaining = 5;
            return w.Activate(w.Battleship, "EMP");
          }},
         {c_silent, [](World& w) { return w.Activate(w.Battleship, "Teleport"); }},  // where to?
         {"TID_HUD_MSG_MODULE_INVALID_TARGET", [](World& w) { return w.Activate(w.Battleship, "Teleport", &w.Base); }},
         {"TID_HUD_MSG_MODULE_INVALID_TARGET", [](World& w) { return w.Activate(w.Battleship, "Bond", &w.Transport); }},
         {"TID_HUD_MSG_MODULE_INVALID_SUPRESS_TARGET",
          [](World& w) { return w.Activate(w.Battleship, "Suppress", &w.Transport); }},
         {"TID_HUD_MSG_MODULE_INVALID_TARGET_OUT_OF_RANGE",
          [](World& w) { return w.Activate(w.Battleship, "Suppress", &w.AddShip("KorvathSentinel", w.Far, 0)); }},
         {"TID_CMD_LEAP_NO_TARGET", [](World& w) { return w.Activate(w.Battleship, "Leap"); }},
         {"TID_HUD_MSG_MODULE_NEEDS_ASTEROIDS", [](World& w) { return w.Activate(w.Miner, "Crunch"); }},
         {"TID_HUD_MSG_MODULE_NEEDS_ASTEROIDS", [](World& w) { return w.Activate(w.Miner, "Enrich"); }},
         {c_valid, [](World& w) { return w.Activate(w.Miner, "Genesis"); }},
         {"TID_HUD_MSG_MODULE_WAIT_FOR_SECTOR",
          [](World& w) {
            // The sector is the one where the Miner is, so the second use has to wait for the
            // first to end there.
            w.HexGrid.GetSector(1, 0)->GenesisTicksRemaining = 5;
            return w.Activate(w.Miner, "Genesis");
          }},
         {"TID_ENTRUST_NO_CARGO", [](World& w) { return w.Activate(w.Transport, "Entrust", &w.Fit("Transport")); }},
         {"TID_ENTRUST_SHIPMENT_LOADING",
          [](World& w) {
            // There is cargo this time, but it is still being loaded, and so it cannot be handed
            // over.
            w.AddItem(w.Transport.m_lstCarriedJobs).LoadingTimerTicks = 5;
            return w.Activate(w.Transport, "Entrust", &w.Fit("Transport"));
          }},
         {"TID_HUD_MSG_MODULE_INVALID_SHIPMENTBEAM_TARGET",
          [](World& w) { return w.Activate(w.Transport, "ShipmentBeam", &w.Far); }},
         {"TID_HUD_MSG_MODULE_TELEPORT_MUST_SELECT_TRADE_STATION",
          [](World& w) { return w.Activate(w.Transport, "Homeward", &w.Far); }},
         {"TID_HUD_MSG_DISPATCH_NO_TARGET", [](World& w) { return w.Activate(w.Transport, "Dispatch"); }},
         {"TID_HUD_MSG_INVALID_DRONE_LOCATION",
          [](World& w) { return w.Activate(w.Transport, "ShipmentDrone", &w.Far); }}});
}

TEST_CASE("a ship, cargo or an artifact that cannot be had tells why") {
  static const auto c_produce = [](World& w) -> Order {
    const LogicSpaceBuilding& yard = w.Build(Tables().GetShipyard(), w.At(1, 0, {3000, 0}));
    // Orders a Transport at the price that holds for this player.
    return std::make_unique<LogicCommandProduceShip>(
        yard, *Tables().GetTransportShip(),
        LogicCommandProduceShip::GetShipCost(*Tables().GetTransportShip(), w.Player), 0);
  };
  // Teaches the yard a design taken from the Transport and orders a ship built after it. An
  // unknown design differs from the one in the yard by having its first module twice.
  static const auto c_produceDesign = [](World& w, bool isKnown) -> Order {
    LogicSpaceBuilding& yard = w.Build(Tables().GetShipyard(), w.At(1, 0, {3000, 0}));
    auto& production = *yard.GetLogicComponent<LogicShipProductionComponent>();
    w.Transport.ShipUpgradeLevel = 0;
    w.AddModule(w.Transport, "TradeBoost");
    production.AddPredeterminedShipDesignFromShip(w.Transport);
    // A copy, so that the module added below changes the order and not the list in the yard.
    auto design = production.PredeterminedShips.back();
    if (!isKnown) design.Modules.push_back(design.Modules[0]);
    return std::make_unique<LogicCommandProduceShip>(yard, design, design.GetConstructionCRCostForPlayer(w.Player),
                                                     w.Player);
  };
  // Gives the order together with the research station, so that a case can fill the station first.
  // The artifact needs red star level 2, hence a scanner of level 2 is enough and one of level 1
  // is not.
  static const auto c_buyArtifact = [](World& w, int scannerLevel) {
    LogicSpaceBuilding& station = w.Build(Tables().GetResearchStation(), w.At(1, 0, {3000, 0}));
    w.Build(Tables().GetRedStarScanner(), w.At(2, 0, {3000, 0})).m_upgradeLevel = scannerLevel;
    const auto& rows = Tables().m_lstArtifactData;
    // Takes the first row that requires level 2; the tables must have one.
    const auto& row = *std::ranges::find(rows, 2, &LogicArtifactData::RSLevelRequired);
    return std::pair(std::make_unique<LogicCommandBuyArtifact>(row), &station);
  };
  Check({{c_valid, [](World& w) { return c_produce(w); }},
         {c_valid, [](World& w) { return c_produceDesign(w, true); }},
         {c_silent, [](World& w) { return c_produceDesign(w, false); }},
         {"TID_HUD_MSG_FLEET_CAPACITY_FULL",
          [](World& w) {
            // The ships are produced until the star refuses, which leaves the reason in the order
            // that is returned.
            auto order = c_produce(w);
            while (order->IsValidCommandForSolarSystem(w, HomeStar::Owner)) order->ExecuteForSolarSystem(w);
            return order;
          }},

         {c_valid, [](World& w) { return w.Load(w.AddItem(w.Base.m_lstTradeJobs)); }},
         {"TID_MUST_WAIT_UNTIL_ARTIFACT_LOADS",
          [](World& w) {
            // The artifact is already aboard but not yet loaded, and other cargo has to wait for
            // it.
            w.AddItem(w.Transport.m_lstCarriedJobs, 1).LoadingTimerTicks = 5;
            return w.Load(w.AddItem(w.Base.m_lstTradeJobs));
          }},
         {"TID_CMD_LOAD_SHIPMENT_FAIL_RESTRICTED",
          [](World& w) {
            LogicTransportItem& crystals = w.AddItem(w.Base.m_lstTradeJobs);
            crystals.ShipmentResourceType = 2;
            crystals.ShipmentReward = 11;
            // The valid loading above happens in the player's own star; this cargo is refused in
            // somebody else's.
            w.OwnerPlayerId = 2;
            return w.Load(crystals);
          }},
         {"TID_CMD_LOAD_SHIPMENT_FAIL_CAPACITY",
          [](World& w) {
            LogicTransportItem& item = w.AddItem(w.Base.m_lstTradeJobs);
            // More than the Transport can hold even at its highest level.
            item.ShipmentSlots = 1000;
            return w.Load(item);
          }},
         {c_silent,
          [](World& w) {
            LogicTransportItem& item = w.AddItem(w.Base.m_lstTradeJobs, 1);
            // Reserved for another player, so the item is refused without a word.
            item.RestrictPickupToPlayerId = 2;
            return w.Load(item);
          }},
         {c_valid, [](World& w) { return w.Refresh(); }},
         {"TID_TRADE_DLG_NO_REFRESH_ARTIFACT",
          [](World& w) {
            w.AddItem(w.Base.m_lstTradeJobs, 1);
            return w.Refresh();
          }},
         {"TID_TRADE_DLG_NO_REFRESH_DESTINATION",
          [](World& w) {
            // Base trades with the player's other planets, and without Far there is none left to
            // deliver to.
            w.Far.OwnerPlayerId = 0;
            return w.Refresh();
          }},

         {c_valid, [](World& w) { return w.Unload(w.AddItem(w.Transport.m_lstCarriedJobs, 1)); }},
         {"TID_CANNOT_DROP_ARTIFACT_ON_OTHER_PLAYER",
          [](World& w) {
            w.Base.OwnerPlayerId = 2;
            // Being among the player's contacts does not help: the other player's planet still
            // takes no artifact from him.
            w.Player.DiplomacyManager.m_diplomacyContacts.emplace_back().playerId = 2;
            return w.Unload(w.AddItem(w.Transport.m_lstCarriedJobs, 1));
          }},
         {"TID_CMD_FAIL_CANNOT_UNLOAD_SHIPMENT",
          [](World& w) {
            // The planet may be filled beyond its places by a factor in percent, rounded down:
            // with 5 places and 150 percent 7 items fit, so after 7 the one from the ship is too
            // many.
            const int most = w.Base.GetMaxShipments() * Globals().ShipmentAllowOverloadFactor / 100;
            for (int i = 0; i < most; ++i) w.AddItem(w.Base.m_lstTradeJobs);
            return w.Unload(w.AddItem(w.Transport.m_lstCarriedJobs));
          }},

         {c_valid, [](World& w) -> Order { return c_buyArtifact(w, 2).first; }},
         {"TID_BUY_ARTIFACT_FAILED_RS_LEVEL", [](World& w) -> Order { return c_buyArtifact(w, 1).first; }},
         {"TID_BUY_ARTIFACT_FAILED_NO_FREE_SLOTS", [](World& w) -> Order {
            // The same order is run until no slot is free; each run has to take one, or the loop
            // would not end.
            auto [order, station] = c_buyArtifact(w, 2);
            while (station->GetLogicComponent<LogicResearchComponent>()->HasFreeSlot()) order->ExecuteForSolarSystem(w);
            // A name from a structured binding is not moved by itself on return, and a unique_ptr
            // cannot be copied.
            return std::move(order);
          }}});
}

TEST_CASE("a ship that may not jump tells why") {
  static constexpr int64_t RedStar = 1001, WhiteStar = 1002;
  // Opens both stars to the player, docks the ships at the scanner for the wanted one and orders
  // the jump. Cases set what they want to spoil before they call it.
  static const auto c_jump = [](World& w, bool toWhiteStar, std::vector<LogicCapitalShip*> ships) -> Order {
    w.Player.RedStarManager.CurrentStarId = RedStar;
    w.Player.RedStarManager.CurrentStarLevel = 5;
    // Information that a case has already filled in must survive, so it is created only if there
    // is none.
    if (!w.Player.WhiteStarInfo) w.Player.WhiteStarInfo.emplace();
    w.Player.WhiteStarInfo->StarID = WhiteStar;
    const auto* row = toWhiteStar ? Tables().GetWhiteStarScanner() : Tables().GetRedStarScanner();
    const LogicSpaceBuilding& gate = w.Build(row, w.At(1, 0, {3000, 0}));
    for (LogicCapitalShip* ship : ships) ship->SetDockedObjectID(gate.ObjectID);
    return std::make_unique<LogicCommandActivateStargate>(ships, false, toWhiteStar ? WhiteStar : RedStar, !toWhiteStar,
                                                          false, gate);
  };
  Check({{c_valid,
          [](World& w) {
            return c_jump(w, false, {&w.Battleship, &w.Transport});
          }},
         {"TID_JUMP_CMD_ERROR_BATTLESHIP_LIMIT_REACHED",
          [](World& w) {
            // Already at the limit for level 5, the level that c_jump gives the red star, so one
            // more battleship is too many.
            w.Player.RedStarManager.NumBattleshipsSent = uint8_t(LogicCommandActivateStargate::GetRedStarBSLimit(5));
            return c_jump(w, false, {&w.Battleship});
          }},
         {"TID_JUMP_FAIL_DISABLED",
          [](World& w) {
            w.Battleship.DisableTimer = 5;
            return c_jump(w, false, {&w.Battleship});
          }},
         {"TID_JUMP_CMD_ERROR_NO_PLAYER_INFO_AVAILABLE",
          [](World& w) {
            // The player himself is unchanged; only his entry in the star is gone.
            w.m_lstAllPlayersInThisSystem.clear();
            return c_jump(w, false, {&w.Battleship});
          }},
         {c_valid, [](World& w) { return c_jump(w, true, {&w.Battleship}); }},
         {c_silent,
          [](World& w) {
            return c_jump(w, true, {&w.Battleship, &w.Miner});
          }},  // one at a time
         {"TID_JUMP_FAIL_NOT_IN_CORP",
          [](World& w) {
            // The player's corporation no longer matches the one in his white star information,
            // which c_jump leaves untouched.
            w.Player.AllianceId = 3;
            return c_jump(w, true, {&w.Battleship});
          }},
         {"TID_WS_CANNOT_JUMP_MORE",
          [](World& w) {
            // Filled in before c_jump, which keeps the count and adds the star's id.
            w.Player.WhiteStarInfo.emplace().BattleshipsSent = Globals().WSMaxBSPerPlayer;
            return c_jump(w, true, {&w.Battleship});
          }},
         {"TID_WS_CANNOT_JUMP_COOLDOWN", [](World& w) {
            // The time lies ahead, so the Transport has to wait; it concerns ships other than
            // battleships.
            w.Player.WhiteStarInfo.emplace().NextOtherAllowedTimestamp = LogicTime::GetFutureTimestamp(60);
            return c_jump(w, true, {&w.Transport});
          }}});

  // One more than a fully raised Transport holds: with room for 8 the relic takes 9. The first
  // list has run before, with the usual size.
  const Changed relicSize(Globals().RelicSize, World().Transport.GetTotalCapacity() + 1);
  Check({{"TID_JUMP_CMD_ERROR_TRANSPORT_TOO_SMALL_FOR_WS", [](World& w) { return c_jump(w, true, {&w.Transport}); }},
         {c_valid, [](World& w) {
            // The module gives the room that was lacking, so the same jump passes.
            w.AddModule(w.Transport, "TransportCapacity");
            return c_jump(w, true, {&w.Transport});
          }}});
}
