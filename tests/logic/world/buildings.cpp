#include <doctest/doctest.h>

#include "logic/missions/artifactdata.h"
#include "logic/players/records.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/scoutcomponent.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/components/shipproductioncomponent.h"
#include "logic/world/components/timemodulatorcomponent.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/world/systems.h"

namespace {
/// A home of player 5 with nothing in it, whose host listens.
struct EmptyHome {
  SystemHost Listener;
  LogicSolarSystem System;

  EmptyHome() {
    System.Listener = &Listener;
    System.OwnerPlayerId = 5;
    System.GenerateHexGrid(2, 2, 2, 4000);
  }

  LogicSpaceBuilding& Build(const LogicSpaceBuildingData* row, bool isBuilt = true) {
    auto made = std::make_unique<LogicSpaceBuilding>(*row, true);
    made->OwnerPlayerId = 5;
    made->m_position = {1000, 0};
    LogicSpaceBuilding& building = System.AddStaticObject(std::move(made));
    building.StartConstructionOrUpgradeToNextLevel();
    if (isBuilt) building.FinishConstructionNow();
    return building;
  }
};
}  // namespace

TEST_CASE("a building is done when less than a second is left, in any kind of time") {
  LogicSpaceBuildingData row = *LogicDataTables::Instance->GetShipyard();
  row.m_ConstructionTimeSeconds = 60;
  EmptyHome home;
  const LogicSpaceBuilding& building = home.Build(&row, false);
  RunTicks(home.System, 590);
  CHECK(building.m_upgradeLevel == -1);
  CHECK(!building.IsUnderUpgrade());
  RunTicks(home.System, 1);
  CHECK(building.m_upgradeLevel == 0);
  CHECK(!building.IsUnderConstruction());

  const LogicSpaceBuilding& other = home.Build(&row, false);
  home.System.FastForwardSystem(3600);
  CHECK(other.m_upgradeLevel == 0);
}

static LogicTransportItem MakeArtifact(const LogicArtifactData& row) {
  LogicTransportItem item;
  item.Artifact = &row;
  return item;
}

TEST_CASE("a station researches one artifact after the other, the lowest slot first") {
  LogicArtifactData rows[3];
  const int seconds[] = {60, 30, 10}, readyAt[] = {600, 900, 1000};
  EmptyHome home;
  LogicSpaceBuilding& station = home.Build(LogicDataTables::Instance->GetResearchStation());
  auto& research = *station.GetLogicComponent<LogicResearchComponent>();
  research.SetMaxQueueSize(0);
  CHECK(!research.AddResearchItem(MakeArtifact(rows[0])));
  research.SetMaxQueueSize(3);
  for (int i = 0; i < 3; ++i) {
    rows[i].TimeToResearch = seconds[i];
    CHECK(research.AddResearchItem(MakeArtifact(rows[i])));
  }
  CHECK(!research.HasFreeSlot());
  int ticks = 0;
  for (int i = 0; i < 3; ++i) {
    RunTicks(home.System, readyAt[i] - 1 - ticks);
    CHECK(!research.GetItemAtSlot(i)->readyToCollect);
    CHECK(home.Listener.Notifications.empty());
    RunTicks(home.System, 1);
    ticks = readyAt[i];
    CHECK(research.GetItemAtSlot(i)->readyToCollect);
  }
  CHECK(home.Listener.Notifications == Text(int(LogicNotification::ArtifactResearchComplete), " "));

  // It takes as long while nobody watches.
  rows[0].TimeToResearch = 3600;
  for (int i : {0, 1}) research.RemoveResearchItem(*research.GetItemAtSlot(i));
  CHECK((research.AddResearchItem(MakeArtifact(rows[0])) && research.AddResearchItem(MakeArtifact(rows[0]))));
  home.System.FastForwardSystem(2 * 3600 - 10);
  CHECK((research.GetItemAtSlot(0)->readyToCollect && !research.GetItemAtSlot(1)->readyToCollect));
  home.System.FastForwardSystem(20);
  CHECK(research.GetItemAtSlot(1)->readyToCollect);
}

