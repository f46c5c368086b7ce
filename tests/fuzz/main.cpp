#include "tests/fuzz/messages.h"
#include "tests/fuzz/readers.h"

/// Searches for bytes that a reader does not survive. The first byte chooses the reader.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  constexpr void (*readers[])(std::span<const uint8_t>) = {ReadSave,    ReadPlayer, ReadDataFile, ReadStream,
                                                           ReadCommand, ReadFrames, ReadMessage};
  if (size) ReadDamaged(readers[data[0] % std::size(readers)], {data + 1, size - 1});
  return 0;
}
