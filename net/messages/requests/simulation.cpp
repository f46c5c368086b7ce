/*
 * Moves simulation requests over the wire and checks those whose rules need the player or the
 * configured limits. Turn reports can carry debug data as a compressed block, and future orders
 * put the command before the system id.
 */
#include "net/messages/requests/simulation.h"

#include "logic/core/datatables.h"
#include "logic/players/humanplayer.h"
#include "net/wire/compression.h"

void LogicMessageValidateClientTurn::Io(Wire& a) {
  // 4 << 20 is 4,194,304 bytes, handed to Decompress as its limit.
  constexpr size_t maxSize = 4 << 20;  // unpacked
  std::optional<std::vector<uint8_t>> packed;
  // Compresses the debug data only if there is some; otherwise packed stays empty and travels as
  // absent.
  if (m_debugInfo) {
    Writer writer;
    writer(*m_debugInfo);
    packed = Compression::Compress(writer.m_bytes);
  }
  a(m_lastSubtick, m_checksum, SolarSystemID, packed);
  // Anyone may send this, and often. To unpack it takes a hundred times longer than to read all else.
  if (!a.IsReading() || !packed || Globals().DebugChecksumMode != 2) return;
  const std::vector<uint8_t> bytes = Compression::Decompress(*packed, maxSize);
  Reader reader(bytes);
  reader(m_debugInfo.emplace());
}

void LogicMessageRemoveFutureCommand::Io(Wire& a) {
  IoCommand(a, FutureCommand);
  // Without a command the id is not moved, so writer and reader must make the same test;
  // ValidateParameters then refuses the message.
  if (FutureCommand) a(SolarSystemId);
}

void LogicMessageAddFutureCommand::Io(Wire& a) {
  IoCommand(a, FutureCommand);
  if (FutureCommand) a(SolarSystemId);
}

static bool IsNoteForMap(const std::string& text) {
  return GetUtf16Length(text) <= Globals().MaxShareViewMessageLength;
}

bool LogicMessageShareStarSystemView::ValidateParameters(const LogicHumanPlayer&) {
  const int viewLength = GetUtf16Length(EncodedCameraPosZoom);
  return IsNoteForMap(ShareMessage) && viewLength >= 1 && viewLength <= 20 && SolarSystemId != 0;
}

bool LogicMessageShareReplay::ValidateParameters(const LogicHumanPlayer& player) {
  return player.AllianceId != 0 && SSID != 0;
}

bool LogicMessageSendPing::ValidateParameters(const LogicHumanPlayer&) {
  // Only receives the function's output; the value is not used here.
  int lengthSquared = 0;
  return StarID != 0 && LogicMath::IsVectorWithinWorldBounds(Position.x, Position.y, lengthSquared) &&
         IsNoteForMap(Message);
}

bool LogicMessageAddFutureCommand::ValidateParameters(const LogicHumanPlayer& player) {
  // The null test comes first because the next one calls through the command.
  return FutureCommand && FutureCommand->CanBeScheduledAsFutureCommand() && SolarSystemId != 0 &&
         player.GetAllianceIdForCurrentWhiteStar() != 0;
}

bool LogicMessageFutureCommandsForAllianceRequest::ValidateParameters(const LogicHumanPlayer& player) {
  return player.GetAllianceIdForCurrentWhiteStar() != 0 && StarSystemId != 0;
}
