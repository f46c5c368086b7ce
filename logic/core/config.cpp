/*
 * Reads a text file as UTF-8 and cuts it into lines. The mark at the start of the bytes decides
 * how they are decoded; without one they pass unchanged.
 */
#include "logic/core/config.h"

#include <algorithm>
#include <fstream>
#include <iterator>

/// Spreadsheets may save UTF-16, which begins with a mark that tells the order of its bytes.
static std::string FromUtf16(std::string_view bytes, bool bigEndian) {
  std::u16string units(bytes.size() / 2, 0);
  for (size_t i = 0; i < units.size(); ++i)
    units[i] = char16_t(uint8_t(bytes[2 * i + bigEndian]) | uint8_t(bytes[2 * i + !bigEndian]) << 8);
  return ToUtf8(units);
}

std::string StreamTextFileReader::readAllText(const std::string& fileName) {
  std::ifstream file(fileName, std::ios::binary);
  std::string bytes(std::istreambuf_iterator<char>(file), {});
  // An empty file is no error; this catches one that could not be opened.
  if (!file) throw DataError("cannot read ", fileName);
  if (bytes.starts_with("\xFF\xFE")) return FromUtf16(std::string_view(bytes).substr(2), false);
  if (bytes.starts_with("\xFE\xFF")) return FromUtf16(std::string_view(bytes).substr(2), true);
  return bytes.starts_with("\xEF\xBB\xBF") ? bytes.substr(3) : bytes;
}

std::vector<std::string> LogicConfig::ReadLines(const std::string& fileName, ITextFileReader& reader) {
  const std::string text = reader.readAllText(fileName);
  std::vector<std::string> lines;
  const auto isEnd = [](char c) { return c == '\n' || c == '\r'; };
  for (std::string_view rest = text; !rest.empty();) {
    const std::string_view line = rest.substr(0, size_t(std::ranges::find_if(rest, isEnd) - rest.begin()));
    // The first empty line ends the reading, even if more text follows.
    if (line.empty()) break;
    lines.emplace_back(line);
    rest.remove_prefix(line.size());
    // A pair of \r\n must go as one, or its \n would look like an empty line and stop the loop.
    rest.remove_prefix(rest.starts_with("\r\n") ? 2 : rest.empty() ? 0 : 1);
  }
  return lines;
}
