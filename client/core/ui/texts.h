#pragma once

#include <concepts>
#include <string>

#include "engine/draw/geometry.h"
#include "engine/ui/widget.h"

/// Text of ours among the arguments of Loc: its tags count. All other arguments are shown as they are typed.
struct Tagged {
  std::string Text;
};

/// Shown as typed, whatever tags it holds.
std::string Escape(std::string_view text);

struct TextArgument {
  TextArgument(std::integral auto number) : Text(std::to_string(number)) {}
  TextArgument(std::string_view typed) : Text(Escape(typed)) {}
  TextArgument(const std::string& typed) : Text(Escape(typed)) {}
  TextArgument(const char* typed) : Text(Escape(typed)) {}
  TextArgument(Tagged text) : Text(std::move(text.Text)) {}
  std::string Text;
};

std::string LocText(std::string_view id, const std::vector<TextArgument>& arguments);
/// A text in the player's language, with its arguments in the places {0}, {1} and so on.
std::string Loc(std::string_view id, const auto&... arguments) { return LocText(id, {TextArgument(arguments)...}); }

/// 12 450
std::string Amount(int number);
/// 1D 2H, 4M 7S
std::string Duration(int seconds, bool condenseLongStrings = false, bool showEntireThing = false);
/// How full something is, from 0 to 1: of nothing, nothing is full, and all that is more than that.
float Fraction(float part, float whole);

/// Shows how long it is to a moment of the server's clock. `id` has a place for the time; without an id, that is all.
void Countdown(const Widget& text, int64_t timestamp, std::string_view id = "");

/// A text from the data marks where a colour begins, as <c1>, and where it ends, as </color>.
std::string ReplaceColorBlock(std::string_view text, Colour colour, std::string_view mark = "<color>");
std::string ColorToHex(Colour colour);  // RRGGBBAA
std::string ReplaceSingleQuotesWithDoubleQuotes(std::string_view text);
