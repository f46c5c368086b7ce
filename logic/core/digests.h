#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <span>
#include <string>

using Md5 = std::array<uint8_t, 16>;

struct MD5Helper {
  static Md5 getMD5Hash(std::span<const uint8_t> bytes);
  /// Of the text of a data file, as the reader gives it: a byte-order mark does not count, line ends do.
  static Md5 getMD5Hash(const std::string& filename);
  /// The key of a name: the first four bytes of its digest.
  static int Calculate32BitHash(std::string_view input);
  static Md5 XOR(Md5 A, const Md5& B);
};

/// Tells data files apart from the server's, so that it sends those that differ.
struct CsvHashes {
  /// For the names of LogicDataTables::s_csvFilenames.
  explicit CsvHashes(std::span<const std::string_view> csvFilenames);

  std::map<int, Md5> FilenameHashToMD5Map;
  std::map<int, std::string> FilenameHashToFilenameMap;
  Md5 OverallMD5{};  // of all files; their order does not count
};
