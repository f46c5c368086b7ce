#include <doctest/doctest.h>

#include "logic/core/config.h"
#include "logic/core/datatables.h"
#include "net/messages/messages.h"

static std::vector<uint8_t> Write(auto& record) {
  Writer writer;
  writer(record);
  return writer.m_bytes;
}

static void Read(std::span<const uint8_t> bytes, auto& record) {
  Reader reader(bytes);
  reader(record);
}

namespace {
/// Fills the fields of a record with the number 16: the type of a command, and the size of a GUID.
class Filler final : public Wire {
  size_t BytesLeft() const override { return 999; }
  void Bytes(void* data, size_t) override { *static_cast<uint8_t*>(data) = 16; }
};
}  // namespace

static void CheckThatItReadsBack(auto record) {
  Filler()(record);
  const std::vector<uint8_t> bytes = Write(record);
  decltype(record) copy;
  Read(bytes, copy);
  CHECK(Write(copy) == bytes);
}

TEST_CASE("every command reads back what it wrote") {
  LogicCommands::ForEach([](auto command) { CheckThatItReadsBack(std::move(command)); });
}

TEST_CASE("every message reads back what it wrote") {
  LogicMessages::ForEach([](auto message) { CheckThatItReadsBack(std::move(message)); });
}

TEST_CASE("the values of a turn are unpacked only where they are asked for") {
  LogicConfig::initialize(true, "LogicData");
  LogicDataTables::LoadAll();
  LogicMessageValidateClientTurn turn, copy;
  turn.m_debugInfo.emplace().addParam("hydrogen", 5);
  for (const int mode : {0, 2}) {
    LogicDataTables::Instance->Globals.DebugChecksumMode = mode;
    Read(Write(turn), copy);
    CHECK(copy.m_debugInfo.has_value() == (mode == 2));
  }
}

TEST_CASE("names and lines of chat are one line, and letters have several") {
  const std::string text = "one\ntwo\tthree\x01\r\xC3\xA9", line = "one two three  \xC3\xA9";
  const auto check = [&]<class Record>(std::string Record::*field, const std::string& expected) {
    Record record, copy;
    record.*field = text;
    Read(Write(record), copy);
    CHECK(copy.*field == expected);
  };
  check(&LogicMessageGlobalChat::m_chatLine, line);
  check(&LogicMessageSendSolarSystemChatLine::m_chatLine, line);
  check(&LogicMessageSendAllianceChatLine::m_chatLine, line);
  check(&LogicMessageShareStarSystemView::ShareMessage, line);
  check(&LogicMessageSendPing::Message, line);
  check(&LogicMessageRequestNewAccount::requestedName, line);
  check(&LogicMessageChangePlayerName::RequestedName, line);
  check(&LogicAllianceHeader::m_allianceName, line);
  check(&LogicChangeFleetNameCommand::m_newName, line);
  check(&LogicChangeStaticObjectNameCommand::m_newName, line);
  check(&LogicMessageSendAllianceInboxMessage::Message, text);
  check(&LogicMessageCreateAlliance::Description, text);
}

TEST_CASE("an order travels in a message, and a message cut anywhere is refused") {
  auto order = std::make_shared<LogicChangeStaticObjectNameCommand>();
  order->m_playerId = 42;
  order->m_objectId = 7;
  order->m_newName = "Nova";
  LogicMessageAddCommand message;
  message.RequestedCommand = std::move(order);
  const auto bytes = Write(message);
  CHECK(bytes ==
        std::vector<uint8_t>{33, 0, 0, 0, 0, 0, 0, 0, 42, 0, 0, 0, 0, 0, 0, 0, 7, 0, 0, 0, 4, 'N', 'o', 'v', 'a'});
  for (size_t length = 0; length < bytes.size(); ++length) {
    LogicMessageAddCommand cut;
    CHECK_THROWS_AS(Read(std::span(bytes).first(length), cut), DataError);
  }
}
