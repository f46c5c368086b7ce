/*
 * Fills in numbered places in texts, cuts texts by their length in UTF-16, converts UTF-16 to
 * UTF-8, drops broken UTF-8 and gives classes their readable names.
 */
#include "logic/core/text.h"

std::string Format(std::string_view text, const std::vector<std::string>& replacements) {
  std::string result(text);
  for (size_t i = 0; i < replacements.size(); ++i) {
    const std::string place = Text("{", i, "}");
    // Steps over what was just put in: a replacement that contains its own place would otherwise
    // be replaced for ever.
    for (size_t at = 0; (at = result.find(place, at)) != result.npos; at += replacements[i].size())
      result.replace(at, place.size(), replacements[i]);
  }
  return result;
}

std::string CutToUtf16Length(std::string_view text, int length) {
  for (size_t i = 0; i < text.size(); ++i)
    if ((length -= GetUtf16Length(text.substr(i, 1))) < 0) return std::string(text.substr(0, i));
  return std::string(text);
}

std::string ToUtf8(std::u16string_view units) {
  std::string text;
  for (size_t i = 0; i < units.size(); ++i) {
    char32_t c = units[i];
    if (c >> 10 == 54 && i + 1 < units.size() && units[i + 1] >> 10 == 55)  // two units make one character
      c = 0x10000 + ((c & 1023) << 10 | (units[++i] & 1023));
    // Counts the bytes after the first. For é, 233, that is one: the head is 192 | 3 = 195, then
    // follows 128 | 41 = 169.
    const int more = (c > 127) + (c > 2047) + (c > 65535);
    constexpr int heads[] = {0, 192, 224, 240};
    text += char(heads[more] | c >> 6 * more);
    for (int left = more; left-- > 0;) text += char(128 | (c >> 6 * left & 63));
  }
  return text;
}

void KeepUtf8(std::string& text) {
  size_t kept = 0;
  for (size_t i = 0; i < text.size();) {
    const auto byte = [&](size_t at) { return at < text.size() ? uint8_t(text[at]) : 0; };
    const int lead = byte(i), next = byte(i + 1);
    size_t length = lead < 0x80 ? 1 : lead < 0xC2 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF5 ? 4 : 0;
    const bool isTooLong = (lead == 0xE0 && next < 0xA0) || (lead == 0xF0 && next < 0x90);
    const bool isNoCharacter = (lead == 0xED && next > 0x9F) || (lead == 0xF4 && next > 0x8F);
    if (isTooLong || isNoCharacter) length = 0;
    // A byte past the end reads as 0, which continues nothing, so a character cut off by the end
    // is dropped too.
    for (size_t k = 1; k < length; ++k)
      if (byte(i + k) >> 6 != 2) length = 0;
    // Writing in place works because kept never overtakes i.
    for (size_t k = 0; k < length; ++k) text[kept++] = text[i + k];
    i += std::max<size_t>(length, 1);
  }
  text.resize(kept);
}

std::string GetClassName(const std::type_info& type) {
  const std::string_view name = type.name();  // its length goes first
  return Text("Logic.", name.substr(name.find_first_not_of("0123456789")));
}
