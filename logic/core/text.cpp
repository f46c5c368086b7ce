#include "logic/core/text.h"

std::string ToUtf8(std::u16string_view units) {
  std::string text;
  for (size_t i = 0; i < units.size(); ++i) {
    char32_t c = units[i];
    if (c >> 10 == 54 && i + 1 < units.size() && units[i + 1] >> 10 == 55)  // two units make one character
      c = 0x10000 + ((c & 1023) << 10 | (units[++i] & 1023));
    const int more = (c > 127) + (c > 2047) + (c > 65535);
    constexpr int heads[] = {0, 192, 224, 240};
    text += char(heads[more] | c >> 6 * more);
    for (int left = more; left-- > 0;) text += char(128 | (c >> 6 * left & 63));
  }
  return text;
}