TEST_CASE("a time modulator speeds up its system until its energy is gone") {
  LogicSpaceBuildingData row = *LogicDataTables::Instance->GetTimeModulator();
  row.TimeSpeedupFactor = 20000;
  row.TimeSpeedupMaxSeconds = 600;
  row.TimeSpeedupRegenPerDay = 1800;
  EmptyHome home;
  auto& modulator = *home.Build(&row).GetLogicComponent<LogicTimeModulatorComponent>();
  CHECK(modulator.m_energyInRealTimeSecondsFP == 60000000);
  CHECK(modulator.m_energyLostPerActivatedTickFP == 5000);
  CHECK(modulator.m_energyGainedPerDeactivatedTickFP == 208);
  modulator.Activate();
  RunTicks(home.System, 5999);
  CHECK(home.System.IsTimeModulationActive());
  CHECK(modulator.GetMaxFastforwardTime() == 1);
  RunTicks(home.System, 1);
  CHECK(!home.System.IsTimeModulationActive());
  modulator.Activate();
  CHECK(!home.System.IsTimeModulationActive());

  home.System.FastForwardSystem(40 * 86400);
  CHECK(modulator.m_energyInRealTimeSecondsFP == modulator.m_maxEnergyFP);
}

TEST_CASE("a time modulator speeds up its system as long whether one looks on or not") {
  LogicSpaceBuildingData row = *LogicDataTables::Instance->GetTimeModulator(), slow = row;
  row.TimeSpeedupFactor = 15000;
  row.TimeSpeedupMaxSeconds = 600;
  slow.m_ConstructionTimeSeconds = 10000;
  for (const bool isWatched : {true, false}) {
    CAPTURE(isWatched);
    EmptyHome home;
    auto& modulator = *home.Build(&row).GetLogicComponent<LogicTimeModulatorComponent>();
    const LogicSpaceBuilding& building = home.Build(&slow, false);
    modulator.Activate();
    const auto pass = [&](int seconds, int livedSince) {
      if (isWatched) RunTicks(home.System, seconds * LogicTime::TicksPerSecond);
      else home.System.FastForwardSystem(seconds);
      CHECK(std::abs(building.GetRemainingConstructionOrUpgradeTimeInSeconds() - (10000 - livedSince)) <= 1);
    };
    pass(400, 600);
    CHECK(std::abs(modulator.m_energyInRealTimeSecondsFP / LogicTimeModulatorComponent::EnergyUnit - 200) <= 1);
    pass(400, 1100);
    CHECK(!home.System.IsTimeModulationActive());
  }
}

TEST_CASE("a relay delivers a sector's shipments, one an even period") {
  struct Bank : SystemHost {
    std::vector<int> Payments;
    void AddResourceFromShipmentForPlayer(int, int64_t, int amount, bool) override { Payments.push_back(amount); }
  } bank;
  EmptyHome home;
  home.System.Listener = &bank;
  LogicSpaceBuilding& relay = home.Build(LogicDataTables::Instance->GetShipmentRelay());
  LogicSpaceBuilding& outpost = home.Build(LogicDataTables::Instance->GetTradeStationBuilding());
  outpost.m_lstTradeJobs.clear();
  for (int reward : {100, 70}) {
    outpost.m_lstTradeJobs.push_back(std::make_unique<LogicTransportItem>());
    outpost.m_lstTradeJobs.back()->ShipmentReward = reward;
  }
  auto& teleport = *relay.GetLogicComponent<LogicShipmentTeleportComponent>();
  LogicSector& sector = *home.System.HexGrid.GetSectorAtPosition(relay.m_position);
  CHECK(!teleport.CanActivate(sector));
  teleport.NumFragmentsStored = teleport.GetMaxFragments();
  CHECK(teleport.CanActivate(sector));
  teleport.Activate(sector);
  CHECK(!teleport.CanActivate(sector));

  sector.StartShipmentTeleport(36000, 30, home.System);
  CHECK(sector.NumShipmentsToTeleportPerMinuteFP == 5001);
  RunTicks(home.System, 2 * Globals().STPeriodTicks - 1);
  CHECK(bank.Payments.empty());
  RunTicks(home.System, 1);
  CHECK(bank.Payments == std::vector{70});
  CHECK(sector.m_teleportShipmentCounter == 2);
}

