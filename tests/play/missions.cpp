#include <doctest/doctest.h>

#include <fstream>

#include "logic/commands/cargo/artifacts.h"
#include "logic/commands/cargo/shipments.h"
#include "logic/commands/commandmanager.h"
#include "logic/commands/jumps/stargate.h"
#include "logic/commands/modules/modules.h"
#include "logic/commands/modules/ships.h"
#include "logic/commands/world/buildings.h"
#include "logic/commands/world/names.h"
#include "logic/commands/world/ships.h"
#include "logic/core/datatables.h"
#include "logic/missions/artifactdata.h"
#include "logic/players/alliance/alliance.h"
#include "logic/players/trade/transportitem.h"
#include "logic/ships/capitalship.h"
#include "logic/ships/moduledata.h"
#include "logic/ships/shipdata.h"
#include "logic/ships/travel/waypointtravelcomponent.h"
#include "logic/world/components/researchcomponent.h"
#include "logic/world/components/shipmentteleportcomponent.h"
#include "logic/world/planet.h"
#include "logic/world/spacebuilding.h"
#include "logic/world/spacebuildingdata.h"
#include "net/messages/requests/alliance.h"
#include "net/messages/requests/progress.h"
#include "net/messages/requests/simulation.h"
#include "net/messages/requests/stars.h"
#include "tests/play/orders.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"
#include "tests/soak/seed.h"

namespace {

/// What a ship takes along wherever it goes.
std::vector<std::pair<int, int>> GetModules(const LogicCapitalShip& ship) {
  std::vector<std::pair<int, int>> modules;
  for (const LogicModule& module : ship.GetModules())
    modules.push_back({module.m_data->m_dataIndex, module.FixedUpgradeLevel});
  return modules;
}

/// The tutorial's red star: a battleship clears the way for a transport, and both come back as they were.
void FetchFirstArtifact(const Pilot& pilot) {
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData *battleship = tables.GetBattleship(), *transport = tables.GetTransportShip();

  pilot.Say(LogicMessageSearchForRedStar());
  pilot.PlayUntil([&] { return pilot.Player().RedStarManager.CurrentStarId != 0; });
  const int64_t star = pilot.Player().RedStarManager.CurrentStarId;
  pilot.Say(LogicMessageSearchForRedStar());  // nobody gets a second one, or his ships could not jump to the first

  LogicSpaceBuilding& scanner = pilot.FindBuilding(tables.GetRedStarScanner());
  pilot.Send(battleship, scanner);
  pilot.Send(transport, scanner);
  LogicCapitalShip &warship = *pilot.FindShip(battleship), &carrier = *pilot.FindShip(transport);
  const auto modules = GetModules(warship);
  const std::string name = "Patience";
  pilot.Order(std::make_shared<LogicChangeFleetNameCommand>(carrier, name));
  pilot.PlayUntil([&] { return carrier.FleetName == name; }, 5);
  const int level = carrier.ShipUpgradeLevel;
  pilot.Jump({&warship, &carrier}, scanner, star);
  pilot.PlayUntil([&] { return !pilot.FindShip(battleship); });

  pilot.Visit(star);
  pilot.PlayUntil([&] { return pilot.FindShip(transport) && pilot.FindShip(battleship); });
  LogicPlanet& planet = *pilot.System().GetClosestStaticObject<LogicPlanet>({0, 0});
  REQUIRE(planet.m_lstTradeJobs.size() == 1);
  pilot.Send(battleship, planet);
  pilot.PlayUntil([&] { return !pilot.System().HasKorvathPresence(); });
  pilot.Send(transport, planet);
  pilot.Order(
      std::make_shared<LogicLoadJobOnFleetCommand>(*pilot.FindShip(transport), planet, *planet.m_lstTradeJobs[0]));
  pilot.PlayUntil([&] { return planet.m_lstTradeJobs.empty(); });
  LogicSpaceBuilding& gate = pilot.FindBuilding(tables.GetStargate());
  pilot.Send(transport, gate);
  pilot.Send(battleship, gate);
  pilot.Jump({pilot.FindShip(transport), pilot.FindShip(battleship)}, gate, pilot.Player().HomeSolarSystemId);
  LogicMessageAbandonStar farewell;
  farewell.StarType = 0;
  pilot.Say(std::move(farewell));  // what is on its way keeps its cargo
  pilot.PlayUntil([&] { return !pilot.FindShip(transport); });

  pilot.Visit(pilot.Player().HomeSolarSystemId);
  pilot.PlayUntil([&] {
    const LogicCapitalShip* ship = pilot.FindShip(transport);
    return ship && ship->m_lstCarriedJobs.size() == 1 && pilot.FindShip(battleship);
  });
  pilot.PlayUntil([&] { return pilot.Player().HasCompletedRSTutorial; }, 5);
  CHECK(pilot.FindShip(transport)->FleetName == name);
  CHECK(pilot.FindShip(transport)->ShipUpgradeLevel == level);
  CHECK(GetModules(*pilot.FindShip(battleship)) == modules);
  CHECK(pilot.Player().RedStarManager.NumTransportsSent == 0);
  CHECK(pilot.Player().RedStarManager.NumBattleshipsSent == 0);
}

void FoundAlliance(const Pilot& pilot) {
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = Text("Company ", pilot.Player().HomeSolarSystemId);
  pilot.Say(std::move(founding));
  pilot.PlayUntil([&] { return pilot.Player().AllianceId != 0; }, 10);
}

}  // namespace

