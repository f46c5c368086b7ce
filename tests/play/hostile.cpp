#include <doctest/doctest.h>

#include <climits>
#include <random>

#include "logic/commands/commands.h"
#include "logic/core/datatables.h"
#include "logic/ships/capitalship.h"
#include "net/wire/compression.h"
#include "tests/play/bareclient.h"
#include "tests/play/pilot.h"
#include "tests/play/testfolder.h"

// Nobody gets what he may not have, whatever his client says. The others play on.

namespace {

/// Fills a record with the numbers that do most harm, and with those of things that exist.
class Harm final : public Wire {
 public:
  Harm(uint32_t seed, std::vector<int64_t> ids) : m_chance(seed), m_ids(std::move(ids)) {}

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
    constexpr int64_t numbers[] = {0,    0,    0,    1,      1,  2,     3,       16,      255,      1050,
                                   1051, 1052, 5000, 100000, -1, -5000, INT_MAX, INT_MIN, INT64_MIN};
    const int64_t number = size == sizeof(int64_t) && m_chance() % 2 ? m_ids[m_chance() % m_ids.size()]
                           : m_chance() % 4                          ? m_chance() % 120
                                                                     : numbers[m_chance() % std::size(numbers)];
    std::copy_n(reinterpret_cast<const uint8_t*>(&number), std::min(size, sizeof number), static_cast<uint8_t*>(data));
  }

  std::mt19937 m_chance;
  const std::vector<int64_t> m_ids;  // of the others, and of what is theirs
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

/// Has no manners, and knows who else plays.
class Intruder : public BareClient {
 public:
  Intruder(ServerProcess& server, std::vector<int64_t> known) : BareClient(server), Known(std::move(known)) {}

  const std::vector<int64_t> Known;  // ids: of another player, and of what is his
  const int64_t VictimId = Known[0];

