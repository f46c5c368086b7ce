#include <doctest/doctest.h>

#include <fstream>

#include "logic/commands/server/server.h"
#include "logic/commands/world/planets.h"
#include "logic/world/planet.h"
#include "net/messages/requests/simulation.h"
#include "net/messages/requests/social.h"
#include "net/messages/requests/stars.h"
#include "net/wire/compression.h"
#include "tests/play/bareclient.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

// The disk is full, the clock leaps, a rule fails: no player loses anything, and nobody is left without an answer.

namespace fs = std::filesystem;

TEST_CASE("a world belongs to one server, and what cannot be written or read is told and left alone") {
  const TestFolder folder;
  const fs::path state = folder.Path / "state/state", accounts = folder.Path / "state/accounts";
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  CHECK_THROWS(ServerProcess(folder.Path));

  fs::create_directory(accounts);  // nothing can be written over a folder
  HeadlessClient client(folder.Path / "client", server);
  client.Load();
  ClientApplication::CurrentAccountInfoProvider = std::make_shared<AccountInfoProvider>(folder.Path);
  client.App->StartServerThread();
  client.RunUntil([] { return false; });
  CHECK(client.Heard().LostConnections == std::vector{int(LogicMessageLoginResult::ServerError)});
  fs::remove(accounts);
  client.Start();

  fs::create_directory(state);
  client.Play(31000);
  CHECK(std::ranges::count(client.Heard().Notices, LogicMessageSimpleInfo::CustomTID) == 1);  // he can read it
  fs::remove(state);
  client.Play(4000);
  CHECK(fs::is_regular_file(state));  // it has not waited for the next half minute
  fs::remove(state);
  fs::create_directory(state);
  CHECK(server.Stop() == 2);
  CHECK_THROWS(ServerProcess(folder.Path));
  CHECK(fs::is_directory(state));
}

TEST_CASE("a damaged world is told of, and the one before it goes on") {
  const TestFolder folder;
  const fs::path state = folder.Path / "state/state", before = folder.Path / "state/state.before";
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  client.Play(65000);
  server.Stop();
  {
    std::fstream file(state, std::ios::in | std::ios::out | std::ios::binary);
    file.seekp(std::streamoff(fs::file_size(state) / 2));
    file.put('!').put('?');
  }
  CHECK_THROWS(ServerProcess(folder.Path));
  fs::remove(state);
  CHECK_THROWS(ServerProcess(folder.Path));  // a new world would soon take the place of the good copy
  fs::rename(before, state);
  fs::remove(folder.Path / "state/accounts");  // the world knows them, too
  server.Restart();
  client.Link = server.Settings;
  client.Start();
  CHECK(client.App->m_localPlayer->XPManager.XP > 0);
}

TEST_CASE("game data that is edited counts from the next start on: for homes at once, for no recording of before") {
  const TestFolder folder;
  const std::string data = CopyData(folder.Path / "data", {});
  ServerProcess server(folder.Path, {"--rich-homes", "--objectives", "--seed", "5", "--data", data});
  HeadlessClient client(folder.Path / "client", server);
  client.DataFolder = data;
  client.Start();
  const Pilot pilot{client};
  pilot.Say(LogicMessageSearchForRedStar());
  pilot.PlayUntil([&] { return pilot.Player().RedStarManager.CurrentStarId != 0; }, 10);
  client.Play(31000);
  const int credits = pilot.Player().EconomyManager.TotalBCChangePerHr, version = Globals().ReplayVersion;
  const CsvHashes hashes(LogicDataTables::s_csvFilenames);

  ChangeData(data, {{"globals.csv", Text("ReplayVersion,", version), Text("ReplayVersion,", version + 1)},
                    {"planets.csv", "temperate,                  30,                 1",
                     "temperate,                  30,                 9"}});
  BareClient other(server);
  LogicMessageRequestCsv request;
  request.FilenameHashes = {MD5Helper::Calculate32BitHash("globals.csv")};
  const auto file = other.Ask<LogicMessageCsvFile>(std::move(request)).data;
  CHECK(MD5Helper::getMD5Hash(Compression::Decompress(file)) ==
        hashes.FilenameHashToMD5Map.at(MD5Helper::Calculate32BitHash("globals.csv")));

  server.Restart();
  client.Link = server.Settings;
  client.Start();
  CHECK(pilot.Player().EconomyManager.TotalBCChangePerHr > 2 * credits);
  CHECK(pilot.Player().EconomyManager.TotalBCChangePerHr == pilot.System().GetBCChangeRateForPlayer(pilot.Player().Id));
  server.Order("clock 86400000");
  client.Play(1000);
  CHECK(pilot.Player().RedStarManager.LastStarId != 0);
  CHECK(pilot.Player().RedStarManager.ReplayVersion == version);
}

