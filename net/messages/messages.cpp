/*
 * Creates messages by type number, and converts game time to DateTime ticks and those to seconds
 * since 2000.
 */
#include "net/messages/messages.h"

#include "logic/core/time.h"

std::unique_ptr<LogicMessage> LogicMessageGenerator::createMessageFromType(int type) {
  return LogicMessages::Create<LogicMessage>(type);
}

static constexpr int64_t TicksUntilYear2000 = 630822816000000000;

DateTime DateTime::Now() { return {TicksUntilYear2000 + LogicTime::GetTimeNow() * (TicksPerSecond / 1000)}; }

int DateTime::GetTimestamp() const { return int((Ticks - TicksUntilYear2000) / TicksPerSecond); }

void DateTime::Io(Wire& a) {
  // Bit 62 marks the ticks as UTC on the wire only; the mask clears it again after writing as well
  // as reading.
  constexpr int64_t isUtc = 1LL << 62;
  int64_t travelling = Ticks | isUtc;
  a(travelling);
  Ticks = travelling & (isUtc - 1);
}