TEST_CASE("an artifact from the first red star is researched and gives what it holds") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--objectives", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  FetchFirstArtifact(pilot);
  const LogicDataTables& tables = *LogicDataTables::Instance;
  LogicSpaceBuilding& station = pilot.FindBuilding(tables.GetResearchStation());
  pilot.Send(tables.GetTransportShip(), station);
  const auto* research = station.GetLogicComponent<LogicResearchComponent>();
  pilot.PlayUntil([&] { return !research->HasFreeSlot() || research->m_lstResearchItems[0].Artifact; });
  CHECK(research->m_lstResearchItems[0].Artifact->Artifact->m_dataIndex == 0);
  pilot.PlayUntil([&] { return research->CanCollectAnyItem(); }, 60);
  const LogicHumanPlayer& player = pilot.Player();
  const int credits = player.EconomyManager.m_StoredBC, experience = player.XPManager.XP;
  const int blueprints = player.TechManager.GetBlueprintsForModule(0);
  pilot.Order(std::make_shared<LogicCommandClaimResearchedArtifactRewards>(station, 0));
  pilot.PlayUntil([&] { return player.AchievementManager.NumArtifactsResearched == 1; }, 10);
  CHECK(player.EconomyManager.m_StoredBC == credits + 200);
  CHECK(player.XPManager.XP == experience + 20);
  CHECK(player.TechManager.m_moduleInfos.at(0).BlueprintsCollected == blueprints + 2);

  // From now on he has company.
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = 1;
  pilot.Say(std::move(search));
  pilot.PlayUntil([&] { return player.RedStarManager.CurrentStarId != 0; }, 20);
  pilot.Visit(player.RedStarManager.CurrentStarId);
  CHECK(std::ranges::count(pilot.System().PlayersWithAccess, 0) == 0);
  pilot.PlayUntil([&] {
    return std::ranges::any_of(pilot.System().SortedShips.All(), [](const LogicCapitalShip* ship) {
      return ship->m_data == LogicDataTables::Instance->GetBattleship();
    });
  });
  CHECK(client.IsInStep(100));
}

/// The recording of a mission shows what was seen of it: checksums by subtick.
static void CheckReplay(HeadlessClient& client, int64_t star, const std::map<int, int>& checksums) {
  client.App->m_modeManager.ViewReplayForSystem(star, false);
  client.RunUntil([&] { return client.Heard().Replay != nullptr; });
  const std::shared_ptr<LogicSolarSystem> replayed = client.Heard().Replay->Restart();
  for (const auto& [subtick, checksum] : checksums) {
    while (replayed->CurrentSubtick < subtick) replayed->Subtick();
    CAPTURE(subtick);
    REQUIRE(replayed->CalculateChecksum() == checksum);
  }
  while (replayed->m_star) replayed->Subtick();
  CHECK(replayed->CurrentSubtick ==
        client.Heard().Replay->EndSubtickOrTick);  // though others still look at what is left
}

