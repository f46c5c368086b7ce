/*
 * Unpacks the checksum bytes afresh on each call and reads them into an ordered map.
 */
#include "net/messages/answers/stars.h"

#include "net/wire/compression.h"

std::map<int, ChecksumDebugger> LogicMessageDebugReplayChecksumData::GetChecksums() const {
  const std::vector<uint8_t> bytes = Compression::Decompress(CompressedData);
  std::map<int, ChecksumDebugger> checksums;
  Reader reader(bytes);
  reader(checksums);
  return checksums;
}
