#pragma once

#include <set>
#include <string>

/// The emoji that players can send, each as its characters, without the joiners between them.
const std::set<std::u32string>& GetEmojis();
/// The name of its picture: 1f469-2764-1f469.
std::string GetEmojiClass(std::u32string_view emoji);
/// Emoji travel as pictures: <quad class="1f600" />. All else stays as it was typed.
std::string ReplaceEmojis(std::string_view text);