/// Two allies find it together, play and read how it ends.
static void PlayRedStar(int seed) {
  CAPTURE(seed);
  const TestFolder folder;
  const std::string data =
      CopyData(folder.Path / "data", {{"solar_system_gen_data.csv", "50,  7200", "50,  300"},
                                      {"solar_system_gen_data.csv", "250, -10, 20, 10", "250,  10, 20, 10"},
                                      {"globals.csv", "CorporationCreationCost,2000", "CorporationCreationCost,0"}});
  ServerProcess server(folder.Path, {"--rich-homes", "--objectives", "--seed", std::to_string(seed), "--data", data});
  HeadlessClient first(folder.Path / "first", server), second(folder.Path / "second", server);
  const Pilot pilots[] = {{first}, {second}};
  for (const Pilot& pilot : pilots) {
    pilot.Client.DataFolder = data;
    pilot.Client.Load();
  }
  for (const Pilot& pilot : pilots) pilot.Client.LogIn();
  for (const Pilot& pilot : pilots) FetchFirstArtifact(pilot);
  FoundAlliance(pilots[0]);
  LogicMessageJoinAlliance request;
  request.AllianceId = pilots[0].Player().AllianceId;
  pilots[1].Say(std::move(request));
  pilots[1].PlayUntil([&] { return pilots[1].Player().AllianceId != 0; }, 10);

  const auto getStar = [](const Pilot& pilot) { return pilot.Player().RedStarManager.CurrentStarId; };
  for (const Pilot& pilot : pilots) {
    LogicMessageSearchForRedStar search;
    search.RedStarLevel = 1;
    search.IsPrivateAllianceSearch = true;
    search.JoinExistingAllianceSearch = &pilot != pilots;
    if (search.JoinExistingAllianceSearch) pilot.Client.Play(11000);  // natives leave him his place meanwhile
    pilot.Say(std::move(search));
  }
  for (const Pilot& pilot : pilots) pilot.PlayUntil([&] { return getStar(pilot) != 0; }, 20);
  const int64_t star = getStar(pilots[0]);
  CHECK(getStar(pilots[1]) == star);
  const LogicDataTables& tables = *LogicDataTables::Instance;
  for (const Pilot& pilot : pilots) {
    LogicSpaceBuilding& scanner = pilot.FindBuilding(tables.GetRedStarScanner());
    pilot.Jump({pilot.FindShip(tables.GetBattleship()), pilot.FindShip(tables.GetTransportShip())}, scanner, star);
    pilot.PlayUntil([&] { return !pilot.FindShip(tables.GetBattleship()); }, 60);
    pilot.Visit(star);
    pilot.FindBuilding(tables.GetStargate());
  }
  OrderGiver giver{uint32_t(seed)};
  std::map<int, int> checksums;  // by subtick
  int seconds = 0;
  pilots[0].PlayUntil([&] {
    for (const Pilot& pilot : pilots) pilot.GiveAnyOrder(giver);
    if (getStar(pilots[0]) == 0) return true;
    if (const LogicSolarSystem& shown = pilots[0].System(); shown.m_star)
      checksums[shown.CurrentSubtick] = shown.CalculateChecksum();
    if (++seconds % 40 == 0)  // both look at the first one's home, and the server loads the star anew for them
      for (const int64_t system : {pilots[0].Player().HomeSolarSystemId, star})
        for (const Pilot& pilot : pilots) pilot.Visit(system);
    return false;
  });
  CHECK(giver.Given[15] > 0);
  for (const Pilot& pilot : pilots) {  // both had none, and nobody has less
    CHECK(pilot.Player().RedStarManager.LastStarScore == pilot.Player().InfluencePoints);
    const auto& ships = pilot.Player().ShipInventory.AllShips;
    pilot.PlayUntil(
        [&] { return std::ranges::count(ships, star, &LogicPlayerShipInventory::PlayerShipInfo::ShipSystemId) == 0; },
        60);
  }
  LogicAlliance page;  // an ally may have it open
  page.LoadFromFB(first.Heard().AlliancePage);
  for (const LogicAllianceMember& member : page.m_lstMembers)
    for (const Pilot& pilot : pilots)
      if (member.PlayerInfo.PlayerID == pilot.Player().Id)
        CHECK(member.PlayerInfo.InfluencePoints == pilot.Player().InfluencePoints);

  LogicMessageShareStarSystemView view;
  view.SolarSystemId = star;
  view.EncodedCameraPosZoom = "0!0!100";
  view.ShareMessage = "Look!";
  pilots[0].Say(std::move(view));
  const auto& news = first.Heard().AllianceNews;
  first.RunUntil([&] { return std::ranges::count(news, "Look!", &LogicStreamEntry::entryLine) == 2; });

  std::set<std::string> lines;
  std::string states;
  for (const LogicStreamEntry& entry : news)
    if (entry.EntryType == LogicStreamEntry::RedStarSearch) {
      lines.insert(Text(entry.ID, " of ", entry.sender->PlayerName));
      states += entry.StringParam[0];
    }
  CHECK(lines.size() == 1);  // which both have seen change
  CHECK(!lines.begin()->ends_with(" of "));
  std::ranges::sort(states);
  CHECK(states == "00001122");
  CheckReplay(first, star, checksums);
  CHECK(first.IsInStep(100));
}

