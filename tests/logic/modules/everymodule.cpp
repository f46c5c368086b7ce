/*
 * Tries each module at each level on the kinds of star where it is allowed. A ship is fitted in a
 * home, saved as bytes, and loaded into worlds that are built alike. Try runs these side by side
 * with the same orders: comparing two of them shows whether a save loses something, and comparing
 * with the third shows whether the module does anything. Progress towards goals is gathered over
 * the runs, so that the test case can ask for it once per module.
 */
#include "logic/commands/modules/modules.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/goals/goaldata.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/role.h"
#include "tests/logic/ships/homestar.h"

static const LogicDataTables& Tables() { return *LogicDataTables::Instance; }

static constexpr int64_t c_player = 1, c_friend = 2, c_alliance = 5;

/// A ship that has got a module at home, as it travels to other stars; or the same without it. None when no ship that
/// may go there takes the module.
static std::vector<uint8_t> FitShip(const LogicModuleData& row, int level, int starType, bool hasModule) {
  HomeStar home;
  LogicStaticObject& dock = home.AddDock({0, 3000});
  // The first kind of ship with a fitting slot is used. On star type 3 the search ends after the
  // battleship.
  for (const char* kind : {"Battleship", "Miner", "Transport"}) {
    if (starType == 3 && std::string_view(kind) != "Battleship") return {};
    LogicCapitalShip& ship = home.AddShip(kind, dock);
    // The highest level gives the ship the best chance of having the slot that the module needs.
    ship.UpgradeToLevel(ship.GetCapitalShipData()->m_levels - 1);
    for (LogicModuleSlot& slot : ship.ModuleSlots) {
      if (slot.SlotType != row.SlotType) continue;
      // Whatever the slot holds is removed first. It stays empty when the module is not wanted, so
      // both versions differ in this slot alone.
      slot.Module.reset();
      LogicInstallModuleCommand order(ship, &row, slot.SlotIndex, level);
      if (!order.IsValidCommandForSolarSystem(home, c_player)) continue;
      // The order is checked in either case, so the version without the module is made from the
      // same ship and slot.
      if (hasModule) order.ExecuteForSolarSystem(home);
      while (ship.IsInstallingModule()) RunTicks(home, 1);
      return ship.SaveToFB();
    }
  }
  return {};
}

namespace {
/// A ship among friends, enemies, cargo and asteroids.
struct World {
  std::unique_ptr<LogicSolarSystem> Star;
  Account Paid;
  // Ids and not pointers, as Reload replaces the objects; -1 means that the world has no such
  // object.
  int Carrier = -1, Enemy = -1, Station = -1, Far = -1;

  LogicCapitalShip* GetShip(int id) const { return Star->GetCapitalShipByObjectId(id); }
  template <class Object> Object& Place(std::unique_ptr<Object> object, LogicVector2 position, int64_t owner = 0) {
    // Position and owner are set before the star takes the object over.
    object->m_position = position;
    object->OwnerPlayerId = owner;
    return Star->AddStaticObject(std::move(object));
  }
  LogicCapitalShip& AddShip(std::unique_ptr<LogicCapitalShip> ship, LogicStaticObject& dock, int64_t owner) {
    ship->OwnerPlayerId = owner;
    // Ships with an owner share one alliance, while owner 0 has none and so stands for the
    // enemies.
    ship->m_allianceId = owner != 0 ? c_alliance : 0;
    return Star->AddFleet(std::move(ship), false, &dock);
  }
  LogicCapitalShip& AddShip(const char* kind, LogicStaticObject& dock, int64_t owner, int level = 0) {
    auto ship = std::make_unique<LogicCapitalShip>(Tables().GetShipByName(kind), true);
    ship->UpgradeToLevel(level);
    return AddShip(std::move(ship), dock, owner);
  }

  void Build(int starType, const std::vector<uint8_t>& fittedShip);
  void GiveOrders(int second);
  void Run(int seconds, bool mayLeap);
  void Reload();
  std::string Look() const;
};
}  // namespace

static void AddShipments(std::vector<std::unique_ptr<LogicTransportItem>>& items, int count, int destination) {
  for (int i = 0; i < count; ++i) {
    auto item = std::make_unique<LogicTransportItem>();
    // The size of the list keeps numbers apart within it: the third item, for destination 4, gets
    // 403.
    item->ShipmentUID = int(items.size()) + 1 + 100 * destination;
    item->ShipmentReward = 100;
    item->ShipmentOriginPlayerId = c_player;
    item->ShipmentDestinationObjectId = destination;
    items.push_back(std::move(item));
  }
}

