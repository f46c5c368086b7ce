/*
 * Sends byte strings through the cipher and the compression and back, and checks that spoilt input
 * ends in a DataError.
 */
#include <doctest/doctest.h>

#include "logic/core/text.h"
#include "net/wire/cipher.h"
#include "net/wire/compression.h"

using Bytes = std::vector<uint8_t>;

TEST_CASE("a cipher text is whole blocks, always the same, and nothing else is read") {
  const LogicEncryption cipher("0123456789abcdef", "fedcba9876543210");
  for (const size_t length : {0, 1, 15, 16, 17, 65519}) {
    const Bytes plain(length, 7), secret = cipher.Encrypt(plain);
    // Padding is added even to whole blocks: 15 bytes give 16, 16 give 32, and 65519 give 65520.
    CHECK(secret.size() == 16 * (length / 16 + 1));
    CHECK(secret == cipher.Encrypt(plain));
    CHECK(cipher.Decrypt(secret) == plain);
    CHECK_THROWS_AS(cipher.Decrypt(std::span(secret).first(secret.size() - 1)), DataError);
  }
  CHECK_THROWS_AS(cipher.Decrypt(Bytes(16, 0)), DataError);
  CHECK_THROWS_AS(LogicEncryption("too short", "fedcba9876543210"), DataError);
}

TEST_CASE("an archive gives back what was packed, and a damaged or endless one is refused") {
  for (const Bytes& data : {Bytes(), Bytes{1, 2, 3}, Bytes(300000, 9)})
    CHECK(Compression::Decompress(Compression::Compress(data)) == data);

  const Bytes archive = Compression::Compress(Bytes(1000, 5));
  for (size_t length = 0; length < archive.size(); length += 7)
    CHECK_THROWS_AS(Compression::Decompress(std::span(archive).first(length)), DataError);
  // One byte over the limit still packs into less than 64 KiB, so the size of an archive does not
  // tell what it unpacks to; the limit has to hold for the unpacked bytes.
  const Bytes bomb = Compression::Compress(Bytes(Compression::MaxUnpackedSize + 1, 0));
  CHECK(bomb.size() < 65536);
  CHECK_THROWS_AS(Compression::Decompress(bomb), DataError);
}