/// Two players and bots fight for places and rewards, and the recording shows the same.
static void PlayBlueStar(int seed) {
  CAPTURE(seed);
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", std::to_string(seed)});
  HeadlessClient first(folder.Path / "first", server), second(folder.Path / "second", server);
  const Pilot pilots[] = {{first}, {second}};
  for (const Pilot& pilot : pilots) pilot.Client.Load();
  for (const Pilot& pilot : pilots) pilot.Client.LogIn();
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const auto getFragmentsInRelay = [&] {
    const LogicSpaceBuilding& relay = pilots[0].FindBuilding(tables.GetShipmentRelay());
    return relay.GetLogicComponent<LogicShipmentTeleportComponent>()->NumFragmentsStored;
  };
  const int fullRelay = getFragmentsInRelay();
  for (const LogicSector& sector : pilots[0].System().HexGrid.Sectors)
    if (first.App->SendClientCommand(std::make_shared<LogicCommandActivateShipmentTeleport>(
            pilots[0].FindBuilding(tables.GetShipmentRelay()), sector)))
      break;
  pilots[0].PlayUntil([&] { return getFragmentsInRelay() < fullRelay; }, 5);
  const int fragments = getFragmentsInRelay();
  for (const Pilot& pilot : pilots) pilot.Send(tables.GetBattleship(), pilot.FindBuilding(tables.GetBlueStarScanner()));
  const LogicModuleData& sanctuary = *std::ranges::find_if(tables.m_lstModuleData, &LogicModuleData::JumpToSafety);
  for (const Pilot& pilot : pilots) {  // whose ship escapes is out like all others
    const LogicCapitalShip& ship = *pilot.FindShip(tables.GetBattleship());
    const int level = pilot.Player().TechManager.GetModuleUnlockLevel(sanctuary.m_dataIndex);
    int slot = 0;
    while (!pilot.Client.App->SendClientCommand(
        std::make_shared<LogicInstallModuleCommand>(ship, &sanctuary, slot, level)))
      REQUIRE(++slot < int(ship.ModuleSlots.size()));
    pilot.PlayUntil([&] { return pilot.FindShip(tables.GetBattleship())->GetSanctuary(); }, 10);
  }
  for (const Pilot& pilot : pilots) {
    LogicMessageSearchForBlueStar search;
    search.CommittedShipId = pilot.FindShip(tables.GetBattleship())->ObjectID;
    pilot.Client.App->SendMessageToServer(search);
  }
  const auto getStar = [](const Pilot& pilot) { return pilot.Player().BlueStarManager.CurrentStarId; };
  for (const Pilot& pilot : pilots) pilot.PlayUntil([&] { return getStar(pilot) != 0; }, 60);
  const int64_t star = getStar(pilots[0]);
  CHECK(getStar(pilots[1]) == star);
  for (const Pilot& pilot : pilots) pilot.Visit(star);
  for (const Pilot& pilot : pilots) pilot.PlayUntil([&] { return pilot.FindShip(tables.GetBattleship()); }, 60);

  OrderGiver giver{uint32_t(seed)};
  std::map<int, int> checksums;  // by subtick
  pilots[0].PlayUntil([&] {
    for (const Pilot& pilot : pilots) pilot.GiveAnyOrder(giver);
    const LogicSolarSystem& system = pilots[0].System();
    if (system.m_star) checksums[system.CurrentSubtick] = system.CalculateChecksum();
    return getStar(pilots[0]) == 0;
  });
  for (const Pilot& pilot : pilots) {
    const LogicStarManager& mission = pilot.Player().BlueStarManager;
    CHECK(mission.LastStarId == star);
    const int place = mission.LastStarScore;
    CHECK(place >= 1);
    CHECK(place <= 5);
    CHECK(mission.OwnShipAliveInBlueStar() == (place == 1));
    CHECK(mission.LastMatchFRAwarded == Globals().BlueStar_Fragments[size_t(place - 1)]);
    CHECK(pilot.Player().BlueStarFragments == mission.LastMatchFRAwarded);
  }
  pilots[0].Visit(pilots[0].Player().HomeSolarSystemId);
  pilots[0].PlayUntil([&] { return getFragmentsInRelay() == fragments + pilots[0].Player().BlueStarFragments; }, 5);

  CheckReplay(first, star, checksums);
  CHECK(first.IsInStep(100));

  // The season ends, and pays for it.
  constexpr int halfAMonth = 15 * 86400 * 1000;
  const int crystals = pilots[0].Player().GetPremiumCurrency();
  for (int i = 0; i < 2; ++i) server.Restart(halfAMonth);
  first.Link = server.Settings;
  first.Start();
  CHECK(pilots[0].Player().BlueStarFragments == 0);
  CHECK(pilots[0].Player().GetPremiumCurrency() > crystals);
}

TEST_CASE("who presses twice sends one ship to a blue star") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  const LogicDataTables& tables = *LogicDataTables::Instance;
  const LogicCapitalShipData& row = *tables.GetBattleship();
  LogicSpaceBuilding& scanner = pilot.FindBuilding(tables.GetBlueStarScanner());
  const auto getShips = [&] {
    std::vector<const LogicCapitalShip*> ships;
    for (const LogicCapitalShip& ship : pilot.System().SortedShips)
      if (ship.m_data == &row) ships.push_back(&ship);
    return ships;
  };
  pilot.Order(std::make_shared<LogicDisbandFleetCommand>(*pilot.FindShip(tables.GetMinerShip())));  // to have room
  pilot.Client.Play(1000);
  pilot.Order(std::make_shared<LogicCommandProduceShip>(pilot.FindBuilding(tables.GetShipyard()), row,
                                                        LogicCommandProduceShip::GetShipCost(row, pilot.Player()),
                                                        pilot.Player().TechManager.GetShipUnlockedLevel(row)));
  pilot.PlayUntil([&] { return getShips().size() == 2; }, 10);
  for (const LogicCapitalShip* const ship : getShips()) pilot.Order(pilot.GetOrderToMove(*ship, scanner));
  const auto isDocked = [&](const LogicCapitalShip* ship) { return ship->DockedObjectID() == scanner.ObjectID; };
  pilot.PlayUntil([&] { return std::ranges::all_of(getShips(), isDocked); });
  for (const LogicCapitalShip* const ship : getShips()) {
    LogicMessageSearchForBlueStar search;
    search.CommittedShipId = ship->ObjectID;
    pilot.Say(std::move(search));
  }
  pilot.PlayUntil([&] { return pilot.Player().BlueStarManager.CurrentStarId != 0; }, 60);
  pilot.PlayUntil([&] { return getShips().size() == 1; }, 10);
  CHECK(!getShips()[0]->PendingJump);
  CHECK(client.IsInStep(10));
}

