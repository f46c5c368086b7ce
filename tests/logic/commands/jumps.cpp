#include <doctest/doctest.h>

#include "logic/commands/jumps/serverjumps.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/missions/artifactdata.h"
#include "logic/missions/gendata.h"
#include "logic/missions/home.h"
#include "logic/missions/redstar.h"
#include "logic/missions/redstargenerator.h"
#include "logic/players/humanplayer.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "tests/logic/role.h"
#include "tests/logic/ships/homestar.h"

static constexpr int64_t Home = 77, RedStar = 1001;

namespace {
/// The server's part in a jump: takes the ships out of one star and puts them into another.
struct Carrier : LogicSolarSystemListener {
  std::vector<int> Leaving;
  std::vector<std::vector<uint8_t>> Ships;

  void JumpShipsToOtherSystem(const std::vector<LogicCapitalShip*>& fleets, int64_t, int64_t) override {
    for (const LogicCapitalShip* ship : fleets) Leaving.push_back(ship->ObjectID);
  }
  void StartJumpNow(const std::vector<LogicCapitalShip*>& ships) override {
    for (LogicCapitalShip* ship : ships) Ships.push_back(ship->SaveToFB());
  }

  /// Docks them at an object, and gives the first.
  LogicCapitalShip& Carry(LogicSolarSystem& from, LogicSolarSystem& to, const LogicStaticObject& gate) {
    LogicCommandStartJumpingShip departure;
    departure.ShipIDs = std::exchange(Leaving, {});
    departure.ExecuteForSolarSystem(from);
    LogicAddIncomingJumpFleetCommand arrival;
    for (const std::vector<uint8_t>& bytes : std::exchange(Ships, {})) {
      LogicCapitalShip ship;
      ship.LoadFromFB(bytes);
      ship.SetDockedObjectID(gate.ObjectID);
      arrival.m_fleetData.push_back(ship.SaveToFB());
    }
    arrival.ExecuteForSolarSystem(to);
    return *to.SortedShips.All()[to.SortedShips.size() - arrival.m_fleetData.size()];
  }
};
}  // namespace

/// What has to be the same after a journey.
static std::string Describe(const LogicCapitalShip& ship) {
  std::string text = Text(ship.FleetName, " ", ship.m_data->m_name, ship.ShipUpgradeLevel);
  for (const LogicModule& module : ship.GetModules())
    text += Text(" ", module.m_data->m_name, module.FixedUpgradeLevel);
  return text;
}

