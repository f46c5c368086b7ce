#include "tests/play/threecopies.h"

#include <doctest/doctest.h>

#include "logic/commands/commandmanager.h"
#include "logic/commands/server/server.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/home.h"
#include "logic/players/humanplayer.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/shipdata.h"
#include "logic/world/planet.h"
#include "logic/world/replay.h"
#include "logic/world/solarsystem.h"

namespace {
/// Keeps a player's figures as a server would, so that his orders have the right prices.
struct Owner : LogicSolarSystemListener {
  LogicHumanPlayer Player;
  std::set<PlayerGoalType> Goals;

  Owner() {
    Player.Id = 77;
    Player.HomeSolarSystemId = 1007;
    for (const LogicModuleData& module : LogicDataTables::Instance->m_lstModuleData)
      Player.TechManager.m_moduleInfos[module.m_dataIndex] = {0, module.m_dataIndex % module.m_levels};
    for (const LogicCapitalShipData& ship : LogicDataTables::Instance->m_lstShipData)
      Player.TechManager.m_unlockededShipLevels[ship.m_dataIndex] = std::min(ship.m_levels - 1, 2);
    Player.XPManager.AddXP(1000000);
    Player.AddPremiumCurrency(1000000);
  }
  void UpdatePlayerGoal(int64_t playerId, PlayerGoalType type, const LogicData*, int, int) override {
    if (playerId == Player.Id) Goals.insert(type);
  }
  void RefreshSolarSystemDependentPlayerParameters(int64_t, int64_t system, int bcChangePerHr, int maxBCStorage,
                                                   int fuelPerHr, int fuelStorage, int, int planetsColonized,
                                                   int numShipsSupported, int, bool, bool) override {
    Player.EconomyManager.SetBCIncomeForSolarSystem(system, bcChangePerHr, 10 * maxBCStorage, fuelPerHr, fuelStorage,
                                                    planetsColonized, numShipsSupported);
    Player.EconomyManager.m_StoredBC = 10 * maxBCStorage;
    Player.EconomyManager.m_storedFuel = fuelStorage;
  }
};
}  // namespace

static std::unique_ptr<LogicSolarSystem> Reload(LogicSolarSystem& system, LogicSolarSystemListener* listener) {
  auto loaded = std::make_unique<LogicSolarSystem>(system.SolarSystemID);
  loaded->Listener = listener;
  loaded->LoadFromFB(system.SaveToFB());
  loaded->CurrentSubtick = system.CurrentSubtick;
  return loaded;
}

/// Of each kind of ship that the home lacks one: drones of the owner, and others of nobody, with those that are there.
static void AddOtherShips(LogicSolarSystem& home) {
  const auto& ships = home.SortedShips;
  LogicStaticObject* nest = nullptr;
  for (const LogicCapitalShip& ship : ships)
    if (ship.OwnerPlayerId == 0) nest = ship.GetDockedObject();
  for (const LogicCapitalShipData& row : LogicDataTables::Instance->m_lstShipData) {
    if (std::ranges::any_of(ships.All(), [&](auto* ship) { return ship->m_data == &row; })) continue;
    auto ship = std::make_unique<LogicCapitalShip>(&row, true);
    ship->OwnerPlayerId = row.IsDrone ? home.OwnerPlayerId : 0;
    ship->m_droneLifetimeTicks = 36000 * LogicTime::TicksPerSecond;
    home.AddFleet(std::move(ship), false, row.IsDrone ? home.GetHomePlanet() : nest);
  }
}

std::set<PlayerGoalType> PlayInThreeCopies(OrderGiver& giver, int seed, int hours, int numOrders) {
  CAPTURE(seed);
  Owner owner, ownerOfReloaded;
  LogicSolarSystem lived(1007);
  lived.Listener = &owner;
  HomeSystem::CreateRich(lived, owner.Player.CreateNewPlayerInfo(), 1000, seed);
  AddOtherShips(lived);
  std::unique_ptr<LogicSolarSystem> reloaded = Reload(lived, &ownerOfReloaded);
  lived.RecordedReplay = std::make_shared<LogicReplay>(lived.SaveToFB());

  const int numSubticks = hours * 3600 * LogicTime::SubTicksPerSecond, meanDistance = numSubticks / numOrders;
  std::vector<int> checksums;
  std::string difference;
  const auto compare = [&](const LogicSolarSystem& other, int checksum) {
    if (other.CalculateChecksum() == checksum) return true;
    if (difference.empty()) difference = Text("subtick ", other.CurrentSubtick, ": ", lived.FirstDifference(other));
    return false;
  };
  for (int subtick = 1; subtick <= numSubticks && difference.empty(); ++subtick) {
    // Players give several orders in a row, and then do something else.
    if (subtick % (10 * meanDistance) % 40 == 0 && subtick % (10 * meanDistance) < 400)
      if (const CommandRef order = giver.Next(lived, owner.Player)) {
        lived.m_commandManager->ScheduleCommand(Transmit(order), subtick);
        reloaded->m_commandManager->ScheduleCommand(Transmit(order), subtick);
      }
    lived.Subtick();
    reloaded->Subtick();
    if (subtick % LogicTime::SubTicksPerTurn == 0) {
      checksums.push_back(lived.CalculateChecksum());
      compare(*reloaded, checksums.back());
    }
    if (subtick % 100000 == 0)
      for (LogicSolarSystem* system : {&lived, reloaded.get()}) {
        auto fragments = std::make_shared<LogicCommandAddStarFragmentsToRelay>();
        fragments->m_fragmentsToAdd = 100;
        system->m_commandManager->ScheduleCommand(fragments, subtick + 1);
      }
    else if (subtick % 1000 == 0) reloaded = Reload(*reloaded, &ownerOfReloaded);
  }
  CHECK(difference == "");

  LogicReplay& recording = *lived.RecordedReplay;
  recording.SolarSystemId = lived.SolarSystemID;
  for (CommandRef& order : recording.Commands) order = Transmit(order);
  const std::shared_ptr<LogicSolarSystem> replayed = recording.Restart();
  for (size_t turn = 0; turn < checksums.size() && difference.empty(); ++turn) {
    for (int i = 0; i < LogicTime::SubTicksPerTurn; ++i) replayed->Subtick();
    if (replayed->CalculateChecksum() != checksums[turn]) difference = Text("the recording, turn ", turn);
  }
  CHECK(difference == "");
  return owner.Goals;
}