TEST_CASE("two allies play a red star from the search to its result") { PlayRedStar(7); }
TEST_CASE("a blue star's match ends with places and rewards") { PlayBlueStar(7); }

TEST_SUITE("soak" * doctest::skip()) {
  TEST_CASE("twenty red and blue stars stay in step") {
    for (int match = 0; match < 20; ++match) {
      PlayRedStar(GetFirstSeed(200) + match);
      PlayBlueStar(GetFirstSeed(200) + match);
    }
  }
}

namespace {

/// Two alliances of one player each, with a battleship of both in their white star. There a tick takes 5 seconds.
struct War {
  const std::string Lifetime;
  TestFolder Folder;
  const std::string Data =
      CopyData(Folder.Path / "data", {{"stars.csv", "600,                  12", "50,0"},
                                      {"solar_system_gen_data.csv", "50,  7200", "5000,7200"},
                                      {"solar_system_gen_data.csv", "432000", Lifetime},
                                      {"globals.csv", "5!10!15", "1!10!15"},
                                      {"globals.csv", "Seconds_WS,600", "Seconds_WS,5"},
                                      {"globals.csv", "CorporationCreationCost,2000", "CorporationCreationCost,0"}});
  ServerProcess Server{Folder.Path, {"--rich-homes", "--seed", "5", "--data", Data}};
  HeadlessClient First{Folder.Path / "first", Server}, Second{Folder.Path / "second", Server};
  const Pilot Pilots[2] = {{First}, {Second}};
  int64_t Star = 0;

  explicit War(int seconds = 300) : Lifetime(std::to_string(seconds)) {
    LogIn();
    const LogicDataTables& tables = *LogicDataTables::Instance;
    for (const Pilot& pilot : Pilots)
      pilot.Send(tables.GetBattleship(), pilot.FindBuilding(tables.GetWhiteStarScanner()));
    for (const Pilot& pilot : Pilots) FoundAllianceAndSearch(pilot);
    for (const Pilot& pilot : Pilots) pilot.PlayUntil([&] { return GetStar(pilot) != 0; }, 10);
    Star = GetStar(Pilots[0]);
    CHECK(GetStar(Pilots[1]) == Star);
    for (const Pilot& pilot : Pilots) {
      pilot.Jump({pilot.FindShip(tables.GetBattleship())}, pilot.FindBuilding(tables.GetWhiteStarScanner()), Star);
      pilot.PlayUntil([&] { return !pilot.FindShip(tables.GetBattleship()); }, 60);
      pilot.Visit(Star);
      pilot.PlayUntil([&] { return pilot.FindShip(tables.GetBattleship()); }, 60);
    }
  }

  void LogIn() {
    for (HeadlessClient* client : {&First, &Second}) {
      client->DataFolder = Data;
      client->Link = Server.Settings;
      client->Load();
    }
    First.LogIn();
    Second.LogIn();
  }

  static void FoundAllianceAndSearch(const Pilot& pilot) {
    FoundAlliance(pilot);
    LogicMessageSearchForWhiteStar search;
    search.MatchSize = 1;
    pilot.Say(std::move(search));
  }

  static int64_t GetStar(const Pilot& pilot) {
    return pilot.Player().WhiteStarInfo ? pilot.Player().WhiteStarInfo->StarID : 0;
  }
  int GetTick() const { return Pilots[0].System().m_tickConfig->LastSimulatedTick; }
  LogicCapitalShip& Ship() const { return *Pilots[0].FindShip(LogicDataTables::Instance->GetBattleship()); }

  /// Has the first player's ship leave its gate after a tick, and gives that. The way was longer when he planned it.
  int PlanMove(int ticksFromNow) {
    LogicMessageAddFutureCommand plan;
    plan.SolarSystemId = Star;
    plan.FutureCommand =
        Pilots[0].GetOrderToMove(Ship(), *Pilots[0].System().GetClosestStaticObject<LogicPlanet>({0, 0}));
    plan.FutureCommand->ScheduledSubtickOrTick = GetTick() + ticksFromNow;
    static_cast<LogicFuelCostCommand&>(*plan.FutureCommand).m_fuelCost += 5;
    Pilots[0].Say(std::move(plan));
    First.RunUntil([&] { return First.Heard().FutureOrders.size() == 1; });
    return First.Heard().FutureOrders[0].begin()->first;
  }

