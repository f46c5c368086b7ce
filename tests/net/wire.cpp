#include <doctest/doctest.h>

#include "net/messages/message.h"

static std::vector<uint8_t> Write(auto& record) {
  Writer writer;
  writer(record);
  return writer.m_bytes;
}

static void Read(std::span<const uint8_t> bytes, auto& record) {
  Reader reader(bytes);
  reader(record);
}

/// Reads 1 to 9 in turn into the fields of a record.
class Filler final : public Wire {
  uint8_t m_last = 0;
  size_t BytesLeft() const override { return 99; }
  void Bytes(void* data, size_t) override { *static_cast<uint8_t*>(data) = m_last = m_last % 9 + 1; }
};

TEST_CASE("every message and command reads back what it wrote") {
  auto check = [](auto record) {
    Filler()(record);
    const std::vector<uint8_t> bytes = Write(record);
    decltype(record) copy;
    Read(bytes, copy);
    CHECK(Write(copy) == bytes);
  };
  LogicMessages::ForEach(check);
  LogicCommands::ForEach(check);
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