TEST_CASE("who has made an account and never looked at his home is forgotten after a day, and nobody else") {
  const TestFolder folder;
  ServerProcess server(folder.Path);
  auto player = std::make_unique<HeadlessClient>(folder.Path / "client", server);
  player->Start();
  player->App->EnsureCurrentSolarSystemIsSimulating();
  player->Play(2000);
  const int64_t playerId = player->App->m_localPlayer->Id;
  auto passerBy = std::make_unique<BareClient>(server);
  passerBy->LogIn("Passer-by");
  const int64_t passerById = passerBy->Id;
  BareClient witness(server);
  witness.LogIn();
  const auto findName = [&](int64_t id) {
    LogicMessageAskForPlayerInfo question;
    question.PlayerId = id;
    return witness.Ask<LogicMessagePlayerInfoResponse>(std::move(question)).PlayerInfoResponse.PlayerName;
  };
  LogicMessageVisitSolarSystem visit;  // which begins nothing
  visit.id = passerById;
  witness.Say(std::move(visit));
  LogicMessageAddCommand beginning;
  beginning.RequestedCommand = std::make_shared<LogicCommandStartSimulation>();
  witness.Say(std::move(beginning));
  witness.Listen(2000);
  witness.Say(LogicMessageReturnHome());
  player.reset();
  passerBy.reset();
  witness.Listen(31000);
  CHECK(findName(passerById) == "Passer-by");
  server.Order("clock 90000000");
  witness.Listen(31000);
  CHECK(findName(passerById).empty());
  CHECK(!findName(playerId).empty());
}

TEST_CASE("a server that was held up gives its stars the time that they missed") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  client.Play(1000);
  const int subtick = client.App->CurrentSolarSystem->CurrentSubtick;
  server.Order("stall 3000");
  client.Play(2000);
  CHECK(client.App->CurrentSolarSystem->CurrentSubtick == subtick + 100);
  CHECK(client.IsInStep(6));
}

TEST_CASE("homes and missions get the time that their machine has slept, and a clock that is set back stops nobody") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--objectives", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  const auto getPlanet = [&] { return pilot.System().GetClosestStaticObject<LogicPlanet>({0, 0}, pilot.Player().Id); };
  pilot.Order(std::make_shared<LogicUpgradePlanetCommand>(*getPlanet(), getPlanet()->GetNextUpgradeCost()));
  pilot.PlayUntil([&] { return getPlanet()->m_ticksLeftToColonizeOrUpgrade > 0; }, 5);
  server.Order("clock 86400000");
  client.Play(1000);
  CHECK(getPlanet()->m_ticksLeftToColonizeOrUpgrade < 0);

  pilot.Say(LogicMessageSearchForRedStar());
  const auto getStar = [&] { return pilot.Player().RedStarManager.CurrentStarId; };
  pilot.PlayUntil([&] { return getStar() != 0; }, 10);
  pilot.Visit(getStar());
  server.Order("clock 86400000");
  client.Play(1000);
  CHECK(getStar() == 0);
  CHECK(pilot.System().SolarSystemID == pilot.Player().HomeSolarSystemId);

  server.Order("clock -86400000");
  client.Play(60000);
  CHECK(fs::is_regular_file(folder.Path / "state/state"));
  CHECK(client.IsInStep(60));
}

TEST_CASE("an error in one star system ends neither the server nor the system, and costs nobody an order") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  const auto getIdlePlanet = [&] {
    const auto objects = pilot.System().SortedStaticObjects.All();
    return dynamic_cast<LogicPlanet*>(*std::ranges::find_if(objects, [&](LogicStaticObject* object) {
      const auto* planet = dynamic_cast<LogicPlanet*>(object);
      return planet && planet->OwnerPlayerId == pilot.Player().Id && planet->m_ticksLeftToColonizeOrUpgrade < 0;
    }));
  };
  const auto getCredits = [&] { return pilot.Player().EconomyManager.GetStoredBC(); };
  // An order for the subtick that fails before it
  const auto orderAndFail = [&] {
    const int orders = server.Count("says LogicMessageAddCommand");
    const LogicPlanet* planet = getIdlePlanet();
    server.Order(Text("fail ", pilot.System().SolarSystemID));
    pilot.Order(std::make_shared<LogicUpgradePlanetCommand>(*planet, planet->GetNextUpgradeCost()));
    client.RunUntil([&] {
      server.Order("advance 0");
      return server.Count("says LogicMessageAddCommand") > orders;
    });
    return planet->ObjectID;
  };
  client.Play(5000);
  const int planetId = orderAndFail();
  client.Play(5000);
  CHECK(!client.IsLost());
  CHECK(pilot.System().CurrentSubtick == 200);
  CHECK(getIdlePlanet()->ObjectID != planetId);  // it has run a subtick later

  const int credits = getCredits();
  const int otherId = orderAndFail();  // soon again: nobody can stay there
  client.Play(1000);
  client.RunUntil([] { return false; });
  client.Start();
  client.Play(5000);
  CHECK(getIdlePlanet()->ObjectID == otherId);
  CHECK(getCredits() == credits);
  CHECK(client.IsInStep(10));
}

