#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// Packs large parts of messages into ZIP archives of one entry.
struct Compression {
  /// More than any system or recording needs. A hostile archive would fill the memory from a few bytes.
  static constexpr size_t MaxUnpackedSize = 32 << 20;

  static std::vector<uint8_t> Compress(std::span<const uint8_t> input);
  static bool IsArchive(std::span<const uint8_t> input);
  /// The first entry. Throws a DataError when the archive is damaged or its content too large.
  static std::vector<uint8_t> Decompress(std::span<const uint8_t> input, size_t maxSize = MaxUnpackedSize);
};
