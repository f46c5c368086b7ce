/*
 * Holds each awardable row of the module table to its own numbers by playing it out in a small
 * simulated star system. A Scene builds the system with one ship carrying the module, and its
 * helpers add neighbours, give orders, run ticks and turn the outcome into plain figures such as
 * credits, hull loss or seconds. The c_promises table ties a module name to a check that compares
 * those figures with the row's columns. The first test walks rows, levels and star types and gives
 * each combination a fresh Scene, so a check may change its world freely. Two further tests pin
 * down shield regeneration tick by tick and the behaviour in preview mode.
 */
#include "logic/commands/modules/modules.h"
#include "logic/commands/world/ships.h"
#include "logic/ships/mining/miningcomponent.h"
#include "logic/world/asteroidfield.h"
#include "logic/world/projectiledata.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "logic/world/star.h"
#include "tests/logic/ships/homestar.h"

using Row = LogicModuleData;

namespace {
/// A ship with one module, alone in its sector. The others come in one line ahead of it, and unarmed.
struct Scene : HomeStar {
  // Negative, so that it can't be mistaken for a preparation time, which is zero or more.
  static constexpr int Refused = -1;

  // Picks a hull by the number of the row's slot type, 0 for a transport, 1 for a miner and 2 to 4
  // for a battleship, so the order of kinds must follow the order of the slot types. Module is
  // looked up only after Fit has put it on the ship.
  Scene(const Row& row, int level, int starType) : HomeStar(starType), Data(row), Level(level), StarType(starType) {
    HexGrid.ForceEverythingVisible();
    const char* kinds[] = {"Transport", "Miner", "Battleship", "Battleship", "Battleship"};
    Ship = &Add(kinds[int(row.SlotType)], 0);
    Fit(*Ship, row, level);
    Module = Ship->GetModule(&row);
  }

  // A reference and not a copy, so numbers that a test changes in the table are the ones the
  // checks compare with.
  const Row& Data;
  const int Level, StarType;
  LogicCapitalShip* Ship = nullptr;
  LogicModule* Module = nullptr;

  // Takes a pointer to a per-level column, so a check names the column once and gets its value for
  // the level under test.
  int Get(const PerLevel<int> Row::*column) const { return (Data.*column)[Level]; }
  // The column counts tenths of a second, and the division drops the rest: 125 gives 12.
  // CountSeconds rounds down too, so the two can be compared.
  int Duration() const { return Get(&Row::EffectDurationx10) / 10; }
  int Radius() const { return Get(&Row::EffectRadius); }
  int Credits() { return Paid.Credits[Owner]; }

  // Measures from the centre of sector (0, 1) towards smaller y, so all that is placed with it
  // stands in one line and distances are plain differences in y.
  LogicVector2 Ahead(int distance) const {
    return HexGrid.GetSector(0, 1)->GetCenterPosition(HexGrid) - LogicVector2{0, distance};
  }
  // Puts a dock 400 off the wanted spot and the ship at that dock. Owner 0 stands for the enemy,
  // with no alliance and no home system, while other owners share alliance 5 and so are on the
  // side of the ship under test. All module slots are emptied, so whatever a ship does later comes
  // from what a check fits.
  LogicCapitalShip& Add(const char* kind, int distance, int64_t owner = Owner) {
    LogicCapitalShip& ship = AddShip(kind, AddDock(Ahead(distance) + LogicVector2{0, 400}), owner);
    ship.m_allianceId = owner != 0 ? 5 : 0;
    ship.HomeSystemID = owner != 0 ? 77 : 0;
    ship.UpgradeToLevel(6);
    for (LogicModuleSlot& slot : ship.ModuleSlots) slot.Module.reset();
    return ship;
  }
  LogicCapitalShip& AddEnemy(int distance) { return Add("Battleship", distance, 0); }
  LogicCapitalShip& AddArmed(int distance, int64_t owner) {
    LogicCapitalShip& ship = Add("Battleship", distance, owner);
    Fit(ship, *Tables().GetModuleByName("Battery"), 0);
    return ship;
  }
  // Takes the first slot of the row's type. The hull must have one, because the search result is
  // used as it comes.
  static void Fit(LogicCapitalShip& ship, const Row& row, int level) {
    const auto slot = std::ranges::find(ship.ModuleSlots, row.SlotType, &LogicModuleSlot::SlotType);
    ship.AddModule(row, level, slot->SlotIndex, true);
  }
  LogicAsteroidField& AddField(int distance, int hydrogen) {
    auto field = std::make_unique<LogicAsteroidField>();
    field->m_position = Ahead(distance);
    field->SetIntegerHydrogenAmount(hydrogen);
    return AddStaticObject(std::move(field));
  }
  // The station belongs to Owner, unlike the outposts, which are planets.
  LogicSpaceBuilding& AddTradeStation(int distance) {
    auto station = std::make_unique<LogicSpaceBuilding>(*Tables().GetTradeStationBuilding(), true);
    station->m_position = Ahead(distance);
    station->OwnerPlayerId = Owner;
    return AddStaticObject(std::move(station));
  }
  /// Worth 1000 each.
  static void AddShipments(std::vector<std::unique_ptr<LogicTransportItem>>& items, int count, int destination) {
    // The UID is the length of the list after the insertion, so shipments are numbered 1, 2, 3 and
    // stay distinct as long as the list only grows.
    for (int i = 0; i < count; ++i) {
      LogicTransportItem& item = *items.emplace_back(std::make_unique<LogicTransportItem>());
      item.ShipmentUID = int(items.size());
      item.ShipmentReward = 1000;
      item.ShipmentOriginPlayerId = Owner;
      item.ShipmentDestinationObjectId = destination;
    }
  }
  // Shipments waiting here are bound for -5, a destination that stands for somewhere else. A check
  // that needs a real destination adds its own shipments.
  LogicPlanet& AddOutpost(int distance, int numShipments) {
    LogicPlanet& outpost = AddPlanet(Ahead(distance));
    AddShipments(outpost.m_lstTradeJobs, numShipments, -5);
    return outpost;
  }

