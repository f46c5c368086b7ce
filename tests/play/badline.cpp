#include <doctest/doctest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <climits>
#include <random>

#include "logic/commands/world/planets.h"
#include "logic/world/planet.h"
#include "net/wire/cipher.h"
#include "tests/play/headlessclient.h"
#include "tests/play/testfolder.h"
#include "tests/soak/seed.h"

// What a player has stays his, whatever becomes of the line and of the server.

namespace {

/// A line that delays what it carries, cuts and joins it at will, adds nonsense of its own, and breaks once.
class BadLine {
 public:
  BadLine(const ServerProcess& server, uint32_t seed) : m_server(server), m_chance(seed) {
    m_bytesUntilBreak = 1 + Draw(2 << Draw(17));
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    REQUIRE(bind(m_listener, reinterpret_cast<sockaddr*>(&address), size) == 0);
    REQUIRE(listen(m_listener, 5) == 0);
    getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
    Port = ntohs(address.sin_port);
  }
  ~BadLine() {
    Break();
    close(m_listener);
  }

  int Port;

  int Draw(int count) { return int(m_chance() % uint32_t(count)); }

  void Update() {
    if (const int client = accept4(m_listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC); client >= 0) {
      Break();
      const int server = m_server.Connect();
      m_ways = {Way{client, server}, Way{server, client}};
    }
    for (size_t i = 0; i < m_ways.size(); ++i)
      if (!Carry(m_ways[i])) return Break();
  }

 private:
  struct Way {
    int From, To;
    std::vector<uint8_t> Held{};
    int Delay = 0;        // turns
    size_t FrameEnd = 0;  // how many bytes of the current frame are still to go
  };

  void Break() {
    if (m_ways.empty()) return;
    for (const Way& way : m_ways) close(way.From);
    m_ways.clear();
    m_bytesUntilBreak = INT_MAX;
  }

  bool Carry(Way& way) {
    uint8_t bytes[65536];
    const ssize_t count = recv(way.From, bytes, sizeof bytes, MSG_DONTWAIT);
    if (count == 0) return false;
    way.Held.insert(way.Held.end(), bytes, bytes + std::max<ssize_t>(count, 0));
    if (way.Delay-- > 0) return true;
    way.Delay = Draw(3);
    for (int pieces = 1 + Draw(20); pieces > 0 && way.Held.size() >= (way.FrameEnd ? 1 : 2); --pieces)
      if (!SendPiece(way)) return false;
    return true;
  }

  bool SendPiece(Way& way) {
    if (way.FrameEnd == 0) {
      if (Draw(4) == 0) SendNonsense(way.To);
      way.FrameEnd = 2 + size_t(way.Held[0] | way.Held[1] << 8);
    }
    const size_t size =
        std::min({way.FrameEnd, way.Held.size(), size_t(1 + Draw(2 << Draw(14))), size_t(m_bytesUntilBreak)});
    if (send(way.To, way.Held.data(), size, MSG_NOSIGNAL) != ssize_t(size)) return false;
    way.Held.erase(way.Held.begin(), way.Held.begin() + ssize_t(size));
    way.FrameEnd -= size;
    return (m_bytesUntilBreak -= int(size)) > 0;
  }

  /// A frame that nobody can decipher.
  void SendNonsense(int socket) {
    std::vector<uint8_t> frame(size_t(2 + Draw(200)));
    for (uint8_t& byte : frame) byte = uint8_t(Draw(256));
    frame[0] = uint8_t(frame.size() - 2);
    frame[1] = 0;
    send(socket, frame.data(), frame.size(), MSG_NOSIGNAL);
  }

  const ServerProcess& m_server;
  std::mt19937 m_chance;
  int m_bytesUntilBreak;
  const int m_listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  std::vector<Way> m_ways;
};

/// A player who upgrades one planet after the other, over a bad line. How many he has paid for tells what money he has
/// left, in every home of the same seed.
class Buyer {
 public:
  Buyer(const std::filesystem::path& folder, ServerProcess& server, uint32_t seed)
      : Line(server, seed), m_server(server), m_client(folder, server) {
    m_client.Link.Ports = {Line.Port, Line.Port};
    m_client.WhileWaiting = [this] { Line.Update(); };
    m_client.Start();
  }

  BadLine Line;

  int CountUpgrades() const {
    const auto planets = GetPlanets();
    return int(std::ranges::count_if(planets, IsGrowing));
  }