  /// The first player has better battleships designed, while both are at home.
  void ImproveShip() const {
    const LogicCapitalShipData& row = *LogicDataTables::Instance->GetBattleship();
    LogicMessageUpgradeShipDesign design;
    design.ShipDataIndex = row.m_dataIndex;
    const int level = design.LevelToUpgradeTo = Pilots[0].Player().TechManager.GetShipUnlockedLevel(row) + 1;
    design.Cost = LogicMessageUpgradeShipDesign::GetCost(row, level, Pilots[0].Player());
    for (const Pilot& pilot : Pilots) pilot.Visit(pilot.Player().HomeSolarSystemId);
    Pilots[0].Say(std::move(design));
    Pilots[0].Say(LogicMessageFinishShipDesignNow());
    Pilots[0].PlayUntil([&] { return Pilots[0].Player().TechManager.GetShipUnlockedLevel(row) == level; }, 10);
    Pilots[0].Client.Play(2000);
    for (const Pilot& pilot : Pilots) pilot.Visit(Star);
    CHECK(Ship().ShipUpgradeLevel == level);
  }

  /// All kinds of orders, now and then a look at home, and a server that is killed between them.
  void LiveThrough(uint32_t seed) {
    OrderGiver giver{seed};
    std::mt19937 chance(seed);
    for (int turn = 0; turn < 60; ++turn) {
      for (const Pilot& pilot : Pilots) pilot.GiveAnyOrder(giver);
      First.Play(1000);
      if (turn == 40) {
        Server.Restart(int(chance() % 20000));
        LogIn();
      }
      const Pilot& traveller = Pilots[chance() % 2];
      if (chance() % 8 == 0) traveller.Visit(traveller.Player().HomeSolarSystemId);
      if (chance() % 4 == 0 || turn == 40)
        for (const Pilot& pilot : Pilots) pilot.Visit(Star);
    }
    for (const Pilot& pilot : Pilots) pilot.Visit(Star);
  }

  /// What the first player's time machine would show now.
  LogicTimeMachine Foresee() const {
    LogicSolarSystem& system = Pilots[0].System();
    const auto present = std::make_shared<LogicSolarSystem>(Star);
    present->LoadFromFB(system.SaveToFB());
    present->VisitSolarSystem(system.CurrentSubtick);
    present->m_nextTickSubtick = system.m_nextTickSubtick;
    for (const PendingCommand& pending : system.m_commandManager->GetScheduledCommands())
      present->m_commandManager->ScheduleCommand(pending.cmd, pending.subtick);
    const auto& plans = First.Heard().FutureOrders;
    LogicTimeMachine machine;
    machine.Initialize(present, plans.empty() ? CommandsByTick() : plans.back(), true);
    return machine;
  }

  /// Plays to the end of the star, and checks that it was foreseen, and that its recording shows the same.
  void PlayToTheEnd() {
    LogicTimeMachine future = Foresee();
    std::map<int, std::pair<int, int>> turns;  // of each tick the last subtick and checksum, when its orders have run
    Pilots[0].PlayUntil([&] {
      const LogicSolarSystem& system = Pilots[0].System();
      if (system.m_star)  // then the last ships leave, which no recording shows
        turns[GetTick()] = {system.CurrentSubtick, system.CalculateChecksum()};
      return GetStar(Pilots[0]) == 0;
    });
    for (const Pilot& pilot : Pilots) CHECK(pilot.Player().AchievementManager.TotalWhiteStarMissions == 1);

    First.App->m_modeManager.ViewReplayForSystem(Star, false);
    First.RunUntil([&] { return First.Heard().Replay != nullptr; });
    const std::shared_ptr<LogicSolarSystem> replayed = First.Heard().Replay->Restart();
    for (const auto& [tick, turn] : turns) {
      future.AdvanceToFutureTick(tick);
      replayed->CatchUpToTick(tick, replayed->m_commandManager->ClientPreviewCommands);
      for (LogicSolarSystem* const shown : {future.SS0.get(), replayed.get()}) {
        shown->VisitSolarSystem(turn.first);  // this and the next only live time moves
        shown->m_nextTickSubtick = (tick + 1) * 100;
        CAPTURE(tick);
        REQUIRE(shown->CalculateChecksum() == turn.second);
      }
    }
  }
};

}  // namespace

TEST_CASE("in a white star an order for the future runs in its tick, and only allies see it before") {
  War war;
  const int tick = war.PlanMove(2), gate = war.Ship().DockedObjectID();
  LogicMessageFutureCommandsForAllianceRequest question;
  question.StarSystemId = war.Star;
  war.Pilots[1].Say(std::move(question));
  war.Second.RunUntil([&] { return war.Second.Heard().FutureOrders.size() == 2; });
  CHECK(war.Second.Heard().FutureOrders[1].empty());
  war.Pilots[0].PlayUntil([&] { return war.Ship().DockedObjectID() != gate; }, 30);
  CHECK(war.GetTick() == tick + 1);
  war.ImproveShip();
  war.PlayToTheEnd();
  CHECK(war.First.IsInStep(100));
}

