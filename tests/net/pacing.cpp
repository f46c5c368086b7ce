/*
 * Checks how a client keeps time with its server and how it gets over silence, a failing system
 * and a replay it cannot play. Guest takes a Match on to a client that has logged in and received
 * its player; Show then sends it a home at a chosen subtick. Update is given the seconds that have
 * passed, so the tests move time by hand and compare the subtick reached, or the events of Host,
 * with what is due. At normal speed a second has 20 subticks.
 */
#include "logic/commands/commandmanager.h"
#include "logic/core/datatables.h"
#include "logic/core/time.h"
#include "logic/missions/home.h"
#include "logic/players/records.h"
#include "logic/world/stardata.h"
#include "net/wire/compression.h"
#include "tests/net/match.h"

// How fast time passes for a client, with a server that the test plays.

namespace {

struct Guest : Match {
  static constexpr int ClockError = 3600;  // seconds by which the device is behind

  Guest() {
    AcceptNewLine();
    LogicMessageLoginResult answer;
    answer.m_account.emplace();
    Answer(std::move(answer));
    // The first save lacks its last 100 bytes, and the client must drop it without a login; the
    // whole one after it brings m_localPlayer.
    std::vector<uint8_t> save = LogicHumanPlayer().SaveToFB(false);
    SendPlayer({save.begin(), save.end() - 100});
    SendPlayer(save);
    Run([&] { return Client->m_localPlayer != nullptr; });
  }

  void SendPlayer(std::vector<uint8_t> save) {
    LogicMessageFullPlayerUpdate player;
    player.m_playerId = 77;
    player.m_playerBinary = std::move(save);
    player.Timestamp = int(LogicTime::GetTimeNow() / 1000) + ClockError;
    Answer(std::move(player));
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
    // Without this, Run would return at once with the system from an earlier Show.
    Client->CurrentSolarSystem = nullptr;
    Run([&] { return Client->CurrentSolarSystem != nullptr; });
    if (!checkpoint) return;
    // The count is taken before the answer goes out, because it is not set back between matches.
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
    // No checkpoint was sent, so ten seconds of updates end at 1210 from either start.
    CHECK(guest.GetSubtick() == 1210);
  }
  // Seen from 1200, a checkpoint 20 ahead leaves the speed at 2 subticks, 21 and 40 ahead double
  // it, and 41 makes it eightfold.
  const struct {
    int Checkpoint, Subticks;  // in a tenth of a second
  } speeds[] = {{1220, 2}, {1221, 4}, {1240, 4}, {1241, 16}};
  for (const auto& speed : speeds) {
    guest.Show(1200, speed.Checkpoint);
    // The extra thousandth keeps rounding from costing a subtick; even at the highest speed it
    // adds only 0.16 of one.
    guest.Client->Update(0.101f);
    CAPTURE(speed.Checkpoint);
    CHECK(guest.GetSubtick() == 1200 + speed.Subticks);
  }
  // From 1209 a single subtick is left before the client has to wait, so the silence begins almost
  // at once.
  guest.Show(1210 - 1);
  for (int second = 0; second < 31; ++second) guest.Client->Update(1);
  CHECK(Host::Events.empty());
  guest.Client->Update(1);
  CHECK(Host::Events == std::vector<std::string>{"lost -1"});
}

TEST_CASE("a silent server is given up at login and on the way to another star") {
  const auto wait = [](Match& match) {
    for (int second = 0; second < 31; ++second) match.Client->Update(1);
    CHECK(std::exchange(Host::Events, {}) == std::vector<std::string>{"lost -1"});
  };
  {
    // The block ends this match before the Guest begins, because both use the same folder and the
    // same LogicCallbacks::Instance.
    Match stranger;
    stranger.AcceptNewLine();
    wait(stranger);
  }
  Guest guest;
  guest.Show(1200);
  guest.Client->m_modeManager.visitSystem(5);
  wait(guest);
}

TEST_CASE("a player comes whole, with the server's clock") {
  Guest guest;
  CHECK(Host::Logins == 1);  // not with the damaged one before
  CHECK(guest.Client->m_localPlayer->Client_GetSecondsLeft(1800) == 1800);
}

TEST_CASE("a system that fails is left, and the client goes on") {
  struct Failing : LogicCommand {
    int GetCommandType() const override { return 0; }
    void ExecuteForSolarSystem(LogicSolarSystem&) override { throw std::runtime_error("too far"); }
  };
  Guest guest;
  guest.Show(1200);
  // 1202 is two subticks on, so the command throws early in the loop, and the notice must come
  // once although more updates follow.
  guest.Client->CurrentSolarSystem->m_commandManager->ScheduleCommand(std::make_shared<Failing>(), 1202);
  for (int i = 0; i < 10; ++i) guest.Client->Update(0.1f);
  CHECK(Host::Events == std::vector{Text("notice ", int(LogicMessageSimpleInfo::SolarSystemFailedToLoad))});
  guest.Show(1200);
  guest.Client->Update(0.3f);
  CHECK(guest.GetSubtick() > 1200);
}

TEST_CASE("a replay comes in pieces, and one of a slowed star plays four ticks a second to its end") {
  Guest guest;
  LogicSolarSystem star(5);
  star.GenerateHexGrid(1, 1, 1, 4000);
  star.CreateStar(*LogicDataTables::Instance->GetWhiteStar());
  // The ticks counted below are read from m_tickConfig, so the test cannot go on without it.
  REQUIRE(star.m_tickConfig);
  int64_t id = 5;
  int end = 7, none = 0;
  std::vector<uint8_t> save = star.SaveToFB(false);
  const auto send = [&](int version) {
    Writer stream;
    stream(id, version, end, none, save, none, none, none, none);
    const std::vector<uint8_t> packed = Compression::Compress(stream.m_bytes);
    for (int piece = 0; piece < 3; ++piece) {
      // Multiplying before dividing leaves no gap and no overlap: 100 bytes are cut at 33 and 66,
      // and the last piece ends at 100.
      LogicMessagePartialReplayResponse message;
      message.CompressedReplayData.assign(packed.begin() + packed.size() * piece / 3,
                                          packed.begin() + packed.size() * (piece + 1) / 3);
      message.IsFinalChunk = piece == 2;
      guest.Answer(std::move(message));
    }
  };
  send(Globals().ReplayVersion);
  guest.Run([] { return !Host::Events.empty(); });
  CHECK(Host::Events == std::vector<std::string>{"replay"});
  guest.Client->CurrentReplay = Host::Replay;
  guest.Client->SetLoadedSolarSystem(Host::Replay->Restart());

  // The first second plays four ticks; the second would reach 8 but stops at the end, 7, and the
  // third stays there.
  for (const int tick : {4, 7, 7}) {
    guest.Client->Update(1);
    CHECK(guest.Client->CurrentSolarSystem->m_tickConfig->LastSimulatedTick == tick);
  }

  LogicMessagePartialReplayResponse nothing;
  nothing.IsFinalChunk = true;
  guest.Answer(std::move(nothing));
  send(Globals().ReplayVersion + 1);  // of other rules, under which another fight would come of it
  // A replay of another version arrives whole, yet it is told as missing and not as damaged.
  guest.Run([] { return Host::Events.size() == 3; });
  CHECK(Host::Events == std::vector<std::string>{"replay", "no replay", "no replay"});
}
