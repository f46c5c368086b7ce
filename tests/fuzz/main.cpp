#include "logic/core/config.h"
#include "tests/fuzz/messages.h"
#include "tests/fuzz/sound.h"

/// Changes of sound bytes: of which, then places and the numbers that they hold instead.
static void ReadChanged(std::span<const uint8_t> bytes) {
  static const std::vector<Sound> all = MakeSound();
  Reader changes(bytes);
  uint8_t which = 0;
  changes(which);
  auto [read, changed] = all[which % all.size()];
  while (changes.BytesLeft() >= 6) {
    uint16_t place = 0;
    int number = 0;
    changes(place, number);
    std::memcpy(&changed[place % (changed.size() - 3)], &number, sizeof number);
  }
  read(changed);
}

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  LogicConfig::DataFolder = "LogicData";
  LogicDataTables::LoadAll();
  return 0;
}

/// Searches for bytes that a reader does not survive. The first byte chooses the reader.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  constexpr void (*readers[])(std::span<const uint8_t>) = {ReadSave,    ReadPlayer, ReadDataFile, ReadStream,
                                                           ReadCommand, ReadReplay, ReadAlliance, ReadFrames,
                                                           ReadMessage, ReadChanged};
  if (size) ReadDamaged(readers[data[0] % std::size(readers)], {data + 1, size - 1});
  return 0;
}
