/*
 * Feeds damaged copies of sound bytes to their readers, with a fixed seed so that a failure comes
 * back.
 */
#include <doctest/doctest.h>

#include <random>

#include "tests/fuzz/sound.h"

TEST_CASE("damaged bytes are read or refused, whatever became of them") {
  constexpr int numbers[] = {0, 1, -1, 2, 100, 10000, 1 << 20, INT_MAX, INT_MIN};
  std::mt19937 random(1);
  for (const auto& [read, whole] : MakeSound()) {
    read(whole);
    for (int i = 0; i < 2000; ++i) {
      std::vector<uint8_t> bytes = whole;
      for (size_t changes = random() % 4; changes-- > 0;) {
        const int number = random() % 2 ? numbers[random() % std::size(numbers)] : int(random());
        // Writing at a multiple of 4 below the last whole word keeps even a four-byte number
        // inside the buffer.
        std::memcpy(&bytes[random() % (bytes.size() / 4) * 4], &number, random() % 3 ? 4 : 1);
      }
      if (random() % 4 == 0) bytes.resize(random() % bytes.size());
      ReadDamaged(read, bytes);
    }
  }
}
