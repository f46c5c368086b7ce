#include "client/dialogs/chat/emoji.h"

#include <charconv>
#include <vector>

#include "engine/base/utf.h"

// Single characters, and those that come in five colours of skin: the first of a run, and the last if there are more
static constexpr std::string_view c_single =
    "a9 ae 203c 2049 2122 2139 2194-2199 21a9-21aa 231a-231b 2328 23cf 23e9-23f3 23f8-23fa 24c2 25aa-25ab 25b6 25c0 "
    "25fb-25fe 2600-2604 260e 2611 2614-2615 2618 261d 2620 2622-2623 2626 262a 262e-262f 2638-263a 2648-2653 2660 "
    "2663 2665-2666 2668 267b 267f 2692-2694 2696-2697 2699 269b-269c 26a0-26a1 26aa-26ab 26b0-26b1 26bd-26be "
    "26c4-26c5 26c8 26ce-26cf 26d1 26d3-26d4 26e9-26ea 26f0-26f5 26f7-26fa 26fd 2702 2705 2708-270d 270f 2712 2714 "
    "2716 271d 2721 2728 2733-2734 2744 2747 274c 274e 2753-2755 2757 2763-2764 2795-2797 27a1 27b0 27bf 2934-2935 "
    "2b05-2b07 2b1b-2b1c 2b50 2b55 3030 303d 3297 3299 1f004 1f0cf 1f170-1f171 1f17e-1f17f 1f18e 1f191-1f19a "
    "1f1e6-1f1ff 1f201-1f202 1f21a 1f22f 1f232-1f23a 1f250-1f251 1f300-1f321 1f324-1f393 1f396-1f397 1f399-1f39b "
    "1f39e-1f3f0 1f3f3-1f3f5 1f3f7-1f4fd 1f4ff-1f53d 1f549-1f54e 1f550-1f567 1f56f-1f570 1f573-1f57a 1f587 "
    "1f58a-1f58d 1f590 1f595-1f596 1f5a4-1f5a5 1f5a8 1f5b1-1f5b2 1f5bc 1f5c2-1f5c4 1f5d1-1f5d3 1f5dc-1f5de 1f5e1 "
    "1f5e3 1f5e8 1f5ef 1f5f3 1f5fa-1f64f 1f680-1f6c5 1f6cb-1f6d2 1f6e0-1f6e5 1f6e9 1f6eb-1f6ec 1f6f0 1f6f3-1f6f6 "
    "1f910-1f91e 1f920-1f927 1f930 1f933-1f93a 1f93c-1f93e 1f940-1f945 1f947-1f94b 1f950-1f95e 1f980-1f991 1f9c0";
static constexpr std::string_view c_withSkin =
    "261d 26f9 270a-270d 1f385 1f3c3 1f3c4 1f3c7 1f3ca 1f3cb 1f442 1f443 1f446-1f450 1f466-1f469 1f46e 1f470-1f478 "
    "1f47c 1f481-1f483 1f485-1f487 1f4aa 1f575 1f57a 1f590 1f595 1f596 1f645-1f647 1f64b-1f64f 1f6a3 1f6b4-1f6b6 "
    "1f6c0 1f918-1f91e 1f926 1f930 1f933-1f939 1f93c-1f93e";

// Each first letter of a flag, with all that can follow it
static constexpr std::string_view c_flags =
    "ACDEFGILMOQRSTUWXZ BABDEFGHIJLMNOQRSTVWYZ CACDFGHIKLMNOPRUVWXYZ DEGJKMOZ EACEGHRSTU FIJKMOR "
    "GABDEFGHILMNPQRSTUWY HKMNRTU ICDELMNOQRST JEMOP KEGHIMNPRWYZ LABCIKRSTUVY MACDEFGHKLMNOPQRSTUVWXYZ "
    "NACEFGILOPRUZ OM PAEFGHKLMNRSTWY QA REOSUW SABCDEGHIJKLMNORSTVXYZ TACDFGHJKLMNORTVWZ UAGMSYZ VACEGINU WFS XK "
    "YET ZAMW";

