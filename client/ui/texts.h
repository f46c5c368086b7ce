#pragma once

#include <concepts>

#include "engine/draw/markup.h"
#include "engine/ui/widget.h"
#include "logic/core/amount.h"

/// A text of ours among the arguments of Loc: its tags count. All other arguments are shown as they were typed.
struct Tagged {
  std::string Text;
};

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

/// 120 / 300
std::string AmountOf(int64_t part, int64_t whole);
/// 2.5, in the player's language
std::string Decimal(double value, int digits);
/// Hydrogen is counted in ten-thousandths: 125000 is 12.5
std::string HydrogenAmount(int amountFP);
/// 4m 7s, in the player's language
std::string Duration(int seconds, bool condenseLongStrings = false, bool showEntireThing = false);
/// How long ago something was, without seconds
std::string Age(int timestamp);
/// How full something is, from 0 to 1. What holds nothing is empty, until there is something in it.
float Fraction(float part, float whole);

/// Shows how long it is to a moment of the server's clock. `id` is a text with a place for it.
void Countdown(const Widget& text, int timestamp, std::string_view id = "");

/// Texts mark where a colour begins, as <color> or <c1>, and where it ends, as </color>.
std::string ReplaceColorBlock(std::string_view text, Colour colour, std::string_view mark = "<color>");
/// Texts of the data write the quotes of a link as ''.
std::string ReplaceSingleQuotesWithDoubleQuotes(std::string_view text);
