/*
 * Makes random GUIDs and turns them into text and back. Both directions walk the same pattern and
 * the same table of byte places, so what ToText writes, FromText reads back as an equal GUID.
 */
#include "logic/core/guid.h"

#include <random>

#include "logic/core/text.h"

// The pair of digits at an index shows the byte named here: the first pair is Bytes[3].
static constexpr int BytesAsWritten[16] = {3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};
static constexpr std::string_view Digits = "0123456789abcdef", Pattern = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";

Guid Guid::New() {
  std::random_device chance;
  Guid guid;
  for (uint8_t& byte : guid.Bytes) byte = uint8_t(chance());
  guid.Bytes[7] = uint8_t((guid.Bytes[7] & 0x0f) | 0x40);  // drawn by chance, says the standard
  // The top two bits become 10, so the fourth group begins with 8, 9, a or b.
  guid.Bytes[8] = uint8_t((guid.Bytes[8] & 0x3f) | 0x80);
  return guid;
}

std::string Guid::ToText() const {
  std::string text(Pattern);
  int digit = 0;
  for (char& c : text) {
    if (c == '-') continue;
    const uint8_t byte = Bytes[BytesAsWritten[digit / 2]];
    c = Digits[digit++ % 2 ? byte & 15 : byte >> 4];
  }
  return text;
}

Guid Guid::FromText(std::string_view text) {
  Guid guid;
  int digit = 0;
  for (size_t i = 0; i < Pattern.size(); ++i) {
    // A text of the wrong length reads as question marks throughout and so fails at the first
    // place.
    const char c = i < text.size() && text.size() == Pattern.size() ? text[i] : '?';
    if (Pattern[i] == '-' && c == '-') continue;
    const size_t value = Digits.find(c >= 'A' && c <= 'F' ? char(c + 32) : c);
    if (Pattern[i] == '-' || value == Digits.npos) throw DataError("this is no GUID");
    uint8_t& byte = guid.Bytes[BytesAsWritten[digit++ / 2]];
    // The first digit of a pair moves up as the second comes: a, then 5, gives 0x0a, then 0xa5.
    byte = uint8_t(byte << 4 | value);
  }
  return guid;
}