TEST_CASE("a shipyard counts ships, and remembers the designs of one level") {
  EmptyHome home;
  LogicSpaceBuilding& building = home.Build(LogicDataTables::Instance->GetShipyard());
  auto& shipyard = *building.GetLogicComponent<LogicShipProductionComponent>();
  for (int type : {1, 0, 1, 3}) shipyard.RegisterShip(type);
  CHECK(shipyard.ShipsBuilt == std::vector{std::pair(1, 2), {0, 1}});
  CHECK(shipyard.GetTotalNumShipsBuilt() == 3);
  shipyard.UnregisterShip(0);
  shipyard.UnregisterShip(0);
  CHECK(shipyard.GetNumShipsBuilt(0) == -1);

  LogicCapitalShip& ship = shipyard.ProduceShip(*LogicDataTables::Instance->GetBattleship(), 1, nullptr);
  CHECK(ship.DockedObjectID() == building.ObjectID);
  CHECK(ship.ShipUpgradeLevel == 1);
  CHECK(home.System.server_GetNumberOfShipsForPlayer(5) == 1);
  for (int i = 0; i < 2; ++i) shipyard.AddPredeterminedShipDesignFromShip(ship);
  CHECK(shipyard.PredeterminedShips.size() == 1);
  ship.UpgradeToLevel(2);
  shipyard.AddPredeterminedShipDesignFromShip(ship);
  REQUIRE(shipyard.PredeterminedShips.size() == 1);
  CHECK(shipyard.PredeterminedShips[0].IsSameAsShip(ship));

  ship.ModuleSlots[0].Module.reset();
  const int support = ship.GetModuleInstallSlot(LogicDataTables::Instance->GetModuleByName("Teleport")->m_dataIndex);
  REQUIRE(support > 0);
  ship.AddModule(*LogicDataTables::Instance->GetModuleByName("Teleport"), 0, support, true);
  shipyard.AddPredeterminedShipDesignFromShip(ship);
  ship.ModuleSlots[size_t(support)].Module.reset();
  shipyard.PredeterminedShips.back().AddModulesToShip(ship, {0});
  CHECK(shipyard.PredeterminedShips.back().IsSameAsShip(ship));

  home.System.RemoveFleet(ship, true);
  CHECK(shipyard.GetNumShipsBuilt(2) == 0);
  CHECK(home.System.SortedShips.size() == 0);
}

TEST_CASE("a scanner reveals a sector of a home to everybody, and fills it") {
  EmptyHome home;
  auto& scanner =
      *home.Build(LogicDataTables::Instance->GetShortRangeScanner()).GetLogicComponent<LogicScoutComponent>();
  const LogicSector& sector = *home.System.HexGrid.GetSector(1, 0);
  scanner.StartScoutingSector(sector);
  scanner.m_ticksRemainingForScout = 25;
  CHECK(scanner.GetMaxFastforwardTime() == 3);
  scanner.FastForwardTime(2);
  CHECK(!sector.IsVisibleByPlayer(9));
  scanner.FastForwardTime(1);
  CHECK(sector.IsVisibleByPlayer(9));
  CHECK(sector.SectorDataIndex != -1);
  CHECK(home.Listener.Notifications == Text(int(LogicNotification::SectorRevealed), " "));
}