TEST_CASE("a planned order for which there is no hydrogen lapses, and takes no crystals") {
  War war;
  const LogicHumanPlayer& player = war.Pilots[0].Player();
  const int gate = war.Ship().DockedObjectID(), due = war.PlanMove(2);
  LogicMessageSearchForRedStar waste;
  waste.RedStarLevel = 1;
  war.Pilots[0].Say(std::move(waste));
  war.Pilots[0].PlayUntil([&] { return player.EconomyManager.GetStoredFuel() == 0; }, 5);
  const int crystals = player.GetPremiumCurrency();
  war.Pilots[0].PlayUntil([&] { return war.GetTick() == due + 3; }, 60);
  CHECK(war.Ship().DockedObjectID() == gate);
  CHECK(player.GetPremiumCurrency() == crystals);
  CHECK(player.InboxManager.m_messagesList.back().StringParam == "TID_INBOX_ORDER_LAPSED");
  CHECK(war.First.Heard().FutureOrders.back().empty());  // nothing foresees it any more
}

TEST_CASE("a search for a red star that ends without one gives back the crystals for missing hydrogen, too") {
  War war;
  const Pilot& pilot = war.Pilots[0];
  const int hydrogen = pilot.Player().EconomyManager.GetStoredFuel(), crystals = pilot.Player().GetPremiumCurrency();
  LogicMessageSearchForRedStar search;
  search.RedStarLevel = 1;
  search.IsPrivateAllianceSearch = true;
  pilot.Say(std::move(search));
  pilot.PlayUntil([&] { return pilot.Player().RedStarManager.Searching; }, 5);
  CHECK(pilot.Player().GetPremiumCurrency() < crystals);
  war.Server.Stop();
  war.Server.Restart();
  war.LogIn();
  REQUIRE(pilot.Player().RedStarManager.Searching);
  pilot.Say(LogicMessageLeaveAlliance());
  pilot.PlayUntil([&] { return !pilot.Player().RedStarManager.Searching; }, 5);
  CHECK(pilot.Player().EconomyManager.GetStoredFuel() == hydrogen);
  CHECK(pilot.Player().GetPremiumCurrency() == crystals);
}

TEST_CASE("what a home earns while its owner is away pays for the orders that he has planned") {
  constexpr int away = 3 * 3600;
  War war(2 * away);
  const Pilot& pilot = war.Pilots[0];
  const int gate = war.Ship().DockedObjectID();
  war.PlanMove(4);
  LogicMessageSearchForRedStar waste;
  waste.RedStarLevel = 1;
  pilot.Say(std::move(waste));
  pilot.PlayUntil([&] { return pilot.Player().EconomyManager.GetStoredFuel() == 0; }, 5);
  CHECK(war.Server.Stop() == 0);
  war.Server.Restart(away * 1000);
  war.LogIn();
  pilot.Visit(war.Star);
  const LogicCapitalShip* const ship = pilot.FindShip(LogicDataTables::Instance->GetBattleship());
  CHECK((!ship || ship->DockedObjectID() != gate));  // it may have lost a fight there
  CHECK(std::ranges::count(pilot.Player().InboxManager.m_messagesList, "TID_INBOX_ORDER_LAPSED",
                           &LogicInboxMessage::StringParam) == 0);
}

TEST_CASE("whoever planned an order for a ship that has left is told that it lapsed") {
  War war;
  const Pilot& pilot = war.Pilots[0];
  war.PlanMove(4);
  auto& gate = dynamic_cast<LogicSpaceBuilding&>(*pilot.System().GetGameObjectById(war.Ship().DockedObjectID()));
  pilot.Jump({&war.Ship()}, gate, pilot.Player().HomeSolarSystemId);
  const auto& letters = pilot.Player().InboxManager.m_messagesList;
  pilot.PlayUntil(
      [&] { return std::ranges::count(letters, "TID_INBOX_ORDER_REFUSED", &LogicInboxMessage::StringParam) == 1; }, 60);
}

TEST_CASE("a planned way goes on from where the order before it leads, whatever was planned between them") {
  War war;
  const Pilot& pilot = war.Pilots[0];
  const int tick = war.PlanMove(2);
  LogicMessageAddFutureCommand plan;
  plan.SolarSystemId = war.Star;
  plan.FutureCommand = pilot.GetOrderToMove(war.Ship(), *pilot.System().SortedStaticObjects.All().back());
  plan.FutureCommand->ScheduledSubtickOrTick = tick;  // its price is that from the gate
  pilot.Say(std::move(plan));
  pilot.PlayUntil([&] { return war.Ship().GetWaypointTravelComponent()->m_waypoints.size() == 2; }, 30);
}