TEST_CASE("the last order before a player goes counts, though it waits for a save, and the server ends with him") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  const auto getPlanets = [&] {
    std::vector<const LogicPlanet*> planets;
    for (const LogicStaticObject& object : pilot.System().SortedStaticObjects)
      if (const auto* planet = dynamic_cast<const LogicPlanet*>(&object))
        if (planet->OwnerPlayerId == pilot.Player().Id) planets.push_back(planet);
    return planets;
  };
  const auto upgrade = [&](const LogicPlanet* planet) {
    pilot.Order(std::make_shared<LogicUpgradePlanetCommand>(*planet, planet->GetNextUpgradeCost()));
    client.App->WaitForConnection();
    server.Order("advance 1");  // he has been heard
  };
  for (const int time : {29990, 30040}) client.Play(time);  // so that a save is due between two subticks
  upgrade(getPlanets()[0]);
  server.Order("advance 10");  // now it is due, and waits until this has run
  upgrade(getPlanets()[1]);
  upgrade(getPlanets()[2]);  // still on its way: the server listens again when nothing waits
  CHECK(server.Stop() == 0);
  server.Restart();
  client.Link = server.Settings;
  client.Start();
  for (const size_t i : {0, 1, 2}) CHECK(getPlanets()[i]->m_ticksLeftToColonizeOrUpgrade >= 0);
}

TEST_CASE("a star system that fails and cannot be saved goes on from its last save, and the others do not notice") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient first(folder.Path / "first", server), second(folder.Path / "second", server);
  for (HeadlessClient* client : {&first, &second}) client->Load();
  for (HeadlessClient* client : {&first, &second}) client->LogIn();
  const Pilot pilot{first};
  first.Play(35000);
  const int subtick = second.App->CurrentSolarSystem->CurrentSubtick;
  server.Order(Text("fail-badly ", pilot.System().SolarSystemID));
  first.Play(5000);
  CHECK((!first.IsLost() && !second.IsLost()));
  CHECK(second.App->CurrentSolarSystem->CurrentSubtick == subtick + 100);
  CHECK(pilot.System().CurrentSubtick < subtick + 100);
  first.Play(35000);  // until the next save
  CHECK(first.IsInStep(60));
}

TEST_CASE("a world of the first servers goes on") {
  const TestFolder folder;
  fs::create_directories(folder.Path / "client");
  fs::copy("tests/play/firstworld", folder.Path / "state");
  fs::rename(folder.Path / "state/login.info", folder.Path / "client/login.info");
  ServerProcess server(folder.Path, {"--time", "851345108080"});  // a minute later
  HeadlessClient client(folder.Path / "client", server);
  client.Start();
  const Pilot pilot{client};
  CHECK(pilot.Player().Name == "Firstling");
  CHECK(pilot.Player().AllianceName == "The First");
  CHECK(pilot.System().SortedShips.size() > 5);
  pilot.Say(LogicMessageConnectToGlobalChat());
  client.RunUntil([&] { return !client.Heard().GlobalChat.empty(); });
  CHECK(client.Heard().GlobalChat[0].entryLine == "Anybody here?");

  const int hydrogen = pilot.Player().EconomyManager.GetStoredFuel();
  REQUIRE(pilot.Player().RedStarManager.Searching);
  pilot.Say(LogicMessageLeaveAlliance());
  pilot.PlayUntil([&] { return !pilot.Player().RedStarManager.Searching; }, 5);
  CHECK(pilot.Player().EconomyManager.GetStoredFuel() == hydrogen + 50);
  client.Play(5000);
  CHECK(client.IsInStep(5));
}