static constexpr std::string_view c_groups =
    "1f3f3-1f308 1f441-1f5e8 1f468-1f468-1f466 1f468-1f468-1f466-1f466 1f468-1f468-1f467 1f468-1f468-1f467-1f466 "
    "1f468-1f468-1f467-1f467 1f468-1f469-1f466-1f466 1f468-1f469-1f467 1f468-1f469-1f467-1f466 "
    "1f468-1f469-1f467-1f467 1f468-2764-1f48b-1f468 1f468-2764-1f468 1f469-1f469-1f466 1f469-1f469-1f466-1f466 "
    "1f469-1f469-1f467 1f469-1f469-1f467-1f466 1f469-1f469-1f467-1f467 1f469-2764-1f48b-1f469 1f469-2764-1f469";

static void ForEachWord(std::string_view words, char mark, auto act) {
  for (size_t end; !words.empty(); words.remove_prefix(std::min(end + 1, words.size()))) {
    end = std::min(words.find(mark), words.size());
    act(words.substr(0, end));
  }
}

static std::u32string ReadCodes(std::string_view joined) {
  std::u32string codes;
  ForEachWord(joined, '-', [&](std::string_view code) {
    uint32_t number = 0;
    std::from_chars(code.begin(), code.end(), number, 16);
    codes += char32_t(number);
  });
  return codes;
}

static void ForEachInRuns(std::string_view runs, auto act) {
  ForEachWord(runs, ' ', [&](std::string_view run) {
    const std::u32string ends = ReadCodes(run);
    for (char32_t c = ends.front(); c <= ends.back(); ++c) act(c);
  });
}

static std::set<std::u32string> MakeEmojis() {
  std::set<std::u32string> emojis;
  ForEachInRuns(c_single, [&](char32_t c) { emojis.insert({c}); });
  ForEachInRuns(c_withSkin, [&](char32_t c) {
    for (char32_t skin = 0x1F3FB; skin <= 0x1F3FF; ++skin) emojis.insert({c, skin});
  });
  const auto flagLetter = [](char letter) { return char32_t(0x1F1E6 + letter - 'A'); };
  ForEachWord(c_flags, ' ', [&](std::string_view letters) {
    for (const char second : letters.substr(1)) emojis.insert({flagLetter(letters[0]), flagLetter(second)});
  });
  for (const char key : std::string_view("*#0123456789")) emojis.insert({char32_t(key), 0x20E3});
  ForEachWord(c_groups, ' ', [&](std::string_view group) { emojis.insert(ReadCodes(group)); });
  return emojis;
}

const std::set<std::u32string>& GetEmojis() {
  static const std::set<std::u32string> s_emojis = MakeEmojis();
  return s_emojis;
}

std::string GetEmojiClass(std::u32string_view emoji) {
  std::string name;
  for (const char32_t c : emoji) {
    char code[12];
    std::snprintf(code, sizeof code, name.empty() ? "%04x" : "-%04x", unsigned(c));
    name += code;
  }
  return name;
}

/// How many characters from here on are one picture. Longer groups go as their parts, and so does a colour of skin
/// after one of the old signs: other clients look for no more than four UTF-16 units.
static size_t MeasureEmoji(std::u32string_view text) {
  const auto isKnown = [&](size_t length) { return GetEmojis().contains(std::u32string(text.substr(0, length))); };
  const bool canPair = text.size() > 1 && (text[0] > 0xFFFF) == (text[1] > 0xFFFF);
  return canPair && isKnown(2) ? 2 : isKnown(1) ? 1 : 0;
}

std::string ReplaceEmojis(std::string_view text) {
  std::u32string characters;
  while (!text.empty()) characters += TakeCharacter(text);
  std::string replaced;
  for (std::u32string_view rest = characters; !rest.empty();) {
    const size_t length = MeasureEmoji(rest);
    if (length > 0) replaced += "<quad class=\"" + GetEmojiClass(rest.substr(0, length)) + "\" />";
    else AppendCharacter(replaced, rest[0]);
    rest.remove_prefix(std::max<size_t>(length, 1));
  }
  return replaced;
}