TEST_CASE("ships go to a red star and come home with their artifact, and pay for each way") {
  const ServerRole server;
  const LogicDataTables& tables = *LogicDataTables::Instance;
  Carrier carrier;
  LogicHumanPlayer player;
  player.Id = 5;
  player.HomeSolarSystemId = Home;
  player.EconomyManager.LoadDefault();
  player.EconomyManager.SetBCIncomeForSolarSystem(Home, 0, 100000, 0, 100000, 0, 0);
  player.EconomyManager.m_storedFuel = 50000;
  player.TutorialManager.TutorialStep = 1000;
  player.RedStarManager.CurrentStarId = RedStar;

  LogicSolarSystem home(Home), redStar(RedStar);
  home.Listener = redStar.Listener = &carrier;
  HomeSystem::CreateRich(home, player.CreateNewPlayerInfo(), 1000, 1);
  LogicRedStarSystemGenerator::GenerateSolarSystem(redStar, *tables.GetRedStarGenData(), 1, {Home}, {player.Id}, 0, 0);
  redStar.m_lstAllPlayersInThisSystem[player.Id] = std::make_unique<LogicPlayerInfo>(player.CreateNewPlayerInfo());
  const auto findGate = [&](LogicSolarSystem& system, const LogicSpaceBuildingData* row) -> LogicStaticObject& {
    for (LogicStaticObject& object : system.SortedStaticObjects)
      if (object.m_data == row && object.OwnerPlayerId == player.Id) return object;
    throw DataError("there is no gate");
  };
  LogicStaticObject& scanner = findGate(home, tables.GetRedStarScanner());
  LogicStaticObject& gate = findGate(redStar, tables.GetStargate());

  const auto addShip = [&](const char* kind) -> LogicCapitalShip& {
    auto ship = std::make_unique<LogicCapitalShip>(tables.GetShipByName(kind), true);
    ship->SetOwnerPlayer(player.Id);
    ship->UpgradeToLevel(2);
    return home.AddFleet(std::move(ship), false, &scanner);
  };
  LogicCapitalShip& battleship = addShip("Battleship");
  LogicCapitalShip& transport = addShip("Transport");
  battleship.FleetName = "Comet";
  battleship.AddModule(*tables.GetModuleByName("PassiveShield"), 4, 1, true);
  transport.AddModule(*tables.GetModuleByName("Rush"), 7, 0, true);
  const std::string battleshipAtHome = Describe(battleship), transportAtHome = Describe(transport);
  transport.AddTradeJob(std::make_unique<LogicTransportItem>());

  const auto jump = [&](const std::vector<LogicCapitalShip*>& ships, LogicStaticObject& from, int64_t target) {
    const bool isLeavingHome = target == RedStar;
    LogicCommandActivateStargate order(ships, false, target, isLeavingHome, !isLeavingHome, from);
    const int hydrogen = player.EconomyManager.m_storedFuel;
    order.m_returningFromRS = false;  // does not travel
    const auto getSent = [&] {
      return std::pair(player.RedStarManager.NumBattleshipsSent, player.RedStarManager.NumTransportsSent);
    };
    const auto sent = getSent();
    REQUIRE(order.IsValidCommandForPlayer(player));
    order.PostProcessForPlayer(player, false);
    CHECK((player.EconomyManager.m_storedFuel == hydrogen && getSent() == sent));
    REQUIRE(order.IsValidCommandForPlayer(player));
    REQUIRE(order.IsValidCommandForSolarSystem(*from.m_solarSystem, player.Id));
    order.ExecuteForSolarSystem(*from.m_solarSystem);
    CHECK(player.EconomyManager.m_storedFuel == hydrogen - LogicCommandActivateStargate::GetFuelCost(ships));
    CHECK(!order.IsValidCommandForSolarSystem(*from.m_solarSystem, player.Id));  // they are on their way
  };
  jump({&battleship, &transport}, scanner, RedStar);
  CHECK((player.RedStarManager.NumBattleshipsSent == 1 && player.RedStarManager.NumTransportsSent == 1));

  LogicCapitalShip& arrived = carrier.Carry(home, redStar, gate);
  LogicCapitalShip& arrivedTransport = *redStar.SortedShips.All().back();
  CHECK(Describe(arrived) == battleshipAtHome);
  CHECK(Describe(arrivedTransport) == transportAtHome);
  CHECK((arrivedTransport.m_lstCarriedJobs.empty() && arrivedTransport.HomeSystemID == Home));
  auto artifact = std::make_unique<LogicTransportItem>();
  artifact->Artifact = &tables.m_lstArtifactData[1];
  arrivedTransport.AddTradeJob(std::move(artifact));

  jump({&arrived, &arrivedTransport}, gate, Home);
  CHECK((player.RedStarManager.NumBattleshipsSent == 0 && player.RedStarManager.NumTransportsSent == 0));
  CHECK(redStar.RedStarStats->ScoreFromArtifactsRetrieved == tables.m_lstArtifactData[1].InfluencePoints);

  LogicStaticObject& station = findGate(home, tables.GetResearchStation());
  CHECK(Describe(carrier.Carry(redStar, home, scanner)) == battleshipAtHome);
  LogicCapitalShip& returned = *home.SortedShips.All().back();
  CHECK(Describe(returned) == transportAtHome);
  REQUIRE(returned.m_lstCarriedJobs.size() == 1);
  CHECK(returned.m_lstCarriedJobs[0]->ShipmentUID > 0);
  returned.TravelTo(station);
  do RunTicks(home, 1);
  while (returned.IsMoving());
  CHECK(returned.m_lstCarriedJobs.empty());
  CHECK(station.GetLogicComponent<LogicResearchComponent>()->m_lstResearchItems[0].Artifact->Artifact->m_dataIndex ==
        1);
}