void World::Build(int starType, const std::vector<uint8_t>& fittedShip) {
  Star = std::make_unique<LogicSolarSystem>(7);
  Star->Version = LogicSolarSystem::MaxSolarSystemVersion;
  Star->EnableJobRefresh = false;
  Star->Listener = &Paid;
  Star->GenerateHexGrid(2, 2, 2, 4000);
  Star->HexGrid.ForceEverythingVisible();
  LightStar(*Star, starType, c_player);
  // The carrier and its friends must belong to a side of the war, so the first alliance takes
  // their id.
  if (Star->WhiteStarStats) Star->WhiteStarStats->Alliance1.m_allianceId = c_alliance;

  // All in the sector below the star, but for one planet
  const auto makePlanet = [] { return std::make_unique<LogicPlanet>(Tables().m_lstPlanetData[0]); };
  LogicPlanet &base = Place(makePlanet(), {0, 4200}, c_player), &far = Place(makePlanet(), {6000, 3400}, c_player);
  Far = far.ObjectID;
  LogicSpaceBuilding& station =
      Place(std::make_unique<LogicSpaceBuilding>(*Tables().GetTradeStationBuilding(), true), {1500, 5200}, c_player);
  station.SetUpgradeLevel(0);
  Station = station.ObjectID;
  LogicAsteroidField* fields[2];
  for (int i = 0; i < 2; ++i) {
    fields[i] = &Place(std::make_unique<LogicAsteroidField>(), {i ? 900 : -900, 4600 + 700 * i});
    fields[i]->SetIntegerHydrogenAmount(5000);
  }
  // The shipments form a ring, from the far planet to the base, on to the station and back to the
  // far planet, so each stop has something to load.
  AddShipments(far.m_lstTradeJobs, 3, base.ObjectID);
  AddShipments(base.m_lstTradeJobs, 2, station.ObjectID);
  AddShipments(station.m_lstTradeJobs, 2, far.ObjectID);

  auto made = std::make_unique<LogicCapitalShip>();
  made->LoadFromFB(fittedShip);
  // The bytes still hold the id from the home where the ship was fitted, which could belong to
  // something else in this star. The new one is read after the ship has been added.
  made->ObjectID = -1;
  LogicStaticObject& start = made->IsMiningFleet() ? static_cast<LogicStaticObject&>(*fields[0]) : base;
  LogicCapitalShip& carrier = AddShip(std::move(made), start, c_player);
  Carrier = carrier.ObjectID;
  carrier.HomeSystemID = 77;
  // Some damage leaves room for a repair to show: 4000 points become 3600.
  if (carrier.IsCombatShip()) carrier.SetHP(carrier.MaxHP() * 9 / 10);
  if (carrier.IsTransportFleet()) {
    // With 15 shipments for one stop and 3 for another, modules that act on cargo or its
    // destination have something to work on. The last item also carries an artifact.
    AddShipments(carrier.m_lstCarriedJobs, 15, station.ObjectID);
    AddShipments(carrier.m_lstCarriedJobs, 3, far.ObjectID);
    carrier.m_lstCarriedJobs.back()->Artifact = &Tables().m_lstArtifactData[1];
  }

  AddShip("Battleship", *fields[0], c_friend, 2);
  AddShip("Miner", *fields[0], c_friend);
  AddShip("Transport", *fields[1], c_friend, 6);
  // Miners and transports meet no enemies, so Enemy stays -1 for them.
  if (!carrier.IsCombatShip()) return;
  Enemy = AddShip("KorvathGuardian", *fields[0], 0).ObjectID;
  AddShip("KorvathGuardian", *fields[1], 0);
  AddShip("KorvathSentinel", base, 0).SetHP(100);
}