  void Order(const CommandRef& order) {
    LogicMessageAddCommand message;
    message.RequestedCommand = order;
    Say(std::move(message));
  }
  void SendBytes(std::span<const uint8_t> bytes) { Line.SendFrame(bytes); }
  int64_t FindAllianceOfVictim() {
    LogicMessageAskForPlayerInfo question;
    question.PlayerId = VictimId;
    return Ask<LogicMessagePlayerInfoResponse>(std::move(question)).PlayerInfoResponse.AllianceID;
  }
};

/// A message of which not all has to be there.
struct Piece : LogicMessage {
  explicit Piece(LogicMessage& whole) : Type(whole.MessageType()) {
    Writer fields;
    fields(whole);
    Fields = std::move(fields.m_bytes);
  }
  int Type;
  std::vector<uint8_t> Fields;
  int MessageType() const override { return Type; }
  void Io(Wire& a) override {
    for (uint8_t& byte : Fields) a(byte);
  }
};

/// Milliseconds in which the server does one more of each kind. Twenty times that, the honest player may be silent.
constexpr int LongEnough = 4000;

/// In any order, and now and then cut short. But for what ends his line, and what he may buy.
void SayEverything(Intruder& intruder) {
  for (uint32_t seed = 0; seed < 20; ++seed) {
    std::mt19937 chance(seed);
    std::vector<Piece> messages;
    LogicMessages::ForEach([&](auto message) {
      constexpr int type = decltype(message)::Type;
      for (const int left : {LogicMessageClientRequestsDisconnect::Type, LogicMessageValidateClientTurn::Type,
                             LogicMessageLinkToDeviceWithCode::Type, LogicMessageBuyStoreItem::Type})
        if (type == left) return;
      if (Harm(seed * 1000 + type, intruder.Known).Fill(message)) messages.emplace_back(message);
    });
    std::ranges::shuffle(messages, chance);
    for (Piece& message : messages) {
      if (chance() % 4 == 0) message.Fields.resize(chance() % (message.Fields.size() + 1));
      intruder.Say(std::move(message));
    }
    intruder.Listen(LongEnough);
  }
}

template <class Commands> void OrderEverything(Intruder& intruder) {
  for (uint32_t seed = 0; seed < 20; ++seed) {
    Commands::ForEach([&](auto command) {
      if (!Harm(seed * 1000 + command.Type, intruder.Known).Fill(command)) return;
      intruder.Order(std::make_shared<decltype(command)>(std::move(command)));
    });
    intruder.Listen(LongEnough);
  }
}

const struct {
  std::string Name;
  void (*Do)(Intruder&);
  bool EndsLine = false;
} c_attempts[] = {
    {"says anything before he logs in, each time over another line",
     [](Intruder& i) {
       std::vector<std::unique_ptr<Intruder>> strangers;
       LogicMessages::ForEach([&](auto message) {
         if (!Harm(message.Type, i.Known).Fill(message)) return;
         strangers.push_back(std::make_unique<Intruder>(i.Server, i.Known));
         strangers.back()->Say(std::move(message));
       });
       i.Listen();
       for (const auto& stranger : strangers) stranger->Line.Update();
       CHECK(std::ranges::count_if(strangers, [](const auto& s) { return s->Line.IsConnected(); }) < 6);
     }},
    {"tries passwords",
     [](Intruder& i) {
       LogicMessageRequestLogin login;
       login.Id = i.VictimId;
       login.overallMD5 = CsvHashes(LogicDataTables::s_csvFilenames).OverallMD5;
       for (int tries = 0; tries < 5; ++tries) {
         i.Say(LogicMessageRequestLogin(login));
         login.Password = Guid::New();
       }
       i.Listen(1000);  // a busy server answers one in a turn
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
       i.Listen();
       i.Line.Received.clear();
       OrderEverything<PlayerCommands>(i);
       CHECK(i.CountHeard(LogicMessageScheduleCommands::Type) == 0);  // nor does the owner hear of it
     }},
    {"wants to lead an alliance in which he is nobody",
     [](Intruder& i) {
       i.LogIn();
       const int64_t allianceId = i.FindAllianceOfVictim();
       LogicMessageJoinAlliance wish;
       wish.AllianceId = allianceId;
       i.Say(std::move(wish));
       i.Listen();
       REQUIRE(i.Data.AllianceId == allianceId);
       const LogicAllianceHeader before = i.AskForAlliance(allianceId)->m_header;

       LogicMessageKickAllianceMember kick;
       kick.TargetPlayerId = i.VictimId;
       i.Say(std::move(kick));
       for (const int64_t target : {i.VictimId, i.Id})
         for (const bool isUp : {false, true}) {
           LogicMessagePromoteOrDemoteAllianceMember change;
           change.TargetPlayerId = target;
           change.Promote = isUp;
           i.Say(std::move(change));
         }
       LogicMessageEditAlliance edit;
       edit.AllianceEditInfo = before;
       edit.AllianceEditInfo.m_allianceName = "Mine";
       i.Say(std::move(edit));
       LogicMessageSendAllianceInboxMessage letter;
       letter.Message = "I lead now";
       i.Say(std::move(letter));

       const auto after = i.AskForAlliance(allianceId);
       CHECK(after->m_header.m_allianceName == before.m_allianceName);
       for (const LogicAllianceMember& member : after->m_lstMembers)
         CHECK((member.Role == AllianceMemberRole::Leader) == (member.PlayerInfo.PlayerID == i.VictimId));
       CHECK(i.Data.AllianceRole == AllianceMemberRole::Member);
       CHECK(i.Data.InboxManager.m_messagesList.empty());
     }},
    {"tells his allies without end that he wants to fight, and that he does not",
     [](Intruder& i) {
       i.LogIn();
       LogicMessageJoinAlliance wish;
       wish.AllianceId = i.FindAllianceOfVictim();
       i.Say(std::move(wish));
       i.Listen();
       i.Line.Received.clear();
       LogicMessageSetOptInToWhiteStar whim;
       for (int n = 0; n < 100; ++n, whim.OptIn = !whim.OptIn) i.Say(LogicMessageSetOptInToWhiteStar(whim));
       i.Listen(LongEnough);
       CHECK(i.CountHeard(LogicMessageWhiteStarStatusUpdate::Type) < 30);
     }},
    {"edits an alliance while he has none",
     [](Intruder& i) {
       i.LogIn();
       LogicMessageEditAlliance edit;
       edit.AllianceEditInfo.m_allianceName = "Nobody";
       i.Say(std::move(edit));
     }},
    {"comes and goes, and asks for what he takes back",
     [](Intruder& i) {
       i.LogIn();
       LogicMessageJoinAlliance wish;
       wish.AllianceId = i.FindAllianceOfVictim();
       LogicMessageRequestDiplomacyContact request;
       request.targetPlayerId = i.VictimId;
       LogicMessageRespondToDiplomacyRequest regret;
       regret.requestingPlayerId = i.VictimId;
       for (int n = 0; n < 50; ++n) {
         i.Say(LogicMessageJoinAlliance(wish));
         i.Say(LogicMessageLeaveAlliance());
         i.Say(LogicMessageRequestDiplomacyContact(request));
         i.Say(LogicMessageRespondToDiplomacyRequest(regret));
       }
       i.Listen();
       CHECK(i.CountHeard(LogicMessageAllianceChatEntries::Type) <= 20);
     }},
    {"wants back what he never paid",
     [](Intruder& i) {
       i.LogIn();
       auto move = std::make_shared<LogicSetStaticObjectWaypointCommand>();
       move->m_crystalsConsumed = move->m_resourceActuallySpent = 5000;
       i.Order(move);
     }},
    {"drowns who sees the same star in endless orders",
     [](Intruder& i) {
       i.LogIn();
       auto jump = std::make_shared<LogicCommandActivateStargate>();
       jump->m_targetSolarSystemId = i.Data.HomeSolarSystemId;
       jump->m_ships.resize(900);
       for (int n = 0; n < 400; ++n) i.Order(jump);
       i.Listen(1500);
       CHECK(i.CountHeard(LogicMessageScheduleCommands::Type) < 6);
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
       i.Line.Received.clear();
       LogicMessageGlobalChat line;
       for (int n = 0; n < 900; ++n) {
         line.m_chatLine = Text("Buy ", n);
         i.Line.SendMessage(line);
       }
       int next = 0;
       const auto listen = [&](int milliseconds) {
         i.Listen(milliseconds);
         for (const auto& message : std::exchange(i.Line.Received, {}))
           if (const auto* heard = dynamic_cast<LogicMessageGlobalChatEntries*>(message.get()))
             for (const LogicStreamEntry& entry : heard->m_lstChatEntries)
               CHECK(entry.entryLine == Text("Buy ", next++));
       };
       listen(450);
       CHECK(next == 20);
       listen(LongEnough);  // the others wait, in their order
       CHECK(next == 28);
     }},
    {"sends frames without content", [](Intruder& i) { i.SendBytes(std::vector<uint8_t>(100)); }, true},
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
     },
     true},
    {"keeps more lines than there is room for",
     [](Intruder& i) {
       i.Server.Order("advance 100");  // once let in, he is silent longest
       std::vector<std::unique_ptr<Intruder>> crowd(820);
       for (auto& other : crowd) other = std::make_unique<Intruder>(i.Server, i.Known);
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
       for (int n = 0; n < 30; ++n) i.Line.SendMessage(request);  // more, and his own line gives up a busy server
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
     },
     true},
};

}  // namespace