  void Buy() {
    for (const LogicPlanet* planet : GetPlanets()) {
      if (IsGrowing(planet)) continue;
      const int orders = m_server.Count("says LogicMessageAddCommand");
      REQUIRE(m_client.App->SendClientCommand(
          std::make_shared<LogicUpgradePlanetCommand>(*planet, planet->GetNextUpgradeCost())));
      return m_client.RunUntil([&] {
        m_server.Order("advance 0");
        return m_server.Count("says LogicMessageAddCommand") > orders;
      });
    }
    FAIL("no planet is left");
  }

  /// Lets time pass. When the line breaks, the player comes back, and it is false.
  bool Play(int milliseconds) {
    m_client.Play(milliseconds);
    if (!m_client.IsLost()) return true;
    ComeBack();
    return false;
  }

  /// Sees that the line is dead, and logs in again.
  void ComeBack() {
    m_client.RunUntil([] { return false; });
    m_client.Start();
    m_client.Play(1000);  // for an order that was under way
  }

  void CheckMoney() const {
    static std::map<int, std::string> s_moneyAfter;
    const LogicHumanPlayer& player = *m_client.App->m_localPlayer;
    const std::string money =
        Text(player.EconomyManager.GetStoredBC(), " credits, ", player.GetPremiumCurrency(), " crystals");
    CHECK(s_moneyAfter.try_emplace(CountUpgrades(), money).first->second == money);
  }

 private:
  static bool IsGrowing(const LogicPlanet* planet) { return planet->m_ticksLeftToColonizeOrUpgrade >= 0; }
  std::vector<const LogicPlanet*> GetPlanets() const {
    std::vector<const LogicPlanet*> planets;
    for (const LogicStaticObject& object : m_client.App->CurrentSolarSystem->SortedStaticObjects)
      if (const auto* planet = dynamic_cast<const LogicPlanet*>(&object);
          planet && planet->OwnerPlayerId == m_client.App->m_localPlayer->Id)
        planets.push_back(planet);
    return planets;
  }

  ServerProcess& m_server;
  HeadlessClient m_client;
};

/// Everyone has the same home.
struct Server : TestFolder, ServerProcess {
  Server() : ServerProcess(Path, {"--rich-homes", "--seed", "5"}) {}
};

}  // namespace

static void PlayOverBadLines(uint32_t firstSeed, uint32_t count) {
  Server server;
  for (uint32_t seed = firstSeed; seed < firstSeed + count; ++seed) {
    CAPTURE(seed);
    Buyer buyer(server.Path / std::to_string(seed), server, seed);
    for (int i = 0; i < 4; ++i) {
      const int upgrades = buyer.CountUpgrades();
      buyer.Buy();
      const bool isLineWhole = buyer.Play(1000);
      buyer.CheckMoney();
      const int bought = buyer.CountUpgrades() - upgrades;
      CHECK((bought == 1 || (bought == 0 && !isLineWhole)));
    }
  }
  CHECK(server.Stop() == 0);  // all turns were the same on both sides
}

/// A server that is killed loses half a minute at most, and a second for which orders may hold up a save.
static void KillServers(uint32_t firstSeed, uint32_t count) {
  for (uint32_t seed = firstSeed; seed < firstSeed + count; ++seed) {
    CAPTURE(seed);
    Server server;
    Buyer buyer(server.Path / "client", server, seed);
    std::vector<int> boughtAt;  // milliseconds
    int time = 0;
    for (int i = buyer.Line.Draw(5); i >= 0; --i) {
      buyer.Buy();
      time += buyer.Play(12000) ? 12000 : 13000;
      boughtAt.resize(size_t(buyer.CountUpgrades()), time);
    }
    buyer.Buy();
    const int last = buyer.Line.Draw(12000);
    server.Order(Text("advance ", last));
    server.Restart(buyer.Line.Draw(100000));
    buyer.ComeBack();

    buyer.CheckMoney();
    const int upgrades = buyer.CountUpgrades();
    CHECK(upgrades >= std::ranges::count_if(boughtAt, [&](int when) { return when <= time + last - 31000; }));
    buyer.Buy();
    while (!buyer.Play(5000)) buyer.Buy();
    buyer.CheckMoney();
    CHECK(buyer.CountUpgrades() > upgrades);
    CHECK(server.Stop() == 0);
  }
}

TEST_CASE("a line that cuts, joins, garbles and breaks costs no player anything") { PlayOverBadLines(1, 8); }
TEST_CASE("a killed server comes back with all that fits together") { KillServers(1, 3); }

TEST_SUITE("soak" * doctest::skip()) {
  TEST_CASE("hundreds of bad lines") {  // a server takes only so many newcomers at once
    for (int world = 0; world < 10; ++world) PlayOverBadLines(GetFirstSeed(1000) + 40 * world, 40);
  }
  TEST_CASE("dozens of killed servers") { KillServers(GetFirstSeed(1000), 60); }
}