TEST_CASE("nobody makes the plans of his allies too long to be read") {
  War war;
  const auto order = std::make_shared<LogicCommandActivateStargate>();
  order->m_ships.assign(12000, 1);
  order->ScheduledSubtickOrTick = war.GetTick() + 5;
  LogicMessageAddFutureCommand plan;
  plan.SolarSystemId = war.Star;
  plan.FutureCommand = order;
  for (int i = 0; i < 2; ++i) war.Pilots[0].Say(LogicMessageAddFutureCommand(plan));
  LogicMessageFutureCommandsForAllianceRequest question;
  question.StarSystemId = war.Star;
  war.Pilots[0].Say(std::move(question));
  war.First.RunUntil([&] { return !war.First.Heard().FutureOrders.empty(); });
  CHECK(war.First.Heard().FutureOrders.back().empty());
}

TEST_CASE("a white star goes on while the server is away") {
  War war;
  const int tick = war.PlanMove(0), gate = war.Ship().DockedObjectID();
  CHECK(tick > war.GetTick());  // the order comes too late for the one that it was for
  CHECK(war.Server.Stop() == 0);
  war.Server.Restart(40000);
  war.LogIn();
  for (const Pilot& pilot : war.Pilots) pilot.Visit(war.Star);
  CHECK(war.GetTick() > tick + 4);
  CHECK(war.Ship().DockedObjectID() != gate);
  const std::filesystem::path replays = war.Folder.Path / "state/replays";  // of missions that began later and are over
  std::filesystem::create_directories(replays);
  for (int i = 0; i < 1000; ++i) std::ofstream(replays / std::to_string(war.Star + 1 + i));
  war.PlayToTheEnd();
  CHECK(war.First.IsInStep(100));
}

TEST_CASE("natives bring relics home from a white star, as opponents and as allies") {
  const TestFolder folder;
  const std::string data =
      CopyData(folder.Path / "data", {{"stars.csv", "600,                  12", "50,0"},
                                      {"solar_system_gen_data.csv", "432000", "300"},
                                      {"planets.csv", "180,              30", "5,30"},
                                      {"planets.csv", "360,              45", "5,45"},
                                      {"planets.csv", "720,              60", "5,60"},
                                      {"capital_ships.csv", "Trade,100", "Trade,10000"},
                                      {"globals.csv", "5!10!15", "2!10!15"},
                                      {"globals.csv", "RelicLoadTicks,10", "RelicLoadTicks,1"},
                                      {"globals.csv", "Seconds_WS,600", "Seconds_WS,5"},
                                      {"globals.csv", "CorporationCreationCost,2000", "CorporationCreationCost,0"}});
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5", "--data", data});
  HeadlessClient client(folder.Path / "client", server);
  client.DataFolder = data;
  client.Start();
  const Pilot pilot{client};
  FoundAlliance(pilot);
  client.Play(30000);  // until some have joined
  LogicMessageSearchForWhiteStar search;
  search.MatchSize = 2;
  pilot.Say(std::move(search));
  const auto getStar = [&] { return pilot.Player().WhiteStarInfo ? pilot.Player().WhiteStarInfo->StarID : 0; };
  pilot.PlayUntil([&] { return getStar() != 0; }, 60);
  pilot.Visit(getStar());
  const int credits = pilot.Player().EconomyManager.m_StoredBC;
  int score = 0, rivalsScore = 0;
  pilot.PlayUntil([&] {
    if (const auto& stats = pilot.System().WhiteStarStats) score = stats->Score1, rivalsScore = stats->Score2;
    return getStar() == 0;
  });
  CHECK(score > 0);
  CHECK(rivalsScore > score);  // he has sent nothing
  pilot.PlayUntil([&] { return !pilot.Player().InboxManager.m_messagesList.empty(); }, 5);
  const LogicInboxMessage& letter = pilot.Player().InboxManager.m_messagesList.back();
  CHECK(letter.StringParam == "TID_INBOX_WHITE_STAR_LOST");
  CHECK(letter.TIDParam == Text(score, "!", rivalsScore, "!60000!2000"));
  const LogicEconomyManager& economy = pilot.Player().EconomyManager;
  CHECK(economy.m_StoredBC == credits + 60000);  // in full, whatever the storage holds
  CHECK(economy.m_StoredBC > economy.MaxBCStorage);
  CHECK(client.IsInStep(100));
}

TEST_SUITE("soak" * doctest::skip()) {
  TEST_CASE("twenty white stars stay in step, through killed servers too") {
    for (int match = 0; match < 20; ++match) {
      const int seed = GetFirstSeed(300) + match;
      CAPTURE(seed);
      War war;
      war.LiveThrough(uint32_t(seed));
      war.PlayToTheEnd();
      CHECK(war.First.IsInStep(100));
    }
  }
}
