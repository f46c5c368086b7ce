#include <doctest/doctest.h>
#include <netinet/in.h>

#include <climits>
#include <random>

#include "logic/commands/commands.h"
#include "logic/core/datatables.h"
#include "logic/core/digests.h"
#include "logic/ships/capitalship.h"
#include "net/wire/compression.h"
#include "tests/fuzz/messages.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

// Nobody gets what he may not have, whatever his client says. The others play on.

namespace {

/// Fills a record with the numbers that do most harm, and with those of things that exist.
class Harm final : public Wire {
 public:
  explicit Harm(uint32_t seed) : m_chance(seed) {}

  /// False when the record has become too long for a message.
  bool Fill(auto& record) try {
    m_bytesLeft = 10000;
    (*this)(record);
    return true;
  } catch (const DataError&) {
    return false;
  }

 private:
  size_t BytesLeft() const override { return std::min<size_t>(m_bytesLeft, 100); }
  void Bytes(void* data, size_t size) override {
    if (size > m_bytesLeft) throw DataError("too long");
    m_bytesLeft -= size;
    constexpr int64_t numbers[] = {0,    0,    0,    1,      1,  2,     3,       16,      255,      1000,
                                   1001, 1002, 5000, 100000, -1, -5000, INT_MAX, INT_MIN, INT64_MIN};
    const int64_t number = m_chance() % 4 ? m_chance() % 120 : numbers[m_chance() % std::size(numbers)];
    std::copy_n(reinterpret_cast<const uint8_t*>(&number), std::min(size, sizeof number), static_cast<uint8_t*>(data));
  }

  std::mt19937 m_chance;
  size_t m_bytesLeft = 0;
};

struct Wealth {
  int Credits, Hydrogen, Crystals;
  explicit Wealth(const LogicHumanPlayer& player)
      : Credits(player.EconomyManager.GetStoredBC()),
        Hydrogen(player.EconomyManager.GetStoredFuel()),
        Crystals(player.GetPremiumCurrency()) {}
  bool operator==(const Wealth&) const = default;
  bool IsWithin(const Wealth& other) const {
    return Credits <= other.Credits && Hydrogen <= other.Hydrogen && Crystals <= other.Crystals;
  }
};

/// Speaks the server's language, but has no manners. He knows who else plays.
class Intruder {
 public:
  Intruder(ServerProcess& server, int64_t victimId) : Server(server), VictimId(victimId), Line(Connect(server)) {}

  ServerProcess& Server;
  const int64_t VictimId;
  TestLine Line;
  int64_t Id = 0;         // once he has logged in
  LogicHumanPlayer Data;  // as the server last told him

  void Say(LogicMessage&& message) { Line.SendMessage(message); }
  void Order(const CommandRef& order) {
    LogicMessageAddCommand message;
    message.RequestedCommand = order;
    Say(std::move(message));
  }
  void SendBytes(std::span<const uint8_t> bytes) { Line.SendFrame(bytes); }

  void LogIn() {
    LogicMessageRequestNewAccount request;
    request.requestedName = "Intruder";
    request.overallMD5 = CsvHashes(LogicDataTables::s_csvFilenames).OverallMD5;
    Say(std::move(request));
    Listen();
    REQUIRE(Id != 0);
  }

  /// Lets the server hear him, and notes what it says.
  void Listen() {
    for (int turn = 0; turn < 3; ++turn) Server.Order("advance 50");
    for (size_t heard = SIZE_MAX; heard != Line.Received.size();) {
      heard = Line.Received.size();
      Line.Update();
    }
    for (const auto& message : Line.Received)
      if (auto* update = dynamic_cast<LogicMessageFullPlayerUpdate*>(message.get())) {
        Id = update->m_playerId;
        Data.LoadFromFB(update->m_playerBinary);
      }
  }
  int CountHeard(int type) const {
    return int(
        std::ranges::count_if(Line.Received, [&](const auto& message) { return message->MessageType() == type; }));
  }

 private:
  static int Connect(const ServerProcess& server) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(server.Settings.Ports[1]));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    REQUIRE(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0);
    return line;
  }
};

/// But for what ends his line, and what he may buy.
void SayEverything(Intruder& intruder) {
  for (uint32_t seed = 0; seed < 20; ++seed) {
    LogicMessages::ForEach([&](auto message) {
      constexpr int type = decltype(message)::Type;
      for (const int left : {LogicMessageClientRequestsDisconnect::Type, LogicMessageValidateClientTurn::Type,
                             LogicMessageLinkToDeviceWithCode::Type, LogicMessageBuyStoreItem::Type})
        if (type == left) return;
      if (Harm(seed * 1000 + type).Fill(message)) intruder.Say(std::move(message));
    });
    intruder.Listen();
  }
}

template <class Commands> void OrderEverything(Intruder& intruder) {
  for (uint32_t seed = 0; seed < 20; ++seed) {
    Commands::ForEach([&](auto command) {
      if (!Harm(seed * 1000 + command.Type).Fill(command)) return;
      intruder.Order(std::make_shared<decltype(command)>(std::move(command)));
    });
    intruder.Listen();
  }
}