  // A world with a tick configuration has to be moved by naming the tick to reach, counted from
  // the last simulated one. Without it the ticks are simply run one after another.
  void Run(int ticks) {
    if (m_tickConfig) CatchUpToTick(m_tickConfig->LastSimulatedTick + ticks);
    else RunTicks(*this, ticks);
  }
  // Asks the condition before each tick, so one that is false at the start gives 0. The limit of
  // 100000 ticks ends the loop when a condition never changes, and the check then fails on the
  // number instead of hanging. Parts of a second are dropped.
  int CountSeconds(const auto& goesOn) {
    int ticks = 0;
    for (; goesOn() && ticks < 100000; ++ticks) Run(1);
    return ticks / LogicTime::TicksPerSecond;
  }
  /// Gives the seconds that it takes to prepare.
  int Use(const LogicGameObject* target = nullptr) {
    // The order passes the same validation as one from a player before it is carried out, so
    // Refused means that the world was left as it was. A result of 0 also covers a preparation
    // shorter than a second.
    LogicCommandActivateModule order(*Ship, *Module, target);
    if (!order.IsValidCommandForSolarSystem(*this, Owner)) return Refused;
    order.ExecuteForSolarSystem(*this);
    return CountSeconds([this] { return Module->ActivationPrepTicksRemaining > 0; });
  }
  /// For shipments to the place where the ship is, or elsewhere.
  int Deliver(LogicCapitalShip& ship, int count, bool elsewhere = false) {
    // Credits are compared before and after, so earlier deliveries don't count. Clearing the list
    // at the end removes shipments that were not accepted here, which would otherwise mix into the
    // next delivery.
    const int before = Credits();
    AddShipments(ship.m_lstCarriedJobs, count, elsewhere ? -5 : ship.DockedObjectID());
    ship.DeliverJobs(*ship.GetDockedObject());
    ship.m_lstCarriedJobs.clear();
    return Credits() - before;
  }
  /// From the next round of the fight.
  int GetLoss(LogicCapitalShip& ship) {
    // Advances the world by one second, which later duration checks must allow for. A negative
    // result means that the ship was repaired.
    const int before = ship.CurrentHP();
    Run(LogicTime::TicksPerSecond);
    return before - ship.CurrentHP();
  }
  static int Hit(LogicCapitalShip& ship, int damage, LogicGameObject::DamageType type = LogicGameObject::DirectWeapon,
                 LogicCapitalShip* attacker = nullptr) {
    // Applies the damage at once without running a tick, so no weapon or regeneration interferes.
    // What a shield absorbs is not in the result, since only hull points are compared.
    const int before = ship.CurrentHP();
    ship.ApplyDamage(damage, attacker, type);
    return before - ship.CurrentHP();
  }
  /// Percent of its usual speed.
  static int GetSpeed(const LogicCapitalShip& ship, int destination = -1) {
    // The distance is chosen so that the usual speed needs a time of 10000, and 1000000 / 10000
    // gives 100. A ship that needs only 8000 gives 125.
    return 1000000 / ship.client_GetTimeToTravelDistance(ship.GetCapitalShipData()->m_speed * 10000, destination);
  }
  int GetFuelUse() const { return LogicSetStaticObjectWaypointCommand::GetFuelUsePer5000Distance(*Ship, false); }
  int GetUsualFuelUse() const { return Ship->GetCapitalShipData()->FuelUsePer5000Distance[Ship->ShipUpgradeLevel]; }

  LogicMiningComponent& Mining(LogicCapitalShip& ship) { return *ship.GetLogicComponent<LogicMiningComponent>(); }
  int GetUsualMining() const {
    // Hydrogen is kept in fixed point with 10000 to a unit, so 1000000 is 100 units, spread over
    // the ticks of one mining period. At ten ticks a second a period of 50 gives 2000 a tick, a
    // fifth of a unit.
    return 1000000 / (Ship->GetCapitalShipData()->MiningPeriod[Ship->ShipUpgradeLevel] * LogicTime::TicksPerSecond);
  }
  /// Sends a miner to work, and gives what it gets in a tick.
  int Mine(LogicCapitalShip& miner, const LogicAsteroidField& field) {
    // The first tick after docking is left out of the measurement, and only the gain of the second
    // one is returned.
    miner.SetDockedObjectID(field.ObjectID);
    Run(1);
    const int before = Mining(miner).CarriedHydrogenFP;
    Run(1);
    return Mining(miner).CarriedHydrogenFP - before;
  }
  // Relies on the newest ship being last in the sorted list, so it has to be asked for before
  // another ship is added.
  LogicCapitalShip& GetDrone() { return *SortedShips.All().back(); }
  int GetLifetime() const { return Get(StarType == 2 ? &Row::SpawnLifetime_WS : &Row::SpawnLifetime); }