/// The player and his enemies do the same whatever the module does.
void World::GiveOrders(int second) {
  LogicCapitalShip* carrier = GetShip(Carrier);
  LogicCapitalShip* enemy = GetShip(Enemy);
  LogicStaticObject* far = Star->GetStaticObjectByObjectId(Far);
  if (second == 2 && enemy) enemy->TravelTo(*far);
  // The carrier may have been destroyed or have left the star by now.
  if (!carrier) return;
  // Times are compared for equality, so they must lie before second 100, from which Try goes on in
  // steps of ten.
  if (second == 12) carrier->ApplyDamage(500, enemy, LogicGameObject::AOE);
  // A transport sets out at once, a battleship after the fight has had 40 seconds, and a miner
  // stays at its field.
  if (second == (carrier->IsTransportFleet() ? 1 : 40) && !carrier->IsMiningFleet())
    for (int stop : {Station, Far}) carrier->TravelTo(*Star->GetStaticObjectByObjectId(stop));
}

void World::Run(int seconds, bool mayLeap) {
  const int ticks = seconds * LogicTime::TicksPerSecond;
  // A star with a tick configuration is moved on by tick number. The others run tick by tick, or
  // leap over the whole span once that is allowed.
  if (Star->m_tickConfig) Star->CatchUpToTick(Star->m_tickConfig->LastSimulatedTick + ticks);
  else if (mayLeap) Star->FastForwardSystem(seconds);
  else RunTicks(*Star, ticks);
}

void World::Reload() {
  // The qualified name calls the free function instead of this method. The listener is set again
  // because the star is a new one; Paid lives in the world and keeps its sums.
  Star = ::Reload(*Star);
  Star->Listener = &Paid;
}

/// What a player sees of it.
std::string World::Look() const {
  // The modules themselves are not written down, so one that is merely fitted does not count as a
  // change; it must alter a position, a ship, a field, the star's timer or a payment.
  std::string seen = Text(Paid.Credits.size(), " ", Paid.Hydrogen.size());
  for (const auto& [player, amount] : Paid.Credits) seen += Text(" credits ", amount);
  for (const auto& [player, amount] : Paid.Hydrogen) seen += Text(" hydrogen ", amount);
  if (Star->m_star && Star->m_star->m_supernovaTimer)
    seen += Text(" star ", Star->m_star->m_supernovaTimer->GetRemainingSeconds());
  for (const LogicGameObject& object : Star->AllObjects) {
    seen += Text("\n", object.ObjectID, " at ", object.GetPosition().x, ",", object.GetPosition().y);
    if (auto* field = dynamic_cast<const LogicAsteroidField*>(&object))
      seen += Text(" field ", field->MineralQuantityRemainingFP);
    if (auto* ship = dynamic_cast<const LogicCapitalShip*>(&object)) {
      seen += Text(" ship ", ship->CurrentHP(), " disabled ", ship->IsDisabled(), " leaves ", ship->PendingJump,
                   " cargo ", ship->m_lstCarriedJobs.size(), " room ", ship->GetFreeCapacity());
      if (auto* mining = ship->GetLogicComponent<LogicMiningComponent>())
        seen += Text(" carries ", mining->CarriedHydrogenFP, "/", mining->GetTotalMineralCapacityFP());
    }
  }
  return seen;
}

/// Drones and rockets live on when the module that has sent them is done.
static bool HasDrones(const World& world) {
  return world.Star->SortedProjectiles.size() > 0 ||
         std::ranges::any_of(world.Star->SortedShips.All(),
                             [](const LogicCapitalShip* ship) { return ship->GetCapitalShipData()->IsDrone; });
}

/// Activates it as soon as there is a way to.
static std::unique_ptr<LogicCommandActivateModule> FindOrder(const World& world, const LogicModuleData& row) {
  LogicCapitalShip* ship = world.GetShip(world.Carrier);
  LogicModule* module = ship ? ship->GetModule(&row) : nullptr;
  if (!module) return nullptr;
  std::vector<const LogicGameObject*> targets;  // ships and what they fight around first
  // Inserting at the front turns the order round, so what was added last is tried first. The null
  // pointer comes at the end, for modules that need no target.
  for (const LogicGameObject& object : world.Star->AllObjects) targets.insert(targets.begin(), &object);
  targets.push_back(nullptr);
  for (const LogicGameObject* target : targets) {
    auto order = std::make_unique<LogicCommandActivateModule>(*ship, *module, target);
    if (order->IsValidCommandForSolarSystem(*world.Star, c_player)) return order;
  }
  return nullptr;
}