const struct {
  std::string Name;
  void (*Do)(Intruder&);
  bool EndsLine = false;
} c_attempts[] = {
    {"says everything before he logs in", SayEverything},
    {"tries passwords",
     [](Intruder& i) {
       LogicMessageRequestLogin login;
       login.Id = i.VictimId;
       login.overallMD5 = CsvHashes(LogicDataTables::s_csvFilenames).OverallMD5;
       for (int tries = 0; tries < 5; ++tries) {
         i.Say(LogicMessageRequestLogin(login));
         login.Password = Guid::New();
       }
       i.Listen();
       CHECK(i.CountHeard(LogicMessageLoginResult::Type) == 5);
       CHECK(i.Id == 0);
     }},
    {"says everything", [](Intruder& i) { i.LogIn(), SayEverything(i); }},
    {"orders what only the server decides", [](Intruder& i) { i.LogIn(), OrderEverything<ServerCommands>(i); }},
    {"orders anything", [](Intruder& i) { i.LogIn(), OrderEverything<PlayerCommands>(i); }},
    {"orders anything in the home of another",
     [](Intruder& i) {
       i.LogIn();
       LogicMessageVisitSolarSystem visit;
       visit.id = i.VictimId;
       i.Say(std::move(visit));
       OrderEverything<PlayerCommands>(i);
     }},
    {"wants back what he never paid",
     [](Intruder& i) {
       i.LogIn();
       auto move = std::make_shared<LogicSetStaticObjectWaypointCommand>();
       move->m_crystalsConsumed = move->m_resourceActuallySpent = 5000;
       i.Order(move);
     }},
    {"floods",
     [](Intruder& i) {
       LogicMessageKeepAlive message;
       std::vector<uint8_t> frames;
       for (const auto frame = MakeFrame(TestLine::GetEncryptor(), message); frames.size() < 50000;)
         frames.insert(frames.end(), frame.begin(), frame.end());
       i.SendBytes(frames);
     },
     true},
    {"talks without end",
     [](Intruder& i) {
       i.LogIn();
       i.Say(LogicMessageConnectToGlobalChat());
       i.Listen();
       LogicMessageGlobalChat line;
       line.m_chatLine = "Buy!";
       for (int n = 0; n < 900; ++n) i.Line.SendMessage(line);
       i.Listen();
       CHECK(i.CountHeard(LogicMessageGlobalChatEntries::Type) < 30);
     }},
    {"sends frames without content", [](Intruder& i) { i.SendBytes(std::vector<uint8_t>(100)); }},
    {"sends a frame that is too long", [](Intruder& i) { i.SendBytes(std::vector<uint8_t>(70000, 255)); }, true},
    {"never ends a frame",
     [](Intruder& i) {
       i.SendBytes(std::vector<uint8_t>{240, 255, 1, 2, 3});
     }},
    {"sends lists without end",
     [](Intruder& i) {
       struct Endless : MessageOfType<LogicMessageRequestCsv::Type> {
         void Io(Wire& a) override {
           int count = INT_MAX;
           a(count);
         }
       };
       i.Say(Endless());
     }},
    {"keeps more lines than there is room for",
     [](Intruder& i) {
       std::vector<std::unique_ptr<Intruder>> crowd(550);
       for (auto& other : crowd) other = std::make_unique<Intruder>(i.Server, i.VictimId);
       crowd.back()->LogIn();
     },
     true},
    {"logs in twice over one line, and hangs up",
     [](Intruder& i) {
       i.LogIn();
       i.LogIn();
       i.Line.Shutdown();
     },
     true},
    {"asks for a data file thousands of times",
     [](Intruder& i) {
       LogicMessageRequestCsv request;
       request.FilenameHashes.assign(16000,
                                     CsvHashes(LogicDataTables::s_csvFilenames).FilenameHashToMD5Map.begin()->first);
       for (int n = 0; n < 100; ++n) i.Line.SendMessage(request);
       i.Listen();
       CHECK(i.CountHeard(LogicMessageCsvFile::Type) == 1);
     }},
    {"sends archives that explode",
     [](Intruder& i) {
       struct Bomb : MessageOfType<LogicMessageValidateClientTurn::Type> {
         std::optional<std::vector<uint8_t>> Archive = Compression::Compress(std::vector<uint8_t>(30 << 20));
         int64_t Nothing = 0;
         void Io(Wire& a) override { a(Nothing, Nothing, Archive); }
       };
       Bomb bomb;
       for (int n = 0; n < 20; ++n) i.Line.SendMessage(bomb);
     }},
};

}  // namespace

/// What everybody in such a home has earned and may ask for.
static void ClaimEverything(const Pilot& pilot) {
  const LogicHumanPlayer& player = pilot.Player();
  pilot.PlayUntil([&] {
    if (player.GoalManager.CanClaimGoal(0)) pilot.Say(LogicMessageClaimGoal());
    for (const auto& [row, level] : player.AchievementManager.m_lstUnlockedAchievementLevels) {
      LogicMessageClaimAchievement claim;
      claim.m_achievementId = row;
      if (player.AchievementManager.CanAchievementBeClaimed(row)) pilot.Say(std::move(claim));
    }
    return !player.GoalManager.CanClaimGoal(0) && player.AchievementManager.GetNumberOfUnclaimedAchievements() == 0;
  });
}

TEST_CASE("a hostile client gets nothing, and the others play on") {
  const TestFolder folder;
  ServerProcess server(folder.Path, {"--rich-homes", "--seed", "5"});
  HeadlessClient honest(folder.Path / "honest", server);
  honest.Start();
  ClaimEverything({honest});
  const Wealth wealth(*honest.App->m_localPlayer);
  const int64_t id = honest.App->m_localPlayer->Id;
  int seconds = 0;
  for (const auto& attempt : c_attempts) {
    CAPTURE(attempt.Name);
    Intruder intruder(server, id);
    attempt.Do(intruder);
    honest.Play(1000);
    ++seconds;
    intruder.Listen();
    CHECK(intruder.Line.IsConnected() == !attempt.EndsLine);
    if (intruder.Id) CHECK(Wealth(intruder.Data).IsWithin(wealth));
    CHECK((Wealth(*honest.App->m_localPlayer) == wealth));
  }
  CHECK(honest.IsInStep(seconds));
}