  /// Damages all in its reach, and nobody else.
  void CheckBlast(const auto& explode) {
    // The two enemies stand on either side of the edge, one at exactly the radius and one a single
    // unit beyond. They are placed before explode runs, and explode must bring the blast to its
    // end before it returns.
    LogicCapitalShip &near = AddEnemy(Radius()), &far = AddEnemy(Radius() + 1);
    explode();
    CHECK(near.MaxHP() - near.CurrentHP() == Get(&Row::AOEDamage));
    CHECK(far.CurrentHP() == far.MaxHP());
  }
  void CheckRocket() {
    LogicCapitalShip& enemy = AddEnemy(1000);
    // The rocket is aimed at the place where the enemy is docked, not at the ship. The damage is
    // read only when no projectile is left in flight.
    CHECK(Use(enemy.GetDockedObject()) == 0);
    CountSeconds([this] { return SortedProjectiles.size() > 0; });
    CHECK(enemy.MaxHP() - enemy.CurrentHP() == Data.Projectile->Damage[Level]);
  }
};
}  // namespace

// Names must match the table's m_name exactly. The checks capture nothing, so they fit into plain
// function pointers and get all they need from the Scene.
static const struct {
  const char* Module;
  void (*Check)(Scene&);
} c_promises[] = {
    {"TransportCapacity",
     [](Scene& s) {
       CHECK(s.Ship->GetFreeCapacity() == s.Ship->GetTotalCapacity() + s.Get(&Row::ExtraTradeSlots));
       CHECK(s.GetFuelUse() == s.GetUsualFuelUse() + s.Get(&Row::FuelUseIncrease));
     }},
    {"ShipmentComputer",
     [](Scene& s) {
       // The shipment waits at the first stop and is bound for the second, so the ship has to pick
       // it up on the way. The bonus is a percentage of a reward of 1000, hence the factor 10: a
       // bonus of 15 pays 1150.
       LogicPlanet &stop = s.AddOutpost(1000, 0), &last = s.AddOutpost(2000, 0);
       s.AddShipments(stop.m_lstTradeJobs, 1, last.ObjectID);
       for (LogicPlanet* planet : {&stop, &last}) s.Ship->TravelTo(*planet);
       s.CountSeconds([&] { return s.Ship->IsMoving(); });
       CHECK(s.Credits() == 1000 + 10 * s.Get(&Row::WaypointShipmentRewardBonus));
     }},
    {"TradeBoost",
     [](Scene& s) {
       CHECK(s.Use() == 0);
       CHECK(s.Deliver(*s.Ship, 1) == 1000 + 10 * s.Get(&Row::JobPayoutIncreasePercent));
       CHECK(s.CountSeconds([&] { return s.Ship->GetJobPayoutIncreasePercent() > 0; }) == s.Duration());
     }},
    {"Rush",
     [](Scene& s) {
       // Only shipments for the place the ship is heading to may add speed. With 10 percent for
       // each, the three for 99 give 130, and the two for 98 must not raise it to 150.
       s.AddShipments(s.Ship->m_lstCarriedJobs, 3, 99);
       s.AddShipments(s.Ship->m_lstCarriedJobs, 2, 98);
       CHECK(s.GetSpeed(*s.Ship, 99) == 100 + 3 * s.Get(&Row::SpeedIncreasePerShipment));
     }},
    {"TradeBurst",
     [](Scene& s) {
       CHECK(s.Use() == 0);
       // The first shipments, as many as the start number says, pay the plain reward, and the
       // bonus begins with the one after them.
       for (int i = 0; i < s.Get(&Row::TradeBurstShipmentsStart); ++i) CHECK(s.Deliver(*s.Ship, 1) == 1000);
       CHECK(s.Deliver(*s.Ship, 1) == 1000 + 10 * s.Get(&Row::TradeBurstShipmentBonus));
     }},
    {"ShipmentDrone",
     [](Scene& s) {
       LogicPlanet &near = s.AddOutpost(1000, 1), &far = s.AddOutpost(2000, 0);
       // An outpost whose only shipment goes to -5 is refused as a target, while the other is
       // accepted once it has one bound for the near outpost.
       CHECK(s.Use(&near) == s.Refused);
       s.AddShipments(far.m_lstTradeJobs, 1, near.ObjectID);
       CHECK(s.Use(&far) == 0);
       CHECK(s.GetDrone().GetFreeCapacity() == s.Get(&Row::SpawnCapacity));
       CHECK(s.GetDrone().m_droneLifetimeTicks == s.GetLifetime() * LogicTime::TicksPerSecond);
       s.GetDrone().SetDockedObjectID(s.Ship->DockedObjectID());
       // The drone has to be docked before it can deliver. With a bonus of 10 this asks for 3000 +
       // 2 * 300 = 3600.
       CHECK(s.Deliver(s.GetDrone(), 3) == 3000 + 2 * 30 * s.Get(&Row::DroneShipmentBonus));
     }},
    {"Offload",
     [](Scene& s) {
       s.Ship->SetDockedObjectID(s.AddTradeStation(1000).ObjectID);
       // The same foreign shipment is delivered before and after activation, which shows that the
       // station pays for it only because of the module.
       CHECK(s.Deliver(*s.Ship, 1, true) == 0);
       CHECK(s.Use() == 0);
       CHECK(s.Deliver(*s.Ship, 1, true) == 10 * s.Get(&Row::TradeStationDeliverReward));
     }},
    {"ShipmentBeam",
     [](Scene& s) {
       // Room for 20 and 20 on offer leave the module's own number as the limit.
       s.Ship->m_customShipmentCapacity = 20;
       CHECK(s.Use(&s.AddOutpost(1000, 20)) == 0);
       CHECK(int(s.Ship->m_lstCarriedJobs.size()) == s.Get(&Row::TeleportShipments));
     }},
    {"Entrust",
     [](Scene& s) {
       s.AddShipments(s.Ship->m_lstCarriedJobs, 3, 99);
       CHECK(s.Use(&s.Add("Transport", s.Radius() + 1)) == s.Refused);
       LogicCapitalShip& other = s.Add("Transport", s.Radius());
       CHECK(s.Use(&other) == 0);
       CHECK((other.m_lstCarriedJobs.size() == 3 && s.Ship->m_lstCarriedJobs.empty()));
     }},
    {"Dispatch",
     [](Scene& s) {
       const LogicPlanet& outpost = s.AddOutpost(1000, 20);
       // The preparation grows with the shipments waiting at the outpost. With 5 ticks for each,
       // 20 of them take 100 ticks, which is 10 seconds at ten ticks a second.
       CHECK(s.Use() == 20 * s.Get(&Row::ActivationPrepTicksPerItemOnTeleportTargetPlanet) / LogicTime::TicksPerSecond);
       CHECK(s.Ship->DockedObjectID() == outpost.ObjectID);
     }},
    {"Homeward",
     [](Scene& s) {
       const LogicSpaceBuilding& station = s.AddTradeStation(9000);
       CHECK(s.Use(&station) == 0);
       CHECK(s.Ship->DockedObjectID() == station.ObjectID);
     }},
    {"HydrogenTank",
     [](Scene& s) {
       const int usual = s.Ship->GetCapitalShipData()->HydrogenCapacity[s.Ship->ShipUpgradeLevel];
       CHECK(s.Mining(*s.Ship).GetTotalMineralCapacityFP() == (usual + s.Get(&Row::ExtraMineralStorage)) * 10000);
       CHECK(s.GetFuelUse() == s.GetUsualFuelUse() + s.Get(&Row::FuelUseIncrease));
     }},
    {"QuickDrills",
     [](Scene& s) {
       const LogicAsteroidField& field = s.AddField(1000, 5000);
       CHECK(s.Mine(*s.Ship, field) == s.GetUsualMining());
       CHECK(s.Use() == 0);
       CHECK(s.Mine(*s.Ship, field) == s.GetUsualMining() * s.Get(&Row::MiningSpeedModifierPct) / 100);
     }},
    {"SharedDrills",
     [](Scene& s) {
       const LogicAsteroidField& field = s.AddField(1000, 5000);
       // Three miners of two other players work the field. Player 3 counts once, so a boost of 20
       // percent gives 140 percent and not 160.
       for (int player : {2, 3, 3}) s.Mine(s.Add("Miner", 2000, player), field);
       CHECK(s.Use() == 0);
       CHECK(s.Mine(*s.Ship, field) == s.GetUsualMining() * (100 + 2 * s.Get(&Row::UnityBoostPercent)) / 100);
     }},
    {"RemoteMining",
     [](Scene& s) {
       for (int distance : {2000, 3000}) s.AddField(distance, 5000);
       // The percentage is applied and rounded for each field before the three are added, so the
       // brackets matter: 333 at 50 percent gives 166, three times that is 498, while rounding at
       // the end would give 499.
       CHECK(s.Mine(*s.Ship, s.AddField(1000, 5000)) ==
             3 * (s.GetUsualMining() * s.Get(&Row::MiningSpeedModifierPct) / 100));
     }},
    {"HydrogenUpload",
     [](Scene& s) {
       // An empty hold gives nothing to upload, so the order is refused until the miner carries
       // hydrogen. Of 1000 units a share of 30 percent is 300, and the other 700 must stay aboard.
       CHECK(s.Use() == s.Refused);
       s.Mining(*s.Ship).AddHydrogenFP(1000 * 10000);
       CHECK(s.Use() == 0);
       CHECK(s.Paid.Hydrogen[s.Owner] == 10 * s.Get(&Row::HydroUploadPct));
       CHECK(s.Mining(*s.Ship).CarriedHydrogenFP == (1000 - s.Paid.Hydrogen[s.Owner]) * 10000);
     }},
    {"Crunch",
     [](Scene& s) {
       const LogicAsteroidField& field = s.AddField(1000, 5000);
       CHECK(s.Use() == 0);
       CHECK(s.Mining(*s.Ship).CarriedHydrogenFP == s.Get(&Row::InstantHydrogenCollected) * 10000);
       CHECK(field.MineralQuantityRemainingFP == (5000 - s.Get(&Row::InstantHydrogenCollected)) * 10000);
     }},
    {"Enrich",
     [](Scene& s) {
       // With 100 units in the field the percentage is also the number of units gained.
       const LogicAsteroidField& field = s.AddField(1000, 100);
       CHECK(s.Use() == 0);
       CHECK(field.MineralQuantityRemainingFP == (100 + s.Get(&Row::IncreaseSectorHydroPct)) * 10000);
     }},
    {"Genesis",
     [](Scene& s) {
       CHECK(s.Use() == 0);
       const auto fields = s.Ship->m_sector->SortedAsteroidFields.All();
       CHECK(int(fields.size()) == s.Get(&Row::MaxNewAsteroids));
       for (const LogicAsteroidField* field : fields)
         CHECK(field->MineralQuantityRemainingFP == s.Get(&Row::HydroPerNewAsteroid) * 10000);
     }},
    {"MiningDrone",
     [](Scene& s) {
       CHECK(s.Use(&s.AddOutpost(1000, 1)) == s.Refused);
       CHECK(s.Use(&s.AddField(2000, 100)) == 0);
       CHECK(s.GetDrone().m_droneLifetimeTicks == s.GetLifetime() * LogicTime::TicksPerSecond);
     }},

    {"Battery",
     [](Scene& s) {
       LogicCapitalShip &far = s.AddEnemy(s.Radius() + 1), &near = s.AddEnemy(s.Radius());
       CHECK(s.GetLoss(near) == s.Get(&Row::BaseDPS));
       CHECK(far.CurrentHP() == far.MaxHP());
     }},
    {"Laser",
     [](Scene& s) {
       LogicCapitalShip &enemy = s.AddEnemy(1000), &other = s.AddEnemy(1001);
       CHECK(s.GetLoss(enemy) == s.Get(&Row::BaseDPS));
       // The beam has to stay on one target for this long to reach full strength, and the star
       // type decides which time applies. The earlier GetLoss already gave it a second.
       s.Run((s.StarType == 3 ? s.Data.MaxDPSTime_BS : s.Data.MaxDPSTime) * LogicTime::TicksPerSecond);
       CHECK(s.GetLoss(enemy) == s.Get(&Row::MaxDPS));
       CHECK(other.CurrentHP() == other.MaxHP());
     }},
    {"DualLaser",
     [](Scene& s) {
       LogicCapitalShip &enemy = s.AddEnemy(1000), &other = s.AddEnemy(1001), &third = s.AddEnemy(1002);
       s.Run((s.StarType == 3 ? s.Data.MaxDPSTime_BS : s.Data.MaxDPSTime) * LogicTime::TicksPerSecond);
       // Each ship is measured in a second of its own, so this also shows that both beams hold
       // their full strength while the third enemy stays untouched.
       for (LogicCapitalShip* ship : {&enemy, &other}) CHECK(s.GetLoss(*ship) == s.Get(&Row::MaxDPS));
       CHECK(third.CurrentHP() == third.MaxHP());
     }},
    {"Barrage",
     [](Scene& s) {
       LogicCapitalShip& enemy = s.AddEnemy(1000);
       CHECK(s.GetLoss(enemy) == s.Get(&Row::BaseDPS));
       // Eight more enemies join, more than the bonus may count. With a base of 100 and 10 for
       // each extra target the result is 160 on star type 2 and 140 elsewhere.
       for (int i = 1; i < 9; ++i) s.AddEnemy(1000 + i);
       const int most = s.StarType == 2 ? 6 : 4;
       CHECK(s.GetLoss(enemy) == s.Get(&Row::BaseDPS) + most * s.Get(&Row::AdditionalDPSPerTargetInRange));
     }},
    {"DartLauncher",
     [](Scene& s) {
       LogicCapitalShip& enemy = s.AddEnemy(s.Radius());
       for (int darts = 1; darts <= 3; ++darts) {
         // One more dart must have struck after each delay, so the loss is compared with the
         // running total and not with a single hit.
         s.Run(s.Get(&Row::ActivationDelay) * LogicTime::TicksPerSecond);
         CHECK(enemy.MaxHP() - enemy.CurrentHP() == darts * s.Data.Projectile->Damage[s.Level]);
       }
     }},

    {"PassiveShield",
     [](Scene& s) {
       const int strength = s.Get(&Row::ShieldStrength);
       // The hit is 100 stronger than the shield, so it empties the shield and shows that only the
       // surplus gets through. Regeneration then starts from zero and takes the delay plus the
       // full time.
       CHECK(s.Hit(*s.Ship, strength + 100) == 100);
       CHECK(s.CountSeconds([&] { return s.Module->ShieldLifeRemaining < strength; }) ==
             s.Data.ShieldRegenDelay + s.Data.TimeToFullyRegen);
     }},
    {"Deflector",
     [](Scene& s) {
       CHECK(s.Use() == 0);
       CHECK(s.GetSpeed(*s.Ship) == 100 + s.Get(&Row::SpeedIncrDuringActivation));
       CHECK(s.Hit(*s.Ship, s.Get(&Row::ShieldStrength) + 100) == 100);
       // The extra speed lasts only as long as the shield, and the hit before has just broken it.
       CHECK(s.GetSpeed(*s.Ship) == 100);
     }},
    {"MirrorShield",
     [](Scene& s) {
       LogicCapitalShip& enemy = s.AddEnemy(1000);
       CHECK(s.Use() == 0);
       CHECK(s.Hit(*s.Ship, 1000, LogicGameObject::DirectWeapon, &enemy) == 0);
       CHECK(enemy.MaxHP() - enemy.CurrentHP() == 10 * s.Get(&Row::MirrorDamagePct));
       // The first hit used up 1000 of the shield, so one as strong as a full shield now lets
       // exactly 1000 through. This needs a shield of at least 1000.
       CHECK(s.Hit(*s.Ship, s.Get(&Row::ShieldStrength)) == 1000);
     }},
    {"BlastShield",
     [](Scene& s) {
       CHECK(s.Use() == 0);
       // Direct fire must pass and leave the shield whole. Otherwise more than 100 of the area
       // damage that follows would reach the hull.
       CHECK(s.Hit(*s.Ship, 100) == 100);
       CHECK(s.Hit(*s.Ship, s.Get(&Row::ShieldStrength) + 100, LogicGameObject::AOE) == 100);
     }},
    {"AreaShield",
     [](Scene& s) {
       LogicCapitalShip &near = s.Add("Battleship", s.Radius()), &far = s.Add("Battleship", s.Radius() + 1);
       CHECK(s.Use() == 0);
       CHECK(s.Hit(far, 100) == 100);
       CHECK(s.Hit(near, s.Get(&Row::ShieldStrength) + 100) == 100);
     }},

    {"Sanctuary",
     [](Scene& s) {
       // Here the increase is a percentage of the usual fuel use, while TransportCapacity and
       // HydrogenTank add theirs as an amount.
       CHECK(s.GetFuelUse() == s.GetUsualFuelUse() * (100 + s.Get(&Row::FuelUseIncrease)) / 100);
       s.AddOutpost(1000, 0);
       s.Ship->SetHP(0);
       s.Run(LogicTime::TicksPerSecond);
       CHECK(s.Ship->CurrentHP() == 1);
       CHECK(s.Ship->PendingJump == (s.StarType != 0));
       CHECK(s.CountSeconds([&] { return s.Ship->IsDisabled(); }) == Globals().SanctuaryDisableTime);
     }},
    {"EMP",
     [](Scene& s) {
       LogicCapitalShip &near = s.AddEnemy(s.Radius()), &far = s.AddEnemy(s.Radius() + 1);
       CHECK(s.Use() == 5);
       // The pulse also disables the ship that sends it.
       CHECK((s.Ship->IsDisabled() && !far.IsDisabled()));
       CHECK(s.CountSeconds([&] { return near.IsDisabled(); }) == s.Duration());
     }},
    {"Teleport",
     [](Scene& s) {
       const LogicStaticObject &near = s.AddDock(s.Ahead(s.Radius())), &far = s.AddDock(s.Ahead(s.Radius() + 1));
       CHECK(s.Use(&far) == s.Refused);
       CHECK(s.Use(&near) == 10);
       CHECK(s.Ship->DockedObjectID() == near.ObjectID);
     }},
    {"StarCalmer",
     [](Scene& s) {
       CHECK(s.Use() == s.Refused);
       s.Ship->SetDockedObjectID(s.AddDock({0, s.Radius()}).ObjectID);
       // This tick runs before the timer is read, so it doesn't enter the difference.
       s.Run(1);
       const int before = s.m_star->m_supernovaTimer->GetRemainingSeconds();
       CHECK(s.Use() == 0);
       CHECK(s.m_star->m_supernovaTimer->GetRemainingSeconds() - before == s.Get(&Row::RedStarLifeExtention));
     }},
    {"Repair",
     [](Scene& s) {  // one point more for each ship
       // The reach ends just short of the radius here: a ship at exactly that distance gets
       // nothing, whereas Battery and EMP still affect one there.
       LogicCapitalShip &near = s.Add("Battleship", s.Radius() - 1), &far = s.Add("Battleship", s.Radius());
       for (LogicCapitalShip* ship : {&near, &far}) ship->SetHP(1000);
       CHECK(s.Use() == 0);
       for (int second = 0; second < s.Duration(); ++second)
         CHECK(s.GetLoss(near) == -s.Get(&Row::RepairHullPointsPerSecond) - 1);
       CHECK((s.GetLoss(near) == 0 && far.CurrentHP() == 1000));
     }},
    {"Unity",
     [](Scene& s) {
       // The module deals no damage itself, so a battery provides a loss that can be compared
       // before and after. Two other players boost it, as player 3 counts once, and the sum is
       // capped by the global maximum.
       s.Fit(*s.Ship, *s.Tables().GetModuleByName("Battery"), 0);
       for (int player : {2, 3, 3}) s.Add("Transport", 3000, player);
       LogicCapitalShip& enemy = s.AddEnemy(1000);
       const int usual = s.GetLoss(enemy);
       CHECK(s.Use() == 0);
       CHECK(s.GetLoss(enemy) ==
             usual * (100 + std::min(2 * s.Get(&Row::UnityBoostPercent), Globals().UnityMaxDamageIncreasePct)) / 100);
     }},
    {"Salvage",
     [](Scene& s) {
       s.Ship->SetHP(1000);
       s.AddEnemy(1000).SetHP(0);
       // Picks the column for the star type, the first one for types 0 and 1. With 1000000 hull
       // points and 10 percent the loss is -100000, which is a gain, and the low starting hull
       // leaves room for it.
       const int star = s.StarType == 2 ? 1 : s.StarType == 3 ? 2 : 0;
       CHECK(s.GetLoss(*s.Ship) == -s.Ship->MaxHP() / 100 * s.Data.SalvageHullPercent[s.Level][star]);
     }},
    {"Stealth",
     [](Scene& s) {
       s.AddArmed(1000, 0);
       CHECK(s.GetLoss(*s.Ship) > 0);
       CHECK(s.Use() == 0);
       CHECK(s.GetLoss(*s.Ship) == 0);
       // One second of the effect was already spent in the GetLoss before, so one less remains.
       CHECK(s.CountSeconds([&] { return s.Ship->IsStealthed(); }) == s.Duration() - 1);
       CHECK(s.GetLoss(*s.Ship) > 0);
     }},
    {"Fortify",
     [](Scene& s) {
       s.AddArmed(1000, 0);
       const int usual = s.GetLoss(*s.Ship);
       CHECK(s.Use() == 0);
       CHECK(s.GetLoss(*s.Ship) == usual * (100 - s.Get(&Row::DamageReductionPct)) / 100);
     }},
    {"Impulse",
     [](Scene& s) {
       const LogicWaypointTravelComponent& travel = *s.Ship->GetWaypointTravelComponent();
       s.Ship->TravelTo(s.AddDock(s.Ahead(20000)));
       CHECK(s.Use() == s.Refused);
       // The order is valid only under way, so this waits until the ship has left its dock.
       s.CountSeconds([&] { return !travel.IsTravelling(); });
       const int before = travel.GetRemainingTicksToReachNextWaypoint();
       CHECK(s.Use() == 0);
       s.Run(1);
       // With a MaxImpulse of 800 a single tick must take 8 ticks off the remaining journey.
       CHECK(before - travel.GetRemainingTicksToReachNextWaypoint() == s.Get(&Row::MaxImpulse) / 100);
     }},
    {"AlphaRocket", [](Scene& s) { s.CheckRocket(); }},
    {"DeltaRocket", [](Scene& s) { s.CheckRocket(); }},
    {"Suppress",
     [](Scene& s) {
       LogicCapitalShip &near = s.AddArmed(s.Radius(), 0), &far = s.AddArmed(s.Radius() + 1, 0);
       CHECK(s.Use(&far) == s.Refused);
       CHECK(s.Use(&near) == 0);
       CHECK(s.GetLoss(*s.Ship) == 0);
       CHECK(s.CountSeconds([&] { return near.SupressTicks >= 0; }) == s.Duration() - 1);
       CHECK(s.GetLoss(*s.Ship) > 0);
     }},
    {"TimeWarp",
     [](Scene& s) {
       LogicCapitalShip &near = s.AddEnemy(s.Radius()), &far = s.AddEnemy(s.Radius() + 1);
       for (LogicCapitalShip* ship : {&near, &far}) ship->DisableFor(1000);
       CHECK(s.Use() == 0);
       s.Run(100);
       CHECK(10000 - near.DisableTimer == s.Get(&Row::TimeWarpFactor));
       // Disabling for 1000 seconds sets the timer to 10000. In 100 ticks the far ship loses 100
       // from it, while a factor of 300 takes 300 from the near one.
       CHECK(10000 - far.DisableTimer == 100);
     }},
    {"Destiny",
     [](Scene& s) {
       // A dock in each sector gives the jump a place to land wherever chance sends it.
       for (const LogicSector& sector : s.HexGrid.Sectors) s.AddDock(sector.GetCenterPosition(s.HexGrid));
       const LogicSector* before = s.Ship->m_sector;
       s.CheckBlast([&] { CHECK(s.Use() == 0); });
       CHECK(s.Ship->m_sector != before);
       CHECK(s.CountSeconds([&] { return s.Ship->IsDisabled(); }) == (s.StarType == 2 ? 600 : 10));
     }},
    {"Barrier",
     [](Scene& s) {
       // The near ship starts well inside the radius because it moves for a tick before the
       // barrier goes up. Both must already be travelling, or standing still would prove nothing.
       LogicCapitalShip &near = s.AddEnemy(s.Radius() - 200), &far = s.AddEnemy(s.Radius() + 1);
       for (LogicCapitalShip* ship : {&near, &far}) {
         ship->TravelTo(s.AddDock(s.Ahead(20000)));
         ship->GetWaypointTravelComponent()->StartTravel();
       }
       s.Run(1);
       CHECK(s.Use() == 0);
       const LogicVector2 nearAt = near.m_position, farAt = far.m_position;
       CHECK(s.CountSeconds([&] { return near.m_position == nearAt; }) == s.Duration());
       CHECK(far.m_position != farAt);
     }},
    {"Vengeance",
     [](Scene& s) {
       s.CheckBlast([&] {
         // Nobody gives an order here. The module starts by itself when the hit of 1 brings the
         // hull down to the threshold, and counting its preparation also carries the scene through
         // to the blast.
         s.Ship->SetHP(s.Data.AutoActivateHealth + 1);
         s.Hit(*s.Ship, 1);
         CHECK(s.CountSeconds([&] { return s.Module->ActivationPrepTicksRemaining > 0; }) == s.Data.ActivationPrep);
       });
     }},
    {"Leap",
     [](Scene& s) {
       CHECK(s.Use() == s.Refused);
       LogicCapitalShip& fighter = s.AddArmed(9000, s.Owner);
       s.AddEnemy(10000);
       // The leap needs a fight to go to, and this second lets the friendly ship and the enemy
       // 1000 beyond it begin one.
       s.Run(LogicTime::TicksPerSecond);
       CHECK(s.Use() == 5);
       CHECK(s.Ship->DockedObjectID() == fighter.DockedObjectID());
       CHECK(s.CountSeconds([&] { return s.Ship->IsDisabled(); }) == s.Duration());
     }},
    {"Bond",
     [](Scene& s) {
       LogicCapitalShip &near = s.AddEnemy(s.Radius()), &far = s.AddEnemy(s.Radius() + 1);
       CHECK(s.Use(&far) == s.Refused);
       CHECK(s.Use(&near) == 0);
       s.Ship->TravelTo(s.AddDock(s.Ahead(20000)));
       // The enemy must keep its exact offset while the ship travels, so the first tick in which
       // it falls out of step ends the count.
       CHECK(s.CountSeconds([&] {
         return near.m_position == s.Ship->m_position - LogicVector2{0, s.Radius()};
       }) == s.Duration());
     }},
    {"Taunt",
     [](Scene& s) {
       s.AddArmed(1000, 0);
       // The transport stands only 100 from the enemy and draws its fire. After the order the ship
       // is hit although it is farther away.
       s.Add("Transport", 900);
       CHECK(s.GetLoss(*s.Ship) == 0);
       CHECK(s.Use() == 0);
       CHECK(s.GetLoss(*s.Ship) > 0);
       CHECK(s.CountSeconds([&] { return s.Ship->IsTauntTarget(); }) == s.Duration() - 1);
     }},
    {"LastStand",
     [](Scene& s) {
       s.CheckBlast([&] {
         // The blast comes from the ship's own destruction, which takes effect in the round that
         // follows.
         s.Ship->SetHP(0);
         s.Run(LogicTime::TicksPerSecond);
       });
     }},
};

