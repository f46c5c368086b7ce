/*
 * Sends and feeds frames through a TestLine, whose OtherEnd is the far side of its connection. A
 * frame is a length of two bytes, low byte first, and a cipher text of that length. Some tests
 * hand bytes to Receive as if they had just come in; others read or write OtherEnd themselves, to
 * see what really passes and when the line closes.
 */
#include <doctest/doctest.h>

#include <utility>

#include "logic/core/callbacks.h"
#include "tests/fuzz/messages.h"

using Bytes = std::vector<uint8_t>;

static Bytes Frame(LogicMessage&& message) { return MakeFrame(TestLine::GetEncryptor(), message); }

static std::string ToHex(const Bytes& bytes) {
  std::string text;
  for (const uint8_t byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  return text;
}

static LogicMessageCheckpoint Checkpoint(int subtick) {
  LogicMessageCheckpoint message;
  message.m_subtick = subtick;
  return message;
}

/// A message whose payload has a length.
static LogicMessageFullPlayerUpdate PlayerUpdate(size_t payload) {
  LogicMessageFullPlayerUpdate message;
  // The rest of the message takes 18 bytes, so payload must be at least that; a smaller one would
  // wrap round to a huge size.
  message.m_playerBinary.resize(payload - 2 - 16);
  return message;
}

namespace {
/// Keeps what the library reports.
struct Reports final : LogicCallbacks {
  // The list belongs to the test, so this object must be out of LogicCallbacks::Instance before
  // the list goes.
  std::vector<std::string>& Lines;
  explicit Reports(std::vector<std::string>& lines) : Lines(lines) {}
  void debug_error(const std::string& line) override { Lines.push_back(line); }
};
}  // namespace

TEST_CASE("frames are what other programs of the game send") {
  // The bytes must stay as they are, or the other programs cannot read them: 1000 is the length
  // 16, and one block of cipher text follows.
  CHECK(ToHex(Frame(LogicMessageKeepAlive())) == "100039bf206e602a690151465cb12dd6c677");
  CHECK(ToHex(Frame(Checkpoint(1200))) == "1000a91657e11ef94d3b9d5fdce8ccaad930");
  LogicMessageRequestLogin login;
  login.locale = "english";
  CHECK(Frame(std::move(login)).size() == 114);
}

TEST_CASE("the longest message that fits arrives, and a longer one is refused by its sender") {
  TestLine line;
  const Bytes frame = Frame(PlayerUpdate(65519));
  // 65519 bytes pad to 65520, and the length adds 2. One byte more would pad to 65536, which a
  // length of two bytes cannot hold.
  CHECK(frame.size() == 65522);
  line.Receive(frame);
  CHECK(line.Received.size() == 1);
  auto tooLong = PlayerUpdate(65520);
  line.SendMessage(tooLong);
  CHECK(line.Errors == std::vector{-1});
}

TEST_CASE("messages arrive whole and in order, however the line cuts and joins them") {
  Bytes all;
  for (int i = 0; i < 20; ++i) {
    const Bytes frame = Frame(Checkpoint(i));
    all.insert(all.end(), frame.begin(), frame.end());
  }
  // Each frame has 18 bytes: pieces of 1 cut even the length in two, 17 shifts the cut from frame
  // to frame, and 1000 brings all 360 bytes at once.
  for (const size_t piece : {1, 2, 17, 100, 1000}) {
    TestLine line;
    for (size_t start = 0; start < all.size(); start += piece)
      line.Receive(std::span(all).subspan(start, std::min(piece, all.size() - start)));
    REQUIRE(line.Received.size() == 20);
    for (int i = 0; i < 20; ++i) CHECK(static_cast<LogicMessageCheckpoint&>(*line.Received[i]).m_subtick == i);
  }
}

TEST_CASE("a frame that makes no sense is skipped, and one too long ends the line") {
  std::vector<std::string> reports;
  auto before = std::exchange(LogicCallbacks::Instance, std::make_unique<Reports>(reports));
  struct Unknown : MessageOfType<9999> {};

  TestLine line;
  // Three bytes are no whole block, so decryption fails and the message is reported with type 0.
  line.Receive(Bytes{3, 0, 1, 2, 3});
  line.Receive(Frame(Unknown()));
  line.Receive(Frame(Checkpoint(7)));
  CHECK(line.Received.size() == 1);
  CHECK(line.IsConnected());
  // The length 65535 alone ends the line, before anything of the message itself has come.
  line.Receive(Bytes{255, 255});
  CHECK(!line.IsConnected());
  CHECK(line.Errors == std::vector{-1});
  CHECK(reports == std::vector<std::string>{"Decrypt error", "Invalid message type [0] from connection [unknown]",
                                            "Invalid message type [9999] from connection [unknown]",
                                            "Incoming message too long (65535 bytes)."});
  LogicCallbacks::Instance = std::move(before);
}

TEST_CASE("a line closes by itself behind its last message") {
  TestLine line;
  line.closeConnectionAfterSendQueueEmpty = true;
  auto last = Checkpoint(1);
  line.SendMessage(last);
  CHECK(!line.IsConnected());
  uint8_t bytes[100];
  CHECK(read(line.OtherEnd, bytes, sizeof bytes) == 18);
  CHECK(read(line.OtherEnd, bytes, sizeof bytes) == 0);
}

TEST_CASE("what the other end said last is heard, though nothing reaches it any more") {
  TestLine line;
  const Bytes last = Frame(Checkpoint(7));
  CHECK(write(line.OtherEnd, last.data(), last.size()) == 18);
  close(std::exchange(line.OtherEnd, -1));
  auto tooLate = Checkpoint(1);
  line.SendMessage(tooLate);
  // The send to a closed end must not cost the input that still waits: the first Update delivers
  // the message, and after the second the line is closed.
  line.Update();
  CHECK(line.Received.size() == 1);
  line.Update();
  CHECK(!line.IsConnected());
}
