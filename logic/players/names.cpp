/*
 * Cuts blank characters off both ends of a UTF-8 name and leaves those inside. The result is a
 * view into the caller's text, which must outlive it.
 */
#include "logic/players/names.h"

#include <algorithm>
#include <cstdint>

/// In UTF-8, characters have the order of their numbers.
static constexpr struct {
  std::string_view First, Last;
} c_blanks[] = {
    {"", " "},
    {"\x7F", "\u00A0"},
    {"\u00AD", "\u00AD"},
    {"\u115F", "\u1160"},
    {"\u1680", "\u1680"},
    {"\u180E", "\u180E"},
    {"\u2000", "\u200F"},
    {"\u2028", "\u202F"},
    {"\u205F", "\u206F"},
    {"\u2800", "\u2800"},
    {"\u3000", "\u3000"},
    {"\u3164", "\u3164"},
    {"\uFEFF", "\uFEFF"},
    {"\uFFA0", "\uFFA0"},
};

static bool IsBlank(std::string_view character) {
  return std::ranges::any_of(c_blanks,
                             [&](const auto& range) { return range.First <= character && character <= range.Last; });
}

std::string_view TrimName(std::string_view name) {
  // These start crossed, so a name in which no character moves them yields an empty view.
  size_t begin = name.size(), end = 0;
  for (size_t at = 0, next; at < name.size(); at = next) {
    // Bytes that begin with the bits 10 continue a character, so U+3000 is tested as one piece of
    // three bytes.
    next = at + 1;
    while (next < name.size() && uint8_t(name[next]) >> 6 == 2) ++next;
    if (IsBlank(name.substr(at, next - at))) continue;
    begin = std::min(begin, at);
    end = next;
  }
  return begin < end ? name.substr(begin, end - begin) : "";
}