TEST_CASE("every module keeps what its numbers promise") {
  // Losses are read from hull points, and a ship that ran out of them would show less damage than
  // the module deals. The huge hull must be set before the first Scene is built.
  const Changed longLife(HomeStar::Tables().GetBattleship()->HP, PerLevel<int>(1000000));
  for (const LogicModuleData& row : HomeStar::Tables().m_lstModuleData) {
    if (row.DoNotAward) continue;
    CAPTURE(row.m_name);
    // A row without a check stops the test, so a new awardable module can't go in unnoticed. The
    // names are turned into strings to compare their text and not their addresses.
    const auto promise = std::ranges::find(c_promises, row.m_name, [](const auto& p) { return std::string(p.Module); });
    REQUIRE(promise != std::end(c_promises));
    // Depends on the order of the slot types, as the choice of hull in the Scene does.
    const bool isOfBattleship = row.SlotType >= ModuleSlotType::Support;  // only they get into blue stars
    for (int level = 0; level < row.m_levels; ++level)
      for (int star = 0; star < (isOfBattleship ? 4 : 3); ++star) {
        if (!row.IsAllowedOnStarType(star)) continue;
        CAPTURE(level);
        CAPTURE(star);
        Scene scene(row, level, star);
        promise->Check(scene);
      }
  }
}

