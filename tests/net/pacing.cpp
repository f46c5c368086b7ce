#include "logic/core/datatables.h"
#include "logic/missions/home.h"
#include "logic/players/records.h"
#include "logic/world/stardata.h"
#include "net/wire/compression.h"
#include "tests/net/match.h"

// How fast time passes for a client, with a server that the test plays.

namespace {

struct Guest : Match {
  Guest() {
    AcceptNewLine();
    LogicMessageLoginResult answer;
    answer.m_account.emplace();
    Answer(std::move(answer));
    LogicMessageFullPlayerUpdate player;
    player.m_playerId = 77;
    player.m_playerBinary = LogicHumanPlayer().SaveToFB(false);
    Answer(std::move(player));
    Run([&] { return Client->m_localPlayer != nullptr; });
  }

  int GetSubtick() const { return Client->CurrentSolarSystem->CurrentSubtick; }

  /// A home at a moment, and the checkpoint that the server has reached already.
  void Show(int subtick, int checkpoint = 0) {
    LogicPlayerInfo owner;
    owner.PlayerID = 77;
    LogicSolarSystem home(1);
    HomeSystem::CreateRich(home, owner, 0, 5);
    LogicMessageSolarSystemData message;
    message.m_solarSystemId = 1;
    message.m_solarSystemBinaryCompressed = Compression::Compress(home.SaveToFB(false));
    message.m_startingSubtick = subtick;
    Answer(std::move(message));
    Client->CurrentSolarSystem = nullptr;
    Run([&] { return Client->CurrentSolarSystem != nullptr; });
    if (!checkpoint) return;
    const int heard = Host::Checkpoints;
    LogicMessageCheckpoint next;
    next.m_subtick = checkpoint;
    Answer(std::move(next));
    Run([&] { return Host::Checkpoints > heard; });
  }
};

}  // namespace

TEST_CASE("a client never passes the server, hurries after it, and gives a silent one up") {
  Guest guest;
  for (const int start : {1200, 1205}) {
    guest.Show(start);
    for (int i = 0; i < 100; ++i) guest.Client->Update(0.1f);
    CHECK(guest.GetSubtick() == 1210);
  }
  const struct {
    int Checkpoint, Subticks;  // in a tenth of a second
  } speeds[] = {{1220, 2}, {1221, 4}, {1240, 4}, {1241, 16}};
  for (const auto& speed : speeds) {
    guest.Show(1200, speed.Checkpoint);
    guest.Client->Update(0.101f);
    CAPTURE(speed.Checkpoint);
    CHECK(guest.GetSubtick() == 1200 + speed.Subticks);
  }
  guest.Show(1210 - 1);
  for (int second = 0; second < 31; ++second) guest.Client->Update(1);
  CHECK(Host::Events.empty());
  guest.Client->Update(1);
  CHECK(Host::Events == std::vector<std::string>{"lost -1"});
}

TEST_CASE("a replay comes in pieces, and one of a slowed star plays four ticks a second to its end") {
  Guest guest;
  LogicSolarSystem star(5);
  star.GenerateHexGrid(1, 1, 1, 4000);
  star.CreateStar(*LogicDataTables::Instance->GetWhiteStar());
  REQUIRE(star.m_tickConfig);
  int64_t id = 5;
  int version = Globals().ReplayVersion, end = 7, none = 0;
  std::vector<uint8_t> save = star.SaveToFB(false);
  Writer stream;
  stream(id, version, end, none, save, none, none, none, none);
  const std::vector<uint8_t> packed = Compression::Compress(stream.m_bytes);

  for (int piece = 0; piece < 3; ++piece) {
    LogicMessagePartialReplayResponse message;
    message.CompressedReplayData.assign(packed.begin() + packed.size() * piece / 3,
                                        packed.begin() + packed.size() * (piece + 1) / 3);
    message.IsFinalChunk = piece == 2;
    guest.Answer(std::move(message));
  }
  guest.Run([] { return !Host::Events.empty(); });
  CHECK(Host::Events == std::vector<std::string>{"replay"});
  guest.Client->CurrentReplay = Host::Replay;
  guest.Client->SetLoadedSolarSystem(Host::Replay->Restart());

  for (const int tick : {4, 8, 8}) {  // the end counts once a frame
    guest.Client->Update(1);
    CHECK(guest.Client->CurrentSolarSystem->m_tickConfig->LastSimulatedTick == tick);
  }

  LogicMessagePartialReplayResponse nothing;
  nothing.IsFinalChunk = true;
  guest.Answer(std::move(nothing));
  guest.Run([] { return Host::Events.size() == 2; });
  CHECK(Host::Events[1] == "no replay");
}