/// Three worlds live side by side: in one the module is never used, or was never fitted, and one is loaded again and
/// again.
static void Try(const LogicModuleData& row, int level, int starType, std::map<PlayerGoalType, int>& goals) {
  const bool isPassive = row.ActivationType == ModuleActivationType::Passive;
  const std::vector<uint8_t> fitted = FitShip(row, level, starType, true);
  CHECK((starType == 3 || !fitted.empty()));  // only battleships get into blue stars
  if (fitted.empty()) return;
  World lived, reloaded, without;
  lived.Build(starType, fitted);
  reloaded.Build(starType, fitted);
  // A passive module works as soon as it is fitted, so this ship goes without it. Any other is
  // fitted here too but never activated, which leaves its use as the only difference.
  without.Build(starType, FitShip(row, level, starType, !isPassive));
  // A passive module counts as used and ended from the start, so the loop only waits for its
  // effect.
  bool isUsed = isPassive, isSeen = false, hasEnded = isPassive;
  for (int second = 0, step = 1; second < 20000 && !(isUsed && isSeen && hasEnded); second += step) {
    if (!isUsed)
      if (const auto order = FindOrder(lived, row)) {
        // The order is found in one world and carried out in two, which works only as long as both
        // are equal.
        for (World* world : {&lived, &reloaded}) order->ExecuteForSolarSystem(*world->Star);
        isUsed = true;
      }
    if (isPassive && !isSeen && second == 30)  // some help only when all is lost
      for (World* world : {&lived, &reloaded, &without})
        if (LogicCapitalShip* ship = world->GetShip(world->Carrier); ship && ship->IsCombatShip()) ship->SetHP(-100);
    // The first 100 seconds go one by one to catch short effects; after that, steps of ten get
    // through long cooldowns and timers sooner.
    if (second == 100) step = 10;
    for (World* world : {&lived, &reloaded, &without}) {
      world->GiveOrders(second);
      world->Run(step, step > 1);
    }
    // From second 100 on, each step is a multiple of 5, so the world is then loaded anew after
    // each one.
    if (second % 5 == 0) reloaded.Reload();
    if (lived.Star->CalculateChecksum() != reloaded.Star->CalculateChecksum())
      FAIL("second ", second, ": ", lived.Star->FirstDifference(*reloaded.Star));

    // A difference seen once is enough, even if the worlds look alike again later.
    isSeen = isSeen || lived.Look() != without.Look();
    const LogicCapitalShip* carrier = lived.GetShip(lived.Carrier);
    const LogicModule* module = carrier ? carrier->GetModule(&row) : nullptr;
    // The module must still be there, idle and not preparing, with nothing it sent still flying.
    // If the carrier is gone, this stays false and the check below fails.
    hasEnded = isPassive || (isUsed && module && !module->IsActive() && module->ActivationPrepTicksRemaining == 0 &&
                             !HasDrones(lived));
  }
  CHECK_MESSAGE(isUsed, "there was no way to use it");
  CHECK_MESSAGE(isSeen, "it changed nothing");
  CHECK_MESSAGE(hasEnded, "it did not end");
  for (const auto& [goal, progress] : lived.Paid.Goals) goals[goal] += progress;
  const LogicSolarSystem& star = *lived.Star;
  // What a module has laid over the star must be gone with it, or it would go on working without
  // an end.
  CHECK((star.m_lstActiveTimeWarps.empty() && star.m_lstActiveBarriers.empty() && star.m_lstSortedAreaShields.empty()));
}

TEST_CASE("every module can be fitted, changes something, ends, and survives a save in the middle") {
  const TestClock clock(1000000);  // all worlds note the same time
  for (const LogicModuleData& row : Tables().m_lstModuleData) {
    CAPTURE(row.m_name);
    std::map<PlayerGoalType, int> goals;
    for (int level = 0; level < row.m_levels && !row.DoNotAward; ++level)
      for (int starType = 0; starType < 4; ++starType) {
        CAPTURE(level);
        CAPTURE(starType);
        if (row.IsAllowedOnStarType(starType)) Try(row, level, starType, goals);
      }
    // One run with progress is enough, whatever the level or star. Winning a blue star is left
    // out, because no match is played to its end here.
    for (const LogicPlayerGoalData& goal : Tables().m_lstPlayerGoals)
      if (goal.ModuleReq == row.m_dataIndex && goal.GoalType != PlayerGoalType::WinBSWithModule) {
        CAPTURE(goal.m_name);
        CHECK(goals[goal.GoalType] > 0);
      }
  }
}