TEST_CASE("a passive shield waits, and then mends evenly") {
  const Row& row = *HomeStar::Tables().GetModuleByName("PassiveShield");
  const Changed strength(row.ShieldStrength, PerLevel<int>(2000));
  const Changed delay(row.ShieldRegenDelay, 5), time(row.TimeToFullyRegen, 20);
  Scene s(row, 0, 0);
  s.Hit(*s.Ship, 300);
  // Each pair gives the ticks to run and the shield expected after them. The hit leaves 1700, and
  // the delay of 5 seconds holds it there for 50 ticks. Then 2000 points over 200 ticks make 10 a
  // tick: 1710 after one, 1990 after 28 more, 2000 after the next, and no further.
  const std::pair<int, int> stages[] = {{50, 1700}, {1, 1710}, {28, 1990}, {1, 2000}, {1, 2000}};
  for (const auto& [ticks, shield] : stages) {
    s.Run(ticks);
    CHECK(s.Module->ShieldLifeRemaining == shield);
  }
}

TEST_CASE("a look into the future freezes a ship where only chance knows what follows") {
  Scene s(*HomeStar::Tables().GetModuleByName("Destiny"), 0, 2);
  // Must be set before the order is given, as it changes what the activation does: the jump goes
  // to a random sector, so a preview can't show where the ship ends up.
  s.client_FuturePreviewMode = true;
  s.AddArmed(1000, 0);
  CHECK(s.Use() == 0);
  const LogicVector2 place = s.Ship->m_position;
  // The ship takes no damage although an armed enemy is in front of it, and it neither jumps nor
  // gets disabled. Further orders for it are turned down with their own reason.
  CHECK(s.GetLoss(*s.Ship) == 0);
  CHECK((s.Ship->m_position == place && !s.Ship->IsDisabled()));
  std::string reason;
  CHECK(!LogicCommandActivateModule(*s.Ship, *s.Module, nullptr).CanScheduleNow(reason, s));
  CHECK(reason == "TID_TM_OBJECT_UNPREDICTABLE");
}