/// All that a player has, but for the time, and for letters and requests, which anybody may send him.
static std::vector<uint8_t> SavePossessions(const HeadlessClient& client) {
  LogicHumanPlayer copy;
  copy.LoadFromFB(client.App->m_localPlayer->SaveToFB(false));
  copy.m_lastUpdatedTimestamp = copy.OfflineReport.LastLogInTimestamp = 0;
  copy.EconomyManager.m_secondsRemainingForNextIncomeAdjustment = 0;
  copy.InboxManager.m_messagesList.clear();
  copy.DiplomacyManager.m_incomingRequests.clear();
  return copy.SaveToFB(false);
}

/// What lies in his home, and which ships are at its docks.
static std::string DescribeHome(const HeadlessClient& client) {
  std::string text;
  const LogicSolarSystem& home = *client.App->CurrentSolarSystem;
  for (const LogicStaticObject& object : home.SortedStaticObjects)
    text += Text(object.ObjectID, " ", object.m_customName, " of ", object.OwnerPlayerId, "\n");
  for (const LogicCapitalShip& ship : home.SortedShips)
    if (ship.OwnerPlayerId != 0)
      text += Text(ship.ObjectID, " of ", ship.OwnerPlayerId, " at ", ship.GetDockedObjectId(), "\n");
  return text;
}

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
  const Wealth most(*honest.App->m_localPlayer);
  LogicMessageCreateAlliance founding;
  founding.AllianceToCreate.m_allianceName = "Honest People";
  Pilot{honest}.Say(std::move(founding));
  Pilot{honest}.PlayUntil([&] { return honest.App->m_localPlayer->AllianceId != 0; }, 10);
  const std::vector<uint8_t> possessions = SavePossessions(honest);
  const std::string home = DescribeHome(honest);
  const LogicHumanPlayer& player = *honest.App->m_localPlayer;
  const std::vector<int64_t> known{player.Id, player.HomeSolarSystemId, player.AllianceId};
  int seconds = 0;
  for (const auto& attempt : c_attempts) {
    CAPTURE(attempt.Name);
    Intruder intruder(server, known);
    attempt.Do(intruder);
    honest.Play(1000);
    ++seconds;
    intruder.Listen();
    CHECK(intruder.Line.IsConnected() == !attempt.EndsLine);
    if (intruder.Id) CHECK(Wealth(intruder.Data).IsWithin(most));
    CHECK((SavePossessions(honest) == possessions));
    CHECK(DescribeHome(honest) == home);
  }
  CHECK(std::ranges::count(player.InboxManager.m_messagesList,
                           LogicInboxMessage::InboxMessageType::INCOMING_DIPLOMACY_REQUEST,
                           &LogicInboxMessage::MessageType) < 10);
  CHECK(honest.IsInStep(seconds));
}
